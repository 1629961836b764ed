// Checks all layouts, all windows and all other screens of the game. The tests find new screens themselves, so no
// feature has to add its screens here.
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
    // Sixteen screens are shown side by side in one picture, each small and with its name above it.
    static constexpr int columns = 4, rows = 4;
    static constexpr double cellWidth = 1280.0 / columns, cellHeight = 720.0 / rows, nameHeight = 16, gap = 6;
    int viewsInPicture = 0, pictures = 0;

    PackageScreens() { session<MapData>().currSceneId = Map_1v1; }  // its map is a plain picture
    void addToPicture(UIBase3D& view, const std::string& name) {
        // Some parts of a view lie above its upper edge.
        double heightAbove = 0;
        for (const auto& child : view.children())
            if (child->visible()) heightAbove = std::max(heightAbove, -child->y());

        double widthScale = (cellWidth - gap) / view.width();
        double heightScale = (cellHeight - nameHeight - gap) / (view.height() + heightAbove);
        double scale = std::min({widthScale, heightScale, 1.0});
        double x = viewsInPicture % columns * cellWidth, y = viewsInPicture / columns * cellHeight;
        view.scale(scale);
        view.setPosition(x, y + nameHeight + heightAbove * scale);
        screen.addChild(view.self());

        auto& label = screen.add<Label>();
        label.size(12);
        label.text(name);
        label.setPosition(x, y);
        if (++viewsInPicture == columns * rows) endPicture();
    }
    void endPicture() {
        if (!viewsInPicture) return;
        frame(2);
        keepPicture("layouts" + std::to_string(++pictures));
        screen.removeAllChild();
        viewsInPicture = 0;
    }
    static void check(const UIBase3D& view, const std::string& name) {
        for (const std::string& blemish : blemishes(view)) ADD_FAILURE() << name << ": " << blemish;
    }
    static void checkLists(UIBase3D& view, const std::string& name) {
        for (const std::string& list : listsThatEndTooEarly(view)) ADD_FAILURE() << name << ": " << list;
    }
};

// Makes a window from each layout, fills it with samples, and checks its size, its texts and its lists.
TEST_F(PackageScreens, EveryLayoutIsWhole) {
    auto layouts = readLayoutPack(readFile(inBuild("package/assets/ui_xml.dat")).value()).value();
    for (const auto& [path, document] : layouts) {
        constexpr std::string_view folder = "test/", extension = ".xml";
        std::string name = path.substr(folder.size(), path.size() - folder.size() - extension.size());
        auto view = make<Dialog>(name);
        EXPECT_TRUE(view->width() > 0 && view->height() > 0) << name << " has no size";
        EXPECT_TRUE(view->width() <= 1280 && view->height() <= 720) << name << " is larger than the screen";
        fillWithSamples(*view);
        check(*view, name);
        showFirstInTurn(*view);
        addToPicture(*view, name);
        checkLists(*make<Dialog>(name), name);
    }
    endPicture();
}

// Opens every window of the game, also those for which a new player's level is too low.
TEST_F(PackageScreens, EveryPanelShows) {
    App::init({});
    // These windows are left out, because they can't be opened alone: a tab of another window, the countdown of a
    // dungeon floor, the contents of a chest, and windows that exist only while there is a gift, a special offer or a
    // wheel.
    constexpr std::string_view exceptions[] = {"heji", "daojishi", "CangbaotuAward", "dayGift", "temai", "zhuanpan"};
    for (const PanelKey& panel : panels()) {
        auto window = std::dynamic_pointer_cast<Dialog>(hold(panel.view.make()));
        if (!window || std::ranges::count(exceptions, panel.key)) continue;
        window->name = panel.key;
        window->show();
        frame(3);
        if (!window->isPopup()) frame(70);  // the result of a fight waits until the loot has fallen to the ground
        EXPECT_TRUE(window->isPopup()) << panel.key;
        check(*window, window->name);
        keepPicture("panel " + window->name);
        window->close();
        window->removeSelf();  // some windows don't close before the player has answered, and would cover the next one
        checkLists(*window, window->name);
    }
}

// A `Screen<T>` uses a class of another file by its name, see script/Screen.h. A class with this name must exist, and
// it must be derived from T. screens() lists the names. Creating a screen can add further names to it, so the loop
// reads its size each time.
TEST_F(PackageScreens, EveryScreenThatAnotherFileAsksForIsThere) {
    myself().faction = myself().gender = 1;
    for (size_t i = 0; i < screens().size(); ++i) {
        const ScreenName& screenName = screens()[i];
        EXPECT_TRUE(screenName.fits(runScript(screenName.name).get())) << screenName.name;
    }
}

}  // namespace
