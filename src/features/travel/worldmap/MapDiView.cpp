#include "map_diUI.h"
#include "screens/widgets/TabPane.h"

namespace {

// The map of the scene, and the stations from which one travels.
struct MapDiView : map_diUI {
    TabPane& tab = add<TabPane>();

    MapDiView() {
        tab.setPosition(20, 74);
        tab.additem(but_juese, "MaxmapView");
        tab.additem(but_jn, "NpcCsView");
    }
    void opened() override { tab.setindex(index, true); }
};

const Registered<MapDiView> worldmap("worldmap");

}  // namespace
