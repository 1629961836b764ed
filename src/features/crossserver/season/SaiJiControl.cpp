/*
 * Turns the server's answers about the season into stored state and into events for the windows. A
 * command sent by a method of the header comes back to a reply registered in the constructor,
 * which updates the coins, purchases or flower counts where needed and then sends an event. The
 * number of divisions comes from the counts of the season's battle record, which the answer to a
 * sign-up also fills. The constants at the end offer the same commands, the calendar and some
 * event data to scripts, adding fields that the messages lack.
 */
#include "features/crossserver/season/SaiJiControl.h"

#include "features/crossserver/season/events.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/buttons.h"
#include "screens/texts.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "script/ScriptDetails.h"
#include "world/replication/updates.h"

SaiJiControl::SaiJiControl() {
    addEvent(Events::buySaijiShop, &SaiJiControl::buyShop);
    // The counts are stored before the event goes out, so its listeners already find the new
    // state. The length of numArr later decides how many divisions finalistsCame accepts.
    reply(signUpForSeason, [](const SeasonCounts& counts) {
        getDataObj().state3 = 1;
        getDataObj().numArr = counts.counts;
        SendEvent(Events::MobileKuaFuMateState, session<KuaFuDataControl>().mateStage);
    });
    reply(listChampions,
          [](const std::vector<PlayerCard>& champions) { SendEvent(Events::r_saijidiyilist, champions); });
    reply(listSeasonTasks, [](const std::vector<SeasonTask>& tasks) { SendEvent(Events::r_SJtaskList, tasks); });
    reply(askBracket,
          [](const std::vector<std::vector<BracketEntry>>& divisions) { SendEvent(Events::r_duizhentu, divisions); });
    reply(listFinalists, *this, &SaiJiControl::finalistsCame);
    // The new total is computed here from the number of flowers in the player's own request. With
    // 40 known flowers and 5 sent, the event carries 45. An id that is not yet known starts from
    // 0.
    reply(giveSeasonFlowers, [this](int64_t id, int32_t, Asked<int64_t>, Asked<int32_t> flowers) {
        Alert("赠送成功");
        flowers_[id] += flowers;
        SendEvent(Events::r_sendhua, id, flowers_[id]);
    });
    reply(betOnSeason, [] { Alert("下注成功"); });
    // Flattens the bets, which come grouped by division, into one list. Each record keeps its
    // division, because the row in the window shows the division's name.
    reply(listBets, [](const std::vector<DivisionBets>& divisions) {
        std::vector<SeasonBetRecord> records;
        for (const auto& [division, bets] : divisions)
            for (const SeasonBet& bet : bets) records.push_back({bet.name, bet.money, bet.mymoney, bet.time, division});
        SendEvent(Events::r_xiazhujilu, records);
    });
    reply(useSeasonShop, [this](const SeasonShop& shop) {
        money = shop.money;
        // The answer replaces the whole list of purchases, so an item that is missing from it does
        // not keep its old count.
        shopdic.clear();
        for (const SeasonBought& ware : shop.bought) shopdic[ware.item] = ware.count;
        SendEvent(Events::upDateSaijiMoney);
    });
    // A second reply to the same command, only for the message. A request with item 0 merely asks
    // for the state of the shop, so it must not be reported as a purchase.
    reply(useSeasonShop, [](Asked<int32_t> item, Asked<int32_t>) {
        if (item) alertLanguage(Texts::purchased);
    });
}

// Sorts the finalists by their divisions, and tells the windows.
void SaiJiControl::finalistsCame(const std::vector<Finalist>& finalists) {
    // Each division has its list even if nobody is in it, so the position in the event stays equal
    // to the number of the division. If numArr is empty, all finalists are skipped.
    std::vector<std::vector<PlayerCard>> byDivision(getDataObj().numArr.size());
    for (const auto& [division, card] : finalists) {
        // A card with id 0 is skipped. The cast turns a negative division into a huge number, so
        // this one comparison rejects values on both sides of the range.
        bool isValid = card.id && static_cast<size_t>(division) < byDivision.size();
        if (!isValid) continue;
        byDivision[static_cast<size_t>(division)].push_back(card);
        // Overwrites the count with the one from the server. Flowers sent later are added to it.
        flowers_[card.id] = card.hua;
    }
    SendEvent(Events::r_juesaidata, byDivision);
}

std::string SaiJiControl::divisionName(int32_t division) {
    constexpr int32_t divisionNames = 180180;
    return languageList(divisionNames, static_cast<size_t>(division));
}

