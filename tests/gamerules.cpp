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

// Rules of the game that need no screens. Messages, windows and links that the rules would open are recorded instead.
struct Rules : testing::Test {
    static inline std::string prompts;  // what was recorded, with a semicolon behind each entry
    Session session;
    Instead screens;

    Rules() {
        prompts.clear();
        screens.answer(Prompts::alert, [](const std::string& text) { prompts += text + ";"; });
        screens.answer(Prompts::showKuaiJie, [](const std::string& resource) { prompts += "buy " + resource + ";"; });
        screens.answer(Prompts::openPanel,
                       [](const std::string& key, int tab) { prompts += key + std::to_string(tab) + ";"; });
        screens.answer(Prompts::exeStr, [](const std::string& link) { prompts += "go " + link + ";"; });
        // The text of each of these ids is the id itself.
        for (const char* id : {"-1407", "-1410", "10049", "15337", "102689"}) ErrorUtil::langs.set(id, id);
    }
    ~Rules() override { ErrorUtil::langs = {}; }
    static void loadTables(const char* json) {
        ASSERT_TRUE(Definitions::onResCompleteHandlerOBJ(writeAmf(*parseJson(json))));
    }
};

// The player has 90 ingots, 10 vouchers and 50 coins, and something costs 100. For each currency the cases say whether
// he can pay that, and what he is told.
TEST_F(Rules, WhoCantPayIsToldWhatHeLacks) {
    constexpr int32_t voucher = 210210576;
    auto vouchers = std::make_shared<PropsVO>(voucher, SequenceUtil::sBag + 1);
    vouchers->counts = 10;
    ::session<ItemDataManager>().setContainer(SequenceUtil::sBag, {vouchers});
    myself().yb = 90;
    myself().gift = 50;
    struct {
        int32_t currency;
        Tell tell;
        bool withVouchers, hasEnough;
        const char* prompts;
    } cases[] = {{MoneyUtil::Yuanbao, Aloud, true, true, ""},  // ingots
                 {MoneyUtil::Yuanbao, Aloud, false, false, "-1407;"},
                 {MoneyUtil::AllMoney, Aloud, true, false, "-1410;buy yuanbao;"},  // coins; the player can buy more
                 {MoneyUtil::Money, Aloud, true, false, "-1410;"},                 // also coins
                 {MoneyUtil::AllMoney, Silently, true, false, ""},
                 {MoneyUtil::BoundYuanbao, Aloud, true, false, ""},  // not a currency for prices
                 {MoneyUtil::Gongxian, Aloud, true, false, "-2638;"},
                 {MoneyUtil::Gongxian, Silently, true, false, ""},
                 {MoneyUtil::RONGYAOBI, Aloud, true, false, "15337不足;"}};
    for (const auto& c : cases) {
        prompts.clear();
        bool hasEnough = MoneyUtil::haveMoenyByType(100, c.currency, c.tell, true, c.withVouchers);
        EXPECT_EQ(hasEnough, c.hasEnough) << c.currency;
        EXPECT_EQ(prompts, c.prompts) << c.currency;
    }
    EXPECT_EQ(MoneyUtil::haveMoenyNum(MoneyUtil::AllMoney) + MoneyUtil::haveMoenyNum(MoneyUtil::Money), 50)
        << "both stand for coins, but only one of them is counted in lists of prices";
}

TEST_F(Rules, AmountsOfMoneyAreWrittenWithTheirCurrencyOrShortened) {
    const std::string ingots = "10049";  // the id of the text, see Rules()
    EXPECT_EQ(MoneyUtil::getMoneyStr(50, MoneyUtil::Yuanbao), "50" + ingots);
    EXPECT_EQ(MoneyUtil::getMoneyStr(50, 99), "50") << "an unknown currency";
    for (auto [amount, text] : std::map<double, const char*>{
             {9999, "9999"}, {1234567, "123万"}, {1e8, "1亿"}, {115e6, "1.15亿"}, {2e8 - 1, "1.99亿"}})
        EXPECT_EQ(MoneyUtil::getMoneyShowStr(amount), text);
}

