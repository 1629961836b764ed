// The same over a bad line: a series of taps, drawn from a seed, ends in the same state of the account without delay,
// with answers that come late, and with the line cut in the middle and what it has swallowed tapped once more.
#include "base/files.h"
#include "base/lists.h"
#include "base/random.h"
#include "child/Child.h"
#include "combat/FightConfig.h"

namespace {

struct Line : Child {
    enum Kind { First, Good, Late, Cut };
    // What lies on the screen, and which of those that are called so.
    struct Tap {
        std::string part;
        int which = 0;
    };
    struct Step {
        std::string panel;
        std::vector<Tap> taps;
    };
    static constexpr size_t count = 20, longest = 4, cutAt = 3;  // one tap of each third step falls into a dead line
    static constexpr int32_t late = 2500;                        // milliseconds
    // What goes on by itself: where he stands, how well he is, how long he has been here, what he has practised, what
    // has become due meanwhile, and all that was ever asked. How lucky he was with his mount and wings depends on whom
    // else chance has served.
    static constexpr std::string_view passes[] = {".roles.0.played",
                                                  ".roles.0.record.7",
                                                  ".roles.0.record.8",
                                                  ".roles.0.record.9",
                                                  ".roles.0.record.10",
                                                  ".roles.0.record.21",
                                                  ".roles.0.record.22",
                                                  ".roles.0.record.23",
                                                  ".roles.0.record.35",
                                                  ".roles.0.record.37",
                                                  ".roles.0.states.activities.4",
                                                  ".roles.0.states.activities.5",
                                                  ".roles.0.states.blessing",
                                                  ".roles.0.states.due",
                                                  ".roles.0.states.excursion.1",
                                                  ".roles.0.states.excursion.2",
                                                  ".roles.0.states.seen",
                                                  ".roles.0.states.skills",
                                                  ".roles.0.states.tasks.1"};
    static constexpr std::string_view things = ".roles.0.states.bag.0";  // wherever they lie
    std::vector<Step> steps;

    // Who he is when it begins.
    std::string born;

