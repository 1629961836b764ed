// The heroes (战神) who walk and fight beside the player, one of each class: calling, training, and their wings.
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
#include "screens/texts.h"
#include "Server.h"
#include "Skills.h"
#include "Tasks.h"
#include "Wardrobe.h"
#include "world/notices/events.h"
#include "world/replication/messages.h"

namespace demo {

namespace heroes {

constexpr int32_t callRow = 19;  // row of the table "pet_level" with the price of calling the heroes
constexpr int32_t usualCombo = 462000011;
// The kinds of changes that the messages valuesChanged and appearanceChanged report.
constexpr int32_t lifeChanged = 1, maxLifeChanged = 8, strengthChanged = 9, energyChanged = 21, wornChanged = 24,
                  expGained = 31, levelChanged = 32, shieldChanged = 33;
constexpr int trainingBonus = 23;  // this attribute makes all others stronger, in hundredths of a per cent

// The id of a hero's figure. `faction` is his class, from 1 to 3.
int64_t idOf(const Role& role, int32_t faction) { return 40'000'000'000 + role.record.id * 4 + faction; }

Cell placeBeside(const Player& player, int32_t faction) {
    constexpr Cell places[] = {{0, 3}, {3, -2}, {-3, 2}};
    return {player.px + places[faction - 1].x, player.py + places[faction - 1].y};
}

// The figure of a hero in a scene.
class Hero : public Companion {
public:
    Hero(Role& owner, int32_t faction) : Companion(owner) {
        const Heroes& heroes = owner.get<Heroes>();
        record.id = idOf(owner, faction);
        record.sid = faction;
        record.hp = record.maxhp = static_cast<int64_t>(strength()[Strength::Life]);
        record.hudun = record.maxhudun = maxShield(heroes);
        wear(heroes);
    }

    std::vector<double> strength() const override { return owner.get<Heroes>().strength(record.sid); }
    int32_t job() const override { return record.sid; }
    int64_t guard(int64_t damage) override {
        auto absorbed = static_cast<int32_t>(std::min<int64_t>(record.hudun, damage));
        if (absorbed) changeShield(-absorbed);
        return damage - absorbed;
    }
    // Updates the figure after the player's heroes have changed, and shows that to the players near it.
    void change() {
        const Heroes& heroes = owner.get<Heroes>();
        wear(heroes);
        auto maxLife = static_cast<int64_t>(strength()[Strength::Life]);
        record.hp += maxLife - record.maxhp;
        record.maxhp = maxLife;
        record.maxhudun = maxShield(heroes);
        if (!scene || hp <= 0) return;
        scene->sendNear(*this, appearanceChanged, id, wornChanged, record.fashion, record.hrwinid, record.hrwinlvl);
        scene->sendNear(*this, valuesChanged, id, maxLifeChanged, record.maxhp, 0, 0);
        scene->sendNear(*this, valuesChanged, id, lifeChanged, int64_t{0}, record.hp, Hurt::Silent, id);
        if (record.maxhudun) changeShield(record.maxhudun - record.hudun);
    }

private:
    void wear(const Heroes& heroes) {
        record.lvl = owner.record.lvl;
        record.fashion = heroes.fashions[static_cast<size_t>(record.sid) - 1];
        record.hrwinid = heroes.wing;
        record.hrwinlvl = heroes.wingLevel;
    }
    int32_t maxShield(const Heroes& heroes) const {
        constexpr int64_t partOfLife = 4;
        return heroes.isShielded ? static_cast<int32_t>(record.maxhp / partOfLife) : 0;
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
        int32_t missing = record.maxhudun - record.hudun;
        if (missing > 0) changeShield(std::min(record.maxhudun / 50 + 1, missing));
    }
};

void tellEnergy(const Heroes& heroes) {
    heroes.role.send(valuesChanged, heroes.role.record.id, energyChanged, 0, 0, heroes.energy);
}

const Value& trainingRow(const Heroes& heroes) { return table("pet_skill")[heroes.meridian]; }
const Value& wingRow(const Heroes& heroes) {
    return table("pet_quality")[heroes.wing][std::max(heroes.wingLevel, 1) - 1];
}

// The four artifacts (神器) that the player can buy for his heroes; 0 for those that he doesn't have.
std::array<int32_t, 4> artifactsOf(const Role& role) {
    constexpr int32_t artifactShop = XinHuoDongGanS::shenqiZuLing2Id;
    std::array<int32_t, 4> artifacts{};
    for (int32_t place = 0; place < std::ssize(artifacts); ++place)
        if (takenOf(role, artifactShop, place))
            artifacts[place] = activityRow(role, artifactShop, place)["award_items"][0].i();
    return artifacts;
}
const OnHeld newArtifact([](Role& role, int32_t cid) {
    if (has(artifactsOf(role), cid)) role.get<Heroes>().change();
});

void removeFigures(std::vector<std::weak_ptr<Thing>>& figures) {
    for (const auto& figure : std::exchange(figures, {}))
        if (auto hero = figure.lock(); hero && hero->scene) hero->scene->leave(*hero);
}

}  // namespace heroes

bool Heroes::isOpen(int32_t slot) const { return joined && demo::isOpen(role, "but_czz", slot); }

int32_t& Heroes::callsToday() {
    if (role.server.updateDay(day)) calls = 0;
    return calls;
}

// The attributes of the hero of this class: a part of what a player of the same class and level has, and what wings,
// artifacts and training add.
std::vector<double> Heroes::strength(int32_t faction) const {
    constexpr double partOfPlayer = .7;
    std::vector<double> attributes = grown(faction, role.record.lvl);
    for (double& value : attributes) value *= partOfPlayer;
    addTo(attributes, heroes::wingRow(*this)["property"]);
    for (int32_t artifact : heroes::artifactsOf(role)) addTo(attributes, table("item")[artifact]["property"]);
    double factor = 1 + heroes::trainingRow(*this)["property"][heroes::trainingBonus].d() / 10000;
    for (double& value : attributes) value *= factor;
    return attributes;
}

void Heroes::recall() {
    isOut = false;
    heroes::removeFigures(figures_);
}

void Heroes::call() {
    recall();
    isOut = true;
    follow();
}

void Heroes::follow() {
    Player& player = role.get<Player>();
    if (!isOut || !player.scene) return;
    bool isWithoutHeroes = table("scene")[player.scene->id].i("in_godwar") != 0;
    if (isWithoutHeroes) return;
    heroes::removeFigures(figures_);
    for (int32_t faction = 1; faction <= count; ++faction) {
        if (!isOpen(faction - 1)) continue;
        auto hero = made<heroes::Hero>(role, faction);
        Cell cell = player.scene->openNear(heroes::placeBeside(player, faction));
        hero->px = static_cast<int16_t>(cell.x);
        hero->py = static_cast<int16_t>(cell.y);
        figures_.push_back(hero);
        player.scene->enter(*hero);
    }
}

// Returns the player's heroes as his own client shows them. A hero who isn't in the scene is listed with his full life.
HeroList Heroes::list() {
    HeroList list{{}, callsToday()};
    for (int32_t faction = 1; joined && faction <= count; ++faction) {
        HeroRecord hero;
        hero.id = heroes::idOf(role, faction);
        hero.faction = hero.mxId = faction;
        hero.lvl = role.record.lvl;
        hero.jmlvl = meridian;  // the level of his training
        hero.jmexp = energy;
        hero.moshi = attacks;  // whether he attacks the player's targets, or only defends himself
        std::vector<double> attributes = strength(faction);
        hero.hp = hero.maxhp = static_cast<int64_t>(attributes[Strength::Life]);
        FightValues::of(attributes, heroValues).apply(hero);
        for (const auto& weakFigure : figures_) {
            auto figure = std::static_pointer_cast<Living>(weakFigure.lock());
            if (!figure || figure->id != hero.id) continue;
            hero.hp = figure->hp;
            hero.gjstate = figure->hp > 0;  // 1: he is out and alive
        }
        list.heroes.push_back(hero);
    }
    return list;
}

// Sends the combined fighting power of all heroes.
void Heroes::tellPower() {
    int32_t power = 0;
    for (int32_t faction = 1; faction <= count; ++faction) {
        if (!isOpen(faction - 1)) continue;
        std::vector<double> attributes = strength(faction);
        power += ZhanDouLi::eqZhanli(std::vector<Value>(attributes.begin(), attributes.end()), faction);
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
        std::vector<double> attributes = strength(faction);
        auto maxLife = static_cast<int64_t>(attributes[Strength::Life]);
        role.send(valuesChanged, id, heroes::levelChanged, role.record.lvl);
        role.send(valuesChanged, id, heroes::maxLifeChanged, maxLife, 0, 0);
        role.send(valuesChanged, id, heroes::strengthChanged, FightValues::of(attributes, heroValues));
    }
    tellPower();
}

namespace heroes {

const OnCommand list(Events::HERO_INFO, [](Role& role) {
    role.get<Heroes>().tellPower();
    return role.get<Heroes>().list();
});

const OnCommand summary(Events::send_dun_win_shenqi, [](Role& role) { return heroSummary(role); });

// The first hero joins the player. This is only allowed while the player's task of the main story asks for it.
const OnCommand join(Events::S_zhanshenzhaohuan, [](Role& role, int32_t) {
    auto storyTask = role.get<Tasks>().ofType(TaskTrackItemVO::T_truck);
    if (!storyTask) throw Refused{Texts::conditionsNotMet};
    int32_t neededCommand = Definitions::getTask(storyTask->id)["execute"]["deed"].i("what");
    if (neededCommand != Events::S_zhanshenzhaohuan.id) throw Refused{Texts::conditionsNotMet};
    Heroes& heroes = role.get<Heroes>();
    heroes.joined = true;
    role.get<Skills>().learn(usualCombo);
    heroes.call();
});

// The player calls his heroes. The first calls of each day are free, and the others cost an item. A higher VIP level
// has more free calls.
const OnCommand call(Events::send_hero_zhaohuan, [](Role& role) {
    Heroes& heroes = role.get<Heroes>();
    bool isWithoutHeroes = table("scene")[role.record.sceneId].i("in_godwar") != 0;
    if (!heroes.joined || role.record.hp <= 0 || isWithoutHeroes) throw Refused{Texts::conditionsNotMet};
    const Value& terms = table("pet_level")[callRow];
    int32_t vipCalls = table("VIP")["vip_item"][role.record.vip - 1].i("back_num");
    int32_t freeCalls = terms.i("back_num") + vipCalls;
    if (heroes.callsToday() >= freeCalls) role.get<Bag>().spend(terms.i("back_item"));
    ++heroes.calls;
    heroes.call();
    return heroes.calls;
});

const OnCommand recall(Events::s_hero_tran, [](Role& role) { role.get<Heroes>().recall(); });
const OnCommand mode(Events::send_hero_moshi,
                     [](Role& role, int32_t attacks) { role.get<Heroes>().attacks = attacks; });

// The next level of the heroes' training (经脉) costs energy, which they get when the player kills monsters.
const OnCommand train(trainHero, [](Role& role) {
    Heroes& heroes = role.get<Heroes>();
    const Value& row = trainingRow(heroes);
    int32_t neededEnergy = row.i("yuanqi");
    bool hasHighestLevel = table("pet_skill")[heroes.meridian + 1].isNull();
    if (hasHighestLevel || heroes.energy < neededEnergy || role.record.lvl < row.i("level"))
        throw Refused{Texts::conditionsNotMet};
    heroes.energy -= neededEnergy;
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

// Returns the price of a step in raising the wings. At some levels it is an item, at the others coins.
ItemCount wingPrice(const Value& row) {
    constexpr int32_t coins = 4;
    int32_t item = row.i("item_id");
    if (item) return {item, row.i("item_num")};
    return {coins, row.i("copper")};
}

void raiseWings(Heroes& heroes) {
    heroes.wingLucky = 0;
    const Value& row = wingRow(heroes);
    auto levels = static_cast<int32_t>(table("pet_quality")[heroes.wing].size());
    ++heroes.wingLevel;
    if (heroes.wingLevel > levels) {
        heroes.wing = row.i("next_id");
        heroes.wingLevel = 1;
    }
    heroes.change();
}

// Pays for one step of training. An item raises the level of the wings at once. Coins only add to the luck, which
// raises the level as soon as it is full. Returns whether the level was raised.
bool trainWingsOnce(Heroes& heroes) {
    constexpr int32_t fullLuck = 100;
    const Value& row = wingRow(heroes);
    if (row.isNull() || row.i("next_id") <= 0 || heroes.role.record.lvl < row.i("level"))
        throw Refused{Texts::conditionsNotMet};
    ItemCount price = wingPrice(row);
    heroes.role.get<Bag>().spend(price.cid, price.count);
    heroes.wingLucky += 15 + static_cast<int32_t>(chance() * 20);
    bool isPaidWithItem = row.i("item_id") != 0;
    if (!isPaidWithItem && heroes.wingLucky < fullLuck) return false;
    raiseWings(heroes);
    return true;
}

// Trains the wings of the heroes by one step. With `isAuto` it goes on until the next level is reached or the player
// can't pay any more.
const OnCommand trainWings(trainHeroWings, [](Role& role, int32_t isAuto) {
    Heroes& heroes = role.get<Heroes>();
    auto canPay = [&] {
        ItemCount price = wingPrice(wingRow(heroes));
        return role.get<Bag>().count(price.cid) >= price.count;
    };
    bool isRaised = trainWingsOnce(heroes);
    while (isAuto && !isRaised && canPay()) isRaised = trainWingsOnce(heroes);
    return HeroWing{heroes.wing, heroes.wingLevel, heroes.wingLucky, isRaised};
});

// The training and the wings of the heroes also make the player himself stronger.
const OnStrength fromTraining([](Role& role) -> const Value& {
    return trainingRow(role.get<Heroes>())["player"]["property"];
});
const OnStrength fromWings([](Role& role) -> const Value& {
    return wingRow(role.get<Heroes>())["player"]["property"];
});

// The heroes get energy for each monster that the player kills, rise with his level, and follow him into other scenes.
const OnDeed playerDid([](Role& role, Deed deed, int32_t what, int32_t) {
    Heroes& heroes = role.get<Heroes>();
    if (!heroes.joined) return;
    if (deed == Deed::Killed) {
        const Value& monster = table("robot")[what];
        heroes.energy += std::max(1, monster.i("lvl"));
        tellEnergy(heroes);
        if (heroes.isOut) role.send(valuesChanged, idOf(role, 1), expGained, monster.i("exp") / 2);
    }
    if (deed == Deed::Reached) heroes.change();
    if (deed == Deed::Entered) heroes.follow();
});

}  // namespace heroes

}  // namespace demo
