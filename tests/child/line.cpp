// The same over a bad line: a series of taps, drawn from a seed, ends in the same state of the account without delay,
// with answers that come late, and with the line cut in the middle and what it has swallowed tapped once more.
#include "base/files.h"
#include "base/random.h"
#include "child/Child.h"
#include "combat/FightConfig.h"

namespace {

struct Line : Child {
    enum Kind { First, Good, Late, Cut };
    // What lies in a panel, and which of those that are called so.
    struct Step {
        std::string panel, part;
        int which = 0;
    };
    static constexpr size_t count = 40, cutAt = 4;  // each fourth tap falls into a dead line
    static constexpr int32_t late = 2500;           // milliseconds
    // What goes on by itself: where he stands, how well he is, how long he has been here, what he has practised, and
    // all that was ever asked.
    static constexpr std::string_view passes[] = {".roles.0.played",
                                                  ".roles.0.record.7",
                                                  ".roles.0.record.8",
                                                  ".roles.0.record.9",
                                                  ".roles.0.record.10",
                                                  ".roles.0.record.21",
                                                  ".roles.0.record.22",
                                                  ".roles.0.record.23",
                                                  ".roles.0.states.activities.4",
                                                  ".roles.0.states.activities.5",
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
        born = save();
    }
    std::string save() {
        stop();
        server->step();
        server->accounts.save();
        return readFile(folder + "/accounts").value_or("");
    }
    // What the server keeps of him in the end, field by field.
    std::map<std::string, std::string> live(Kind kind) {
        stop(), server.reset();
        writeFile(folder + "/accounts", born);
        randomRow.seed(), demo::lots().seed(seed);
        startServer();
        server->advance(3600'000);
        enter();
        leave();
        if (kind == Late) server->line.delay = late;
        if (kind == First) draw();
        else
            for (size_t i = 0; i < steps.size(); ++i) repeat(steps[i], kind == Cut && i % cutAt == cutAt - 1);
        server->line = {};
        seconds(5);
        std::map<std::string, std::string> kept;
        flatten((*parseJson(save()))["accounts"]["test1"], "", kept);
        return kept;
    }
    static void flatten(const Value& value, const std::string& name, std::map<std::string, std::string>& all) {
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
        std::erase_if(ways, [](const Way& way) { return way.scene != 0; });
        while (steps.size() < count) {
            Step step{ways[below(ways.size())].name};
            openPanel(step.panel);
            Parts parts = inReach(DialogManager::current());
            std::erase_if(parts, [](const auto& part) { return !isButton(part) || isCross(*part); });
            if (!parts.empty()) {
                auto& chosen = parts[below(parts.size())];
                step.part = nameOf(*chosen);
                step.which =
                    static_cast<int>(std::ranges::count_if(parts.begin(), std::ranges::find(parts, chosen),
                                                           [&](auto& part) { return nameOf(*part) == step.part; }));
                touchOnce(*chosen);
                // Whom he meets elsewhere has no seed.
                if (MapUtil::here() == home && !session<FightConfig>().selectID()) steps.push_back(step);
            }
            closePanels();
            if (MapUtil::here() != home) goHome();
        }
    }
    void repeat(const Step& step, bool isCut) {
        openPanel(step.panel);
        if (isCut) {
            isInTrouble = true;
            server->drop(demo::Door::Gate);
            if (auto part = find(step)) touchOnce(*part);
            isInTrouble = false;
            settle();
            closePanels(), openPanel(step.panel);
        }
        auto part = find(step);
        if (part) touchOnce(*part);
        else if (!isCut)  // some only lead on, for which nobody is asked
            found(step.panel + ": " + step.part + " isn't there over a bad line");
        closePanels();
    }
    std::shared_ptr<UIBase3D> find(const Step& step) {
        int left = step.which;
        for (auto& part : inReach(DialogManager::current()))
            if (isButton(part) && nameOf(*part) == step.part && !left--) return part;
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
        DevicePoint place = middleOf(part);
        touch(Input::Press, place), touch(Input::Release, place);
        seconds(6);
        if (isShown("xinxitishi/but_1")) Play::tap("xinxitishi/but_1"), seconds(6);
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
