// The guild city: every side has a city of its own there. Its members build it together, and are paid for it.
#include "Asked.h"
#include "Bag.h"
#include "base/calendar.h"
#include "base/lists.h"
#include "Battle.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "DragonWar.h"
#include "features/guild/city/messages.h"
#include "Fighter.h"
#include "gamedata/Battlefield.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/Strength.h"
#include "Hours.h"
#include "Lots.h"
#include "Mailbox.h"
#include "OnCommand.h"
#include "Scene.h"
#include "screens/texts.h"
#include "Server.h"
#include "Shared.h"
#include "Wardrobe.h"
#include "world/notices/messages.h"

namespace guildcity {

using namespace demo;

constexpr int32_t firstTower = 800502030, dragonCoins = 17;
enum Refusal { notAllowed = -2606, tooFewFunds = -2640, tooPoor = -1400, tooFar = -1010 };

struct City {
    int64_t lord = 0;
    std::vector<int64_t> vices;
    Shared<int32_t> lvl = 1;
    int32_t money = 500;
    int32_t day = 0, income = 0;  // what came in today
    CityGranary granary;
    int32_t published = 0;  // the date
};
struct Cities {
    static constexpr const char* saved = "cities";
    std::map<int32_t, City> all;  // by their sides
    int64_t master = 0;
};

struct Citizen {
    static constexpr const char* saved = "citizen";
    explicit Citizen(Role& role) : role(role) {}
    template <class S> void body(S& s) {
        bool isPaid = false;  // once for the whole day
        s(coins, day, isPaid, bought, bricks, paidFor);
    }

