#include "animations/AnConst.h"
#include "animations/AnmationdataManger.h"
#include "animations/GameClip2D.h"
#include "base/clock.h"
#include "base/timers.h"
#include "clone.h"
#include "config/AIRUtils.h"
#include "engine/core/TextureSet.h"
#include "gamedata/UrlManager.h"
#include "kit.h"

namespace {

struct PackageAnimations : Kit {
    AnmationdataManger& manager = AnmationdataManger::Instance();

    ~PackageAnimations() override { AnmationdataManger::dispose(); }

    std::shared_ptr<ActionData> load(const std::string& category, const std::string& name, int action = 0) {
        auto data = manager.getAnmationData(category, name, action);
        data->load();
        until([&] { return data->ready(); });
        return data;
    }
    // A file that another program made.
    static void addSample(const std::string& name, int action, const std::string& ext) {
        std::string url = UrlManager::getURL("player", name, action, ext);
        writeFile(AIRUtils::appStoResolvePath(url.substr(url.find("assets/"))),
                  readFile(inSources("tests/samples/") + name + "/run_m." + ext).value());
    }
    GameClip2D& clip(const std::string& name) {
        auto& clip = screen.add<GameClip2D>();
        clip.setSourcedata("effect", name, true);
        until([&] { return clip.framenum() > 0; });
        return clip;
    }
};

TEST_F(PackageAnimations, ShowEightDirectionsOfFive) {
    for (const char* ext : {"dat", "wdp"}) addSample("u1", AnConst::RUN_M, ext);
    auto run = load("player", "u1", AnConst::RUN_M);
    EXPECT_EQ(run->itmelen, 16);
    EXPECT_EQ(run->delayTime, 27) << "a cycle takes the same time in more frames";
    for (int direction = 1; direction <= 8; ++direction) {
        auto& clip = screen.add<GameClip2D>();
        clip.setPosition(direction * 140, 200);
        clip.setDir(direction);
        clip.setSourcedata("player", "u1");
        clip.setAction(AnConst::RUN_M);
    }
    frame(2);
    expectPicture("directions");
}

TEST_F(PackageAnimations, HaveAsManyDirectionsAsTheirNamesTell) {
    struct Case {
        const char* category;
        int action, directions, frames, itmelen;
        bool needS, oneDir;
        double delay;
    };
    const Case cases[] = {
        {"npc", AnConst::STAND, 5, 10, 2, true, false, 300},
        {"npc", AnConst::RUN, 8, 16, 2, false, false, 150},
        {"player", AnConst::RUN, 1, 8, 8, false, true, 432},
        {"effect", AnConst::STAND, 5, 10, 10, false, false, 100},
        {"neiguan", AnConst::STAND, 5, 10, 2, false, false, 100},
    };
    for (const Case& c : cases) {
        std::string name = std::string("m") + std::to_string(c.directions);
        addAnimation(c.category, name, c.frames, c.action, c.directions);
        auto data = load(c.category, name, c.action);
        EXPECT_EQ(data->itmelen, c.itmelen) << data->keyName;
        EXPECT_EQ(data->needS, c.needS) << data->keyName;
        EXPECT_EQ(data->oneDir, c.oneDir) << data->keyName;
        EXPECT_EQ(data->delayTime, c.delay) << data->keyName;
    }
}

TEST_F(PackageAnimations, PlayOnceOrOnAndOn) {
    addAnimation("effect", "flash", 3);
    addAnimation("effect", "short", 2);
    auto& leader = clip("flash");
    auto& follower = clip("short");
    leader.AddClip(follower);
    int ended = 0;
    leader.overhandler(leader.then([ended = &ended] { ++*ended; }));
    leader.load();
    seconds(0.2);
    EXPECT_EQ(leader.Currframe, 1);
    EXPECT_EQ(follower.Currframe, 1);
    seconds(0.14);
    EXPECT_EQ(leader.Currframe, 2);
    EXPECT_EQ(follower.Currframe, 0) << "it has no such frame";
    seconds(0.5);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(leader.isPlaying);
    leader.overhandler({});
    leader.gotoAndPlay(1);
    seconds(0.3);
    EXPECT_TRUE(leader.isPlaying);
}

TEST_F(PackageAnimations, GoWhenNobodyHasShownThemForLong) {
    addAnimation("effect", "seen");
    addAnimation("effect", "gone");
    auto& kept = clip("seen");
    std::weak_ptr<ActionData> gone = load("effect", "gone");
    for (int minute = 0; minute < 6; ++minute) {
        CacheTimer::stamp(CacheTimer::time + 60000);
        TimerManager::pass();
    }
    EXPECT_TRUE(gone.expired());
    EXPECT_FALSE(io.texture("effect_gone_0"));
    EXPECT_TRUE(io.texture("effect_seen_0"));
    kept.gotoAndPlay(1);
    frame();
    auto texture = io.texture("effect_seen_0");
    ASSERT_TRUE(texture->ready());
    TextureSet::clearTexture(-1);
    EXPECT_FALSE(texture->ready());
    until([&] { return texture->ready(); });
}

}  // namespace
