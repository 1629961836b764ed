#include "Bag.h"
#include "base/calendar.h"
#include "Deeds.h"
#include "Due.h"
#include "features/goals/rank/events.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "OnRanking.h"
#include "Server.h"
#include "session/events.h"
#include "world/notices/events.h"
#include "world/replication/messages.h"

namespace demo {

namespace ranks {

enum Salary : int32_t { Waiting, Taken, None };
constexpr int32_t coins = 4, notYet = -2222;
constexpr int32_t meritsChanged = 26, titlesChanged = 1,
                  prestigeChanged = 15;  // what the pushes valuesChanged and appearanceChanged are about

struct Office {
    static constexpr const char* saved = "office";
    int32_t paidOn = 0;  // the day of the last salary
};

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

const OnGain prestige(9, [](Role& role, int64_t gain) {
    role.get<Prestige>().points += gain;
    tellPrestige(role, static_cast<int32_t>(gain));
});

const OnDeed fame([](Role& role, Deed deed, int32_t what, int32_t) {
    const Value& monster = table("robot")[what];
    bool isBoss = deed == Deed::Killed && monster.i("boss");
    if (isBoss) role.get<Prestige>().points += monster.i("lvl") * 2;
    if (isBoss || deed == Deed::Returned) tellPrestige(role);
});

const OnRanking famousOnes(7, [](Role& role) { return static_cast<int32_t>(role.get<Prestige>().points); });

const OnCommand famous(Events::Shengwang, [](Role& role) {
    auto& prestige = role.get<Prestige>();
    int32_t need = table("weiwang")["shuxing"][prestige.level + 1].i("weiwang_value");
    if (need <= 0 || prestige.points < need) throw Refused{notYet};
    ++prestige.level;
    tellPrestige(role);
});

const OnStrength given([](Role& role) -> const Value& {
    return table("weiwang")["shuxing"][role.get<Prestige>().level]["property"];
});
// In per cent, for each class. Who has more of it than another player strikes him the harder.
int32_t pressureOf(const Role& role) {
    constexpr int pressure = 23;
    const Value& level = table("weiwang")["shuxing"][role.get<Prestige>().level];
    return level["property"][pressure][role.record.faction - 1].i();
}
const OnBlow pressed([](Role& role, Damage& damage) {
    auto rival = damage.rivalOf(role);
    if (!rival) return;
    int32_t more = pressureOf(*rival) - pressureOf(role);
    if (more > 0 && (damage.how == Hurt::Plain || damage.how == Hurt::Magic)) damage.how = Hurt::Prestige;
    damage.amount = std::max<int64_t>(1, damage.amount * (100 + more) / 100);
});
const OnStrength office([](Role& role) -> const Value& {
    return table("title_point")["title"][role.record.chenghao]["property"];
});

const OnDeed merits([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed != Deed::Killed) return;
    int32_t gain = std::max(1, table("robot")[monster].i("lvl") / 2);
    role.record.gongxunzhi += gain;
    role.send(valuesChanged, role.record.id, meritsChanged, gain, 0, role.record.gongxunzhi);
});

const OnCommand rise(Events::s_gongxun, [](Role& role) {
    PlayerRecord& record = role.record;
    const Value& step = table("title_point")["level_up"][record.chenghao];
    if (step.i("need_gx") <= 0 || record.gongxunzhi < step.i("need_gx")) throw Refused{notYet};
    record.chenghao = step.i("next_id");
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
    if (!role.record.chenghao) throw Refused{notYet};
    role.get<Bag>().claim(paidOn, today(role), std::vector<Value>{coins}, salaryOf(role));
});
const OnDue unpaid("每日俸禄", {[](const Role& role, DueList& due) {
                       if (role.record.chenghao && role.get<Office>().paidOn != today(role))
                           due.add(0, today(role), Value(std::vector<Value>{coins}), salaryOf(role));
                   }});

}  // namespace ranks

}  // namespace demo
