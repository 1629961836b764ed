// While a question is open, the game goes on: prices, counts or the day may change. When the player says yes, he must
// pay at most what the question has said.
#include "child/Child.h"
#include "velm/Taps.h"

namespace {

struct Agreed : Child {
    static constexpr int32_t late = 2000;  // milliseconds
    static constexpr const char* question = "xinxitishi";
    // The changes that the test causes while the question is open.
    enum Change { SameAgain, EmptyBag, NextDay, LostConnection };
    static constexpr std::pair<Change, const char*> changesMeanwhile[] = {
        {SameAgain, "the same was confirmed just before"},
        {EmptyBag, "the bag is empty"},
        {NextDay, "the next day"},
        {LostConnection, "a lost connection"}};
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
    void happen(Change change, const std::string& button) {
        switch (change) {
            case SameAgain: return confirmAndAskAgain(button);
            case EmptyBag: return emptyBag();
            case NextDay:
                goToMidnight(2);
                seconds(6);
                return;
            case LostConnection: loseConnection();
        }
    }
    // Confirms the question, and asks it once more before the late answer has arrived.
    void confirmAndAskAgain(const std::string& button) {
        server->line.delay = late;
        Play::tap(yes);
        Taps::forget(*UI3D::main().parent());  // as if the player had come here in another way
        ask(button);
        endTrouble(*server);
        seconds(late / 1000. + 1);
    }
    void emptyBag() {
        auto& bag = role().get<demo::Bag>();
        for (const auto& item : std::vector(bag.list(SequenceUtil::sBag).items))
            bag.take(item.seq, item.counts, Went::Spent);
        seconds(1);
    }
    void loseConnection() {
        isInTrouble = true;
        server->drop(demo::Door::Gate);
        waitForLostConnection();
        waitForReturn();
        isInTrouble = false;
        seconds(1);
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
    // Asks the question of a button once for each change, and confirms it after the change.
    void tryIt(const std::string& panel, int tab, const std::string& name) {
        openTab(panel, tab);
        if (!ask(name)) return settle();  // the button may have led out of the game
        for (auto [change, changeName] : changesMeanwhile) {
            last = panel + ": " + name + ", " + changeName;
            say(last);
            openTab(panel, tab);
            if (ask(name)) happen(change, name);
            if (isPlaying() && isAsked()) agree();
            if (change == EmptyBag) becomeRich();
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
