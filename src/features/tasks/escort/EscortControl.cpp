#include "base/number.h"
#include "config/GlobalConfig.h"
#include "engine/effects/EffectUtil.h"
#include "features/tasks/escort/escort.h"
#include "features/tasks/escort/events.h"
#include "features/tasks/escort/messages.h"
#include "features/tasks/escort/OwnDart.h"
#include "gamedata/events.h"
#include "gamedata/UserData.h"
#include "putongyabiaoUI.h"
#include "screens/events.h"
#include "screens/Goal.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "session/events.h"
#include "session/messages.h"
#include "world/entities/Animal.h"
#include "world/entities/events.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"
#include "world/player/PlayerRoute.h"
#include "world/replication/messages.h"
#include "world/replication/updates.h"

namespace {

constexpr int nearCells = 16;        // a cart that is farther away counts as lost from sight
constexpr int followDistance = 3;    // in cells
constexpr int followInterval = 300;  // in milliseconds

// The data of a cart in the scene, made from the server's message. The message has one name: that of the guild for a
// guild's cart, otherwise that of the owner. The owner of a guild's cart is in the field `color`.
std::shared_ptr<DartData> recordOf(const DartEnters& cart) {
    constexpr int32_t guildCart = 1;
    auto data = std::make_shared<DartData>();
    data->id = cart.id;
    data->cid = cart.cid;
    data->hp = cart.hp;
    data->maxhp = cart.maxhp;
    data->px = cart.px;
    data->py = cart.py;
    data->dir = cart.dir;
    data->ownerId = cart.ownerId;
    data->familyId = cart.familyId;
    data->dartColor = cart.color;
    data->lvl = cart.lvl;
    bool isOfPlayer = cart.kind == 0;
    if (isOfPlayer) data->ownerName = cart.name;
    else data->familyName = cart.name;
    if (cart.kind == guildCart) data->ownerName = cart.color;
    data->nickname = table("robot")[cart.cid].s("name");
    return data;
}

void setRunning(bool on) {
    if (session<OwnDart>().isRunning == on) return;
    session<OwnDart>().isRunning = on;
    SendEvent(Events::r_renwuChargeDartData);
    if (on) SendEvent(Events::charge_dart, 0);  // asks how many escorts are left today
}
constexpr int32_t escortInfo = 13;  // the number of this value among the values of a player
const OnInfo escorts(escortInfo, [](PlayerData&, int32_t state) { setRunning(state > 0); });

// Tells the player how an escort or a robbery has ended, with the rewards. It stands above all windows.
struct DartAlertView : putongyabiaoUI {
    BaseBoxpanel& rewards = addOver<BaseBoxpanel>(rewardsPlace, 3, 1, SlotLook{.offx = 10});

    DartAlertView() {
        closeOther = false;
        rewards.targetObj(0, width());
        click(okButton, [this] { close(); });
    }
    void setData(const CartAward& award, const std::string& firstLine, const std::string& secondLine) {
        setAwaditem(rewards, award.items, award.counts);
        firstLineLabel.text(firstLine);
        secondLineLabel.text(secondLine);
        if (!isPopup()) popup();
    }
};

// A cart in the scene.
struct Dart : Animal {
    using Animal::Animal;
};

// Keeps the state of the player's escort, and lets the player follow his cart. It also adds the carts of other players
// to the scene.
struct EscortControl : BaseControl {
    OwnDart& own = session<OwnDart>();
    int32_t runsLeft = 0;  // the number of escorts that the player can still begin today

