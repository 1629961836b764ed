#include "features/guild/HanghuiNewControl.h"

#include "base/clock.h"
#include "base/text.h"
#include "chengweihuizhangUI.h"
#include "config/GlobalConfig.h"
#include "features/guild/events.h"
#include "features/guild/window/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemUses.h"
#include "gamedata/Scenes.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/room.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "script/ScriptDetails.h"
#include "script/session.h"
#include "world/entities/events.h"
#include "world/replication/events.h"

namespace {

const Refusal guildNews(Never, {contributionChanged});
const Refusal guildNewsQuietly(Silent, {Events::s_jionhc, askGuild, unusedGuildNews, newMembership, guildLevelChanged,
                                        guildFundsChanged, guildPostChanged, otherUnusedGuildNews});

constexpr int32_t leftTooLately = -2613, siege = 19;

struct HanghuiSeccess : chengweihuizhangUI {
    HanghuiSeccess() {
        click(btn_queding, [this] { close("ok"); });
    }
    void setHuiname(const std::string& guild) { lab_name.text(guild); }
};

}  // namespace

HanghuiNewControl::HanghuiNewControl() : mayJoin_(SystemOpen::OpenMobuleBoo("hanghui", Silently)) {
    listenForItself();
    listenForMembers();
    listenForPackets();
    listenForStore();
}

void HanghuiNewControl::start() {
    guild_ = myself().familyId;
    askAll();
    askApplicants();
}

void HanghuiNewControl::askAll() {
    SendEvent(Events::s_myfamilyinfo);
    SendEvent(Events::s_h_tuteng);
    if (myself().familyId) con.Send(Events::s_getHongbaojilu);
    con.Send(Events::s_sendonlinetimenum);
}

void HanghuiNewControl::askApplicants() {
    if (isLeading()) SendEvent(Events::s_h_sqlist);
}

// What waited for him in the guild before is no longer his. In the same one somebody has another post.
void HanghuiNewControl::membershipChanged() {
    if (guild_ == myself().familyId) return SendEvent(Events::s_myfamilyinfo);
    guild_ = myself().familyId;
    SendEvent(Events::membershipEnds);
    buildings.clear();
    packetsCame({});
    askAll();
}

// Another level or contribution may be enough for a building.
void HanghuiNewControl::tellChange() {
    SendEvent(Events::r_myfamilyinfo);
    SendEvent(Events::r_h_tuteng, {buildings});
}

void HanghuiNewControl::recommend() {
    if (myself().familyId || !takeTurn(Turn::Offer, then(&HanghuiNewControl::recommend))) return;
    UIopenManager::Open({.type = "tuijian", .action = MenuParams::OPEN});
}

