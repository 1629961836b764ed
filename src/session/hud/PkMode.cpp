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

// True if `node` is `whole` or lies within it.
bool isIn(const Node3D* node, const Node3D& whole) {
    while (node && node != &whole) node = node->parent();
    return node;
}

const ScriptEvent<int32_t> ChangePkState("ChangePkState");  // another mode is to be shown on the button
constexpr int guildMode = 3;
constexpr int32_t modeNames = 10040, noGuild = 11306;  // texts
// The pictures of the modes, in their order.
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

// Closes the view. If the player has just chosen something there, the button takes no taps until the server has
// answered.
void ButtonPopup::close() {
    Asker::leave(*view_, button_.self());
    view_->removeSelf();
}

void ButtonPopup::touched(const UIMouseEvent& touch) {
    if (!isIn(touch.hit, button_) && !isIn(touch.hit, *view_)) close();
}

// The menu with all fight modes.
struct PKmoshi : youshang_moshiUI {
    Callback clickBackCall;  // gets the chosen mode

    PKmoshi() {
        for (int mode = 0; mode < modes; ++mode) {
            modeButton[mode]->label(languageList(modeNames, mode));
            click(*modeButton[mode], [this, mode = int64_t(mode)] { clickBackCall(static_cast<int>(mode)); });
        }
    }
};

static const OfferAs showsMode("MZhuKong3D.changePKState", [](int32_t mode) { SendEvent(ChangePkState, mode); });
static const OfferProperty menuHandler("clickBackCall", &PKmoshi::clickBackCall);

// Connects the button with the menu of fight modes, and keeps the mode on the button up to date.
PkMode::PkMode(zhukongUI& panel) : panel_(panel), menu_(makeObject<PKmoshi>()), popup_(panel.fightModeButton, menu_) {
    menu_->clickBackCall = then(&PkMode::PkbutClick);
    panel.fightModeButton.clickHandler(then(&PkMode::showMoShis));
    addEvent(Events::player_fightstate, &PkMode::ChangePackState);  // the server has changed the mode
    addEvent(Events::showpktishi, &PkMode::showPknewBie);           // the player can't attack his target
    // When the player enters MAP_TOLVEK, where guilds fight each other, the button shows the guild mode, though his own
    // mode stays. When he leaves that scene, the button shows his own mode again.
    addEvent(Events::minmapChangeid, [this](int32_t scene) {
        removeMoshi();
        endHint();
        if (scene == MAP_TOLVEK) SendEvent(ChangePkState, guildMode);
        else restState();
    });
    addEvent(Events::mapChange, [](int32_t scene) {
        bool leavesGuildWar = MapUtil::here() == MAP_TOLVEK && scene != MAP_TOLVEK;
        if (leavesGuildWar) SendEvent(ChangePkState, myself().fightState);
    });
    addEvent(ChangePkState, &PkMode::show);
    addEvent(Events::cameBack, &PkMode::restState);  // after a lost connection
    restState();
}

// The server has changed the player's mode.
void PkMode::ChangePackState(int mode) {
    myself().fightState = mode;
    restState();
}

// Shows the mode that the scene imposes, or else the player's own.
void PkMode::restState() { show(imposedMode().value_or(myself().fightState)); }

void PkMode::show(int mode) {
    if (mode < 0 || mode >= modes) return;
    panel_.fightModeButton.skin(std::string("png.zuoshang.") + skins[mode]);
    panel_.fightModeButton.label(languageList(modeNames, mode));
}

// Opens or closes the menu above the button.
void PkMode::showMoShis() {
    if (imposedMode()) return Alert("这里不能切换模式");
    endHint();
    UIBase3D& button = panel_.fightModeButton;
    double centre = panel_.x() + button.x() + button.width() / 2, top = panel_.y() + button.y();
    menu_->setPosition(centre - menu_->width() / 2, top - menu_->height() - gap);
    popup_.toggle();
}

void PkMode::PkbutClick(int mode) {
    removeMoshi();
    if (mode == guildMode && !myself().familyId) return alertLanguage(noGuild);
    if (mode != myself().fightState) con.Send(setFightMode, mode);
}

void PkMode::endHint() {
    if (hint_) hint_->removeFromParent();
}

// Shows the arrow if the player has selected another player in a public scene, but is in the peace mode.
void PkMode::showPknewBie() {
    bool isPeaceful = !myself().fightState;
    if (hint_ || !isPeaceful || !MapUtil::isBaseScene() || MapUtil::isLongcheng()) return;
    bool hasSelectedPlayer = dynamic_cast<User*>(session<FightConfig>().selected());
    if (!hasSelectedPlayer) return;
    hint_ = make<NewbieView>();
    hint_->showDis(panel_.fightModeButton, NewbieView::Above, "", 2);
}
