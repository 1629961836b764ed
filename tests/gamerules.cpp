#include "base/amf.h"
#include "base/clock.h"
#include "base/report.h"
#include "base/text.h"
#include "config/MobileConfig.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/JionPanel.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/neededPower.h"
#include "gamedata/Prompts.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/TaskTrackItemVO.h"
#include "gamedata/UserData.h"
#include "Instead.h"
#include "log.h"
#include "patiently.h"
#include "platform/Http.h"
#include "WebServer.h"

#include <gtest/gtest.h>

#include <mutex>
#include <thread>

namespace {

struct Rules : testing::Test {
    static inline std::string said;  // what the screens were asked for
    Session session;
    Instead screens;

    Rules() {
        said.clear();
        screens.answer(Prompts::alert, [](const std::string& text) { said += text + ";"; });
        screens.answer(Prompts::showKuaiJie, [](const std::string& resource) { said += "buy " + resource + ";"; });
        screens.answer(Prompts::openPanel,
                       [](const std::string& key, int tab) { said += key + std::to_string(tab) + ";"; });
        screens.answer(Prompts::exeStr, [](const std::string& link) { said += "go " + link + ";"; });
        for (const char* id : {"-1407", "-1410", "10049", "15337", "102689"}) ErrorUtil::langs.set(id, id);
    }
    ~Rules() override { ErrorUtil::langs = {}; }
    static void load(const char* json) {
        ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(writeAmf(*parseJson(json))));
    }
};

TEST_F(Rules, WhoCantPayIsToldWhatHeLacks) {
    auto vouchers = std::make_shared<PropsVO>(210210576, SequenceUtil::sBag + 1);
    vouchers->counts = 10;
    ::session<ItemDataManager>().setContainer(SequenceUtil::sBag, {vouchers});
    myself().yb = 90;
    myself().gift = 50;
    struct {
        int32_t code;
        Tell tell;
        bool withVouchers, enough;
        const char* said;
    } cases[] = {{1, Aloud, true, true, ""},
                 {1, Aloud, false, false, "-1407;"},
                 {0, Aloud, true, false, "-1410;buy yuanbao;"},
                 {4, Aloud, true, false, "-1410;"},
                 {0, Silently, true, false, ""},
                 {2, Aloud, true, false, ""},
                 {8, Aloud, true, false, "-2638;"},
                 {8, Silently, true, false, ""},
                 {31, Aloud, true, false, "15337不足;"}};
    for (const auto& c : cases) {
        said.clear();
        EXPECT_EQ(MoneyUtil::haveMoenyByType(100, c.code, c.tell, true, c.withVouchers), c.enough) << c.code;
        EXPECT_EQ(said, c.said) << c.code;
    }
    EXPECT_EQ(MoneyUtil::haveMoenyNum(0) + MoneyUtil::haveMoenyNum(4), 50);
    EXPECT_EQ(MoneyUtil::getMoneyStr(50, 1) + MoneyUtil::getMoneyStr(50, 99), "501004950");
    for (auto [amount, text] : std::map<double, const char*>{
             {9999, "9999"}, {1234567, "123万"}, {1e8, "1亿"}, {115e6, "1.15亿"}, {2e8 - 1, "1.99亿"}})
        EXPECT_EQ(MoneyUtil::getMoneyShowStr(amount), text);
}

TEST_F(Rules, IngotsAreSoldWhenTheFirstRowSaysSo) {
    load(R"({"backstage_recharge": {"3": {"recharge_open": 1}, "12": {"recharge_open": 0}}})");
    MoneyUtil::chongzhi();
    load(R"({"backstage_recharge": {"3": {}}})");
    MoneyUtil::chongzhi(-1);
    EXPECT_EQ(said, "暂未开放充值;quanli2;");
}

TEST_F(Rules, ThingsSuitClassGenderAndLevel) {
    load(R"({"item": {"101": {"job": 2}, "102": {"sex": 1}, "103": {"lvl": 1003}, "104": {"lvl": 50}}})");
    auto& player = ::session<UserData>();
    player.funArr = {1, 2};
    player.data.gender = 2;
    player.data.lvl = 50;
    player.data.trangeLvl = 2;
    EXPECT_TRUE(ItemUtil::isEqupetJop(PropsVO(101)));
    EXPECT_FALSE(ItemUtil::isEqupetJop(PropsVO(101), true)) << "for his second class";
    EXPECT_TRUE(ItemUtil::isItemJopOrSex(102));
    EXPECT_TRUE(ItemUtil::isItemJopOrSex(199)) << "nobody knows it";
    EXPECT_TRUE(ItemUtil::canUse(104) && !ItemUtil::canUse(103) && !ItemUtil::canUse(199));
    player.data.trangeLvl = 3;
    EXPECT_TRUE(ItemUtil::canUse(103));
}

