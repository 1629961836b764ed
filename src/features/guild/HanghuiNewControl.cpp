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
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "script/ScriptDetails.h"
#include "script/session.h"
#include "world/entities/events.h"
#include "world/replication/events.h"

namespace {

const Refusal contribution(Never, {contributionChanged});
const Refusal withoutText(Silent, {Events::s_jionhc, askGuild, unusedGuildNews, newMembership, guildLevelChanged,
                                   guildFundsChanged, guildPostChanged, otherUnusedGuildNews});

constexpr int32_t siegeOfTolvek = 19;  // the activity in which guilds fight for the castle

namespace GuildTexts {
constexpr int32_t pointsGained = 10128, pointsLost = 10129, appliedTo = 10148, goNow = 1016226, fundsGained = 1016234,
                  fundsLost = 1016235, refusedYou = 215210, calledToSiege = 215276, leftTooRecently = 215324,
                  calledToActivity = 215344, membersAreCalled = 215346, packetSent = 1012255, warDeclared = -2677;
}

// Tells the player that he has founded a guild and is its leader.
struct HanghuiSeccess : chengweihuizhangUI {
    HanghuiSeccess() {
        click(okButton, [this] { close("ok"); });
    }
    void setHuiname(const std::string& guild) { guildLabel.text(guild); }
};

}  // namespace

HanghuiNewControl::HanghuiNewControl() : mayJoin_(SystemOpen::OpenMobuleBoo("hanghui", Silently)) {
    listenToGame();
    listenForMembership();
    listenForGuildData();
    listenForBuildings();
    listenForApplicants();
    listenForMembers();
    listenForPackets();
    listenForStore();
}

void HanghuiNewControl::start() {
    guild_ = myself().familyId;
    requestAll();
    requestApplicants();
}

void HanghuiNewControl::requestAll() {
    SendEvent(Events::s_myfamilyinfo);                          // the record of the guild
    SendEvent(Events::s_h_tuteng);                              // the buildings
    if (myself().familyId) con.Send(Events::s_getHongbaojilu);  // the red packets
    con.Send(Events::s_sendonlinetimenum);                      // the time online, and then the dice game
}

void HanghuiNewControl::requestApplicants() {
    if (isLeading()) SendEvent(Events::s_h_sqlist);
}

// Replaces the data of the previous guild by that of the new one. If the player is still in the same guild, only a
// member's post has changed, and the record of the guild is enough.
void HanghuiNewControl::handleMembershipChange() {
    if (guild_ == myself().familyId) return SendEvent(Events::s_myfamilyinfo);
    guild_ = myself().familyId;
    SendEvent(Events::membershipEnds);
    buildings.clear();
    keepPackets({});
    requestAll();
}

// Redraws what shows the guild. That includes its buildings, as the new level or contribution may be enough to raise
// one.
void HanghuiNewControl::showGuildChange() {
    SendEvent(Events::r_myfamilyinfo);
    SendEvent(Events::r_h_tuteng, {buildings});
}

void HanghuiNewControl::checkLevel() {
    bool mayJoin = SystemOpen::OpenMobuleBoo("hanghui", Silently);
    if (mayJoin == mayJoin_) return;
    mayJoin_ = mayJoin;
    recommendGuild();
}

// Recommends a guild to a player without one, as soon as the player is idle.
void HanghuiNewControl::recommendGuild() {
    if (myself().familyId) return;
    if (!takeTurn(Turn::Offer, then(&HanghuiNewControl::recommendGuild))) return;
    UIopenManager::Open({.type = "tuijian", .action = MenuParams::OPEN});
}

