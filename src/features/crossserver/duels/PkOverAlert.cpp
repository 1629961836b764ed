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

// How a duel ended, and what it brought.
class PkOverAlert : public LeadsOut<kuafurongyao_jiesuanUI> {
public:
    PkOverAlert() {
        award_.setPosition(0, btn_zidong.y() - 90);
        award_.targetObj(btn_zidong.x(), btn_zidong.width());
        click(btn_zidong, [this] { close(); });
    }
    void setData(int32_t result, int32_t wins) {
        constexpr int toRead = 10;
        int32_t grade = DuelControl::getIndexByJifen(DuelControl::getJifen());
        const Value& award = DuelControl::terms()["award"][grade];
        clip_jiesuan.index(result);
        clip_dw.index(grade);
        setAwaditem(award_, award["award_item"][result], award["award_num"][result]);
        bool isRewarded = session<KuaFuDataControl>().getAwardNum(Map_1v1) < DuelControl::terms().i("times");
        showIf(isRewarded, award_);
        showIf(!isRewarded, yongwan);
        lab_jf.text(award["point"][result].s());
        lab_huosheng.text(std::to_string(wins));
        session<WayOut>().open(*this, toRead, wayOut(), lab_time);
        if (session<WayOut>().isOpen()) avatar().halt();  // else he looks for more of them
    }

private:
    // None for who is elsewhere by now.
    static Order wayOut() {
        if (MapUtil::isAi1V1()) return Events::s_exitfuben;
        return MapUtil::here() == Map_1v1 ? Order{Events::MobileKuaFuExitBattleground, Map_1v1} : Order();
    }
    BaseBoxpanel& award_ = add<BaseBoxpanel>(8, 1);
};
const Offer<&PkOverAlert::setData> resultForScripts;

}  // namespace

void DuelControl::showResult(int32_t result, int32_t wins) { session<PkOverAlert>().setData(result, wins); }
