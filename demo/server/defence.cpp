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

// The fight at the seal, and what the last one brought.
struct Defence {
    static constexpr const char* saved = "defence";
    explicit Defence(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(waits, exp, kills); }

    bool isHere() const { return scene && role.get<Excursion>().isIn(*scene); }
    bool isRunning() const { return wave && isHere(); }
    int32_t waves() const { return static_cast<int32_t>(terms()["item_num"].size()); }
    // Of today's runs. Who has had his reward may still stand there.
    void checkLeft() {
        auto& own = role.get<Dungeons>();
        const auto& today = isHere() ? own.ofRun(MAP_FENGMO) : own.of(MAP_FENGMO);
        if (today.runs >= table("duplicate")[MAP_FENGMO].i("times") + today.bought) throw Refused{noneLeft};
    }

    void call(int32_t monster, int32_t count) {
        Player& player = role.get<Player>();
        for (int32_t i = 0; i < count; ++i) {
            Cell at = scene->openNear({player.px + 5 - i % 3, player.py - 5 + i / 3 * 2});
            Monster& called = scene->spawn(monster, at);
            if (wave) provoke(called, player);
        }
    }
    // What he has called before joins in.
    void begin() {
        exp = kills = wave = 0;
        for (const auto& thing : scene->things)
            if (auto* waiting = thing->as<Monster>()) provoke(*waiting, role.get<Player>());
        next();
    }
    void next() {
        const Value& coming = table("new_tafang")["waves"][wave++];
        role.send(newDefenceWave, wave);
        call(coming["monster"].i(), coming["num"].i());
        if (wave < waves()) prepare();
    }
    // The next wave waits for whoever is away for a moment.
    void prepare() {
        constexpr int64_t pause = 12000;
        role.server.after(pause, role, *scene, [](Role& role, Scene&) {
            auto& defence = role.get<Defence>();
            if (defence.isRunning()) role.get<Player>().scene ? defence.next() : defence.prepare();
        });
    }
    // What was earned waits at the guard, also for whoever leaves before the end.
    void settle() {
        wave = 0;
        waits = 1;
        summons.clear();
        auto& own = role.get<Dungeons>();
        own.count(MAP_FENGMO);
        own.cleared[MAP_FENGMO] = 1;
    }
    void end() {
        settle();
        role.get<Excursion>().finish(defenceEnded, DefenceOver{kills, exp, 0});
    }
    void leave() {
        if (wave && exp + kills) settle();
        for (int32_t item : std::exchange(summons, {})) role.get<Bag>().give(item, 1, Came::Back, 0, true);
        wave = 0;
        scene = nullptr;
    }

    Role& role;
    int32_t waits = 0, exp = 0, kills = 0;
    int32_t wave = 0;
    std::vector<int32_t> summons;  // that have brought nothing yet
    Maybe<Scene> scene;
};

const OnCommand start(startDefence, [](Role& role) {
    auto& defence = role.get<Defence>();
    if (!defence.isHere() || defence.isRunning() || defence.waits) throw Refused{notNow};
    defence.checkLeft();
    defence.begin();
});

// Whoever strikes one that he has called has begun as well: else it would be gone for nothing.
const OnHurt begun([](Living& target, int64_t, Player& by) {
    auto& defence = by.role.get<Defence>();
    if (target.as<Monster>() && defence.isHere() && !defence.isRunning() && !defence.waits) defence.begin();
});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    auto& defence = role.get<Defence>();
    if (deed != Deed::Killed || !defence.isRunning()) return;
    ++defence.kills;
    defence.exp += table("robot")[monster].i("exp") * 2;
    role.send(newDefenceProgress, DefenceProgress{defence.exp, 0, defence.kills});
    if (defence.wave < defence.waves()) return;
    for (const auto& thing : defence.scene->things)
        if (auto* left = thing->as<Monster>(); left && left->hp > 0) return;
    defence.end();
});

