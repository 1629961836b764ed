#include "features/crossserver/arena/KuaFuSurplusView.h"

#include "config/GlobalConfig.h"
#include "features/crossserver/battles/events.h"
#include "features/dungeons/team/events.h"
#include "screens/texts.h"
#include "velm/DialogManager.h"
#include "velm/UILayout.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

void showTeamResult(const TeamBattleResult& result);

KuaFuSurplusView::KuaFuSurplusView() {
    closeOther = false;
    popupCenter(false);
    UILayout::layout(*this, {Anchor::Far, Anchor::Near, 214, 6});  // beside the map
    left_.overHandler(then(&KuaFuSurplusView::over));
}

void KuaFuSurplusView::data(const BattlegroundEntry& battle) {
    battle_ = battle.id;
    begins_ = GlobalConfig::serverSeconds() + battle.reday_time, ends_ = begins_ + battle.start_time;
    showLeader(false);
    describe_num.text("");  // the first scores say it
    describe_text.text(language(battle.id * 10));
    show();
    DialogManager::current().toBottom(*this);  // what is open stays in reach
    showPhase();
}

void KuaFuSurplusView::shaRenMaxUserName(const std::string& name) {
    time_name.text(name);
    showLeader(true);
}

void KuaFuSurplusView::showLeader(bool on) {
    constexpr double high = 210, low = 120;
    showIf(on, time_text2, time_name, maxbg);
    img_di.height(on ? high : low);
}

void KuaFuSurplusView::close(const std::string& type) {
    if (MapUtil::isKuaFu() && type != "type") return;
    left_.stop();
    kuafu_shengyuUI::close(type);
}

void KuaFuSurplusView::showPhase() {
    constexpr uint32_t green = 0x55E714, white = 0xFFFFFF;
    int32_t toBegin = GlobalConfig::daojishi(begins_);
    bool isBefore = toBegin > 0;
    time_text.text(isBefore ? language(Texts::preparation) + ":" : language(Texts::timeLeft));
    time_text.color(isBefore ? green : white);
    left_.start(isBefore ? toBegin : GlobalConfig::daojishi(ends_));
}

void KuaFuSurplusView::over() {
    if (GlobalConfig::daojishi(ends_) > 0) showPhase();
    else SendEvent(Events::MobileKuaFuExitBattleground, battle_);
}

namespace {

// Hears of battles of teams, and of the time that they have.
struct TeamBattleControl : BaseControl {
    TeamBattleControl() {
        reply(801114, [](const TeamBattleResult& result) { showTeamResult(result); });
        reply(502251, [](const BattlegroundEntry& battle) {
            if (MapUtil::isKuaFu(battle.id)) session<KuaFuSurplusView>().data(battle);
        });
        addEvent(Events::sangshiuptate, [] {
            auto* view = session().find<KuaFuSurplusView>();
            const auto& scores = session<KuaFuDataControl>().sangShiData;
            if (!view || !view->isPopup()) return;
            view->surplusPeople(scores.one);
            if (!scores.list.empty() && scores.list[0].jifen) view->shaRenMaxUserName(scores.list[0].name);
        });
        addEvent(Events::minmapChangeid, [](int32_t scene) {
            auto* view = session().find<KuaFuSurplusView>();
            if (view && !MapUtil::isKuaFu(scene)) view->close("type");
        });
    }
};
const Controller<TeamBattleControl> teamBattleControl;

}  // namespace