TEST_F(Rules, NobodyIsOfferedTheBookOfASkillThatHeKnows) {
    load(R"({"prop": {"101": {"effect": {"name": "skillbook", "value": [411]}},
                      "102": {"effect": {"name": "skillbook", "value": [412]}}}})");
    auto usual = ItemUtil::isLearned.exchange([](int32_t skill) { return skill == 411; });
    EXPECT_FALSE(ItemUtil::canUserEq(PropsVO(101)));
    EXPECT_TRUE(ItemUtil::canUserEq(PropsVO(102)));
    ItemUtil::isLearned.exchange(usual);
}

TEST_F(Rules, WhatHeNeedsIsNeitherGivenAwayNorRecycled) {
    constexpr int32_t outfit = 150;
    load(R"({"item": {"101": {"part": 1, "lvl": 80}, "102": {"part": 1, "type": 101, "job": 2, "lvl": 20},
                      "103": {"part": 1, "type": 101, "job": 2, "lvl": 30},
                      "104": {"part": 1, "type": 101, "job": 2, "lvl": 80}, "105": {"part": 1, "job": 3, "lvl": 20},
                      "106": {"part": 150}, "107": {"part": 151}, "108": {"part": 1, "job": 2, "lvl": 20},
                      "109": {"part": 2, "job": 2}}})");
    ErrorUtil::langs.set("2155393", "1");
    ErrorUtil::langs.set("215395", "0,40");
    auto& player = ::session<UserData>();
    player.funArr = {1, 2};
    player.data.lvl = 21;
    ItemDataManager::Items wardrobe(outfit);
    wardrobe.back() = std::make_shared<EquipVO>(106, SequenceUtil::shizhuang + outfit);
    ::session<ItemDataManager>().setContainer(SequenceUtil::shizhuang, wardrobe);
    struct {
        int32_t cid;
        const char* why;
        bool isNeeded, isRecycled;
    } cases[] = {{101, "he will wear it later", true, false},
                 {102, "his other class wears it", true, false},
                 {103, "and that one later", true, false},
                 {104, "however much later", true, false},
                 {105, "he hasn't got that class", false, true},
                 {106, "he has one", false, true},
                 {107, "he has none", true, false},
                 {108, "his other class can't wear ordinary equipment", false, true}};
    for (int32_t present : player.funArr)
        for (const auto& c : cases) {
            player.data.faction = present;
            EXPECT_EQ(ItemUtil::isNeeded(EquipVO(c.cid)), c.isNeeded) << c.why << ", as " << present;
            EXPECT_EQ(ItemUtil::canHuiShou2(EquipVO(c.cid)), c.isRecycled) << c.why << ", as " << present;
        }
    ::session<ItemDataManager>().setContainer(SequenceUtil::sBody1, {nullptr, std::make_shared<EquipVO>(109, 10102)});
    EXPECT_TRUE(ItemUtil::isNeeded(EquipVO(108))) << "that one was his first class, and has such armour on";
}

TEST_F(Rules, OfSeveralThatAreAlikeHeNeedsAsManyAsHeWears) {
    load(R"({"item": {"101": {"part": 1, "item_copper": 1}, "102": {"part": 4, "item_copper": 1},
                      "103": {"part": 1, "property": [9]}, "104": {"part": 1, "property": [99], "lvl": 80}},
             "down_level": {"1": {"property": [1]}}})");
    auto& player = ::session<UserData>();
    player.funArr = {1};
    player.data.faction = 1;
    auto isNeeded = [](int32_t container, std::initializer_list<int32_t> cids) {
        ItemDataManager::Items items;
        for (int32_t cid : cids) items.push_back(std::make_shared<EquipVO>(cid, container + 1 + items.size()));
        ::session<ItemDataManager>().setContainer(container, items);
        std::vector<bool> needed;
        for (const auto& piece : items) needed.push_back(ItemUtil::isNeeded(*asEquip(piece)));
        return needed;
    };
    EXPECT_EQ(isNeeded(SequenceUtil::sbaozang, {101, 102, 101, 102, 102}),
              (std::vector{true, true, false, true, false}))
        << "a sword, and a ring for each hand";
    EXPECT_EQ(isNeeded(SequenceUtil::sBag, {102, 102, 102}), (std::vector{true, true, false}));
    EXPECT_EQ(isNeeded(SequenceUtil::sbaozang, {101, 102, 101}), (std::vector{true, false, false}))
        << "he has the rings";
    EXPECT_EQ(isNeeded(SequenceUtil::sBag, {101, 103, 104, 103}), (std::vector{false, true, true, false}))
        << "the best sword, and a better one for later";
}

