#pragma once
#include <map>
#include <string>

// What features add to their buttons in the bar of the main screen, by the panel's key.

// A line below the button: how long the activity lasts, or how far it is. An empty text is none.
//   const ButtonCaption season("saiji", [] { return std::string("报名中"); });
struct ButtonCaption {
    using Text = std::string (*)();
    ButtonCaption(std::string key, Text text) { all()[std::move(key)] = text; }

    static std::map<std::string, Text>& all() {
        static std::map<std::string, Text> captions;
        return captions;
    }
    static std::string timeLeft(int64_t seconds);
};

// A sign in the button's corner while something special is on, and the tab that the button opens then.
//   const ButtonSign festival("new_shangcheng", "png.zhukong.you.xianshi", isFestival, 3);
struct ButtonSign {
    struct Sign {
        const char* skin;
        bool (*isOn)();
        int tab;
    };
    ButtonSign(std::string key, const char* skin, bool (*isOn)(), int tab = 0) {
        all()[std::move(key)] = {skin, isOn, tab};
    }

    static std::map<std::string, Sign>& all() {
        static std::map<std::string, Sign> signs;
        return signs;
    }
    // Nothing while it isn't on.
    static const Sign* of(const std::string& key) {
        auto known = all().find(key);
        return known != all().end() && known->second.isOn() ? &known->second : nullptr;
    }
};
