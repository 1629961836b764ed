// The seal of the demons (封魔大阵): a dungeon in which monsters attack in waves. Their number decides about the
// reward, which the player claims from the guard of the dungeon.
#include "Bag.h"
#include "Deeds.h"
#include "Dungeons.h"
#include "features/dungeons/defence/events.h"
#include "features/dungeons/defence/messages.h"
#include "features/dungeons/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/DupVo.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Period.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "OnHurt.h"

namespace demo {

namespace defence {

enum Refusal { notNow = -2104, notCleared = -2103, noneLeft = -2102 };
constexpr int32_t experience = 5, ingots = 1;

const Value& terms() { return table("new_tafang")["other"]; }

struct Defence {
    static constexpr const char* saved = "defence";
    explicit Defence(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(waits, exp, kills); }

    bool isHere() const { return scene && role.get<Excursion>().isIn(*scene); }
    bool isRunning() const { return wave && isHere(); }
    int32_t waves() const { return static_cast<int32_t>(terms()["item_num"].size()); }
    // Throws Refused{} if the player has used up his runs of the day. For a player in the dungeon this is the day on
    // which he has entered it, also after midnight.
    void checkRunsLeft() {
        auto& dungeons = role.get<Dungeons>();
        const auto& today = isHere() ? dungeons.ofRun(MAP_FENGMO) : dungeons.of(MAP_FENGMO);
        int32_t allowedRuns = table("duplicate")[MAP_FENGMO].i("times") + today.bought;
        if (today.runs >= allowedRuns) throw Refused{noneLeft};
    }

    // Creates monsters in rows of three near the player. During the fight they attack him at once.
    void spawn(int32_t monster, int32_t count) {
        Player& player = role.get<Player>();
        for (int32_t i = 0; i < count; ++i) {
            int column = i % 3, row = i / 3;
            Cell place = scene->openNear({player.px + 5 - column, player.py - 5 + row * 2});
            Monster& spawned = scene->spawn(monster, place);
            if (wave) provoke(spawned, player);
        }
    }
    // Begins with the first wave. Monsters that the player has summoned before also attack now.
    void begin() {
        exp = 0;
        kills = 0;
        wave = 0;
        for (const auto& thing : scene->things)
            if (auto* monster = thing->as<Monster>()) provoke(*monster, role.get<Player>());
        beginWave();
    }
    void beginWave() {
        const Value& monsters = table("new_tafang")["waves"][wave];
        ++wave;
        role.send(newDefenceWave, wave);
        spawn(monsters["monster"].i(), monsters["num"].i());
        if (wave < waves()) prepareWave();
    }
    // Sets the timer for the next wave. If the player has lost his connection by then, the wave is delayed.
    void prepareWave() {
        constexpr int64_t pause = 12000;
        role.server.after(pause, role, *scene, [](Role& role, Scene&) {
            auto& defence = role.get<Defence>();
            if (!defence.isRunning()) return;
            bool isPlayerThere = role.get<Player>().scene;
            if (isPlayerThere) defence.beginWave();
            else defence.prepareWave();
        });
    }
    // Ends the fight and counts the run. The player can claim his reward from now on.
    void settle() {
        wave = 0;
        waits = 1;
        summons.clear();
        auto& dungeons = role.get<Dungeons>();
        dungeons.count(MAP_FENGMO);
        dungeons.cleared[MAP_FENGMO] = 1;
    }
    void end() {
        settle();
        role.get<Excursion>().finish(defenceEnded, DefenceOver{kills, exp, 0});
    }
    // If the player leaves early, he gets a reward for what he has killed. Otherwise the items are refunded with which
    // he has summoned monsters.
    void leave() {
        bool hasEarned = exp || kills;
        if (wave && hasEarned) settle();  // also clears `summons`, so that no items are refunded
        for (int32_t item : std::exchange(summons, {})) role.get<Bag>().give(item, 1, Came::Back, 0, true);
        wave = 0;
        scene = nullptr;
    }

    Role& role;
    int32_t waits = 0;             // 1 if the player can claim a reward
    int32_t exp = 0, kills = 0;    // what the reward depends on
    int32_t wave = 0;              // the current wave, or 0 before and after the fight
    std::vector<int32_t> summons;  // the items with which he has summoned monsters for this run
    Maybe<Scene> scene;
};

const OnCommand start(startDefence, [](Role& role) {
    auto& defence = role.get<Defence>();
    if (!defence.isHere() || defence.isRunning() || defence.waits) throw Refused{notNow};
    defence.checkRunsLeft();
    defence.begin();
});

// The fight also begins when the player attacks a summoned monster. Otherwise the monster would die without counting.
const OnHurt startByAttack([](Living& target, int64_t, Player& attacker) {
    auto& defence = attacker.role.get<Defence>();
    bool canBegin = defence.isHere() && !defence.isRunning() && !defence.waits;
    if (canBegin && target.as<Monster>()) defence.begin();
});

// Counts killed monsters, and ends the fight when all monsters of the last wave are dead.
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    auto& defence = role.get<Defence>();
    if (deed != Deed::Killed || !defence.isRunning()) return;
    ++defence.kills;
    defence.exp += table("robot")[monster].i("exp") * 2;
    role.send(newDefenceProgress, DefenceProgress{defence.exp, 0, defence.kills});
    if (defence.wave < defence.waves()) return;
    bool isAnyAlive = any(defence.scene->things, [](const auto& thing) {
        auto* other = thing->template as<Monster>();
        return other && other->hp > 0;
    });
    if (!isAnyAlive) defence.end();
});

