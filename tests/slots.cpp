#include "features/chat/TweenItemPanel.h"
#include "gamedata/DragVO.h"
#include "Instead.h"
#include "kit.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Itembox.h"
#include "screens/widgets/ListItemPanel.h"
#include "velm/DragManager.h"

namespace {

// Fills the screen with slots, each with an item that looks different.
struct PackageSlots : Kit {
    static constexpr int32_t potion = 210200001, sword = 101000001;
    std::vector<std::shared_ptr<EquipVO>> equipment;
    int placed = 0;

    PackageSlots() { addRows("dazao", R"({"101000001": {"shuxing_rate": 1}})"); }

    // Adds an empty slot beside the last one.
    template <class Slot = Basebox> Slot& add() {
        auto& slot = screen.add<Slot>();
        slot.setPosition(20 + placed % 14 * 88, 20 + placed / 14 * 92);
        ++placed;
        return slot;
    }
    // Adds a slot with an item, which `fill` changes before.
    template <class F> Basebox& item(F fill) {
        auto item = std::make_shared<PropsVO>(potion);
        fill(*item);
        auto& slot = add();
        slot.data(item);
        return slot;
    }
    // Adds a slot with a piece of equipment, which `fill` changes before.
    template <class F> Itembox& equip(F fill) {
        auto piece = std::make_shared<EquipVO>(sword);
        piece->color = 3;
        fill(*piece);
        auto& slot = add<Itembox>();
        slot.data(piece);
        return slot;
    }
};

// Compares all looks of a slot with a picture: qualities, counts, stars, levels and markers.
TEST_F(PackageSlots, Look) {
    add();
    for (int color = 0; color < 8; ++color) item([&](PropsVO& i) { i.color = color; });
    for (double counts : {2, 999999, 1000000, 99999999, 150000000}) item([&](PropsVO& i) { i.counts = counts; });
    for (int color = 0; color < 9; ++color) equip([&](EquipVO& e) { e.color = color; });
    for (int job : {1, 2, 3}) equip([&](EquipVO& e) { e.job = job; });
    for (int stars : {1, 5}) equip([&](EquipVO& e) { e.reglvl = stars; });
    equip([](EquipVO& e) { e.jianding = 1; });
    equip([](EquipVO& e) {
        e.uselvl = 1005;
        e.type = 101;
    });
    equip([](EquipVO& e) { e.type = 102; });
    equip([](EquipVO& e) {
        e.part = 31;
        e.equip_lvl = 12;
    });
    equip([](EquipVO& e) {
        e.part = 41;
        e.equip_lvl = 3;
    });
    equip([](EquipVO& e) {
        e.part = 20;
        e.equip_lvl = 7;
    });
    equip([](EquipVO& e) {
        e.part = 20;
        e.equip_lvl = 7;
        e.qlvl = 2;
    });
    equip([](EquipVO& e) {
        e.part = 401;
        e.lucky = 3;
        e.reglvl = 4;
        e.chuan = 1;
    });
    for (int marker : {1000, 1001, 1002, 2002, 3004}) item([&](PropsVO& i) { i.cid = marker; });
    equip([](EquipVO&) {}).showreglvl(12);
    equip([](EquipVO&) {}).showbind(true);
    equip([](EquipVO&) {}).itemSelect(true);
    equip([](EquipVO&) {}).lock(true);
    showTishi(equip([](EquipVO&) {}), true);
    equip([](EquipVO&) {}).showJianTou(Better::Now);
    equip([](EquipVO&) {}).showJianTou(Better::OtherClass);
    equip([](EquipVO&) {}).textStr("冷却");
    frame(57);  // no animation changes its picture in this frame
    expectPicture("slots");
}

// The events that the tests of this file have caused: "use", "tip" or "drop" with the id of the item.
std::string happened;

// A grid with two slots: the first has an item, the second is empty.
struct PackageTaps : Kit {
    BaseItempanel& grid = screen.add<BaseItempanel>("beibao", 2, 1);
    Instead others;

    PackageTaps() {
        happened.clear();
        others.answer(Hooks::showTips, [](const Hooks::Item& item, bool, const std::string& from) {
            happened += "tip " + from + std::to_string(item->id) + " ";
        });
        others.answer(Hooks::usePros,
                      [](const Hooks::Item& item) { happened += "use " + std::to_string(item->id) + " "; });
        grid.setData({item(20001), nullptr});
        frame();
    }