// The first row of a table says whether the operator sells ingots at present.
TEST_F(Rules, IngotsAreSoldWhenTheFirstRowSaysSo) {
    loadTables(R"({"backstage_recharge": {"3": {"recharge_open": 1}, "12": {"recharge_open": 0}}})");
    MoneyUtil::chongzhi();
    loadTables(R"({"backstage_recharge": {"3": {}}})");
    MoneyUtil::chongzhi(-1);
    EXPECT_EQ(prompts, "暂未开放充值;quanli2;")
        << "a message that ingots aren't sold, and then the window that sells them";
}

// isEqupetJop() and isItemJopOrSex() return true if the item is NOT for the player.
TEST_F(Rules, ThingsSuitClassGenderAndLevel) {
    constexpr int32_t forSecondClass = 101, forMen = 102, forThreeRebirths = 103, forLevel50 = 104, unknown = 199;
    loadTables(R"({"item": {"101": {"job": 2}, "102": {"sex": 1}, "103": {"lvl": 1003}, "104": {"lvl": 50}}})");
    auto& player = ::session<UserData>();
    player.funArr = {1, 2};
    player.data.gender = 2;
    player.data.lvl = 50;
    player.data.trangeLvl = 2;
    EXPECT_TRUE(ItemUtil::isEqupetJop(PropsVO(forSecondClass)));
    EXPECT_FALSE(ItemUtil::isEqupetJop(PropsVO(forSecondClass), true));
    EXPECT_TRUE(ItemUtil::isItemJopOrSex(forMen));
    EXPECT_TRUE(ItemUtil::isItemJopOrSex(unknown));
    EXPECT_TRUE(ItemUtil::canUse(forLevel50));
    EXPECT_FALSE(ItemUtil::canUse(forThreeRebirths));
    EXPECT_FALSE(ItemUtil::canUse(unknown));
    player.data.trangeLvl = 3;
    EXPECT_TRUE(ItemUtil::canUse(forThreeRebirths));
}

TEST_F(Rules, NobodyIsOfferedTheBookOfASkillThatHeKnows) {
    loadTables(R"({"prop": {"101": {"effect": {"name": "skillbook", "value": [411]}},
                      "102": {"effect": {"name": "skillbook", "value": [412]}}}})");
    constexpr int32_t bookOfKnownSkill = 101, bookOfNewSkill = 102;
    Instead knownSkill(ItemUtil::isLearned, [](int32_t skill) { return skill == 411; });
    EXPECT_FALSE(ItemUtil::canUserEq(PropsVO(bookOfKnownSkill)));
    EXPECT_TRUE(ItemUtil::canUserEq(PropsVO(bookOfNewSkill)));
}

// The player has level 21 and two classes. isNeeded() says whether he should keep a piece of equipment, and
// canHuiShou2() whether it is recycled without a question, which is only done up to level 40.
TEST_F(Rules, WhatHeNeedsIsNeitherGivenAwayNorRecycled) {
    constexpr int32_t outfit = 150;  // the part of the body on which outfits are worn
    loadTables(R"({"item": {"101": {"part": 1, "lvl": 80}, "102": {"part": 1, "type": 101, "job": 2, "lvl": 20},
                      "103": {"part": 1, "type": 101, "job": 2, "lvl": 30},
                      "104": {"part": 1, "type": 101, "job": 2, "lvl": 80}, "105": {"part": 1, "job": 3, "lvl": 20},
                      "106": {"part": 150}, "107": {"part": 151}, "108": {"part": 1, "job": 2, "lvl": 20},
                      "109": {"part": 2, "job": 2}}})");
    // These texts set the highest level for recycling: from the first day of the server on it is 40.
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
        const char* reason;
        bool isNeeded, isRecycled;
    } cases[] = {{101, "the player can wear it at a higher level", true, false},
                 {102, "the player can wear it with his second class", true, false},
                 {103, "the second class can wear it at a higher level", true, false},
                 {104, "the second class can wear it at a much higher level", true, false},
                 {105, "the player doesn't have this class", false, true},
                 {106, "the player has this outfit already", false, true},
                 {107, "the player doesn't have this outfit", true, false},
                 {108, "the second class can't wear ordinary equipment", false, true}};
    for (int32_t currentClass : player.funArr)
        for (const auto& c : cases) {
            player.data.faction = currentClass;
            EXPECT_EQ(ItemUtil::isNeeded(EquipVO(c.cid)), c.isNeeded) << c.reason << ", as " << currentClass;
            EXPECT_EQ(ItemUtil::canHuiShou2(EquipVO(c.cid)), c.isRecycled) << c.reason << ", as " << currentClass;
        }
    ::session<ItemDataManager>().setContainer(SequenceUtil::sBody1, {nullptr, std::make_shared<EquipVO>(109, 10102)});
    EXPECT_TRUE(ItemUtil::isNeeded(EquipVO(108)))
        << "the second class wears ordinary armour, so it was the player's first one";
}

