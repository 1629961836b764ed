// What the player hides is hidden wherever he goes, and when he wants to see it again, all is there as before.
#include "child/Child.h"
#include "engine/effects/Effect.h"
#include "gamedata/Scenes.h"
#include "Thing.h"
#include "world/entities/ThingSprite.h"

namespace {

struct Hidden : Play, testing::WithParamInterface<int32_t> {
    // By what stands in the scene: its parts and signs.
    using Look = std::map<std::string, std::set<std::string>>;

    static void read(const Node3D& node, std::set<std::string>& seen) {
        if (!node.visible()) return;
        if (auto* clip = dynamic_cast<const GameClip3D*>(&node)) seen.insert(clip->cid());
        if (dynamic_cast<const Effect*>(&node)) return void(seen.insert("effect"));
        for (const auto& child : node.children()) read(*child, seen);
    }
    static Look looks() {
        Look all;
        for (const Thing* thing : session<ThingSprite>().thingList()) {
            const ThingData& data = thing->data();
            read(*thing->body,
                 all[std::to_string(data.kind) + " " + (data.cid ? std::to_string(data.cid) : data.model)]);
        }
        return all;
    }
    // Who wanders may have gone out of sight meanwhile.
    static std::string difference(const Look& one, const Look& other) {
        std::string told;
        for (const auto& [name, parts] : one)
            if (auto same = other.find(name); same != other.end() && same->second != parts)
                told +=
                    name + ": " + testing::PrintToString(parts) + ", " + testing::PrintToString(same->second) + "\n";
        return told;
    }
    // Blows and greetings pass.
    void expect(const Look& look, const std::string& when) {
        for (int left = 20; left && !difference(look, looks()).empty(); --left) seconds(.5);
        EXPECT_EQ(difference(look, looks()), "") << when << ", scene " << GetParam();
    }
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

TEST_P(Hidden, IsSeenAgainAndStaysHiddenElsewhere) {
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
        expect(hidden, std::string(box) + " after a way around");
        tapBox(tab, box);
        expect(before, std::string(box) + " was taken back");
    }
}

INSTANTIATE_TEST_SUITE_P(InScene, Hidden, testing::Values(home, MAP_CAMP, MAP_WOOD), testing::PrintToStringParamName());

}  // namespace
