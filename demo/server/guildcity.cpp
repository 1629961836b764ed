// The guild city (龙城): each side has a city there with a lord. Its citizens raise the city's level together, get a
// salary, and fight for the rule over all cities.
#include "Asked.h"
#include "Bag.h"
#include "base/calendar.h"
#include "base/lists.h"
#include "base/maps.h"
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

// The city of one side. It is led by its lord and his two vice lords.
struct City {
    int64_t lord = 0;
    std::vector<int64_t> vices;
    Shared<int32_t> lvl = 1;
    int32_t money = 500;          // the funds, which pay for the next level
    int32_t day = 0, income = 0;  // what the city has earned on that day, with its taxes
    CityGranary granary;          // the common task
    int32_t published = 0;        // the date on which the task was published
};
struct Cities {
    static constexpr const char* saved = "cities";
    std::map<int32_t, City> all;  // by the number of the side
    int64_t master = 0;           // the player who rules over all cities; 0 for none
};

// A player's coins, purchases, bricks and salary in the city of his guild. All but the coins are counted anew each day.
struct Citizen {
    static constexpr const char* saved = "citizen";
    explicit Citizen(Role& role) : role(role) {}
    template <class S> void body(S& s) {
        bool isPaid = false;  // not used any more, but older files contain it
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
    int32_t coins = 0, day = 0;         // dragon coins
    int32_t paidFor = 0;                // the part of today's income for which the player has got his salary
    std::map<int32_t, int32_t> bought;  // numbers of items, by their places in the shop
    CityBricks bricks;
};
Citizen& citizenToday(Role& role) {
    role.get<Citizen>().newDay();
    return role.get<Citizen>();
}

template <class F> void eachCitizen(const Role& role, F f) {
    role.server.accounts.eachRole([&](Role& other) {
        if (sideOf(other.record.id) == sideOf(role.record.id)) f(other);
    });
}

int64_t strongestCitizen(const Role& role) {
    int32_t mostPower = -1;
    int64_t strongest = 0;
    eachCitizen(role, [&](const Role& citizen) {
        if (citizen.record.zhandou <= mostPower) return;
        mostPower = citizen.record.zhandou;
        strongest = citizen.record.id;
    });
    return strongest;
}

// Returns the city of the player's side. Each day its income begins with some taxes. If the lord's character was
// deleted or there has never been a lord, the strongest citizen becomes the lord.
City& cityOf(const Role& role) {
    constexpr int32_t taxesPerLevel = 1000;
    City& city = role.server.get<Cities>().all[sideOf(role.record.id)];
    if (role.server.updateDay(city.day)) city.income = taxesPerLevel * *city.lvl;
    auto isGone = [&](int64_t id) { return !role.server.accounts.findRole(id); };
    std::erase_if(city.vices, isGone);
    if (isGone(city.lord)) city.lord = strongestCitizen(role);
    return city;
}
bool isLeader(const Role& role, const City& city) {
    return city.lord == role.record.id || has(city.vices, role.record.id);
}
City& ledBy(const Role& role) {
    City& city = cityOf(role);
    if (!isLeader(role, city)) throw Refused{notAllowed};
    return city;
}

// The two numbers of `hours` are times such as 930 for 9:30.
bool isOpen(const Server& server, const Value& hours) {
    Calendar now(server.now());
    int32_t time = now.hours * 100 + now.minutes;
    return time >= hours[0].i() && time < hours[1].i();
}

CityOfficer officerData(const Server& server, int64_t id) {
    auto officer = server.accounts.findRole(id);
    if (!officer) return {};
    const PlayerRecord& record = officer->record;
    return {id, record.nickname, record.faction, record.gender};
}

CityData cityData(Role& role) {
    const City& city = cityOf(role);
    CityData data{.lvl = *city.lvl, .money = city.money, .lord = officerData(role.server, city.lord)};
    for (int64_t id : city.vices) data.item.push_back(officerData(role.server, id));
    std::vector<CityMember> citizens;
    eachCitizen(role, [&](const Role& other) { citizens.push_back({other.record.id, other.record.nickname}); });
    data.list = shortened(citizens, &CityMember::id, role);
    return data;
}
const OnCommand data(askCity, [](Role& role) { return cityData(role); });

// The lord or a vice lord pays for the next level of the city.
const OnCommand levelUp(raiseCity, [](Role& role) {
    City& city = ledBy(role);
    city.lvl.mustBeSeenBy(role);  // refuses the command if another leader has just raised the level
    int32_t price = table("guojia")[*city.lvl].i("exp");
    bool hasHighestLevel = table("guojia")[*city.lvl + 1].isNull();
    if (hasHighestLevel) throw Refused{Texts::highestLevel};
    if (city.money < price) throw Refused{tooFewFunds};
    city.money -= price;
    ++city.lvl.by(role);
    eachCitizen(role, [&](Role& citizen) {
        if (citizen.gate) citizen.get<Bag>().changeWorn();  // counts his attributes with the new level
        // The other leaders get the new data, so that they don't pay for one more level by mistake.
        if (&citizen != &role && isLeader(citizen, city)) citizen.send(askCity, cityData(citizen));
    });
    return Grown{*city.lvl, city.money};
});

// The level of the city makes its citizens stronger. A city that nobody has visited yet gives nothing.
const OnProperty levelBonus([](Role& role) {
    const City* city = findIn(role.server.get<Cities>().all, sideOf(role.record.id));
    if (!city) return Value();
    const Value& level = table("guojia")[*city->lvl];
    std::vector<Value> property(Strength::count, 0);
    property[Strength::MoreDamage] = level.i("damage");
    property[Strength::LessDamage] = level.i("hurt");
    return Value(property);
});

// The lords and the vice lords of all cities have titles.
Office::Holders allLords(Server& server) {
    std::vector<int64_t> lords;
    for (const auto& [side, city] : server.get<Cities>().all) lords.push_back(city.lord);
    return lords;
}
Office::Holders allVices(Server& server) {
    std::vector<int64_t> vices;
    for (const auto& [side, city] : server.get<Cities>().all)
        vices.insert(vices.end(), city.vices.begin(), city.vices.end());
    return vices;
}
const OnOffice lords({.title = 1000211, .holders = allLords});
const OnOffice vices({.title = 1000212, .holders = allVices});

// The lord hands his office over to another citizen, or appoints or dismisses a vice lord.
const OnCommand appoint(appointInCity, [](Role& role, int32_t action, int64_t id) {
    enum { HandOver, Appoint, Dismiss };
    constexpr size_t mostVices = 2;
    City& city = cityOf(role);
    bool isLord = city.lord == role.record.id;
    bool isOtherCitizen = id != role.record.id && sideOf(id) == sideOf(role.record.id);
    if (!isLord || !isOtherCitizen || !role.server.accounts.findRole(id)) throw Refused{notAllowed};
    if (action == Appoint && city.vices.size() >= mostVices) throw Refused{notAllowed};
    std::erase(city.vices, id);
    if (action == HandOver) city.lord = id;
    if (action == Appoint) city.vices.push_back(id);
});

// The ruler over all cities. The client shows him with his weapon and his clothes.
const OnCommand master(askCityMaster, [](Role& role) {
    constexpr int32_t weapon = 1, clothes = 2;
    auto ruler = role.server.accounts.findRole(role.server.get<Cities>().master);
    if (!ruler) return CityMaster{};
    const PlayerRecord& record = ruler->record;
    return CityMaster{.chenzhuid = record.id,
                      .chengzhuname = record.nickname,
                      .chengzhufun = record.faction,
                      .chengzhusex = record.gender,
                      .worn = {{SequenceUtil::getBodySeq(weapon), record.weapon},
                               {SequenceUtil::getBodySeq(clothes), record.clothes}}};
});

// The battle for the rule over all cities. The player who was the last to touch the dragon pillar before the end of the
// battle becomes the ruler.

constexpr int32_t pillar = 800502120;

const OnCommand occupy(occupyCity, [](Role& role) {
    constexpr int reach = 4;  // cells
    if (!Battle::in(role.server, Map_LCZC)->isFought()) throw Refused{Texts::notBegun};
    const Value& place = table("scene")[Map_LCZC]["npc"][pillar];
    bool isNear = Scene::isNear(role.get<Player>().cell(), {place.i("posX"), place.i("posY")}, reach);
    if (role.record.sceneId != Map_LCZC || !isNear) throw Refused{tooFar};
    takePillar(role);
    role.server.get<Cities>().master = role.record.id;
});

// The ruler gets his title and his outfits at the end of the battle's hours. Until then the previous ruler keeps them.
Office::Holders rulerAfterBattle(Server& server) {
    int32_t activity = Battle::in(server, Map_LCZC)->rules.activity;
    bool isStillFought = activityLeft(server, table("activity")[activity]) != 0;
    if (isStillFought) return std::nullopt;
    return std::vector{server.get<Cities>().master};
}
const OnOffice ruler({.title = 1000210, .holders = rulerAfterBattle, .outfits = [] {
                          return table("battle")[Map_LCZC]["equip"];
                      }});

// Shows the players nearby an effect around the figure of a player while he takes the pillar.
const OnCommand takingPillar(tellCityState, [](Role& role, int32_t state, int32_t begins) {
    constexpr int32_t takesPillar = 10;     // row of the table "state"
    constexpr int32_t longestSeconds = 10;  // ends the effect if the client doesn't
    Player& player = role.get<Player>();
    if (state != takesPillar) return NoAnswer{};
    if (begins && player.scene) affect(player, state, 0, longestSeconds, player);
    if (!begins) endState(player, state);
    return NoAnswer{};
});

// The city's shop, and the salary that each citizen gets from the city's income. Both use dragon coins.

CityShop shopData(Role& role) {
    const Citizen& citizen = citizenToday(role);
    const City& city = cityOf(role);
    CityShop shop{.longbi = citizen.coins,
                  .money = city.income - citizen.paidFor,
                  .lvl = *city.lvl - 1,
                  .chenzhuid = role.server.get<Cities>().master};
    for (auto [index, count] : citizen.bought) shop.bought.push_back({index, count});
    return shop;
}
const OnCommand shop(askCityShop, [](Role& role) { return shopData(role); });

// The citizens of the ruler's city pay less.
bool hasDiscount(const Role& role) {
    int64_t master = role.server.get<Cities>().master;
    return master && sideOf(master) == sideOf(role.record.id);
}

// Dragon coins are stored in Citizen, all other money in the bag.
int64_t countMoney(Role& role, int32_t money) {
    return money == dragonCoins ? role.get<Citizen>().coins : role.get<Bag>().count(money);
}
void pay(Role& role, int32_t money, int64_t amount) {
    if (countMoney(role, money) < amount) throw Refused{tooPoor};
    if (money == dragonCoins) role.get<Citizen>().coins -= static_cast<int32_t>(amount);
    else role.get<Bag>().spend(money, amount);
}

// The shop has one layer for each level of the city. `index` counts the items of all layers, from the lowest one on.
const Value& wareAt(int32_t layer, int32_t index) {
    int32_t place = index;
    for (int32_t below = 0; below < layer; ++below) place -= static_cast<int32_t>(table("guojia_shop")[below].size());
    const Value& ware = table("guojia_shop")[layer][place];
    if (ware.isNull()) throw Refused{notAllowed};
    return ware;
}
bool canUse(const Role& role, const Value& item) {
    bool isForGender = !item.i("sex") || item.i("sex") == role.record.gender;
    bool isForClass = !item.i("job") || has(role.record.funArr, item.i("job"));
    return isForGender && isForClass;
}
const OnCommand buy(buyInCity, [](Role& role, int32_t layer, int32_t index, Count count) {
    Citizen& citizen = citizenToday(role);
    if (layer < 0 || layer >= *cityOf(role).lvl) throw Refused{notAllowed};
    const Value& ware = wareAt(layer, index);
    if (!canUse(role, table("item")[ware.i("item_id")])) throw Refused{notAllowed};
    if (count > ware.i("limit_num") - citizen.bought[index]) throw Refused{Texts::noMoreToday};
    int32_t money = ware.i("money_type");
    int64_t price = ware.i(hasDiscount(role) ? "money_dz" : "money_num") * count;
    if (countMoney(role, money) < price) throw Refused{tooPoor};
    role.get<Bag>().pack(ware.i("item_id"), ware.i("item_num") * count, Came::Bought);
    pay(role, money, price);
    citizen.bought[index] += count;
});

// The citizen's share of the income that the city has had today since he claimed his last salary.
int32_t salaryOf(const Role& role) {
    const City& city = cityOf(role);
    double share = table("guojia")[*city.lvl].d("award_rate") / 100;
    return static_cast<int32_t>(share * (city.income - role.get<Citizen>().paidFor));
}
const OnCommand salary(claimCitySalary, [](Role& role) {
    Citizen& citizen = citizenToday(role);
    int32_t coins = salaryOf(role);
    if (!coins) throw Refused{Texts::noMoreToday};
    takeDue(role, [&] { citizen.paidFor = cityOf(role).income; });
    citizen.coins += coins;
});

// A salary that wasn't claimed until midnight is sent by mail.
void listDue(const Role& role, DueList& due) {
    bool canEnterCity = role.record.lvl >= table("scene")[MAP_LONGCHENG].i("lvl");
    if (!canEnterCity) return;
    if (int32_t coins = salaryOf(role)) due.add(0, role.server.date(), {{dragonCoins, coins}});
}
const OnDue unpaid("龙城俸禄", {.list = listDue, .begin = [](Role& role) { role.get<Citizen>().newDay(); }});
const OnGain coins(dragonCoins, [](Role& role, int64_t count) {
    role.get<Citizen>().coins += static_cast<int32_t>(count);
    role.send(askCityShop, shopData(role));
});

// Bricks (搬砖): the player takes a brick from the wall of another side, and carries it to the wall of his own city.
// The better the brick, the more he and the city get for it.

const Value& brickRow(int32_t quality) { return table("guojia_banzhuan")[quality]; }

// Returns the side whose wall is near the player, beginning with 0; -1 for none. Each wall has a tower.
int32_t wallNear(Role& role) {
    constexpr int reach = 8, sides = 8;
    const Player& player = role.get<Player>();
    if (role.record.sceneId != MAP_LONGCHENG) return -1;
    for (int32_t side = 0; side < sides; ++side) {
        const Value& tower = table("scene")[MAP_LONGCHENG]["npc"][firstTower + side];
        if (Scene::isNear(player.cell(), {tower.i("posX"), tower.i("posY")}, reach)) return side;
    }
    return -1;
}
bool isOwnWall(const Role& role, int32_t side) { return side == sideOf(role.record.id) - 1; }

const OnCommand brickState(askCityBricks, [](Role& role) { return citizenToday(role).bricks; });

// The player takes a brick of random quality. With `changes` he exchanges the brick that he carries, which he can do
// again after a while. The new brick is never worse than the old one.
const OnCommand takeBrick(fetchBrick, [](Role& role, int32_t changes) {
    CityBricks& bricks = citizenToday(role).bricks;
    const Value& rules = brickRow(1);
    int32_t side = wallNear(role), now = role.server.seconds();
    if (!isOpen(role.server, rules["open_time"])) throw Refused{Texts::notBegun};
    if (bricks.num >= rules.i("award_count")) throw Refused{Texts::noMoreToday};
    if (side < 0 || isOwnWall(role, side)) throw Refused{tooFar};
    bool hasBrick = bricks.lvl > 0;
    if (bool(changes) != hasBrick) throw Refused{notAllowed};
    if (changes && now < bricks.time + rules.i("change_time")) throw Refused{Texts::notBegun};
    size_t qualities = table("guojia_banzhuan").size();
    if (bricks.lvl == static_cast<int32_t>(qualities)) throw Refused{Texts::highestLevel};
    bricks.lvl = std::max(bricks.lvl, 1 + pick(qualities));
    bricks.time = now;
});
const OnCommand bringBrick(deliverBrick, [](Role& role) {
    constexpr int32_t fundsPerQuality = 50;
    CityBricks& bricks = role.get<Citizen>().bricks;
    if (!bricks.lvl || !isOwnWall(role, wallNear(role))) throw Refused{tooFar};
    const Value& award = brickRow(bricks.lvl);
    role.get<Bag>().reward(award["award_item"], award["award_num"]);
    City& city = cityOf(role);
    city.money += fundsPerQuality * bricks.lvl;
    city.income += fundsPerQuality * bricks.lvl;
    bricks.lvl = 0;
    ++bricks.num;
});

// The granary (粮仓): once a day the lord or a vice lord publishes a task to kill monsters. If the citizens kill enough
// of them in time, each citizen is rewarded.

const Value& taskOf(const City& city) { return table("guojia_liangcang")[city.granary.fabuid]; }
bool isTaskRunning(const Server& server, const City& city) {
    const Value& task = taskOf(city);
    int32_t end = city.granary.fabuTime + task.i("task_time");
    return server.seconds() < end && city.granary.jishanum < task.i("kill_num");
}

const OnCommand granary(askGranary, [](Role& role) { return cityOf(role).granary; });
const OnCommand publish(publishCityTask, [](Role& role, int32_t id) {
    City& city = ledBy(role);
    const Value& task = table("guojia_liangcang")[id];
    bool hadTaskToday = city.published == role.server.date() || isTaskRunning(role.server, city);
    if (task.isNull() || hadTaskToday || !isOpen(role.server, task["fabu_time"])) throw Refused{Texts::notBegun};
    if (task.i("money_num")) pay(role, task.i("money_type"), task.i("money_num"));
    city.granary = {.fabuid = id, .fabuTime = role.server.seconds(), .jishanum = 0};
    city.published = role.server.date();
    eachCitizen(role, [&](Role& citizen) {
        if (&citizen != &role) citizen.send(askGranary, city.granary);
    });
});

void rewardCitizens(const Role& role, const Value& task) {
    Mailbox::Letter letter{.title = task.s("renwuname"), .text = "粮仓任务完成，这是主城给每位成员的奖励。"};
    for (int i = 0; i < static_cast<int>(task["award_item"].size()); ++i)
        letter.items.push_back({task["award_item"][i].i(), task["award_num"][i].i()});
    eachCitizen(role, [&](Role& citizen) { citizen.get<Mailbox>().send(letter); });
}
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t times) {
    if (deed != Deed::Killed || role.record.sceneId != MAP_LONGCHENG) return;
    City& city = cityOf(role);
    const Value& task = taskOf(city);
    if (!isTaskRunning(role.server, city) || monster != task.i("monster")) return;
    int32_t& kills = city.granary.jishanum;
    int32_t neededKills = task.i("kill_num");
    kills = std::min(neededKills, kills + times);
    eachCitizen(role, [&](Role& citizen) { citizen.send(askGranary, city.granary); });
    if (kills == neededKills) rewardCitizens(role, task);
});

}  // namespace guildcity
