// Comparisons that need no list of what should happen, because the right answer is known without writing it down: what
// the game shows follows from what the server keeps, so somebody who logs in anew sees the same as before, and on the
// next day the same as who stayed.
#include "base/text.h"
#include "child/Child.h"
#include "screens/alerts/Toasts.h"
#include "velm/UILabel.h"

#include <regex>

namespace {

// Each part by its name, with what stands on it, whether it is grey, and its red dot.
using Sight = std::map<std::string, std::string>;

// What may differ: how far a list was scrolled, what was chosen, what is told in passing, and what goes on by itself.
constexpr std::string_view mayDiffer[] = {"liaotian", "gaiming/juesename"};

// Time that is left: it has gone on.
std::string withoutTime(const std::string& text) {
    static const std::regex time(R"(\d+(:\d+)+|\d+ ?(天|小时|时|分钟|分|秒))");
    return std::regex_replace(text, time, "~");
}

void lookAt(const Node3D& node, Sight& sight) {
    if (!node.visible() || dynamic_cast<const Toasts*>(&node)) return;
    auto* label = dynamic_cast<const UILabel*>(&node);
    auto* button = dynamic_cast<const UIButton*>(&node);
    std::string seen;
    if (label) seen = withoutTime(label->nativeText.text());
    if (button) seen = "button" + std::string(button->disabled() || button->gray() ? ", grey" : "");
    if (node.name == "clip_tishi") seen = "dot";
    if (!seen.empty()) {
        std::string name = nameOf(node), place = name;
        for (int i = 2; sight.contains(place); ++i) place = name + " " + std::to_string(i);
        sight[place] = seen;
    }
    for (const auto& child : node.children()) lookAt(*child, sight);
}

struct Twice : Child {
    // What moves by itself is left out.
    Sight sight(const Node3D& from) {
        Sight first, second;
        lookAt(from, first);
        seconds(1.2);
        lookAt(from, second);
        std::erase_if(second, [&](const auto& part) {
            auto before = first.find(part.first);
            return before == first.end() || before->second != part.second ||
                   any(mayDiffer, [&](std::string_view name) { return part.first.find(name) != part.first.npos; });
        });
        return second;
    }
    // The main screen and every panel.
    std::map<std::string, Sight> all() {
        std::map<std::string, Sight> sights;
        sights["the main screen"] = sight(*UI3D::main().parent());
        for (const Way& way : allWays()) {
            if (way.scene) continue;
            last = "opening " + way.name;
            UIopenManager::Open({way.name, 0, MenuParams::OPEN});
            seconds(1);
            if (!windows().empty()) sights[way.name] = sight(DialogManager::current());
            DialogManager::current().closeAll();
            DialogManager::current().getTopBox().removeAllChild();
            frames(5);
        }
        return sights;
    }
    void comeBack() {
        stop();
        server->step();
        enter();
        seconds(5);
    }
    void compare(const std::map<std::string, Sight>& before, const std::map<std::string, Sight>& after,
                 const std::string& when) {
        for (const auto& [panel, was] : before) {
            auto now = after.find(panel);
            if (now == after.end()) {
                found(panel + " doesn't open " + when);
                continue;
            }
            for (const auto& [part, seen] : was)
                if (auto again = now->second.find(part); again == now->second.end())
                    found(panel + ": " + part + " (" + seen + ") is gone " + when);
                else if (again->second != seen)
                    found(panel + ": " + part + " says " + again->second + " " + when + ", and said " + seen);
            for (const auto& [part, seen] : now->second)
                if (!was.contains(part)) found(panel + ": " + part + " (" + seen + ") is there only " + when);
        }
    }
};

// They still find more than a short run may: ./child tells it.
TEST_P(Twice, LooksTheSameAfterANewStart) {
    if (!minutes) GTEST_SKIP();
    grow();
    leave();
    explore(30);
    leave();
    auto before = all();
    comeBack();
    compare(before, all(), "after a new start");
}

TEST_P(Twice, LooksTheSameOnTheNextDay) {
    if (!minutes) GTEST_SKIP();
    grow();
    leave();
    explore(30);
    leave();
    server->advance(86'400'000 - (server->now() / 1000 + 8 * 3600) % 86400 * 1000 - 5000);
    seconds(20);
    auto stayed = all();
    comeBack();
    compare(stayed, all(), "for who comes on that day");
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Twice, testing::Values(45), testing::PrintToStringParamName());

}  // namespace
