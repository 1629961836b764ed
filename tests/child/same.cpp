// A double tap is one tap: it shows what a single one does, and neither takes that back nor closes it again.
#include "child/Child.h"
#include "world/player/Player.h"

namespace {

struct Same : Child {
    using Seen = std::set<std::string>;
    static constexpr const char *mainScreen = "the main screen", *menu = "the menu at its foot";
    int same = 0;

    // Without what comes and goes by itself: numbers, offers, the states that he is in, and what lies behind a window.
    static Seen seen() {
        constexpr std::string_view passing[] = {"shengji", "shiyongwuping", "xinjineng", "zidongxunlu",
                                                "zhukong/but_buff"};
        Seen all;
        for (const Dialog* window : windows())
            if (!has(passing, nameOf(*window))) all.insert(nameOf(*window));
        for (const auto& part : touchable(all.empty() ? *UI3D::main().parent() : DialogManager::current())) {
            if (any(passing, [&](std::string_view one) { return nameOf(*part).starts_with(one); })) continue;
            auto* button = dynamic_cast<const UIButton*>(part.get());
            std::string text = button ? button->label() : "";
            std::erase_if(text, [](char letter) { return letter >= 0 && letter < 'A'; });
            all.insert(nameOf(*part) + " " + text);
        }
        return all;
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
    std::optional<Seen> after(int taps, const std::string& panel, int tab, const std::string& name) {
        show(panel, tab);
        Parts parts = inReach(*UI3D::main().parent());
        auto part = std::ranges::find_if(parts, [&](const auto& one) { return nameOf(*one) == name; });
        if (part == parts.end()) return {};
        DevicePoint place = UIMouseMgr::middleOf(**part);
        touch(Input::Press, place);
        if (!UIMouseMgr::isTap(1)) {
            touch(Input::Release, place);
            seconds(.5);
            touch(Input::Press, place);
        }  // it's new
        touch(Input::Release, place);
        seconds(.12);
        for (int i = 1; i < taps; ++i) {
            touch(Input::Press, place);
            touch(Input::Release, place);
            seconds(.12);
        }
        seconds(.6);
        settle();
        for (int i = 0; i < 20 && hasSession() && avatar().isMoving(); ++i) seconds(.2);  // to whom he was led
        seconds(.4);
        return seen();
    }
    // What opens and closes in turns stands as at first when it was tapped twice. What is another thing each time, such
    // as a page, can't be compared.
    void tryIt(const std::string& panel, int tab, const std::string& name) {
        constexpr std::string_view turnPages[] = {"btn_zuo", "btn_you"};
        if (any(turnPages, [&](std::string_view arrow) { return name.ends_with(arrow); })) return;
        last = panel + " " + name;
        say(last);
        auto tapped = [&](int taps) { return after(taps, panel, tab, name); };
        auto once = tapped(1), again = tapped(1), twice = tapped(2);
        if (!once || !twice) return;
        same += twice == once;
        if (twice == once) return void(again == once || tapped(1));          // as it was
        if (tapped(1) != once || (again != once && again != twice)) return;  // after four taps a mode is as it was
        std::string differs;
        for (const std::string& one : *twice) differs += once->contains(one) ? "" : "\n  now there: " + one;
        for (const std::string& one : *once) differs += twice->contains(one) ? "" : "\n  missing: " + one;
        found(last + " takes a double tap for two" + differs);
    }
};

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
