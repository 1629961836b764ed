// The main screen of the game, which lies over the scene: portrait, skills, minimap, menus.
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

// The main panel with the skills and the menu, the button of the bag, the minimap, the activity bar, and the portrait.
constexpr const char* parts[] = {"MZhuKong3D", "BagOpenView", "MinMap3d", "NewYouShangView", "MRoleView3D"};

// The main screen of a player of level 16.
struct PackageHud : Kit {
    static constexpr int32_t village = 10100;  // a scene

    explicit PackageHud(int width = 1280, std::initializer_list<std::string_view> tables = {})
        : Kit(width, 720, tables) {
        PlayerData& player = myself();
        player.nickname = "云中剑";
        player.lvl = 16;
        player.faction = player.gender = 1;
        player.zhandou = 12860;
        player.vip = 3;
        player.hp = 3440;
        player.maxhp = 4000;
        player.mp = 840;
        player.maxmp = 1200;
        player.exp = 633;
        player.maxexp = 1000;
        screen.add<Image>("png.denglu.beijing").mouseEnabled = false;  // a picture in place of the scene
        for (const char* name : parts) screen.addChild(dynamic_cast<Node3D&>(*session().getInstanceScript(name)));
        screen.addChild(session<HudModes>());
        SendEvent(Events::minmapChangeid, village);
        isSeen = false;  // saves time: frames are drawn only for the pictures
        seconds(1);
    }
    // Reports texts without enough room and parts that overlap, and keeps a picture for a person to look at.
    void checkLook(const char* pictureName) {
        isSeen = true;
        frame();
        for (const std::string& blemish : blemishes(screen)) ADD_FAILURE() << pictureName << ": " << blemish;
        keepPicture(pictureName);
        isSeen = false;
    }
    static zhukongUI& panel() { return dynamic_cast<zhukongUI&>(*session().getInstanceScript("MZhuKong3D")); }
    static UIBase3D& button(const char* name) { return *panel().menuBar.getComp(name); }
};
// The main screen on a wide display.
struct PackageHudWide : PackageHud {
    PackageHudWide() : PackageHud(1600) {}
};
// The main screen with only three tables of the demo world.
struct PackageHudBare : PackageHud {
    PackageHudBare() : PackageHud(1280, {"mmp", "scene", "title"}) {}
};

TEST_F(PackageHud, Looks) {
    checkLook("hud");
    tap(panel().rightArrowButton);
    session<MinMap3d>().showRightView(true);
    seconds(1);
    checkLook("hud_menu");
}
TEST_F(PackageHudWide, Looks) { checkLook("hud_wide"); }

// A package may lack the tables of many features. The main screen must work nevertheless.
TEST_F(PackageHudBare, StandsWithTheLeastTables) {
    EXPECT_TRUE(panel().scene());
    tap(panel().rightArrowButton);
    seconds(1);
    EXPECT_TRUE(panel().menuBar.scene());
    tap(panel().menuBar.equipmentButton);
}

