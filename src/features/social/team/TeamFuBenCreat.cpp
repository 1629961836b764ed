#include "base/number.h"
#include "features/social/team/events.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/widgets/TapAway.h"
#include "script/Offer.h"
#include "tuanduifuben_wodeUI.h"

namespace {

constexpr int32_t unit = 10000, most = 200000, aims = 1924;

// What a team is for, and the combat power that it asks for: of the player's own team, or of a new one.
class TeamFuBenCreat : public TapAway<tuanduifuben_wodeUI> {
public:
    TeamFuBenCreat() {
        below = 90;  // the last choices hang over the edge
        tips_gd.fillFrom(aims);
        tips_gd.choose(then(&TeamFuBenCreat::choose));
        for (UIBase3D* part : {static_cast<UIBase3D*>(&mubiao), static_cast<UIBase3D*>(&clip_la)})
            click(*part, [this] { tips_gd.turn(); });
        text_money.restrict("0-9");
        text_money.maxChars(6);
        listen(text_money, UIEvent::focusIn, [this] { text_money.text(""); });
        for (UIEvent event : {UIEvent::change, UIEvent::focusOut})
            listen(text_money, event, [this] { showPower(power()); });
        click(but_1, &TeamFuBenCreat::confirm);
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
        mubiao.label(languageList(aims, aim));
        tips_gd.visible(false);
    }
    int32_t power() const { return std::min(toInt(toNumber(text_money.text())), most); }
    void showPower(int32_t power) { text_money.text(std::to_string(std::max(power, 0))); }
    void confirm() {
        if (isNew_) SendEvent(Events::creat_team_data, aim_, power() * unit);
        else SendEvent(Events::send_xiugaiTeamInfo, aim_, power() * unit);
    }

    BaseControl server_;
    bool isNew_ = true;
    int aim_ = 0;
};
const Registered<TeamFuBenCreat> teamFuBenCreat;
const OfferMember asksFor("showView", &TeamFuBenCreat::show);  // for scripts

}  // namespace