// If the player has several pieces of equipment of the same kind, he needs the best one, or the best two if he wears
// one on each hand, such as rings.
TEST_F(Rules, OfEqualPiecesThePlayerNeedsAsManyAsHeWears) {
    constexpr int32_t sword = 101, ring = 102, betterSword = 103, swordForLevel80 = 104;
    // The strength of a piece is the sum of its attributes ("property"), each multiplied by the weight that the table
    // "down_level" has for the class. Here class 1 has the weight 1 for the only attribute.
    loadTables(R"({"item": {"101": {"part": 1, "item_copper": 1}, "102": {"part": 4, "item_copper": 1},
                      "103": {"part": 1, "property": [9]}, "104": {"part": 1, "property": [99], "lvl": 80}},
             "down_level": {"1": {"property": [1]}}})");
    auto& player = ::session<UserData>();
    player.funArr = {1};  // the player's only class
    player.data.faction = 1;
    // Fills a container with this equipment, and returns for each piece whether the player needs it.
    auto neededPieces = [](int32_t container, std::initializer_list<int32_t> cids) {
        ItemDataManager::Items items;
        for (int32_t cid : cids) items.push_back(std::make_shared<EquipVO>(cid, container + 1 + items.size()));
        ::session<ItemDataManager>().setContainer(container, items);
        std::vector<bool> needed;
        for (const auto& piece : items) needed.push_back(ItemUtil::isNeeded(*asEquip(piece)));
        return needed;
    };
    const int32_t treasures = SequenceUtil::sbaozang, bag = SequenceUtil::sBag;
    EXPECT_EQ(neededPieces(treasures, {sword, ring, sword, ring, ring}), (std::vector{true, true, false, true, false}));
    EXPECT_EQ(neededPieces(bag, {ring, ring, ring}), (std::vector{true, true, false}));
    EXPECT_EQ(neededPieces(treasures, {sword, ring, sword}), (std::vector{true, false, false}))
        << "the bag has two rings already";
    EXPECT_EQ(neededPieces(bag, {sword, betterSword, swordForLevel80, betterSword}),
              (std::vector{false, true, true, false}))
        << "the best sword for now, and the best one for later";
}

// workOn() names how the player has improved an item, for the question before he gives it away.
TEST_F(Rules, ImprovementsOfAnItemHaveNames) {
    constexpr int32_t sword = 101000001, spirit = 115400102, stone = 210204023;
    loadTables(R"({"item": {"101000001": {"part": 1}, "115400102": {"part": 401}, "210204023": {"type": 25}}})");
    const std::pair<ItemRecord, const char*> cases[] = {
        {{.cid = sword}, ""},
        {{.cid = sword, .lucky = 3}, "幸运"},
        {{.cid = sword, .jianding = 1, .chongzhu = {{3, 0}, {4, 5}}}, "保险"},
        {{.cid = spirit, .reglvl = 1, .lucky = 1}, ""},
        {{.cid = spirit, .exp_qiu = 20, .reglvl = 1, .lucky = 1}, "升级"},
        {{.cid = stone}, "词条"}};
    for (const auto& [record, work] : cases) EXPECT_EQ(ItemUtil::workOn(*record.make()), work);
}

