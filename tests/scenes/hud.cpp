#include "Play.h"
#include "session/hud/HudModes.h"
#include "velm/UIButton.h"

namespace {

struct MainScreen : Play {
    // What opens says so, or tells why not.
    void opens(const std::string& button, const std::string& window) {
        tap(button);
        seconds(.5);
        EXPECT_TRUE(isShown(window)) << button;
        picture("hud_" + window);
        tap(window + "/close");
        seconds(.5);
    }
};

TEST_F(MainScreen, StandsOverTheWorldInAWindowAndOnAPhone) {
    enterGame("test1");
    seconds(1);
    picture("hud_world");
    tap("zhukong/btn_zhukongyou");
    seconds(1);
    picture("hud_world_menu");
    opens("xiaoditu/b9iaoti", "worldmap");
    opens("mobile_shang/but_bb", "beibao");
}

}  // namespace