// Changes of the player, and events by which windows and scripts send commands for the guild.
void HanghuiNewControl::listenToGame() {
    addEvent(Events::s_familychange, &HanghuiNewControl::handleMembershipChange);
    addEvent(Events::playerlvlup, &HanghuiNewControl::checkLevel);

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
    // When a guild hasn't taken the player, the state of the dice game is requested again.
    addEvent(Events::u_jionhnaghui, [this] { doOnce(200, [] { SendEvent(Events::s_getYaoList); }); });
    addEvent(Events::s_delfamily, [this] { con.Send(dissolveGuild, std::string()); });
    addEvent(Events::s_buyh_shop, [this](const ShopVo& entry) { con.Send(buyInGuildShop, entry.cid, entry.conts); });
    addEvent(Events::s_hanghuizhaoji, [this](int32_t activity) {
        con.Post(summonGuild, activity);  // the server sends the answer only to the other members
        alertLanguage(GuildTexts::membersAreCalled);
    });
}

// The answers when the player founds, joins or leaves a guild, and the news that he has another guild or post.
void HanghuiNewControl::listenForMembership() {
    reply(foundGuild, [](int32_t foundedForFree, const Asked<std::string>& name, Asked<int32_t>) {
        showFounded(foundedForFree, name);
    });
    failed(foundGuild, [](int32_t) { session<UserData>().foundsGuild = false; });
    reply(Events::s_jionhc,
          [](const Asked<std::string>& guild, Asked<int32_t>) { Alert(language(GuildTexts::appliedTo, guild.value)); });
    refused(Events::s_jionhc, [](int32_t code, int32_t leftAt) { showJoinRefusal(code, leftAt); });
    reply(refusedByGuild, [](const std::string& guild) {
        Alert(language(GuildTexts::refusedYou, guild));
        SendEvent(Events::r_jionhc);  // shows again that the player can apply
    });
    reply(newMembership, *this, &HanghuiNewControl::changeGuild);
    reply(guildPostChanged, *this, &HanghuiNewControl::changePost);
    reply(Events::s_exitfamily, *this, &HanghuiNewControl::clearMembership);
    reply(dissolveGuild, *this, &HanghuiNewControl::clearMembership);
}

// Tells the player that he has founded the guild. `foundedForFree` is how many guilds he has founded without paying.
void HanghuiNewControl::showFounded(int32_t foundedForFree, const std::string& guild) {
    myself().chuanhui = foundedForFree;
    SendEvent(Events::s_creathanghui1);  // closes the window in which he has entered the name
    auto& window = session<HanghuiSeccess>();
    window.setHuiname(guild);
    window.popup();
}

void HanghuiNewControl::changeGuild(int64_t guild) {
    myself().familyId = guild;
    SendEvent(Events::s_familychange);
}

void HanghuiNewControl::changePost(int32_t post) {
    myself().familyState = post;
    session<UserData>().hcData.state = post;
    SendEvent(Events::s_familychange);
}

// The record of the guild, its notice, level and money, and what its leader starts.
void HanghuiNewControl::listenForGuildData() {
    reply(askGuild, *this, &HanghuiNewControl::keepRecord);
    reply(Events::s_changedesc, [](const Asked<std::string>& notice) {
        session<UserData>().hcData.desc = notice;
        SendEvent(Events::r_myfamilyinfo);
    });
    refused(Events::s_changedesc, [](int32_t) { SendEvent(Events::r_myfamilyinfo); });  // shows the old notice again
    reply(guildLevelChanged, *this, &HanghuiNewControl::changeLevel);
    reply(contributionChanged, *this, &HanghuiNewControl::showContribution);
    reply(guildFundsChanged, *this, &HanghuiNewControl::showFunds);
    reply(Events::s_xuanzhan, [] { AlertCode(GuildTexts::warDeclared); });
    reply(summonGuild, *this, &HanghuiNewControl::showSummons);
    reply({unusedGuildNews, otherUnusedGuildNews}, [] {});
}

void HanghuiNewControl::changeLevel(int32_t level) {
    myself().familyLvl = level;
    session<UserData>().hcData.lvl = level;
    showGuildChange();
}