    // Listens to the messages about the player's escort and about the carts in the scene, and to the events of the
    // buttons.
    EscortControl() {
        // The windows of the escort send this event to ask for its state. Below a certain level the player has no
        // escorts.
        addEvent(Events::renwuChargeDartData, [this] {
            if (myself().lvl >= escortRules().i("level")) con.Send(askEscort);
        });
        reply(askEscort, *this, &EscortControl::stateCame);
        // The player wants to follow his cart. He turns round at once, wherever he was going.
        addEvent(Events::dartGenSui, [this] {
            if (!own.data.id) return;
            avatar().halt();
            follow();
        });
        // The protection lasts about a minute. After a refusal the button can be tapped again in a second.
        reply(Events::s_wudidart, [this] { own.safeUntil = GlobalConfig::secondsAfter(62); });
        refused(Events::s_wudidart, [this](int32_t) { own.safeUntil = GlobalConfig::secondsAfter(1); });
        // The player has insured his cart.
        reply(Events::s_baoxiandart, [this] {
            own.isBaoxian = true;
            SendEvent(Events::r_renwuChargeDartData);
        });
        // Carts come into sight and move. The place of the player's own cart is also sent when he isn't beside it.
        reply(cartEntered, *this, &EscortControl::addCart);
        reply(newCartPlace, *this, &EscortControl::placeCame);
        reply(thingMoved, *this, &EscortControl::cartMoved);
        // The state of the player's escort has changed. In the states 1 to 3 his cart is on its way.
        reply(cartStateChanged, [this](int32_t state, int32_t) {
            constexpr int32_t firstRunning = 1, lastRunning = 3;
            myself().dartState = state;
            setRunning(state >= firstRunning && state <= lastRunning);
        });
        reply(escortEnded, *this, &EscortControl::ended);
        addEvent(Events::taskupdate, &EscortControl::taskChanged);
        addEvent(Events::playerlvlup, &EscortControl::askForRuns);
        addEvent(Events::r_charge_dart, [this](const Escort& escort) { runsLeft = escort.surplusChargeDartNum; });
    }
    // Called after the login and after a lost connection. In the meantime the cart may have arrived, and then the
    // escort is over.
    void start() override {
        if (myself().dartState) setRunning(true);
        else release();
        askForRuns();
    }

    void askForRuns() {
        if (myself().lvl >= escortRules().i("level")) SendEvent(Events::charge_dart, 0);
    }
    void stateCame(const EscortState& state) {
        own.typeDart = state.kind;
        own.safeUntil = state.safeUntil;
        own.isBaoxian = state.isInsured;
        SendEvent(Events::r_renwuChargeDartData);
    }

    // Called when a task has changed: an escort begins and ends with its task.
    void taskChanged(const TaskTrackItemVO& task) {
        if (task.typeindex() != TaskTrackItemVO::T_chargeDart) return;
        if (task.exeType == TaskTrackItemVO::U_DEL) {
            release();
            return askForRuns();  // an escort with a lost cart doesn't count for the daily limit
        }
        bool isNew = task.exeType == TaskTrackItemVO::U_ADD || !own.isRunning;
        if (isNew && task.tState == TaskTrackItemVO::ACCEPTED) begin();
    }
    void begin() {
        myself().isDart = 1;
        own.began = GlobalConfig::serverSeconds();
        own.safeUntil = 0;
        UIopenManager::closeDialog("yabiao");
        setRunning(true);
        SendEvent(Events::send_isclickyabiao);
        SendEvent(Events::renwuChargeDartData);
    }

    // Ends the escort: the player has no cart any more.
    void release() {
        myself().isDart = myself().dartState = 0;
        own.data = {};
        setRunning(false);
        if (session<PlayerRoute>().isDartMove) avatar().stand();
    }

    // Adds a cart to the scene. If it is the player's own cart, he follows it.
    void addCart(const DartEnters& cart) {
        auto data = recordOf(cart);
        auto shown = make<Dart>(data);
        session<ThingSprite>().addThing(shown);
        if (cart.ownerId != myself().id) return;
        data->sceneId = MapUtil::here();
        own.data = *data;
        shown->body->addeffect(EffectUtil::getEffect("yabiao"));
        follow();
    }

