#pragma once
#include "velm/UIBase3D.h"

class UILabel;
class UILoader;

// The loading screen: a picture, and at its lower edge what is being done and how far it is.
class Mloading : public UIBase3D {
public:
    Mloading();
    // The one that is shown from the start until the game stands; it lives as long as somebody holds it.
    static std::shared_ptr<Mloading> shared();
    void setLables(std::string_view text);
    const std::string& getText() const;
    void setpercent(int percent);
    void updateLayout() override;

private:
    UILoader &background_, &frame_, &bar_;
    UILabel& label_;
};
