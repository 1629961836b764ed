// A server that refuses everything: nothing celebrates, flies into the bag or cools down, and who was refused may try
// again.
#include "child/Child.h"
#include "combat/FightControl.h"
#include "combat/HookDataControl.h"
#include "combat/messages.h"
#include "combat/SkillStore.h"
#include "Drop.h"
#include "gamedata/CoolManager.h"
#include "gamedata/Scenes.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/messages.h"

#include <typeinfo>

namespace {

struct Refused : Child {
    static constexpr int longestRest = 15;  // seconds, after which some buttons are there again
    static constexpr int32_t notEnough = -1405, bagFull = -1406;

    static bool isCelebrated(const Node3D& node) {
        bool isFlying = std::string_view(typeid(node).name()).find("FlyingIcon") != std::string_view::npos;
        return node.visible() && (isFlying || node.name.ends_with("chenggong") ||
                                  any(node.children(), [](const auto& child) { return isCelebrated(*child); }));
    }
    static std::set<int32_t> cooling() {
        std::set<int32_t> all;
        if (!hasSession()) return all;  // a button has led out of the game
        for (const char* kind : {"skill", "prop"})
            for (const Value::Field& row : table(kind).fields())
                if (session<CoolManager>().isCool(row.key.i())) all.insert(row.key.i());
        return all;
    }
    void compareCooling(const std::set<int32_t>& before) {
        std::set<int32_t> now = cooling();
        frames(10);  // the last answer may still be on its way
        for (int32_t cid : cooling())
            if (now.contains(cid) && !before.contains(cid))
                found(last + ": " + std::to_string(cid) + " cools, and was refused");
    }
    // What the quick purchase would offer him, so that no button leads there.
    void lackNothing() {
        for (const Value::Field& way : table("chanchu").fields())
            for (const Value& item : way.value["item"].items()) role().get<demo::Bag>().give(item.i(), 500);
        becomeRich();
    }
    void open(const std::string& panel) {
        last = "opening " + panel;
        UIopenManager::Open({panel, 0, MenuParams::OPEN});
        seconds(1);
    }
    void tapOnce(const UIBase3D& part) {
        DevicePoint place = UIMouseMgr::middleOf(part);
        touch(Input::Press, place);
        touch(Input::Release, place);
        seconds(.5);
        if (isShown("xinxitishi/but_1") && isInReach(the("xinxitishi/but_1"))) Play::tap("xinxitishi/but_1");
        seconds(.5);
    }
    // One that asks the server, and hears no.
    void tryIt(const std::string& panel, const std::string& name) {
        if (!find(name)) {
            closePanels();
            open(panel);
        }
        auto part = find(name);
        if (!part) return;
        last = panel + ": " + name;
        auto asked = std::exchange(demo::OnCommand::asked, {});
        std::set<int32_t> cooled = cooling();
        isInTrouble = true;
        refuseAll();
        tapOnce(*part);
        bool isRefused = !demo::OnCommand::asked.empty();
        if (isRefused && isCelebrated(*UI3D::main().parent())) found(last + " is celebrated, and was refused");
        compareCooling(cooled);
        auto* button = dynamic_cast<const UIButton*>(part.get());
        auto isStuck = [&] { return isRefused && part->scene() && button && button->disabled(); };
        for (int left = longestRest; left && isStuck(); --left) seconds(1);
        if (isStuck()) found(last + " can't be tried again");
        isInTrouble = false;
        endTrouble(*server);
        demo::OnCommand::asked.merge(asked);
        settle();
    }
    bool hasFelled() {
        return any(role().get<demo::Player>().scene->things, [](const auto& thing) {
            auto* monster = thing->template as<demo::Monster>();
            return monster && monster->hp <= 0;
        });
    }
};

TEST_P(Refused, NothingIsCelebratedAndAllCanBeTriedAgain) {
    growUp();
    lackNothing();
    for (const Way& way : allWays()) {
        if (way.scene) continue;
        open(way.name);
        for (const std::string& name : buttons()) tryIt(way.name, name);
        closePanels();
        if (MapUtil::here() != home) goHome();
    }
}

// What he does without a tap: he strikes, picks up, and reads a scroll when he is nearly dead.
TEST_P(Refused, WhatHeDoesByHimselfIsTriedAgainAndHoldsUpNothing) {
    constexpr int32_t potion = 210200001, iron = 210300002, nearlyDead = 85;
    growUp();
    demo::Player& player = role().get<demo::Player>();
    player.travel(MAP_WOOD, {12, 14});
    waitForScene(MAP_WOOD);
    isInTrouble = true;

    last = "striking";
    std::set<int32_t> cooled = cooling();
    server->refused = {{beginBlow, notEnough}, {useBuff, notEnough}};
    for (const auto& skill : session<SkillStore>().getSkill())
        if (skill->lvl > 0 && skill->cool > 1000 && !skill->isPassive()) {
            session<FightControl>().setAttackSkill(*skill);
            seconds(2);
        }
    compareCooling(cooled);
    endTrouble(*server);

    server->refused[pickUpItem] = bagFull;
    for (int32_t cid : {potion, iron})
        demo::dropItems(*player.scene, {player.px + 2, player.py}, {demo::dropped(cid)}, role().record.id);
    session<HookDataControl>().startHook();
    until("he fights beside what he may not have", [&] { return hasFelled(); });
    fight().stophook();
    endTrouble(*server);

    FuzhuDatacontrol::arr[FuzhuDatacontrol::autoYao] = 0;
    role().get<demo::Bag>().give(ItemConst::RandomCS_CID, 5);
    until("he has scrolls", [] { return count(ItemConst::RandomCS_CID); });
    int64_t scrolls = count(ItemConst::RandomCS_CID);
    last = "reading a scroll";
    cooled = cooling();
    server->refused = {{useBuff, notEnough}, {useItem, notEnough}};
    hurt(role(), nearlyDead);
    seconds(2);
    compareCooling(cooled);
    endTrouble(*server);
    until("he reads one", [&] { return count(ItemConst::RandomCS_CID) < scrolls; });
    isInTrouble = false;
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Refused, testing::Values(70), testing::PrintToStringParamName());

}  // namespace
