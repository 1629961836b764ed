#include "session/hud/PkMode.h"

#include "combat/attackRules.h"
#include "combat/events.h"
#include "combat/FightConfig.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/Column.h"
#include "screens/widgets/NewbieControl.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "session/messages.h"
#include "velm/Asker.h"
#include "velm/DialogManager.h"
#include "velm/UIMouseMgr.h"
#include "world/entities/User.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/replication/events.h"
#include "youshang_moshiUI.h"
#include "zhukongUI.h"

namespace {

bool isIn(const Node3D* node, const Node3D& whole) {
    while (node && node != &whole) node = node->parent();
    return node;
}

const ScriptEvent<int32_t> ChangePkState("ChangePkState");
constexpr int guildMode = 3;
constexpr const char* skins[] = {"btn_mshp", "btn_msqt", "btn_mszd", "btn_mshh", "btn_msse", "btn_mskf", "btn_mszy"};
constexpr int modes = std::size(skins);
constexpr double gap = 8;

}  // namespace

ButtonPopup::ButtonPopup(UIBase3D& button, std::shared_ptr<UIBase3D> view) : button_(button), view_(std::move(view)) {
    keepClearOf(*view_, Rank::List);
    UIMouseMgr::stage.add(UIEvent::click, then(&ButtonPopup::touched));
}

void ButtonPopup::toggle() {
    if (isOpen()) close();
    else DialogManager::current().getTopBox().addChild(view_);
}

// Whatever was chosen in it, the button waits for the answer.
void ButtonPopup::close() {
    Asker::leave(*view_, button_.self());
    view_->removeSelf();
}

void ButtonPopup::touched(const UIMouseEvent& touch) {
    if (!isIn(touch.hit, button_) && !isIn(touch.hit, *view_)) close();
}

struct PKmoshi : youshang_moshiUI {
    Callback clickBackCall;

    PKmoshi() {
        for (int mode = 0; mode < modes; ++mode) {
            but_[mode]->label(languageList(10040, mode));
            click(*but_[mode], [this, mode = int64_t(mode)] { clickBackCall(static_cast<int>(mode)); });
        }
    }
};

static const OfferAs showsMode("MZhuKong3D.changePKState", [](int32_t mode) { SendEvent(ChangePkState, mode); });
static const OfferProperty chosen("clickBackCall", &PKmoshi::clickBackCall);  // for scripts

PkMode::PkMode(zhukongUI& panel) : panel_(panel), menu_(makeObject<PKmoshi>()), popup_(panel.combo_pindao, menu_) {
    menu_->clickBackCall = then(&PkMode::PkbutClick);
    panel.combo_pindao.clickHandler(then(&PkMode::showMoShis));
    addEvent(Events::player_fightstate, &PkMode::ChangePackState);
    addEvent(Events::showpktishi, &PkMode::showPknewBie);
    addEvent(Events::minmapChangeid, [this](int32_t scene) {
        removeMoshi();
        endHint();
        // Guild fights guild there: who enters sees it on the button, and may still choose.
        scene == MAP_TOLVEK ? SendEvent(ChangePkState, guildMode) : restState();
    });
    addEvent(Events::mapChange, [](int32_t scene) {
        if (MapUtil::here() == MAP_TOLVEK && scene != MAP_TOLVEK) SendEvent(ChangePkState, myself().fightState);
    });
    addEvent(ChangePkState, &PkMode::show);
    addEvent(Events::cameBack, &PkMode::restState);
    restState();
}

void PkMode::ChangePackState(int mode) {
    myself().fightState = mode;
    restState();
}

void PkMode::restState() { show(imposedMode().value_or(myself().fightState)); }

void PkMode::show(int mode) {
    if (mode < 0 || mode >= modes) return;
    panel_.combo_pindao.skin(std::string("png.zuoshang.") + skins[mode]);
    panel_.combo_pindao.label(languageList(10040, mode));
}

void PkMode::showMoShis() {
    if (imposedMode()) return Alert("这里不能切换模式");
    endHint();
    UIBase3D& button = panel_.combo_pindao;
    menu_->setPosition(panel_.x() + button.x() + (button.width() - menu_->width()) / 2,
                       panel_.y() + button.y() - menu_->height() - gap);
    popup_.toggle();
}

void PkMode::PkbutClick(int mode) {
    removeMoshi();
    if (mode == guildMode && !myself().familyId) return alertLanguage(11306);
    if (mode != myself().fightState) con.Send(setFightMode, mode);
}

void PkMode::endHint() {
    if (hint_) hint_->removeFromParent();
}

void PkMode::showPknewBie() {
    if (hint_ || myself().fightState || !MapUtil::isBaseScene() || MapUtil::isLongcheng()) return;
    if (!dynamic_cast<User*>(session<FightConfig>().selected())) return;
    hint_ = make<NewbieView>();
    hint_->showDis(panel_.combo_pindao, NewbieView::Above, "", 2);
}
