#include "gamedata/UserData.h"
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

}  // namespace
