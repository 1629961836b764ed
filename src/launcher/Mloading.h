#pragma once
#include "velm/UILabel.h"
#include "velm/UILoader.h"

// The loading screen at the start of the game. At the lower edge of a picture it has a progress bar, and above the bar
// a text that says what is being loaded.
class Mloading : public UIBase3D {
public:
    Mloading();
    // Returns the loading screen that the launcher, the login and the session share. It is created when it is needed,
    // and deleted when nobody holds a pointer to it any more.
    static std::shared_ptr<Mloading> shared();
    void setLables(std::string_view text);
    const std::string& getText() const;
    void setpercent(int percent);  // 0 to 100
    void updateLayout() override;

private:
    UILoader& background_ = add<UILoader>();
    UILoader& frame_ = add<UILoader>();  // of the progress bar
    UILoader& bar_ = add<UILoader>();
    UILabel& label_ = add<UILabel>();
};
