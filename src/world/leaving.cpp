#include "world/leaving.h"

#include "base/lists.h"
#include "gamedata/Battlefield.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "net/ConnectionManager.h"
#include "net/Exchange.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/room.h"
#include "screens/texts.h"
#include "script/Offer.h"
#include "velm/Asker.h"
#include "velm/Dialog.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/notices/WayOut.h"
#include "world/player/PlayerRoute.h"
#include "world/player/ThingPickControl.h"
#include "world/replication/FlyControl.h"
#include "world/replication/messages.h"

namespace {

// The price that the player would have to pay to come back to this scene, as a text. Empty if he can come back for
// nothing. It is the price of the first station from which he could walk here.
std::string priceOfReturn() {
    bool canWalkBack = mayBeLedTo(MAP_VILLAGE);
    if (canWalkBack) return "";
    for (const Value::Field& station : table("post").fields())
        for (int i = 0; i < static_cast<int>(station.value["scene"].size()); ++i)
            if (mayBeLedTo(station.value["scene"][i].i())) return FlyToMapControl::tollOf(station.key.i(), i);
    return "";
}

// Whether the scene is a higher floor of the dungeon in which the player is. The floors of a dungeon have ids in the
// same hundred.
bool isNextFloor(int32_t scene) { return scene > MapUtil::here() && scene / 100 == MapUtil::here() / 100; }

// A command that can take the player out of the scene. `to` reads from the body of the command to which scene it leads.
// It returns `elsewhere` if the command doesn't name the scene.
constexpr int32_t elsewhere = -1;
struct Departure {
    int32_t command;
    int32_t (*to)(Reader body) = [](Reader) { return elsewhere; };
};
constexpr auto toNamedScene = [](Reader body) { return body.get<int32_t>(); };
// A player who leaves his guild is taken out of the guild's dungeons. In other scenes he stays.
constexpr auto outOfGuild = [](Reader) {
    constexpr int32_t dungeonsOfGuild[] = {MAP_HANGHUIBOSS, MAP_SHOUWEI};
    int32_t dungeon = MapUtil::here() / 100 * 100;
    return has(dungeonsOfGuild, dungeon) ? elsewhere : MapUtil::here();
};
// The numbers of commands that higher folders declare. This folder can't include them.
constexpr int32_t player_fuhuo = 100107, signUpForTeamDungeon = 100522, teamfuben_baomingSingleGoto = 100527,
                  dissolveGuild = 100557, s_exitfamily = 100568, enterDungeon = 102101, joinCube = 102213,
                  MobileKuaFuIntoBattleground = 102251, enterSeasonCamp = 102267, enterMineTower = 103102,
                  send_kuafutongtian_Join = 103106;
constexpr Departure departures[] = {
    {goToScene.id, toNamedScene},
    {player_fuhuo, [](Reader body) { return body.get<int32_t>() ? MapUtil::here() : MAP_VILLAGE; }},
    {flyToStation.id,
     [](Reader body) {
         const Value& scenes = table("post")[body.get<int32_t>()]["scene"];
         return scenes[body.get<int32_t>()].i();
     }},
    {flyToPlace.id, toNamedScene},
    {signUpForTeamDungeon},
    {teamfuben_baomingSingleGoto},
    {dissolveGuild, outOfGuild},
    {s_exitfamily, outOfGuild},
    {enterDungeon},
    {Events::into_Battlefield.id},
    {joinCube},
    {MobileKuaFuIntoBattleground},
    {enterSeasonCamp},
    {enterMineTower},
    {send_kuafutongtian_Join},
    {Events::s_tongtianjoin.id},
};
// Commands that only take the player out of the scene. The player is asked if he has tapped something to leave. He
// isn't asked if the game sends the command by itself, because the fight is over.
constexpr int32_t exits[] = {Events::bigactivity_exit.id, leaveDungeon.id,   leaveBattlefield.id,
                             leaveBattleground.id,        leaveMineTower.id, leaveAbroadTower.id,
                             Events::s_tongtiantuichu.id};

// Whether the command would take the player out of a scene to which he can't simply return.
bool leadsOut(const Message& command) {
    bool wasSentByTap = !Asker::current.expired();
    if (has(exits, command.id())) return wasSentByTap;
    const Departure* departure = findIn(departures, command.id(), &Departure::command);
    if (!departure) return false;
    int32_t scene = departure->to(Reader(command.body));
    return scene == elsewhere || (!isNextFloor(scene) && !mayBeLedTo(scene));
}

// The sentence in the question about items that would stay on the ground. Empty if there are none.
std::string lootHere() {
    if (!session<ThingSprite>().player() || !session<ThingPickControl>().leavesLoot()) return "";
    return session<ItemDataManager>().IsBagfall() ? "背包已满，地上还有捡不起来的战利品。"
                                                  : "地上还有没捡起来的战利品。";
}

bool isAgreed = false;  // the player has agreed to the command that is being sent right now

void sendAgreed(int32_t id, const std::string& body, const std::string& aside) {
    isAgreed = true;
    ConnectionManager::getConnection().Send(Message{{id}, body}, aside);
    isAgreed = false;
}

// Called for each command before it is sent. Returns true to hold back a command that would take the player out of a
// scene in which he loses something. Then the player is asked, and if he agrees, the command is sent again.
const Answer asks(Exchange::holdBack, [](const Connection& link, const Message& command, std::string_view aside) {
    bool isOfSession = hasSession() && &link == &ConnectionManager::getConnection();
    if (isAgreed || !isOfSession) return false;
    bool losesSomething = leadsOut(command) && !lossHere().empty();
    if (!losesSomething) return false;
    leaveBy({sendAgreed, command.id(), std::string(command.body), std::string(aside)});
    return true;
});

// An older way in which scripts ask the player before they take him out of a scene: they store a function that leaves
// the scene in FlyPrompt.instance.han, and call FlyPrompt.instance.show(). Now `show` only calls the function, because
// the player is asked anyway when the function sends its command.
struct FlyPrompt : Owner {
    Order han;
};
const OfferAs flyPrompt[] = {{"FlyPrompt.han=", [](Order leaves) { session<FlyPrompt>().han = leaves; }},
                             {"FlyPrompt.show", [] { session<FlyPrompt>().han(); }}};

}  // namespace

