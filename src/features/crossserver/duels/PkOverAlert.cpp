#include "features/crossserver/battles/events.h"
#include "features/crossserver/duels/DuelControl.h"
#include "features/dungeons/events.h"
#include "gamedata/Scenes.h"
#include "kuafurongyao_jiesuanUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "world/map/MapUtil.h"
#include "world/notices/WayOut.h"
#include "world/player/Player.h"

namespace {

// The result of a duel, with its reward. Afterwards the player is led out of the scene.
class PkOverAlert : public LeadsOut<kuafurongyao_jiesuanUI> {
public:
    PkOverAlert() {
        award_.setPosition(0, leaveButton.y() - 90);
        award_.targetObj(leaveButton.x(), leaveButton.width());
        click(leaveButton, [this] { close(); });
    }
    // Shows the result of a duel: 0 is a victory, 1 a draw, and 2 a defeat. `wins` counts the player's victories.
    void setData(int32_t result, int32_t wins) {
        int32_t grade = DuelControl::getIndexByJifen(DuelControl::getJifen());
        const Value& award = DuelControl::terms()["award"][grade];
        resultClip.index(result);
        gradeClip.index(grade);
        pointsLabel.text(award["point"][result].s());
        winsLabel.text(std::to_string(wins));

        int32_t rewardsToday = session<KuaFuDataControl>().getAwardNum(Map_1v1);
        bool isRewarded = rewardsToday < DuelControl::terms().i("times");
        setAwaditem(award_, award["award_item"][result], award["award_num"][result]);
        showIf(isRewarded, award_);
        showIf(!isRewarded, noRewardImage);

        constexpr int secondsToRead = 10;
        session<WayOut>().open(*this, secondsToRead, wayOut(), timeLabel);
        // If the player is still in the duel's scene, his role would go on fighting automatically, so it is stopped.
        bool isStillThere = session<WayOut>().isOpen();
        if (isStillThere) avatar().halt();
    }

private:
    // How the player leaves the duel. Empty if he has left it already.
    static Order wayOut() {
        if (MapUtil::isAi1V1()) return Events::s_exitfuben;
        if (MapUtil::here() == Map_1v1) return {Events::MobileKuaFuExitBattleground, Map_1v1};
        return {};
    }
    BaseBoxpanel& award_ = add<BaseBoxpanel>(8, 1);
};
const Offer<&PkOverAlert::setData> resultForScripts;

}  // namespace

void DuelControl::showResult(int32_t result, int32_t wins) { session<PkOverAlert>().setData(result, wins); }
