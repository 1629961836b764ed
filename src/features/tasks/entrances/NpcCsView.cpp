#include "gamedata/Definitions.h"
#include "npc_chuansongUI.h"
#include "screens/panels/SystemOpen.h"
#include "screens/Watcher.h"
#include "screens/widgets/TaskUtil.h"
#include "script/session.h"
#include "velm/Button.h"
#include "world/replication/FlyControl.h"

namespace {

// The stations to which the player can travel, beside the map. The name of a station's button is the number of its row
// in the table "post". The other four buttons lead to activities. Their names are the places to which the player is
// led, such as "(scene,monster,0,0)".
class NpcCsView : public npc_chuansongUI {
public:
    NpcCsView() {
        for (Button* link : {&dragonButton, &minotaurButton, &escortButton, &towerButton})
            click(*link, [link] { TaskUtil::exeStr(link->name); });
        for (const auto& child : stationBox.children()) {
            auto* button = dynamic_cast<Button*>(child.get());
            int32_t station = button ? Value(button->name).i() : 0;
            if (station) addStation(*button, station);
        }
    }

private:
    // The level that a player needs for the scene of a station.
    static int32_t levelOf(int32_t station) {
        int32_t scene = table("post")[station]["scene"][0].i();
        return table("scene")[scene].i("lvl");
    }
    void addStation(Button& button, int32_t station) {
        click(button, [station] { session<FlyControl>().chuansong(station); });
        follow(button, [station] { return reachLvl(levelOf(station), Silently); }).tell([shown = &button](bool isOpen) {
            shown->gray(!isOpen);
        });
        showLevel(button, levelOf(station));
    }
    // Writes the needed level between the brackets of the button's label.
    static void showLevel(Button& button, int32_t level) {
        std::string label = button.label();
        size_t open = label.find('('), close = label.rfind(')');
        bool hasBrackets = open < close && close != label.npos;
        if (level && hasBrackets) button.label(label.substr(0, open + 1) + zhuanHuan(level) + label.substr(close));
    }
};

const Registered<NpcCsView> npcCsView;

}  // namespace
