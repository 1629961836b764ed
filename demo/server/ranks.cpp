// Offices and prestige. The player earns merits by killing monsters, which raise his office; each office has a daily
// salary. Bosses give prestige (威望), whose levels make the role stronger against players with less of it.
#include "Bag.h"
#include "base/calendar.h"
#include "Deeds.h"
#include "Due.h"
#include "features/goals/rank/events.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "OnRanking.h"
#include "screens/texts.h"
#include "Server.h"
#include "session/events.h"
#include "world/notices/events.h"
#include "world/replication/messages.h"

namespace demo {

namespace ranks {

enum Salary : int32_t { Waiting, Taken, None };  // None: the player has no office
constexpr int32_t coins = 4;
constexpr int32_t meritsChanged = 26;  // the message valuesChanged reports this kind of change
// The message appearanceChanged reports these kinds of change.
constexpr int32_t titlesChanged = 1, prestigeChanged = 15;

struct Office {
    static constexpr const char* saved = "office";
    int32_t paidOn = 0;  // the day of the last salary, as 20270103
};

// The date as a number such as 20270103.
int32_t today(const Role& role) {
    Calendar date(role.server.now());
    return date.year * 10000 + date.month * 100 + date.day;
}

struct Prestige {
    static constexpr const char* saved = "prestige";
    int64_t points = 0;
    int32_t level = 0;
};

void tellPrestige(Role& role, int32_t gain = 0) {
    const auto& prestige = role.get<Prestige>();
    role.send(appearanceChanged, role.record.id, prestigeChanged, prestige.points, prestige.level, gain);
}

constexpr int32_t prestigeItem = 9;  // prestige, as rewards list it
const OnGain prestige(prestigeItem, [](Role& role, int64_t gain) {
    role.get<Prestige>().points += gain;
    tellPrestige(role, static_cast<int32_t>(gain));
});

// A killed boss gives prestige. The player's client is also told his prestige when he enters the game.
const OnDeed fame([](Role& role, Deed deed, int32_t what, int32_t) {
    const Value& monster = table("robot")[what];
    bool isBoss = deed == Deed::Killed && monster.i("boss");
    if (isBoss) role.get<Prestige>().points += monster.i("lvl") * 2;
    if (isBoss || deed == Deed::Returned) tellPrestige(role);
});

constexpr int32_t rankingByPrestige = 7;
const OnRanking byPrestige(rankingByPrestige,
                           [](Role& role) { return static_cast<int32_t>(role.get<Prestige>().points); });

// Raises the prestige level when the player has enough prestige. The points aren't used up.
const OnCommand raisePrestige(Events::Shengwang, [](Role& role) {
    auto& prestige = role.get<Prestige>();
    int32_t neededPoints = table("weiwang")["shuxing"][prestige.level + 1].i("weiwang_value");
    if (neededPoints <= 0 || prestige.points < neededPoints) throw Refused{Texts::conditionsNotMet};
    ++prestige.level;
    tellPrestige(role);
});

const OnStrength given([](Role& role) -> const Value& {
    return table("weiwang")["shuxing"][role.get<Prestige>().level]["property"];
});
// The damage in percent that the prestige level adds against a player with a lower one. It depends on the class.
int32_t pressureOf(const Role& role) {
    constexpr int32_t pressure = 23;  // place of the attribute
    const Value& level = table("weiwang")["shuxing"][role.get<Prestige>().level];
    return level["property"][pressure][role.record.faction - 1].i();
}
// Changes the damage that one player does to another: a higher prestige level of the attacker increases it, and a
// higher one of the player who is hit, `role`, reduces it.
const OnBlow pressed([](Role& role, Damage& damage) {
    auto attacker = damage.rivalOf(role);
    if (!attacker) return;
    int32_t percent = pressureOf(*attacker) - pressureOf(role);
    bool isUsualHit = damage.how == Hurt::Plain || damage.how == Hurt::Magic;
    if (percent > 0 && isUsualHit) damage.how = Hurt::Prestige;
    damage.amount = std::max<int64_t>(1, damage.amount * (100 + percent) / 100);
});
const OnStrength office([](Role& role) -> const Value& {
    return table("title_point")["title"][role.record.chenghao]["property"];
});

// Each killed monster gives merits (功勋), half of its level.
const OnDeed merits([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed != Deed::Killed) return;
    int32_t gain = std::max(1, table("robot")[monster].i("lvl") / 2);
    role.record.gongxunzhi += gain;
    role.send(valuesChanged, role.record.id, meritsChanged, gain, 0, role.record.gongxunzhi);
});

// Promotes the player to the next office (称号) when he has enough merits.
const OnCommand rise(Events::s_gongxun, [](Role& role) {
    PlayerRecord& record = role.record;
    const Value& nextOffice = table("title_point")["level_up"][record.chenghao];
    int32_t neededMerits = nextOffice.i("need_gx");
    if (neededMerits <= 0 || record.gongxunzhi < neededMerits) throw Refused{Texts::conditionsNotMet};
    record.chenghao = nextOffice.i("next_id");
    Player& player = role.get<Player>();
    player.tell(appearanceChanged, record.id, titlesChanged, record.chenghao, record.tilte);
});

const Value& salaryOf(const Role& role) { return table("title_point")["title"][role.record.chenghao]["award_num"]; }
const OnCommand salary(Events::s_gongxunxinxi, [](Role& role) {
    if (!role.record.chenghao) return int32_t{None};
    return int32_t{role.get<Office>().paidOn == today(role) ? Taken : Waiting};
});

const OnCommand take(Events::s_gongxunaward, [](Role& role) {
    int32_t& paidOn = role.get<Office>().paidOn;
    if (!role.record.chenghao) throw Refused{Texts::conditionsNotMet};
    role.get<Bag>().claim(paidOn, today(role), std::vector<Value>{coins}, salaryOf(role));
});
void listSalary(const Role& role, DueList& due) {
    bool isPaid = role.get<Office>().paidOn == today(role);
    if (role.record.chenghao && !isPaid) due.add(0, today(role), Value(std::vector<Value>{coins}), salaryOf(role));
}
const OnDue unpaid("每日俸禄", {listSalary});

}  // namespace ranks

}  // namespace demo
