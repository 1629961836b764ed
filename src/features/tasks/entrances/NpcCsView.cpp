#include "gamedata/Definitions.h"
#include "npc_chuansongUI.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/TaskUtil.h"
#include "script/session.h"
#include "velm/Button.h"
#include "world/replication/FlyControl.h"

namespace {

// The stations, beside the map. Their buttons have the numbers of their rows as names; the others lead where the text
// in their name says.
class NpcCsView : public npc_chuansongUI {
public:
    NpcCsView() {
        for (Button* link : {&btn_kd, &btn_shiwang, &btn_chenchuan, &btn_tongtian})
            click(*link, [link] { TaskUtil::exeStr(link->name); });
        for (const auto& child : chuansong_liebiao.children())
            if (auto* button = dynamic_cast<Button*>(child.get()))
                if (int32_t station = Value(button->name).i()) addStation(*button, station);
    }
    void addedToStage() override {
        for (auto [button, station] : stations_)
            if (int32_t level = levelOf(station)) button->gray(!reachLvl(level));
    }

private:
    static int32_t levelOf(int32_t station) { return table("scene")[table("post")[station]["scene"][0].i()].i("lvl"); }
    void addStation(Button& button, int32_t station) {
        stations_.push_back({&button, station});
        click(button, [station] { session<FlyControl>().chuansong(station); });
        std::string label = button.label();
        size_t from = label.find('('), to = label.rfind(')');
        if (int32_t level = levelOf(station); level && from < to && to != label.npos)
            button.label(label.substr(0, from + 1) + zhuanHuan(level) + label.substr(to));
    }
    std::vector<std::pair<Button*, int32_t>> stations_;
};

const Registered<NpcCsView> npcCsView;

}  // namespace
