#include "features/mall/privileges/Privileges.h"

#include "features/mall/privileges/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/GameStatic.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/panels/rules.h"
#include "screens/TaskDataManager.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "session/hud/events.h"
#include "velm/List.h"
#include "velm/OfferRow.h"
#include "VIP_tequanUI.h"
#include "world/entities/Animal.h"
#include "world/notices/events.h"
#include "world/replication/events.h"
#include "world/replication/updates.h"

namespace {

const Refusal privileges(Silent, {Events::s_vipdata});
const ScriptNews<std::vector<int32_t>, std::map<int32_t, int32_t>> statesCame("allvipinfo_data", Events::sendVipData);

// A line in the list of advantages.
struct PerkLine : VIP_tequanUI {
    void dataSource(const std::string& line) { perkLabel.text(line); }
};

}  // namespace

Privileges::Privileges() {
    // VIP levels and their rewards
    addEvent(Events::s_getVipAward, [this](int32_t level) { con.Send(claimVipReward, level - 1); });
    reply(Events::s_vipdata, [this](const VipStates& states) {
        vip = states;
        levelOfStates_ = myself().vip;
        SendEvent(Events::sendVipData, vip.taken, bossObj());
        SendEvent(Events::zuoshangvip1);
    });
    reply(claimVipReward, [] { SendEvent(Events::s_vipdata); });
    // the levels of the privileges (特权), which depend on the bought ingots
    reply(Events::s_tequandata, [this](const PrivilegeStates& states) {
        privilege = states;
        session<GameStatic>().chongzhiNum = states.total;
        SendEvent(Events::updateTeQuanData, privilege.total, privilege.taken);
        if (!ischonzhi) {
            ischonzhi = true;
            SendEvent(Events::s_fistchongzhitequan);
        }
        SendEvent(Events::zuoshangvip1);
    });
    reply(Events::s_tequanaward, [] { SendEvent(Events::s_tequandata); });
    // gift packs for VIP levels
    reply(Events::sendvip_libaoinfo, [this](const std::vector<int32_t>& bought) {
        gifts_ = bought;
        SendEvent(Events::viplibaotishi);
    });
    addEvent(Events::zuoshangvip1, &Privileges::askForGifts);
    // The client asks for the level of the privileges again when the number of ingots has changed, because the player
    // may have bought some.
    follow(*this, [] { return myself().yb; }).tell([](auto) { SendEvent(Events::s_tequandata); });
    follow(*this, [] { return myself().vip; }).tell([](auto) { SendEvent(Events::s_vipdata); });
    follow(*this, [this] { return nextVip(); }).tell([](const std::optional<VipStep>& step) {
        if (step) SendEvent(Events::role_vipup, step->isThere, step->level, step->kills, step->needed);
    });
}

// Asks which gift packs the player has bought. Only a permanent VIP can buy them, not one whose VIP level is on trial.
void Privileges::askForGifts() {
    constexpr int32_t buysNothing = -1;
    if (myself().vip > 0 && !myself().vipLeftTime) con.Send(Events::sendvip_libaoinfo, buysNothing);
}

int32_t Privileges::kills(int32_t boss) const { return fieldOf(vip.kills, boss, &BossKills::boss, &BossKills::count); }

std::map<int32_t, int32_t> Privileges::bossObj() const {
    std::map<int32_t, int32_t> kills;
    for (const auto& [boss, count] : vip.kills) kills[boss] = count;
    return kills;
}

// Returns what the player needs for the next VIP level. Empty if the scroll beside his portrait shouldn't be updated:
// because his level is too low for the scroll, or because his VIP level has just changed, and the server hasn't sent
// the number of killed bosses for the next one yet.
std::optional<Privileges::VipStep> Privileges::nextVip() const {
    if (levelOfStates_ != myself().vip) return {};
    if (!hasReached(TaskDataManager::getTaskacceptLvl(TaskDataManager::Vip_Task))) return {};
    int32_t level = session<UserData>().vipNum();
    const Value& next = table("VIP")["vip_item"][level];
    if (next.isNull()) return VipStep{};
    int32_t boss = next["boss_num"][0].i(), needed = next["boss_num"][1].i();
    return VipStep{true, level, kills(boss), needed, DateUtil::kfDayNum()};
}

bool Privileges::hasVipReward() const {
    const PlayerData& me = myself();
    return !me.vipLeftTime && me.vip > 0 && !isTaken(vip.taken, me.vip);
}

// Whether the player can buy a gift pack and hasn't seen that today. The gift pack of a VIP level can be bought when he
// has taken the free reward of this level.
bool Privileges::hasGift() const {
    if (*fristLi || myself().vipLeftTime) return false;
    for (int32_t level = 1; level <= myself().vip; ++level) {
        bool isRewardTaken = isTaken(vip.taken, level);
        if (isRewardTaken && isVipCanBuy(level)) return true;
    }
    return false;
}

bool Privileges::hasPrivilegeReward() const {
    int32_t level = myself().tequanLvl;
    return level > 0 && !isTaken(privilege.taken, level);
}

void showPerks(List& list, const std::string& lines) {
    std::vector<std::string> perks;
    for (std::string_view line : split(lines, ',')) perks.emplace_back(line);
    list.array<PerkLine>(perks);
}

// For the next VIP level the player has to kill a certain boss. When this boss has died, the client asks the server how
// many of these kills count for the player now.
static const OnFight bossDied(1, [](Animal& target, int64_t, int64_t hp) {
    const Value& next = table("VIP")["vip_item"][session<UserData>().vipNum()];
    if (hp <= 0 && target.data().cid == next["boss_num"][0].i()) SendEvent(Events::s_vipdata);
});
static const Controller<Privileges> privilegesRow;
static const RedDot dots[] = {
    {"quanli", 0, [] { return session<Privileges>().hasPrivilegeReward(); }},
    {"quanli", 1, [] { return session<Privileges>().hasVipReward() || session<Privileges>().hasGift(); }},
};

static const OfferRow<PerkLine, std::string> perkRow;
static const OfferAs forScripts[] = {
    {"QuanLiTishi.stateArr", Told{[] { return session<Privileges>().privilege.taken; }}},
    {"QuanLiTishi.stateArr=",
     [](std::vector<int32_t> taken) { session<Privileges>().privilege.taken = std::move(taken); }},
    {"QuanLiTishi.chongzhiType", Told{[] { return session<Privileges>().privilege.chongzhiType; }}},
    {"QuanLiTishi.tequanBoo", [] { return session<Privileges>().hasPrivilegeReward(); }},
    {"XinHuoDongCotrol.isVipCanBuy", [](int32_t index) { return session<Privileges>().isVipCanBuy(index + 1); }},
};
static const OfferAs onBlackboard[] = {
    {"GlobalVar.chongzhiDatarr", Told{[] { return session<Privileges>().privilege.chongzhiDatarr; }}},
    {"GlobalVar.ischonzhi", &Privileges::ischonzhi},
    {"GlobalVar.ischonzhi=", [](bool isTold) { session<Privileges>().ischonzhi = isTold; }},
};
