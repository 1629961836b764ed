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

constexpr int nearCells = 16, leash = 3, glance = 300;

std::shared_ptr<DartData> recordOf(const DartEnters& cart) {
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
    (cart.kind ? data->familyName : data->ownerName) = cart.name;
    if (cart.kind == 1) data->ownerName = cart.color;
    data->nickname = table("robot")[cart.cid].s("name");
    return data;
}

void run(bool on) {
    if (session<OwnDart>().isRunning == on) return;
    session<OwnDart>().isRunning = on;
    SendEvent(Events::r_renwuChargeDartData);
    if (on) SendEvent(Events::charge_dart, 0);  // there is one less today
}
const OnInfo escorts(13, [](PlayerData&, int32_t state) { run(state > 0); });

// How an escort or a robbery ended, above all windows.
struct DartAlertView : putongyabiaoUI {
    BaseBoxpanel& award = addOver<BaseBoxpanel>(item1, 3, 1, SlotLook{.offx = 10});

    DartAlertView() {
        closeOther = false;
        award.targetObj(0, width());
        click(putong, [this] { close(); });
    }
    void setData(const CartAward& gained, const std::string& text, const std::string& second) {
        setAwaditem(award, gained.items, gained.counts);
        name1.text(text);
        name2.text(second);
        if (!isPopup()) popup();
    }
};

struct Dart : Animal {
    using Animal::Animal;
};

// The cart that the player escorts, and those of others.
struct EscortControl : BaseControl {
    OwnDart& own = session<OwnDart>();
    int32_t left = 0;  // runs today

