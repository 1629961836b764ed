// A tap takes what was said before it, what comes with it lay beside the button, and what shines can be had.
#include "child/Child.h"
#include "screens/widgets/Basebox.h"
#include "world/player/Fight.h"

namespace {

struct Costs : Child {
    int taken = 0, got = 0;

    static bool shines(const UIBase3D& part) {
        return any(part.children(), [](const auto& child) { return child->name.starts_with("anniu"); });
    }
    // In the row of the button, or else in its window, but not in other rows. Draws bring one of many, and boxes what
    // they hold.
    static std::set<int32_t> shownBeside(const UIBase3D& part) {
        std::set<int32_t> all;
        for (const Node3D* around = &part; around && all.empty(); around = around->parent()) {
            if (dynamic_cast<const List*>(around->parent())) break;
            collect(*around, all);
        }
        return all;
    }
    static void collect(const Node3D& node, std::set<int32_t>& all) {
        if (!node.visible()) return;
        if (auto* slot = dynamic_cast<const Basebox*>(&node); slot && slot->data()) all.insert(slot->data()->cid);
        for (const auto& child : node.children()) collect(*child, all);
    }
    void tryIt(const std::string& panel, const std::string& name) {
        auto part = find(name);
        last = panel + ": " + name;
        say(last);
        std::set<int32_t> shown = shownBeside(*part), came;
        const Dialog* from = windows().back();
        std::string said = textsOn(*from);
        bool shone = shines(*part);
        auto asked = std::exchange(demo::OnCommand::asked, {});
        Held change = pay(*part);
        constexpr int32_t heartbeat = 999999;
        demo::OnCommand::asked.erase(heartbeat);
        bool hasAsked = !demo::OnCommand::asked.empty();
        demo::OnCommand::asked.merge(asked);
        for (auto [cid, more] : change) more > 0 ? void(came.insert(cid)) : void(++taken);
        got += !came.empty();
        bool isSurprise = name.find("jierishengdian_mohe/") != std::string::npos;  // nobody knows what is in that box
        auto isTold = [&](int32_t cid) { return shown.contains(cid) || (cid < firstItem && names(said, change[cid])); };
        bool isKnown = !shown.empty() && !isSurprise && !fight().isHook();  // else it is loot
        if (!came.empty() && isKnown && !any(came, isTold))
            found(last + " brings " + testing::PrintToString(came) + ", and shows " + testing::PrintToString(shown));
        bool isSame = !windows().empty() && windows().back() == from && part->scene();
        if (shone && hasAsked && !server->line.delay && isSame && shines(*part) && change.empty())
            found(last + " shines, and brings nothing");
    }
};

// On the sixth day other rows of some tables hold than on the first.
TEST_P(Costs, AreWhatWasSaid) {
    growUp();
    setDay(role(), 6);
    becomeRich();
    eachButton([this](const std::string& panel, int tab, const std::string& name) {
        if (!find(name)) openTab(panel, tab);
        if (find(name)) tryIt(panel, name);
    });
    EXPECT_GT(taken + got, 0);
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Costs, testing::Values(70), testing::PrintToStringParamName());

}  // namespace