TEST_F(Rules, WorkOnAThingHasAName) {
    constexpr int32_t sword = 101000001, spirit = 115400102, stone = 210204023;
    load(R"({"item": {"101000001": {"part": 1}, "115400102": {"part": 401}, "210204023": {"type": 25}}})");
    const std::pair<ItemRecord, const char*> cases[] = {
        {{.cid = sword}, ""},
        {{.cid = sword, .lucky = 3}, "幸运"},
        {{.cid = sword, .jianding = 1, .chongzhu = {{3, 0}, {4, 5}}}, "保险"},
        {{.cid = spirit, .reglvl = 1, .lucky = 1}, ""},
        {{.cid = spirit, .exp_qiu = 20, .reglvl = 1, .lucky = 1}, "升级"},
        {{.cid = stone}, "词条"}};
    for (const auto& [record, work] : cases) EXPECT_EQ(ItemUtil::workOn(*record.make()), work);
}

TEST_F(Rules, WhatHeHasForgedIsComparedAsItIs) {
    load(R"({"item": {"101": {"part": 1, "property": [0, 0, 10, 10]}, "102": {"part": 1, "property": [0, 0, 12, 12]}},
             "dazao": {"101": [{"shuxing_rate": 50}]}, "down_level": {"1": {"property": [1, 1, 1, 1]}}})");
    auto& player = ::session<UserData>();
    player.funArr = {1};
    player.data.faction = 1;
    auto worn = std::make_shared<EquipVO>(101, SequenceUtil::funSeqArr[0] + 1);
    ::session<ItemDataManager>().setContainer(SequenceUtil::funSeqArr[0], {worn});
    for (int32_t level : {0, 1}) {
        worn->reglvl = level;
        EXPECT_EQ(ItemUtil::isStronger(EquipVO(102), 1), !level);
    }
}

TEST_F(Rules, EventsTakeThePlayerThere) {
    struct : Owner {
        void dungeon(int32_t id) { said += "dungeon " + std::to_string(id) + ";"; }
        void field(int32_t id) { said += "field " + std::to_string(id) + ";"; }
    } game;
    game.addEvent(Events::s_jinrufuben, [g = &game](int32_t id) { g->dungeon(id); });
    game.addEvent(Events::into_Battlefield, [g = &game](int32_t id) { g->field(id); });
    myself().lvl = 60;
    auto& rules = ::session<GameStatic>();
    for (auto [level, open] : std::map<int32_t, const char*>{{1, "(1,2,3,4)"}, {59, "30000"}, {60, "30600"}, {61, "1"}})
        rules.sendes(Value::object({{"level", level}, {"open", open}}));
    EXPECT_EQ(said, "go (1,2,3,4);dungeon 30000;field 30600;18057;");
}

TEST_F(Rules, TasksSayWhereToGo) {
    load(R"json({"t_truck": {"100000007": {
        "target": "ask (1,800000001,2,3)", "complete": {"talk": 800000002},
        "track": {"exec": "slay (1,0,9,9) or (2,500000001,0,0)<br><two>or (2,500000002,0,0)", "comp": "back (10100,0,30,40)!"},
        "execute": {"kill": [{"monster": 500000001, "amount": 30}]}}},
        "new_client_tafang": {"900000002": {"track": {"comp": "guard (10200,800000003,0,0)"}}},
        "scene": {"2": {"monster": {"500000001": {"posX": 1}, "500000002": {"posX": 2}}}}})json");
    TaskTrackItemVO task{.tID = 100000007, .tState = TaskTrackItemVO::ACCEPT, .total = 10};
    EXPECT_EQ(task.trackText() + std::to_string(task.animalId()), "ask (1,800000001,2,3)0");
    EXPECT_EQ(task.totalValue(), 30);
    task.tState = TaskTrackItemVO::ACCEPTED;
    EXPECT_EQ(task.animalId(), 500000001);
    task.tState = TaskTrackItemVO::DELIVER;
    EXPECT_EQ(task.trackText(), "back (10100,800000002,30,40)!");
    task.tID = 900000002;
    EXPECT_EQ(task.trackText(), "guard (10200,800000003,0,0)") << "nobody takes it";
    EXPECT_EQ((TaskTrackItemVO{.tID = 500000001, .tState = 4}.trackText()), "");
}

