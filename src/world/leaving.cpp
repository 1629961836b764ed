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

// Of the door through which he comes back into a hall. The first one counts, as for those who fly.
std::string tollHere() {
    if (mayBeLedTo(MAP_VILLAGE)) return "";
    for (const Value::Field& station : table("post").fields())
        for (int i = 0; i < static_cast<int>(station.value["scene"].size()); ++i)
            if (mayBeLedTo(station.value["scene"][i].i())) return FlyToMapControl::tollOf(station.key.i(), i);
    return "";
}

// Floors lie one above the other, and not all have a way back.
bool isFartherIn(int32_t scene) { return scene > MapUtil::here() && scene / 100 == MapUtil::here() / 100; }

// Commands that lead to another place, which they name or not. Those of the features have their numbers here, because
// this folder can't include the declarations.
constexpr int32_t out = -1;
struct Departure {
    int32_t command;
    int32_t (*to)(Reader body) = [](Reader) { return out; };
};
constexpr auto toNamed = [](Reader body) { return body.get<int32_t>(); };
constexpr auto fromGuild = [](Reader) {
    return has(std::array{MAP_HANGHUIBOSS, MAP_SHOUWEI}, MapUtil::here() / 100 * 100) ? out : MapUtil::here();
};
constexpr int32_t player_fuhuo = 100107, signUpForTeamDungeon = 100522, teamfuben_baomingSingleGoto = 100527,
                  dissolveGuild = 100557, s_exitfamily = 100568, enterDungeon = 102101, joinCube = 102213,
                  MobileKuaFuIntoBattleground = 102251, enterSeasonCamp = 102267, enterMineTower = 103102,
                  send_kuafutongtian_Join = 103106;
constexpr Departure departures[] = {
    {goToScene.id, toNamed},
    {player_fuhuo, [](Reader body) { return body.get<int32_t>() ? MapUtil::here() : MAP_VILLAGE; }},
    {flyToStation.id,
     [](Reader body) {
         const Value& scenes = table("post")[body.get<int32_t>()]["scene"];
         return scenes[body.get<int32_t>()].i();
     }},
    {flyToPlace.id, toNamed},
    {signUpForTeamDungeon},
    {teamfuben_baomingSingleGoto},
    {dissolveGuild, fromGuild},
    {s_exitfamily, fromGuild},
    {enterDungeon},
    {Events::into_Battlefield.id},
    {joinCube},
    {MobileKuaFuIntoBattleground},
    {enterSeasonCamp},
    {enterMineTower},
    {send_kuafutongtian_Join},
    {Events::s_tongtianjoin.id},
};
// These only lead out. Where it is over the game takes them by itself.
constexpr int32_t exits[] = {Events::bigactivity_exit.id, leaveDungeon.id,   leaveBattlefield.id,
                             leaveBattleground.id,        leaveMineTower.id, leaveAbroadTower.id,
                             Events::s_tongtiantuichu.id};

bool leadsOut(const Message& command) {
    if (has(exits, command.id())) return !Asker::current.expired();
    const Departure* way = findIn(departures, command.id(), &Departure::command);
    int32_t to = way ? way->to(Reader(command.body)) : MapUtil::here();
    return to == out || (!isFartherIn(to) && !mayBeLedTo(to));
}

// What the question says about loot that would stay behind. Empty when there is none.
std::string lootHere() {
    if (!session<ThingSprite>().player() || !session<ThingPickControl>().leavesLoot()) return "";
    return session<ItemDataManager>().IsBagfall() ? "背包已满，地上还有捡不起来的战利品。"
                                                  : "地上还有没捡起来的战利品。";
}

bool isAgreed = false;  // to the command that goes out now

void send(int32_t id, const std::string& body, const std::string& aside) {
    isAgreed = true;
    ConnectionManager::getConnection().Send(Message{{id}, body}, aside);
    isAgreed = false;
}

const Answer asks(Exchange::isHeldBack, [](const Connection& link, const Message& command, std::string_view aside) {
    bool isHis = !isAgreed && hasSession() && &link == &ConnectionManager::getConnection();
    if (!isHis || !leadsOut(command) || lossHere().empty()) return false;
    leaveBy({send, command.id(), std::string(command.body), std::string(aside)});
    return true;
});

// Scripts ask before they lead him out: FlyPrompt.instance.han = leave; FlyPrompt.instance.show(). What `leave` sends
// is asked about here anyway.
struct FlyPrompt : Owner {
    Order han;
};
const OfferAs flyPrompt[] = {{"FlyPrompt.han=", [](Order leaves) { session<FlyPrompt>().han = leaves; }},
                             {"FlyPrompt.show", [] { session<FlyPrompt>().han(); }}};

}  // namespace

std::string lossHere() {
    constexpr int32_t battle = 3, leavesBattle = 10162251, leavesWorld = 18062;
    if (session<WayOut>().isOpen()) return "";
    for (auto [isThere, loss] : AtStake::all())
        if (isThere()) return loss();
    if (MapUtil::isDuplicate()) return lossOfDungeon();
    if (MapUtil::isTower() && MapUtil::here() != Map_WKTTT) return language(Texts::losesReward);
    if (MapUtil::getScenceType() == battle) return session<Battlefield>().isAtStake() ? language(leavesBattle) : "";
    if (std::string toll = tollHere(); !toll.empty()) return "离开后再进来，还要付" + toll + "。确定离开吗？";
    return MapUtil::isExitShow() ? language(leavesWorld) : "";  // who leaves a place of several worlds can't come back
}

void leaveBy(const Order& way) {
    if (lossHere().empty()) return way();
    if (session<ThingSprite>().player()) avatar().cancelAllPath();  // or he'd be on another floor before he has read it
    // Who has fallen has only wanted to live again. The loot is named as it lies now: a player who fights on picks up
    // and kills behind the question, which would be shown anew each time.
    auto ask = [](const std::string& loot, const Order& way, bool hasFallen) -> Asking {
        return hasFallen && myself().hp > 0 ? Asking() : Asking{loot + lossHere(), way};
    };
    auto stays = [] { session<PlayerRoute>().forget(); };
    MessageAlert({ask, lootHere(), way, myself().hp <= 0}, {.cancel = true, .refused = stays, .closable = false});
    closesWithScene(*shownMessageAlert());  // though he looks at the map
}