// The player wears a piece of equipment with 10 points of an attribute. When he has forged it to level 1, it has 50 %
// more. Another piece has 12 points, so it is stronger before the forging and weaker afterwards.
TEST_F(Rules, ForgedEquipmentIsComparedWithItsBonus) {
    constexpr int32_t wornPiece = 101, otherPiece = 102, firstClass = 1;
    // "dazao" has the bonus for forging in percent, and "down_level" the weight of each attribute in the strength.
    loadTables(
        R"({"item": {"101": {"part": 1, "property": [0, 0, 10, 10]}, "102": {"part": 1, "property": [0, 0, 12, 12]}},
             "dazao": {"101": [{"shuxing_rate": 50}]}, "down_level": {"1": {"property": [1, 1, 1, 1]}}})");
    auto& player = ::session<UserData>();
    player.funArr = {firstClass};
    player.data.faction = firstClass;
    auto worn = std::make_shared<EquipVO>(wornPiece, SequenceUtil::funSeqArr[0] + 1);
    ::session<ItemDataManager>().setContainer(SequenceUtil::funSeqArr[0], {worn});
    worn->reglvl = 0;
    EXPECT_TRUE(ItemUtil::isStronger(EquipVO(otherPiece), firstClass));
    worn->reglvl = 1;
    EXPECT_FALSE(ItemUtil::isStronger(EquipVO(otherPiece), firstClass));
}

// The column "open" of an activity names a place, a dungeon, a battle or a window. The player has level 60.
TEST_F(Rules, ActivitiesLeadThePlayerToTheirPlace) {
    Owner listener;
    listener.addEvent(Events::s_jinrufuben, [](int32_t id) { prompts += "dungeon " + std::to_string(id) + ";"; });
    listener.addEvent(Events::into_Battlefield, [](int32_t id) { prompts += "battle " + std::to_string(id) + ";"; });
    myself().lvl = 60;
    auto& rules = ::session<GameStatic>();
    for (auto [level, open] : std::map<int32_t, const char*>{{1, "(1,2,3,4)"}, {59, "30000"}, {60, "30600"}, {61, "1"}})
        rules.sendes(Value::object({{"level", level}, {"open", open}}));
    const std::string levelTooLow = "18057";  // the id of the text
    EXPECT_EQ(prompts, "go (1,2,3,4);dungeon 30000;battle 30600;" + levelTooLow + ";");
}

// The text of a task contains places as "(scene,npc or monster,x,y)". There are three texts: "target" until the player
// has accepted the task, "exec" while he is doing it, and "comp" when he can hand it in.
TEST_F(Rules, TasksSayWhereToGo) {
    loadTables(R"json({"t_truck": {"100000007": {
        "target": "ask (1,800000001,2,3)", "complete": {"talk": 800000002},
        "track": {"exec": "slay (1,0,9,9) or (2,500000001,0,0)<br><two>or (2,500000002,0,0)", "comp": "back (10100,0,30,40)!"},
        "execute": {"kill": [{"monster": 500000001, "amount": 30}]}}},
        "new_client_tafang": {"900000002": {"track": {"comp": "guard (10200,800000003,0,0)"}}},
        "scene": {"2": {"monster": {"500000001": {"posX": 1}, "500000002": {"posX": 2}}}}})json");
    TaskTrackItemVO task{.tID = 100000007, .tState = TaskTrackItemVO::ACCEPT, .total = 10};
    EXPECT_EQ(task.trackText(), "ask (1,800000001,2,3)");
    EXPECT_EQ(task.animalId(), 0) << "the player needn't fight yet";
    EXPECT_EQ(task.totalValue(), 30);
    task.tState = TaskTrackItemVO::ACCEPTED;
    EXPECT_EQ(task.animalId(), 500000001);
    task.tState = TaskTrackItemVO::DELIVER;
    EXPECT_EQ(task.trackText(), "back (10100,800000002,30,40)!") << "0 stands for the NPC that \"talk\" names";
    task.tID = 900000002;
    EXPECT_EQ(task.trackText(), "guard (10200,800000003,0,0)") << "no NPC is named to whom the player hands it in";
    const TaskTrackItemVO unknownTask{.tID = 500000001, .tState = TaskTrackItemVO::DELIVER};
    EXPECT_EQ(unknownTask.trackText(), "");
}

// New players unlock the features of the game, such as wings, one after the other.
TEST_F(Rules, AFeatureIsReadyWhenTheServerOffersItAndItsGoalIsReached) {
    constexpr int32_t wings = 10014;
    loadTables(R"({"goal": {"10014": {"level": 15}}})");
    auto& features = ::session<JionPanel>();
    myself().lvl = 15;
    EXPECT_FALSE(features.isReady(wings)) << "the server hasn't sent it";
    features.setZuoShang({wings, 0});
    EXPECT_TRUE(features.isReady(wings));
    myself().lvl = 14;
    EXPECT_FALSE(features.isReady(wings));
    myself().lvl = 15;
    features.setZuoShang({wings, 1});
    EXPECT_FALSE(features.isReady(wings)) << "the player has unlocked it already";
}

