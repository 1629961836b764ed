#include "paodianUI.h"
#include "screens/Column.h"
#include "screens/panels/rules.h"
#include "screens/widgets/ClipText.h"
#include "script/Offer.h"
#include "session/hud/events.h"
#include "session/hud/PaoDianTishiView.h"
#include "session/messages.h"
#include "velm/App.h"
#include "velm/Tween.h"
#include "world/events.h"

namespace {

// In some scenes the player gets experience every few seconds, without doing anything (泡点). This bar shows how much
// he has got, and when he gets more.
class NPCPaodianTakeView : public paodianUI {
public:
    NPCPaodianTakeView() {
        standInColumn(*this, Rank::Gain, Anchor::Far, 240);
        mouseEnabled = mouseChildren = false;
        gained_.setPosition(digitClip.x(), digitClip.y());
        digitClip.removeSelf();
        addEvent(Events::minmapChangeid, [this](int32_t) { removeSelf(); });
    }
    void show() override { App::getBottom().addChildAt(self(), 0); }
    void upDateExp() {
        constexpr double secondsBetweenGains = 5;
        if (!isPopup()) show();
        gained_.text(std::to_string(*session<PaoDianTishiView>().isMobai));
        nextGainBar.value(0);
        Tween::to(nextGainBar, secondsBetweenGains, {.value = 1}, {}, Ease::linear);
    }

private:
    ClipText& gained_ = add<ClipText>();
};

// Hears of the experience that the scene gives, and shows both windows for it.
struct GainsControl : BaseControl {
    Here<int32_t> kind;  // why the player gets experience in this scene, 0 if he doesn't

    GainsControl() {
        addEvent(Events::r_paodianchongzhi, [] { session<NPCPaodianTakeView>().upDateExp(); });
        reply(worshipRateChanged, [this](int32_t newKind, int32_t rate) {
            auto& worship = session<PaoDianTishiView>();
            worship.beishu = rate;
            *kind = newKind;
            if (newKind) return SendEvent(Events::r_paodianchongzhi);
            worship.removeSelf();
            session<NPCPaodianTakeView>().removeSelf();
        });
    }
};
const Controller<GainsControl> gainsControl;
const Registered<NPCPaodianTakeView> gains("paodian", BesideTheWorld);
const Offer<&NPCPaodianTakeView::show, &NPCPaodianTakeView::upDateExp> gainsForScripts;
const OfferAs hidesGains("NPCPaodianTakeView.close", [] { session<NPCPaodianTakeView>().removeSelf(); });
const OpenRule gainsHere("paodian", [] { return *session<GainsControl>().kind != 0; });
const OfferAs kindOfGains("GlobalVar.paodianType", Told{[] { return *session<GainsControl>().kind; }});

}  // namespace