    EscortControl() {
        addEvent(Events::renwuChargeDartData, [this] {
            if (myself().lvl >= escortRules().i("level")) con.Send(askEscort);
        });
        addEvent(Events::dartGenSui, [this] {
            if (!own.data.id) return;
            avatar().halt();  // he turns round at once, wherever he was going
            follow();
        });
        reply(askEscort, *this, &EscortControl::stateCame);
        reply(Events::s_wudidart, [this] { own.safeUntil = GlobalConfig::secondsAfter(62); });
        refused(Events::s_wudidart, [this](int32_t) { own.safeUntil = GlobalConfig::secondsAfter(1); });
        reply(Events::s_baoxiandart, [this] {
            own.isBaoxian = true;
            SendEvent(Events::r_renwuChargeDartData);
        });
        reply(cartEntered, *this, &EscortControl::enters);
        reply(newCartPlace, *this, &EscortControl::isAt);
        reply(thingMoved, *this, &EscortControl::moves);
        reply(cartStateChanged, [this](int32_t state, int32_t) {
            myself().dartState = state;
            run(state >= 1 && state <= 3);
        });
        reply(escortEnded, *this, &EscortControl::ended);
        addEvent(Events::taskupdate, &EscortControl::taken);
        addEvent(Events::playerlvlup, &EscortControl::askForRuns);
        addEvent(Events::r_charge_dart, [this](const Escort& escort) { left = escort.surplusChargeDartNum; });
    }
    // The cart may have arrived while the link was lost.
    void start() override {
        if (myself().dartState) run(true);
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

    void taken(const TaskTrackItemVO& task) {
        if (task.typeindex() != TaskTrackItemVO::T_chargeDart) return;
        if (task.exeType == TaskTrackItemVO::U_DEL) {
            release();
            return askForRuns();  // a run whose cart was lost doesn't count
        }
        bool isNew = task.exeType == TaskTrackItemVO::U_ADD || !own.isRunning;
        if (!isNew || task.tState != TaskTrackItemVO::ACCEPTED) return;
        myself().isDart = 1;
        own.began = GlobalConfig::serverSeconds();
        own.safeUntil = 0;
        UIopenManager::closeDialog("yabiao");
        run(true);
        SendEvent(Events::send_isclickyabiao);  // for a new cart he may call at once
        SendEvent(Events::renwuChargeDartData);
    }

    // He has no cart any more, also when he has given it up himself.
    void release() {
        myself().isDart = myself().dartState = 0;
        own.data = {};
        run(false);
        if (session<PlayerRoute>().isDartMove) avatar().stand();
    }

    void enters(const DartEnters& cart) {
        auto data = recordOf(cart);
        auto shown = make<Dart>(data);
        session<ThingSprite>().addThing(shown);
        if (cart.ownerId != myself().id) return;
        data->sceneId = MapUtil::here();
        own.data = *data;
        shown->body->addeffect(EffectUtil::getEffect("yabiao"));
        follow();
    }

    // Where he finds it again once it has gone out of his sight.
    void moves(const Message& message) {
        if (!own.data.id) return;
        Reader body(message.body);
        auto moves = body.get<ThingMoves>();
        if (moves.id != own.data.id || moves.pathArr.empty()) return;
        own.data.sceneId = MapUtil::here();
        own.data.px = moves.pathArr[0].x;
        own.data.py = moves.pathArr[0].y;
    }
    void isAt(const DartPlace& place) {
        own.data.id = place.id;
        own.data.sceneId = place.sceneId;
        own.data.px = place.px;
        own.data.py = place.py;
        own.began = place.began;
        bool isNear = MapUtil::here() == place.sceneId && MapUtil::isInview({place.px, place.py}, nearCells, nearCells);
        if (!isNear) alertLanguage(10267);
        myself().isDart = 1;
        SendEvent(Events::renwuChargeDartData);
    }

    void ended(const Message& message) {
        Reader body(message.body);
        auto end = static_cast<EscortEnd>(body.get<int32_t>());
        int32_t share = escortRules().i("jiebiao"), most = escortRules().i("time");
        auto tell = [](int32_t quality, int32_t percent, const std::string& text, const std::string& second = {}) {
            session<DartAlertView>().setData(awardOf(quality, percent / 100.0), text, second);
        };
        switch (end) {
            case EscortEnd::Arrived: NoticeAlert(escortRate(ArrivedHours) > 1 ? 102696 : 102693); break;
            case EscortEnd::GuildArrived: NoticeAlert(102693); break;
            case EscortEnd::Robbed:
                own.robber = body.get<std::string>();
                body.get<std::string>();
                tell(body.get<int32_t>(), 100 - share, language(102695, Html(own.robber).markup));
                break;
            case EscortEnd::Robbery: {
                auto name = body.get<std::string>();
                int32_t count = std::min(body.get<int32_t>(), most);
                tell(body.get<int32_t>(), share, language(102685, Html(name).markup), language(215482, count, most));
                break;
            }
            case EscortEnd::GuildAward: UIopenManager::Open({"hangdartaward", 0, MenuParams::OPEN}); break;
            case EscortEnd::GuildFailed:
                own.guild = body.get<std::string>();
                own.failedName = body.get<std::string>();
                NoticeAlert({[](const std::string& name, const std::string& guild) -> Asking {
                                 return {language(102694, Html(name).markup, Html(guild).markup)};
                             },
                             own.failedName, own.guild});
                break;
            default: break;
        }
        if (end >= EscortEnd::Robbery && end <= EscortEnd::GuildAward) return;
        release();
        leadOn();
    }
    // Once he has read how it ended.
    void leadOn() {
        if (!takeTurn(Turn::Story, then(&EscortControl::leadOn))) return;
        const auto& escorts = session<TaskDataManager>().getTaskType(TaskTrackItemVO::T_chargeDart);
        auto route = escorts.empty() ? std::nullopt : escorts[0].autoRoute();
        if (route && mayBeLedTo(route->sceneId)) SendEvent(Events::player_automove, *route);
    }

    void follow() {
        session<PlayerRoute>().isDartMove = true;
        doLoop(glance, &EscortControl::keepUp);
        keepUp();
    }
    // Wherever it goes, he is never far behind. Who enters a dungeon meanwhile fights there, and comes back afterwards.
    void keepUp() {
        auto& route = session<PlayerRoute>();
        if (!route.isDartMove) return clearTimer(&EscortControl::keepUp);
        const DartData& cart = own.data;
        if (avatar().isMoving() || fight().isFighting() || !mayBeLedTo(cart.sceneId)) return;
        const Thing* shown = ThingUtil::getThingById(cart.id);
        Cell place = shown ? shown->pathPosition : Cell{cart.px, cart.py};
        if (MapUtil::here() == cart.sceneId && MapUtil::canReach(avatar().pathPosition, place, leash)) return;
        fight().stophook();
        if (shown) avatar().moveToObject(shown->key, Player::ACTION_FOLLOW);
        else route.moveToMap({.sceneId = cart.sceneId, .cell = place});
    }
};

const Controller<EscortControl> escortControl;
const OfferAs result(
    "DartAlertView.setData",
    [](Value items, Value counts, std::string text, std::string second, double percent) {
        Value shares = Value::list();
        for (const Value& count : counts.items()) shares.push(toInt(count.d() * percent / 100));
        session<DartAlertView>().setData({items, shares}, text, second);
    },
    "", 100);
const OfferMember besideIt[] = {{"startDrat", [](Player&) { SendEvent(Events::dartGenSui); }},
                                {"endDrat", [](Player& player, int32_t how) {
                                     constexpr int32_t stays = -1;
                                     if (session<PlayerRoute>().isDartMove) player.stand();
                                     if (how != stays) session<EscortControl>().leadOn();
                                 }}};
// The list of tasks leads to who waits for a cart that has arrived, and then to the next run, as long as there are some
// left today.
const Goal nextRun(TaskDataManager::Escorting, []() -> std::optional<GoalState> {
    constexpr int32_t stables = 800500608, runsOf = 102697, kind = 10029;
    int32_t left = session<EscortControl>().left, most = escortRules().i("time");
    const auto& escorts = session<TaskDataManager>().getTaskType(TaskTrackItemVO::T_chargeDart);
    bool waits = !escorts.empty() && escorts[0].tState == TaskTrackItemVO::DELIVER;
    if (!waits && (left <= 0 || myself().lvl < escortRules().i("level"))) return {};
    int32_t npc = waits ? escorts[0].completeid() : stables;
    return GoalState{.name = language(runsOf, most - left, most), .type = language(kind), .npc = npc};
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
