#include "session/hud/PaoDianTishiView.h"

#include "base/number.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/Column.h"
#include "script/Offer.h"
#include "session/hud/events.h"
#include "velm/App.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/replication/updates.h"

namespace {

constexpr double secondsBetween = 5;

}  // namespace

PaoDianTishiView::PaoDianTishiView() {
    standInColumn(*this, Rank::Gain, Anchor::Far, 260);
    click(btn_gb, [this] {
        *isClosed_ = true;
        removeSelf();
    });
    addEvent(Events::r_paodianchongzhi, &PaoDianTishiView::upDateText);
    addEvent(Events::minmapChangeid, [this](int32_t) { removeSelf(); });
}

void PaoDianTishiView::upDateText() {
    if (MapUtil::here() != MAP_THRONE) return;
    if (!parent() && !*isClosed_) App::getBottom().addChild(*this);
    const Value& row = table("paodian")[myself().lvl];
    if (row.isNull()) return;
    lab_nl.text(fillIn(rate_, {numberText(row.d("worship_exp") * beishu / secondsBetween)}));
    lab_sj.text(fillIn(times_, {std::to_string(beishu)}));
    lab_jysx.text(fillIn(gained_, {std::to_string(*isMobai)}));
}

static const Controller<PaoDianTishiView> paoDianTishiView;
static const OnFight rate(19, [](PlayerData&, int32_t times) {
    auto& tip = session<PaoDianTishiView>();
    tip.beishu = times;
    tip.upDateText();
});
static const OfferAs onBlackboard("GlobalVar.isMobai", Told{[] { return *session<PaoDianTishiView>().isMobai; }});
static const Offer<&PaoDianTishiView::upDateText> worship;
static const OfferAs shownByOthers[] = {
    {"PaoDianTishiView.show", [] { App::getBottom().addChild(session<PaoDianTishiView>()); }},
    {"PaoDianTishiView.close", [] { session<PaoDianTishiView>().removeSelf(); }},
};
static const OfferProperty gainsBy("beishu", &PaoDianTishiView::beishu);