// Returns the question that warns the player of what he loses by leaving this scene; empty for nothing. Features can
// define it for their scenes with an AtStake row. For all others it depends on the kind of the scene.
std::string lossHere() {
    constexpr int32_t battleScenes = 3, losesBattleReward = 10162251, cannotComeBack = 18062;
    bool isFightOver = session<WayOut>().isOpen();
    if (isFightOver) return "";
    for (auto [isThere, loss] : AtStake::all())
        if (isThere()) return loss();

    bool isRewardedTower = MapUtil::isTower() && MapUtil::here() != Map_WKTTT;
    if (MapUtil::isDuplicate()) return lossOfDungeon();
    if (isRewardedTower) return language(Texts::askToLoseReward);
    if (MapUtil::getScenceType() == battleScenes)
        return session<Battlefield>().isAtStake() ? language(losesBattleReward) : "";
    std::string price = priceOfReturn();
    if (!price.empty()) return "离开后再进来，还要付" + price + "。确定离开吗？";
    bool isSharedByServers = MapUtil::isExitShow();
    return isSharedByServers ? language(cannotComeBack) : "";
}

// The question whether the player wants to leave. A dead player only wants to leave to revive elsewhere, so the
// question closes if he is revived here.
static Asking askToLeave(const std::string& loot, const Order& way, bool wasDead) {
    bool isRevived = wasDead && myself().hp > 0;
    return isRevived ? Asking() : Asking{loot + lossHere(), way};
}

// Asks the player before he leaves, if he would lose something.
void leaveBy(const Order& way) {
    if (lossHere().empty()) return way();
    // Stops the player. Otherwise he could walk to the next floor before he has read the question.
    if (session<ThingSprite>().player()) avatar().cancelAllPath();
    // The sentence about the items is made only once. During a fight it would change all the time, and the question
    // would be shown again each time.
    std::string loot = lootHere();
    bool isDead = myself().hp <= 0;
    auto stay = [] { session<PlayerRoute>().forget(); };
    MessageAlert({askToLeave, loot, way, isDead}, {.cancel = true, .refused = stay, .closable = false});
    closesWithScene(*shownMessageAlert());
}
