/*
 * Runs the scene's figures in the demo village and checks where they stand, how long they walk,
 * when they are seen or deleted, and which names and models they show. The fixture loads the
 * package's definitions and the map first, then fills in the player's record and makes a figure
 * from it. The tests then play the server: they hand records and paths to ThingSprite, run frames
 * where time must pass, and look at the result. Figures are found again by their id, so a test
 * that uses an id twice replaces the former figure.
 */
#include "animations/AnConst.h"
#include "animations/AnmationdataManger.h"
#include "base/clock.h"
#include "clone.h"
#include "config/Config.h"
#include "config/ServerConfig.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "kit.h"
#include "world/entities/SceneEffect.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/map/MapUtil.h"

namespace {

constexpr Cell middleOfVillage{21, 19};

// The village of the demo world, with the player in its middle.
struct PackageScene : Kit {
    static constexpr int32_t village = 10100, wood = 10110;

    // The order matters: the player's record gets its id and cell before the figure is made from
    // it, and the map is entered before that. A failed assertion in enter() doesn't stop this
    // constructor, but GoogleTest then skips the test body.
    PackageScene() : Kit(320, 180) {
        Folders::find(inBuild("package"), root + "/storage");
        ServerConfig::res = ServerConfig::icon = ServerConfig::player = "";
        Config::pngPathName = "png_m";
        UrlManager::init();
        Definitions::onResCompleteHandlerOBJ(readFile(inBuild("package/assets/config/res.dat")).value());
        enter(village);
        PlayerData& own = myself();
        own.id = 100001;
        own.nickname = "云中剑";
        own.gender = 1;
        own.hp = 100;
        own.lvl = 10;
        own.px = middleOfVillage.x;
        own.py = middleOfVillage.y;
        // This pointer shares the ownership of UserData but points to the player's record. An
        // ordinary shared_ptr made from &own would try to delete a record that it doesn't own.
        things.addThing(make<User>(std::shared_ptr<UsData>(session<UserData>().shared_from_this(), &own)));
        frame();
    }
    // Runs before the destructor of Kit, so the animation data is disposed of while the kit still
    // exists.
    ~PackageScene() override { AnmationdataManger::dispose(); }

    // Changes just the scene's number and its map of paths. The figures stay until sceneChanged()
    // is called. The return type must be void because ASSERT_TRUE leaves the function with a plain
    // return; the calling test goes on after a failure.
    void enter(int32_t scene) {
        auto& map = session<MapData>();
        map.currSceneId = scene;
        ASSERT_TRUE(map.setPathDataBa(table("mmp")["s" + std::to_string(scene) + ".mmp"].view()));
    }
    // A figure as the server describes it.
    template <class Data = AnData>
    std::shared_ptr<Data> record(AnKind::Kind kind, int64_t id, Cell cell = middleOfVillage) {
        auto data = std::make_shared<Data>();
        data->kind = kind;
        data->id = id;
        data->hp = 1;
        data->gender = 1;
        // The cast keeps 16 bits, so a cell's coordinates must not exceed 32767.
        data->px = static_cast<int16_t>(cell.x);
        data->py = static_cast<int16_t>(cell.y);
        return data;
    }
    // The reference is valid only as long as the figure lives. It dangles once the figure has been
    // deleted, for example after it was replaced and has faded out.
    Animal& monster(int64_t id, Cell cell) { return things.addAnimal(record(AnKind::MONSTER, id, cell)); }
    User& user(int64_t id, Cell cell) { return things.addUser(record<UsData>(AnKind::USER, id, cell)); }
    // Puts the player onto another cell.
    void go(Cell cell) { things.player()->goPos(cell); }
    // Runs frames until the figure stands. Returns how many milliseconds it has taken.
    double walk(Animal& animal) {
        // The limit of 5000 ms ends the loop for a figure that never stands. The result consists
        // of whole frames, therefore the callers allow a difference of 18 ms. A figure that stands
        // already gives 0.
        double began = CacheTimer::time;
        while (!animal.animalMove.isIdle() && CacheTimer::time - began < 5000) frame();
        return CacheTimer::time - began;
    }