void HanghuiNewControl::listenForItself() {
    addEvent(Events::s_familychange, &HanghuiNewControl::membershipChanged);
    addEvent(Events::playerlvlup, [this] {
        bool mayJoin = SystemOpen::OpenMobuleBoo("hanghui", Silently);
        if (mayJoin_ != mayJoin) {
            mayJoin_ = mayJoin;
            recommend();
        }
    });
    addEvent(Events::s_myfamilyinfo, [this] {
        if (myself().familyId) con.Send(askGuild);
    });
    addEvent(Events::s_h_tuteng, [this] {
        if (myself().familyId) con.Send(listGuildBuildings);
    });
    addEvent(Events::s_creathanghui, [this](const std::string& name, int32_t from) {
        session<UserData>().foundsGuild = true;
        con.Send(foundGuild, name, from);
    });
    addEvent(Events::u_jionhnaghui, [this] { doOnce(200, [] { SendEvent(Events::s_getYaoList); }); });
    addEvent(Events::s_delfamily, [this] { con.Send(dissolveGuild, std::string()); });
    addEvent(Events::s_buyh_shop, [this](const ShopVo& entry) { con.Send(buyInGuildShop, entry.cid, entry.conts); });
    addEvent(Events::s_hanghuizhaoji, [this](int32_t activity) {
        con.Post(summonGuild, activity);  // only the others hear of it
        alertLanguage(215346);
    });

    reply(askGuild, *this, &HanghuiNewControl::recordCame);
    reply(listGuildBuildings, [this](const std::vector<GuildBuilding>& all) {
        buildings = all;
        SendEvent(Events::r_h_tuteng, {buildings});
    });
    reply(Events::s_h_jianzhu_shengji, [this](int32_t building) {
        if (auto* known = findIn(buildings, building, &GuildBuilding::id)) ++known->lvl;
        else buildings.push_back({building, 1});
        SendEvent(Events::r_h_tuteng, {buildings});
    });
    reply(foundGuild, [](int32_t count, const Asked<std::string>& name, Asked<int32_t>) {
        myself().chuanhui = count;
        SendEvent(Events::s_creathanghui1);
        auto& founded = session<HanghuiSeccess>();
        founded.setHuiname(name);
        founded.popup();
    });
    failed(foundGuild, [](int32_t) { session<UserData>().foundsGuild = false; });
    reply(Events::s_jionhc,
          [](const Asked<std::string>& guild, Asked<int32_t>) { Alert(language(10148, guild.value)); });
    refused(Events::s_jionhc, [](int32_t code, int32_t left) { refusedToJoin(code, left); });
    reply(Events::s_changedesc, [](const Asked<std::string>& text) {
        session<UserData>().hcData.desc = text;
        SendEvent(Events::r_myfamilyinfo);
    });
    refused(Events::s_changedesc, [](int32_t) { SendEvent(Events::r_myfamilyinfo); });  // the old one stands again
    reply(Events::s_exitfamily, *this, &HanghuiNewControl::hasLeft);
    reply(dissolveGuild, *this, &HanghuiNewControl::hasLeft);
    reply({unusedGuildNews, otherUnusedGuildNews}, [] {});
    reply(Events::s_xuanzhan, [] { AlertCode(-2677); });
    reply(summonGuild, *this, &HanghuiNewControl::summoned);

    reply(newMembership, [](int64_t guild) {
        myself().familyId = guild;
        SendEvent(Events::s_familychange);
    });
    reply(guildPostChanged, [](int32_t post) {
        session<UserData>().hcData.state = myself().familyState = post;
        SendEvent(Events::s_familychange);
    });
    reply(guildLevelChanged, [this](int32_t level) {
        session<UserData>().hcData.lvl = myself().familyLvl = level;
        tellChange();
    });
    reply(contributionChanged, *this, &HanghuiNewControl::contributed);
    reply(guildFundsChanged, *this, &HanghuiNewControl::fundsChanged);
    reply(refusedByGuild, [](const std::string& guild) {
        Alert(language(215210, guild));
        SendEvent(Events::r_jionhc);
    });
    reply(applicantCame, [] { SendEvent(Events::s_tongyiaddtishi); });
}

void HanghuiNewControl::listenForMembers() {
    follow(*this, [] { return std::pair(myself().familyId, isLeading()); }).tell([this](const auto&) {
        askApplicants();
    });
    addEvent(Events::s_tongyiaddtishi, &HanghuiNewControl::askApplicants);
    addEvent(Events::s_zidongfamily,
             [this](bool isOpen, int32_t level) { con.Send(setGuildEntry, int32_t{!isOpen}, level); });
    reply({listGuildMembers, Events::s_hjulu}, [] {});  // a script may ask when no window is open
    reply(Events::s_h_sqlist, [this](const std::vector<GuildApplicant>& all) { applicants = all; });
    refused(Events::s_h_sqlist, [this] { applicants.clear(); });
    reply(Events::s_tongyiadd, [this] {
        con.Send(Events::s_h_sqlist);
        SendEvent(Events::s_myfamilyinfo);
    });
    reply(Events::s_jujueadd, [this] { con.Send(Events::s_h_sqlist); });
    // somebody else has answered him
    refused({Events::s_tongyiadd, Events::s_jujueadd}, [this] { con.Send(Events::s_h_sqlist); });
    reply(Events::s_out_user, [] {
        SendEvent(Events::membersChanged);
        SendEvent(Events::s_myfamilyinfo);
    });
    reply(Events::s_fuhuizhang, [] { SendEvent(Events::membersChanged); });
    reply(Events::s_zhuangrang, [] {
        myself().familyState = session<UserData>().hcData.state = Elder;
        SendEvent(Events::s_familychange);
    });
    reply(setGuildEntry, [](Asked<int32_t>, Asked<int32_t> level) {
        session<UserData>().hcData.cangkuLvl = level;
        Alert("设置成功");
    });
    refused(setGuildEntry, [] { SendEvent(Events::s_myfamilyinfo); });  // the old setting stands again
}

