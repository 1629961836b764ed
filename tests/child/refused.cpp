// The server refuses every command. Then the game must show no success, start no cooldown, and let the player try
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
    static constexpr int longestRest = 15;  // seconds; some buttons are disabled for so long after each tap
    static constexpr int32_t notEnough = -1405, bagFull = -1406;

    // Whether a message of success or a flying icon is on the screen.
    static bool isCelebrated(const Node3D& node) {
        bool isFlying = std::string_view(typeid(node).name()).find("FlyingIcon") != std::string_view::npos;
        return node.visible() && (isFlying || node.name.ends_with("chenggong") ||
                                  any(node.children(), [](const auto& child) { return isCelebrated(*child); }));
    }
    // The skills and items that can't be used yet, because they were used just now.
    static std::set<int32_t> cooling() {
        std::set<int32_t> coolingDown;
        if (!hasSession()) return coolingDown;  // a button has led out of the game
        for (const char* kind : {"skill", "prop"})
            for (const Value::Field& row : table(kind).fields())
                if (session<CoolManager>().isCool(row.key.i())) coolingDown.insert(row.key.i());
        return coolingDown;
    }
    // Reports a fault if a skill or an item is cooling down that wasn't cooling down before, although the server has
    // refused its use.
    void compareCooling(const std::set<int32_t>& before) {
        std::set<int32_t> justAfter = cooling();
        frames(10);  // the last answer may still be on its way
        for (int32_t cid : cooling())
            if (justAfter.contains(cid) && !before.contains(cid))
                found(last + ": " + std::to_string(cid) + " is cooling down, although the server has refused it");
    }
    // Gives the player everything that he could lack, because buttons open the quick purchase instead of asking the
    // server if something is missing.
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
    // Taps a button and confirms the question that follows.
    void tapOnce(const UIBase3D& part) {
        tapMiddle(part);
        seconds(.5);
        if (isShown("xinxitishi/but_1") && isInReach(the("xinxitishi/but_1"))) Play::tap("xinxitishi/but_1");
        seconds(.5);
    }
    // Taps a button whose command is refused.
    void tryIt(const std::string& panel, const std::string& name) {
        if (!find(name)) {
            closePanels();
            open(panel);
        }
        auto part = find(name);
        if (!part) return;
        last = panel + ": " + name;
        auto askedBefore = std::exchange(demo::OnCommand::asked, {});
        std::set<int32_t> cooled = cooling();
        isInTrouble = true;
        refuseAll();
        tapOnce(*part);
        bool isRefused = !demo::OnCommand::asked.empty();
        if (isRefused && isCelebrated(*UI3D::main().parent()))
            found(last + " shows a success, although the server has refused it");
        compareCooling(cooled);
        auto* button = dynamic_cast<const UIButton*>(part.get());
        auto isStuck = [&] { return isRefused && part->scene() && button && button->disabled(); };
        for (int left = longestRest; left && isStuck(); --left) seconds(1);
        if (isStuck()) found(last + " can't be tried again");
        isInTrouble = false;
        endTrouble(*server);
        demo::OnCommand::asked.merge(askedBefore);
        settle();
    }
    // Whether a dead monster lies in the scene.
    bool hasKilled() {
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

// The role also acts without a tap: it attacks, picks up items and uses a scroll when it is nearly dead. If the server
// refuses that, the client must try it again later and go on with the rest.
TEST_P(Refused, WhatHeDoesByHimselfIsTriedAgainAndHoldsUpNothing) {
    constexpr int32_t potion = 210200001, iron = 210300002, nearlyDead = 85;
    growUp();
    demo::Player& player = role().get<demo::Player>();
    player.travel(MAP_WOOD, {12, 14});
    waitForScene(MAP_WOOD);
    isInTrouble = true;

    // The attack with each skill is refused.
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

    // Picking up items is refused, but the automatic fight must go on beside them.
    server->refused[pickUpItem] = bagFull;
    for (int32_t cid : {potion, iron})
        demo::dropItems(*player.scene, {player.px + 2, player.py}, {demo::dropped(cid)}, role().record.id);
    session<HookDataControl>().startHook();
    until("the role fights beside the items that it can't pick up", [&] { return hasKilled(); });
    fight().stophook();
    endTrouble(*server);

    // The scroll is refused at first. When the server allows it again, the client must use it.
    FuzhuDatacontrol::arr[FuzhuDatacontrol::autoYao] = 0;
    role().get<demo::Bag>().give(ItemConst::RandomCS_CID, 5);
    until("the player has scrolls", [] { return count(ItemConst::RandomCS_CID); });
    int64_t scrolls = count(ItemConst::RandomCS_CID);
    last = "reading a scroll";
    cooled = cooling();
    server->refused = {{useBuff, notEnough}, {useItem, notEnough}};
    hurt(role(), nearlyDead);
    seconds(2);
    compareCooling(cooled);
    endTrouble(*server);
    until("the role uses a scroll", [&] { return count(ItemConst::RandomCS_CID) < scrolls; });
    isInTrouble = false;
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Refused, testing::Values(70), testing::PrintToStringParamName());

}  // namespace
