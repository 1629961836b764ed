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

// A session with a few rows of the tables: equipment, potions, a gem, a skill and monsters.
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

    // Creates the item with this id. Null if it isn't a T.
    template <class T> static std::shared_ptr<T> createItem(int32_t cid) {
        return std::dynamic_pointer_cast<T>(MoreUtil::getVobycid(cid));
    }
    // Reads an item from a message that consists of these numbers: the slot, the id, and then those of
    // ItemRecord::equipment() or ItemRecord::plain().
    static std::shared_ptr<PropsVO> readItem(std::initializer_list<int32_t> numbers) {
        Writer writer;
        for (int32_t number : numbers) writer.put(number);
        Reader reader(writer.bytes);
        auto item = reader.get<ItemRecord>().make();
        EXPECT_EQ(reader.left(), 0u);
        return item;
    }
};

// The first digits of an id say what it is: equipment, a gem, another item, money, or a skill. The other fields come
// from its row in the table.
TEST_F(Items, AreWhatTheirIdsSay) {
    auto sword = createItem<EquipVO>(103000001);
    ASSERT_TRUE(sword);
    EXPECT_EQ(sword->name, "sword");
    EXPECT_EQ(sword->icon, "blade");
    EXPECT_EQ(sword->uselvl, 80) << "the level that a player needs to wear it";
    EXPECT_EQ(sword->price, 20);
    EXPECT_EQ(sword->jielvl, 3) << "its tier";
    // The column "blood_rate" becomes the last attribute.
    EXPECT_EQ(sword->property.size(), 33u);
    EXPECT_EQ(sword->property[32].i(), 500);
    EXPECT_EQ(table("item")["103000001"]["property"].size(), 2u);
    EXPECT_EQ(createItem<GemVO>(301000001)->tranLvl(), 3) << "the rebirths that a player needs";
    EXPECT_EQ(createItem<PropsVO>(210200003)->cool, 1500) << "milliseconds until the next one can be used";
    EXPECT_EQ(createItem<PropsVO>(210200003)->icon, "210200003");
    EXPECT_EQ(createItem<PropsVO>(5)->tipstr, "exp") << "experience, which is shown like an item";
    EXPECT_EQ(createItem<PropsVO>(8)->icon, "");
    EXPECT_TRUE(createItem<EquipVO>(199999999))
        << "the id says that this is equipment, even without a row in the table";
    EXPECT_FALSE(MoreUtil::getVobycid(500000001)) << "the id of a monster";

    auto arc = createItem<SkillVO>(411000003);
    EXPECT_TRUE(arc->isnear());
    EXPECT_TRUE(arc->multi());
    EXPECT_EQ(arc->cool, 900);
    EXPECT_EQ(arc->desc(), "cuts");
    arc->lvl = 2;
    EXPECT_EQ(arc->desc(), "second");
    EXPECT_EQ(arc->maxexp(), 20);
}

constexpr int32_t potion = 210200003, emptyBottle = 210200004, gem = 301000001;
// In this scene the player has a separate bag. The slots of his usual bag begin at 20001, those of this one at 50001.
constexpr int32_t zombieSiege = 30600;

// Reads items from messages, with their slots and with what the player has improved.
TEST_F(Items, AreReadFromMessages) {
    // After the slot and the id the message says: one sword, bound to the player, enhanced to level 2, not awakened,
    // insured four times. Three zeros stand for no luck, no experience and no end. Then come two additional attributes:
    // number 3 with the value 50, and number 8 with the value 12.
    auto sword = readItem({10103, 103000001, 1, 1, 2, 0, 4, 0, 0, 0, 2, 3, 50, 8, 12});
    EXPECT_TRUE(sword->bind);
    EXPECT_EQ(sword->toString(), "1,5,2,4,0,0,2,3,50,8,12") << "5 is how often a sword can be enhanced";
    EXPECT_EQ(slotIndex(*sword), 2) << "10103 is the third slot for equipment";
    auto sevenPotions = readItem({20005, potion, 7, 1, 0, 0, 0});
    EXPECT_EQ(slotIndex(*sevenPotions), 4) << "20005 is the fifth slot of the bag";
}

// The index of an item in its container follows from its slot. For a spirit that the player wears it is one higher.
TEST_F(Items, SpiritsThatAreWornHaveAnotherIndex) {
    constexpr int32_t firstSpiritSlot = 17001, spirit = 103000002, otherEquipment = 103000003;
    // The message says: one piece, with nothing improved.
    auto indexOf = [](int32_t cid) { return slotIndex(*readItem({firstSpiritSlot, cid, 1, 0, 0, 0, 0, 0, 0, 0, 0})); };
    EXPECT_EQ(indexOf(spirit), 1);
    EXPECT_EQ(indexOf(otherEquipment), 0);
}

