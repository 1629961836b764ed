#include "app/ServerConfig.h"
#include "gamedata/UserData.h"
#include "log.h"
#include "Play.h"
#include "velm/StageObj.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

struct Walking : Play {
    void enter() {
        stop();
        start(Value::object({{"userid", "test1"}}));
        waitFor("chuangjue");
        tap("chuangjue/btn_jr");
        waitForScene(10100);
    }
    void waitForScene(int32_t scene) {
        until("scene " + std::to_string(scene) + " is ready", [&] {
            return hasSession() && MapUtil::here() == scene && session<MapData>().sceneReady && !isShown("ScenceLoading");
        });
    }
    demo::Role& role() { return *server->accounts["test1"].gate->role; }
    void place(Cell cell) {
        auto& player = role().get<demo::Player>();
        player.scene->place(player, cell);
        until("he stands there", [&] { return avatar().pathPosition == cell; }, 1);
    }
    // With a finger, which must find it on the screen.
    void tapMap(Cell cell) {
        MapPoint middle = MapUtil::getRealPosition(cell), view = session<MapSprite>().mapMove.view();
        DevicePoint place = StageObj::toDevice({middle.x + view.x, -(middle.y + view.y)});
        touch(Input::Press, place);
        touch(Input::Release, place);
    }
};

TEST_F(Walking, APlayerWalksAboutAndTheCameraFollows) {
    enter();
    seconds(1);
    picture("walk_start");
    EXPECT_EQ(avatar().pathPosition, MapUtil::getPosition({avatar().x(), avatar().y()}));

    // Several steps to the right and down, from one tap.
    auto& record = server->accounts["test1"].gate->role->record;
    Cell from = avatar().pathPosition, to{from.x + 5, from.y + 3};
    tapMap(to);
    picture("walk_tapped");
    seconds(1);
    picture("walk_running");
    until("he has arrived", [&] { return !avatar().isMoving(); }, 5);
    EXPECT_EQ(avatar().pathPosition, to);
    EXPECT_EQ((Cell{record.px, record.py}), to) << "the server knows of each step";
}

TEST_F(Walking, ALostLinkIsMendedWhereThePlayerStands) {
    enter();
    place({24, 20});
    server->drop(demo::Door::Gate);
    expectLog("closed by the other side");
    until("he has noticed", [&] { return ServerConfig::serverErr; }, 5);
    until("he is back", [&] { return !ServerConfig::serverErr && session<MapData>().sceneReady; });
    seconds(1);
    EXPECT_EQ(avatar().pathPosition, (Cell{24, 20}));
    avatar().moveTo({28, 20});
    until("he has arrived", [&] { return !avatar().isMoving(); }, 5);
    EXPECT_EQ(role().record.px, 28);
    picture("walk_again");
}

TEST_F(Walking, NothingOfASessionIsLeftWhenItEnds) {
    enter();
    int living = 0;
    size_t textures = 0;
    for (int i = 0; i < 4; ++i) {
        avatar().moveTo({26, 22});
        seconds(2);
        SendEvent("restGame");
        waitFor("denglu1");
        seconds(1);
        if (i < 2) living = Owner::living, textures = game->engine.instance.textures.size();
        EXPECT_EQ(Owner::living, living);
        EXPECT_EQ(game->engine.instance.textures.size(), textures);
        if (i == 0) type("denglu1/zhanghao", "test1");
        tap("denglu1/btn_denglu");
        waitFor("chuangjue");
        tap("chuangjue/btn_jr");
        waitForScene(10100);
    }
}

}  // namespace
