#pragma once
#include "base/Rows.h"

// What features add to their buttons in the bar of the main screen, by the panel's key.

// A line below the button: how long the activity lasts, or how far it is. An empty text is none.
//   const ButtonCaption season("saiji", [] { return std::string("报名中"); });
struct ButtonCaption : Rows<ButtonCaption, std::string, std::string (*)()> {
    using Rows::Rows;
    static std::string timeLeft(int64_t seconds);
};

// Its picture, where that changes: the skin, or nothing for the usual one.
struct ButtonPicture : Rows<ButtonPicture, std::string, std::string (*)()> {
    using Rows::Rows;
};

// A sign in the button's corner while something special is on, and the tab that the button opens then.
//   const ButtonSign festival("new_shangcheng", {"png.zhukong.you.xianshi", isFestival, 3});
struct ButtonLook {
    const char* skin;
    bool (*isOn)();
    int tab = 0;
};
struct ButtonSign : Rows<ButtonSign, std::string, ButtonLook> {
    using Rows::Rows;
    // Nothing while it isn't on.
    static const ButtonLook* of(const std::string& key) {
        const ButtonLook* known = find(key);
        return known && known->isOn() ? known : nullptr;
    }
};
