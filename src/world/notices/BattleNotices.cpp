#include "base/HtmlUtil.h"
#include "gamedata/Battlefield.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "net/BaseControl.h"
#include "screens/alerts/FubenJiShiView.h"
#include "screens/alerts/writeMiddle.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "velm/DialogManager.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/notices/WayOut.h"
#include "world/WarVar.h"
#include "xinxitishiUI.h"

namespace {

// The scenes in which a battle is fought, and the events to which the windows of this battle listen.
struct Ground {
    int32_t first, last;     // the ids of the first and the last scene
    const EventOf<>& phase;  // raised when the battle enters another phase
    // Raised when the ranking has changed. Null for battles without a ranking.
    const EventOf<std::vector<BattleRank>, int32_t>* ranks = nullptr;
};
constexpr Ground grounds[] = {
    {MAP_DUOBAO, MAP_DUOBAO, Events::s_pkingdatatimes},
    {MAP_ZHENGFENG, MAP_ZHENGFENG, Events::s_shuiyuzhenfengtime},
    {MAP_BENZHEN, MAP_BENZHEN, Events::s_zhengyingtimes, &Events::s_zhenyinglistdatas},
    {MAP_SHIJIEBOSS, MAP_SHIJIEBOSS, Events::s_shijiebossuptime, &Events::s_shijiebosslistdata},
    {MAP_SHALU_MIN, MAP_SHALU_MAX, Events::s_shaluzhanchangtime, &Events::s_shanlulistdatas},
    {Map_QUNMO, Map_QUNMO, Events::s_shaluzhanchangtime, &Events::s_shanlulistdatas},
    {MAP_BRAWL, MAP_BRAWL, Events::s_shaluzhanchangtime, &Events::s_shanlulistdatas},
    {MAP_KFBOSS, MAP_KFBOSS_MAX, Events::s_kuafudatatimes, &Events::s_kuafulist_datas},
    {Map_LCZC, Map_LCZC, Events::longchengzhanchenginfo},
};
// The battle that is fought in this scene; null for none.
const Ground* groundOf(int32_t scene = MapUtil::here()) {
    for (const Ground& ground : grounds)
        if (scene >= ground.first && scene <= ground.last) return &ground;
    return nullptr;
}
constexpr auto leaveBattle = [] { Send(leaveBattlefield); };

// The sentence that tells which camp has won the battle of the camps. Empty in other battles and after a draw.
std::string victoryOfCamp() {
    constexpr int32_t bird = 1;
    int32_t pointsOfBird = 0, pointsOfDragon = 0;
    for (const BattleRank& player : session<Battlefield>().ranks) {
        if (player.zhenying == bird) pointsOfBird += player.jifen;
        else pointsOfDragon += player.jifen;
    }
    if (MapUtil::here() != MAP_BENZHEN || pointsOfBird == pointsOfDragon) return "";
    std::string winner = pointsOfBird > pointsOfDragon ? "朱雀" : "青龙";
    return winner + "赢得了阵营大战！\n";
}
// The sentence that tells which player has won; empty without a winner.
std::string victoryOf(const std::string& winner) {
    return winner.empty() ? "" : Html(winner).markup + "夺得了最后的胜利！\n";
}

// The window that tells how a battle has ended. The player leaves the battle after some seconds, or when he closes it.
struct BattleOver : LeadsOut<xinxitishiUI> {
    const double top = textLabel.y();

    BattleOver() {
        constexpr int32_t leave = 15005;
        okButton.label(language(leave));
        showIf(false, crossButton, dontAskBox);
        click(okButton, [this] { close(); });
    }
    void tell(const std::string& victory) {
        constexpr int toRead = 6;
        constexpr int32_t battleOverText = 15004;
        textLabel.pattern(victory + language(battleOverText));
        textLabel.y(top);
        writeMiddle(textLabel, textLabel.text());
        session<WayOut>().open(*this, toRead, leaveBattle, textLabel);
    }
};

// Receives the messages about battles: the phase, the ranking, the health of the boss, and the end.
struct BattleNotices : BaseControl {
    // Connects the messages about battles with the functions that store their values and tell the windows.
    BattleNotices() {
        hearInvasion();
        reply(newBattlePhase, [](const Battlefield::Phase& phase) {
            session<Battlefield>().enter(phase);
            if (const Ground* ground = groundOf()) SendEvent(ground->phase);
        });
        reply(newBattleRanks, *this, &BattleNotices::setRanks);
        reply(battleIsOver, *this, &BattleNotices::ended);

        // In this order: the player enters a battle, wants to leave it, and has left it.
        reply(Events::into_Battlefield, [] { DialogManager::current().closeAll(); });
        addEvent(Events::zhenying_exit, [] { session<WayOut>().takeAnother(leaveBattle); });
        reply(leaveBattlefield, [] {
            session<Battlefield>().forget();
            session<WarVar>().clear();
        });
        addEvent(Events::mapChange, [](int32_t scene) {
            if (groundOf(scene) != groundOf()) session<Battlefield>().forget();
        });
    }

    // Handles the messages of the demons' invasion: the health of its boss, and the waves of monsters.
    void hearInvasion() {
        reply(newLordLife, [](int32_t hp) {
            session<Battlefield>().bossHp = hp;
            SendEvent(Events::qunmobosshp);
        });
        reply(newRaidState, [](const Battlefield::Waves& waves, int32_t isNew) {
            session<Battlefield>().waves = waves;
            if (isNew && MapUtil::here() == Map_QUNMO) session<FubenJiShiView>().showText(waves.bo);
            SendEvent(Events::qunmo_boshu);
        });
    }

    // Stores the ranking of the current battle, and tells the windows that show it.
    void setRanks(const BattleRanks& list) {
        auto& battle = session<Battlefield>();
        battle.contributions.clear();
        std::vector<int32_t> pointsOfSides;
        for (const BattleRanks::Side& side : list.sides) {
            pointsOfSides.push_back(side.points);
            battle.contributions.push_back(side.contribution);
        }
        battle.ranks = list.ranks;
        battle.place = list.own;
        if (const Ground* ground = groundOf(); ground && ground->ranks) SendEvent(*ground->ranks, list.ranks, list.own);
        bool isGuildCity = MapUtil::here() == Map_LCZC;  // its windows also show the points of the sides
        if (!isGuildCity) return;
        SendEvent(Events::longchengzhanchenglist, list.ranks, list.own, pointsOfSides);
        SendEvent(Events::up_lcgongxianinfo);
    }

    // Called when a battle is over. Tells the player who has won. The message begins with the way in which the battle
    // has ended; in two cases a value follows.
    void ended(const Message& message) {
        enum End { Closed = 0, Slain = 4, Waves = 9, Invasion = 10, Siege = 12 };
        Reader body(message.body);
        auto kind = body.get<int32_t>();
        if (kind == Siege) {
            auto ownPlace = body.get<int32_t>();
            return SendEvent(Events::longchengover, ownPlace);
        }
        if (kind == Closed) {
            auto winner = body.get<std::string>();
            return session<BattleOver>().tell(victoryOf(winner));
        }
        if (kind == Invasion) {
            session<Battlefield>().bossHp = 0;
            SendEvent(Events::qunmobosshp);
        }
        if (kind == Slain || kind == Waves || kind == Invasion) session<BattleOver>().tell(victoryOfCamp());
    }
};

const Controller<BattleNotices> battleNotices;
const OfferAs lifeOfDemons[] = {{"ThinginfoControl.CYHP", &Battlefield::bossHp},
                                {"ThinginfoControl.CYHP=", [](int32_t hp) { session<Battlefield>().bossHp = hp; }}};

}  // namespace