namespace {

const Refusal seasonLists(Never, {listChampions, listSeasonTasks, askBracket, listBets, listFinalists});
const Refusal seasonWishes(ByCode, {signUpForSeason, giveSeasonFlowers, betOnSeason, enterSeasonCamp, useSeasonShop});

// The server has changed the player's coins of the season.
const OnFight seasonCoins(34, [](PlayerData&, int64_t gain, int32_t coins) {
    // Here `coins` is the new total and `gain` only the difference, so the total is assigned and
    // not added. Spending coins changes the total without a message.
    constexpr int32_t gainedText = 180193;
    session<SaiJiControl>().money = coins;
    if (gain > 0) Prompts::received(language(gainedText, gain));
    SendEvent(Events::upDateSaijiMoney);
});
const Answer savings(MoneyUtil::seasonCoins, [] { return int64_t{session<SaiJiControl>().money}; });
// The text below the season's button on the main screen.
const ButtonCaption phase("saiji", [] {
    // The state is used directly as the index, so it has to stay within 0 to 4. State 1, for
    // example, gives 积分赛.
    constexpr const char* nameOfPhase[] = {"报名中", "积分赛", "淘汰赛", "备战中", ""};
    return std::string(nameOfPhase[SaiJiControl::now().getState()]);
});
const Controller<SaiJiControl> control;

// For scripts. They ask SaiJiControl for the present phase of the calendar.
template <auto question> auto asksNow() {
    return [] { return (SaiJiControl::now().*question)(); };
}
const Offer<&SaiJiControl::s_baoMing, &SaiJiControl::s_enterMap, &SaiJiControl::s_paihang, &SaiJiControl::s_diyipaihang,
            &SaiJiControl::s_taskList, &SaiJiControl::s_duizhenTu, &SaiJiControl::s_juesai, &SaiJiControl::s_sendhua,
            &SaiJiControl::s_xiazhu, &SaiJiControl::s_xiazhuJulu, &SaiJiControl::buyShop, &SaiJiControl::getJsonData,
            &SaiJiControl::money, &SaiJiControl::shopdic>
    wishes;
const OfferAs calendar[] = {
    {"SaiJiControl.Map_Saiji", Told{[] { return Map_Saiji; }}},
    {"SaiJiControl.getState", asksNow<&SeasonCalendar::getState>()},
    {"SaiJiControl.getTaotaiday", asksNow<&SeasonCalendar::getTaotaiday>()},
    {"SaiJiControl.isJueSai", asksNow<&SeasonCalendar::isJueSai>()},
    {"SaiJiControl.isOver", asksNow<&SeasonCalendar::isOver>()},
    {"SaiJiControl.isShowPaiMing", asksNow<&SeasonCalendar::isShowPaiMing>()},
    {"SaiJiControl.hasPaiHang", asksNow<&SeasonCalendar::hasPaiHang>()},
    {"SaiJiControl.getjifenOverDay", [] { return SaiJiControl::now().knockoutDay; }},
};
// Numbers the matches from 1: the first one in the list gets index 1.
const ScriptDetails matches({"r_SJtaskList"}, [](const ScriptArgs& values) {
    ScriptDetails::each(values[0], [](ScriptObject& match, int place) { match.set("index", place + 1); });
});
// Here the index starts from 0, and it starts again in each division.
const ScriptDetails places({"r_duizhentu"}, [](const ScriptArgs& values) {
    for (const ScriptValue& division : shapes::listOf(values[0])->items)
        ScriptDetails::each(division, [](ScriptObject& entry, int place) { entry.set("index", place); });
});
// Adds the looks of the player to a record for scripts.
void addLook(ScriptObject& card) {
    auto worn = fromScript<std::vector<WornPiece>>(card.get("worn"));
    UsData player = playerOf(card.get("chengzhusex").whole(), card.get("chengzhufun").whole(), worn);
    card.set("data", toScript(std::make_shared<UsData>(player)));
}
// Scripts get null for a division without a champion.
const ScriptDetails champions({"r_saijidiyilist"}, [](const ScriptArgs& values) {
    for (ScriptValue& card : shapes::listOf(values[0])->items)
        if (card.get("chengzhuname").truthy()) addLook(*card.object());
        else card = nullptr;
});
// The cards lie one level deeper than those of the champions, in a list for each division. They
// need no check for an empty place, because finalistsCame has already dropped cards without an id.
const ScriptDetails finalists({"r_juesaidata"}, [](const ScriptArgs& values) {
    for (const ScriptValue& division : shapes::listOf(values[0])->items)
        ScriptDetails::each(division, [](ScriptObject& card, int) { addLook(card); });
});

}  // namespace
