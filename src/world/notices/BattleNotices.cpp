#include "gamedata/Battlefield.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Scenes.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "screens/alerts/FubenJiShiView.h"
#include "script/registry.h"
#include "velm/DialogManager.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/WarVar.h"

namespace {

constexpr int secondsToLeave = 5;

// Who hears of a battle, by the scenes in which it is fought.
struct Ground {
    int32_t first, last;
    void (*phase)();
    void (*ranks)(const BattleRanks& list);
};
constexpr Ground grounds[] = {
    {MAP_DUOBAO, MAP_DUOBAO, [] { SendEvent(Events::s_pkingdatatimes); }, nullptr},
    {MAP_ZHENGFENG, MAP_ZHENGFENG, [] { SendEvent(Events::s_shuiyuzhenfengtime); }, nullptr},
    {MAP_BENZHEN, MAP_BENZHEN, [] { SendEvent(Events::s_zhengyingtimes); },
     [](const BattleRanks& list) { SendEvent(Events::s_zhenyinglistdatas, list.ranks, list.own); }},
    {MAP_SHIJIEBOSS, MAP_SHIJIEBOSS, [] { SendEvent(Events::s_shijiebossuptime); },
     [](const BattleRanks& list) { SendEvent(Events::s_shijiebosslistdata, list.ranks, list.own); }},
    {MAP_SHALU_MIN, MAP_SHALU_MAX, [] { SendEvent(Events::s_shaluzhanchangtime); },
     [](const BattleRanks& list) { SendEvent(Events::s_shanlulistdatas, list.ranks, list.own); }},
    {Map_QUNMO, Map_QUNMO, [] { SendEvent(Events::s_shaluzhanchangtime); },
     [](const BattleRanks& list) { SendEvent(Events::s_shanlulistdatas, list.ranks, list.own); }},
    {MAP_BRAWL, MAP_BRAWL, [] { SendEvent(Events::s_shaluzhanchangtime); },
     [](const BattleRanks& list) { SendEvent(Events::s_shanlulistdatas, list.ranks, list.own); }},
    {MAP_KFBOSS, MAP_KFBOSS_MAX, [] { SendEvent(Events::s_kuafudatatimes); },
     [](const BattleRanks& list) { SendEvent(Events::s_kuafulist_datas, list.ranks, list.own); }},
    {Map_LCZC, Map_LCZC, [] { SendEvent(Events::longchengzhanchenginfo); },
     [](const BattleRanks& list) {
         std::vector<int32_t> points;
         for (const BattleRanks::Side& side : list.sides) points.push_back(side.points);
         SendEvent(Events::longchengzhanchenglist, list.ranks, list.own, points);
         SendEvent(Events::up_lcgongxianinfo);
     }},
};
const Ground* groundOf(int32_t scene = MapUtil::here()) {
    for (const Ground& ground : grounds)
        if (scene >= ground.first && scene <= ground.last) return &ground;
    return nullptr;
}
void forgetBattle() {
    auto& battle = session<Battlefield>();
    battle.enter({}), battle.ranks.clear();
}
constexpr auto leaveBattle = [] { ConnectionManager::getConnection().Send(102205); };
constexpr auto leaveActivity = [] { ConnectionManager::getConnection().Send(100134); };
void ask(const std::string& text, const Order& leave) {
    MessageAlert(text, leave, {.ok = language(10063), .no = language(10064), .cancel = true});
}

struct BattleNotices : BaseControl {
    BattleNotices() {
        request(Events::zhenying_join, 102204);
        addEvent(Events::zhenying_exit, [](std::optional<bool> asks) {
            if (asks.value_or(false) && !shownMessageAlert()) ask(language(10162251), leaveBattle);
            else leaveBattle();
        });
        addEvent(Events::bigactivity_exit, [](std::optional<bool> asks, std::optional<std::string> text) {
            bool isAsked = asks.value_or(false) && !shownMessageAlert();
            if (isAsked) ask(text.value_or(language(10162251)), leaveActivity);
            else if (MapUtil::isExitShow()) ask(language(18062), leaveActivity);
            else leaveActivity();
        });
        reply(502204, [] { DialogManager::current().closeAll(); });  // he is on the field
        reply(500134, [] {});
        reply(502205, [] {
            forgetBattle();
            session<WarVar>().clear();
        });
        addEvent(Events::mapChange, [this](int32_t scene) {
            clearTimer(leaveBattle);
            if (groundOf(scene) != groundOf()) forgetBattle();
        });
        reply(801105, [](const Battlefield::Phase& phase) {
            session<Battlefield>().enter(phase);
            if (const Ground* ground = groundOf()) ground->phase();
        });
        reply(801103, *this, &BattleNotices::setRanks);
        reply(801109, [](int32_t hp) {
            session<Battlefield>().bossHp = hp;
            SendEvent(Events::qunmobosshp);
        });
        reply(801111, [](const Battlefield::Waves& waves, int32_t isNew) {
            session<Battlefield>().waves = waves;
            if (isNew && MapUtil::here() == Map_QUNMO) session<FubenJiShiView>().showText(waves.bo);
            SendEvent(Events::qunmo_boshu);
        });
        reply(801104, *this, &BattleNotices::ended);
    }

    void setRanks(const BattleRanks& list) {
        auto& battle = session<Battlefield>();
        battle.contributions.clear();
        for (const BattleRanks::Side& side : list.sides) battle.contributions.push_back(side.contribution);
        if (!list.ranks.empty()) battle.ranks = list.ranks;
        if (const Ground* ground = groundOf(); ground && ground->ranks) ground->ranks(list);
    }

    void ended(const Message& message) {
        enum End { Closed = 0, Slain = 4, Waves = 9, Invasion = 10, Siege = 12 };
        Reader body(message.body);
        auto kind = body.get<int32_t>();
        if (kind == Siege) return SendEvent(Events::longchengover, body.get<int32_t>());
        if (kind == Closed) return SendEvent(Events::bigactivity_exit);
        if (kind == Invasion) session<Battlefield>().bossHp = 0, SendEvent(Events::qunmobosshp);
        if (kind != Slain && kind != Waves && kind != Invasion) return;
        MessageAlert(language(15004), leaveBattle,
                     {.ok = language(15005), .closable = false, .seconds = secondsToLeave});
        doOnce((secondsToLeave + 2) * 1000, leaveBattle);  // also when another question has taken its place
    }
};

const Controller<BattleNotices> battleNotices;

}  // namespace