    ThingSprite& things = session<ThingSprite>();
};

// A step takes the same time in all directions, and less with a higher speed. The state 62 slows the figure down.
TEST_F(PackageScene, AStepTakesItsTimeInAllDirections) {
    struct {
        const char* name;
        Cell step;
        int speed;
        int32_t state;
        // A step at speed 100 takes 660 ms, so speed 250 needs 660 * 100 / 250 = 264 ms. The state
        // 62 doubles the time to 1320 ms. With speed 0 the figure is at its goal without walking.
        double milliseconds;
    } cases[] = {
        {"to the right", {1, 0}, 100, 0, 660}, {"down", {0, 1}, 100, 0, 660},      {"aslant", {-1, 1}, 100, 0, 660},
        {"running", {1, 1}, 250, 0, 264},      {"slowed", {0, -1}, 100, 62, 1320}, {"without a speed", {1, 0}, 0, 0, 0},
    };
    int64_t id = 1;
    for (const auto& c : cases) {
        // A new id for each case gives a fresh figure, which has no path or state left from the
        // case before.
        Animal& animal = monster(++id, middleOfVillage);
        animal.states = {c.state};
        Cell path[] = {{middleOfVillage.x + c.step.x, middleOfVillage.y + c.step.y}};
        things.thingMove(id, path, c.speed);
        EXPECT_NEAR(walk(animal), c.milliseconds, 18) << c.name;
        MapPoint place = MapUtil::getRealPosition(path[0]);
        // The place is compared exactly: the figure must end on the cell's own position, not
        // merely near it.
        EXPECT_EQ((MapPoint{animal.x(), animal.y()}), place) << c.name;
        EXPECT_EQ(animal.Dir(), MapUtil::getDirection(middleOfVillage, path[0])) << c.name;
    }
}

// The steps of another player arrive one by one, some a few frames late. His figure must run on without stopping or
// going back.
TEST_F(PackageScene, PlayersRunOnBetweenTheirSteps) {
    User& other = user(2, middleOfVillage);
    int stops = 0;
    for (int step = 1; step <= 8; ++step) {
        Cell path[] = {{middleOfVillage.x + step, middleOfVillage.y}};
        things.thingMove(2, path, 250);
        // The next step comes after 15 + step % 4 frames, that is 16, 17, 18, 15 and so on. The
        // figure has to bridge up to three additional frames.
        for (int late = step % 4, i = 0; i < 15 + late; ++i) {
            double before = other.x();
            frame();
            EXPECT_GE(other.x(), before);
            stops += other.Action() != AnConst::RUN;
        }
    }
    EXPECT_EQ(stops, 0);
    EXPECT_EQ(other.pathPosition, (Cell{middleOfVillage.x + 8, middleOfVillage.y}));
    // No step follows the eighth one. The figure was still running in the last frame of the loop,
    // and now it has to come to rest.
    frame(15);
    EXPECT_EQ(other.Action(), AnConst::STAND);
}

// A figure that is too far behind its path jumps to the end of it.
TEST_F(PackageScene, WhoIsLeftBehindJumps) {
    Animal& animal = monster(2, middleOfVillage);
    auto at = [](int x) { return Cell{middleOfVillage.x + x, middleOfVillage.y}; };
    // One cell that is four columns away counts as too far, so the figure jumps there. Later
    // `first` and `next` together leave six steps to go: the figure jumps to the end of `first`,
    // at(-1), and walks just the last step to at(-2), which takes 660 ms.
    const Cell far[] = {at(4)}, first[] = {at(3), at(2), at(1), at(0), at(-1)}, next[] = {at(-2)};
    things.thingMove(2, far, 100);
    frame();
    EXPECT_EQ(animal.CurrPoint(), at(4));
    things.thingMove(2, first, 100);
    things.thingMove(2, next, 100);
    EXPECT_EQ(animal.CurrPoint(), at(-1));
    EXPECT_NEAR(walk(animal), 660, 18);
    // An empty path must be harmless: the figure stays where it is.
    things.thingMove(2, {}, 100);
    frame();
    EXPECT_EQ(animal.CurrPoint(), at(-2));
}

// Figures are drawn up to a distance of `seen` cells, and deleted beyond `kept` cells. The server doesn't announce NPCs
// again, so they are never deleted.
TEST_F(PackageScene, ThingsAreSeenNearbyAndForgottenFarAway) {
    struct {
        AnKind::Kind kind;
        // The loop goes no further than 15 cells, so 99 means that the figure is kept at every
        // distance tested.
        int seen, kept;  // cells
    } cases[] = {{AnKind::MONSTER, 7, 12}, {AnKind::USER, 7, 12}, {AnKind::NPC, 10, 99}};
    for (const auto& c : cases) {
        go(middleOfVillage);
        if (c.kind == AnKind::USER) user(2, middleOfVillage);
        else things.addAnimal(record(c.kind, 2, middleOfVillage));
        for (int away = 1; away < 16; ++away) {
            // The distance is the larger of the two differences, not their sum or the straight
            // line. At 12 the player is 6 columns and 12 rows away, and a monster is still kept;
            // at 13 it is gone.
            go({middleOfVillage.x - away / 2, middleOfVillage.y + away});
            Thing* thing = ThingUtil::getThingById(2);
            EXPECT_EQ(thing != nullptr, away <= c.kept) << c.kind << " at " << away;
            EXPECT_EQ(thing && thing->inView, away <= c.seen) << c.kind << " at " << away;
        }
    }
    go(middleOfVillage);
    EXPECT_TRUE(ThingUtil::getThingById(2)->inView) << "the NPC wasn't deleted";
    monster(3, middleOfVillage);
    const Cell away[] = {{middleOfVillage.x + 13, middleOfVillage.y}};
    // Here the figure moves away instead of the player. 13 cells are more than 12, so it is
    // deleted within the call, without waiting for a frame.
    things.thingMove(3, away, 100);
    EXPECT_FALSE(ThingUtil::getThingById(3));
}

// A figure that has left the scene fades out and is deleted. An id has only one figure, and the player's own figure
// can't be replaced.
TEST_F(PackageScene, WhoLeavesFadesAndIsGone) {
    // The count below is taken after the player's body has loaded, so that objects created by
    // loading don't disturb the comparison at the end.
    until([&] { return things.player()->body->getPart(MulitBody::BODY)->loaded(); });
    int before = Owner::living;
    User& first = user(2, middleOfVillage);
    // A weak pointer shows when the figure is deleted without keeping it alive.
    std::weak_ptr<Owner> life = first.weak_from_this();
    frame(60);
    User& second = user(2, middleOfVillage);
    EXPECT_EQ(ThingUtil::getThingById(2), &second) << "the second figure replaces the first one";
    // The player and the second figure. The first one is no longer listed, although it is still
    // fading out on the screen.
    EXPECT_EQ(things.thingList().size(), 2u);
    frame(10);
    EXPECT_TRUE(first.body->parent());
    EXPECT_LT(first.body->getPart(MulitBody::BODY)->a(), 1);
    frame(30);
    EXPECT_TRUE(life.expired());
    things.delAnimal(2);
    things.delAnimal(myself().id);
    EXPECT_FALSE(ThingUtil::getThingById(2));
    monster(myself().id, middleOfVillage);
    EXPECT_EQ(ThingUtil::getThingById(myself().id), things.player()) << "the player's own figure stays";
    things.dispose();
    frame();
    // Fewer objects are fine too, because the count before included the player's own figure.
    EXPECT_LE(Owner::living, before);
}

// A new scene has its own NPCs and exits, and no figures of the previous one.
TEST_F(PackageScene, ASceneBringsWhoBelongsThere) {
    constexpr int32_t elderKind = 800500001;
    monster(2, middleOfVillage);
    // The fixture has entered the village without this call, so its NPCs and exits appear only
    // now.
    things.sceneChanged();
    EXPECT_FALSE(ThingUtil::getThingById(2));
    Animal* elder = ThingUtil::getMonsterByCid(elderKind);
    ASSERT_TRUE(elder);
    EXPECT_EQ(elder->pathPosition, (Cell{24, 17}));
    EXPECT_EQ(elder->data().nickname, "村长");
    EXPECT_FALSE(session<MapData>().isWalk({24, 17})) << "the cell of the NPC is blocked";

    auto exits = ThingUtil::getThingsByKind(AnKind::EXIT);
    ASSERT_EQ(exits.size(), 4u);
    EXPECT_EQ(static_cast<SceneExit*>(exits[0])->target(), wood);
    EXPECT_EQ(exits[0]->data().nickname, "幽林");
    EXPECT_FALSE(exits[0]->inView);

    enter(wood);
    things.sceneChanged();
    EXPECT_FALSE(ThingUtil::getMonsterByCid(elderKind));
    EXPECT_EQ(ThingUtil::getThingsByKind(AnKind::EXIT).size(), 1u);
}

// The text over a figure depends on its kind, scene, crimes and guild. In `shown`, "|" separates the lines.
TEST_F(PackageScene, NamesTellWhoItIs) {
    constexpr int32_t maskedBrawl = 31200, foreignCity = 42002;
    struct {
        AnKind::Kind kind;
        const char *name, *second;
        int32_t scene, crime;
        // The crimes 199 and 200 stand on both sides of the limit at which a name turns from
        // yellow to red. In the foreign city the colour is orange even with 200.
        int64_t guild;
        const char* shown;
        uint32_t color;
    } cases[] = {
        {AnKind::USER, "李四", "", village, 0, 0, "李四", 0xF0EDD1},
        {AnKind::USER, "李四", "青石城", village, 199, 7, "李四|青石城", 0xFFFF00},
        {AnKind::USER, "李四", "", village, 200, 0, "李四", 0xFF0000},
        {AnKind::USER, "李四", "", maskedBrawl, 0, 0, "蒙面人", 0xF0EDD1},
        {AnKind::USER, "李四", "青石城", foreignCity, 200, 7, "李四|青石城", 0xFF9900},
        {AnKind::NPC, "村长", "新手指引", village, 0, 0, "村长|新手指引", 0x00FF00},
        {AnKind::NPC, "村长", "12", village, 0, 0, "村长", 0x00FF00},
        {AnKind::MONSTER, "野狼", "", village, 0, 0, "野狼", 0xF0EDD1},
    };
    for (const auto& c : cases) {
        session<MapData>().currSceneId = c.scene;
        // A UsData serves for every kind here, as it has the fields of both. `second` becomes the
        // npcKind of an NPC and the guild's name of others; the NPC's "12" must not appear as a
        // line.
        auto data = record<UsData>(c.kind, 2);
        data->nickname = c.name;
        data->crime = c.crime;
        data->familyId = c.guild;
        data->lvl = 2;
        (c.kind == AnKind::NPC ? data->npcKind : data->familyName) = c.second;
        auto rows = nameRows(c.kind == AnKind::USER ? things.addUser(data) : things.addAnimal(data));
        std::string shown = rows[0].text;
        for (size_t i = 1; i < rows.size(); ++i) shown += "|" + rows[i].text;
        EXPECT_EQ(shown, c.shown);
        EXPECT_EQ(rows[0].color, c.color) << c.shown << " in " << c.scene;
    }
}

// The models of the body and the weapon, depending on the worn equipment.
TEST_F(PackageScene, PlayersShowWhatTheyWear) {
    constexpr int32_t sword = 101100001, armour = 102000002;
    struct {
        const char* name;
        int gender;
        std::map<int32_t, int32_t> worn;
        int32_t mount, scene;
        // Gender 2 takes the models ending in "_2". A fashion replaces the body's model and also
        // hides the sword, though it is still worn.
        const char *body, *weapon;
    } cases[] = {
        {"nothing", 2, {}, 0, village, "u2", ""},
        {"armour and a sword",
         1,
         {{EqConst::WEAPON, sword}, {EqConst::CLOTHING, armour}},
         0,
         village,
         "leather",
         "longsword"},
        {"a woman's",
         2,
         {{EqConst::WEAPON, sword}, {EqConst::CLOTHING, armour}},
         0,
         village,
         "leather_2",
         "longsword_2"},
        {"a fashion over them", 1, {{EqConst::WEAPON, sword}, {EqConst::SHIZ, 102000001}}, 0, village, "cloth", ""},
    };
    for (const auto& c : cases) {
        auto data = record<UsData>(AnKind::USER, 2);
        data->gender = c.gender;
        data->equips = c.worn;
        data->mountsid = c.mount;
        MulitBody& body = *things.addUser(data).body;
        // The part may be null when no weapon is shown, which counts as an empty model name below.
        GameClip3D* weapon = body.getPart(MulitBody::WUQI);
        EXPECT_EQ(body.getPart(MulitBody::BODY)->cid(), c.body) << c.name;
        EXPECT_EQ(weapon ? weapon->cid() : "", c.weapon) << c.name;
    }
}

}  // namespace
