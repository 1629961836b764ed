/*
 * Keeps what the server tells about the treasure hunt and works out from it what the player can
 * draw, exchange, turn or claim. The replies fill the player's data, weekNum and mibaoOBJ, and
 * then send events so that listeners read the new values. The rules of the secret treasure combine
 * mibaoOBJ with the tier of table rows that fits its day. Until mibaoOBJ has arrived they fall
 * back to harmless results such as no turns, nothing won and day 1. The objects at the end pass
 * the results on to red dots, buttons and scripts.
 */
#include "features/welfare/treasure/BaozangGan.h"

#include "base/lists.h"
#include "base/text.h"
#include "features/welfare/treasure/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/Period.h"
#include "gamedata/rowIds.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/panels/buttons.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/whyDear.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "world/notices/events.h"

// Reads the state of the secret treasure. Some servers leave out the number of won prizes, because it is the same as
// the number of turns.
static MiBaoVo readSecretTreasure(std::string_view body) {
    // The full form is tried first. If the data runs out, the same body is read again from its
    // start as the short form.
    Reader reader(body);
    auto state = reader.get<MiBaoVo>();
    if (!reader.ranOut()) return state;
    Reader shortReader(body);
    MiBaoVo shortState;
    shortReader(shortState.jifen, shortState.lunNum);
    // The number of turns serves as the length of the list: with lunNum 3, three cids are read
    // before the claimed rewards.
    shortReader.items(shortState.awarAll, shortState.lunNum, [&](int32_t& cid) { shortReader(cid); });
    shortReader(shortState.xunbaorr, shortState.mikfday, shortState.swItemArr);
    // If the short form runs out as well, the first reading is returned.
    return shortReader.ranOut() ? state : shortState;
}

// Both replies store their values before they send events, because listeners read the stored state
// and not the message. The points are kept twice, in mibaoOBJ and in the player's data, and must
// stay equal: cnums() uses the former, singleBoogan() the latter.
BaozangGan::BaozangGan() {
    // The free draws, and the draws of this week.
    reply(Events::s_tabaojifen, [this](const TreasureCounts& counts) {
        myself().baonum = counts.free;
        weekNum = counts.week;
        SendEvent(Events::jifenchange);
    });
    // The state of the secret treasure, which also has the player's points.
    reply(Events::send_baozangmibao_info, [this](const Message& answer) {
        mibaoOBJ = readSecretTreasure(answer.body);
        myself().ChoujiangJifen = mibaoOBJ->jifen;
        SendEvent(Events::jifenchange);
        SendEvent(Events::upmibao_btnsdatas_info);
    });
}

int64_t BaozangGan::tokens() { return heldOf(token); }
// The free draws must cover the whole request: with 3 left, a single draw is free but ten aren't.
// Without a tequanLvl above 0 none is free.
bool BaozangGan::isFree(int32_t draws) { return myself().baonum >= draws && myself().tequanLvl > 0; }

bool BaozangGan::isCangBoo() {
    // An empty entry doesn't count, so a container with nothing but empty entries gives false.
    return any(session<ItemDataManager>().getContainer(SequenceUtil::sbaozang), [](auto& item) { return item; });
}

bool BaozangGan::baozangGanBoo() {
    constexpr int32_t claimable = 1;
    return isFree(1) || isCangBoo() || myself().tanbaoState == claimable || MibaoMangeMain::isBooGan();
}

// The names end at the first empty text, so a gap in the list would hide all pages after it.
std::vector<std::string> BaozangGan::pages() {
    constexpr int32_t pageNames = 200712;
    std::vector<std::string> names;
    for (size_t i = 0; !languageList(pageNames, i).empty(); ++i) names.push_back(languageList(pageNames, i));
    return names;
}

