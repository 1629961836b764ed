#pragma once
#include "features/activities/frame/messages.h"
#include "features/opsactivities/blessing/messages.h"
#include "features/opsactivities/window/HostedPage.h"
#include "screens/widgets/Countdown.h"
#include "yaoqianshuUI.h"

class TabPane;

struct DrawButton {
    std::string label, price;
    bool isDue;
};
// What comes on top for many draws, or what one buys with what they bring.
struct DrawReward {
    int32_t cid, count;
    std::string needs, more;
    const char* action;
    ActivityUtil::State state;
    int32_t id;  // what the server knows it by
    void (*take)(int32_t id);
    Value make() const { return Value::object({{"itemid", cid}, {"itemnum", count}}); }  // as scripts know it
};
// Those of the otherworld.
std::vector<DrawReward> treasureRewards();

// A pool of prizes with buttons that draw from it. Beside it stand rewards, and who has won what.
class DrawPage : public HostedPage<yaoqianshuUI> {
public:
    void addedToStage() override;
    void setDate(int32_t hid, int32_t ptype) override;
    void dataSource(const Value& id) override;

protected:
    // `type` is that of its records. Not all draws have the player's own ones.
    explicit DrawPage(int32_t type, bool hasOwn = true);

    virtual void ask() const = 0;  // the server, how far the player is
    virtual void draw(size_t button) = 0;
    void stateCame();

    void showFacts(const std::vector<std::string>& facts);
    void showButtons(const std::vector<DrawButton>& buttons);
    void showOwn(const std::vector<ItemCount>& wins);

private:
    enum Tab { Rewards, All, Own };
    void choose(int tab);
    void recordsCame();
    void showTab();
    static std::string leftOf(int64_t seconds);

    const int32_t type_;
    std::vector<ActivityRecord> all_, own_;
    Countdown left_{time, leftOf};
    TabPane& tabs_;
};

void showDrawRewards(List& list, std::vector<DrawReward> rewards);
void showWins(List& list, const std::vector<ActivityRecord>& wins);
// The player's own ones.
std::vector<ActivityRecord> ownWins(const std::vector<ItemCount>& wins);

// Whether something can be had has changed.
void drawsChanged();
bool isAnyDue(const std::vector<DrawReward>& rewards);
