// Whatever features bring along: all layout documents and all panels, as soon as they exist.
#include "arrangement.h"
#include "clone.h"
#include "engine/io/UiPack.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "kit.h"
#include "script/Screen.h"
#include "velm/App.h"
#include "velm/Dialog.h"
#include "velm/Label.h"
#include "world/map/MapData.h"

namespace {

struct PackageScreens : Kit {
    // Small pictures of many screens, one beside the other, with their names.
    static constexpr int columns = 4, rows = 4;
    static constexpr double cellWidth = 1280.0 / columns, cellHeight = 720.0 / rows, nameHeight = 16;
    int placed = 0, sheets = 0;

    PackageScreens() { session<MapData>().currSceneId = Map_1v1; }  // it has a picture, and no marks
    void put(UIBase3D& view, const std::string& name) {
        double above = 0;  // some parts pop up over the screen's own place
        for (const auto& child : view.children())
            if (child->visible()) above = std::max(above, -child->y());
        double x = placed % columns * cellWidth, y = placed / columns * cellHeight, height = view.height() + above;
        double scale = std::min({(cellWidth - 6) / view.width(), (cellHeight - nameHeight - 6) / height, 1.0});
        view.scale(scale);
        view.setPosition(x, y + nameHeight + above * scale);
        screen.addChild(view.self());
        auto& label = screen.add<Label>();
        label.size(12);
        label.text(name);
        label.setPosition(x, y);
        if (++placed == columns * rows) endSheet();
    }
    void endSheet() {
        if (!placed) return;
        frame(2);
        keepPicture("layouts" + std::to_string(++sheets));
        screen.removeAllChild();
        placed = 0;
    }
    static void check(const UIBase3D& view, const std::string& name) {
        for (const std::string& blemish : blemishes(view)) ADD_FAILURE() << name << ": " << blemish;
    }
    static void checkLists(UIBase3D& view, const std::string& name) {
        for (const std::string& list : listsThatEndTooEarly(view)) ADD_FAILURE() << name << ": " << list;
    }
};

TEST_F(PackageScreens, EveryLayoutIsWhole) {
    auto layouts = readLayoutPack(readFile(inBuild("package/assets/ui_xml.dat")).value()).value();
    for (const auto& [path, document] : layouts) {
        std::string name = path.substr(5, path.size() - 9);
        auto view = make<Dialog>(name);
        EXPECT_TRUE(view->width() > 0 && view->height() > 0) << name << " has no size";
        EXPECT_TRUE(view->width() <= 1280 && view->height() <= 720) << name << " is larger than the screen";
        fillWithSamples(*view);
        check(*view, name);
        showFirstInTurn(*view);
        put(*view, name);
        checkLists(*make<Dialog>(name), name);
    }
    endSheet();
}

// Also those that a new player may not open yet.
TEST_F(PackageScreens, EveryPanelShows) {
    App::init({});
    // One is a tab of another window, one tells of a floor that is over, one of what a chest has given, and the others
    // are there as long as their gift or their wheel is.
    constexpr std::string_view others[] = {"heji", "daojishi", "CangbaotuAward", "dayGift", "temai", "zhuanpan"};
    for (const PanelKey& panel : panels()) {
        auto window = std::dynamic_pointer_cast<Dialog>(hold(panel.view.make()));
        if (!window || std::ranges::count(others, panel.key)) continue;
        window->name = panel.key;
        window->show();
        frame(3);
        if (!window->isPopup()) frame(70);  // how a fight ended is told when its spoils have fallen
        EXPECT_TRUE(window->isPopup()) << panel.key;
        check(*window, window->name);
        keepPicture("panel " + window->name);
        window->close();
        window->removeSelf();  // some stay until they are answered, and others wait for their place
        checkLists(*window, window->name);
    }
}

// Pages name others in turn, so the list grows while they are made.
TEST_F(PackageScreens, EveryScreenThatAnotherFileAsksForIsThere) {
    myself().faction = myself().gender = 1;
    for (size_t i = 0; i < screens().size(); ++i) {
        const ScreenName& asked = screens()[i];
        EXPECT_TRUE(asked.fits(runScript(asked.name).get())) << asked.name;
    }
}

}  // namespace