    void bear() {
        growUp();
        stop();
        server->accounts.save();
        born = readFile(folder + "/accounts").value_or("");
    }
    using Kept = std::map<std::string, std::string>;
    // What the server keeps of him, field by field.
    Kept kept() {
        server->accounts.save();
        Kept all;
        flatten((*parseJson(readFile(folder + "/accounts").value_or("")))["accounts"]["test1"], "", all);
        return all;
    }
    Kept live(Kind kind) {
        constexpr const char* kinds[] = {"drawing", "good", "late", "cut"};
        say(std::string("-- ") + kinds[kind]);
        stop();
        server.reset();
        writeFile(folder + "/accounts", born);
        randomRow.seed();
        demo::lots().seed(seed);
        startServer();
        server->advance(3600'000);
        enter();
        leave();
        if (kind == Late) server->line.delay = late;
        if (kind == First) draw();
        else
            for (size_t i = 0; i < steps.size(); ++i) repeat(steps[i], kind, kind == Cut && i % cutAt == cutAt - 1);
        server->line = {};
        seconds(5);
        stop();
        return kept();
    }
    static void flatten(const Value& value, const std::string& name, Kept& all) {
        if (any(passes, [&](std::string_view start) { return name.starts_with(start); })) return;
        bool isTime = value.d() > 1e9;
        if (value.fields().empty() && value.items().empty() && !isTime) all[name] = value.s();
        for (const auto& field : value.fields()) flatten(field.value, name + "." + std::string(field.name()), all);
        int place = 0;
        for (const Value& item : value.items())
            if (name != things) flatten(item, name + "." + std::to_string(place++), all);
            else if (item.items().size() > 2) all[name + " " + item[1].s()] += " " + item[2].s();
    }

    void draw() {
        std::vector<Way> ways = allWays();
        // Another class is taught only in a safe place, and the story leads him on meanwhile. Whoever has gone on to
        // his next red packet, which needs no server, isn't shown the window before it again. And the healer takes no
        // coins from who is well by then.
        constexpr std::string_view others[] = {"zhuanzhi", "redbag", "huifu"};
        std::erase_if(ways, [&](const Way& way) { return way.scene != 0 || has(others, way.name); });
        while (steps.size() < count) {
            Step step{ways[below(ways.size())].name, {}};
            session<FightConfig>().selectID(0);  // somebody may have struck him
            openPanel(step.panel);
            // Whom he meets elsewhere has no seed.
            auto isAway = [] { return MapUtil::here() != home || session<FightConfig>().selectID(); };
            for (size_t left = 1 + below(longest); left && !isAway(); --left) {
                Parts all = touchable(), buttons = all;
                drop(buttons, [](const auto& part) { return !isButton(part); });
                const Parts& parts = buttons.empty() || oneIn(4) ? all : buttons;
                if (parts.empty()) break;
                auto chosen = parts[below(parts.size())];
                std::string name = nameOf(*chosen);
                auto before = std::ranges::count_if(all.begin(), std::ranges::find(all, chosen),
                                                    [&](const auto& part) { return nameOf(*part) == name; });
                step.taps.push_back({name, static_cast<int>(before)});
                touchOnce(*chosen);
            }
            if (!step.taps.empty() && !isAway()) steps.push_back(step);
            closePanels();
            if (MapUtil::here() != home) goHome();
        }
    }
    // What goes on by itself gets further with quick answers.
    static Parts touchable() {
        Parts parts = inReach(DialogManager::current());
        std::erase_if(parts, [](const auto& part) {
            return isCross(*part) || dynamic_cast<const TextInput*>(part.get()) || goesOn(*part);
        });
        return parts;
    }
    void repeat(Step& step, Kind kind, bool isCut) {
        openPanel(step.panel);
        std::vector<Tap> way;  // what has only led to the next one
        for (size_t i = 0; i < step.taps.size(); ++i) {
            const Tap& tap = step.taps[i];
            bool isSwallowed = isCut && i == step.taps.size() - 1;
            if (isSwallowed) {
                if (isDoneLater(tap)) break;
                if (!find(tap)) goBack(step.panel, way);
            }
            Kept before = isCut ? kept() : Kept{};
            if (auto part = find(tap)) {
                touchOnce(*part);
            } else {
                // What has led elsewhere when it was drawn isn't done again, and may have brought it there.
                if (kind == Good) step.taps.resize(i);
                else found(step.panel + ": " + tap.part + " isn't there over a bad line");
                break;
            }
            if (isCut && kept() == before) way.push_back(tap);
        }
        closePanels();
    }
    // Taps into a dead line. What he only sets goes out when it is back.
    bool isDoneLater(const Tap& tap) {
        Kept before = kept();
        isInTrouble = true;
        server->drop(demo::Door::Gate);
        if (auto part = find(tap)) touchOnce(*part);
        isInTrouble = false;
        settle();
        return kept() != before;
    }
    // Its window has closed with the tap.
    void goBack(const std::string& panel, const std::vector<Tap>& way) {
        closePanels();
        openPanel(panel);
        for (const Tap& tap : way)
            if (auto part = find(tap)) touchOnce(*part);
    }
    // A notice that goes by itself may lie over it.
    std::shared_ptr<UIBase3D> find(const Tap& tap) {
        for (int patience = 10; patience; --patience, seconds(1)) {
            int left = tap.which;
            for (auto& part : touchable())
                if (nameOf(*part) == tap.part && !left--) return part;
        }
        return nullptr;
    }

    // Each step takes the same time, however long the answers take.
    void openPanel(const std::string& panel) {
        last = "opening " + panel;
        UIopenManager::Open({panel, 0, MenuParams::OPEN});
        seconds(6);
    }
    void touchOnce(const UIBase3D& part) {
        last = nameOf(part);
        say(last);
        DevicePoint place = UIMouseMgr::middleOf(part);
        touch(Input::Press, place);
        touch(Input::Release, place);
        seconds(6);
        if (isShown("xinxitishi/but_1")) {
            Play::tap("xinxitishi/but_1");
            seconds(6);
        }
        settle();
    }
};

TEST_P(Line, ChangesNothing) {
    bear();
    live(First);
    auto good = live(Good);
    for (Kind kind : {Late, Cut}) {
        auto now = live(kind);
        std::set<std::string> names;
        for (const auto* kept : {&good, &now})
            for (const auto& [name, value] : *kept) names.insert(name);
        for (const std::string& name : names)
            if (good[name] != now[name])
                found((kind == Late ? "late: " : "cut: ") + name + " is \"" + now[name] + "\", and was \"" +
                      good[name] + '"');
    }
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Line, testing::Values(1, 20, 45, 70), testing::PrintToStringParamName());

}  // namespace