// In some situations a part of the main screen is hidden. The visible parts are written as one letter each: portrait,
// skills, minimap, bag, chat, activities, goal, tracker, and O for the main panel.
TEST(Hud, PartsAreHiddenInSomeSituations) {
    constexpr std::string_view letters = "PSMBCAGTO";
    struct {
        const char* situation;
        HudMode mode;
        const char* visibleParts;
    } cases[] = {
        {"nothing", {}, "PSMBCAGTO"},
        {"a window", {.panel = true}, "T"},
        {"a window in another edition", {.panel = true, .mapStays = true}, "MT"},
        {"the menu", {.menu = true, .noChat = true}, "PMBAGTO"},
        {"a package's own chat", {.noChat = true}, "PSMBAGTO"},
        {"the clear-screen mode that a player can choose", {.isJingJian = true}, "PSMB"},
        {"the clear-screen mode and a window", {.panel = true, .isJingJian = true}, "PSMB"},
        {"the clear-screen mode and the menu", {.menu = true, .isJingJian = true}, "PSMB"},
        {"a dungeon", {.isIntoFuBen = true}, "SMB"},
        {"a dungeon with a window", {.panel = true, .isIntoFuBen = true}, "SMB"},
        {"a battle", {.noActivities = true}, "PSMBCGTO"},
        {"a selected target", {.target = true}, "PSMBCATO"},
        {"a battle with a window", {.panel = true, .noActivities = true}, "T"},
        {"the menu under a window", {.panel = true, .menu = true}, "T"},
        {"a package's own portrait", {.hidden = 1}, "SMBCAGTO"},
    };
    for (const auto& [situation, mode, expectedParts] : cases) {
        std::string visibleParts;
        for (size_t i = 0; i < mode.shown().size(); ++i)
            if (mode.shown()[i]) visibleParts += letters[i];
        EXPECT_EQ(visibleParts, expectedParts) << situation;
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

// The bar of the experience moves slowly. The player gains experience, reaches a new level and gains some more, all
// while the bar is still moving. Then it moves up to the end of the old level, and from the beginning of the new one to
// the present value.
TEST_F(PackageHud, ExperienceRunsOverTheEndToTheNextLevel) {
    auto& bar = panel().expBar;
    EXPECT_DOUBLE_EQ(bar.value(), .633);
    auto setExperience = [](int64_t experience, bool isNewLevel) {
        myself().exp = experience;
        SendEvent(Events::playerexpchange, isNewLevel);
    };
    setExperience(800, false);
    setExperience(900, false);
    myself().maxexp = 2000;
    setExperience(50, true);
    setExperience(200, false);
    seconds(2.2);
    EXPECT_GT(bar.value(), .89) << "still in the old level";
    seconds(1);
    EXPECT_LT(bar.value(), .3) << "in the new level";
    seconds(2);
    EXPECT_DOUBLE_EQ(bar.value(), .1);

    for (int64_t experience : {300, 400, 500, 600, 700}) setExperience(experience, false);
    seconds(2.2);
    EXPECT_DOUBLE_EQ(bar.value(), .35) << "several gains take no longer than one";
}

// The menu is open for ten seconds. Each tap on it begins the ten seconds anew.
TEST_F(PackageHud, TheMenuClosesByItselfAndForATapOnTheWorld) {
    auto isOpen = [&] { return panel().menuBar.scene() != nullptr; };
    EXPECT_FALSE(isOpen());
    tap(panel().rightArrowButton);
    seconds(9);
    EXPECT_TRUE(isOpen());
    tap(panel().menuBar.socialButton);
    seconds(9);
    EXPECT_TRUE(isOpen()) << "nine seconds after the last tap";
    seconds(2);
    EXPECT_FALSE(isOpen());
}

// The buttons in a row of the menu have equal distances, without gaps for missing buttons. All rows begin at the same
// x.
TEST_F(PackageHud, TheMenusButtonsStandSideBySide) {
    myself().lvl = 60;
    seconds(.5);
    const UIBase3D* rows[] = {&panel().equipmentRow, &panel().growthRow, &panel().socialRow};
    std::set<double> rowStarts;
    for (const UIBase3D* row : rows) {
        std::set<double> positions;  // a set, because the table lists some buttons twice
        for (const auto& part : row->children())
            if (auto* button = dynamic_cast<UIButton*>(part.get())) positions.insert(button->x());
        ASSERT_GT(positions.size(), 2u);
        double first = *positions.begin(), second = *std::next(positions.begin()), last = *positions.rbegin();
        EXPECT_EQ(last - first, (second - first) * static_cast<double>(positions.size() - 1));
        rowStarts.insert(first);
    }
    EXPECT_EQ(rowStarts.size(), 1u);
}

// The player chooses the fight mode (PK mode) in a menu. The button shows the new mode only when the server has
// confirmed it.
TEST_F(PackageHud, TheFightModeChangesWhenTheServerConfirmsIt) {
    const std::string peace = "和平模式", everybody = "全体模式";
    auto& button = panel().fightModeButton;
    EXPECT_EQ(button.label(), peace);
    tap(button);
    seconds(.1);
    Node3D& windows = dialogs.getTopBox();
    auto* menu = static_cast<View*>(windows.getChildAt(windows.numChildren() - 1));
    tap(*menu->getComp("but_2"));  // the mode "everybody"
    EXPECT_EQ(button.label(), peace);
    EXPECT_FALSE(menu->parent()) << "the menu is closed";
    SendEvent(Events::player_fightstate, 1);
    EXPECT_EQ(button.label(), everybody);
}

// A player attacks another one in the peaceful mode, which has no effect. An arrow points to the button of the fight
// mode until he has tapped it. It isn't shown again afterwards.
TEST_F(PackageHud, AnArrowPointsToTheFightModeOnce) {
    session<MapData>().currSceneId = village;
    auto other = std::make_shared<UsData>();
    other->kind = AnKind::USER;
    other->id = 2;
    other->hp = 10;
    session<ThingSprite>().addUser(other);
    session<FightConfig>().selectID(2);
    int partsWithoutArrow = panel().numChildren();
    SendEvent(Events::showpktishi);
    EXPECT_EQ(panel().numChildren(), partsWithoutArrow + 1);
    checkLook("hud_peace");
    tap(panel().fightModeButton);
    EXPECT_EQ(panel().numChildren(), partsWithoutArrow);
    SendEvent(Events::showpktishi);
    EXPECT_EQ(panel().numChildren(), partsWithoutArrow);
}

// A button beside the minimap hides most buttons of the activity bar. isHaveOpenBut() says whether the player can open
// a window already. For a window without a button in the bar, such as the bag, the result is true.
TEST_F(PackageHud, TheActivityBarFoldsToWhatAlwaysStays) {
    auto& bar = session<NewYouShangView>();
    session<MinMap3d>().showRightView(true);
    int allButtons = bar.numChildren();
    session<MinMap3d>().showRightView(false);
    EXPECT_LE(bar.numChildren(), allButtons);
    EXPECT_TRUE(bar.isHaveOpenBut("beibao", Aloud));
    EXPECT_FALSE(bar.buttonOver("beibao"));
}

// Shows a red dot on the button of the rankings while this variable is true.
bool isDotWanted = false;
const RedDot rankingsDot("paihangbang", [] { return isDotWanted; });

// A feature declares a RedDot with a function that says whether the dot is shown. The main screen calls this function
// again and again, so the feature needn't send an event.
TEST_F(PackageHud, ARedDotFollowsItsRule) {
    for (bool isWanted : {true, false, true}) {
        isDotWanted = isWanted;
        seconds(.5);
        EXPECT_EQ(hasTarget(button("btn_ph")), isWanted);
    }
}

// Each button of the menu has a part with a picture in the layout of its row. The table "newdialog" must say from which
// level on it is shown, except for buttons in the main bar.
TEST_F(PackageHud, EachButtonOfTheMenuIsWhole) {
    View* layouts[] = {&panel().equipmentRow, &panel().growthRow, &panel().socialRow, &panel().menuBar};
    for (const MenuButton& entry : menuButtons) {
        auto* button = dynamic_cast<UIButton*>(layouts[entry.row]->getComp(entry.name));
        ASSERT_TRUE(button) << entry.name << " is in no layout";
        EXPECT_GT(button->width(), 0) << entry.name << " has no picture";
        bool isListed = any(table("newdialog").fields(), [&](const Value::Field& row) {
            return row.value.s("exe") == entry.name && row.value.i("type") == 1;
        });
        EXPECT_TRUE(isListed || entry.row == MenuButton::Main) << entry.name << " has no row in newdialog";
    }
}

// In some battles the server sends lists that say which player belongs to which camp.
TEST_F(PackageHud, CampsLastUntilTheNextListAndTheNextScene) {
    constexpr int64_t own = 7, comrade = 8, enemy = 9, unknownPlayer = 10;
    auto& war = session<WarVar>();
    myself().id = own;
    session<MapData>().currSceneId = MAP_BENZHEN;
    war.setCamps({{own, 2}, {comrade, 2}, {enemy, 1}});
    EXPECT_TRUE(war.inMyCamp(comrade));
    EXPECT_FALSE(war.inMyCamp(enemy));
    EXPECT_EQ(war.getCamp(unknownPlayer), 0);

    war.setCamps({{enemy, 2}});
    EXPECT_EQ(war.getCamp(comrade), 0);
    EXPECT_EQ(war.myCamp, 2) << "a list without the player himself doesn't change his camp";

    SendEvent(Events::mapChange, MapUtil::here());
    EXPECT_EQ(war.myCamp, 2) << "the player was only moved within the scene";
    SendEvent(Events::mapChange, MAP_CAMP);
    EXPECT_EQ(war.myCamp, 0);
    session<MapData>().currSceneId = MAP_CAMP;
    war.setCamps({{own, 2}, {comrade, 2}});
    EXPECT_EQ(war.getCamp(comrade), 0) << "a list that arrives after the battle is ignored";
}

}  // namespace