    // Remembers where the player's cart goes, so that he finds it again when it is out of sight.
    void cartMoved(const Message& message) {
        if (!own.data.id) return;
        Reader body(message.body);
        auto cartMoved = body.get<ThingMoves>();
        if (cartMoved.id != own.data.id || cartMoved.pathArr.empty()) return;
        const auto& goal = cartMoved.pathArr[0];
        own.data.sceneId = MapUtil::here();
        own.data.px = goal.x;
        own.data.py = goal.y;
    }
    // Called when the server has sent the place of the player's own cart. If the cart is far away or in another scene,
    // a text tells the player so.
    void placeCame(const DartPlace& place) {
        own.data.id = place.id;
        own.data.sceneId = place.sceneId;
        own.data.px = place.px;
        own.data.py = place.py;
        own.began = place.began;
        constexpr int32_t tooFarFromCart = 10267;
        bool isHere = MapUtil::here() == place.sceneId;
        bool isNear = isHere && MapUtil::isInview({place.px, place.py}, nearCells, nearCells);
        if (!isNear) alertLanguage(tooFarFromCart);
        myself().isDart = 1;
        SendEvent(Events::renwuChargeDartData);
    }

    // Tells the player how an escort or a robbery has ended.
    void ended(const Message& message) {
        constexpr int32_t arrived = 102693, arrivedWithDoubleReward = 102696;
        Reader body(message.body);
        auto end = static_cast<EscortEnd>(body.get<int32_t>());
        switch (end) {
            case EscortEnd::Arrived:
                NoticeAlert(escortRate(ArrivedHours) > 1 ? arrivedWithDoubleReward : arrived);
                break;
            case EscortEnd::GuildArrived: NoticeAlert(arrived); break;
            case EscortEnd::Robbed: tellRobbed(body); break;
            case EscortEnd::Robbery: tellRobbery(body); break;
            case EscortEnd::GuildAward: UIopenManager::Open({"hangdartaward", 0, MenuParams::OPEN}); break;
            case EscortEnd::GuildFailed: tellGuildFailed(body); break;
            default: break;
        }
        // When this player has robbed another cart, or when only the reward of the guild has come, his own escort goes
        // on.
        bool goesOn = end >= EscortEnd::Robbery && end <= EscortEnd::GuildAward;
        if (goesOn) return;
        release();
        leadOn();
    }
    // The robber gets this part of the cart's rewards, in per cent. The rest stays with the owner.
    static int32_t robbersShare() { return escortRules().i("jiebiao"); }
    void tellRobbed(Reader& body) {
        constexpr int32_t robbedBy = 102695;
        own.robber = body.get<std::string>();
        body.get<std::string>();  // the robber's guild isn't shown
        auto quality = body.get<int32_t>();
        CartAward rest = awardOf(quality, (100 - robbersShare()) / 100.0);
        session<DartAlertView>().setData(rest, language(robbedBy, Html(own.robber).markup), "");
    }
    static void tellRobbery(Reader& body) {
        constexpr int32_t youHaveRobbed = 102685, robberiesToday = 215482;
        int32_t mostPerDay = escortRules().i("time");
        auto owner = body.get<std::string>();
        int32_t robberies = std::min(body.get<int32_t>(), mostPerDay);
        auto quality = body.get<int32_t>();
        CartAward loot = awardOf(quality, robbersShare() / 100.0);
        session<DartAlertView>().setData(loot, language(youHaveRobbed, Html(owner).markup),
                                         language(robberiesToday, robberies, mostPerDay));
    }
    void tellGuildFailed(Reader& body) {
        own.guild = body.get<std::string>();
        own.failedName = body.get<std::string>();
        NoticeAlert({guildFailure, own.failedName, own.guild});
    }
    static Asking guildFailure(const std::string& name, const std::string& guild) {
        constexpr int32_t guildCartLost = 102694;
        return {language(guildCartLost, Html(name).markup, Html(guild).markup)};
    }
    // Leads the player to the NPC who rewards him, as soon as he has closed the message about the end of the escort.
    void leadOn() {
        if (!takeTurn(Turn::Story, then(&EscortControl::leadOn))) return;
        const auto& escorts = session<TaskDataManager>().getTaskType(TaskTrackItemVO::T_chargeDart);
        auto route = escorts.empty() ? std::nullopt : escorts[0].autoRoute();
        if (route && mayBeLedTo(route->sceneId)) SendEvent(Events::player_automove, *route);
    }

