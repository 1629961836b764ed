#include "gamedata/UserData.h"
#include "Play.h"
#include "velm/StageObj.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

using Walking = Play;

TEST_F(Walking, APlayerWalksAboutAndTheCameraFollows) {
    enterGame();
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
    until(
        "he has arrived", [&] { return !avatar().isMoving(); }, 5);
    EXPECT_EQ(avatar().pathPosition, to);
    EXPECT_EQ((Cell{record.px, record.py}), to) << "the server knows of each step";
}

}  // namespace
