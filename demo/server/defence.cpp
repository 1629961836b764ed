#include "Bag.h"
#include "Deeds.h"
#include "Dungeons.h"
#include "features/dungeons/defence/messages.h"
#include "features/dungeons/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Period.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"

namespace demo {

namespace {

enum Refusal { notNow = -2104, tooPoor = -1407, notCleared = -2103, noneLeft = -2102 };
constexpr int32_t experience = 5, ingots = 1;

const Value& terms() { return table("new_tafang")["other"]; }

// The fight at the seal, and what the last one brought.
struct Defence {
    static constexpr const char* saved = "defence";
    explicit Defence(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(waits, exp, kills); }

    Scene* here() const {
        Scene* scene = role.get<Player>().scene;
        return scene && scene->id == MAP_FENGMO + 1 ? scene : nullptr;
    }
    bool isRunning() const { return wave && here() && here() == scene; }
    int32_t waves() const { return static_cast<int32_t>(terms()["item_num"].size()); }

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
        role.send(801002, wave);
        call(coming["monster"].i(), coming["num"].i());
        if (wave < waves()) prepare();
    }
    // The next wave waits for whoever is away for a moment.
    void prepare() {
        constexpr int64_t pause = 12000;
        role.server.after(pause, scene->weak_from_this(), [this, now = int64_t{wave}] {
            if (wave == now) isRunning() ? next() : prepare();
        });
    }
    // What was earned waits at the guard, also for whoever leaves before the end.
    void settle() {
        wave = 0, waits = 1;
        auto& own = role.get<Dungeons>();
        ++own.of(MAP_FENGMO).runs, own.cleared[MAP_FENGMO] = 1;
    }
    void end() {
        settle();
        role.send(801016, DefenceOver{kills, exp, 0});
    }

    Role& role;
    int32_t waits = 0, exp = 0, kills = 0;
    int32_t wave = 0, summons = 0;
    Scene* scene = nullptr;
};

const OnCommand start(102002, [](Role& role) {
    auto& defence = role.get<Defence>();
    if (!defence.here() || defence.isRunning() || defence.waits) throw Refused{notNow};
    defence.scene = defence.here();
    int64_t limit = table("script")[MAP_FENGMO]["scene"][0]["limit"].i("use_time") * int64_t{1000};
    role.server.after(limit, defence.scene->weak_from_this(), [defence = &defence] {
        if (defence->isRunning()) defence->end();
    });
    defence.begin();
});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    auto& defence = role.get<Defence>();
    if (deed != Deed::Killed || !defence.isRunning()) return;
    ++defence.kills, defence.exp += table("robot")[monster].i("exp") * 2;
    role.send(801017, DefenceProgress{defence.exp, 0, defence.kills});
    if (defence.wave < defence.waves()) return;
    for (const auto& thing : defence.scene->things)
        if (auto* left = thing->as<Monster>(); left && left->hp > 0) return;
    defence.end();
});

const OnDeed left([](Role& role, Deed deed, int32_t, int32_t) {
    auto& defence = role.get<Defence>();
    if (deed == Deed::Entered) defence.summons = 0;
    bool hasLeft = deed == Deed::Entered && defence.wave && !defence.isRunning();
    if (hasLeft && defence.exp + defence.kills) defence.settle();
});

// His client has begun anew: it knows neither of the fight nor of its end.
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    auto& defence = role.get<Defence>();
    if (deed != Deed::Returned || !defence.here()) return;
    if (defence.waits) role.send(801016, DefenceOver{defence.kills, defence.exp, 0});
    if (!defence.isRunning()) return;
    role.send(801002, defence.wave);
    role.send(801017, DefenceProgress{defence.exp, 0, defence.kills});
});

const OnCommand summon(102006, [](Role& role, int32_t item) {
    auto& defence = role.get<Defence>();
    const Value& kind = table("new_tafang")["attack"][item];
    if (!defence.here() || defence.waits || kind.isNull() || defence.summons >= kind.i("max_num"))
        throw Refused{notNow};
    useUp(role, item, 1);
    if (!defence.isRunning()) defence.wave = 0, defence.scene = defence.here();
    ++defence.summons;
    defence.call(kind["monster"].i(), kind["num"].i());
});

void perfect(Role& role) {
    auto& defence = role.get<Defence>();
    if (!role.get<Bag>().remove(ingots, table("duplicate")[MAP_FENGMO].i("clear_gold"))) throw Refused{tooPoor};
    defence.exp = terms().i("maxExp"), defence.kills = terms().i("maxkill");
}
const OnCommand finish(102114, [](Role& role) -> NoAnswer {
    auto& defence = role.get<Defence>();
    if (!defence.here() || defence.waits) return {};
    perfect(role);
    defence.end();
    return {};
});
const OnCommand skip(102115, [](Role& role, int32_t) {
    auto& own = role.get<Dungeons>();
    if (!own.cleared[MAP_FENGMO]) throw Refused{notCleared};
    if (role.get<Defence>().waits) throw Refused{notNow};
    if (own.of(MAP_FENGMO).runs >= table("duplicate")[MAP_FENGMO].i("times")) throw Refused{noneLeft};
    perfect(role);
    ++own.of(MAP_FENGMO).runs, role.get<Defence>().waits = 1;
});

const OnCommand claim(102004, [](Role& role, int32_t, int32_t option) {
    auto& defence = role.get<Defence>();
    if (!defence.waits || option < 0 || option > static_cast<int32_t>(terms()["gold"].size())) throw Refused{notNow};
    int32_t rate = 1;
    if (option) {
        if (role.record.vip < terms()["vip"][option - 1].i()) throw Refused{notNow};
        if (!role.get<Bag>().remove(ingots, terms()["gold"][option - 1].i())) throw Refused{tooPoor};
        rate = terms()["rate"][option - 1].i();
    }
    int32_t fragments = 0;
    for (int32_t i = 0; i < defence.waves(); ++i)
        if (defence.kills >= terms()["kill_num"][i].i()) fragments = terms()["item_num"][i].i();
    if (role.record.lvl < terms().i("level")) fragments = 0;
    double ofDay = Period::rate(terms()["double"], terms()["kaifuday"], role.server.day());
    auto pay = [&](int32_t item, int32_t count) {
        if (auto all = static_cast<int64_t>(count * ofDay) * rate) role.get<Bag>().add(item, all, Came::Reward);
    };
    pay(experience, defence.exp), pay(terms()["item_id"].i(), fragments);
    defence.waits = defence.exp = defence.kills = 0;
});

}  // namespace

DungeonState defenceState(Role& role) {
    auto& own = role.get<Dungeons>();
    const auto& defence = role.get<Defence>();
    return {MAP_FENGMO, own.of(MAP_FENGMO).runs, defence.waits, defence.exp, own.cleared[MAP_FENGMO], defence.kills, 0};
}

}  // namespace demo
