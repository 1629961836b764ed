#pragma once
#include "features/activities/frame/messages.h"
#include "features/opsactivities/blessing/messages.h"
#include "features/opsactivities/window/HostedPage.h"
#include "screens/widgets/Countdown.h"
#include "yaoqianshuUI.h"

class TabPane;

// A button that draws prizes.
struct DrawButton {
    std::string label, price;
    bool isDue;  // the button glows, because the player can draw
};
// A further reward on a page with draws. The player gets it for a number of draws, or exchanges funds that the draws
// have brought for it.
struct DrawReward {
    int32_t cid = 0, count = 0;
    std::string needs = {}, progress = {};
    const char* action = "";  // the label of the button
    ActivityUtil::State state = ActivityUtil::Unreached;
    int32_t id = 0;  // the server's number for the reward
    void (*take)(int32_t id) = nullptr;
    Value make() const { return Value::object({{"itemid", cid}, {"itemnum", count}}); }  // the record for scripts
};
// The rewards of the otherworld's treasure.
std::vector<DrawReward> treasureRewards();

// A page with prizes and buttons that draw them. Beside them are three tabs: the rewards, the prizes that all players
// have won, and those that the player has won.
class DrawPage : public HostedPage<yaoqianshuUI> {
public:
    void addedToStage() override;
    void setDate(int32_t hid, int32_t ptype) override;
    void dataSource(const Value& id) override;

protected:
    // `type` is the activity's number in the records of won prizes. With `hasOwn` there is a tab for the player's own
    // prizes.
    explicit DrawPage(int32_t type, bool hasOwn = true);

    virtual void ask() const = 0;  // asks the server for the state
    virtual void draw(size_t button) = 0;
    void updateState();  // call this when the server has sent the state

    void showFacts(const std::vector<std::string>& facts);  // up to four texts below the prizes
    void showButtons(const std::vector<DrawButton>& buttons);
    void showOwn(const std::vector<ItemCount>& wins);

private:
    enum Tab { Rewards, AllWins, OwnWins };
    void select(int tab);
    void keepWins();
    void showTab();
    static std::string timeLeftText(int64_t seconds);

    const int32_t type_;
    std::vector<ActivityRecord> allWins_, ownWins_;
    Countdown timeLeft_{periodLabel, timeLeftText};
    TabPane& tabs_;
};

void showDrawRewards(List& list, std::vector<DrawReward> rewards);
void showWins(List& list, const std::vector<ActivityRecord>& wins);
// Makes records with the player's name from the items that he has won.
std::vector<ActivityRecord> ownWins(const std::vector<ItemCount>& wins);

// Renews the red dots of the activities with draws.
void renewDots();
bool isAnyDue(const std::vector<DrawReward>& rewards);  // whether the player can claim a reward
