// A random series of taps is repeated on the same account with a good connection, with late answers, and with a
// connection that is lost in the middle. The account must be the same in the end.
#include "base/files.h"
#include "base/lists.h"
#include "base/random.h"
#include "child/Child.h"
#include "combat/FightConfig.h"

namespace {

struct Line : Child {
    // The first run draws the taps. The others repeat them with a good connection, with late answers, and with lost
    // connections.
    enum Kind { First, Good, Late, Cut };
    // A tap on the component with this name. If several have it, `which` counts them from 0.
    struct Tap {
        std::string part;
        int which = 0;
    };
    // Opens a window and taps some components in it.
    struct Step {
        std::string panel;
        std::vector<Tap> taps;
    };
    static constexpr size_t count = 20;    // the number of steps
    static constexpr size_t longest = 4;   // the most taps of a step
    static constexpr size_t cutAt = 3;     // in each third step the connection is lost at the last tap
    static constexpr int32_t late = 2500;  // milliseconds
    // Parts of the player's file that differ between two runs anyway: position, life, times, practised skills, rewards
    // that have become due, and commands that were counted. Mounts and wings depend on random numbers that other
    // players use, too.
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
    static constexpr std::string_view things = ".roles.0.states.bag.0";  // items are compared by kind, not by slot
    std::vector<Step> steps;

    std::string firstFile;  // the file of the account when each run begins

