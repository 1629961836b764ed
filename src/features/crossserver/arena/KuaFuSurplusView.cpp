#include "features/crossserver/arena/KuaFuSurplusView.h"

#include "features/crossserver/battles/events.h"
#include "features/dungeons/team/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/ErrorUtil.h"
#include "velm/StageObj.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

void showTeamResult(const TeamBattleResult& result);

KuaFuSurplusView::KuaFuSurplusView() {
    closeOther = false;
    popupCenter(false);
}

void KuaFuSurplusView::data(const BattlegroundEntry& battle) {
    battle_ = battle;
    showLeader(false);
    describe_text.text(language(battle.id * 10));
    show();
    updateLayout();
    showTime();
    doLoop(1000, &KuaFuSurplusView::tick);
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
    clearTimer(&KuaFuSurplusView::tick);
    kuafu_shengyuUI::close(type);
}

void KuaFuSurplusView::updateLayout() {
    constexpr double besideMap = 214, fromTop = 6;
    kuafu_shengyuUI::updateLayout();
    setPosition(StageObj::stageWidth() - width() - besideMap, fromTop);
}

void KuaFuSurplusView::showTime() {
    constexpr int32_t untilBegin = 110050, untilEnd = 10020;
    constexpr uint32_t green = 0x55E714, white = 0xFFFFFF;
    bool isBefore = battle_.reday_time > 0;
    time_text.text(isBefore ? language(untilBegin) + ":" : language(untilEnd));
    time_text.color(isBefore ? green : white);
    time_num.text(DateUtil::getPeriodTimes4(isBefore ? battle_.reday_time : battle_.start_time));
}

void KuaFuSurplusView::tick() {
    if (int32_t& left = battle_.reday_time > 0 ? battle_.reday_time : battle_.start_time; left > 0) {
        --left;
        return showTime();
    }
    clearTimer(&KuaFuSurplusView::tick);
    SendEvent(Events::MobileKuaFuExitBattleground, battle_.id);
}

namespace {

// Hears of battles of teams, and of the time that they have.
struct TeamBattleControl : BaseControl {
    TeamBattleControl() {
        reply(801114, [](const TeamBattleResult& result) { showTeamResult(result); });
        reply<Silent>(502251, [](const BattlegroundEntry& battle) {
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
