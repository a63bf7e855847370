// What pages say to the app: short texts, their words separated by "::".
#include "platform/address.h"
#include "platform/device.h"
#include "platform/unicode.h"
#include "src/manager/appConfig.h"
#include "src/manager/cdnManager.h"
#include "src/manager/connectionManager.h"
#include "src/manager/dataManager.h"
#include "src/manager/gameManager.h"
#include "src/manager/offerManager.h"
#include "src/manager/rewardManager.h"
#include "src/manager/storeManager.h"
#include "src/manager/uiManager.h"
#include "src/manager/webViewManager.h"
#include "src/utils/log.h"
#include "src/utils/tables.h"
#include "src/view/weblayer/webLayer.h"

namespace {
struct Said {
    std::vector<std::string> words;  // the command and at least four more, empty when not given
    bool ownPage;                    // by the page of this layer, not by a game
};

bool hasScheme(const std::string& address, std::initializer_list<std::string_view> schemes) {
    return std::ranges::count(schemes, utf8Lower(address.substr(0, address.find(':')))) > 0;
}

void leaveGame() {
    if (uiManager->isGameWebViewOnTop()) uiManager->historyBack();
}
}  // namespace

struct AppWebLayer::Command {
    std::string_view word;
    void (*run)(AppWebLayer& layer, const Said& said);
    bool asPlayer = false;  // calls the service with the player's session, so not every page may say it
};

const AppWebLayer::Command AppWebLayer::commands[] = {
    {"close", [](AppWebLayer& layer, const Said&) { layer.close(true); }},
    {"shop",
        [](AppWebLayer& layer, const Said& said) {
            uiManager->openShop();
            bool isOnItsWay = !said.ownPage && layer.view_;  // perhaps free chips for who has none left in a game
            if (!isOnItsWay) layer.close(true);
        }},
    {"purchase", [](AppWebLayer& layer, const Said& said) { layer.buy(said.words[1], said.words[2], ""); }},
    {"purchaseCustom",
        [](AppWebLayer& layer, const Said& said) { layer.buy(said.words[1], said.words[2], said.words[3]); }},
    {"upselling",
        [](AppWebLayer& layer, const Said& said) {
            storeManager->purchase({.product = storeManager->getFullProductId(said.words[2]),
                .done = layer.purchaseDone(),
                .cart = said.words[1],
                .offerId = layer.page_.layerId});
        }},
    {"em16",
        [](AppWebLayer& layer, const Said& said) {
            if (said.words[1] == "collect") connectionManager->getEMCollect(layer.closing());
        },
        true},
    {"mapi",
        [](AppWebLayer& layer, const Said& said) {
            auto &service = said.words[1], &key = said.words[2], &value = said.words[3];
            service == "rewards/get" ? rewardManager->retrieveReward(service, key, value, layer.closing())
                                     : connectionManager->callCustomService(service, key, value, layer.closing());
        },
        true},
    {"close-timed",
        [](AppWebLayer& layer, const Said& said) {
            connectionManager->deactivateLayer(said.words[1], said.words[2], layer.closing());
        },
        true},
    {"chipsreceived",
        [](AppWebLayer&, const Said& said) {
            uiManager->showMessageLayer({.type = "coinbonus", .amount = Value(said.words[1]).number(0)});
        }},
    {"game",
        [](AppWebLayer& layer, const Said& said) {
            layer.close(true);
            gameManager->startGame(said.words[1]);
        }},
    {"bailout",
        [](AppWebLayer& layer, const Said& said) {
            connectionManager->bailoutGenderSelection(said.words[1], [close = layer.closing()](const Value& answer) {
                close(answer);
                if (answer) dataManager->player.after(3s, [] { webViewManager->callJSReloadCoinsGamomat(); });
            });
        },
        true},
    {"directlink",
        [](AppWebLayer& layer, const Said& said) {
            connectionManager->getPortalURL(
                said.words[1], layer.owned([&layer, page = layer.view_](const Value& answer) {
                    if (answer && page == layer.view_) layer.open({.address = answer["directLink"].text()}, true);
                }));
        },
        true},
    {"external",
        [](AppWebLayer&, const Said& said) {
            auto& address = said.words[1];
            if (hasScheme(address, {"http", "https", "mailto", "market", "itms-apps", "itms-appss"}))
                device->openAddress(address);
        }},
    {"layer",
        [](AppWebLayer& layer, const Said& said) {
            __d("OPEN LAYER FROM LAYER");
            auto &address = said.words[1], &slug = said.words[2];  // of an offer that may be open or on its way
            if (!hasScheme(address, {"http", "https"})) return;
            auto isTooLate = [isHelp = !said.ownPage, had = dataManager->wallet] {
                return isHelp && dataManager->wallet > had;  // the player has got chips meanwhile
            };
            auto closed = [] { offerManager->helpLeft(); };
            layer.open({.address = address, .slug = slug, .closed = closed, .isTooLate = isTooLate}, false);
        }},
    {"betmultiplier",
        [](AppWebLayer&, const Said& said) {
            Value multiplier = said.words[1];
            connectionManager->doSetMultiplier(multiplier, [multiplier](const Value& answer) {
                answer ? dataManager->setMultiplier(multiplier.number(1)) : uiManager->tellRefusal();
            });
        },
        true},
    {"reels", [](AppWebLayer&, const Said& said) { uiManager->setReelsTurn(said.words[1] == "turn"); }},
    {"lobby", [](AppWebLayer&, const Said&) { leaveGame(); }},
    {"closex", [](AppWebLayer& layer, const Said& said) { said.ownPage ? layer.close(true) : leaveGame(); }},
};

void AppWebLayer::hear(const std::string& text, const std::string& address, bool ownPage) {
    __log("A page says " + withoutQuery(text));
    Said said{split(text, "::"), ownPage};
    said.words.resize(std::max<size_t>(said.words.size(), 5));
    for (auto& command : commands) {
        if (command.word != said.words[0]) continue;
        if (command.asPlayer && ownPage && asking_) return;  // a second tap would be refused
        if (!command.asPlayer || mayActAsPlayer(address)) return command.run(*this, said);
        return __w("This page may not say that: " + withoutQuery(address));
    }
}

bool AppWebLayer::isOfCasino(const std::string& address) {
    std::string origin = originOf(address);
    return !origin.empty() &&
           (origin == originOf(appConfig->serviceUrl) || origin == originOf(cdnManager->createUrlWithoutParam("")));
}

bool AppWebLayer::mayActAsPlayer(const std::string& address) const {
    return isOfCasino(address) || (!trusted_.empty() && originOf(address) == trusted_);
}

void AppWebLayer::buy(const std::string& item, const std::string& offerValue, const std::string& customData) {
    connectionManager->trackOfferClick(page_.layerId, item);
    uiManager->showWaitBlocker(30s);
    hide();
    cancel(comesBack_);  // of an earlier purchase
    comesBack_ = after(30s, [this, view = view_] {
        if (view && view == view_) show();  // the store may never answer
    });
    storeManager->purchase({.product = item,
        .done = purchaseDone(),
        .generic = storeManager->getFullProductId(offerValue),
        .customData = customData,
        .offerId = page_.layerId});
}

// It can take long, and then concerns only the page that it was started from.
Callback<bool> AppWebLayer::purchaseDone() {
    return owned([this, view = view_, tell = page_.purchaseDone](bool bought) {
        uiManager->hideWaitBlocker();
        tell(bought);
        if (view != view_) return;
        bought ? close(true) : show();
    });
}