    // From now on the player walks behind his cart, until he goes somewhere else.
    void follow() {
        session<PlayerRoute>().isDartMove = true;
        doLoop(followInterval, &EscortControl::keepUp);
        keepUp();
    }
    // Moves the player to his cart when it is too far away. While he is in a dungeon or in a fight, he stays there.
    void keepUp() {
        auto& route = session<PlayerRoute>();
        if (!route.isDartMove) return clearTimer(&EscortControl::keepUp);
        const DartData& cart = own.data;
        bool isBusy = avatar().isMoving() || fight().isFighting();
        if (isBusy || !mayBeLedTo(cart.sceneId)) return;
        const Thing* visibleCart = ThingUtil::getThingById(cart.id);
        Cell place = visibleCart ? visibleCart->pathPosition : Cell{cart.px, cart.py};
        bool isHere = MapUtil::here() == cart.sceneId;
        if (isHere && MapUtil::canReach(avatar().pathPosition, place, followDistance)) return;
        fight().stophook();
        if (visibleCart) avatar().moveToObject(visibleCart->key, Player::ACTION_FOLLOW);
        else route.moveToMap({.sceneId = cart.sceneId, .cell = place});
    }
};

const Controller<EscortControl> escortControl;
// For scripts: shows rewards of which the player gets `percent`.
const OfferAs result(
    "DartAlertView.setData",
    [](Value items, Value counts, std::string text, std::string secondLine, double percent) {
        Value shares = Value::list();
        for (const Value& count : counts.items()) shares.push(toInt(count.d() * percent / 100));
        session<DartAlertView>().setData({items, shares}, text, secondLine);
    },
    "", 100);
// For scripts: the player begins to follow his cart, or stops following it. With -1 for `how` he then stays where he
// is. Otherwise he is led to the NPC who rewards him.
const OfferMember besideIt[] = {{"startDrat", [](Player&) { SendEvent(Events::dartGenSui); }},
                                {"endDrat", [](Player& player, int32_t how) {
                                     constexpr int32_t stays = -1;
                                     if (session<PlayerRoute>().isDartMove) player.stand();
                                     if (how != stays) session<EscortControl>().leadOn();
                                 }}};
// Shows the escorts in the list of tasks. The goal leads the player to the NPC who rewards him for a cart that has
// arrived, or to the stables where he can begin the next escort. After the last escort of the day the goal isn't shown.
const Goal nextRun(TaskDataManager::Escorting, []() -> std::optional<GoalState> {
    constexpr int32_t stables = 800500608, runsText = 102697, typeText = 10029;
    int32_t left = session<EscortControl>().runsLeft, most = escortRules().i("time");
    const auto& escorts = session<TaskDataManager>().getTaskType(TaskTrackItemVO::T_chargeDart);
    bool hasArrived = !escorts.empty() && escorts[0].tState == TaskTrackItemVO::DELIVER;
    bool canBegin = left > 0 && myself().lvl >= escortRules().i("level");
    if (!hasArrived && !canBegin) return {};
    int32_t npc = hasArrived ? escorts[0].completeid() : stables;
    return GoalState{.name = language(runsText, most - left, most), .type = language(typeText), .npc = npc};
});

OwnDart& own() { return session<OwnDart>(); }
const OfferAs onBlackboard[] = {
    {"GlobalVar.typeDart", &OwnDart::typeDart},
    {"GlobalVar.timeDart", Told{[] { return GlobalConfig::daojishi(own().safeUntil) > 0 ? own().safeUntil : 0; }}},
    {"GlobalVar.isBaoxian", Told{[] { return int{own().isBaoxian}; }}},
    {"GlobalVar.isBaoxian=", [](bool on) { own().isBaoxian = on; }},
    {"GlobalVar.yabianTime", &OwnDart::began},
    {"GlobalVar.playerDart", Told{[]() -> const AnData* { return &own().data; }}},
    {"GlobalVar.DartJIEQU", &OwnDart::robber},
    {"GlobalVar.HangDartJIEQU", Told{[] {
         return Value::object({{"dataname", own().guild}, {"failname", own().failedName}});
     }}},
};

}  // namespace
