#include "combat/messages.h"
#include "combat/StateMap.h"
#include "features/chat/events.h"
#include "features/chat/messages.h"
#include "features/companions/hero/messages.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/messages.h"
#include "features/crossserver/castle/messages.h"
#include "features/dungeons/messages.h"
#include "features/guild/messages.h"
#include "features/items/bag/messages.h"
#include "features/mall/trade/messages.h"
#include "features/mall/window/messages.h"
#include "features/social/mail/messages.h"
#include "features/social/team/messages.h"
#include "features/tasks/messages.h"
#include "features/tasks/tracker/events.h"
#include "features/welfare/gifts/events.h"
#include "features/welfare/relay/messages.h"
#include "features/welfare/treasure/BaozangGan.h"
#include "features/welfare/treasure/events.h"
#include "features/welfare/treasure/messages.h"
#include "gamedata/ChatObjVO.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Mall.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "login/events.h"
#include "login/messages.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/rules.h"
#include "screens/TaskDataManager.h"
#include "session/messages.h"
#include "world/entities/ThingUtil.h"
#include "world/map/messages.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/player/events.h"
#include "world/replication/messages.h"

namespace {

// Tests messages that other servers send, but the demo server doesn't. Their bodies are written field by field. Bodies
// made with the structs of the client would contain the client's mistakes, so the tests wouldn't find them.
struct Heard : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto treasureWindow = "baozang";
    static constexpr auto exchangeTab = "baozhang/btn_duihuan";
    static constexpr auto chatWindow = "mobileChat";
    static constexpr auto duelTimeLabel = "renwuyindao_rongyao/lab_time";
    static constexpr auto siegeBeginsCountdown = "sangshi_1";
    static constexpr auto waveCountdown = "sangshi_2";

    struct Case {
        Incoming message;
        std::string body;
        bool (*isSeen)() = nullptr;  // whether the client has understood the message; null if the player sees nothing
    };
    // The body of a message with these fields. The messages.h of the feature tells what each field means.
    template <class... T> static std::string bodyOf(const T&... fields) {
        Writer body;
        body(fields...);
        return body.bytes;
    }
    // Sends the messages to the client, one after the other, and expects that it understands them.
    void tell(demo::Peer& client, const std::vector<Case>& cases) {
        for (const Case& test : cases) {
            SCOPED_TRACE(test.message.id);
            client.send(Message{{test.message.id}, test.body});
            frames(3);
            if (test.isSeen) until("the client shows message " + std::to_string(test.message.id), test.isSeen, 3);
        }
    }
};