void HanghuiNewControl::listenForPackets() {
    addEvent({Events::s_gengxinhongbao, Events::s_lingquhongbao}, [this] { con.Send(Events::s_getHongbaojilu); });
    addEvent(Events::s_cangkujilu, [this] { con.Send(listPacketJournal, 4); });
    reply(Events::s_sendhongbao, [] { alertLanguage(1012255); });  // it is sent
    reply(Events::s_getHongbaojilu, *this, &HanghuiNewControl::packetsCame);
    reply(Events::s_getHongbao, [] { SendEvent(Events::s_getHongbaojilu); });
    refused(Events::s_getHongbao, [] { SendEvent(Events::s_getHongbaojilu); });  // others were faster
    reply(Events::s_sendonlinetimenum, *this, &HanghuiNewControl::onlineTimeCame);
    reply(Events::s_getYaoList, *this, &HanghuiNewControl::shakesCame);
}

// What the members share.
void HanghuiNewControl::listenForStore() {
    addEvent(Events::s_chaicangku, [](const std::shared_ptr<PropsVO>& item, int32_t type) {
        auto count = static_cast<int32_t>(item->counts);
        if (type == 1) return SendEvent(Events::s_juanxian, *item, count);
        constexpr int32_t tooLittleGiven = -2638;
        int64_t price = table("item")[item->cid].i("buy_exp") * item->counts;
        if (session<UserData>().hcData.gongxian < price) return AlertCode(tooLittleGiven);
        SendEvent(Events::s_tiqucangku, *item, count);
    });
    // Pairs of slots and counts, or of levels and 1.
    addEvent(Events::s_cuihuicangku,
             [this](int32_t seq, int32_t count, const std::optional<std::vector<int32_t>>& levels) {
                 std::vector<std::array<int32_t, 2>> all;
                 for (int32_t level : levels.value_or(std::vector<int32_t>())) all.push_back({level, 1});
                 if (!levels) all.push_back({seq, count});
                 con.Send(destroyStoredItems, all);
             });
    reply(itemStored, [](const StoredItem& item) { SendEvent(Events::addchangku, item.make()); });
    reply(storedItemGone, [](int32_t seq) { SendEvent(Events::delchangku, seq); });
}

void HanghuiNewControl::recordCame(const GuildRecord& record) {
    Hhvo& guild = session<UserData>().hcData;
    guild.name = record.name;
    guild.huleader = record.huleader;
    guild.user_num = record.user_num;
    guild.lvl = record.lvl;
    guild.money = record.money;
    guild.state = record.state;
    guild.gongxian = record.gongxian;
    guild.desc = record.desc;
    guild.hasAwad = record.hasAwad;
    guild.zidong = record.zidong;
    guild.cangkuLvl = record.cangkuLvl;
    guild.cangTime = record.cangTime;
    myself().familyName = record.name;
    myself().familyLvl = record.lvl;
    myself().familyState = record.state;
    tellChange();
}

void HanghuiNewControl::contributed(int32_t change, int32_t now) {
    Alert(language(change > 0 ? 10128 : 10129, std::abs(int64_t{change})));
    session<UserData>().hcData.gongxian = now;
    tellChange();
}