// In the zombies' siege the server uses the slots of the separate bag. The client converts them to those of the usual
// bag when it reads an item, and back when it sends a command.
TEST_F(Items, SlotsAreConvertedInTheZombieSiege) {
    constexpr int32_t usualSlot = 20003, slotInSiege = 50003, warehouseSlot = 30003;
    myself().sceneId = zombieSiege;
    EXPECT_EQ(readItem({slotInSiege, gem, 1, 0, 0, 0, 0})->id, usualSlot);
    EXPECT_EQ(OwnSlot(usualSlot).told, slotInSiege);
    EXPECT_EQ(OwnSlot(warehouseSlot).told, warehouseSlot) << "there is no separate warehouse";
}

// For an unknown item a message contains only the slot and the id, and the next item follows at once.
TEST_F(Items, AnUnknownItemInAMessageIsSkipped) {
    constexpr int32_t count = 2, firstSlot = 20001, secondSlot = 20002, unknownItem = 500000001;
    Writer writer;
    // Two items: the unknown one, and seven potions that are bound to the player.
    for (int32_t number : {count, firstSlot, unknownItem, secondSlot, potion, 7, 1, 0, 0, 0}) writer.put(number);
    Reader reader(writer.bytes);
    EXPECT_EQ(reader.get<std::vector<ItemRecord>>().back().cid, potion);
    EXPECT_EQ(reader.left(), 0u);
}

// A command names the slot of an item. If another item may lie there when the command is sent, the command names a slot
// that is always empty instead, so that the server refuses it.
TEST_F(Items, ACommandNeverNamesTheSlotOfAnotherItem) {
    constexpr int32_t firstSlot = 50001, emptySlot = 50999;
    myself().sceneId = zombieSiege;
    auto& store = ::session<ItemDataManager>();
    auto putIntoFirstSlot = [&](int32_t cid) {
        store.setContainer(SequenceUtil::sBag, {std::make_shared<PropsVO>(cid, 20001)});
    };
    auto sentSlot = [](const OwnSlot& slot) { return Reader(Writer().put(slot).bytes).get<int32_t>(); };

    putIntoFirstSlot(potion);
    OwnSlot slotOfPotion = *store.itemarr()[0];
    EXPECT_EQ(sentSlot(slotOfPotion), firstSlot);
    putIntoFirstSlot(emptyBottle);
    EXPECT_EQ(sentSlot(slotOfPotion), emptySlot) << "the potion was replaced";

    putIntoFirstSlot(potion);
    store.sorting.insert(SequenceUtil::sBag);
    EXPECT_EQ(sentSlot(slotOfPotion), emptySlot) << "the server is sorting the bag";
    OwnSlot slotWhileSorting = *store.itemarr()[0];
    store.sorting.clear();
    ++store.order;
    EXPECT_EQ(sentSlot(slotWhileSorting), emptySlot) << "the item may have been moved by the sorting";
}

// The number of bottles that the player has drunk today comes with the first bottle that arrives. Later bottles don't
// change it, because the client counts by itself from then on.
TEST_F(Items, BottlesOfATypeCountTogether) {
    auto& uses = ::session<ItemUses>();
    // A bottle that contains 100 points arrives twice. The server reports first 2 and then 3 as the number of bottles
    // that were used today.
    for (int32_t usedToday : {2, 3}) uses.arrived(readItem({20001, potion, 1, 0, 100, usedToday, 0}));
    EXPECT_EQ((*uses.drunk)[ItemUses::Experience].times, 2);
    EXPECT_EQ((*uses.userNumArr)[potion], 3);
}

// ItemUses::ofUse() returns how many healing potions would help the player now. The tables of packages contain the life
// that a potion restores as a number or as a list. If the value is missing, the result is the largest number.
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

// MoreUtil::robot() copies the row of a monster in the table "robot" into its record.
TEST_F(Items, MonstersAreFilledFromTheirRows) {
    AnData wolf;
    wolf.cid = 500000001;
    MoreUtil::robot(wolf);
    EXPECT_EQ(wolf.nickname, "wolf");
    EXPECT_EQ(wolf.maxhp, 60);
    EXPECT_EQ(wolf.boss, 2);
    EXPECT_EQ(wolf.select_w, 90) << "from the row that the column \"jid\" names";

    // Somebody who looks like a player. The clothes depend on the gender, and the server has sent the name and the
    // wings.
    AnData person;
    person.cid = 500000002;
    person.gender = 2;
    person.winId = 31;
    person.nickname = "him";
    MoreUtil::robot(person);
    EXPECT_EQ(person.personCidArr, (std::vector<int32_t>{12, 20, 31})) << "clothes, weapon and wings";
    EXPECT_EQ(person.nickname, "him");
    EXPECT_EQ(person.maxhp, 100);
}

// The side of a player in the dragon city, from 1 to 8, follows from his server, which is a part of his id. uselvl() is
// his level, or 1000 more than the number of his rebirths.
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
