// A double tap must not pay twice: neither over a bad connection, where the answer takes two seconds, nor over a good
// one, where the second tap comes after the answer.
#include "child/Child.h"
#include "Deeds.h"
#include "velm/CheckBox.h"

namespace {

struct Hurry : Child {
    struct Line {
        int32_t delay;  // milliseconds
        double pause;   // seconds between the taps
    };
    static constexpr Line lines[] = {{2000, 0}, {50, .2}};
    static constexpr size_t deepest = 4;  // a button and those in the windows that follow
    static inline Held held;              // the player's items after the last command
    static inline std::string tapping;    // the button that is being tapped
    static inline std::map<std::pair<std::string, int32_t>, int> charged;  // how often it has paid with each command
    int paid = 0;
    std::vector<double> places;  // the vertical positions of the buttons that were tapped

    // Called after each command. Counts it for the current button if the player has less of anything than before.
    static void carriedOut(demo::Role& role, int32_t command) {
        Held heldNow = heldBy(role);
        charged[{tapping, command}] +=
            any(held, [&](const auto& before) { return heldNow[before.first] < before.second; });
        held = std::move(heldNow);
    }

    // A random button of the window that the last tap has opened. Null if it has opened none.
    std::shared_ptr<UIBase3D> next(const Dialog* from, const std::vector<std::string>& way) {
        if (windows().empty() || windows().back() == from) return nullptr;
        Parts parts = inReach(*windows().back());
        std::erase_if(parts, [&](const auto& part) {
            return !isButton(part) || isCross(*part) || std::ranges::count(way, nameOf(*part));
        });
        return parts.empty() ? nullptr : parts[below(parts.size())];
    }
    void tapTwice(const UIBase3D& part, double pause) {
        DevicePoint place = UIMouseMgr::middleOf(part);
        for (double secondsAfter : {pause, .5}) {
            for (Input::Kind kind : {Input::Press, Input::Release})
                game->window.happen({kind, 1, static_cast<float>(place.x), static_cast<float>(place.y)});
            seconds(secondsAfter);
        }
    }
    // Ticks the boxes "buy automatically" and "don't ask again", so that no question stops a second payment.
    static void tickAll(const Node3D& from) {
        constexpr std::string_view ticked[] = {"自动购买", "不再提示"};
        if (auto* box = dynamic_cast<CheckBox*>(const_cast<Node3D*>(&from));
            box && any(ticked, [&](std::string_view words) { return box->label().find(words) != std::string::npos; }))
            box->selected(true);
        for (const auto& child : from.children()) tickAll(*child);
    }
    // Taps a button twice, then a button in the window that it opens, and so on. `way` gets their names.
    void hurry(std::vector<std::string>& way, double pause) {
        const Dialog* from = nullptr;
        for (size_t step = 0; step < deepest; ++step) {
            auto part = step < way.size() ? find(way[step]) : next(from, way);
            if (!part || part->quick() || goesOn(*part)) return;  // these buttons may pay more than once
            DevicePoint place = UIMouseMgr::middleOf(*part);
            if (step == places.size()) places.push_back(place.y);
            if (places[step] != place.y) return;  // the button belongs to another row now
            if (step == way.size()) way.push_back(nameOf(*part));
            from = windows().empty() ? nullptr : windows().back();
            tapping = way[step];
            tickAll(DialogManager::current());
            tapTwice(*part, pause);
        }
    }
    // Taps a button and those that follow twice, and checks that no command has been paid more than once.
    void tryIt(const std::string& panel, const std::string& name, const Line& line) {
        last = panel + ": " + name;
        say(last);
        drinkNothing();
        server->line.delay = line.delay;
        held = heldBy(role());
        charged.clear();
        std::vector<std::string> way{name};
        places.clear();

        hurry(way, line.pause);
        if (!line.pause && !windows().empty()) hurry(way, line.pause);  // once more, before the answer has arrived
        endTrouble(*server);
        seconds(line.delay / 1000.);
        settle();

        // Reports a fault if a button has paid more than once with the same command.
        for (const std::string& step : way) last += ", " + step;
        for (const auto& [payment, times] : charged) {
            const auto& [button, command] = payment;
            paid += times;
            if (times > 1)
                found(last + ": " + button + " pays " + std::to_string(times) + " times, by " +
                      std::to_string(command));
        }
    }
};

// The server calls this after each command, because `Deed::Asked` stands for a command that was carried out.
const demo::OnDeed carriedOut([](demo::Role& role, demo::Deed deed, int32_t what, int32_t) {
    if (deed == demo::Deed::Asked) Hurry::carriedOut(role, what);
});

// Tries each button over the bad and over the good connection.
TEST_P(Hurry, PaysOnce) {
    growUp();
    becomeRich();
    static constexpr std::string_view battles = "sangshi";  // a player who joins this battle is called away later
    eachButton([this](const std::string& panel, int tab, const std::string& name) {
        if (panel == battles) return;
        for (const Line& line : lines) {
            if (minutes <= 0 && oneIn(std::size(lines))) continue;
            if (!find(name)) openTab(panel, tab);
            if (find(name)) tryIt(panel, name, line);
        }
    });
    EXPECT_GT(paid, 0);
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Hurry, testing::Values(20, 45, 70), testing::PrintToStringParamName());

}  // namespace