// Pages count from 0 here but from 1 in the table, so page 0 reads table page 1.
std::vector<Value> BaozangGan::rowsOf(int page) {
    std::vector<Value> rows;
    int tablePage = page + 1;
    for (const auto& [key, row] : table("exchange")[tablePage].fields()) {
        int32_t cid = key.i();
        // On the second page some rows are hidden from players of the item's own gender.
        bool isHiddenFromGender = page == 1 && row.i("sex") && table("item")[cid].i("sex") == myself().gender;
        if (isHiddenFromGender || !ItemUtil::canUse(cid) || !reachLvl(row.i("show_lvl"), Silently)) continue;
        rows.push_back(row);
        // The cid is the row's key in the table, so it is written into the row for users such as
        // duihuanGan().
        rows.back().set("cid", cid);
        rows.back().set("index", tablePage);
    }
    sortBy(rows, [](const Value& row) { return row.i("sort"); });
    return rows;
}

bool BaozangGan::canExchange(const Value& row) {
    int32_t otherItem = row.i("item_id");  // some offers take an item in addition to the points
    // Holding one of the other item is enough.
    bool hasItem = !otherItem || heldOf(otherItem) > 0;
    return hasItem && row.i("jifen") <= myself().ChoujiangJifen;
}

bool BaozangGan::duihuanGan(int page) {
    // An offer counts only if it can be paid for and whyInVain() has no objection to the item.
    return any(rowsOf(page), [](const Value& row) { return canExchange(row) && whyInVain(row.i("cid")).empty(); });
}

bool BaozangGan::isduiHuanBoo() {
    for (int page = 0; page < static_cast<int>(pages().size()); ++page)
        if (duihuanGan(page)) return true;
    return false;
}

int32_t MibaoMangeMain::day() { return mibao() ? DateUtil::MbKfday(mibao()->mikfday) : 1; }
int64_t MibaoMangeMain::secondsLeft() {
    constexpr int32_t week = 7;
    return DateUtil::shenyutimeNums(Period::dayOf(day(), week), week);
}

// Both ends of the range count, and the first fitting tier wins. With days 1 to 7, day 7 still
// fits and day 8 goes on to the next tier. The range is read from the tier's first row; 0 means
// that no tier fits.
int32_t MibaoMangeMain::todaysTier(const char* part) {
    const Value& tiers = table("jifen_random")[part];
    for (int32_t id : rowIds(tiers)) {
        const Value& days = tiers[id][0]["kaifu_day"];
        if (days[0].i() <= day() && day() <= days[1].i()) return id;
    }
    return 0;
}
// The rows of today's tier. If no tier is for today, the last one is used.
const Value& MibaoMangeMain::tier(const char* part) {
    const Value& tiers = table("jifen_random")[part];
    int32_t tier = todaysTier(part);
    auto ids = rowIds(tiers);
    if (!tier && !ids.empty()) tier = ids.back();
    return tiers[tier];
}

