#include "features/crossserver/season/SaiJiXiaZhu.h"

#include "combat/ComState.h"
#include "features/crossserver/season/events.h"
#include "features/crossserver/season/SaiJiControl.h"
#include "features/crossserver/season/SeasonCalendar.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UrlManager.h"
#include "velm/OfferRow.h"
#include "velm/UILoader.h"

// Sets the limits for the numbers of flowers and coins that the player can enter, and connects the buttons.
SaiJiXiaZhu::SaiJiXiaZhu() : buff_(addOver<UILoader>(buffIcon)) {
    constexpr const char* blessingIcon = "20";
    constexpr int mostFlowers = 99999, mostMoney = 10'000'000, betStep = 1000;
    flowers_.MaxNum = mostFlowers;
    bet_.MaxNum = mostMoney;
    bet_.stepSize = betStep;
    flowers_.emptied = 0;  // an empty field means 0
    bet_.emptied = 0;
    buff_.load(UrlManager::getStateImg(blessingIcon));
    buff_.setSize(buffIcon.width(), buffIcon.height());
    click(sendFlowersButton, &SaiJiXiaZhu::sendFlowers);
    click(betButton, &SaiJiXiaZhu::bet);
    // A finalist has got flowers, and has so many now.
    addEvent(Events::r_sendhua, [this](int64_t id, int32_t flowers) {
        if (id == finalist_.id) {
            finalist_.hua = flowers;
            showFlowers();
        }
    });
}

void SaiJiXiaZhu::dataSource(const PlayerCard& finalist) {
    if (finalist.id != finalist_.id) {
        flowers_.setNum(1);
        bet_.setNum(bet_.stepSize);
    }
    finalist_ = finalist;
    UsData player = playerOf(finalist.chengzhusex, finalist.chengzhufun, finalist.worn);
    finalistFigure.setData(&player);
    nameLabel.text(finalist.chengzhuname);
    classLabel.text(MoreUtil::jobName(finalist.chengzhufun));
    showFlowers();
}

// Shows how many flowers the finalist has got. With enough of them he gets a buff for the final, in several steps. Its
// icon explains it in a tool tip.
void SaiJiXiaZhu::showFlowers() {
    const Value& flowersForStep = SaiJiControl::getJsonData()["rose_count"];
    const Value& buffs = SaiJiControl::getJsonData()["buff"];
    int steps = 0;
    while (steps < static_cast<int>(flowersForStep.size()) && finalist_.hua >= flowersForStep[steps].i()) ++steps;
    int32_t buff = steps ? buffs[steps - 1].i() : 0;
    flowersLabel.text("x " + std::to_string(finalist_.hua));
    showIf(buff, buff_);
    buff_.toolTip(buff ? UserStateUtil::getSName({.id = buff}) : "");
}

void SaiJiXiaZhu::sendFlowers() {
    int count = flowers_.getNum();
    int32_t flower = SaiJiControl::getJsonData().i("item_id");
    if (count <= 0) return;
    if (heldOf(flower) < count) return Prompts::showKuaiJie("saiji_xianhua");  // offers to buy flowers
    season().s_sendhua(finalist_.id, count);
}

// Bets on the finalist. During the matches no bets are taken.
void SaiJiXiaZhu::bet() {
    constexpr int32_t tooFewCoinsText = -3518, betsPausedText = -3021;
    SeasonCalendar now = SaiJiControl::now();
    bool areMatchesOn = now.getState() == SeasonCalendar::Knockout && now.isOpen();
    if (bet_.getNum() <= 0) return;
    if (areMatchesOn) return AlertCode(betsPausedText);
    if (season().money < bet_.getNum()) return AlertCode(tooFewCoinsText);
    season().s_xiazhu(finalist_.id, bet_.getNum());
}

static const Registered<SaiJiXiaZhu> saiJiXiaZhu;
static const OfferRow<SaiJiXiaZhu, PlayerCard> finalistRow;
