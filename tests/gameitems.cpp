#include "base/amf.h"
#include "base/bytes.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemRecord.h"
#include "gamedata/ItemUses.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/OwnSlot.h"
#include "gamedata/UserData.h"

#include <gtest/gtest.h>

namespace {

struct Items : testing::Test {
    Session session;

    Items() {
        Value rows = *parseJson(R"({
            "item": {
                "103000001": {"name": "sword", "lvl": 80, "part": 1, "property": [1, 2], "blood_rate": 500,
                              "equip_lvl": 3, "level_num": 5, "price": [20], "jid": "blade"},
                "103000002": {"part": 401}, "103000003": {"part": 499}, "301000001": {"lvl": 1003},
                "210200003": {"name": "potion", "type": 7, "lvl": 5, "item_copper": 100, "jid": 0},
                "210200004": {"type": 6, "item_copper": 100}},
            "prop": {"210200003": {"limit": {"cool": 1.5, "day_use_time": 3}, "effect": {"name": "bottle"}},
                     "210200004": {"effect": {"name": "bottle"}},
                     "210200005": {"effect": {"name": "blood_magic", "value": 50}},
                     "210200006": {"effect": {"name": "blood_magic", "value": [50]}},
                     "210200007": {"effect": {"name": "blood_magic"}}},
            "skill": {"411000003": {"name": "arc", "remark": "cuts", "limit": {"distance": 3, "object": 5, "cool": 900}}},
            "skill_prop": {"411000003": [{"exp": 10, "desc": "first"}, {"exp": 20, "desc": "second"}]},
            "robot": {"500000001": {"name": "wolf", "lvl": 7, "property": [60], "boss": 2, "jid": "500000002"},
                      "500000002": {"select_w": 90, "select_h": 70, "yifu_id": 11, "wuqi_id": 20, "chibang_id": 30}}
        })");
        EXPECT_TRUE(Definitions::onResCompleteHandlerOBJ(writeAmf(rows)));
        ErrorUtil::langs.set("10170", "coins,ingots,,,,exp");
    }
    ~Items() override { ErrorUtil::langs = {}; }

    template <class T> static std::shared_ptr<T> made(int32_t cid) {
        return std::dynamic_pointer_cast<T>(MoreUtil::getVobycid(cid));
    }
    // As the server sends it.
    static std::shared_ptr<PropsVO> read(std::initializer_list<int32_t> numbers) {
        Writer writer;
        for (int32_t number : numbers) writer.put(number);
        Reader reader(writer.bytes);
        auto item = reader.get<ItemRecord>().make();
        EXPECT_EQ(reader.left(), 0u);
        return item;
    }
};

TEST_F(Items, AreWhatTheirIdsSay) {
    auto sword = made<EquipVO>(103000001);
    ASSERT_TRUE(sword);
    EXPECT_EQ(sword->name + sword->icon, "swordblade");
    EXPECT_EQ(sword->uselvl * 1000 + sword->price * 10 + sword->jielvl, 80203);
    EXPECT_EQ(sword->property.size(), 33u) << "the rate of life stands behind the others";
    EXPECT_EQ(sword->property[32].i(), 500);
    EXPECT_EQ(table("item")["103000001"]["property"].size(), 2u);
    EXPECT_EQ(made<GemVO>(301000001)->tranLvl(), 3);
    EXPECT_EQ(made<PropsVO>(210200003)->cool, 1500);
    EXPECT_EQ(made<PropsVO>(210200003)->icon, "210200003");
    EXPECT_EQ(made<PropsVO>(5)->tipstr, "exp");
    EXPECT_EQ(made<PropsVO>(8)->icon, "");
    EXPECT_TRUE(made<EquipVO>(199999999)) << "without a row";
    EXPECT_FALSE(MoreUtil::getVobycid(500000001));

    auto arc = made<SkillVO>(411000003);
    EXPECT_TRUE(arc->isnear() && arc->multi() && arc->cool == 900);
    EXPECT_EQ(arc->desc(), "cuts");
    arc->lvl = 2;
    EXPECT_EQ(arc->desc() + std::to_string(arc->maxexp()), "second20");
}

