// The treasure of the Asura (修罗秘宝): a boss guards a chest, which is open as long as he is dead. The player can draw
// some of its eight prizes each day, the first one for free.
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
    template <class S> void body(S& s) { s(bossReturns, day, won); }

    // The prizes that the player has won today.
    std::vector<int32_t>& today() {
        if (role.server.updateDay(day)) won.clear();
        return won;
    }

    Role& role;
    int32_t bossReturns = 0;  // the second in which the boss comes back and the chest is closed
    int32_t day = 0;          // of `won`
    std::vector<int32_t> won;
};

// The prizes of the chest for this day of the server. The table has several sets, each for some days. If two of them
// are for this day the later one counts, and if there is none the result is null.
const Value& rowsFor(const Role& role) {
    static const Value none;
    const Value* rows = &none;
    for (const Value::Field& set : table("union").fields()) {
        const Value& days = set.value[0]["day"];
        bool isToday = days[0].i() <= role.server.day() && role.server.day() <= days[1].i();
        if (isToday) rows = &set.value;
    }
    return *rows;
}

// Draws a prize that the player hasn't won today, and stores that he has won it.
ItemCount draw(Role& role) {
    auto& won = role.get<Treasure>().today();
    const Value &row = rowsFor(role)[0], &prizes = row["item"];
    int32_t place = pick(prizes.size());
    while (std::ranges::count(won, prizes[place].i())) place = pick(prizes.size());
    won.push_back(prizes[place].i());
    return {prizes[place].i(), row["item_num"][place].i()};
}

const OnCommand state(askXiuluo, [](Role& role, int32_t) { return role.get<Treasure>().today(); });

// Opens the chest: the player pays for a random prize that he hasn't won today. The first prize of a day is free, and
// each further one has its own price.
const OnCommand open(openXiuluo, [](Role& role, int32_t) {
    auto& treasure = role.get<Treasure>();
    auto& won = treasure.today();
    const Value& price = rowsFor(role)[static_cast<int64_t>(won.size())];  // null when the player has had all
    bool isOpen = treasure.bossReturns > role.server.seconds();
    if (!isOpen || price.isNull()) throw Refused{Texts::chestIsClosed};
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    role.get<Bag>().spend(price.i("money_type"), price.i("use_money"));
    ItemCount prize = draw(role);
    role.get<Bag>().give(prize.cid, prize.count, Came::Found);
    return ChestPrize{static_cast<int32_t>(won.size()), prize.cid, prize.count};
});
// The first prize of each day is free. A player who is still beside the open chest when the server ends gets it by
// letter.
const OnEnd unopened([](Role& role) {
    auto& treasure = role.get<Treasure>();
    auto place = role.get<Excursion>().place();
    bool isOpen = place && place->id == MAP_XIULUO && treasure.bossReturns > role.server.seconds();
    if (!isOpen || !treasure.today().empty() || rowsFor(role).isNull()) return;
    role.get<Mailbox>().send(
        {.title = "修罗秘宝", .text = "你离开时宝箱还没有打开，这是今天的免费奖励。", .items = {draw(role)}});
});

// How long the chest is open, in seconds.
int32_t secondsOpen() { return table("union")[1][0].i("open_time"); }
void tellReturn(Role& role) { role.send(returnTimeChanged, role.get<Treasure>().bossReturns); }

// Sets a timer that spawns the boss again when his time comes. The scene was created for this player alone, and he may
// wait there.
void awaitBoss(Role& role, Scene& scene) {
    int32_t secondsAway = role.get<Treasure>().bossReturns - role.server.seconds();
    for (const auto& [cid, place] : scene.row()["monster"].fields()) {
        bool isBoss = table("robot")[cid.i()].i("boss");
        if (isBoss) scene.spawnLater(cid.i(), scene.openNear({place.i("posX"), place.i("posY")}), secondsAway);
    }
}
// Prepares the scene for a player who enters it. A boss that he has killed is removed until its time comes.
void prepareScene(Role& role, Scene& scene) {
    tellReturn(role);
    bool isBossDead = role.get<Treasure>().bossReturns > role.server.seconds();
    if (!isBossDead) return;
    for (const auto& thing : std::vector(scene.things)) {
        auto* monster = thing->as<Monster>();
        if (monster && monster->row.i("boss")) scene.leave(*monster);
    }
    awaitBoss(role, scene);
}
const OnDungeon guarded(MAP_XIULUO - 1, MAP_XIULUO - 1, {prepareScene});

// Tells a new client when the boss comes back. A time that is too far away was saved while the server's clock was
// wrong.
const OnDeed entered([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Returned) return;
    int32_t& bossReturns = role.get<Treasure>().bossReturns;
    if (bossReturns > role.server.seconds() + secondsOpen()) bossReturns = 0;
    tellReturn(role);
});

// The chest opens when the player has killed the boss.
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    auto scene = role.get<Player>().scene;
    bool isThere = scene && scene->id == MAP_XIULUO;
    if (deed != Deed::Killed || !isThere || !table("robot")[monster].i("boss")) return;
    role.get<Treasure>().bossReturns = role.server.seconds() + secondsOpen();
    tellReturn(role);
    awaitBoss(role, *scene);
});

}  // namespace xiuluo
