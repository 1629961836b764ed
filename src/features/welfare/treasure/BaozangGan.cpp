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

// Each turn wins one thing, so some servers say both numbers as one.
static MiBaoVo secretIn(std::string_view body) {
    Reader whole(body), shorter(body);
    auto secret = whole.get<MiBaoVo>();
    if (!whole.ranOut()) return secret;
    MiBaoVo other;
    shorter(other.jifen, other.lunNum);
    shorter.items(other.awarAll, other.lunNum, [&](int32_t& cid) { shorter(cid); });
    shorter(other.xunbaorr, other.mikfday, other.swItemArr);
    return shorter.ranOut() ? secret : other;
}

BaozangGan::BaozangGan() {
    reply(Events::s_tabaojifen, [this](const TreasureCounts& counts) {
        myself().baonum = counts.free;
        weekNum = counts.week;
        SendEvent(Events::jifenchange);
    });
    reply(Events::send_baozangmibao_info, [this](const Message& answer) {
        mibaoOBJ = secretIn(answer.body);
        myself().ChoujiangJifen = mibaoOBJ->jifen;
        SendEvent(Events::jifenchange);
        SendEvent(Events::upmibao_btnsdatas_info);
    });
}

int64_t BaozangGan::tokens() { return heldOf(token); }
bool BaozangGan::isFree(int32_t draws) { return myself().baonum >= draws && myself().tequanLvl > 0; }

bool BaozangGan::isCangBoo() {
    return any(session<ItemDataManager>().getContainer(SequenceUtil::sbaozang), [](auto& item) { return item; });
}

bool BaozangGan::baozangGanBoo() {
    return isFree(1) || isCangBoo() || myself().tanbaoState == 1 || MibaoMangeMain::isBooGan();
}

std::vector<std::string> BaozangGan::pages() {
    std::vector<std::string> names;
    for (size_t i = 0; !languageList(200712, i).empty(); ++i) names.push_back(languageList(200712, i));
    return names;
}

std::vector<Value> BaozangGan::rowsOf(int page) {
    std::vector<Value> rows;
    for (const auto& [key, row] : table("exchange")[page + 1].fields()) {
        int32_t cid = key.i();
        bool isOtherSex = page == 1 && row.i("sex") && table("item")[cid].i("sex") == myself().gender;
        if (isOtherSex || !ItemUtil::canUse(cid) || !reachLvl(row.i("show_lvl"), Silently)) continue;
        rows.push_back(row);
        rows.back().set("cid", cid);
        rows.back().set("index", page + 1);
    }
    sortBy(rows, [](const Value& row) { return row.i("sort"); });
    return rows;
}

bool BaozangGan::canExchange(const Value& row) {
    int32_t needed = row.i("item_id");
    return row.i("jifen") <= myself().ChoujiangJifen && (!needed || heldOf(needed) > 0);
}

bool BaozangGan::duihuanGan(int page) {
    return any(rowsOf(page), [](const Value& row) { return canExchange(row) && whyInVain(row.i("cid")).empty(); });
}

bool BaozangGan::isduiHuanBoo() {
    for (int page = 0; page < static_cast<int>(pages().size()); ++page)
        if (duihuanGan(page)) return true;
    return false;
}

int32_t MibaoMangeMain::day() { return mibao() ? DateUtil::MbKfday(mibao()->mikfday) : 1; }
int64_t MibaoMangeMain::secondsLeft() { return DateUtil::shenyutimeNums(Period::dayOf(day(), 7), 7); }

int32_t MibaoMangeMain::today(const char* part) {
    const Value& tiers = table("jifen_random")[part];
    for (int32_t id : rowIds(tiers)) {
        const Value& days = tiers[id][0]["kaifu_day"];
        if (days[0].i() <= day() && day() <= days[1].i()) return id;
    }
    return 0;
}
// Of the day, or else the last one.
const Value& MibaoMangeMain::tier(const char* part) {
    const Value& tiers = table("jifen_random")[part];
    auto ids = rowIds(tiers);
    int32_t now = today(part);
    return tiers[now || ids.empty() ? now : ids.back()];
}

int32_t MibaoMangeMain::turnsWith(int32_t points) {
    int32_t price = zhuanData()[0].i("sub_point"), most = static_cast<int32_t>(zhuanData().size());
    return mibao() && price > 0 ? std::max(0, std::min(points / price, most) - mibao()->lunNum) : 0;
}
int32_t MibaoMangeMain::cnums() { return mibao() ? turnsWith(mibao()->jifen) : 0; }
MibaoMangeMain::Lapse MibaoMangeMain::lapsing(int32_t points) {
    int32_t left = myself().ChoujiangJifen - points;
    Lapse lapse{cnums() - std::min(cnums(), turnsWith(left))};
    for (const Value& row : xunbData().items())
        if (int32_t count = row.i("count"); !singleOver(count) && singleBoogan(count)) lapse.rewards += left < count;
    return lapse;
}
std::string MibaoMangeMain::picture(size_t place) {
    const std::string all = zhuanData()[0].s("tupian");
    auto pictures = split(all, ',');
    return place < pictures.size() ? std::string(pictures[place]) : "";
}
bool MibaoMangeMain::isgou(int32_t cid) { return mibao() && has(mibao()->awarAll, cid); }
bool MibaoMangeMain::singleOver(int32_t count) { return mibao() && has(mibao()->xunbaorr, count); }
bool MibaoMangeMain::singleBoogan(int32_t count) {
    return mibao() && myself().ChoujiangJifen >= count && !has(mibao()->xunbaorr, -count);
}
bool MibaoMangeMain::duihuanBoo() {
    return any(xunbData().items(),
               [](const Value& row) { return !singleOver(row.i("count")) && singleBoogan(row.i("count")); });
}

namespace {

const Refusal treasure(Silent, {Events::send_baozangmibao_info});

const Controller<BaozangGan> baozangGan;
const RedDot treasures("baozang", BaozangGan::isbaozanGan);
const ButtonCaption secretFor("baozangmibao", [] {
    return MibaoMangeMain::mibao() ? ButtonCaption::timeLeft(MibaoMangeMain::secondsLeft()) : "";
});
const ButtonPicture secretPrize("baozangmibao", [] { return MibaoMangeMain::picture(0); });
const RedDot secret("baozangmibao", [] { return MibaoMangeMain::isBooGan(); });

// For scripts.
const OfferRecord<MiBaoVo> secretRecord;
const ScriptNews<> secretsCame("upmibao_btnsdatas", {Incoming(Events::send_baozangmibao_info)});
const OfferAs secretOnBlackboard("GlobalVar.mibaoOBJ", Told{[] {
                                     ScriptValue secret = toScript(session<BaozangGan>().mibaoOBJ);
                                     if (secret.isNothing()) return secret;
                                     const auto& won = session<BaozangGan>().mibaoOBJ->awarAll;
                                     secret.object()->set("awItem", toScript(won.empty() ? 0 : won.back()));
                                     return secret;
                                 }});
const OfferAs hasNews("GlobalVar.isBaozhang", Told{&BaozangGan::isCangBoo});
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
