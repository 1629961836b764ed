#include "features/mall/privileges/events.h"
#include "features/mall/privileges/Privileges.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "tequan_listUI.h"
#include "tequanUI.h"
#include "velm/ObjFilterUtil.h"
#include "world/replication/events.h"

namespace {

constexpr int shownCards = 3;

const Value& levels() { return table("VIP")["vip_month"]; }

// The card of a level: its advantages, its reward, and whether the player has taken it.
struct tequanItem : tequan_listUI {
    BaseBoxpanel& items = addOver<BaseBoxpanel>(rewardPlaceholder, shownCards, 1);

    tequanItem() {
        items.targetObj(0, width());
        click(claimButton, [] { SendEvent(Events::s_tequanaward); });
        ObjFilterUtil::showEffect(claimButton, true);
    }
    void dataSource(const Value& row) override { show(row.i("index")); }  // called by scripts
    // Shows the card of a level. The card is hidden if there is no such level.
    void show(int32_t level) {
        visible(level <= static_cast<int32_t>(levels().size()));
        const Value& row = levels()[level - 1];
        setAwaditem(items, row["award_item"], row["award_num"]);
        levelLabel.text("特权" + std::to_string(level) + "级");
        showPerks(perkList, row.s(perksColumn));
        bool isOtherLevel = level_ != level;
        if (isOtherLevel) perkList.scrollTo(0);
        level_ = level;
        int32_t ownLevel = myself().tequanLvl;
        bool canClaim = level == ownLevel && !Privileges::isTaken(session<Privileges>().privilege.taken, level);
        showIf(canClaim, claimButton);
        showIf(level == ownLevel && !canClaim, claimedImage);
        showIf(level <= ownLevel, reachedImage);
    }

    int32_t level_ = 0;  // the shown level
};

// The page with the levels of the privileges. It shows three cards at once. The player reaches a level by buying
// ingots.
class TequanView : public tequanUI {
public:
    TequanView() {
        click(leftButton, [this] { showCards(first_ - 1); });
        click(rightButton, [this] { showCards(first_ + 1); });
        addEvent(Events::zuoshangvip1, &TequanView::showLevels);
    }
    void startOver() override { level_ = -1; }
    void addedToStage() override {
        SendEvent(Events::s_tequandata);
        showLevels();
    }

private:
    // Updates the cards. When the page was opened or the player's level has changed, the card of his level comes first.
    void showLevels() {
        if (level_ != myself().tequanLvl) {
            level_ = myself().tequanLvl;
            first_ = level_ - 1;
        }
        showCards(first_);
        showNext();
    }
    // Shows three cards. `first` is the index of the left one.
    void showCards(int first) {
        int last = std::max(0, static_cast<int>(levels().size()) - shownCards);
        first_ = std::clamp(first, 0, last);
        showIf(first_ > 0, leftButton);
        showIf(first_ < last, rightButton);
        left_.show(first_ + 1);
        middle_.show(first_ + 2);
        right_.show(first_ + 3);
    }
    // Shows the player's level, and how many ingots he has to buy for the next one.
    void showNext() {
        int32_t ownLevel = myself().tequanLvl;
        presentLevelLabel.text("当前特权等级 " + std::to_string(ownLevel));
        if (ownLevel >= static_cast<int32_t>(levels().size())) return nextLevelLabel.text("已是最高特权");
        int32_t missingIngots = levels()[ownLevel]["gold_tote"][0].i() - session<Privileges>().privilege.total;
        nextLevelLabel.text(missingIngots < 0 ? "下一级特权已激活"
                                              : "再充值" + std::to_string(missingIngots) + "元宝可升级");
    }

    tequanItem &left_ = part("tequan1"), &middle_ = part("tequan2"), &right_ = part("tequan3");
    int first_ = 0;  // the index of the left card
    int level_ = 0;  // the player's level when the cards were chosen
};

const Registered<TequanView, tequanItem> tequanView;

}  // namespace
