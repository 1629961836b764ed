// A treasure behind a boss: while he is dead its chest gives some of eight prizes each day.
#include "Bag.h"
#include "Deeds.h"
#include "Dungeons.h"
#include "features/dungeons/xiuluo/XiuluoChest.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "Lots.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "OnEnd.h"
#include "Scene.h"
#include "screens/texts.h"
#include "world/notices/messages.h"

namespace xiuluo {

using namespace demo;

struct Treasure {
    static constexpr const char* saved = "xiuluo";
    explicit Treasure(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(back, day, won); }

    std::vector<int32_t>& today() {
        if (role.server.updateDay(day)) won.clear();
        return won;
    }

    Role& role;
    int32_t back = 0, day = 0;  // when the boss is there again
    std::vector<int32_t> won;   // today
};

// The sets of prizes follow each other by the days of the server; where two have the same day, the last one counts.
const Value& rowsFor(const Role& role) {
    static const Value none;
    const Value* rows = &none;
    for (const Value::Field& set : table("union").fields())
        if (const Value& days = set.value[0]["day"];
            days[0].i() <= role.server.day() && role.server.day() <= days[1].i())
            rows = &set.value;
    return *rows;
}

// Draws a prize that the player hasn't won today, and notes it as won.
ItemCount draw(Role& role) {
    auto& won = role.get<Treasure>().today();
    const Value &all = rowsFor(role)[0], &prizes = all["item"];
    int32_t place = pick(prizes.size());
    while (std::ranges::count(won, prizes[place].i())) place = pick(prizes.size());
    won.push_back(prizes[place].i());
    return {prizes[place].i(), all["item_num"][place].i()};
}

const OnCommand state(askXiuluo, [](Role& role, int32_t) { return role.get<Treasure>().today(); });

const OnCommand open(openXiuluo, [](Role& role, int32_t) {
    auto& treasure = role.get<Treasure>();
    auto& won = treasure.today();
    const Value& cost = rowsFor(role)[static_cast<int64_t>(won.size())];
    if (treasure.back <= role.server.seconds() || cost.isNull()) throw Refused{Texts::chestIsClosed};
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    role.get<Bag>().spend(cost.i("money_type"), cost.i("use_money"));
    ItemCount prize = draw(role);
    role.get<Bag>().give(prize.cid, prize.count, Came::Found);
    return ChestPrize{static_cast<int32_t>(won.size()), prize.cid, prize.count};
});
// The first prize of each day is free. A player who is still beside the open chest when the server ends gets it by
// letter.
const OnEnd unopened([](Role& role) {
    auto& treasure = role.get<Treasure>();
    auto place = role.get<Excursion>().place();
    bool isOpen = place && place->id == MAP_XIULUO && treasure.back > role.server.seconds();
    if (!isOpen || !treasure.today().empty() || rowsFor(role).isNull()) return;
    role.get<Mailbox>().send(
        {.title = "修罗秘宝", .text = "你离开时宝箱还没有打开，这是今天的免费奖励。", .items = {draw(role)}});
});

int32_t openFor() { return table("union")[1][0].i("open_time"); }
void tellReturn(Role& role) { role.send(returnTimeChanged, role.get<Treasure>().back); }

// He is alone there, and may stay until the boss is back.
void awaitBoss(Role& role, Scene& scene) {
    int32_t away = role.get<Treasure>().back - role.server.seconds();
    for (const auto& [cid, place] : scene.row()["monster"].fields())
        if (table("robot")[cid.i()].i("boss"))
            scene.spawnLater(cid.i(), scene.openNear({place.i("posX"), place.i("posY")}), away);
}
void guard(Role& role, Scene& scene) {
    tellReturn(role);
    if (role.get<Treasure>().back <= role.server.seconds()) return;
    for (const auto& thing : std::vector(scene.things))
        if (auto* monster = thing->as<Monster>(); monster && monster->row.i("boss")) scene.leave(*monster);
    awaitBoss(role, scene);
}
const OnDungeon guarded(MAP_XIULUO - 1, MAP_XIULUO - 1, {guard});

// Whoever comes back to the game has forgotten it.
const OnDeed entered([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Returned) return;
    int32_t& back = role.get<Treasure>().back;
    if (back > role.server.seconds() + openFor()) back = 0;  // the clock was wrong when it fell
    tellReturn(role);
});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    auto scene = role.get<Player>().scene;
    if (deed != Deed::Killed || !scene || scene->id != MAP_XIULUO || !table("robot")[monster].i("boss")) return;
    role.get<Treasure>().back = role.server.seconds() + openFor();
    tellReturn(role);
    awaitBoss(role, *scene);
});

}  // namespace xiuluo