// The levels of the buildings: all of them, and one that the player has just raised.
void HanghuiNewControl::listenForBuildings() {
    reply(listGuildBuildings, [this](const std::vector<GuildBuilding>& received) {
        buildings = received;
        SendEvent(Events::r_h_tuteng, {buildings});
    });
    reply(Events::s_h_jianzhu_shengji, [this](int32_t building) {
        GuildBuilding* known = findIn(buildings, building, &GuildBuilding::id);
        if (known) ++known->lvl;
        else buildings.push_back({building, 1});
        SendEvent(Events::r_h_tuteng, {buildings});
    });
}

// The players who want to join. The leader and his deputy accept or refuse them.
void HanghuiNewControl::listenForApplicants() {
    follow(*this, [] { return std::pair(myself().familyId, isLeading()); }).tell([this](const auto&) {
        requestApplicants();
    });
    reply(applicantCame, [] { SendEvent(Events::s_tongyiaddtishi); });
    addEvent(Events::s_tongyiaddtishi, &HanghuiNewControl::requestApplicants);
    reply(Events::s_h_sqlist, [this](const std::vector<GuildApplicant>& received) { applicants = received; });
    refused(Events::s_h_sqlist, [this] { applicants.clear(); });

    // After each answer to an applicant the list is requested again. The answer is refused if another leading member
    // has been faster.
    reply({Events::s_tongyiadd, Events::s_jujueadd}, [this] { con.Send(Events::s_h_sqlist); });
    refused({Events::s_tongyiadd, Events::s_jujueadd}, [this] { con.Send(Events::s_h_sqlist); });
    reply(Events::s_tongyiadd, [] { SendEvent(Events::s_myfamilyinfo); });  // for the new number of members
}

// Changes that the leader makes: he expels a member, gives him a post, or hands over his own one, and sets who can
// join.
void HanghuiNewControl::listenForMembers() {
    reply({listGuildMembers, Events::s_hjulu}, [] {});  // a script may request them while no window is open
    reply(Events::s_out_user, [] {
        SendEvent(Events::membersChanged);
        SendEvent(Events::s_myfamilyinfo);
    });
    reply(Events::s_fuhuizhang, [] { SendEvent(Events::membersChanged); });
    reply(Events::s_zhuangrang, [this] { changePost(Elder); });
    addEvent(Events::s_zidongfamily,
             [this](bool isOpen, int32_t level) { con.Send(setGuildEntry, int32_t{!isOpen}, level); });
    reply(setGuildEntry, [](Asked<int32_t>, Asked<int32_t> level) {
        session<UserData>().hcData.cangkuLvl = level;
        Alert("设置成功");
    });
    refused(setGuildEntry, [] { SendEvent(Events::s_myfamilyinfo); });  // shows the old settings again
}

// The red packets, and the dice game. Both lists are requested again after each change.
void HanghuiNewControl::listenForPackets() {
    // Another member has given a packet or has taken a share.
    addEvent({Events::s_gengxinhongbao, Events::s_lingquhongbao}, [this] { con.Send(Events::s_getHongbaojilu); });
    addEvent(Events::s_cangkujilu, [this] {
        constexpr int32_t ofPackets = 4;  // the kind of journal
        con.Send(listPacketJournal, ofPackets);
    });

    reply(Events::s_sendhongbao, [] { alertLanguage(GuildTexts::packetSent); });
    reply(Events::s_getHongbaojilu, *this, &HanghuiNewControl::keepPackets);
    reply(Events::s_getHongbao, [] { SendEvent(Events::s_getHongbaojilu); });
    refused(Events::s_getHongbao, [] { SendEvent(Events::s_getHongbaojilu); });  // the packet is empty

    reply(Events::s_sendonlinetimenum, *this, &HanghuiNewControl::keepOnlineTime);
    reply(Events::s_getYaoList, *this, &HanghuiNewControl::keepShakes);
}

