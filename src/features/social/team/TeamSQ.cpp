#include "features/social/team/events.h"
#include "features/social/team/messages.h"
#include "gamedata/MoreUtil.h"
#include "screens/texts.h"
#include "velm/OfferRow.h"
#include "zudui_yaoqing_renwukuangUI.h"
#include "zudui_yaoqingUI.h"

namespace {

constexpr int32_t application = 1;  // what is accepted: not an invitation

// A row in the list of applicants, with the buttons to accept and to refuse the player.
struct YQTeamList : zudui_yaoqing_renwukuangUI {
    int64_t id = 0;
    YQTeamList() {
        click(acceptButton, [this] {
            SendEvent(Events::tong_team, id, application);
            disableButtons(true);
        });
        click(refuseButton, [this] {
            SendEvent(Events::jujue_team, id);
            disableButtons(true);
        });
    }
    void dataSource(const TeamApplicant& applicant) {
        id = applicant.id;
        nameLabel.text(applicant.name);
        levelLabel.text(std::to_string(applicant.lvl) + language(Texts::level));
        classLabel.text(MoreUtil::jobName(applicant.faction));
        showIf(false, guildLabel);
        disableButtons(false);
    }
    void disableButtons(bool on) {
        acceptButton.disabled(on);
        refuseButton.disabled(on);
    }
};

// The window with the players who want to join the player's team (入队申请).
struct TeamSQ : zudui_yaoqingUI {
    TeamSQ() {
        closeOther = false;
        addEvent(Events::r_team_shenqing,
                 [this](const std::vector<TeamApplicant>& applicants) { applicantList.array<YQTeamList>(applicants); });
    }
    void opened() override { SendEvent(Events::s_team_shenqing); }
};
const Registered<TeamSQ> teamsq("teamsq");
const OfferRow<YQTeamList, TeamApplicant> applicantRow;

}  // namespace
