// A double tap must have the same effect as a single one, and not undo it or close the new window again.
#include "child/Child.h"
#include "world/player/Player.h"

namespace {

struct Same : Child {
    using Seen = std::set<std::string>;
    static constexpr const char *mainScreen = "the main screen", *menu = "the menu at its foot";
    int same = 0;  // the number of buttons for which a single and a double tap were compared successfully

    // The open windows and everything that can be tapped in the top one, without numbers and without what appears and
    // disappears by itself.
    static Seen seen() {
        constexpr std::string_view passing[] = {"shengji", "shiyongwuping", "xinjineng", "zidongxunlu",
                                                "zhukong/but_buff"};
        Seen names;
        for (const Dialog* window : windows())
            if (!has(passing, nameOf(*window))) names.insert(nameOf(*window));
        for (const auto& part : touchable(names.empty() ? *UI3D::main().parent() : DialogManager::current())) {
            if (any(passing, [&](std::string_view start) { return nameOf(*part).starts_with(start); })) continue;
            auto* button = dynamic_cast<const UIButton*>(part.get());
            std::string text = button ? button->label() : "";
            std::erase_if(text, [](char letter) { return letter >= 0 && letter < 'A'; });
            names.insert(nameOf(*part) + " " + text);
        }
        return names;
    }
    void show(const std::string& panel, int tab) {
        if (panel != mainScreen && panel != menu) return openTab(panel, tab);
        closePanels();
        seconds(1);
        if (isShown("zhukong/mob_btn") != (panel == menu)) {
            Play::tap("zhukong/btn_zhukongzuo");
            seconds(1);
        }
    }
    // Opens the window, taps the button so many times and returns what is on the screen then. Nothing if the button
    // isn't there.
    std::optional<Seen> after(int taps, const std::string& panel, int tab, const std::string& name) {
        show(panel, tab);
        Parts parts = inReach(*UI3D::main().parent());
        auto part = std::ranges::find_if(parts, [&](const auto& one) { return nameOf(*one) == name; });
        if (part == parts.end()) return {};
        DevicePoint place = UIMouseMgr::middleOf(**part);
        touch(Input::Press, place);
        if (!UIMouseMgr::isTap(1)) {  // a new button ignores the first tap, so the tap is repeated
            touch(Input::Release, place);
            seconds(.5);
            touch(Input::Press, place);
        }
        touch(Input::Release, place);
        seconds(.12);
        for (int i = 1; i < taps; ++i) {
            touch(Input::Press, place);
            touch(Input::Release, place);
            seconds(.12);
        }
        seconds(.6);
        settle();
        // The button may let the role walk to an NPC. Waits until it is there.
        for (int i = 0; i < 20 && hasSession() && avatar().isMoving(); ++i) seconds(.2);
        seconds(.4);
        return seen();
    }
    // Compares a single tap with a double tap. Buttons that show something else each time, such as the next page, can't
    // be compared.
    void tryIt(const std::string& panel, int tab, const std::string& name) {
        constexpr std::string_view turnPages[] = {"btn_zuo", "btn_you"};
        if (any(turnPages, [&](std::string_view suffix) { return name.ends_with(suffix); })) return;
        last = panel + " " + name;
        say(last);
        auto tapped = [&](int taps) { return after(taps, panel, tab, name); };
        auto once = tapped(1), again = tapped(1), twice = tapped(2);
        if (!once || !twice) return;
        same += twice == once;
        if (twice == once) {
            if (again != once) tapped(1);  // the button is a switch, which must be as before in the end
            return;
        }
        // Once more, because a switch is as before only after an even number of taps. If single taps don't always have
        // the same two results, they can't be compared with a double tap.
        if (tapped(1) != once || (again != once && again != twice)) return;
        std::string differs;
        for (const std::string& component : *twice)
            differs += once->contains(component) ? "" : "\n  now there: " + component;
        for (const std::string& component : *once)
            differs += twice->contains(component) ? "" : "\n  missing: " + component;
        found(last + " reacts twice to a double tap" + differs);
    }
};

// Tries the buttons of the main screen, of the menu and of all windows.
TEST_P(Same, IsADoubleTapAndOneTap) {
    growUp();
    becomeRich();
    server->line.delay = 50;
    std::set<std::string> buttons;
    for (const char* place : {mainScreen, menu}) {
        show(place, 0);
        for (const auto& part : inReach(*UI3D::main().parent()))
            if (buttons.insert(nameOf(*part)).second) tryIt(place, 0, nameOf(*part));
    }
    eachButton([this](const std::string& panel, int tab, const std::string& name) { tryIt(panel, tab, name); });
    EXPECT_GT(same, 50);
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Same, testing::Values(45), testing::PrintToStringParamName());

}  // namespace
