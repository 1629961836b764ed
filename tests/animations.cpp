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

    // Returns the animation when its file and its texture are loaded.
    std::shared_ptr<ActionData> load(const std::string& category, const std::string& name, int action = 0) {
        auto data = manager.getAnmationData(category, name, action);
        data->load();
        until([&] { return data->ready(); });
        return data;
    }
    // Copies a sample animation, which another program has written, into the package as this action of a player's
    // model.
    static void addSample(const std::string& name, int action, const std::string& ext) {
        std::string url = UrlManager::getURL("player", name, action, ext);
        writeFile(AIRUtils::appStoResolvePath(url.substr(url.find("assets/"))),
                  readFile(inSources("tests/samples/") + name + "/run_m." + ext).value());
    }
    // Adds the clip of an effect to the screen and waits until it is loaded.
    GameClip2D& addClip(const std::string& name) {
        auto& clip = screen.add<GameClip2D>();
        clip.setSourcedata("effect", name, true);
        until([&] { return clip.framenum() > 0; });
        return clip;
    }
};

// The sample has frames for five directions: up, down, and those to the right. The three directions to the left are
// shown as mirror images of them.
TEST_F(PackageAnimations, ShowEightDirectionsOfFive) {
    for (const char* ext : {"dat", "wdp"}) addSample("u1", AnConst::RUN_M, ext);
    auto run = load("player", "u1", AnConst::RUN_M);
    EXPECT_EQ(run->itmelen, 16) << "frames for each direction";
    EXPECT_EQ(run->delayTime, 27) << "milliseconds: the frames of a run share 432";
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

// Writes files with different numbers of directions and frames, and checks what the client concludes from them.
TEST_F(PackageAnimations, HaveAsManyDirectionsAsTheirNamesTell) {
    struct Case {
        const char* category;
        int action, directions, frames;
        // The expected values:
        int framesEach;  // for each direction
        bool isMirrored, isSameForAllDirections;
        double frameTime;  // in milliseconds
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
        EXPECT_EQ(data->itmelen, c.framesEach) << data->keyName;
        EXPECT_EQ(data->needS, c.isMirrored) << data->keyName;
        EXPECT_EQ(data->oneDir, c.isSameForAllDirections) << data->keyName;
        EXPECT_EQ(data->delayTime, c.frameTime) << data->keyName;
    }
}

// Two clips show the same frame: the leader, and a follower such as a weapon.
TEST_F(PackageAnimations, PlayOnceWithACallbackAndAgainAndAgainWithoutOne) {
    constexpr int leaderFrames = 3, followerFrames = 2;
    addAnimation("effect", "flash", leaderFrames);
    addAnimation("effect", "short", followerFrames);
    auto& leader = addClip("flash");
    auto& follower = addClip("short");
    leader.AddClip(follower);  // the follower always shows the leader's frame

    // A clip with a callback for its end plays once.
    int endings = 0;
    leader.overhandler(leader.then([endings = &endings] { ++*endings; }));
    leader.load();
    seconds(0.2);
    EXPECT_EQ(leader.Currframe, 1);
    EXPECT_EQ(follower.Currframe, 1);
    seconds(0.14);
    EXPECT_EQ(leader.Currframe, 2);
    EXPECT_EQ(follower.Currframe, 0) << "the follower has no frame 2 and shows its first one";
    seconds(0.5);
    EXPECT_EQ(endings, 1);
    EXPECT_FALSE(leader.isPlaying);

    // A clip without a callback for its end is repeated.
    leader.overhandler({});
    leader.gotoAndPlay(1);
    seconds(0.3);
    EXPECT_TRUE(leader.isPlaying);
}

// Animations and textures that aren't shown are deleted after some minutes.
TEST_F(PackageAnimations, AreDeletedWhenTheyWerentShownForMinutes) {
    // One animation is on the screen, the other is only loaded. After six minutes the second one is deleted.
    addAnimation("effect", "shown");
    addAnimation("effect", "unused");
    auto& shownClip = addClip("shown");
    std::weak_ptr<ActionData> unused = load("effect", "unused");
    for (int minute = 0; minute < 6; ++minute) {
        CacheTimer::stamp(CacheTimer::time + 60000);
        TimerManager::pass();
    }
    EXPECT_TRUE(unused.expired());
    EXPECT_FALSE(io.texture("effect_unused_0"));
    EXPECT_TRUE(io.texture("effect_shown_0"));

    // When the memory of all textures is freed, a texture that is on the screen is loaded again.
    shownClip.gotoAndPlay(1);
    frame();
    auto texture = io.texture("effect_shown_0");
    ASSERT_TRUE(texture->ready());
    TextureSet::clearTexture(-1);
    EXPECT_FALSE(texture->ready());
    until([&] { return texture->ready(); });
}

}  // namespace
