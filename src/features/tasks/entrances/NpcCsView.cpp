#include "gamedata/Definitions.h"
#include "npc_chuansongUI.h"
#include "screens/panels/SystemOpen.h"
#include "screens/Watcher.h"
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

private:
    static int32_t levelOf(int32_t station) { return table("scene")[table("post")[station]["scene"][0].i()].i("lvl"); }
    void addStation(Button& button, int32_t station) {
        click(button, [station] { session<FlyControl>().chuansong(station); });
        follow(button, [station] { return reachLvl(levelOf(station), Silently); }).tell([at = &button](bool isOpen) {
            at->gray(!isOpen);
        });
        std::string label = button.label();
        size_t from = label.find('('), to = label.rfind(')');
        if (int32_t level = levelOf(station); level && from < to && to != label.npos)
            button.label(label.substr(0, from + 1) + zhuanHuan(level) + label.substr(to));
    }
};

const Registered<NpcCsView> npcCsView;

}  // namespace