TEST_F(Items, AreReadFromMessages) {
    auto sword = read({10103, 103000001, 1, 1, 2, 0, 4, 0, 0, 0, 2, 3, 50, 8, 12});
    EXPECT_TRUE(sword->bind);
    EXPECT_EQ(sword->toString(), "1,5,2,4,0,0,2,3,50,8,12");
    EXPECT_EQ(slotIndex(*sword), 2);
    EXPECT_EQ(slotIndex(*read({20005, 210200003, 7, 1, 0, 0, 0})), 4);
    EXPECT_EQ(slotIndex(*read({17001, 103000002, 1, 0, 0, 0, 0, 0, 0, 0, 0})), 1) << "the second slot of its part";
    EXPECT_EQ(slotIndex(*read({17001, 103000003, 1, 0, 0, 0, 0, 0, 0, 0, 0})), 0);
    myself().sceneId = 30600;
    EXPECT_EQ(read({50003, 301000001, 1, 0, 0, 0, 0})->id, 20003);
    EXPECT_EQ(OwnSlot(20003).told, 50003);
    EXPECT_EQ(OwnSlot(30003).told, 30003) << "the warehouse is the same one";

    // By the time it goes out something else may lie there, or nobody may know.
    auto& store = ::session<ItemDataManager>();
    auto put = [&](int32_t cid) { store.setContainer(SequenceUtil::sBag, {std::make_shared<PropsVO>(cid, 20001)}); };
    auto told = [](const OwnSlot& slot) { return Reader(Writer().put(slot).bytes).get<int32_t>(); };
    put(210200003);
    OwnSlot meant = *store.itemarr()[0];
    EXPECT_EQ(told(meant), 50001);
    put(210200004);
    EXPECT_EQ(told(meant), 50999);
    put(210200003);
    store.sorting.insert(SequenceUtil::sBag);
    EXPECT_EQ(told(meant), 50999);
    OwnSlot named = *store.itemarr()[0];
    store.sorting.clear();
    ++store.order;
    EXPECT_EQ(told(named), 50999) << "what was named meanwhile may lie elsewhere now";

    // Of something unknown nothing more is told, and the next one follows at once.
    Writer writer;
    for (int32_t number : {2, 20001, 500000001, 20002, 210200003, 7, 1, 0, 0, 0}) writer.put(number);
    Reader reader(writer.bytes);
    EXPECT_EQ(reader.get<std::vector<ItemRecord>>().back().cid, 210200003);
    EXPECT_EQ(reader.left(), 0u);
}

TEST_F(Items, BottlesOfATypeCountTogether) {
    auto& uses = ::session<ItemUses>();
    for (int32_t used : {2, 3}) uses.arrived(read({20001, 210200003, 1, 0, 100, used, 0}));
    EXPECT_EQ((*uses.drunk)[ItemUses::Experience].times, 2) << "of the first one";
    EXPECT_EQ((*uses.userNumArr)[210200003], 3);
}

// Each package writes its tables in its own way.
TEST_F(Items, HelpHoweverTheTablesSayIt) {
    const std::pair<int32_t, int64_t> potions[] = {{210200005, 3}, {210200006, 3}, {210200007, INT64_MAX}};
    for (auto [potion, count] : potions) {
        myself().maxhp = 200;
        myself().hp = 80;
        EXPECT_EQ(ItemUses().ofUse(PropsVO(potion)), count) << potion;
        myself().hp = 200;
        EXPECT_EQ(ItemUses().ofUse(PropsVO(potion)), 0) << potion;
    }
}

TEST_F(Items, MonstersAreFilledFromTheirRows) {
    AnData wolf;
    wolf.cid = 500000001;
    MoreUtil::robot(wolf);
    EXPECT_EQ(wolf.nickname + std::to_string(wolf.maxhp), "wolf60");
    EXPECT_EQ(wolf.select_w + wolf.boss, 92);
    wolf = {};
    wolf.cid = 500000002;
    wolf.gender = 2;
    wolf.winId = 31;
    wolf.nickname = "him";
    MoreUtil::robot(wolf);
    EXPECT_EQ(wolf.personCidArr, (std::vector<int32_t>{12, 20, 31}));
    EXPECT_EQ(wolf.nickname + std::to_string(wolf.maxhp), "him100");
}

TEST_F(Items, PlayersHaveSides) {
    UsData player;
    for (auto [id, side] : std::map<int64_t, int>{{99'999, 8}, {1'600'000, 8}, {1'700'000, 1}, {1'200'012'345, 8}}) {
        player.id = id;
        EXPECT_EQ(player.getLongChengIndex(), side) << id;
    }
    player.lvl = 80;
    EXPECT_EQ(player.uselvl(), 80);
    player.trangeLvl = 3;
    EXPECT_EQ(player.uselvl(), 1003);
}

}  // namespace
