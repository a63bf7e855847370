#include "src/view/ui/magicBonus.h"

#include "src/manager/bars.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/localizationManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/webViewManager.h"

void collectMagicBonus(const CollectBonusVO& how) {
    connectionManager->collectBonus([how](const Value& bonus) {
        if (!bonus) {
            uiManager->tellRefusal();
            return how.onError();
        }
        webViewManager->callJSReloadCoinsGamomat();
        how.onCollected();
        double chips = bonus["amount"].number(0) + bonus["detail"]["bonusMagicwheel_amount_premium"].number(0);
        dataManager->player.after(how.rainDelay, [chips, how] {
            Callback<bool> done;
            if (how.onRainDone) done = [how](bool) { how.onRainDone(); };
            mainBar->bigChipRain({.amount = chips, .title = capitals(_S("magicbonus.title")), .onComplete = done});
        });
    });
}
