#include "map_diUI.h"
#include "screens/widgets/TabPane.h"

namespace {

// The window of the map, with a tab for the present scene and one for the stations from which the player can travel.
struct MapDiView : map_diUI {
    TabPane& tab = add<TabPane>();

    MapDiView() {
        tab.setPosition(20, 74);
        tab.additem(mapTab, "MaxmapView");
        tab.additem(stationsTab, "NpcCsView");
    }
    void opened() override { tab.setindex(index, true); }
};

const Registered<MapDiView> worldmap("worldmap");

}  // namespace
