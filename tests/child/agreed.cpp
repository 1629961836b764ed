// While a question is open, the game goes on: prices, counts or the day may change. When the player says yes, he must
// pay at most what the question has said.
#include "child/Child.h"
#include "config/ServerConfig.h"
#include "velm/Taps.h"

namespace {

struct Agreed : Child {
    static constexpr int32_t late = 2000;  // milliseconds
    static constexpr const char* question = "xinxitishi";
    static constexpr const char* changesMeanwhile[] = {"the one before still on its way", "nothing left in his bag",
                                                       "another day", "a lost link"};
    int agreed = 0;  // how many questions were confirmed

    bool isAsked() { return isShown(yes) && isInReach(the(yes)); }
    // Taps a button. Returns whether the game asks a question.
    bool ask(const std::string& name) {
        auto part = find(name);
        if (!part) return false;
        tapMiddle(*part);
        seconds(.5);
        return isAsked();
    }
    // Changes something while the question is open.
    void happen(std::string_view what, const std::string& button) {
        if (what == changesMeanwhile[0]) {
            server->line.delay = late;
            Play::tap(yes);
            // Forget the first tap, as if the player had come here in another way.
            Taps::forget(*UI3D::main().parent());
            ask(button);
            endTrouble(*server);
            seconds(late / 1000. + 1);
        } else if (what == changesMeanwhile[1]) {
            auto& bag = role().get<demo::Bag>();
            for (const auto& item : std::vector(bag.list(SequenceUtil::sBag).items))
                bag.take(item.seq, item.counts, Went::Spent);
            seconds(1);
        } else if (what == changesMeanwhile[2]) {
            server->advance(86'400'000 - (server->now() / 1000 + 8 * 3600) % 86400 * 1000 - 2000);
            seconds(6);
        } else {
            isInTrouble = true;
            server->drop(demo::Door::Gate);
            until("the client has noticed the lost connection", [] { return ServerConfig::serverErr; });
            until("the player is back in the game",
                  [] { return !ServerConfig::serverErr && session<MapData>().sceneReady; });
            isInTrouble = false;
            seconds(1);
        }
    }
    // The highest number in a text.
    static int64_t highestIn(const std::string& text) {
        int64_t highest = 0, number = 0;
        for (char sign : text) {
            number = sign >= '0' && sign <= '9' ? number * 10 + sign - '0' : 0;
            highest = std::max(highest, number);
        }
        return highest;
    }
    // Confirms the question and checks that it has named the money that was taken. Less may be taken, because prices
    // may fall from day to day.
    void agree() {
        std::string text = textsOn(the(question));
        Held before = heldBy(role());
        Play::tap(yes);
        seconds(1);
        settle();
        Held after = heldBy(role());
        for (auto [cid, count] : before)
            if (int64_t spent = count - after[cid]; cid < firstItem && spent > highestIn(text) && !names(text, spent))
                found(last + ": " + std::to_string(spent) + " of " + std::to_string(cid) + " for \"" + text + "\"");
        ++agreed;
    }
    void tryIt(const std::string& panel, int tab, const std::string& name) {
        openTab(panel, tab);
        if (!ask(name)) return settle();  // the button may have led out of the game
        for (const char* what : changesMeanwhile) {
            last = panel + ": " + name + ", " + what;
            say(last);
            openTab(panel, tab);
            if (ask(name)) happen(what, name);
            if (isPlaying() && isAsked()) agree();
            if (what == changesMeanwhile[1]) becomeRich();
        }
    }
};

TEST_P(Agreed, HeGivesWhatHeHasRead) {
    growUp();
    becomeRich();
    eachButton([this](const std::string& panel, int tab, const std::string& name) { tryIt(panel, tab, name); });
    EXPECT_GT(agreed, 0);
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Agreed, testing::Values(70), testing::PrintToStringParamName());

}  // namespace
