#pragma once
#include "src/data/vo/infoLayerParamsVO.h"
#include "src/manager/view.h"

// Springs up to explain something by one picture, which has its texts in it. What a kind of it adds goes into
// `content_`.
class InfoLayer : public Overlay {
public:
    void init(const Params& params) override;

protected:
    Ref<Group> content_;
    double waitsAt_ = -600;  // where the content is until the picture has come: out of sight

private:
    void addButtons(const InfoLayerParamsVO& about);
    void showContent();
    void leave();

    Ref<Group> layer_, close_, button_;
    Ref<Object> wall_, spinner_;
    bool leaving_ = false;
};
