#include "features/travel/worldmap/MaxmapView.h"
#include "map_diUI.h"
#include "screens/panels/MenuParams.h"
#include "screens/widgets/TabPane.h"

namespace {

// The map of the scene, and the stations from which one travels.
struct MapDiView : map_diUI {
    TabPane& tab = add<TabPane>();

    MapDiView() {
        tab.setPosition(20, 74);
        tab.additem<MaxmapView>(but_juese);
        stations_ = std::dynamic_pointer_cast<UIBase3D>(runScriptOrNothing("NpcCsView"));
        if (stations_) tab.additem(but_jn, *stations_);
        but_jn.visible(stations_ != nullptr);
    }
    void show() override {
        map_diUI::show();
        tab.setindex(index, true);
    }

private:
    static std::shared_ptr<Owner> runScriptOrNothing(std::string_view name) {
        return findClass(name) ? runScript(name) : nullptr;
    }
    std::shared_ptr<UIBase3D> stations_;
};

const Registered<MapDiView> worldmap(MenuParams::Maxmap);

}  // namespace
