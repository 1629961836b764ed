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

// What other servers say, and ours has no occasion for. The bodies are written by hand, field by field: our own server
// would make the client's mistakes as well.
struct Heard : Play {
    struct Case {
        Incoming message;
        std::string body;
        bool (*isSeen)() = nullptr;  // nothing where the client only takes note
    };
    template <class... T> static std::string said(const T&... fields) {
        Writer body;
        body(fields...);
        return body.bytes;
    }
    void tell(demo::Peer& to, const std::vector<Case>& all) {
        for (const Case& one : all) {
            SCOPED_TRACE(one.message.id);
            to.send(Message{{one.message.id}, one.body});
            frames(3);
            if (one.isSeen) until("one sees what " + std::to_string(one.message.id) + " says", one.isSeen, 3);
        }
    }
};

TEST_F(Heard, WhatOurServerNeverSaysIsUnderstood) {
    const std::string somebody = "苏小雨";
    start(Value::object({{"userid", "test1"}}));
    waitFor("chuangjue");
    tell(*server->accounts["test1"].gate, {{userEntered, said(somebody, 2, 1)}});  // somebody else enters

    demo::Role& role = enterGrown(40);
    const int64_t own = role.record.id;
    static int64_t neighbour;
    neighbour = role.get<demo::Player>().scene->near<demo::Monster>(role.get<demo::Player>().cell(), 10).at(0)->id;
    auto isNeighbourThere = [] { return ThingUtil::getThingById(neighbour) != nullptr; };
    until("he sees a monster", isNeighbourThere);
    open("baozang");
    tap("baozhang/btn_duihuan");
    tell(*role.gate,
         {{treasureExchanged, said(somebody, 210200001)},
          {thingGone, said(neighbour), [] { return !ThingUtil::getThingById(neighbour); }},
          {thingStays, said(neighbour), isNeighbourThere},  // it is there after all
          {ownStateChanged, said(127, 1, 0, 3, 600), [] { return myself().vip == 3; }},
          {ownStateChanged, said(127, 0, 0, 0, 0), [] { return !myself().vip; }},
          {itemStatesChanged, said(own, 1, 60, 20, 0, 0, 30),
           [] { return session<StateMap>().hasState(myself().id, 60); }},
          {bagGrew, said(1, 0, 0, 77), [] { return session<ItemDataManager>().bagMaxLen() == 77; }},
          {entryItemMissing, {}, [] { return isToldOf(language(-1405)); }},
          {matchRefused, {}, [] { return isToldOf(language(20108)); }},
          {Events::send_baozangmibao_info, said(250, 1, 210200003, 1, 100, 20260101, 0),
           [] { return MibaoMangeMain::isgou(210200003) && MibaoMangeMain::singleOver(100); }},
          // The same thing for two currencies, of which one has no end.
          {listMall, said(Mall::ForIngots, 2, 0, 210200100, 1, 20, 0, 2, 0, 210200100, 4, 2000, 0, -1),
           [] {
               const auto& mall = session<Mall>();
               return mall.leftOf(Mall::ForIngots, 210200100, 1) == 2 && mall.leftOf(Mall::ForIngots, 210200100, 4) < 0;
           }},
          {cityTaskAnswered, said(0, 1), [] { return isToldOf(language(215510)); }},
          // Of a letter that was claimed it is said that something is attached.
          {listMails, said(1, 7, 100, 3, 1, somebody, somebody), [] { return !RedDot::isOn("youjian"); }},
          {askVillage, said(server->seconds() + 3725), [] { return isToldOf("1:02:0"); }},
          {tradeAsked, said(0, own, somebody), [] { return isToldOf("苏小雨"); }},
          {newTradeMoney, said(5, 4321), [] { return isToldOf("4321"); }},
          {valuesChanged, said(own, 31, 2345, 0, 0, 0, 0), [] { return isToldOf(language(21099, 2345)); }},
          // A task that is done at once leaves its place to the next one.
          {Events::S_get_Loop, said(800500045, 10, 1, 500000202, int32_t{TaskTrackItemVO::ACCEPT}),
           [] {
               auto& tasks = session<TaskDataManager>();
               return tasks.getTaskByID(500000202) && !tasks.getTaskByID(500000201);
           }},
          {Events::S_set_Loop, said(0), [] { return !session<TaskDataManager>().getTaskByID(500000202); }}});
    tell(*role.gate,
         {{unusedTeamNews, {}},
          {unusedGuildNews, {}},
          {warRefused, {}},
          {otherUnusedGuildNews, {}},
          {newPlatformVip, said(3, 1, 1, 0, 0, 2, 1, 0, 0, 0, 0, 0, 1, 7, 0, 0)},
          {mergedServersChanged, said(4)},
          {unusedLevelNews, {}},
          {newStatues, said(10100, own, somebody, 0, int64_t{0}, std::string(), 0, int64_t{0}, std::string())},
          {guildGuardsChanged, said(1)},
          {guildGuardLifeChanged, said(1)},
          {battleFlagChanged, said(1)},
          {battlegroundNews, {}},
          {matchKeyChanged, said(1)},
          {newSiegeRanking, said(1, std::string("青云阁"), 30, 1, 30)},
          {castleSiegeNews, said(1)},
          {Events::s_zhuizong, said(10100, int16_t{20}, int16_t{21})},
          {Events::s_labadata, {}},
          {heroRebirthChanged, said(2, 500)},
          {specialRingsChanged, said(1, 1, 1, 0, 0)},
          {treasurePointsChanged, said(1, 5, 100, 1, 5, 2, 1, 3, 2, 4)},
          {heroPauseChanged, said(30)},
          {Events::s_hero_heti, {}},
          {Events::s_dayTime, said(1, 1014, 1800000000)},
          {Events::S_TransToSevenFloor, said(2, 1, 2)},
          {leagueTimeChanged, said(1800000000, 0, 2, 1, 2)}});
    tell(*role.chat, {{mergedServersChanged, said(1, 1)}, {unusedSpeech, {}}});

    open("mobileChat");
    SendEvent(Events::addchat, ChatObjVO{.cont = "买金币吗", .sendName = somebody});
    auto isRead = [this] { return isSaid(the("mobileChat"), "买金币吗"); };
    until("somebody says something", isRead);
    tell(*role.gate, {{chatterSilenced, said(somebody)}});
    until(
        "it is taken away", [&] { return !isRead(); }, 3);
}

TEST_F(Heard, ADuelHasItsTimeAlsoWhenNobodySaysHowLong) {
    demo::Role& role = enterGrown(40);
    role.get<demo::Player>().travel(Map_1v1, {20, 20});
    waitForScene(Map_1v1);
    tell(*role.gate, {{Events::MobileKuaFuIntoBattleground, said(int32_t{Map_1v1}, 0, 0)}});
    seconds(5);
    EXPECT_TRUE(text("renwuyindao_rongyao/lab_time").starts_with("00:02:5"));
}

TEST_F(Heard, OfTwoCountdownsOfASiegeTheLastOneIsSeen) {
    demo::Role& role = enterGrown(40);
    role.get<demo::Player>().travel(Map_SangShi, {20, 20});
    waitForScene(Map_SangShi);
    tell(*role.gate, {{Events::MobileKuaFuIntoBattleground, said(int32_t{Map_SangShi}, 9, 300)}});
    until("they are coming", [&] { return isShown("sangshi_1"); });
    tell(*role.gate, {{siegeWaveCame, said(2)}});
    EXPECT_TRUE(isShown("sangshi_2"));
    EXPECT_FALSE(isShown("sangshi_1")) << "it would stand still";
}

}  // namespace