TEST_F(Rules, AFeatureIsReadyWhenTheServerOffersItAndItsGoalIsReached) {
    constexpr int32_t wings = 10014;
    load(R"({"goal": {"10014": {"level": 15}}})");
    auto& features = ::session<JionPanel>();
    myself().lvl = 15;
    EXPECT_FALSE(features.isReady(wings)) << "nobody has told of it";
    features.setZuoShang({wings, 0});
    EXPECT_TRUE(features.isReady(wings));
    myself().lvl = 14;
    EXPECT_FALSE(features.isReady(wings));
    myself().lvl = 15;
    features.setZuoShang({wings, 1});
    EXPECT_FALSE(features.isReady(wings)) << "he has it";
}

TEST(Stations, AskForMorePowerFromDayToDay) {
    Value station = *parseJson(R"({"fight": [1000, 2000, 3000], "kaifu_zhiqian": [1, 2], "hefu_zhiqian": [1]})");
    EXPECT_EQ(neededPower(station, 0, false), 1000);
    EXPECT_EQ(neededPower(station, 1, false), 2000);
    EXPECT_EQ(neededPower(station, 5, false), 2000);
    EXPECT_EQ(neededPower(station, 0, true), 3000);
    station.set("fight", 1500);
    EXPECT_EQ(neededPower(station, 0, false), 1500);
}

TEST(Codes, SayWhatTheyStandFor) {
    auto those = [](auto holds) {
        std::string parts;
        for (int32_t part = 1; part <= 77; ++part)
            if (holds(part) && !holds(part - 1)) parts += " " + std::to_string(part);
            else if (!holds(part) && holds(part - 1)) parts += "-" + std::to_string(part - 1);
        return parts;
    };
    EXPECT_EQ(those(EqConst::canXieXia), "-9 11-11 20-52 54");
    EXPECT_EQ(those(EqConst::isShenZhuang), " 20-30 62-62");
    EXPECT_EQ(those(EqConst::isOldBasePart), " 10-10 12-19 53-62");
    EXPECT_TRUE(SequenceUtil::isBodySeq(10299) && !SequenceUtil::isBodySeq(10300));
    EXPECT_EQ(SequenceUtil::GetType(20999), 20000);
    EXPECT_EQ(ColorUtil::getColorStr(ColorUtil::getStrByColor(9)), "#ff0000");
}

TEST(ErrorReports, AreSentOnceAMinute) {
    std::mutex mutex;
    std::string got;
    WebServer server([&](const std::string& request) {
        std::lock_guard lock(mutex);
        got += request;
        return WebServer::reply("");
    });
    auto count = [&] {
        std::lock_guard lock(mutex);
        size_t n = 0;
        constexpr const char* report = "POST /phonetool/senderror.aspx";
        for (size_t at = got.find(report); at != got.npos; at = got.find(report, at + 1)) ++n;
        return n;
    };
    auto until = [&](size_t wanted) {
        patiently([&] { return count() >= wanted; }, Http::poll);
        return count();
    };
    Value before = std::exchange(MobileConfig::config, Value::object({{"server", server.address("/")}, {"pid", 33}}));
    expectLog("frame: broken");
    expectLog("frame: else");
    auto fail = [](const char* what) { report("frame", std::runtime_error(what)); };
    fail("broken");
    fail("broken");
    EXPECT_EQ(until(1), 1u);
    EXPECT_NE(got.find("agentName=33&account="), got.npos) << got;
    EXPECT_NE(got.find("message=" + urlEncode(base64("frame: broken"))), got.npos);
    fail("else");
    EXPECT_EQ(until(2), 2u);
    CacheTimer::stamp(CacheTimer::time + 60000);
    fail("broken");
    EXPECT_EQ(until(3), 3u);
    MobileConfig::config = before;
}

}  // namespace
