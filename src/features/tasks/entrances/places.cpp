#include "base/text.h"
#include "features/tasks/npc/NpcShowDescView.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "npc_huodong_zhuanshengshendian_listUI.h"
#include "npc_huodong_zhuanshengshendianUI.h"
#include "screens/panels/KuaiSuGouMaiView.h"
#include "screens/panels/SystemOpen.h"
#include "screens/TaskDataManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/Color.h"
#include "velm/OfferRow.h"
#include "world/notices/events.h"
#include "world/replication/FlyControl.h"

#include <map>

namespace {

using Task = TaskTrackItemVO;

// A row in the list of places behind an entrance. A mark recommends the place to the player.
struct Entrance {
    std::string name;
    bool isOpen = true, isMarked = false;
};
struct ZhuanshengshendianItemView : npc_huodong_zhuanshengshendian_listUI {
    void dataSource(const Entrance& place) {
        nameLabel.text(place.name);
        showIf(place.isMarked, markLabel);
        disabled(!place.isOpen);
    }
};

// A hall of the rebirth temple. It is open for players between two rebirth levels, whose last three digits are the
// number of rebirths.
Entrance rebirthHall(const std::string& name, int32_t lowest, int32_t highest) {
    int32_t level = myself().uselvl();
    bool isForPlayer = lowest <= level && level <= highest;
    std::string levels = std::to_string(lowest % 1000) + "转 - " + std::to_string(highest % 1000) + "转";
    return {name + " (" + levels + ")", isForPlayer, isForPlayer};
}
// A hall of the dark temple, with the number of its floor.
Entrance darkHall(const std::string& name, int32_t floor) {
    constexpr int32_t floorNames = 21492;
    return {name + " (" + languageList(floorNames, static_cast<size_t>(floor)) + ")"};
}

// The page of an NPC who guards the entrance to several places. The rewards of the selected place are shown beside it.
class PlacesView : public npc_huodong_zhuanshengshendianUI {
public:
    PlacesView() {
        placeList.selectHandler(then([](int place) { session<NpcShowDescView>().upDateIndex(place); }));
    }

    void removedFromStage() override { placeList.selectedIndex(-1); }

protected:
    // `recommended` is selected unless the player has selected another place.
    void showPlaces(std::vector<Entrance> places, int recommended) {
        placeList.array<ZhuanshengshendianItemView>(std::move(places));
        placeList.keep(recommended);
        placeList.scrollToIndex(recommended);
    }
};

// The entrance to the rebirth temple (转生神殿).
class NpcZhuanShengView : public PlacesView {
public:
    // Connects the buttons that take the player into the selected hall and that sell him scrolls, which are the price.
    NpcZhuanShengView() {
        click(enterButton, [this] {
            if (!station_.isNull()) session<FlyControl>().chuansong(station_.i("npc_id"), placeList.selectedIndex());
        });
        click(buyButton, [] { session<KuaiSuGouMaiView>().showKuaiJie("zhuansheng"); });
        // The player pays with boss scrolls. The label shows how many he needs for the selected hall, and how many he
        // has.
        follow(*this, [this] {
            return std::pair(price(), MoneyUtil::bossScrolls());
        }).tell([this](const auto& scrolls) {
            auto [needed, held] = scrolls;
            priceLabel.text(std::to_string(needed) + "/" + std::to_string(held));
            priceLabel.color(held >= needed ? Color::GREEN : Color::RED);
        });
    }
    // Lists the halls of the temple, and selects the highest one that is open for the player. They are sorted by the
    // numbers of their scenes, because the row of the station has their prices in this order.
    void dataSource(const Value& npc) override {
        station_ = table("post")[npc.i("type")];
        std::map<int32_t, const Value*> scenes;  // sorted by their numbers
        for (const Value::Field& row : table("zsjinru").fields()) scenes[row.key.i()] = &row.value;
        std::vector<Entrance> halls;
        int recommended = 0;
        for (auto [scene, row] : scenes) {
            const Value& levels = (*row)["lvl"];
            halls.push_back(rebirthHall(table("scene")[scene].s("name"), levels[0].i(), levels[1].i()));
            if (halls.back().isOpen) recommended = static_cast<int>(halls.size()) - 1;
        }
        showPlaces(std::move(halls), recommended);
    }

private:
    // The number of boss scrolls that the selected hall costs.
    int64_t price() const {
        int hall = placeList.selectedIndex();
        return station_["type1"][hall].i() ? station_["type1_num"][hall].i() : 0;
    }
    Value station_;
};

// The entrance to the dark halls (暗殿). The player pays with bound ingots for each entry.
class AnDianView : public PlacesView {
public:
    AnDianView() {
        showIf(false, priceCaption, priceLabel, buyButton);
        click(enterButton, &AnDianView::enter);
    }
    // Lists the halls of the dark temple, and selects the highest one for which the player's level is enough.
    void dataSource(const Value& npc) override {
        SendEvent(Events::REQ_DABAO_INFO);  // the answer is only for scripts
        station_ = table("post")[npc.i("type")];
        const Value& scenes = station_["scene"];
        std::vector<Entrance> halls;
        int recommended = 0;
        for (int i = 0; i < static_cast<int>(scenes.size()); ++i) {
            const Value& scene = table("scene")[scenes[i].i()];
            if (!scene.isNull() && reachLvl(scene.i("lvl"), Silently)) recommended = i;
            halls.push_back(darkHall(scene.s("name"), i));
        }
        showPlaces(std::move(halls), recommended);
    }

private:
    // Takes the player into the selected hall, if he has enough bound ingots. Two main tasks lead him into a hall of
    // their own instead.
    void enter() {
        constexpr int32_t tooFewBoundIngots = 200774, tasksWithHall[] = {100000102, 100000113};
        int32_t station = station_.i("npc_id");
        int hall = placeList.selectedIndex();
        const Task* task = session<TaskDataManager>().getTruckTask();
        bool hasOwnHall = task && task->tState < Task::DELIVER && has(tasksWithHall, task->tID);
        const Value& ownHall = table("loop_boss")[hasOwnHall ? task->tID : 0];  // null if there is none
        if (!ownHall.isNull()) {
            station = ownHall.i("enter_id");
            hall = 0;
        }
        int32_t price = table("post")[station_.i("npc_id")]["type1_num"][hall].i();
        if (myself().bdyuanbao < price) return AlertCode(tooFewBoundIngots);
        session<FlyControl>().chuansong(station, hall);
    }
    Value station_;
};

const NpcPage<NpcZhuanShengView> rebirthTemple(352);
const NpcPage<AnDianView> darkTemple(353);
// Scripts fill the list with records. The record of a hall has either its levels or the number of its floor.
const OfferRow<ZhuanshengshendianItemView> hallRow([](const Value& hall) {
    bool isDark = hall["lowest"].isNull();
    return isDark ? darkHall(hall.s("name"), hall.i("index"))
                  : rebirthHall(hall.s("name"), hall.i("lowest"), hall.i("highest"));
});

}  // namespace
