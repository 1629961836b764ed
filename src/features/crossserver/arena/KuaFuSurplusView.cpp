#include "config/GlobalConfig.h"
#include "features/crossserver/arena/messages.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/dungeons/team/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "kuafu_3v3_chenggongUI.h"
#include "kuafu_shengyuUI.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "velm/DialogManager.h"
#include "velm/UILayout.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/WayOut.h"

namespace {

// At the right edge during a battle: how long it lasts, how many are left, and who leads.
class KuaFuSurplusView : public kuafu_shengyuUI {
public:
    BattlegroundEntry battle;

    KuaFuSurplusView() {
        closeOther = false;
        popupCenter(false);
        UILayout::layout(*this, {Anchor::Far, Anchor::Near, 214, 94});  // beside the map, below the frame of a boss
        left_.overHandler(then(&KuaFuSurplusView::over));
    }
    void data(const BattlegroundEntry& entered) {
        battle = entered;
        begins_ = GlobalConfig::secondsAfter(battle.reday_time);
        ends_ = GlobalConfig::secondsAfter(int64_t{battle.reday_time} + battle.start_time);
        showLeader(false);
        describe_num.text("");  // the first scores say it
        describe_text.text(language(battle.id * 10));
        show();
        DialogManager::current().toBottom(*this);  // what is open stays in reach
        showPhase();
    }
    void surplusPeople(int32_t count) { describe_num.text(std::to_string(count)); }
    void shaRenMaxUserNma(const std::string& name) {
        time_name.text(name);
        showLeader(true);
    }
    // It stays as long as the player is there, unless the type is "type".
    void close(const std::string& type = {}) override {
        if (MapUtil::isKuaFu() && type != "type") return;
        left_.stop();
        kuafu_shengyuUI::close(type);
    }

private:
    void showPhase() {
        constexpr uint32_t green = 0x55E714, white = 0xFFFFFF;
        int32_t toBegin = GlobalConfig::daojishi(begins_);
        bool isBefore = toBegin > 0;
        time_text.text(isBefore ? language(Texts::preparation) + ":" : language(Texts::timeLeft));
        time_text.color(isBefore ? green : white);
        left_.start(isBefore ? toBegin : GlobalConfig::daojishi(ends_));
    }
    void over() {
        if (GlobalConfig::daojishi(ends_) > 0) showPhase();
        else SendEvent(Events::MobileKuaFuExitBattleground, battle.id);
    }
    void showLeader(bool on) {
        constexpr double high = 100, low = 68;
        showIf(on, time_text2, time_name, maxbg);
        img_di.height(on ? high : low);
    }

    int32_t begins_ = 0, ends_ = 0;  // in seconds of the server
    Countdown left_{time_num, DateUtil::getPeriodTimes4};
};

// How a battle of teams ended. It leads out, and back into the next one for whoever wants that.
class KuaFu3V3EndView : public LeadsOut<kuafu_3v3_chenggongUI> {
public:
    TeamBattleResult result;

    KuaFu3V3EndView() {
        constexpr int32_t waitsAgain = 20089;
        award_.setPosition(0, 146);
        award_.targetObj(0, width());
        click(putong_01, [this] {
            alertLanguage(waitsAgain);
            session<KuaFuDataControl>().continueMateBattID = result.id;
            SendEvent(Events::S_MobileKuaFuContinueMate, result.id, result.teamNumber);
        });
        click(putong_02, [this] {
            session<KuaFuDataControl>().continueMateBattID = result.id;
            close();
        });
    }
    void data(const TeamBattleResult& told) {
        result = told;
        name1.fillIn(result.jifen);
        const Value& battle = table("battle")[Map_SangShi];
        setBoundAward(award_, battle["award_item"][result.win - 1], battle["award_num"][result.win - 1]);
    }
    void show() override {
        constexpr int toRead = 10;
        session<KuaFuSurplusView>().close("type");
        session<WayOut>().open(*this, toRead, {Events::MobileKuaFuExitBattleground, result.id}, time_text);
    }
    // It leads out, unless the type is "type".
    void close(const std::string& type = {}) override {
        if (type != "type") LeadsOut::close(type);
        else if (isPopup()) session<WayOut>().close();
    }

private:
    BaseBoxpanel& award_ = add<BaseBoxpanel>(5, 1);
};

// Hears of battles of teams, and of the time that they have.
struct TeamBattleControl : BaseControl {
    TeamBattleControl() {
        reply(teamBattleEnded, [](const TeamBattleResult& result) {
            session<KuaFu3V3EndView>().data(result);
            session<KuaFu3V3EndView>().show();
        });
        reply(Events::MobileKuaFuIntoBattleground,
              [](const BattlegroundEntry& battle) {  // not every server says how long it lasts
                  if (MapUtil::isKuaFu(battle.id) && battle.start_time) session<KuaFuSurplusView>().data(battle);
              });
        addEvent(Events::sangshiuptate, [] {
            auto* view = session().find<KuaFuSurplusView>();
            const auto& scores = *session<KuaFuDataControl>().sangShiData;
            if (!view || !view->isPopup()) return;
            if (scores.one) view->surplusPeople(scores.one);
            if (!scores.list.empty() && scores.list[0].jifen) view->shaRenMaxUserNma(scores.list[0].name);
        });
        addEvent(Events::minmapChangeid, [](int32_t scene) {
            auto* view = session().find<KuaFuSurplusView>();
            if (view && !MapUtil::isKuaFu(scene)) view->close("type");
        });
    }
};
const Controller<TeamBattleControl> teamBattleControl;
const Offer<&KuaFuSurplusView::surplusPeople, &KuaFuSurplusView::shaRenMaxUserNma> forScripts;
struct Survival {
    int32_t battid, reday_time, start_time;
};
const OfferProperty battlesForScripts[] = {
    {"data",
     [](KuaFuSurplusView& view) {
         return Survival{view.battle.id, view.battle.reday_time, view.battle.start_time};
     },
     [](KuaFuSurplusView& view, Survival told) {
         view.data({told.battid, told.reday_time, told.start_time});
     }},
    {"data", [](KuaFu3V3EndView& view) { return view.result; },
     [](KuaFu3V3EndView& view, TeamBattleResult told) { view.data(told); }},
};

}  // namespace
