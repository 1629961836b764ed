// What lies dark below a card can't be pressed: a tap there was only meant to close it.
#include "child/Child.h"
#include "screens/widgets/Basebox.h"

namespace {

struct Dark : Child {
    // Whose card a tap shows.
    static std::shared_ptr<UIBase3D> slotIn(const Node3D& window) {
        for (const auto& part : inReach(window))
            if (auto* slot = dynamic_cast<const Basebox*>(part.get()); slot && slot->data() && slot->showTips)
                return part;
        return nullptr;
    }
};

TEST_P(Dark, IsOutOfReach) {
    int cards = 0;
    growUp();
    becomeRich();
    for (const Way& way : allWays()) {
        if (way.scene) continue;
        openTab(way.name, 0);
        if (windows().empty()) continue;
        const Dialog& window = *windows().back();
        auto slot = slotIn(window);
        if (!slot) continue;
        DevicePoint place = UIMouseMgr::middleOf(*slot);
        touch(Input::Press, place);
        touch(Input::Release, place);
        seconds(.5);
        if (!isShown("tips")) continue;
        ++cards;
        last = "in " + way.name;
        for (const auto& part : inReach(window)) found(nameOf(*part) + " can be pressed below a card");
    }
    EXPECT_GT(cards, 20);
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Dark, testing::Values(70), testing::PrintToStringParamName());

}  // namespace
