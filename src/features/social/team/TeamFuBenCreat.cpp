#include "base/number.h"
#include "features/social/team/events.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "screens/widgets/TapAway.h"
#include "tuanduifuben_wodeUI.h"

namespace {

constexpr int32_t unit = 10000, most = 200000;

// What a team is for, and the combat power that it asks for: of the player's own team, or of a new one.
class TeamFuBenCreat : public TapAway<tuanduifuben_wodeUI> {
public:
    TeamFuBenCreat() {
        mubiao.labels(language(1924));
        below = 60;  // the last choice hangs over the edge
        text_money.restrict("0-9"), text_money.maxChars(6);
        listen(text_money, UIEvent::focusIn, [this] { text_money.text(""); });
        for (UIEvent event : {UIEvent::change, UIEvent::focusOut})
            listen(text_money, event, [this] { showPower(power()); });
        click(but_1, &TeamFuBenCreat::confirm);
    }
    void show() override {
        isNew_ = !session<TeamDataManager>().isTeam();
        mubiao.selectedIndex(isNew_ ? 0 : myself().hlvl);
        showPower(isNew_ ? 0 : myself().nhlvl / unit);
        TapAway::show();
    }

private:
    int32_t power() const { return std::min(toInt(toNumber(text_money.text())), most); }
    void showPower(int32_t power) { text_money.text(std::to_string(std::max(power, 0))); }
    void confirm() {
        if (isNew_) SendEvent(Events::creat_team_data, mubiao.selectedIndex(), power() * unit);
        else SendEvent(Events::send_xiugaiTeamInfo, mubiao.selectedIndex(), power() * unit);
        close();
    }

    bool isNew_ = true;
};
const Registered<TeamFuBenCreat> teamFuBenCreat;

}  // namespace
