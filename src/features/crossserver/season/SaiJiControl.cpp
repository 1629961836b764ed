#include "features/crossserver/season/SaiJiControl.h"

#include "features/crossserver/season/events.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/buttons.h"
#include "screens/widgets/events.h"
#include "world/replication/updates.h"

SaiJiControl::SaiJiControl() {
    addEvent(Events::buySaijiShop, &SaiJiControl::buyShop);
    reply<ByCode>(502261, [](const SeasonCounts& counts) {
        getDataObj().state3 = 1, getDataObj().numArr = counts.counts;
        SendEvent(Events::MobileKuaFuMateState, session<KuaFuDataControl>().mateStage);
    });
    reply<ByCode>(502267, [] {});
    reply<Always>(502259,
                  [](const std::vector<PlayerCard>& champions) { SendEvent(Events::r_saijidiyilist, champions); });
    reply<Always>(502260, [](const std::vector<SeasonTask>& tasks) { SendEvent(Events::r_SJtaskList, tasks); });
    reply<Always>(502263,
                  [](const std::vector<std::vector<BracketEntry>>& all) { SendEvent(Events::r_duizhentu, all); });
    reply<Always>(502269, [](const std::vector<Finalist>& all) { SendEvent(Events::r_juesaidata, all); });
    reply<ByCode>(502264, [this](int64_t id, int32_t) {
        Alert("赠送成功");
        SendEvent(Events::r_sendhua, id, takeFirst());
    });
    refused<ByCode>(502264, [this](int32_t) { takeFirst(); });
    reply<ByCode>(502266, [] { Alert("下注成功"); });
    reply<Always>(502268, [](const std::vector<DivisionBets>& all) { SendEvent(Events::r_xiazhujilu, all); });
    reply<ByCode>(502610, [this](const SeasonShop& shop) {
        constexpr int32_t wasBought = 10037;
        money = shop.money;
        shopdic.clear();
        for (const SeasonBought& one : shop.bought) shopdic[one.item] = one.count;
        SendEvent(Events::upDateSaijiMoney);
        if (std::exchange(sendBuyId_, 0)) alertLanguage(wasBought);
    });
}

int32_t SaiJiControl::takeFirst() {
    int32_t first = flowers_.empty() ? 0 : flowers_.front();
    if (!flowers_.empty()) flowers_.pop_front();
    return first;
}

std::string SaiJiControl::divisionName(int32_t division) { return languageList(180180, static_cast<size_t>(division)); }

namespace {

const OnFight coins(34, [](PlayerData&, int64_t gain, int32_t now) {
    constexpr int32_t gained = 180193;
    session<SaiJiControl>().money = now;
    if (gain > 0) Prompts::received(language(gained, gain));
    SendEvent(Events::upDateSaijiMoney);
});
const Answer savings(MoneyUtil::seasonCoins, [] { return int64_t{session<SaiJiControl>().money}; });
const ButtonCaption phase("saiji", [] {
    constexpr const char* phases[] = {"报名中", "积分赛", "淘汰赛", "备战中", ""};
    return std::string(phases[SaiJiControl::now().getState()]);
});
const Controller<SaiJiControl> control;

}  // namespace
