#include "base/number.h"
#include "features/social/team/events.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/widgets/TapAway.h"
#include "script/Offer.h"
#include "tuanduifuben_wodeUI.h"

namespace {

constexpr int32_t unit = 10000;  // the player enters the combat power in units of 10000
constexpr int32_t mostUnits = 200000;
constexpr int32_t aimTexts = 1924;

// The window in which the player sets the aim of a team, and the combat power that it requires (队伍设置). It founds a
// new team if he has none.
class TeamFuBenCreat : public TapAway<tuanduifuben_wodeUI> {
public:
    TeamFuBenCreat() {
        below = 90;  // the unfolded menu is longer than the window
        aimMenu.fillFrom(aimTexts);
        aimMenu.choose(then(&TeamFuBenCreat::choose));
        for (UIBase3D* part : {static_cast<UIBase3D*>(&aimButton), static_cast<UIBase3D*>(&unfoldClip)})
            click(*part, [this] { aimMenu.turn(); });
        powerInput.restrict("0-9");
        powerInput.maxChars(6);
        listen(powerInput, UIEvent::focusIn, [this] { powerInput.text(""); });
        for (UIEvent event : {UIEvent::change, UIEvent::focusOut})
            listen(powerInput, event, [this] { showPower(enteredPower()); });
        click(okButton, &TeamFuBenCreat::confirm);
        server_.reply({Events::creat_team_data, Events::send_xiugaiTeamInfo}, [this] { close(); });
    }
    void show() override {
        isNew_ = !session<TeamDataManager>().isTeam();
        choose(isNew_ ? 0 : myself().hlvl);
        showPower(isNew_ ? 0 : myself().nhlvl / unit);
        TapAway::show();
    }

private:
    void choose(int aim) {
        if (aim < 0) return;
        aim_ = aim;
        aimButton.label(languageList(aimTexts, aim));
        aimMenu.visible(false);
    }
    int32_t enteredPower() const { return std::min(toInt(toNumber(powerInput.text())), mostUnits); }
    void showPower(int32_t units) { powerInput.text(std::to_string(std::max(units, 0))); }
    void confirm() {
        if (isNew_) SendEvent(Events::creat_team_data, aim_, enteredPower() * unit);
        else SendEvent(Events::send_xiugaiTeamInfo, aim_, enteredPower() * unit);
    }

    BaseControl server_;
    bool isNew_ = true;
    int aim_ = 0;
};
const Registered<TeamFuBenCreat> teamFuBenCreat;
const OfferMember show("showView", &TeamFuBenCreat::show);  // for scripts

}  // namespace