void HanghuiNewControl::fundsChanged(const GuildFunds& funds) {
    session<UserData>().hcData.money = funds.money;
    if (funds.id == myself().id) Alert(language(funds.change > 0 ? 1016234 : 1016235, std::abs(int64_t{funds.change})));
    SendEvent(Events::s_h_money);
}

void HanghuiNewControl::hasLeft() {
    myself().familyId = 0;
    myself().familyName.clear();
    SendEvent(Events::s_familychange);
}

// `left` is when he has left another one.
void HanghuiNewControl::refusedToJoin(int32_t code, int32_t left) {
    if (code == leftTooLately) {
        constexpr int32_t pause = 7200;
        int32_t wait = GlobalConfig::daojishi(int64_t{left} + pause);
        if (left > 1 && wait > 0) Alert(language(215324, DateUtil::getPeriodTimes(wait)));
    } else AlertCode(code);
    SendEvent(Events::r_jionhc);
    SendEvent(Events::u_jionhnaghui);
}

// Who leads the guild calls it together.
void HanghuiNewControl::summoned(int32_t activity) {
    int32_t scene = myself().sceneId;
    if (activity == siege && (scene == MAP_TOLVEK || scene == MAP_TOLVEK_B)) return;
    auto joining = [](int32_t activity) -> Asking {
        auto join = [](int32_t activity) {
            const Value& row = table("activity")[activity];
            if (!row.isNull()) session<GameStatic>().sendes(row);
        };
        return {language(activity == siege ? 215276 : 215344, table("activity")[activity].s("name")), {join, activity}};
    };
    MyAlert({joining, activity}, {.ok = language(1016226)});
}

void HanghuiNewControl::onlineTimeCame(int32_t seconds) {
    online_ = seconds;
    onlineSince_ = CacheTimer::time;
    con.Send(Events::s_getYaoList);
}

// Until one may shake the server is asked again when the time has come.
void HanghuiNewControl::shakesCame(const GuildShakes& came) {
    constexpr int32_t reserve = 5;
    shakes = came;
    Due due = yaotimes();
    if (due.wait > 0) doOnce((due.wait + reserve) * 1000, [] { SendEvent(Events::s_sendonlinetimenum); });
    SendEvent(Events::r_getYaoList, shakes.zong, shakes.cishu, shakes.rows);
}

void HanghuiNewControl::packetsCame(const std::vector<GuildPacket>& all) {
    packets = all;
    drop(packets, [](const GuildPacket& packet) { return packet.isAward == 1; });
    SendEvent(Events::r_getHongbaojilu, packets);
    SendEvent(Events::r_getHongbaojilu1, packets);
}

bool HanghuiNewControl::isLeading() { return myself().familyId && myself().familyState <= Deputy; }

const Value& HanghuiNewControl::hanghuishuju(Terms id) {
    const Value& rows = table("league")[100001];
    for (const Value& row : rows.items())
        if (row.i("id") == id) return row;
    return rows[0];
}

int32_t HanghuiNewControl::levelOf(int32_t building) const {
    return fieldOf(buildings, building, &GuildBuilding::id, &GuildBuilding::lvl);
}

bool HanghuiNewControl::canRaise(const GuildBuilding& building) const {
    const Value& next = table("league_build")[building.id][building.lvl];
    const Hhvo& guild = session<UserData>().hcData;
    return !next.isNull() && guild.lvl >= next.i("level") && guild.gongxian >= next.i("gongxian");
}

bool HanghuiNewControl::canRaiseAny() const {
    return myself().familyId &&
           any(table("league_build").fields(), [&](const Value::Field& row) { return canRaise(row.key.i()); });
}

int32_t HanghuiNewControl::OnLineTime() const {
    return online_ + static_cast<int32_t>((CacheTimer::time - onlineSince_) / 1000);
}

