#include "Heroes.h"
#include "Bag.h"
#include "base/lists.h"
#include "base/random.h"
#include "Companion.h"
#include "Deeds.h"
#include "features/companions/hero/events.h"
#include "features/companions/hero/messages.h"
#include "features/companions/wings/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Strength.h"
#include "gamedata/TaskTrackItemVO.h"
#include "gamedata/XinHuoDongGanS.h"
#include "gamedata/ZhanDouLi.h"
#include "Goals.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Server.h"
#include "Skills.h"
#include "Tasks.h"
#include "Wardrobe.h"
#include "world/notices/events.h"
#include "world/replication/messages.h"

namespace demo {

namespace heroes {

enum Refusal { notReady = -2222 };
constexpr int32_t callRow = 19;  // of the table "pet_level": what calling them takes
constexpr int32_t usualCombo = 462000011;
constexpr int32_t lifeChanged = 1, mostChanged = 8, strengthChanged = 9, energyChanged = 21, wornChanged = 24,
                  learns = 31, levelChanged = 32, shieldChanged = 33;
constexpr int bonus = 23;  // of the attributes: by how much training makes them stronger, in hundredths of a per cent

int64_t idOf(const Role& role, int32_t faction) { return 40'000'000'000 + role.record.id * 4 + faction; }

Cell placeBeside(const Player& player, int32_t faction) {
    constexpr Cell places[] = {{0, 3}, {3, -2}, {-3, 2}};
    return {player.px + places[faction - 1].x, player.py + places[faction - 1].y};
}

class Hero : public Companion {
public:
    Hero(Role& owner, int32_t faction) : Companion(owner) {
        const Heroes& heroes = owner.get<Heroes>();
        record.id = idOf(owner, faction);
        record.sid = faction;
        record.hp = record.maxhp = static_cast<int64_t>(strength()[Strength::Life]);
        record.hudun = record.maxhudun = shieldOf(heroes);
        wear(heroes);
    }

    std::vector<double> strength() const override { return owner.get<Heroes>().strength(record.sid); }
    int32_t job() const override { return record.sid; }
    int64_t guard(int64_t damage) override {
        auto taken = static_cast<int32_t>(std::min<int64_t>(record.hudun, damage));
        if (taken) changeShield(-taken);
        return damage - taken;
    }
    void wear(const Heroes& heroes) {
        record.lvl = owner.record.lvl;
        record.fashion = heroes.fashions[static_cast<size_t>(record.sid) - 1];
        record.hrwinid = heroes.wing;
        record.hrwinlvl = heroes.wingLevel;
    }
    void change() {
        wear(owner.get<Heroes>());
        auto most = static_cast<int64_t>(strength()[Strength::Life]);
        record.hp += most - record.maxhp;
        record.maxhp = most;
        record.maxhudun = shieldOf(owner.get<Heroes>());
        if (!scene || hp <= 0) return;
        scene->sendNear(*this, appearanceChanged, id, wornChanged, record.fashion, record.hrwinid, record.hrwinlvl);
        scene->sendNear(*this, valuesChanged, id, mostChanged, record.maxhp, 0, 0);
        scene->sendNear(*this, valuesChanged, id, lifeChanged, int64_t{0}, record.hp, Hurt::Silent, id);
        if (record.maxhudun) changeShield(record.maxhudun - record.hudun);
    }

private:
    int32_t shieldOf(const Heroes& heroes) const {
        constexpr int64_t share = 4;
        return heroes.isShielded ? static_cast<int32_t>(record.maxhp / share) : 0;
    }
    void changeShield(int32_t change) {
        record.hudun += change;
        scene->sendNear(*this, valuesChanged, id, shieldChanged, int32_t{0}, record.hudun, record.maxhudun);
    }
    Blow blow() const override {
        constexpr Blow blows[] = {{411000001, 1}, {421000002, 5}, {431000001, 5}};
        return blows[record.sid - 1];
    }
    Cell home(const Player& player) const override { return placeBeside(player, record.sid); }
    bool helps() const override { return owner.get<Heroes>().attacks; }
    void recover() override {
        Companion::recover();
        if (record.hudun < record.maxhudun)
            changeShield(std::min(record.maxhudun / 50 + 1, record.maxhudun - record.hudun));
    }
};

void tellEnergy(const Heroes& heroes) {
    heroes.role.send(valuesChanged, heroes.role.record.id, energyChanged, 0, 0, heroes.energy);
}

const Value& training(const Heroes& heroes) { return table("pet_skill")[heroes.meridian]; }
const Value& wingOf(const Heroes& heroes) {
    return table("pet_quality")[heroes.wing][std::max(heroes.wingLevel, 1) - 1];
}

// Those that he has, by their places; 0 for the others.
std::array<int32_t, 4> artifactsOf(const Role& role) {
    constexpr int32_t offers = XinHuoDongGanS::shenqiZuLing2Id;
    std::array<int32_t, 4> all{};
    for (int32_t place = 0; place < std::ssize(all); ++place)
        if (takenOf(role, offers, place)) all[place] = activityRow(role, offers, place)["award_items"][0].i();
    return all;
}
const OnHeld artifact([](Role& role, int32_t cid) {
    if (has(artifactsOf(role), cid)) role.get<Heroes>().change();
});

}  // namespace heroes

bool Heroes::isOpen(int32_t slot) const { return joined && demo::isOpen(role, "but_czz", slot); }

int32_t& Heroes::callsToday() {
    if (role.server.updateDay(day)) calls = 0;
    return calls;
}

std::vector<double> Heroes::strength(int32_t faction) const {
    constexpr double ofPlayer = .7;
    std::vector<double> all = grown(faction, role.record.lvl);
    for (double& value : all) value *= ofPlayer;
    addTo(all, heroes::wingOf(*this)["property"]);
    for (int32_t artifact : heroes::artifactsOf(role)) addTo(all, table("item")[artifact]["property"]);
    double more = 1 + heroes::training(*this)["property"][heroes::bonus].d() / 10000;
    for (double& value : all) value *= more;
    return all;
}

void Heroes::recall() {
    isOut = false;
    for (const auto& figure : std::exchange(figures_, {}))
        if (auto hero = figure.lock(); hero && hero->scene) hero->scene->leave(*hero);
}

void Heroes::call() {
    recall();
    isOut = true;
    follow();
}

void Heroes::follow() {
    Player& player = role.get<Player>();
    if (!isOut || !player.scene || table("scene")[player.scene->id].i("in_godwar")) return;
    for (const auto& figure : std::exchange(figures_, {}))
        if (auto hero = figure.lock(); hero && hero->scene) hero->scene->leave(*hero);
    for (int32_t faction = 1; faction <= count; ++faction) {
        if (!isOpen(faction - 1)) continue;
        auto hero = made<heroes::Hero>(role, faction);
        Cell at = player.scene->openNear(heroes::placeBeside(player, faction));
        hero->px = static_cast<int16_t>(at.x);
        hero->py = static_cast<int16_t>(at.y);
        figures_.push_back(hero);
        player.scene->enter(*hero);
    }
}

HeroList Heroes::list() {
    HeroList list{{}, callsToday()};
    for (int32_t faction = 1; joined && faction <= count; ++faction) {
        HeroRecord hero;
        hero.id = heroes::idOf(role, faction);
        hero.faction = hero.mxId = faction;
        hero.lvl = role.record.lvl;
        hero.jmlvl = meridian;
        hero.jmexp = energy;
        hero.moshi = attacks;
        std::vector<double> able = strength(faction);
        hero.hp = hero.maxhp = static_cast<int64_t>(able[Strength::Life]);
        FightValues::of(able, heroValues).apply(hero);
        for (const auto& figure : figures_)
            if (auto there = std::static_pointer_cast<Living>(figure.lock()); there && there->id == hero.id) {
                hero.hp = there->hp;
                hero.gjstate = there->hp > 0;
            }
        list.heroes.push_back(hero);
    }
    return list;
}

// All of them together.
void Heroes::tellPower() {
    int32_t power = 0;
    for (int32_t faction = 1; faction <= count; ++faction) {
        if (!isOpen(faction - 1)) continue;
        std::vector<double> all = strength(faction);
        power += ZhanDouLi::eqZhanli(std::vector<Value>(all.begin(), all.end()), faction);
    }
    role.send(heroPowerChanged, power);
}

HeroSummary heroSummary(Role& role) {
    const Heroes& heroes = role.get<Heroes>();
    auto artifacts = heroes::artifactsOf(role);
    return {.hrwinid = heroes.wing,
            .hrwinlvl = heroes.wingLevel,
            .hrwinexp = heroes.wingLucky,
            .shen1 = artifacts[0],
            .shen2 = artifacts[1],
            .shen3 = artifacts[2],
            .shen4 = artifacts[3],
            .fashion1 = heroes.fashions[0],
            .fashion2 = heroes.fashions[1],
            .fashion3 = heroes.fashions[2],
            .hejiSkill = comboOf(role)};
}

void Heroes::change() {
    for (const auto& figure : figures_)
        if (auto hero = std::static_pointer_cast<heroes::Hero>(figure.lock())) hero->change();
    for (int32_t faction = 1; joined && faction <= count; ++faction) {
        int64_t id = heroes::idOf(role, faction);
        std::vector<double> able = strength(faction);
        role.send(valuesChanged, id, heroes::levelChanged, role.record.lvl);
        role.send(valuesChanged, id, heroes::mostChanged, static_cast<int64_t>(able[Strength::Life]), 0, 0);
        role.send(valuesChanged, id, heroes::strengthChanged, FightValues::of(able, heroValues));
    }
    tellPower();
}

namespace heroes {

const OnCommand list(Events::HERO_INFO, [](Role& role) {
    role.get<Heroes>().tellPower();
    return role.get<Heroes>().list();
});

const OnCommand summary(Events::send_dun_win_shenqi, [](Role& role) { return heroSummary(role); });

// The first one joins whom the story has led to him.
const OnCommand join(Events::S_zhanshenzhaohuan, [](Role& role, int32_t) {
    auto story = role.get<Tasks>().ofType(TaskTrackItemVO::T_truck);
    if (!story || Definitions::getTask(story->id)["execute"]["deed"].i("what") != Events::S_zhanshenzhaohuan.id)
        throw Refused{notReady};
    Heroes& heroes = role.get<Heroes>();
    heroes.joined = true;
    role.get<Skills>().learn(usualCombo);
    heroes.call();
});

const OnCommand call(Events::send_hero_zhaohuan, [](Role& role) {
    Heroes& heroes = role.get<Heroes>();
    bool mayCome = role.record.hp > 0 && !table("scene")[role.record.sceneId].i("in_godwar");
    if (!heroes.joined || !mayCome) throw Refused{notReady};
    const Value& row = table("pet_level")[callRow];
    int32_t free = row.i("back_num") + table("VIP")["vip_item"][role.record.vip - 1].i("back_num");
    if (heroes.callsToday() >= free) role.get<Bag>().spend(row.i("back_item"));
    ++heroes.calls;
    heroes.call();
    return heroes.calls;
});

const OnCommand recall(Events::s_hero_tran, [](Role& role) { role.get<Heroes>().recall(); });
const OnCommand mode(Events::send_hero_moshi,
                     [](Role& role, int32_t attacks) { role.get<Heroes>().attacks = attacks; });

const OnCommand train(trainHero, [](Role& role) {
    Heroes& heroes = role.get<Heroes>();
    const Value &row = training(heroes), &next = table("pet_skill")[heroes.meridian + 1];
    if (next.isNull() || heroes.energy < row.i("yuanqi") || role.record.lvl < row.i("level")) throw Refused{notReady};
    heroes.energy -= row.i("yuanqi");
    ++heroes.meridian;
    heroes.change();
    tellEnergy(heroes);
    return heroes.meridian;
});

const OnGoal firstWings(10029, [](Role& role, int32_t wing) {
    Heroes& heroes = role.get<Heroes>();
    heroes.wing = wing;
    heroes.wingLevel = 1;
    heroes.wingLucky = 0;
    heroes.change();
});

// One step, or with `isAuto` as many as it takes to the next level, and as one can pay.
const OnCommand trainWings(trainHeroWings, [](Role& role, int32_t isAuto) {
    constexpr int32_t full = 100, coins = 4;
    Heroes& heroes = role.get<Heroes>();
    bool isRisen = false;
    for (int32_t steps = 0; !isRisen && (isAuto || !steps); ++steps) {
        const Value& row = wingOf(heroes);
        if (row.isNull() || row.i("next_id") <= 0 || role.record.lvl < row.i("level")) throw Refused{notReady};
        int32_t item = row.i("item_id"), price = item ? row.i("item_num") : row.i("copper");
        if (steps && role.get<Bag>().count(item ? item : coins) < price) break;
        role.get<Bag>().spend(item ? item : coins, price);
        heroes.wingLucky += 15 + static_cast<int32_t>(chance() * 20);
        isRisen = item || heroes.wingLucky >= full;
        if (!isRisen) continue;
        heroes.wingLucky = 0;
        if (++heroes.wingLevel > static_cast<int32_t>(table("pet_quality")[heroes.wing].size())) {
            heroes.wing = row.i("next_id");
            heroes.wingLevel = 1;
        }
        heroes.change();
    }
    return HeroWing{heroes.wing, heroes.wingLevel, heroes.wingLucky, isRisen};
});

const OnStrength trained([](Role& role) -> const Value& { return training(role.get<Heroes>())["player"]["property"]; });
const OnStrength winged([](Role& role) -> const Value& { return wingOf(role.get<Heroes>())["player"]["property"]; });

// Who wins fights gathers energy for their training.
const OnDeed gathers([](Role& role, Deed deed, int32_t what, int32_t) {
    Heroes& heroes = role.get<Heroes>();
    if (!heroes.joined) return;
    if (deed == Deed::Killed) {
        const Value& monster = table("robot")[what];
        heroes.energy += std::max(1, monster.i("lvl"));
        tellEnergy(heroes);
        if (heroes.isOut) role.send(valuesChanged, idOf(role, 1), learns, monster.i("exp") / 2);
    }
    if (deed == Deed::Reached) heroes.change();
    if (deed == Deed::Entered) heroes.follow();
});

}  // namespace heroes

}  // namespace demo
