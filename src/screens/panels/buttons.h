#pragma once
#include "base/Rows.h"

// Features use these classes to change their buttons in the bar of the main screen. The first argument is always the
// key of the panel that the button opens.

// The text below a button, such as the time that is left. The button has none while the function returns an empty text.
//   const ButtonCaption season("saiji", [] { return std::string("报名中"); });
struct ButtonCaption : Rows<ButtonCaption, std::string, std::string (*)()> {
    using Rows::Rows;
    static std::string timeLeft(int64_t seconds);  // a duration as a caption
};

// The picture of a button that changes from time to time. The function returns the skin, or an empty text for the usual
// picture.
struct ButtonPicture : Rows<ButtonPicture, std::string, std::string (*)()> {
    using Rows::Rows;
};

// A sign in the corner of a button, which is shown while `isOn` returns true. During this time the button opens the
// panel at `tab`.
//   const ButtonSign festival("new_shangcheng", {"png.zhukong.you.xianshi", isFestival, 3});
struct ButtonLook {
    const char* skin;
    bool (*isOn)();
    int tab = 0;
};
struct ButtonSign : Rows<ButtonSign, std::string, ButtonLook> {
    using Rows::Rows;
    // The sign that a button has now, or null.
    static const ButtonLook* of(const std::string& key) {
        const ButtonLook* known = find(key);
        return known && known->isOn() ? known : nullptr;
    }
};