// Gives an item to the store of the guild, or takes one out for contribution points.
static void moveToOrFromStore(const PropsVO& item, int32_t action) {
    constexpr int32_t give = 1;
    auto count = static_cast<int32_t>(item.counts);
    if (action == give) return SendEvent(Events::s_juanxian, item, count);
    int64_t price = table("item")[item.cid].i("buy_exp") * item.counts;
    if (session<UserData>().hcData.gongxian < price) return AlertCode(Texts::tooFewPoints);
    SendEvent(Events::s_tiqucangku, item, count);
}

// Destroys items in the store: some of those in a slot, or all equipment of some levels.
void HanghuiNewControl::destroyItems(int32_t seq, int32_t count, const std::optional<std::vector<int32_t>>& levels) {
    std::vector<std::array<int32_t, 2>> destroyed;
    if (levels)
        for (int32_t level : *levels) destroyed.push_back({level, 1});
    else destroyed.push_back({seq, count});
    con.Send(destroyStoredItems, destroyed);
}

void HanghuiNewControl::listenForStore() {
    addEvent(Events::s_chaicangku,
             [](const std::shared_ptr<PropsVO>& item, int32_t action) { moveToOrFromStore(*item, action); });
    addEvent(Events::s_cuihuicangku, &HanghuiNewControl::destroyItems);
    reply(itemStored, [](const StoredItem& item) { SendEvent(Events::addchangku, item.make()); });
    reply(storedItemGone, [](int32_t seq) { SendEvent(Events::delchangku, seq); });
}

// Copies the record of the guild into the data of the player, where all parts of the game read it.
void HanghuiNewControl::keepRecord(const GuildRecord& record) {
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
    showGuildChange();
}

void HanghuiNewControl::showContribution(int32_t change, int32_t points) {
    int32_t text = change > 0 ? GuildTexts::pointsGained : GuildTexts::pointsLost;
    Alert(language(text, std::abs(int64_t{change})));
    session<UserData>().hcData.gongxian = points;
    showGuildChange();
}

void HanghuiNewControl::showFunds(const GuildFunds& funds) {
    session<UserData>().hcData.money = funds.money;
    bool isOwnChange = funds.id == myself().id;
    if (isOwnChange) {
        int32_t text = funds.change > 0 ? GuildTexts::fundsGained : GuildTexts::fundsLost;
        Alert(language(text, std::abs(int64_t{funds.change})));
    }
    SendEvent(Events::s_h_money);
}

void HanghuiNewControl::clearMembership() {
    myself().familyId = 0;
    myself().familyName.clear();
    SendEvent(Events::s_familychange);
}

// Tells the player why a guild hasn't taken him. `leftAt` is the second in which he left his last guild: for two hours
// after that no other guild takes him.
void HanghuiNewControl::showJoinRefusal(int32_t code, int32_t leftAt) {
    constexpr int32_t hasLeftRecently = -2613, pause = 2 * 60 * 60;
    if (code == hasLeftRecently) {
        int32_t secondsLeft = GlobalConfig::daojishi(int64_t{leftAt} + pause);
        if (leftAt > 1 && secondsLeft > 0)
            Alert(language(GuildTexts::leftTooRecently, DateUtil::getPeriodTimes(secondsLeft)));
    } else AlertCode(code);
    SendEvent(Events::r_jionhc);
    SendEvent(Events::u_jionhnaghui);
}

// The question whether the player follows the call of his guild's leader to an activity.
static Asking askToFollowCall(int32_t activity) {
    auto goThere = [](int32_t activity) {
        const Value& row = table("activity")[activity];
        if (!row.isNull()) session<GameStatic>().sendes(row);
    };
    int32_t text = activity == siegeOfTolvek ? GuildTexts::calledToSiege : GuildTexts::calledToActivity;
    return {language(text, table("activity")[activity].s("name")), {goThere, activity}};
}