// Sends the state of the fight to a client that was started again.
void tell(Role& role) {
    const auto& defence = role.get<Defence>();
    if (!defence.isRunning()) return;
    role.send(newDefenceWave, defence.wave);
    role.send(newDefenceProgress, DefenceProgress{defence.exp, 0, defence.kills});
}
void endWhenTimeIsOver(Role& role, Scene& scene) {
    auto& excursion = role.get<Excursion>();
    if (!excursion.isIn(scene) || excursion.isOver()) return;
    auto& defence = role.get<Defence>();
    if (defence.wave) defence.end();
    else excursion.end();
}
void enter(Role& role, Scene& scene) {
    role.get<Defence>().scene = &scene;
    int64_t limitSeconds = DupVo::limitOf(MAP_FENGMO);
    role.server.after(limitSeconds * 1000, role, scene, endWhenTimeIsOver);
}
const OnDungeon seal(MAP_FENGMO, MAP_FENGMO, {enter, {tell, [](Role& role) { role.get<Defence>().leave(); }}});

// Uses an item that summons additional monsters.
const OnCommand summon(summonDefender, [](Role& role, int32_t item) {
    auto& defence = role.get<Defence>();
    const Value& monsters = table("new_tafang")["attack"][item];
    bool canSummon = defence.isHere() && !defence.waits && !monsters.isNull();
    if (!canSummon || std::ssize(defence.summons) >= monsters.i("max_num")) throw Refused{notNow};
    defence.checkRunsLeft();
    useUp(role, item, 1);
    defence.summons.push_back(item);
    defence.spawn(monsters["monster"].i(), monsters["num"].i());
});

// The player pays ingots to get the result of a fight in which all monsters were killed. He keeps his own result if it
// is better, which is possible with summoned monsters.
void buyFullResult(Role& role) {
    auto& defence = role.get<Defence>();
    role.get<Bag>().spend(ingots, table("duplicate")[MAP_FENGMO].i("clear_gold"));
    defence.exp = std::max(defence.exp, terms().i("maxExp"));
    defence.kills = std::max(defence.kills, terms().i("maxkill"));
}
const OnCommand finishAtOnce(finishDefence, [](Role& role) -> NoAnswer {
    auto& defence = role.get<Defence>();
    if (!defence.isHere() || defence.waits) return {};
    defence.checkRunsLeft();
    buyFullResult(role);
    defence.end();
    return {};
});
// Buys the reward without entering the dungeon. The player must have cleared it before.
const OnCommand skip(skipDefenceWaves, [](Role& role, int32_t) {
    auto& dungeons = role.get<Dungeons>();
    auto& defence = role.get<Defence>();
    if (!dungeons.cleared[MAP_FENGMO]) throw Refused{notCleared};
    if (defence.waits) throw Refused{notNow};
    defence.checkRunsLeft();
    buyFullResult(role);
    ++dungeons.of(MAP_FENGMO).runs;
    defence.waits = 1;
});

// Takes the price for a multiple of the reward, and returns the factor. Option 0 is free.
int32_t payForFactor(Role& role, int32_t option) {
    if (!option) return 1;
    int32_t row = option - 1;
    if (role.record.vip < terms()["vip"][row].i()) throw Refused{notNow};
    role.get<Bag>().spend(ingots, terms()["gold"][row].i());
    return terms()["rate"][row].i();
}

// The number of fragments for the killed monsters. Players with a low level get none.
int32_t fragmentsFor(const Role& role, const Defence& defence) {
    if (role.record.lvl < terms().i("level")) return 0;
    int32_t fragments = 0;
    for (int32_t i = 0; i < defence.waves(); ++i)
        if (defence.kills >= terms()["kill_num"][i].i()) fragments = terms()["item_num"][i].i();
    return fragments;
}

// Gives the reward of the last run: experience and fragments. The player can pay to get a multiple of it.
const OnCommand claim(Events::s_awadFengMo, [](Role& role, int32_t, int32_t option) {
    auto& defence = role.get<Defence>();
    bool isOption = option >= 0 && option <= static_cast<int32_t>(terms()["gold"].size());
    if (!defence.waits || !isOption) throw Refused{notNow};
    int32_t boughtFactor = payForFactor(role, option), fragments = fragmentsFor(role, defence);
    double factorOfDay = Period::rate(terms()["double"], terms()["kaifuday"], role.server.day());
    auto give = [&](int32_t item, int32_t count) {
        int64_t total = MoreUtil::times(1. * count * boughtFactor, factorOfDay);
        if (total) role.get<Bag>().give(item, total, Came::Reward);
    };
    give(experience, defence.exp);
    give(terms()["item_id"].i(), fragments);
    defence.waits = 0;
    defence.exp = 0;
    defence.kills = 0;
    // The result of the fight needn't be sent again after a lost connection, because the player has his reward.
    if (defence.isHere()) role.get<Excursion>().forget();
});

}  // namespace defence

DungeonState defenceState(Role& role) {
    auto& dungeons = role.get<Dungeons>();
    const auto& defence = role.get<defence::Defence>();
    int32_t runsToday = dungeons.of(MAP_FENGMO).runs, hasCleared = dungeons.cleared[MAP_FENGMO];
    return {MAP_FENGMO, runsToday, defence.waits, defence.exp, hasCleared, defence.kills, 0};
}

}  // namespace demo
