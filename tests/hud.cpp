// The main screen, over the world.
#include "gamedata/UserData.h"
#include "kit.h"
#include "session/hud/HudModes.h"
#include "velm/Image.h"

namespace {

constexpr const char* parts[] = {"MZhuKong3D", "BagOpenView", "MinMap3d", "NewYouShangView", "MRoleView3D", "HudModes"};

struct PackageHud : Kit {
    explicit PackageHud(int width = 1280, int height = 720) : Kit(width, height) {
        PlayerData& me = myself();
        me.nickname = "云中剑", me.lvl = 16, me.faction = me.gender = 1, me.zhandou = 12860, me.vip = 3;
        me.hp = 3440, me.maxhp = 4000, me.mp = 840, me.maxmp = 1200, me.exp = 633, me.maxexp = 1000;
        screen.add<Image>("png.denglu.beijing").mouseEnabled = false;
        for (const char* name : parts)
            screen.addChild(dynamic_cast<Node3D&>(*session().getInstanceScript(name)));
        SendEvent("minmapChangeid", 10100);
        seconds(1);
    }
};
struct PackageWideHud : PackageHud {
    PackageWideHud() : PackageHud(1600, 720) {}
};

TEST_F(PackageHud, Looks) { keepPicture("hud"); }
TEST_F(PackageWideHud, Looks) { keepPicture("hud_wide"); }

}  // namespace