// His client has begun anew: it knows nothing of the fight.
void tell(Role& role) {
    const auto& defence = role.get<Defence>();
    if (!defence.isRunning()) return;
    role.send(newDefenceWave, defence.wave);
    role.send(newDefenceProgress, DefenceProgress{defence.exp, 0, defence.kills});
}
// His time runs from when he comes.
void enter(Role& role, Scene& scene) {
    auto& defence = role.get<Defence>();
    defence.scene = &scene;
    int64_t limit = DupVo::limitOf(MAP_FENGMO) * int64_t{1000};
    role.server.after(limit, role, scene, [](Role& role, Scene& scene) {
        auto& excursion = role.get<Excursion>();
        if (!excursion.isIn(scene) || excursion.isOver()) return;
        role.get<Defence>().wave ? role.get<Defence>().end() : excursion.end();
    });
}
const OnDungeon seal(MAP_FENGMO, MAP_FENGMO, {enter, {tell, [](Role& role) { role.get<Defence>().leave(); }}});

const OnCommand summon(summonDefender, [](Role& role, int32_t item) {
    auto& defence = role.get<Defence>();
    const Value& kind = table("new_tafang")["attack"][item];
    if (!defence.isHere() || defence.waits || kind.isNull() || std::ssize(defence.summons) >= kind.i("max_num"))
        throw Refused{notNow};
    defence.checkLeft();
    useUp(role, item, 1);
    defence.summons.push_back(item);
    defence.call(kind["monster"].i(), kind["num"].i());
});

void perfect(Role& role) {
    auto& defence = role.get<Defence>();
    role.get<Bag>().spend(ingots, table("duplicate")[MAP_FENGMO].i("clear_gold"));
    defence.exp = std::max(defence.exp, terms().i("maxExp"));  // he may have called others
    defence.kills = std::max(defence.kills, terms().i("maxkill"));
}
const OnCommand finish(finishDefence, [](Role& role) -> NoAnswer {
    auto& defence = role.get<Defence>();
    if (!defence.isHere() || defence.waits) return {};
    defence.checkLeft();
    perfect(role);
    defence.end();
    return {};
});
const OnCommand skip(skipDefenceWaves, [](Role& role, int32_t) {
    auto& own = role.get<Dungeons>();
    if (!own.cleared[MAP_FENGMO]) throw Refused{notCleared};
    if (role.get<Defence>().waits) throw Refused{notNow};
    role.get<Defence>().checkLeft();
    perfect(role);
    ++own.of(MAP_FENGMO).runs;
    role.get<Defence>().waits = 1;
});

const OnCommand claim(Events::s_awadFengMo, [](Role& role, int32_t, int32_t option) {
    auto& defence = role.get<Defence>();
    if (!defence.waits || option < 0 || option > static_cast<int32_t>(terms()["gold"].size())) throw Refused{notNow};
    int32_t rate = 1;
    if (option) {
        if (role.record.vip < terms()["vip"][option - 1].i()) throw Refused{notNow};
        role.get<Bag>().spend(ingots, terms()["gold"][option - 1].i());
        rate = terms()["rate"][option - 1].i();
    }
    int32_t fragments = 0;
    for (int32_t i = 0; i < defence.waves(); ++i)
        if (defence.kills >= terms()["kill_num"][i].i()) fragments = terms()["item_num"][i].i();
    if (role.record.lvl < terms().i("level")) fragments = 0;
    double ofDay = Period::rate(terms()["double"], terms()["kaifuday"], role.server.day());
    auto pay = [&](int32_t item, int32_t count) {
        if (int64_t all = MoreUtil::times(1. * count * rate, ofDay)) role.get<Bag>().give(item, all, Came::Reward);
    };
    pay(experience, defence.exp);
    pay(terms()["item_id"].i(), fragments);
    defence.waits = defence.exp = defence.kills = 0;
    if (defence.isHere()) role.get<Excursion>().forget();
});

}  // namespace defence

DungeonState defenceState(Role& role) {
    auto& own = role.get<Dungeons>();
    const auto& defence = role.get<defence::Defence>();
    return {MAP_FENGMO, own.of(MAP_FENGMO).runs, defence.waits, defence.exp, own.cleared[MAP_FENGMO], defence.kills, 0};
}

}  // namespace demo
