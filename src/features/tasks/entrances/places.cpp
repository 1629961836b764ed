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

struct Entrance {
    std::string name;
    bool isOpen = true, isMarked = false;
};
struct ZhuanshengshendianItemView : npc_huodong_zhuanshengshendian_listUI {
    void dataSource(const Entrance& place) {
        lab_dizhi.text(place.name);
        showIf(place.isMarked, lab_kejinru);
        disabled(!place.isOpen);
    }
};

// For some rebirth levels.
Entrance hallFor(const std::string& name, int32_t lowest, int32_t highest) {
    bool isHis = lowest <= myself().uselvl() && myself().uselvl() <= highest;
    return {name + " (" + std::to_string(lowest % 1000) + "转 - " + std::to_string(highest % 1000) + "转)", isHis,
            isHis};
}
Entrance hallWithoutLight(const std::string& name, int32_t place) {
    constexpr int32_t levels = 21492;
    return {name + " (" + languageList(levels, static_cast<size_t>(place)) + ")"};
}

// An NPC who stands before several places of one kind.
class PlacesView : public npc_huodong_zhuanshengshendianUI {
public:
    PlacesView() {
        list_dt.selectHandler(then([](int place) { session<NpcShowDescView>().upDateIndex(place); }));
    }

    void removedFromStage() override { list_dt.selectedIndex(-1); }

protected:
    void showPlaces(std::vector<Entrance> places, int best) {
        list_dt.array<ZhuanshengshendianItemView>(std::move(places));
        list_dt.keep(best);
        list_dt.scrollToIndex(best);
    }
};

// Each of its halls is for some rebirth levels.
class NpcZhuanShengView : public PlacesView {
public:
    NpcZhuanShengView() {
        click(btn_jrfb, [this] {
            if (!station_.isNull()) session<FlyControl>().chuansong(station_.i("npc_id"), list_dt.selectedIndex());
        });
        click(btn_ksgm, [] { session<KuaiSuGouMaiView>().showKuaiJie("zhuansheng"); });
        follow(*this, [this] { return std::pair(price(), MoneyUtil::bossScrolls()); }).tell([this](const auto& share) {
            auto [needed, held] = share;
            lab_digongmiaoshu.text(std::to_string(needed) + "/" + std::to_string(held));
            lab_digongmiaoshu.color(held >= needed ? Color::GREEN : Color::RED);
        });
    }
    void dataSource(const Value& npc) override {
        station_ = table("post")[npc.i("type")];
        std::vector<Entrance> halls;
        int best = 0;
        std::map<int32_t, const Value*> scenes;  // the station has them in this order
        for (const Value::Field& row : table("zsjinru").fields()) scenes[row.key.i()] = &row.value;
        for (auto [scene, row] : scenes) {
            halls.push_back(hallFor(table("scene")[scene].s("name"), (*row)["lvl"][0].i(), (*row)["lvl"][1].i()));
            if (halls.back().isOpen) best = static_cast<int>(halls.size()) - 1;
        }
        showPlaces(std::move(halls), best);
    }

private:
    int64_t price() const {  // of the chosen one
        int hall = list_dt.selectedIndex();
        return station_["type1"][hall].i() ? station_["type1_num"][hall].i() : 0;
    }
    Value station_;
};

// Halls without light. Who dares to go in pays for it.
class AnDianView : public PlacesView {
public:
    AnDianView() {
        showIf(false, lab_jz, lab_digongmiaoshu, btn_ksgm);
        click(btn_jrfb, &AnDianView::enter);
    }
    void dataSource(const Value& npc) override {
        SendEvent(Events::REQ_DABAO_INFO);
        station_ = table("post")[npc.i("type")];
        std::vector<Entrance> halls;
        int best = 0;
        for (int i = 0; i < static_cast<int>(station_["scene"].size()); ++i) {
            const Value& scene = table("scene")[station_["scene"][i].i()];
            if (!scene.isNull() && reachLvl(scene.i("lvl"), Silently)) best = i;
            halls.push_back(hallWithoutLight(scene.s("name"), i));
        }
        showPlaces(std::move(halls), best);
    }

private:
    // The main line leads some into a hall of their own.
    void enter() {
        constexpr int32_t tooPoor = 200774;
        int32_t station = station_.i("npc_id");
        int hall = list_dt.selectedIndex();
        const Task* task = session<TaskDataManager>().getTruckTask();
        bool isLed = task && task->tState < Task::DELIVER && (task->tID == 100000102 || task->tID == 100000113);
        if (const Value& led = table("loop_boss")[isLed ? task->tID : 0]; !led.isNull()) {
            station = led.i("enter_id");
            hall = 0;
        }
        if (myself().bdyuanbao < table("post")[station_.i("npc_id")]["type1_num"][hall].i()) return AlertCode(tooPoor);
        session<FlyControl>().chuansong(station, hall);
    }
    Value station_;
};

const NpcPage<NpcZhuanShengView> rebirthTemple(352);
const NpcPage<AnDianView> darkHall(353);
const OfferRow<ZhuanshengshendianItemView> hallRow([](const Value& told) {
    return told["lowest"].isNull() ? hallWithoutLight(told.s("name"), told.i("index"))
                                   : hallFor(told.s("name"), told.i("lowest"), told.i("highest"));
});

}  // namespace
