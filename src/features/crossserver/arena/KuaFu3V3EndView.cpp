/*
 * Shows the result and reward of a team battle for ten seconds, then asks to leave the
 * battleground. showTeamResult() passes the result to data(), which fills the window and starts
 * the countdown; its end calls close(), which sends the exit event. Both buttons store the
 * battleground in KuaFuDataControl, which signs the player up again once he has left.
 */
#include "features/crossserver/arena/KuaFuSurplusView.h"
#include "features/crossserver/battles/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "kuafu_3v3_chenggongUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/DialogManager.h"
#include "world/map/MapUtil.h"

namespace {

// How a battle of teams ended. It leads out, and back into the next one for whoever wants that.
class KuaFu3V3EndView : public kuafu_3v3_chenggongUI {
public:
    KuaFu3V3EndView() {
        constexpr int32_t waitsAgain = 20089;
        award_.setPosition(0, 146);
        award_.targetObj(0, width());
        left_.overHandler(then([this] { close(); }));
        // The window stays open here, so the player leaves only when it closes later.
        click(putong_01, [this] {
            alertLanguage(waitsAgain);
            session<KuaFuDataControl>().continueMateBattID = result_.id;
            SendEvent(Events::S_MobileKuaFuContinueMate, result_.id, result_.teamNumber);
        });
        click(putong_02, [this] { session<KuaFuDataControl>().continueMateBattID = result_.id, close(); });
    }
    void data(const TeamBattleResult& result) {
        constexpr int toRead = 10;
        result_ = result;
        name1.fillIn(result.jifen);
        const Value& battle = table("battle")[Map_SangShi];
        // `win` counts from 1, the entries from 0: 2 picks entry 1.
        setBoundAward(award_, battle["award_item"][result.win - 1], battle["award_num"][result.win - 1]);
        DialogManager::current().closeAll();
        popup();
        session<KuaFuSurplusView>().close("type");
        left_.start(toRead);
    }
    void close(const std::string& type = {}) override {
        // Read before the base class closes the window; a repeated close() then sends no second
        // exit.
        bool wasShown = isPopup();
        left_.stop();
        kuafu_3v3_chenggongUI::close(type);
        if (wasShown && MapUtil::here() == result_.id) SendEvent(Events::MobileKuaFuExitBattleground, result_.id);
    }

private:
    BaseBoxpanel& award_ = add<BaseBoxpanel>(5, 1);
    TeamBattleResult result_{};
    Countdown left_{time_text};
};

}  // namespace

void showTeamResult(const TeamBattleResult& result) { session<KuaFu3V3EndView>().data(result); }
