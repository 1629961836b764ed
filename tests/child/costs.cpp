// Taps each button and compares what the player pays and gets with what the window shows. Money that is taken must be
// named, items that he gets must be shown beside the button, and a shining button must give something.
#include "child/Child.h"
#include "screens/widgets/Basebox.h"
#include "world/player/Fight.h"

namespace {

struct Costs : Child {
    int taken = 0, got = 0;  // how many kinds of items were taken from the player and given to him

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
        const Dialog* window = windows().back();
        std::set<int32_t> shownItems = shownBeside(*part);
        std::string shownTexts = textsOn(*window);
        bool shone = shines(*part);
        auto [change, hasAsked] = payAndListen(*part);

        // The contents of one box are random, and while the role fights, it also gets the loot of monsters.
        bool isSurprise = name.find("jierishengdian_mohe/") != std::string::npos;
        if (!shownItems.empty() && !isSurprise && !fight().isHook()) checkReceived(change, shownItems, shownTexts);
        for (auto [cid, more] : change) {
            if (more > 0) ++got;
            else ++taken;
        }

        bool isSameWindow = !windows().empty() && windows().back() == window && part->scene();
        bool stillShines = shone && isSameWindow && shines(*part);
        if (stillShines && hasAsked && !server->line.delay && change.empty())
            found(last + " shines, but gives nothing");
    }
    // Taps the button. Returns what the player has got and paid, and whether the client has sent a command.
    std::pair<Held, bool> payAndListen(const UIBase3D& part) {
        constexpr int32_t heartbeat = 999999;
        auto askedBefore = std::exchange(demo::OnCommand::asked, {});
        Held change = pay(part);
        demo::OnCommand::asked.erase(heartbeat);
        bool hasAsked = !demo::OnCommand::asked.empty();
        demo::OnCommand::asked.merge(askedBefore);
        return {change, hasAsked};
    }
    // At least one of the received items must have been shown, or an amount of money must have been named.
    void checkReceived(const Held& change, const std::set<int32_t>& shownItems, const std::string& shownTexts) {
        std::set<int32_t> received;
        bool isAnyShown = false;
        for (auto [cid, more] : change) {
            if (more <= 0) continue;
            received.insert(cid);
            isAnyShown |= shownItems.contains(cid) || (cid < firstItem && names(shownTexts, more));
        }
        if (!received.empty() && !isAnyShown)
            found(last + " gives " + testing::PrintToString(received) + ", but shows " +
                  testing::PrintToString(shownItems));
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
