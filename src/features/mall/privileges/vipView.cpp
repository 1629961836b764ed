#include "features/mall/privileges/events.h"
#include "features/mall/privileges/Privileges.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"
#include "velm/ScrollBar.h"
#include "VIP_libao_listUI.h"
#include "VIP_libaoUI.h"
#include "world/notices/events.h"
#include "world/replication/events.h"

namespace {

const Value& vipLevels() { return table("VIP")["vip_item"]; }
// The player's permanent VIP level, without one that he has on trial.
int32_t ownLevel() { return session<UserData>().vipNum(); }

// The button of a VIP level. It has a red dot if the player can take the reward or buy the gift pack.
struct zuoButList : VIP_libao_listUI {
    void dataSource(int32_t level) {
        auto& states = session<Privileges>();
        levelButton.label("VIP " + std::to_string(level));
        bool hasReward = !Privileges::isTaken(states.vip.taken, level);
        bool hasGift = !hasReward && !*states.fristLi && states.isVipCanBuy(level);
        bool canTake = level <= ownLevel() && (hasReward || hasGift);
        showTishi(levelButton, canTake, levelButton.width() - 24, -2);
    }
};

// The page of the VIP levels. For the chosen level it shows the advantages, the boss that the player has to kill for
// it, and the reward. When he has taken the reward, he can buy a gift pack.
class vipView : public VIP_libaoUI {
public:
    vipView() {
        power_.scale(powerClip.height() / 40);
        perkList.scrollBar()->setTishiClip(moreClip);
        levelList.selectHandler(then([this](int32_t index) {
            if (index >= 0) setData(index + 1);
        }));
        click(claimButton, &vipView::claim);
        // Leads to the boss that the player has to kill for the shown level.
        click(bossButton, [this] {
            UIopenManager::Open({.type = "yongzhezhilu", .action = MenuParams::OPEN, .tag = row()["boss_num"][0].i()});
        });
        // The server has sent which rewards the player has taken, or which gift packs he has bought.
        addEvent(Events::sendVipData, &vipView::fill);
        addEvent({Events::zuoshangvip1, Events::viplibaotishi}, [this] {
            levelList.refresh();
            setData(shown_);
        });
    }
    void startOver() override { suggested_ = 0; }
    void addedToStage() override {
        SendEvent(Events::s_vipdata);
        fill();
    }

private:
    // Takes the reward of the shown level. When it was already taken, the same button buys the gift pack.
    void claim() {
        bool isTaken = Privileges::isTaken(states_.vip.taken, shown_);
        if (isTaken) return buy();
        suggested_ = 0;  // afterwards the page shows the next level with a reward
        SendEvent(Events::s_getVipAward, shown_);
    }
    // Fills the list of levels, and shows one of them: the level that the player has chosen himself, or else the one
    // that the page suggests. That is the highest level whose reward he can take. If there is none, it is the level
    // after his own.
    void fill() {
        auto count = static_cast<int32_t>(vipLevels().size());
        int32_t suggested = ownLevel() + 1;
        std::vector<int32_t> levels;
        for (int32_t level = 1; level <= count; ++level) {
            levels.push_back(level);
            if (level <= ownLevel() && !Privileges::isTaken(states_.vip.taken, level)) suggested = level;
        }
        levelList.array<zuoButList>(levels);
        bool hasChosen = suggested_ && shown_ != suggested_;
        suggested_ = suggested > count ? 1 : suggested;  // with the highest level and all rewards it is level 1
        int32_t level = hasChosen ? shown_ : suggested_;
        levelList.selectedIndex(level - 1);
        setData(level);
    }
    void setData(int32_t level) {
        constexpr int combatPower = 3;  // an index in the list of attributes
        shown_ = level;
        levelClip.index(level);
        power_.text(std::to_string(row()["property"][combatPower].i()));
        showPerks(perkList, row().s(perksColumn));
        showCondition();
        showReward();
    }
    // Shows how often the player has killed the boss for this level.
    void showCondition() {
        constexpr int32_t killBoss = 215404;
        bool isReached = shown_ <= ownLevel();
        int32_t boss = row()["boss_num"][0].i(), needed = row()["boss_num"][1].i();
        int32_t killed = isReached ? needed : states_.kills(boss);
        conditionLabel.text(language(killBoss, needed, table("robot")[boss].s("name"),
                                     std::to_string(killed) + "/" + std::to_string(needed)));
        showIf(isReached, reachedImage);
        showIf(!isReached, bossButton);
        bossButton.disabled(shown_ != ownLevel() + 1);
    }
    // Shows the reward of this level, or the gift pack when the reward was taken.
    void showReward() {
        bool isReached = shown_ <= ownLevel(), isTaken = Privileges::isTaken(states_.vip.taken, shown_);
        bool hasGift = isTaken && states_.isVipCanBuy(shown_);
        rewardTitleLabel.text(isTaken ? "等级礼包" : "等级奖励");
        if (isTaken) setAwaditem(items_, row()["vip_item"], row()["vip_num"]);
        else setAwaditem(items_, row()["award_item"], row()["award_num"]);
        priceLabel.text(giftPrice().s() + "元宝");
        usualPriceLabel.text("原价" + row()["yuanjia"][1].s() + "元宝");
        claimButton.label(isTaken ? "购买" : "领取");
        claimButton.disabled(!isTaken && !isReached);
        ObjFilterUtil::showEffect(claimButton, !isTaken && isReached);
        showIf(hasGift, priceLabel, usualPriceLabel);
        showIf(!isTaken || hasGift, claimButton);
        showIf(isTaken && !hasGift, boughtImage);
    }
    // Asks the player whether he wants to buy the gift pack of the shown level.
    void buy() {
        constexpr int32_t notOnTrial = 18038114;
        if (myself().vipLeftTime) return alertLanguage(notOnTrial);
        Price price(MoneyUtil::Yuanbao, giftPrice().i());
        std::string pack = "VIP" + std::to_string(shown_) + "礼包";
        MyAlert({paying, price, "确定花费{0}购买" + pack + "吗？", Order(Events::sendvip_libaoinfo, shown_ - 1)});
    }
    const Value& row() const { return vipLevels()[shown_ - 1]; }
    const Value& giftPrice() const { return row()["xianjia"][1]; }  // in ingots

    Privileges& states_ = session<Privileges>();
    BaseBoxpanel& items_ = addOver<BaseBoxpanel>(rewardPlaceholder, 6, 1);
    ClipText& power_ = addOver<ClipText>(powerClip);
    int32_t shown_ = 1;      // the shown level
    int32_t suggested_ = 0;  // the level that the page has suggested; 0 before the first time
};

const Registered<vipView> vipPage;
const OfferRow<zuoButList> levelRow([](const Value& told) { return told.i("name"); });

}  // namespace