    static Hooks::Item item(int id) { return std::make_shared<PropsVO>(PackageSlots::potion, id); }
    Basebox& slot(int index = 0) { return *grid.getitemArr()[index]; }
};

// Two quick taps on an item of the bag use it. A single tap shows its description when no second tap has come.
TEST_F(PackageTaps, ASecondTapUsesWhatIsInTheBag) {
    tap(slot());
    tap(slot());
    seconds(0.5);
    EXPECT_EQ(happened, "use 20001 ");
    tap(slot());
    EXPECT_EQ(happened, "use 20001 ");
    seconds(0.5);
    EXPECT_EQ(happened, "use 20001 tip beibao20001 ");
    tap(slot(1));
    grid.isLock(0, true);
    tap(slot());
    tap(slot());
    seconds(0.5);
    EXPECT_EQ(happened, "use 20001 tip beibao20001 ") << "nothing happens in an empty or a locked slot";
    grid.isLock(0, false);
    slot().itemFrom = "juese";
    tap(slot());
    EXPECT_EQ(happened, "use 20001 tip beibao20001 tip juese20001 ")
        << "outside of the bag the description is shown at once";
}

// The player must hold an item for some frames before he can drag it.
TEST_F(PackageTaps, HoldingAnItemDragsIt) {
    auto drop = [](const DragEvent& event) {
        happened += "drop " + std::to_string(std::any_cast<Hooks::Item>(event.data)->id) + " ";
    };
    slot(1).addEventListener(UIEvent::dragDrop, screen.then(drop));
    DevicePoint from = slot().devicePlace(35, 35), to = slot(1).devicePlace(35, 35);
    for (int wait : {20, 5}) {
        press(from.x, from.y);
        frame(wait);
        move(to.x, to.y);
        release(to.x, to.y);
    }
    EXPECT_EQ(happened, "drop 20001 ");
    press(from.x, from.y);
    slot().data(item(20009));
    frame(20);
    move(to.x, to.y);
    release(to.x, to.y);
    EXPECT_EQ(happened, "drop 20001 ") << "the item in the slot has changed, so it isn't dropped";
}

// Pages of five items. A swipe of at least 80 pixels turns the page, unless it is slow.
TEST_F(PackageTaps, ASwipeTurnsThePage) {
    auto& pages = screen.add<TweenItemPanel>("chat", 5, 1, 0);
    pages.y(200);
    pages.setData({item(1), item(2), item(3), item(4), item(5), item(6)});
    pages.tweenHandler(pages.then([](int page) { happened += std::to_string(page) + " "; }));
    frame();
    auto swipe = [&](double units, int frames) {
        drag(pages.devicePlace(200, 30), pages.devicePlace(200 + units, 30), frames);
    };
    swipe(-81, 4);
    swipe(-100, 4);
    EXPECT_EQ(happened, "1 ");
    EXPECT_EQ(pages.getitemArr()[0]->data()->id, 6);
    pages.deleteitem(5);
    EXPECT_EQ(pages.selectedButIndex(), 0) << "the last page is empty";
    pages.additem(7, item(8));
    EXPECT_EQ(pages.pages(), 2);
    swipe(-79, 4);
    swipe(-150, 40);
    EXPECT_EQ(happened, "1 ") << "the first swipe was too short, the second one too slow";
}

// A grid with three times as many items as it can show is scrolled by dragging, once horizontally and once vertically.
TEST_F(PackageTaps, WhatAGridHasNoRoomForCanBeDragged) {
    for (auto [row, col] : {std::pair(3, 1), {3, 2}}) {
        auto& rewards = screen.add<BaseBoxpanel>(row, col);
        rewards.y(200 * col);
        std::vector<Hooks::Item> items;
        for (int id = 1; id <= row * col * 3; ++id) items.push_back(item(id));
        rewards.setData(items);
        frame();
        auto isSeen = [&](size_t i) {
            DevicePoint place = rewards.getitemArr()[i]->devicePlace(35, 35), from = rewards.devicePlace(0, 0),
                        to = rewards.devicePlace(row * 79, col * 78);
            return place.x > from.x && place.x < to.x && place.y > from.y && place.y < to.y;
        };
        size_t last = items.size() - 1;
        EXPECT_TRUE(isSeen(0) && !isSeen(last));
        for (int i = 0; i < 3; ++i) {
            drag(rewards.devicePlace(200, 60 * col), rewards.devicePlace(col == 1 ? 10 : 200, 10));
            frame(60);
        }
        EXPECT_TRUE(isSeen(last) && !isSeen(0));
        EXPECT_EQ(happened, "") << "dragging shows no description";
        rewards.setData({item(1)});
        frame();
        EXPECT_EQ(rewards.getitemArr().size(), static_cast<size_t>(row * col));
        EXPECT_TRUE(isSeen(0));
    }
}

// A tap on an item calls the handler with its index. getSize() counts only slots with an item, and components are
// created only for the slots in view.
TEST_F(PackageTaps, AListOfItemsTellsWhatWasTapped) {
    auto& list = screen.add<ListItemPanel>("huishou", ListItemPanel::Look{5, 10});
    list.y(200);
    list.showTips = false;
    list.setClickhander(list.then([](ListItem* item) { happened += std::to_string(item->index) + " "; }));
    list.setData({item(1), item(2), nullptr, item(4)});
    frame();
    EXPECT_EQ(list.getSize(), 3);
    tap(*list.getCell(1));
    tap(*list.getCell(1));
    tap(*list.getCell(2));
    EXPECT_EQ(happened, "1 1 2 ");
    EXPECT_FALSE(list.getCell(49)) << "no slot is created outside of the view";
    list.additem(2, item(3));
    list.additem(99, item(100));
    EXPECT_EQ(list.getSize(), 4) << "the list has no slot 99, so the second call adds nothing";
    list.setData(std::vector<Hooks::Item>(51, item(1)));
    EXPECT_EQ(list.getSize(), 51);
    EXPECT_EQ(list.getDataArr().size(), 55u) << "the last line is filled up with empty slots";
}

}  // namespace
