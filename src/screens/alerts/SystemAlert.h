#pragma once
#include "xinxitishiUI.h"

// A notice of the login, over everything else: App::addChild(make<SystemAlert>("text", then(...))). It has a button
// when there is something to do.
class SystemAlert : public xinxitishiUI {
public:
    explicit SystemAlert(const std::string& text = {}, Callback ok = {});
    void setText(const std::string& text);

private:
    const double top_ = zt1.y();
};