HanghuiNewControl::Due HanghuiNewControl::yaotimes() const {
    if (!myself().familyId) return {};
    const Value& windows = hanghuishuju(Shakes)["update"];
    int32_t now = OnLineTime(), due = 0, wait = 0;
    for (const Value& window : windows.items()) {
        if (now < window["time"][0].i()) break;
        due = window.i("count");
        wait = std::max(0, window["time"][1].i() + 1 - now);  // its last second counts
    }
    bool isLast = !windows.size() || shakes.cishu >= windows[static_cast<int>(windows.size()) - 1].i("count");
    return {std::max(0, due - std::max(0, shakes.cishu)), isLast ? 0 : wait};
}

namespace {

const Controller<HanghuiNewControl> hanghuiNewControl;
const OfUse funds(
    "guild_funds",
    [](const Value&) {
        const Value& levels = HanghuiNewControl::hanghuishuju(HanghuiNewControl::Levels)["update"];
        return myself().familyId && levels[myself().familyLvl + 1].isNull() ? 0 : INT64_MAX;
    },
    "-2637");
const RedDot buildings("hanghui", 3, [] { return myself().familyId && session<HanghuiNewControl>().canRaiseAny(); });
const RedDot shakes("hanghui", [] { return session<HanghuiNewControl>().yaotimes().left > 0; });
const Calling toApplicants(3, [] {
    return HanghuiNewControl::isLeading() ? Calling::by(session<HanghuiNewControl>().applicants) : 0;
});
const Calling toShakes(11, []() -> int64_t { return session<HanghuiNewControl>().yaotimes().left; });

// For scripts.
bool mayShake() { return session<HanghuiNewControl>().yaotimes().left > 0; }
bool canRaiseAny() { return session<HanghuiNewControl>().canRaiseAny(); }
size_t packetCount() { return session<HanghuiNewControl>().packets.size(); }
const OfferAs hints[] = {
    {"NewHanghuiTishi.getHBnum", packetCount},
    {"NewHanghuiTishi.isGan", [] { return packetCount() > 0; }},
    {"HanghuiTishi.TimeDate", [] { return HanghuiNewControl::hanghuishuju(HanghuiNewControl::Shakes)["update"]; }},
    {"HanghuiTishi.yaotimes", mayShake},
    {"HanghuiTishi.huodong", mayShake},
    {"HanghuiTishi.isgan", Told{mayShake}},
    {"HanghuiTishi.keji", canRaiseAny},
    {"HanghuiTishi.kejiBoo", canRaiseAny},
    {"HanghuiTishi.singleBoo", [](GuildBuilding building) { return session<HanghuiNewControl>().canRaise(building); }},
};
template <int32_t text> std::vector<std::string> names() {
    std::string all = language(text);
    auto each = split(all, ',');
    return {each.begin(), each.end()};
}
const OfferAs ofPosts("Hconst.StateName", Told{names<10146>}), ofRelations("Hconst.TypeName", Told{names<10145>});

const ScriptDetails places({"r_getYaoList"}, [](const ScriptArgs& values) {
    ScriptDetails::each(values[2], [](ScriptObject& shaker, int place) { shaker.set("type", place + 1); });
});
const OfferRecord<GuildMember> memberRecord("HcUservo");
const OfferRecord<GuildApplicant> applicantRecord("HcSqvo");
const OfferRecord<GuildLine> lineRecord("HcJiluvo");
const OfferRecord<ShopVo> wareRecord("HcshopVo");
const ScriptNews<std::vector<GuildLine>> packetLines("r_lingquhongbaojilu", {listPacketJournal});
const ScriptNews<> guildChanged("r_h_tuteng1",
                                {askGuild, guildLevelChanged, contributionChanged, Events::s_h_jianzhu_shengji});
const Offer<&HanghuiSeccess::setHuiname> setHuiname;
const OfferAs packets("NewHanghuiTishi.getDateArr", [] { return session<HanghuiNewControl>().packets; });
const OfferAs onBlackboard("GlobalVar.OnLineTime", Told{[] { return session<HanghuiNewControl>().OnLineTime(); }});
const OfferAs terms("MainSprite.hanghuishuju", &HanghuiNewControl::hanghuishuju);

}  // namespace
