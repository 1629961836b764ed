// A tap on an item shows its description on a dark ground. While it is open, the window below must not react: the next
// tap only closes the description.
#include "child/Child.h"
#include "screens/widgets/Basebox.h"

namespace {

struct Dark : Child {
    // A slot in the window whose item has a description. Null if there is none.
    static std::shared_ptr<UIBase3D> slotIn(const Node3D& window) {
        for (const auto& part : inReach(window))
            if (auto* slot = dynamic_cast<const Basebox*>(part.get()); slot && slot->data() && slot->showTips)
                return part;
        return nullptr;
    }
};

// In each window taps an item, and then looks for components of the window that still react.
TEST_P(Dark, IsOutOfReach) {
    int descriptions = 0;
    growUp();
    becomeRich();
    for (const Way& way : allWays()) {
        if (way.scene) continue;
        openTab(way.name, 0);
        if (windows().empty()) continue;
        const Dialog& window = *windows().back();
        auto slot = slotIn(window);
        if (!slot) continue;
        tapMiddle(*slot);
        seconds(.5);
        if (!isShown("tips")) continue;
        ++descriptions;
        last = "in " + way.name;
        for (const auto& part : inReach(window)) found(nameOf(*part) + " can be pressed below a description");
    }
    EXPECT_GT(descriptions, 20);
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Dark, testing::Values(70), testing::PrintToStringParamName());

}  // namespace
