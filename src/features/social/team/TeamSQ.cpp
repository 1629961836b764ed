#include "features/social/team/events.h"
#include "features/social/team/messages.h"
#include "gamedata/MoreUtil.h"
#include "screens/texts.h"
#include "velm/OfferRow.h"
#include "zudui_yaoqing_renwukuangUI.h"
#include "zudui_yaoqingUI.h"

namespace {

constexpr int32_t application = 1;

struct YQTeamList : zudui_yaoqing_renwukuangUI {
    int64_t id = 0;
    YQTeamList() {
        click(but_ty, [this] {
            SendEvent(Events::tong_team, id, application);
            answered(true);
        });
        click(but_jj, [this] {
            SendEvent(Events::jujue_team, id);
            answered(true);
        });
    }
    void dataSource(const TeamApplicant& who) {
        id = who.id;
        lab_name.text(who.name);
        lab_lvl.text(std::to_string(who.lvl) + language(Texts::level));
        lab_zy.text(MoreUtil::jobName(who.faction));
        showIf(false, wanjiabanghui);
        answered(false);
    }
    void answered(bool on) {
        but_ty.disabled(on);
        but_jj.disabled(on);
    }
};

// Who would like to join the player's team.
struct TeamSQ : zudui_yaoqingUI {
    TeamSQ() {
        closeOther = false;
        addEvent(Events::r_team_shenqing,
                 [this](const std::vector<TeamApplicant>& all) { Flist.array<YQTeamList>(all); });
    }
    void opened() override { SendEvent(Events::s_team_shenqing); }
};
const Registered<TeamSQ> teamsq("teamsq");
const OfferRow<YQTeamList, TeamApplicant> applicantRow;

}  // namespace
