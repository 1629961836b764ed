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
    if (mayBeLedTo(MAP_VILLAGE)) return "";
    for (const Value::Field& station : table("post").fields())
        for (int i = 0; i < static_cast<int>(station.value["scene"].size()); ++i)
            if (mayBeLedTo(station.value["scene"][i].i())) return FlyToMapControl::tollOf(station.key.i(), i);
    return "";
}

// Whether the scene is a higher floor of the dungeon in which the player is. The floors of a dungeon have ids in the
// same hundred.
bool isNextFloor(int32_t scene) { return scene > MapUtil::here() && scene / 100 == MapUtil::here() / 100; }

// A command that can take the player out of the scene. `to` returns the scene to which it leads, from the body of the
// command, or `elsewhere` if the command doesn't name it.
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
// Commands that do nothing but take the player out. When a fight is over, the game sends them without a tap of the
// player, and then he isn't asked.
constexpr int32_t exits[] = {Events::bigactivity_exit.id, leaveDungeon.id,   leaveBattlefield.id,
                             leaveBattleground.id,        leaveMineTower.id, leaveAbroadTower.id,
                             Events::s_tongtiantuichu.id};

bool leadsOut(const Message& command) {
    bool isTap = !Asker::current.expired();
    if (has(exits, command.id())) return isTap;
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

// Called for each command before it is sent. Holds back a command that would take the player out of a scene in which he
// loses something, and asks him. If he agrees, the command is sent again.
const Answer asks(Exchange::holdBack, [](const Connection& link, const Message& command, std::string_view aside) {
    bool isOfSession = hasSession() && &link == &ConnectionManager::getConnection();
    if (isAgreed || !isOfSession) return false;
    if (!leadsOut(command) || lossHere().empty()) return false;
    leaveBy({sendAgreed, command.id(), std::string(command.body), std::string(aside)});
    return true;
});

// Scripts can let the player be asked before they take him out: FlyPrompt.instance.han = leave;
// FlyPrompt.instance.show(). That isn't necessary any more, because the commands that `leave` sends are held back
// anyway. So `show` just calls it.
struct FlyPrompt : Owner {
    Order han;
};
const OfferAs flyPrompt[] = {{"FlyPrompt.han=", [](Order leaves) { session<FlyPrompt>().han = leaves; }},
                             {"FlyPrompt.show", [] { session<FlyPrompt>().han(); }}};

}  // namespace

// Returns the question that warns the player of what he loses by leaving this scene; empty for nothing. Features can
// define it for their scenes with an AtStake row. For all others it depends on the kind of the scene.
std::string lossHere() {
    constexpr int32_t battle = 3, losesBattleReward = 10162251, leavesScene = 18062;
    if (session<WayOut>().isOpen()) return "";  // the fight is over
    for (auto [isThere, loss] : AtStake::all())
        if (isThere()) return loss();
    if (MapUtil::isDuplicate()) return lossOfDungeon();
    if (MapUtil::isTower() && MapUtil::here() != Map_WKTTT) return language(Texts::askToLoseReward);
    if (MapUtil::getScenceType() == battle)
        return session<Battlefield>().isAtStake() ? language(losesBattleReward) : "";
    std::string price = priceOfReturn();
    if (!price.empty()) return "离开后再进来，还要付" + price + "。确定离开吗？";
    // A player who leaves a scene of several servers can't come back.
    return MapUtil::isExitShow() ? language(leavesScene) : "";
}

// Asks the player before he leaves, if he would lose something.
void leaveBy(const Order& way) {
    if (lossHere().empty()) return way();
    // Otherwise the player could walk to the next floor before he has read the question.
    if (session<ThingSprite>().player()) avatar().cancelAllPath();
    // A dead player only wants to leave to revive elsewhere, so the question closes if he is revived here. The sentence
    // about the items is made only once: during a fight it would change all the time, and the question would be shown
    // again each time.
    auto question = [](const std::string& loot, const Order& way, bool wasDead) -> Asking {
        bool isRevived = wasDead && myself().hp > 0;
        return isRevived ? Asking() : Asking{loot + lossHere(), way};
    };
    auto stay = [] { session<PlayerRoute>().forget(); };
    bool isDead = myself().hp <= 0;
    MessageAlert({question, lootHere(), way, isDead}, {.cancel = true, .refused = stay, .closable = false});
    closesWithScene(*shownMessageAlert());
}
