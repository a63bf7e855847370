#include "src/manager/view.h"

#include "src/manager/uiManager.h"

void View::close(const std::shared_ptr<View>& self) {
    end();
    root_->removeSelf();
    loop->bury(self);
}

void View::showWaitBlocker(Millis atMost) {
    if (auto blocker = uiManager->showWaitBlocker(atMost)) onEnd([blocker] { blocker->removeSelf(); });
}

void View::hideWaitBlocker() { uiManager->hideWaitBlocker(); }

void Layer::close(Millis fade) {
    if (!ended()) uiManager->hideLayer(*this, fade);
}

void Scene::renew() {
    begin();
    if (!root_) root_ = std::make_shared<Group>();
}

std::map<std::string, ViewEntry>& views() {
    static std::map<std::string, ViewEntry> all;
    return all;
}
