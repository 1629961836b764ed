// The main screen, over the world.
#include "arrangement.h"
#include "combat/events.h"
#include "combat/FightConfig.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "kit.h"
#include "mobile_zhukong_btnUI.h"
#include "screens/panels/rules.h"
#include "screens/widgets/AddTishi.h"
#include "session/hud/events.h"
#include "session/hud/HudModes.h"
#include "session/hud/menuButtons.h"
#include "session/hud/MinMap3d.h"
#include "session/hud/NewYouShangView.h"
#include "velm/Image.h"
#include "world/entities/ThingSprite.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/replication/events.h"
#include "world/WarVar.h"
#include "zhukongUI.h"

#include <set>

namespace {

constexpr const char* parts[] = {"MZhuKong3D", "BagOpenView", "MinMap3d", "NewYouShangView", "MRoleView3D"};

struct PackageHud : Kit {
    explicit PackageHud(int width = 1280, std::initializer_list<std::string_view> tables = {})
        : Kit(width, 720, tables) {
        PlayerData& me = myself();
        me.nickname = "云中剑";
        me.lvl = 16;
        me.faction = me.gender = 1;
        me.zhandou = 12860;
        me.vip = 3;
        me.hp = 3440;
        me.maxhp = 4000;
        me.mp = 840;
        me.maxmp = 1200;
        me.exp = 633;
        me.maxexp = 1000;
        screen.add<Image>("png.denglu.beijing").mouseEnabled = false;
        for (const char* name : parts) screen.addChild(dynamic_cast<Node3D&>(*session().getInstanceScript(name)));
        screen.addChild(session<HudModes>());
        SendEvent(Events::minmapChangeid, 10100);
        isSeen = false;  // but for the pictures
        seconds(1);
    }
    void look(const char* name) {
        isSeen = true;
        frame();
        for (const std::string& blemish : blemishes(screen)) ADD_FAILURE() << name << ": " << blemish;
        keepPicture(name);
        isSeen = false;
    }
    static zhukongUI& panel() { return dynamic_cast<zhukongUI&>(*session().getInstanceScript("MZhuKong3D")); }
    static UIBase3D& button(const char* name) { return *panel().menuBar.getComp(name); }
};
struct PackageHudWide : PackageHud {
    PackageHudWide() : PackageHud(1600) {}
};
struct PackageHudBare : PackageHud {
    PackageHudBare() : PackageHud(1280, {"mmp", "scene", "title"}) {}
};

TEST_F(PackageHud, Looks) {
    look("hud");
    tap(panel().rightArrowButton);
    session<MinMap3d>().showRightView(true);
    seconds(1);
    look("hud_menu");
}
TEST_F(PackageHudWide, Looks) { look("hud_wide"); }

// Features come one by one, and the main screen is there from the start.
TEST_F(PackageHudBare, StandsWithTheLeastTables) {
    EXPECT_TRUE(panel().scene());
    tap(panel().rightArrowButton);
    seconds(1);
    EXPECT_TRUE(panel().menuBar.scene());
    tap(panel().menuBar.equipmentButton);
}

// Which parts are seen, as one letter each: portrait, skills, minimap, bag, chat, activities, goal, tracker, panel.
TEST(Hud, PartsStepAsideForWhatGoesOn) {
    struct {
        const char* what;
        HudMode mode;
        const char* seen;
    } cases[] = {
        {"nothing", {}, "PSMBCAGTO"},
        {"a window", {.panel = true}, "T"},
        {"a window in another edition", {.panel = true, .mapStays = true}, "MT"},
        {"the menu", {.menu = true, .noChat = true}, "PMBAGTO"},
        {"a package's own chat", {.noChat = true}, "PSMBAGTO"},
        {"the player's own wish", {.isJingJian = true}, "PSMB"},
        {"that, and a window", {.panel = true, .isJingJian = true}, "PSMB"},
        {"that, and the menu", {.menu = true, .isJingJian = true}, "PSMB"},
        {"a dungeon", {.isIntoFuBen = true}, "SMB"},
        {"a dungeon with a window", {.panel = true, .isIntoFuBen = true}, "SMB"},
        {"a battle", {.noActivities = true}, "PSMBCGTO"},
        {"somebody chosen", {.target = true}, "PSMBCATO"},
        {"a battle with a window", {.panel = true, .noActivities = true}, "T"},
        {"the menu under a window", {.panel = true, .menu = true}, "T"},
        {"a package's own portrait", {.hidden = 1}, "SMBCAGTO"},
    };
    for (const auto& [what, mode, seen] : cases) {
        std::string shown;
        for (size_t i = 0; i < mode.shown().size(); ++i)
            if (mode.shown()[i]) shown += "PSMBCAGTO"[i];
        EXPECT_EQ(shown, seen) << what;
    }
}

TEST_F(PackageHud, AScriptPutsTheMainPanelAwayAndBack) {
    for (bool on : {false, true}) {
        SendEvent(Events::mobile_zhukong_visible, on);
        seconds(1);
        EXPECT_EQ(panel().visible(), on);
    }
}

TEST_F(PackageHud, TheGlobeShowsLifeAndMana) {
    struct {
        int64_t hp, maxhp;
        const char* text;
    } cases[] = {{3440, 4000, "86%"}, {5000, 4000, "100%"}, {0, 4000, "0%"}, {10, 0, "0%"}, {3999, 4000, "99%"}};
    for (const auto& [hp, maxhp, text] : cases) {
        myself().hp = hp;
        myself().maxhp = maxhp;
        SendEvent(Events::playerhpmpchange);
        EXPECT_EQ(panel().lifeLabel.text(), text);
    }
}

// Gains, a level and another gain, all while the bar still moves: it runs over the end and on to where he is now. What
// he gained before counts for the level that he had.
TEST_F(PackageHud, ExperienceRunsOverTheEndToTheNextLevel) {
    auto& bar = panel().expBar;
    EXPECT_DOUBLE_EQ(bar.value(), .633);
    auto gain = [](int64_t exp, bool isLevel) {
        myself().exp = exp;
        SendEvent(Events::playerexpchange, isLevel);
    };
    gain(800, false);
    gain(900, false);
    myself().maxexp = 2000;
    gain(50, true);
    gain(200, false);
    seconds(2.2);
    EXPECT_GT(bar.value(), .89);
    seconds(1);
    EXPECT_LT(bar.value(), .3);
    seconds(2);
    EXPECT_DOUBLE_EQ(bar.value(), .1);
    for (int64_t exp : {300, 400, 500, 600, 700}) gain(exp, false);
    seconds(2.2);
    EXPECT_DOUBLE_EQ(bar.value(), .35) << "however many he has struck down";
}

TEST_F(PackageHud, TheMenuClosesByItselfAndForATapOnTheWorld) {
    auto isOpen = [&] { return panel().menuBar.scene() != nullptr; };
    EXPECT_FALSE(isOpen());
    tap(panel().rightArrowButton);
    seconds(9);
    EXPECT_TRUE(isOpen());
    tap(panel().menuBar.socialButton);
    seconds(9);
    EXPECT_TRUE(isOpen()) << "who uses it keeps it open";
    seconds(2);
    EXPECT_FALSE(isOpen());
}

// Also those that two rows of the table list.
TEST_F(PackageHud, TheMenusButtonsStandSideBySide) {
    myself().lvl = 60;
    seconds(.5);
    std::set<double> first;
    for (const UIBase3D* row :
         std::initializer_list<const UIBase3D*>{&panel().equipmentRow, &panel().growthRow, &panel().socialRow}) {
        std::set<double> places;
        for (const auto& part : row->children())
            if (auto* button = dynamic_cast<UIButton*>(part.get())) places.insert(button->x());
        ASSERT_GT(places.size(), 2u);
        double step = *std::next(places.begin()) - *places.begin();
        EXPECT_EQ(*places.rbegin() - *places.begin(), step * static_cast<double>(places.size() - 1));
        first.insert(*places.begin());
    }
    EXPECT_EQ(first.size(), 1u) << "one row begins with a gap";
}

TEST_F(PackageHud, WhomOneFightsIsWhatTheServerSays) {
    auto& button = panel().fightModeButton;
    EXPECT_EQ(button.label(), "和平模式");
    tap(button);
    seconds(.1);
    auto* menu = static_cast<View*>(dialogs.getTopBox().getChildAt(dialogs.getTopBox().numChildren() - 1));
    tap(*menu->getComp("but_2"));
    EXPECT_EQ(button.label(), "和平模式") << "not before the server agrees";
    EXPECT_FALSE(menu->parent());
    SendEvent(Events::player_fightstate, 1);
    EXPECT_EQ(button.label(), "全体模式");
}

TEST_F(PackageHud, WhoStrikesAPlayerInPeaceIsToldOnce) {
    session<MapData>().currSceneId = 10100;
    auto other = std::make_shared<UsData>();
    other->kind = AnKind::USER;
    other->id = 2;
    other->hp = 10;
    session<ThingSprite>().addUser(other);
    session<FightConfig>().selectID(2);
    int before = panel().numChildren();
    SendEvent(Events::showpktishi);
    EXPECT_EQ(panel().numChildren(), before + 1);
    look("hud_peace");
    tap(panel().fightModeButton);
    EXPECT_EQ(panel().numChildren(), before);
    SendEvent(Events::showpktishi);
    EXPECT_EQ(panel().numChildren(), before);
}

TEST_F(PackageHud, TheActivityBarFoldsToWhatAlwaysStays) {
    auto& bar = session<NewYouShangView>();
    session<MinMap3d>().showRightView(true);
    int all = bar.numChildren();
    session<MinMap3d>().showRightView(false);
    EXPECT_LE(bar.numChildren(), all);
    EXPECT_TRUE(bar.isHaveOpenBut("beibao", Aloud)) << "no button leads there";
    EXPECT_FALSE(bar.buttonOver("beibao"));
}

// A feature of the test's own, behind a button that the game has: no event says that something waits there.
bool isRanked = false;
const RedDot ranked("paihangbang", [] { return isRanked; });

TEST_F(PackageHud, ADotNeedsNothingButItsRow) {
    for (bool on : {true, false, true}) {
        isRanked = on;
        seconds(.5);
        EXPECT_EQ(hasTarget(button("btn_ph")), on);
    }
}

// Its part of the layout with its picture, and for those in the rows the level from which on it is there.
TEST_F(PackageHud, EachButtonOfTheMenuIsWhole) {
    View* homes[] = {&panel().equipmentRow, &panel().growthRow, &panel().socialRow, &panel().menuBar};
    for (const MenuButton& entry : menuButtons) {
        auto* part = dynamic_cast<UIButton*>(homes[entry.row]->getComp(entry.name));
        ASSERT_TRUE(part) << entry.name << " stands in no layout";
        EXPECT_GT(part->width(), 0) << entry.name << " has no picture";
        bool isListed = any(table("newdialog").fields(), [&](const Value::Field& row) {
            return row.value.s("exe") == entry.name && row.value.i("type") == 1;
        });
        EXPECT_TRUE(isListed || entry.row == MenuButton::Main) << entry.name << " has no row in newdialog";
    }
}

TEST_F(PackageHud, CampsLastUntilTheNextListAndTheNextScene) {
    auto& war = session<WarVar>();
    myself().id = 7;
    session<MapData>().currSceneId = MAP_BENZHEN;
    war.setCamps({{7, 2}, {8, 2}, {9, 1}});
    EXPECT_TRUE(war.inMyCamp(8) && !war.inMyCamp(9) && war.getCamp(10) == 0);
    war.setCamps({{9, 2}});
    EXPECT_EQ(war.getCamp(8), 0);
    EXPECT_EQ(war.myCamp, 2) << "a list without him says nothing of him";
    SendEvent(Events::mapChange, MapUtil::here());
    EXPECT_EQ(war.myCamp, 2) << "he only stands elsewhere";
    SendEvent(Events::mapChange, MAP_CAMP);
    EXPECT_EQ(war.myCamp, 0);
    session<MapData>().currSceneId = MAP_CAMP;
    war.setCamps({{7, 2}, {8, 2}});
    EXPECT_EQ(war.getCamp(8), 0) << "the list comes late, and nobody fights in the town";
}

}  // namespace