void HanghuiNewControl::showSummons(int32_t activity) {
    int32_t scene = myself().sceneId;
    bool isInCastle = scene == MAP_TOLVEK || scene == MAP_TOLVEK_B;
    if (activity == siegeOfTolvek && isInCastle) return;
    MyAlert({askToFollowCall, activity}, {.ok = language(GuildTexts::goNow)});
}

void HanghuiNewControl::keepOnlineTime(int32_t seconds) {
    onlineSeconds_ = seconds;
    onlineTimeCameAt_ = CacheTimer::time;
    con.Send(Events::s_getYaoList);
}

// The next roll of the dice depends on the player's time online. The server doesn't report it, so the client asks again
// when the roll is due.
void HanghuiNewControl::keepShakes(const GuildShakes& received) {
    constexpr int32_t reserve = 5;  // seconds, in case the client's clock is ahead
    shakes = received;
    Due due = yaotimes();
    if (due.wait > 0) doOnce((due.wait + reserve) * 1000, [] { SendEvent(Events::s_sendonlinetimenum); });
    SendEvent(Events::r_getYaoList, shakes.zong, shakes.cishu, shakes.rows);
}

void HanghuiNewControl::keepPackets(const std::vector<GuildPacket>& received) {
    packets = received;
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
    bool isTopLevel = next.isNull();
    return !isTopLevel && guild.lvl >= next.i("level") && guild.gongxian >= next.i("gongxian");
}

bool HanghuiNewControl::canRaiseAny() const {
    return myself().familyId &&
           any(table("league_build").fields(), [&](const Value::Field& row) { return canRaise(row.key.i()); });
}

int32_t HanghuiNewControl::OnLineTime() const {
    return onlineSeconds_ + static_cast<int32_t>((CacheTimer::time - onlineTimeCameAt_) / 1000);
}

// The player gets rolls of the dice for his time online today.
HanghuiNewControl::Due HanghuiNewControl::yaotimes() const {
    if (!myself().familyId) return {};
    // Each span of the player's time online has its first and last second, and how many rolls he has had by then.
    const Value& spans = hanghuishuju(Shakes)["update"];
    int32_t online = OnLineTime(), rollsSoFar = 0, secondsLeftInSpan = 0;
    for (const Value& span : spans.items()) {
        int32_t firstSecond = span["time"][0].i(), lastSecond = span["time"][1].i();
        if (online < firstSecond) break;
        rollsSoFar = span.i("count");
        secondsLeftInSpan = std::max(0, lastSecond + 1 - online);
    }
    int32_t rollsOfDay = spans.size() ? spans[static_cast<int>(spans.size()) - 1].i("count") : 0;
    bool hasRolledAll = !spans.size() || shakes.cishu >= rollsOfDay;
    int32_t left = std::max(0, rollsSoFar - std::max(0, shakes.cishu));
    return {left, hasRolledAll ? 0 : secondsLeftInSpan};
}

namespace {

const Controller<HanghuiNewControl> hanghuiNewControl;

// Items that give money to the guild are of no use when the guild has its highest level, because money only buys
// levels.
int64_t usefulFundItems(const Value&) {
    const Value& levels = HanghuiNewControl::hanghuishuju(HanghuiNewControl::Levels)["update"];
    bool isAtTop = myself().familyId && levels[myself().familyLvl + 1].isNull();
    return isAtTop ? 0 : INT64_MAX;
}
const OfUse funds("guild_funds", usefulFundItems, "-2637");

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
// The names in a text that has several of them, separated by commas.
template <int32_t text> std::vector<std::string> namesIn() {
    std::string commaSeparated = language(text);
    auto names = split(commaSeparated, ',');
    return {names.begin(), names.end()};
}
constexpr int32_t postNames = 10146, relationNames = 10145;
const OfferAs ofPosts("Hconst.StateName", Told{namesIn<postNames>});
const OfferAs ofRelations("Hconst.TypeName", Told{namesIn<relationNames>});

// Scripts find the place of each member in the ranking in the field `type`.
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
