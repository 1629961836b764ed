/*
 * Draws the bar from DabaoData when it is created and again at each up_xingdabaonums, so it keeps
 * no numbers of its own. Beside this it follows two conditions: isshowGan for the mark at its edge
 * and isCanZhiyin for the arrow.
 */
#include "features/draws/talismans/DabaoData.h"
#include "features/draws/talismans/events.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/NewbieControl.h"
#include "zuoshang_mojinUI.h"

namespace {

// A small bar below the player's portrait. It shows the ingots and packs that monsters can still drop today.
class DabaoZuo : public zuoshang_mojinUI {
public:
    DabaoZuo() {
        click(openButton, [] { UIopenManager::Open({"xingyundabao"}); });
        addEvent(Events::up_xingdabaonums, &DabaoZuo::setCiShu);
        // The state may have come before the bar was created, so the labels can't wait for the
        // next event.
        setCiShu();
        followTishi(*this, width() - 16, -6, [] { return session<DabaoData>().isshowGan(); });
        follow(*this, [] { return session<DabaoData>().isCanZhiyin(); }).tell([this](bool isNeeded) {
            guide(isNeeded);
        });
    }

private:
    void setCiShu() {
        const auto& talismans = session<DabaoData>();
        auto ingots = talismans.ingots();
        packsLabel.fillIn(talismans.packsLeft());
        // Unlike the packs, which count down, the ingots are those already dropped, with their
        // limit.
        if (ingots) ingotsLabel.fillIn(ingots->first, ingots->second);
        else ingotsLabel.text(language(Texts::notActive));
    }
    // Shows or hides an arrow beside the bar.
    void guide(bool on) {
        constexpr int tapHereText = 3;
        // The old arrow goes first, so that two calls with true leave one arrow.
        if (arrow_) {
            arrow_->removeFromParent();
            arrow_ = nullptr;
        }
        if (!on) return;
        arrow_ = make<NewbieView>();
        arrow_->isAtLists = true;
        arrow_->showDis(*this, NewbieView::Right, "", tapHereText);
    }

    std::shared_ptr<NewbieView> arrow_;
};
const Registered<DabaoZuo> dabaoZuo;

}  // namespace
