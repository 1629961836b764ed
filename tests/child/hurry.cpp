// Whoever taps twice pays once: on a bad line, where the answers take two seconds, and on a good one, where the second
// tap comes behind the answer.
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
    static constexpr size_t deepest = 4;                                   // the button, and what comes up behind it
    static inline Held held;                                               // when the last command had been carried out
    static inline std::string tapping;                                     // the button under his finger
    static inline std::map<std::pair<std::string, int32_t>, int> charged;  // how often it has paid with each command
    int paid = 0;
    std::vector<double> places;  // of the buttons on that way, from above

    static void carriedOut(demo::Role& role, int32_t command) {
        Held now = heldBy(role);
        charged[{tapping, command}] += any(held, [&](const auto& before) { return now[before.first] < before.second; });
        held = std::move(now);
    }

    // Of the window that the last one has brought; not another button beside it, which may be paid as well.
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
        for (double rest : {pause, .5}) {
            for (Input::Kind kind : {Input::Press, Input::Release})
                game->window.happen({kind, 1, static_cast<float>(place.x), static_cast<float>(place.y)});
            seconds(rest);
        }
    }
    // He has had enough of questions, and buys whatever is missing.
    static void tickAll(const Node3D& from) {
        constexpr std::string_view ticked[] = {"自动购买", "不再提示"};
        if (auto* box = dynamic_cast<CheckBox*>(const_cast<Node3D*>(&from));
            box && any(ticked, [&](std::string_view words) { return box->label().find(words) != std::string::npos; }))
            box->selected(true);
        for (const auto& child : from.children()) tickAll(*child);
    }
    void hurry(std::vector<std::string>& way, double pause) {
        const Dialog* from = nullptr;
        for (size_t step = 0; step < deepest; ++step) {
            auto part = step < way.size() ? find(way[step]) : next(from, way);
            if (!part || part->quick() || goesOn(*part)) return;  // these may pay more than once
            DevicePoint place = UIMouseMgr::middleOf(*part);
            if (step == places.size()) places.push_back(place.y);
            if (places[step] != place.y) return;  // that of another row, while the first one waits
            if (step == way.size()) way.push_back(nameOf(*part));
            from = windows().empty() ? nullptr : windows().back();
            tapping = way[step];
            tickAll(DialogManager::current());
            tapTwice(*part, pause);
        }
    }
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
        if (!line.pause && !windows().empty()) hurry(way, line.pause);  // while he still waits
        endTrouble(*server);
        seconds(line.delay / 1000.);
        settle();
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

const demo::OnDeed carriedOut([](demo::Role& role, demo::Deed deed, int32_t what, int32_t) {
    if (deed == demo::Deed::Asked) Hurry::carriedOut(role, what);
});

TEST_P(Hurry, PaysOnce) {
    growUp();
    becomeRich();
    static constexpr std::string_view battles = "sangshi";  // who has signed up there is called away later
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