// To travel from a station a player needs some combat power. It depends on the age of the server, and on whether the
// server was merged with others.
TEST(Stations, AskForMorePowerFromDayToDay) {
    // Power 1000 on the first day, 2000 from the second one on, 3000 after a merge.
    Value station = *parseJson(R"({"fight": [1000, 2000, 3000], "kaifu_zhiqian": [1, 2], "hefu_zhiqian": [1]})");
    EXPECT_EQ(neededPower(station, 0, false), 1000);
    EXPECT_EQ(neededPower(station, 1, false), 2000);
    EXPECT_EQ(neededPower(station, 5, false), 2000);
    EXPECT_EQ(neededPower(station, 0, true), 3000);
    station.set("fight", 1500);
    EXPECT_EQ(neededPower(station, 0, false), 1500);
}

// Checks functions that say what the numbers of body parts, slots and colours stand for.
TEST(Codes, SayWhatTheyStandFor) {
    // The parts of the body for which the condition is true, as ranges such as " 10-10 12-19". A range without its
    // first number begins before part 1, and one without its last number continues after part 77.
    auto partsWith = [](auto condition) {
        std::string ranges;
        for (int32_t part = 1; part <= 77; ++part) {
            bool isInRange = condition(part), wasInRange = condition(part - 1);
            if (isInRange && !wasInRange) ranges += " " + std::to_string(part);
            if (!isInRange && wasInRange) ranges += "-" + std::to_string(part - 1);
        }
        return ranges;
    };
    EXPECT_EQ(partsWith(EqConst::canXieXia), "-9 11-11 20-52 54");
    EXPECT_EQ(partsWith(EqConst::isShenZhuang), " 20-30 62-62");
    EXPECT_EQ(partsWith(EqConst::isOldBasePart), " 10-10 12-19 53-62");

    // The slots up to 10299 are for equipment that the player wears. GetType() returns the container of a slot.
    EXPECT_TRUE(SequenceUtil::isBodySeq(10299));
    EXPECT_FALSE(SequenceUtil::isBodySeq(10300));
    EXPECT_EQ(SequenceUtil::GetType(20999), 20000);
    EXPECT_EQ(ColorUtil::getColorStr(ColorUtil::getStrByColor(9)), "#ff0000");
}

// The game sends errors to the developers' web server. An error with the same text is sent only once a minute.
TEST(ErrorReports, AreSentOnceAMinute) {
    std::mutex mutex;  // the web server answers in a thread of its own
    std::string requests;
    WebServer server([&](const std::string& request) {
        std::lock_guard lock(mutex);
        requests += request;
        return WebServer::reply("");
    });
    auto reportsReceived = [&] {
        constexpr const char* firstLine = "POST /phonetool/senderror.aspx";
        std::lock_guard lock(mutex);
        size_t count = 0;
        for (size_t at = requests.find(firstLine); at != requests.npos; at = requests.find(firstLine, at + 1)) ++count;
        return count;
    };
    // Waits until so many reports have arrived, and returns how many there are then.
    auto reportsAfterWaiting = [&](size_t expected) {
        patiently([&] { return reportsReceived() >= expected; }, Http::poll);
        return reportsReceived();
    };
    const Value configBefore = MobileConfig::config;
    MobileConfig::config = Value::object({{"server", server.address("/")}, {"pid", 33}});
    expectLog("frame: broken");
    expectLog("frame: else");

    auto fail = [](const char* message) { report("frame", std::runtime_error(message)); };
    fail("broken");
    fail("broken");
    EXPECT_EQ(reportsAfterWaiting(1), 1u);
    EXPECT_NE(requests.find("agentName=33&account="), requests.npos) << requests;
    EXPECT_NE(requests.find("message=" + urlEncode(base64("frame: broken"))), requests.npos);
    fail("else");
    EXPECT_EQ(reportsAfterWaiting(2), 2u);
    CacheTimer::stamp(CacheTimer::time + 60000);
    fail("broken");
    EXPECT_EQ(reportsAfterWaiting(3), 3u);
    MobileConfig::config = configBefore;
}

}  // namespace
