// Taps each button and compares what the player pays and gets with what the window shows. Money that is taken must be
// named, items that he gets must be shown beside the button, and a shining button must give something.
#include "child/Child.h"
#include "screens/widgets/Basebox.h"
#include "world/player/Fight.h"

namespace {

struct Costs : Child {
    int taken = 0, got = 0;  // how often something was taken from the player or given to him

    // Whether an effect lies on the button, which says that a reward is waiting.
    static bool shines(const UIBase3D& part) {
        return any(part.children(), [](const auto& child) { return child->name.starts_with("anniu"); });
    }
    // The items that are shown in the same row as the button, or else in its window without the lists.
    static std::set<int32_t> shownBeside(const UIBase3D& part) {
        std::set<int32_t> items;
        for (const Node3D* around = &part; around && items.empty(); around = around->parent()) {
            if (dynamic_cast<const List*>(around->parent())) break;
            collect(*around, items);
        }
        return items;
    }
    // Adds the items in all visible slots.
    static void collect(const Node3D& node, std::set<int32_t>& items) {
        if (!node.visible()) return;
        if (auto* slot = dynamic_cast<const Basebox*>(&node); slot && slot->data()) items.insert(slot->data()->cid);
        for (const auto& child : node.children()) collect(*child, items);
    }
    // Taps a button once and checks what it has taken and given.
    void tryIt(const std::string& panel, const std::string& name) {
        auto part = find(name);
        last = panel + ": " + name;
        say(last);
        std::set<int32_t> shown = shownBeside(*part), received;
        const Dialog* window = windows().back();
        std::string shownTexts = textsOn(*window);
        bool shone = shines(*part);
        auto askedBefore = std::exchange(demo::OnCommand::asked, {});
        Held change = pay(*part);
        constexpr int32_t heartbeat = 999999;
        demo::OnCommand::asked.erase(heartbeat);
        bool hasAsked = !demo::OnCommand::asked.empty();
        demo::OnCommand::asked.merge(askedBefore);
        for (auto [cid, more] : change) {
            if (more > 0) received.insert(cid);
            else ++taken;
        }
        got += !received.empty();
        // The contents of this box are random.
        bool isSurprise = name.find("jierishengdian_mohe/") != std::string::npos;
        auto isShownBefore = [&](int32_t cid) {
            return shown.contains(cid) || (cid < firstItem && names(shownTexts, change[cid]));
        };
        // While the role fights, it also gets the loot of monsters.
        bool isKnown = !shown.empty() && !isSurprise && !fight().isHook();
        if (!received.empty() && isKnown && !any(received, isShownBefore))
            found(last + " gives " + testing::PrintToString(received) + ", but shows " + testing::PrintToString(shown));
        bool isSame = !windows().empty() && windows().back() == window && part->scene();
        if (shone && hasAsked && !server->line.delay && isSame && shines(*part) && change.empty())
            found(last + " shines, but gives nothing");
    }
};

// On the sixth day some tables use other rows than on the first one.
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