// The turns that the player would have left with so many points.
int32_t MibaoMangeMain::turnsWith(int32_t points) {
    // Each row of the tier allows one turn, and the first row's price is used for all of them.
    // With a price of 100, 350 points, 8 rows and 2 turns made, min(3, 8) - 2 leaves 1 turn. A
    // price of 0 or less gives no turns, which also avoids a division by zero.
    int32_t price = zhuanData()[0].i("sub_point"), allTurns = static_cast<int32_t>(zhuanData().size());
    if (!mibao() || price <= 0) return 0;
    return std::max(0, std::min(points / price, allTurns) - mibao()->lunNum);
}
int32_t MibaoMangeMain::cnums() { return mibao() ? turnsWith(mibao()->jifen) : 0; }
// Tells what the player would give up by spending points elsewhere. In the example of turnsWith(),
// spending 100 of the 350 points leaves 250, so min(2, 8) - 2 is 0 and one turn is lost. Rewards
// count only if they are claimable now and the remaining points fall short of them.
MibaoMangeMain::Lost MibaoMangeMain::lostBySpending(int32_t points) {
    int32_t pointsLeft = myself().ChoujiangJifen - points;
    Lost lost{.turns = std::max(0, cnums() - turnsWith(pointsLeft))};
    for (const Value& row : xunbData().items()) {
        int32_t neededPoints = row.i("count");
        bool isClaimable = !singleOver(neededPoints) && singleBoogan(neededPoints);
        if (isClaimable && pointsLeft < neededPoints) ++lost.rewards;
    }
    return lost;
}
std::string MibaoMangeMain::picture(Picture where) {
    const std::string skins = zhuanData()[0].s("tupian");  // separated by commas
    auto pictures = split(skins, ',');
    // A position beyond the list gives an empty string, which the wheel's page takes as a sign to
    // hide the picture.
    return where < pictures.size() ? std::string(pictures[where]) : "";
}
bool MibaoMangeMain::isgou(int32_t cid) { return mibao() && has(mibao()->awarAll, cid); }
bool MibaoMangeMain::singleOver(int32_t points) { return mibao() && has(mibao()->xunbaorr, points); }
bool MibaoMangeMain::singleBoogan(int32_t points) {
    // A negative entry in xunbaorr also bars the reward. A claimed reward is stored as a positive
    // number and isn't noticed here, so callers check singleOver() too.
    return mibao() && myself().ChoujiangJifen >= points && !has(mibao()->xunbaorr, -points);
}
bool MibaoMangeMain::duihuanBoo() {
    return any(xunbData().items(),
               [](const Value& row) { return !singleOver(row.i("count")) && singleBoogan(row.i("count")); });
}

namespace {

const Refusal treasure(Silent, {Events::send_baozangmibao_info});

const Controller<BaozangGan> baozangGan;
const RedDot treasures("baozang", BaozangGan::isbaozanGan);
const ButtonCaption secretTimeLeft("baozangmibao", [] {
    // The caption stays empty until the state has arrived.
    return MibaoMangeMain::mibao() ? ButtonCaption::timeLeft(MibaoMangeMain::secondsLeft()) : "";
});
const ButtonPicture secretPrize("baozangmibao", [] { return MibaoMangeMain::picture(MibaoMangeMain::OnButton); });
const RedDot secret("baozangmibao", [] { return MibaoMangeMain::isBooGan(); });

// For scripts.
const OfferRecord<MiBaoVo> secretRecord;
const ScriptNews<> secretsCame("upmibao_btnsdatas", {Incoming(Events::send_baozangmibao_info)});
const OfferAs secretOnBlackboard("GlobalVar.mibaoOBJ", Told{[] {
                                     ScriptValue secret = toScript(session<BaozangGan>().mibaoOBJ);
                                     // This check must come first, since the next line reaches
                                     // into mibaoOBJ.
                                     if (secret.isNothing()) return secret;
                                     const auto& won = session<BaozangGan>().mibaoOBJ->awarAll;
                                     // Wins are appended, so the last entry is the latest prize; 0
                                     // means none yet.
                                     secret.object()->set("awItem", toScript(won.empty() ? 0 : won.back()));
                                     return secret;
                                 }});
const OfferAs hasItemsInWarehouse("GlobalVar.isBaozhang", Told{&BaozangGan::isCangBoo});
using Secret = MibaoMangeMain;
const Offer<&BaozangGan::baozangGanBoo, &BaozangGan::isbaozanGan, &BaozangGan::isCangBoo, &BaozangGan::isduiHuanBoo,
            &BaozangGan::duihuanGan, &Secret::zhuanData, &Secret::xunbData, &Secret::cnums, &Secret::iszuidaMax,
            &Secret::isgou, &Secret::singleOver, &Secret::singleBoogan, &Secret::duihuanBoo, &Secret::isBooGan,
            &Secret::zhundang, &Secret::xunbdang>
    treasureRules;
const OfferAs treasureTables[] = {
    {"MibaoMangeMain.getObj", [] { return table("jifen_random"); }},
    {"BaozangGan.lengArrd", Told{&BaozangGan::pages}},
};

}  // namespace