    // Creates the account with which each run begins, and keeps its file.
    void createAccount() {
        growUp();
        stop();
        server->accounts.save();
        firstFile = readFile(folder + "/accounts").value_or("");
    }
    using Fields = std::map<std::string, std::string>;
    // The player's file, field by field: the value, by its path.
    Fields savedFields() {
        server->accounts.save();
        Fields fields;
        flatten((*parseJson(readFile(folder + "/accounts").value_or("")))["accounts"]["test1"], "", fields);
        return fields;
    }
    // Starts the server with the first file, does all steps over a connection of this kind, and returns the player's
    // file.
    Fields runSteps(Kind kind) {
        constexpr const char* kinds[] = {"drawing", "good", "late", "cut"};
        say(std::string("-- ") + kinds[kind]);
        stop();
        server.reset();
        writeFile(folder + "/accounts", firstFile);
        randomRow.seed();
        demo::lots().seed(seed);
        startServer();
        server->advance(3600'000);
        enter();
        leave();
        if (kind == Late) server->line.delay = late;
        if (kind == First) drawSteps();
        else
            for (size_t i = 0; i < steps.size(); ++i) {
                bool isCut = kind == Cut && i % cutAt == cutAt - 1;
                repeatStep(steps[i], kind, isCut);
            }
        server->line = {};
        seconds(5);
        stop();
        return savedFields();
    }
    // Adds the fields of a value and of all values in it. Times and fields in `passes` are left out.
    static void flatten(const Value& value, const std::string& name, Fields& fieldsByPath) {
        if (any(passes, [&](std::string_view start) { return name.starts_with(start); })) return;
        bool isTime = value.d() > 1e9;
        if (value.fields().empty() && value.items().empty() && !isTime) fieldsByPath[name] = value.s();
        for (const auto& field : value.fields())
            flatten(field.value, name + "." + std::string(field.name()), fieldsByPath);
        int place = 0;
        for (const Value& item : value.items())
            if (name != things) flatten(item, name + "." + std::to_string(place++), fieldsByPath);
            else if (item.items().size() > 2) fieldsByPath[name + " " + item[1].s()] += " " + item[2].s();
    }

    // Draws the steps and carries them out.
    void drawSteps() {
        std::vector<Way> ways = allWays();
        // These windows are left out, because they behave differently in each run: classes can be changed only in a
        // safe place, red packets are opened one after the other without the server, and the healer takes no coins from
        // a healthy player.
        constexpr std::string_view unpredictable[] = {"zhuanzhi", "redbag", "huifu"};
        std::erase_if(ways, [&](const Way& way) { return way.scene != 0 || has(unpredictable, way.name); });
        while (steps.size() < count) {
            Step step{ways[below(ways.size())].name, {}};
            session<FightConfig>().selectID(0);  // a monster may have attacked the role
            openPanel(step.panel);
            // In other scenes the taps would depend on monsters and other players, which don't follow the seed.
            auto isAway = [] { return MapUtil::here() != home || session<FightConfig>().selectID(); };
            for (size_t left = 1 + below(longest); left && !isAway(); --left) {
                Parts tappable = touchable(), buttons = tappable;
                drop(buttons, [](const auto& part) { return !isButton(part); });
                const Parts& parts = buttons.empty() || oneIn(4) ? tappable : buttons;
                if (parts.empty()) break;
                auto chosen = parts[below(parts.size())];
                std::string name = nameOf(*chosen);
                auto sameNameBefore = std::ranges::count_if(tappable.begin(), std::ranges::find(tappable, chosen),
                                                            [&](const auto& part) { return nameOf(*part) == name; });
                step.taps.push_back({name, static_cast<int>(sameNameBefore)});
                touchOnce(*chosen);
            }
            if (!step.taps.empty() && !isAway()) steps.push_back(step);
            closePanels();
            if (MapUtil::here() != home) goHome();
        }
    }
    // Returns the components that the test may tap. Text fields, crosses and buttons that start something repeated are
    // left out: with quick answers of the server it would be repeated more often.
    static Parts touchable() {
        Parts parts = inReach(DialogManager::current());
        std::erase_if(parts, [](const auto& part) {
            return isCross(*part) || dynamic_cast<const TextInput*>(part.get()) || goesOn(*part);
        });
        return parts;
    }
    // Repeats the taps of a step. With `isCut` the connection is lost at the last tap, which is then repeated.
    void repeatStep(Step& step, Kind kind, bool isCut) {
        openPanel(step.panel);
        std::vector<Tap> way;  // taps that have changed nothing on the server, but lead to the next one
        for (size_t i = 0; i < step.taps.size(); ++i) {
            const Tap& tap = step.taps[i];
            bool isSwallowed = isCut && i == step.taps.size() - 1;
            if (isSwallowed) {
                if (isDoneLater(tap)) break;
                if (!find(tap)) goBack(step.panel, way);
            }
            Fields before = isCut ? savedFields() : Fields{};
            if (auto part = find(tap)) {
                touchOnce(*part);
            } else {
                // In the good run a component may be missing because of what happened when the step was drawn. Then
                // the rest of the step is dropped for all runs.
                if (kind == Good) step.taps.resize(i);
                else found(step.panel + ": " + tap.part + " is missing with a bad connection");
                break;
            }
            if (isCut && savedFields() == before) way.push_back(tap);
        }
        closePanels();
    }
    // Taps while the connection is lost. Returns whether the command was carried out when the connection was back, as
    // it is for settings.
    bool isDoneLater(const Tap& tap) {
        Fields before = savedFields();
        isInTrouble = true;
        server->drop(demo::Door::Gate);
        if (auto part = find(tap)) touchOnce(*part);
        isInTrouble = false;
        settle();
        return savedFields() != before;
    }
    // Opens the window again, which has closed with the tap, and repeats the taps that lead to the last one.
    void goBack(const std::string& panel, const std::vector<Tap>& way) {
        closePanels();
        openPanel(panel);
        for (const Tap& tap : way)
            if (auto part = find(tap)) touchOnce(*part);
    }
    // Finds the component of a tap. Waits up to 10 seconds, because a short message may cover it. Null if it isn't
    // there.
    std::shared_ptr<UIBase3D> find(const Tap& tap) {
        for (int patience = 10; patience; --patience, seconds(1)) {
            int left = tap.which;
            for (auto& part : touchable())
                if (nameOf(*part) == tap.part && !left--) return part;
        }
        return nullptr;
    }

    // Opens a window and waits long enough for late answers, so that all runs take the same time.
    void openPanel(const std::string& panel) {
        last = "opening " + panel;
        UIopenManager::Open({panel, 0, MenuParams::OPEN});
        seconds(6);
    }
    // Taps a component and confirms the question that follows. Waits long enough for late answers.
    void touchOnce(const UIBase3D& part) {
        last = nameOf(part);
        say(last);
        tapMiddle(part);
        seconds(6);
        if (isShown("xinxitishi/but_1")) {
            Play::tap("xinxitishi/but_1");
            seconds(6);
        }
        settle();
    }
};

// Compares the files after the runs with a bad connection with the file after the good one.
TEST_P(Line, ChangesNothing) {
    createAccount();
    runSteps(First);
    auto good = runSteps(Good);
    for (Kind kind : {Late, Cut}) {
        auto bad = runSteps(kind);
        std::set<std::string> names;
        for (const auto* kept : {&good, &bad})
            for (const auto& [name, value] : *kept) names.insert(name);
        for (const std::string& name : names)
            if (good[name] != bad[name])
                found((kind == Late ? "late: " : "cut: ") + name + " is \"" + bad[name] + "\", and was \"" +
                      good[name] + '"');
    }
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Line, testing::Values(1, 20, 45, 70), testing::PrintToStringParamName());

}  // namespace
