#include "src/manager/view.h"

void View::close(const std::shared_ptr<View>& self) {
    end();
    root_->removeSelf();
    loop->bury(self);
}

void Scene::renew() {
    begin();
    if (!root_) root_ = std::make_shared<Group>();
}

std::map<std::string, ViewEntry>& views() {
    static std::map<std::string, ViewEntry> all;
    return all;
}
