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

SaiJiXiaZhu::SaiJiXiaZhu() : buff_(addOver<UILoader>(jineng2)) {
    constexpr const char* blessing = "20";
    constexpr int mostFlowers = 99999, mostMoney = 10'000'000, betStep = 1000;
    flowers_.MaxNum = mostFlowers;
    bet_.MaxNum = mostMoney;
    bet_.stepSize = betStep;
    flowers_.emptied = bet_.emptied = 0;
    buff_.load(UrlManager::getStateImg(blessing));
    buff_.setSize(jineng2.width(), jineng2.height());
    click(but_qd, &SaiJiXiaZhu::sendFlowers);
    click(btn_xiazhu, &SaiJiXiaZhu::bet);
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
    renwu.setData(&player);
    lab_name.text(finalist.chengzhuname);
    lab_zy.text(MoreUtil::jobName(finalist.chengzhufun));
    showFlowers();
}

// Enough of them make him stronger. A tap on the icon tells how.
void SaiJiXiaZhu::showFlowers() {
    const Value &steps = SaiJiControl::getJsonData()["rose_count"], &buffs = SaiJiControl::getJsonData()["buff"];
    int reached = 0;
    while (reached < static_cast<int>(steps.size()) && finalist_.hua >= steps[reached].i()) ++reached;
    lab_gj1.text("x " + std::to_string(finalist_.hua));
    int32_t buff = reached ? buffs[reached - 1].i() : 0;
    showIf(buff, buff_);
    buff_.toolTip(buff ? UserStateUtil::getSName({.id = buff}) : "");
}

void SaiJiXiaZhu::sendFlowers() {
    int count = flowers_.getNum(), item = SaiJiControl::getJsonData().i("item_id");
    if (count <= 0) return;
    if (heldOf(item) < count) return Prompts::showKuaiJie("saiji_xianhua");
    season().s_sendhua(finalist_.id, count);
}

void SaiJiXiaZhu::bet() {
    constexpr int32_t tooPoor = -3518, betsPaused = -3021;
    SeasonCalendar now = SaiJiControl::now();
    if (bet_.getNum() <= 0) return;
    if (now.getState() == SeasonCalendar::Knockout && now.isOpen()) return AlertCode(betsPaused);
    if (season().money < bet_.getNum()) return AlertCode(tooPoor);
    season().s_xiazhu(finalist_.id, bet_.getNum());
}

static const Registered<SaiJiXiaZhu> saiJiXiaZhu;
static const OfferRow<SaiJiXiaZhu, PlayerCard> finalistRow;