TEST_F(Heard, MessagesThatOnlyOtherServersSendAreUnderstood) {
    const std::string somebody = "苏小雨";
    start(Value::object({{"userid", "test1"}}));
    waitFor(chooseCharacterWindow);
    tell(*server->accounts["test1"].gate, {{userEntered, bodyOf(somebody, 2, 1)}});

    demo::Role& role = enterGrown(40);
    const int64_t own = role.record.id;
    static int64_t neighbour;
    neighbour = role.get<demo::Player>().scene->near<demo::Monster>(role.get<demo::Player>().cell(), 10).at(0)->id;
    auto isNeighbourThere = [] { return ThingUtil::getThingById(neighbour) != nullptr; };
    until("the client sees a monster", isNeighbourThere);
    open(treasureWindow);
    tap(exchangeTab);
    tell(*role.gate,
         {{treasureExchanged, bodyOf(somebody, 210200001)},
          {thingGone, bodyOf(neighbour), [] { return !ThingUtil::getThingById(neighbour); }},
          {thingStays, bodyOf(neighbour), isNeighbourThere},
          {ownStateChanged, bodyOf(127, 1, 0, 3, 600), [] { return myself().vip == 3; }},
          {ownStateChanged, bodyOf(127, 0, 0, 0, 0), [] { return !myself().vip; }},
          {itemStatesChanged, bodyOf(own, 1, 60, 20, 0, 0, 30),
           [] { return session<StateMap>().hasState(myself().id, 60); }},
          {bagGrew, bodyOf(1, 0, 0, 77), [] { return session<ItemDataManager>().bagMaxLen() == 77; }},
          {entryItemMissing, {}, [] { return isToldOf(language(-1405)); }},
          {matchRefused, {}, [] { return isToldOf(language(20108)); }},
          {Events::send_baozangmibao_info, bodyOf(250, 1, 210200003, 1, 100, 20260101, 0),
           [] { return MibaoMangeMain::isgou(210200003) && MibaoMangeMain::singleOver(100); }},
          // The mall sells an item twice: for ingots, of which two are left, and for coins without a limit.
          {listMall, bodyOf(Mall::ForIngots, 2, 0, 210200100, 1, 20, 0, 2, 0, 210200100, 4, 2000, 0, -1),
           [] {
               const auto& mall = session<Mall>();
               return mall.leftOf(Mall::ForIngots, 210200100, 1) == 2 && mall.leftOf(Mall::ForIngots, 210200100, 4) < 0;
           }},
          {cityTaskAnswered, bodyOf(0, 1), [] { return isToldOf(language(215510)); }},
          // The message says that the letter has attached items, although the player has claimed them.
          {listMails, bodyOf(1, 7, 100, 3, 1, somebody, somebody), [] { return !RedDot::isOn("youjian"); }},
          {askVillage, bodyOf(server->seconds() + 3725), [] { return isToldOf("1:02:0"); }},
          {tradeAnswered, bodyOf(0, own, somebody), [] { return isToldOf("苏小雨"); }},
          {newTradeMoney, bodyOf(5, 4321), [] { return isToldOf("4321"); }},
          {valuesChanged, bodyOf(own, 31, 2345, 0, 0, 0, 0), [] { return isToldOf(language(21099, 2345)); }},
          // The next task of a series takes the place of the last one.
          {Events::S_get_Loop, bodyOf(800500045, 10, 1, 500000202, int32_t{TaskTrackItemVO::ACCEPT}),
           [] {
               auto& tasks = session<TaskDataManager>();
               return tasks.getTaskByID(500000202) && !tasks.getTaskByID(500000201);
           }},
          {Events::S_set_Loop, bodyOf(0), [] { return !session<TaskDataManager>().getTaskByID(500000202); }}});

    // The client shows nothing for these messages, but must not log an error.
    tell(*role.gate,
         {{unusedTeamNews, {}},
          {unusedGuildNews, {}},
          {warRefused, {}},
          {otherUnusedGuildNews, {}},
          {newPlatformVip, bodyOf(3, 1, 1, 0, 0, 2, 1, 0, 0, 0, 0, 0, 1, 7, 0, 0)},
          {mergedServersChanged, bodyOf(4)},
          {unusedLevelNews, {}},
          {newStatues, bodyOf(10100, own, somebody, 0, int64_t{0}, std::string(), 0, int64_t{0}, std::string())},
          {guildGuardsChanged, bodyOf(1)},
          {guildGuardLifeChanged, bodyOf(1)},
          {battleFlagChanged, bodyOf(1)},
          {battlegroundNews, {}},
          {matchKeyChanged, bodyOf(1)},
          {newSiegeRanking, bodyOf(1, std::string("青云阁"), 30, 1, 30)},
          {castleSiegeNews, bodyOf(1)},
          {Events::s_zhuizong, bodyOf(10100, int16_t{20}, int16_t{21})},
          {Events::s_labadata, {}},
          {heroRebirthChanged, bodyOf(2, 500)},
          {specialRingsChanged, bodyOf(1, 1, 1, 0, 0)},
          {treasurePointsChanged, bodyOf(1, 5, 100, 1, 5, 2, 1, 3, 2, 4)},
          {heroPauseChanged, bodyOf(30)},
          {Events::s_hero_heti, {}},
          {Events::s_dayTime, bodyOf(1, 1014, 1800000000)},
          {Events::S_TransToSevenFloor, bodyOf(2, 1, 2)},
          {leagueTimeChanged, bodyOf(1800000000, 0, 2, 1, 2)}});
    tell(*role.chat, {{mergedServersChanged, bodyOf(1, 1)}, {unusedSpeech, {}}});

    // When a player is silenced, his messages disappear from the chat.
    open(chatWindow);
    SendEvent(Events::addchat, ChatObjVO{.cont = "买金币吗", .sendName = somebody});
    auto isInChat = [this] { return isSaid(the(chatWindow), "买金币吗"); };
    until("the chat shows the message", isInChat);
    tell(*role.gate, {{chatterSilenced, bodyOf(somebody)}});
    until(
        "the message is gone", [&] { return !isInChat(); }, 3);
}

TEST_F(Heard, ADuelLastsThreeMinutesIfTheServerSendsNoTime) {
    demo::Role& role = enterGrown(40);
    role.get<demo::Player>().travel(Map_1v1, {20, 20});
    waitForScene(Map_1v1);
    tell(*role.gate, {{Events::MobileKuaFuIntoBattleground, bodyOf(int32_t{Map_1v1}, 0, 0)}});
    seconds(5);
    EXPECT_TRUE(text(duelTimeLabel).starts_with("00:02:5"));
}

TEST_F(Heard, TheCountdownOfAWaveReplacesTheOneBeforeTheSiege) {
    demo::Role& role = enterGrown(40);
    role.get<demo::Player>().travel(Map_SangShi, {20, 20});
    waitForScene(Map_SangShi);
    tell(*role.gate, {{Events::MobileKuaFuIntoBattleground, bodyOf(int32_t{Map_SangShi}, 9, 300)}});
    until("the first countdown is shown", [&] { return isShown(siegeBeginsCountdown); });
    tell(*role.gate, {{siegeWaveCame, bodyOf(2)}});
    EXPECT_TRUE(isShown(waveCountdown));
    EXPECT_FALSE(isShown(siegeBeginsCountdown));
}

}  // namespace
