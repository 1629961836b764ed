// In the settings the player can hide other players, monsters, wings and more. They must stay hidden in every scene,
// and look as before when he shows them again.
#include "child/Child.h"
#include "engine/effects/Effect.h"
#include "gamedata/Scenes.h"
#include "Thing.h"
#include "world/entities/ThingSprite.h"

namespace {

struct Hidden : Play, testing::WithParamInterface<int32_t> {
    // The visible parts of the figures in the scene: their models and effects, by the figure.
    using Look = std::map<std::string, std::set<std::string>>;

    // Adds the models and effects of a figure.
    static void read(const Node3D& node, std::set<std::string>& seen) {
        if (!node.visible()) return;
        if (auto* clip = dynamic_cast<const GameClip3D*>(&node)) seen.insert(clip->cid());
        if (dynamic_cast<const Effect*>(&node)) return void(seen.insert("effect"));
        for (const auto& child : node.children()) read(*child, seen);
    }
    static Look looks() {
        Look figures;
        for (const Thing* thing : session<ThingSprite>().thingList()) {
            const ThingData& data = thing->data();
            read(*thing->body,
                 figures[std::to_string(data.kind) + " " + (data.cid ? std::to_string(data.cid) : data.model)]);
        }
        return figures;
    }
    // Lists the figures that look different. Figures that are in only one of both may have walked out of sight.
    static std::string difference(const Look& before, const Look& after) {
        std::string differences;
        for (const auto& [name, parts] : before)
            if (auto same = after.find(name); same != after.end() && same->second != parts)
                differences +=
                    name + ": " + testing::PrintToString(parts) + ", " + testing::PrintToString(same->second) + "\n";
        return differences;
    }
    // Expects this look. Waits up to ten seconds, because effects of attacks disappear by themselves.
    void expect(const Look& look, const std::string& when) {
        for (int left = 20; left && !difference(look, looks()).empty(); --left) seconds(.5);
        EXPECT_EQ(difference(look, looks()), "") << when << ", scene " << GetParam();
    }
    // Ticks or unticks a box in the settings.
    void tapBox(const std::string& tab, const std::string& box) {
        open("shiqu");
        tap("fuzhu/" + tab);
        tap(box);
        UIopenManager::closeDialog("shiqu");
        seconds(.2);
    }
    void go(int32_t scene) {
        const Value& enter = table("scene")[scene]["enter"];
        role().get<demo::Player>().travel(scene, enter.size() ? Cell{enter[0].i(), enter[1].i()} : Cell{21, 21});
        waitForScene(scene);
        seconds(3);
    }
};

// For each box in the settings: tick it, visit another scene and come back, and untick it.
TEST_P(Hidden, IsSeenAgainAndStaysHiddenElsewhere) {
    // The tab of the settings, and the box in it.
    constexpr std::pair<const char*, const char*> boxes[] = {
        {"but_fuzhu", "fuzhu_fuzhu/btn_changjing"}, {"but_qita", "fuzhu_qita/btn_allplayer"},
        {"but_qita", "fuzhu_qita/btn_monster"},     {"but_qita", "fuzhu_qita/btn_chibang"},
        {"but_qita", "fuzhu_qita/btn_tejie"},       {"but_qita", "fuzhu_qita/btn_chenghao"},
        {"but_qita", "fuzhu_qita/btn_yingxiong"},   {"but_qita", "fuzhu_qita/btn_all"}};
    enterGrown(70);
    go(GetParam());
    Look before = looks();
    for (auto [tab, box] : boxes) {
        tapBox(tab, box);
        Look hidden = looks();
        go(GetParam() == home ? MAP_CAMP : home);
        go(GetParam());
        expect(hidden, std::string(box) + " after a visit to another scene");
        tapBox(tab, box);
        expect(before, std::string(box) + " after it was shown again");
    }
}

INSTANTIATE_TEST_SUITE_P(InScene, Hidden, testing::Values(home, MAP_CAMP, MAP_WOOD), testing::PrintToStringParamName());

}  // namespace
