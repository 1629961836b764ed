/*
 * Shows the experience per second, the factor and the amount gained. The event, message 19 and
 * scripts lead to upDateText, which works only in MAP_THRONE and adds the window unless the player
 * has closed it there. It fills templates that were taken from the labels at construction, so a
 * refresh doesn't depend on the text shown before.
 */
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

constexpr double secondsBetweenGains = 5;

}  // namespace

PaoDianTishiView::PaoDianTishiView() {
    standInColumn(*this, Rank::Gain, Anchor::Far, 260);
    click(closeButton, [this] {
        *isClosed_ = true;
        removeSelf();
    });
    addEvent(Events::r_paodianchongzhi, &PaoDianTishiView::upDateText);
    // isClosed_ stays as it is here, so this removal doesn't keep the window from coming back.
    addEvent(Events::minmapChangeid, [this](int32_t) { removeSelf(); });
}

void PaoDianTishiView::upDateText() {
    if (MapUtil::here() != MAP_THRONE) return;
    if (!parent() && !*isClosed_) App::getBottom().addChild(*this);
    const Value& row = table("paodian")[myself().lvl];
    if (row.isNull()) return;
    // With worship_exp 500 and beishu 2, a gain of 1000 every 5 seconds makes 200 per second.
    double perSecond = row.d("worship_exp") * beishu / secondsBetweenGains;
    rateLabel.text(fillIn(rateText_, {numberText(perSecond)}));
    factorLabel.text(fillIn(factorText_, {std::to_string(beishu)}));
    gainedLabel.text(fillIn(gainedText_, {std::to_string(*isMobai)}));
}

static const Controller<PaoDianTishiView> paoDianTishiView;
static const OnFight factorChanged(19, [](PlayerData&, int32_t factor) {
    // The factor has to be stored before the refresh, because upDateText reads it from beishu.
    auto& window = session<PaoDianTishiView>();
    window.beishu = factor;
    window.upDateText();
});
static const OfferAs gainedHere("GlobalVar.isMobai", Told{[] { return *session<PaoDianTishiView>().isMobai; }});
static const Offer<&PaoDianTishiView::upDateText> worship;
static const OfferAs windowCalls[] = {
    {"PaoDianTishiView.show", [] { App::getBottom().addChild(session<PaoDianTishiView>()); }},
    {"PaoDianTishiView.close", [] { session<PaoDianTishiView>().removeSelf(); }},
};
static const OfferProperty gainsBy("beishu", &PaoDianTishiView::beishu);
