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

// In some places experience comes by itself, every few seconds. How much it was so far, and when more comes.
class NPCPaodianTakeView : public paodianUI {
public:
    NPCPaodianTakeView() {
        standInColumn(*this, Rank::Gain, Anchor::Far, 240);
        mouseEnabled = mouseChildren = false;
        gained_.setPosition(clip_num.x(), clip_num.y());
        clip_num.removeSelf();
        addEvent(Events::minmapChangeid, [this](int32_t) { removeSelf(); });
    }
    void show() override { App::getBottom().addChildAt(self(), 0); }
    void upDateExp() {
        constexpr double secondsBetween = 5;
        if (!isPopup()) show();
        gained_.text(std::to_string(*session<PaoDianTishiView>().isMobai));
        paodianzhong.value(0);
        Tween::to(paodianzhong, secondsBetween, {.value = 1}, {}, Ease::linear);
    }

private:
    ClipText& gained_ = add<ClipText>();
};

struct GainsControl : BaseControl {
    Here<int32_t> kind;  // of what brings it here; 0 where nothing does

    GainsControl() {
        addEvent(Events::r_paodianchongzhi, [] { session<NPCPaodianTakeView>().upDateExp(); });
        reply(worshipRateChanged, [this](int32_t there, int32_t rate) {
            auto& tip = session<PaoDianTishiView>();
            tip.beishu = rate;
            *kind = there;
            if (there) return SendEvent(Events::r_paodianchongzhi);
            tip.removeSelf();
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
