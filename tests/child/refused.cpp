// A server that refuses everything: nothing celebrates, and who was refused may try again.
#include "child/Child.h"

namespace {

struct Refused : Child {
    static constexpr int longestRest = 15;  // seconds, after which some buttons are there again

    static bool isCelebrated(const Node3D& node) {
        return node.visible() && (node.name.ends_with("chenggong") ||
                                  any(node.children(), [](const auto& child) { return isCelebrated(*child); }));
    }
    void open(const std::string& panel) {
        last = "opening " + panel;
        UIopenManager::Open({panel, 0, MenuParams::OPEN});
        seconds(1);
    }
    void refuseAll() {
        constexpr int32_t notEnough = -1405, firstOfPlay = 100100, lastOfPlay = 199998;
        for (const auto& [command, answer] : demo::OnCommand::all())
            if (firstOfPlay <= command && command <= lastOfPlay) server->refused[command + 400000] = notEnough;
    }
    void tapOnce(const UIBase3D& part) {
        DevicePoint place = UIMouseMgr::middleOf(part);
        touch(Input::Press, place), touch(Input::Release, place);
        seconds(.5);
        if (isShown("xinxitishi/but_1") && isInReach(the("xinxitishi/but_1"))) Play::tap("xinxitishi/but_1");
        seconds(.5);
    }
    // One that asks the server, and hears no.
    void tryIt(const std::string& panel, const std::string& name) {
        if (!find(name)) closePanels(), open(panel);
        auto part = find(name);
        if (!part) return;
        last = panel + ": " + name;
        auto asked = std::exchange(demo::OnCommand::asked, {});
        isInTrouble = true;
        refuseAll();
        tapOnce(*part);
        bool isRefused = !demo::OnCommand::asked.empty();
        if (isRefused && isCelebrated(*UI3D::main().parent())) found(last + " is celebrated, and was refused");
        auto* button = dynamic_cast<const UIButton*>(part.get());
        auto isStuck = [&] { return isRefused && part->scene() && button && button->disabled(); };
        for (int left = longestRest; left && isStuck(); --left) seconds(1);
        if (isStuck()) found(last + " can't be tried again");
        isInTrouble = false;
        endTrouble(*server);
        demo::OnCommand::asked.merge(asked);
        settle();
    }
};

TEST_P(Refused, NothingIsCelebratedAndAllCanBeTriedAgain) {
    growUp();
    for (const Way& way : allWays()) {
        if (way.scene) continue;
        open(way.name);
        for (const std::string& name : buttons()) tryIt(way.name, name);
        closePanels();
        if (MapUtil::here() != home) goHome();
    }
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Refused, testing::Values(70), testing::PrintToStringParamName());

}  // namespace