    void newDay() {
        if (role.server.updateDay(day)) {
            paidFor = 0;
            bought.clear();
            bricks.num = 0;
        }
    }
    Role& role;
    int32_t coins = 0, day = 0;
    int32_t paidFor = 0;                // of what came in today
    std::map<int32_t, int32_t> bought;  // by the places in the shop
    CityBricks bricks;
};

template <class F> void eachCitizen(const Role& role, F f) {
    role.server.accounts.eachRole([&](Role& other) {
        if (sideOf(other.record.id) == sideOf(role.record.id)) f(other);
    });
}

// Each day begins with a little in the chest. A city without a lord is led by its strongest member.
City& cityOf(const Role& role) {
    constexpr int32_t taxes = 1000;
    City& city = role.server.get<Cities>().all[sideOf(role.record.id)];
    if (role.server.updateDay(city.day)) city.income = taxes * *city.lvl;
    auto isGone = [&](int64_t id) { return !role.server.accounts.findRole(id); };
    std::erase_if(city.vices, isGone);
    int32_t strongest = -1;
    if (isGone(city.lord))
        eachCitizen(role, [&](const Role& other) {
            if (other.record.zhandou > strongest) {
                strongest = other.record.zhandou;
                city.lord = other.record.id;
            }
        });
    return city;
}
bool leads(const Role& role, const City& city) {
    return city.lord == role.record.id || has(city.vices, role.record.id);
}
City& ledBy(const Role& role) {
    City& city = cityOf(role);
    if (!leads(role, city)) throw Refused{notAllowed};
    return city;
}

bool isOpen(const Server& server, const Value& window) {
    Calendar now(server.now());
    int32_t time = now.hours * 100 + now.minutes;
    return time >= window[0].i() && time < window[1].i();
}

CityOfficer officer(const Server& server, int64_t id) {
    auto who = server.accounts.findRole(id);
    if (!who) return {};
    return {id, who->record.nickname, who->record.faction, who->record.gender};
}

CityData dataFor(Role& role) {
    const City& city = cityOf(role);
    CityData data{*city.lvl, city.money, officer(role.server, city.lord), {}, {}};
    for (int64_t id : city.vices) data.item.push_back(officer(role.server, id));
    std::vector<CityMember> citizens;
    eachCitizen(role, [&](const Role& other) { citizens.push_back({other.record.id, other.record.nickname}); });
    data.list = shortened(citizens, &CityMember::id, role);
    return data;
}
const OnCommand data(askCity, [](Role& role) { return dataFor(role); });

const OnCommand grow(raiseCity, [](Role& role) {
    City& city = ledBy(role);
    city.lvl.mustBeSeenBy(role);
    int32_t price = table("guojia")[*city.lvl].i("exp");
    if (table("guojia")[*city.lvl + 1].isNull()) throw Refused{Texts::highestLevel};
    if (city.money < price) throw Refused{tooFewFunds};
    city.money -= price;
    ++city.lvl.by(role);
    eachCitizen(role, [&](Role& other) {
        if (other.gate) other.get<Bag>().changeWorn();
        if (&other != &role && leads(other, city)) other.send(askCity, dataFor(other));  // or he pays for the next one
    });
    return Grown{*city.lvl, city.money};
});
// What the city's level brings to whoever lives there, once somebody has looked after it.
const OnProperty bonus([](Role& role) {
    const auto& all = role.server.get<Cities>().all;
    auto city = all.find(sideOf(role.record.id));
    if (city == all.end()) return Value();
    const Value& level = table("guojia")[*city->second.lvl];
    std::vector<Value> property(Strength::count, 0);
    property[Strength::MoreDamage] = level.i("damage");
    property[Strength::LessDamage] = level.i("hurt");
    return Value(property);
});

// All cities have a lord, and up to two vices.
const OnOffice lords({.title = 1000211, .holders = [](Server& server) -> Office::Holders {
                          std::vector<int64_t> all;
                          for (const auto& [side, city] : server.get<Cities>().all) all.push_back(city.lord);
                          return all;
                      }});
const OnOffice vices({.title = 1000212, .holders = [](Server& server) -> Office::Holders {
                          std::vector<int64_t> all;
                          for (const auto& [side, city] : server.get<Cities>().all)
                              all.insert(all.end(), city.vices.begin(), city.vices.end());
                          return all;
                      }});

const OnCommand appoint(appointInCity, [](Role& role, int32_t what, int64_t id) {
    enum { HandOver, Appoint, Dismiss };
    constexpr size_t most = 2;
    City& city = cityOf(role);
    bool isOther = id != role.record.id && sideOf(id) == sideOf(role.record.id);
    if (city.lord != role.record.id || !isOther || !role.server.accounts.findRole(id)) throw Refused{notAllowed};
    if (what == Appoint && city.vices.size() >= most) throw Refused{notAllowed};
    std::erase(city.vices, id);
    if (what == HandOver) city.lord = id;
    if (what == Appoint) city.vices.push_back(id);
});

const OnCommand master(askCityMaster, [](Role& role) {
    auto who = role.server.accounts.findRole(role.server.get<Cities>().master);
    if (!who) return CityMaster{};
    const PlayerRecord& record = who->record;
    return CityMaster{record.id,
                      record.nickname,
                      record.faction,
                      record.gender,
                      {{SequenceUtil::getBodySeq(1), record.weapon}, {SequenceUtil::getBodySeq(2), record.clothes}}};
});

// The battle for the rule over all of them: whoever has touched the pillar last in its hour.

constexpr int32_t pillar = 800502120;

const OnCommand occupy(occupyCity, [](Role& role) {
    constexpr int reach = 4;
    const Value& place = table("scene")[Map_LCZC]["npc"][pillar];
    if (!Battle::in(role.server, Map_LCZC)->isFought()) throw Refused{Texts::notBegun};
    bool isNear = Scene::isNear(role.get<Player>().cell(), {place.i("posX"), place.i("posY")}, reach);
    if (role.record.sceneId != Map_LCZC || !isNear) throw Refused{tooFar};
    takePillar(role);
    role.server.get<Cities>().master = role.record.id;
});

// Not before its hours are over, whether anybody is there or not.
const OnOffice ruler({.title = 1000210,
                      .holders = [](Server& server) -> Office::Holders {
                          int32_t battle = Battle::in(server, Map_LCZC)->rules.activity;
                          if (activityLeft(server, table("activity")[battle])) return std::nullopt;
                          return std::vector{server.get<Cities>().master};
                      },
                      .outfits = [] { return table("battle")[Map_LCZC]["equip"]; }});

// Others see who is about to take it.
const OnCommand reaching(tellCityState, [](Role& role, int32_t state, int32_t begins) {
    constexpr int32_t flagState = 10, longest = 10;  // seconds
    Player& player = role.get<Player>();
    if (state != flagState) return NoAnswer{};
    if (begins && player.scene) affect(player, state, 0, longest, player);
    if (!begins) endState(player, state);
    return NoAnswer{};
});

// The shop, and what the accounts pay.

CityShop shopOf(Role& role) {
    auto& own = role.get<Citizen>();
    own.newDay();
    const City& city = cityOf(role);
    CityShop shop{own.coins, city.income - own.paidFor, *city.lvl - 1, {}, role.server.get<Cities>().master};
    for (auto [index, count] : own.bought) shop.bought.push_back({index, count});
    return shop;
}
const OnCommand shop(askCityShop, [](Role& role) { return shopOf(role); });

bool isMaster(const Role& role) {
    int64_t master = role.server.get<Cities>().master;
    return master && sideOf(master) == sideOf(role.record.id);
}
int64_t purse(Role& role, int32_t money) {
    return money == dragonCoins ? role.get<Citizen>().coins : role.get<Bag>().count(money);
}
void pay(Role& role, int32_t money, int64_t amount) {
    if (purse(role, money) < amount) throw Refused{tooPoor};
    if (money == dragonCoins) role.get<Citizen>().coins -= static_cast<int32_t>(amount);
    else role.get<Bag>().spend(money, amount);
}
const OnCommand buy(buyInCity, [](Role& role, int32_t layer, int32_t index, Count count) {
    auto& own = role.get<Citizen>();
    own.newDay();
    if (layer < 0 || layer >= *cityOf(role).lvl) throw Refused{notAllowed};
    int32_t place = index;
    for (int32_t below = 0; below < layer; ++below) place -= static_cast<int32_t>(table("guojia_shop")[below].size());
    const Value& ware = table("guojia_shop")[layer][place];
    if (ware.isNull()) throw Refused{notAllowed};
    const Value& item = table("item")[ware.i("item_id")];
    bool isForOthers = (item.i("sex") && item.i("sex") != role.record.gender) ||
                       (item.i("job") && !has(role.record.funArr, item.i("job")));
    if (isForOthers) throw Refused{notAllowed};
    if (count > ware.i("limit_num") - own.bought[index]) throw Refused{Texts::noMoreToday};
    int32_t money = ware.i("money_type");
    int64_t cost = ware.i(isMaster(role) ? "money_dz" : "money_num") * count;
    if (purse(role, money) < cost) throw Refused{tooPoor};
    role.get<Bag>().pack(ware.i("item_id"), ware.i("item_num") * count, Came::Bought);
    pay(role, money, cost);
    own.bought[index] += count;
});

// His share of what has come in since the last time.
int32_t salaryOf(const Role& role) {
    const City& city = cityOf(role);
    double share = table("guojia")[*city.lvl].d("award_rate") / 100;
    return static_cast<int32_t>(share * (city.income - role.get<Citizen>().paidFor));
}
const OnCommand salary(claimCitySalary, [](Role& role) {
    auto& own = role.get<Citizen>();
    own.newDay();
    int32_t coins = salaryOf(role);
    if (!coins) throw Refused{Texts::noMoreToday};
    takeDue(role, [&] { own.paidFor = cityOf(role).income; });
    own.coins += coins;
});
void listDue(const Role& role, DueList& due) {
    if (role.record.lvl < table("scene")[MAP_LONGCHENG].i("lvl")) return;
    if (int32_t coins = salaryOf(role)) due.add(0, role.server.date(), {{dragonCoins, coins}});
}
const OnDue unpaid("龙城俸禄", {.list = listDue, .begin = [](Role& role) { role.get<Citizen>().newDay(); }});
const OnGain coins(dragonCoins, [](Role& role, int64_t count) {
    role.get<Citizen>().coins += static_cast<int32_t>(count);
    role.send(askCityShop, shopOf(role));
});

// Bricks that are taken from the walls of the others.

const Value& bricks(int32_t quality) { return table("guojia_banzhuan")[quality]; }

// The side whose tower is near enough to reach its wall, from 0; -1 for none.
int32_t wallNear(Role& role) {
    constexpr int reach = 8;
    const Player& player = role.get<Player>();
    if (role.record.sceneId != MAP_LONGCHENG) return -1;
    for (int32_t side = 0; side < 8; ++side) {
        const Value& tower = table("scene")[MAP_LONGCHENG]["npc"][firstTower + side];
        if (Scene::isNear(player.cell(), {tower.i("posX"), tower.i("posY")}, reach)) return side;
    }
    return -1;
}
bool isOwnWall(const Role& role, int32_t side) { return side == sideOf(role.record.id) - 1; }

const OnCommand brickState(askCityBricks, [](Role& role) {
    role.get<Citizen>().newDay();
    return role.get<Citizen>().bricks;
});
const OnCommand takeBrick(fetchBrick, [](Role& role, int32_t changes) {
    auto& own = role.get<Citizen>();
    own.newDay();
    int32_t side = wallNear(role), now = role.server.seconds();
    if (!isOpen(role.server, bricks(1)["open_time"])) throw Refused{Texts::notBegun};
    if (own.bricks.num >= bricks(1).i("award_count")) throw Refused{Texts::noMoreToday};
    if (side < 0 || isOwnWall(role, side)) throw Refused{tooFar};
    if (bool(changes) != (own.bricks.lvl > 0)) throw Refused{notAllowed};
    if (changes && now < own.bricks.time + bricks(1).i("change_time")) throw Refused{Texts::notBegun};
    auto best = static_cast<int32_t>(table("guojia_banzhuan").size());
    if (own.bricks.lvl == best) throw Refused{Texts::highestLevel};
    own.bricks.lvl = std::max(own.bricks.lvl, 1 + pick(table("guojia_banzhuan").size()));
    own.bricks.time = now;
});
const OnCommand bringBrick(deliverBrick, [](Role& role) {
    constexpr int32_t worth = 50;
    auto& own = role.get<Citizen>();
    if (!own.bricks.lvl || !isOwnWall(role, wallNear(role))) throw Refused{tooFar};
    const Value& award = bricks(own.bricks.lvl);
    role.get<Bag>().reward(award["award_item"], award["award_num"]);
    City& city = cityOf(role);
    city.money += worth * own.bricks.lvl;
    city.income += worth * own.bricks.lvl;
    own.bricks.lvl = 0;
    ++own.bricks.num;
});

// A task for all: whoever lives in the city is rewarded when it is done in time.

const Value& task(const City& city) { return table("guojia_liangcang")[city.granary.fabuid]; }
bool isRunning(const Server& server, const City& city) {
    const Value& row = task(city);
    return server.seconds() < city.granary.fabuTime + row.i("task_time") && city.granary.jishanum < row.i("kill_num");
}

const OnCommand granary(askGranary, [](Role& role) { return cityOf(role).granary; });
const OnCommand publish(publishCityTask, [](Role& role, int32_t id) {
    City& city = ledBy(role);
    const Value& row = table("guojia_liangcang")[id];
    bool hasOne = city.published == role.server.date() || isRunning(role.server, city);
    if (row.isNull() || hasOne || !isOpen(role.server, row["fabu_time"])) throw Refused{Texts::notBegun};
    if (row.i("money_num")) pay(role, row.i("money_type"), row.i("money_num"));
    city.granary = {id, role.server.seconds(), 0};
    city.published = role.server.date();
    eachCitizen(role, [&](Role& other) {
        if (&other != &role) other.send(askGranary, city.granary);
    });
});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t times) {
    if (deed != Deed::Killed || role.record.sceneId != MAP_LONGCHENG) return;
    City& city = cityOf(role);
    const Value& row = task(city);
    int32_t goal = row.i("kill_num");
    if (!isRunning(role.server, city) || monster != row.i("monster")) return;
    city.granary.jishanum = std::min(goal, city.granary.jishanum + times);
    Mailbox::Letter letter{.title = row.s("renwuname"), .text = "粮仓任务完成，这是主城给每位成员的奖励。"};
    for (int i = 0; i < static_cast<int>(row["award_item"].size()); ++i)
        letter.items.push_back({row["award_item"][i].i(), row["award_num"][i].i()});
    eachCitizen(role, [&](Role& other) {
        other.send(askGranary, city.granary);
        if (city.granary.jishanum == goal) other.get<Mailbox>().send(letter);
    });
});

}  // namespace guildcity
