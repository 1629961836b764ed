#include "features/draws/talismans/DabaoData.h"
#include "features/draws/talismans/events.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/NewbieControl.h"
#include "zuoshang_mojinUI.h"

namespace {

// Below the portrait: what monsters may still bring today.
class DabaoZuo : public zuoshang_mojinUI {
public:
    DabaoZuo() {
        click(bg, [] { UIopenManager::Open({"xingyundabao"}); });
        addEvent(Events::up_xingdabaonums, &DabaoZuo::setCiShu);
        setCiShu();
        followTishi(*this, width() - 16, -6, [] { return session<DabaoData>().isshowGan(); });
        follow(*this, [] { return session<DabaoData>().isCanZhiyin(); }).tell([this](bool on) { guide(on); });
    }

private:
    void setCiShu() {
        const auto& talismans = session<DabaoData>();
        auto ingots = talismans.ingots();
        lab_dabao.fillIn(talismans.packsLeft());
        ingots ? lab_zuan.fillIn(ingots->first, ingots->second) : lab_zuan.text(language(Texts::notActive));
    }
    // As long as he could have the first one.
    void guide(bool on) {
        constexpr int tapHere = 3;
        if (arrow_) {
            arrow_->removeFromParent();
            arrow_ = nullptr;
        }
        if (!on) return;
        arrow_ = make<NewbieView>();
        arrow_->isAtLists = true;
        arrow_->showDis(*this, NewbieView::Right, "", tapHere);
    }

    std::shared_ptr<NewbieView> arrow_;
};
const Registered<DabaoZuo> dabaoZuo;

}  // namespace
