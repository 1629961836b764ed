#pragma once
#include "xinxitishiUI.h"

// A message during the login, above everything else: App::addChild(make<SystemAlert>("text", then(...))). It has a
// button only if there is a callback for it.
class SystemAlert : public xinxitishiUI {
public:
    explicit SystemAlert(const std::string& text = {}, Callback ok = {});
    void setText(const std::string& text);

private:
    const double top_ = textLabel.y();
};
