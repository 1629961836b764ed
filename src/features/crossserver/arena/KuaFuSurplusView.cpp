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

// At the right edge during a battle: the time that is left, the number of survivors, and the leading player.
class KuaFuSurplusView : public kuafu_shengyuUI {
public:
    BattlegroundEntry battle;

    KuaFuSurplusView() {
        closeOther = false;
        popupCenter(false);
        UILayout::layout(*this, {Anchor::Far, Anchor::Near, 214, 94});  // beside the map, below the frame of a boss
        countdown_.overHandler(then(&KuaFuSurplusView::over));
    }
    void data(const BattlegroundEntry& entered) {
        battle = entered;
        begins_ = GlobalConfig::secondsAfter(battle.reday_time);
        ends_ = GlobalConfig::secondsAfter(int64_t{battle.reday_time} + battle.start_time);
        showLeader(false);
        survivorsLabel.text("");  // until the first scores come
        survivorsCaption.text(language(battle.id * 10));
        show();
        DialogManager::current().toBottom(*this);  // other windows stay above it
        showPhase();
    }
    void surplusPeople(int32_t count) { survivorsLabel.text(std::to_string(count)); }
    void shaRenMaxUserNma(const std::string& name) {
        leaderLabel.text(name);
        showLeader(true);
    }
    // On a battleground only the type "type" closes the panel, so that it stays when another window opens.
    void close(const std::string& type = {}) override {
        if (MapUtil::isKuaFu() && type != "type") return;
        countdown_.stop();
        kuafu_shengyuUI::close(type);
    }

private:
    // Counts down to the beginning of the fight, and afterwards to its end.
    void showPhase() {
        constexpr uint32_t green = 0x55E714, white = 0xFFFFFF;
        int32_t secondsToBegin = GlobalConfig::daojishi(begins_);
        bool isPreparation = secondsToBegin > 0;
        timeCaption.text(isPreparation ? language(Texts::preparation) + ":" : language(Texts::timeLeft));
        timeCaption.color(isPreparation ? green : white);
        countdown_.start(isPreparation ? secondsToBegin : GlobalConfig::daojishi(ends_));
    }
    void over() {
        if (GlobalConfig::daojishi(ends_) > 0) showPhase();
        else SendEvent(Events::MobileKuaFuExitBattleground, battle.id);
    }
    void showLeader(bool isShown) {
        constexpr double heightWithLeader = 100, heightWithout = 68;
        showIf(isShown, leaderCaption, leaderLabel, dividerImage);
        backgroundImage.height(isShown ? heightWithLeader : heightWithout);
    }

    int32_t begins_ = 0, ends_ = 0;  // in seconds since 1970
    Countdown countdown_{timeLabel, DateUtil::getPeriodTimes4};
};

// The result of a battle between teams. Afterwards the player is led out. With one of the buttons he is then signed up
// for the next battle.
class KuaFu3V3EndView : public LeadsOut<kuafu_3v3_chenggongUI> {
public:
    TeamBattleResult result;

    // Both buttons sign the player up for another battle after this one: the first one with the same team, the second
    // one with other players.
    KuaFu3V3EndView() {
        constexpr int32_t searchesAgainText = 20089;
        award_.setPosition(0, 146);
        award_.targetObj(0, width());
        click(searchAgainButton, [this] {
            alertLanguage(searchesAgainText);
            session<KuaFuDataControl>().continueMateBattID = result.id;
            SendEvent(Events::S_MobileKuaFuContinueMate, result.id, result.teamNumber);
        });
        click(newTeamButton, [this] {
            session<KuaFuDataControl>().continueMateBattID = result.id;
            close();
        });
    }
    void data(const TeamBattleResult& newResult) {
        result = newResult;
        pointsLabel.fillIn(result.jifen);
        const Value& battle = table("battle")[Map_SangShi];
        int awardRow = result.win - 1;
        setBoundAward(award_, battle["award_item"][awardRow], battle["award_num"][awardRow]);
    }
    void show() override {
        constexpr int secondsToRead = 10;
        session<KuaFuSurplusView>().close("type");
        session<WayOut>().open(*this, secondsToRead, {Events::MobileKuaFuExitBattleground, result.id}, timeLabel);
    }
    // Closing the window leads the player out. With the type "type" he stays in the scene.
    void close(const std::string& type = {}) override {
        if (type != "type") LeadsOut::close(type);
        else if (isPopup()) session<WayOut>().close();
    }

private:
    BaseBoxpanel& award_ = add<BaseBoxpanel>(5, 1);
};

// Opens the panel for the present battle and the window with its result, and keeps the panel up to date.
struct TeamBattleControl : BaseControl {
    // Connects the server's messages and the events that open, change and close the two windows.
    TeamBattleControl() {
        reply(teamBattleEnded, [](const TeamBattleResult& result) {
            session<KuaFu3V3EndView>().data(result);
            session<KuaFu3V3EndView>().show();
        });
        // Without the length of the battle, which some servers don't send, there is no panel.
        reply(Events::MobileKuaFuIntoBattleground, [](const BattlegroundEntry& battle) {
            if (MapUtil::isKuaFu(battle.id) && battle.start_time) session<KuaFuSurplusView>().data(battle);
        });
        addEvent(Events::sangshiuptate, [] { showScores(); });
        addEvent(Events::minmapChangeid, [](int32_t scene) {
            auto* panel = session().find<KuaFuSurplusView>();
            if (panel && !MapUtil::isKuaFu(scene)) panel->close("type");
        });
    }

private:
    static void showScores() {
        auto* panel = session().find<KuaFuSurplusView>();
        if (!panel || !panel->isPopup()) return;
        const auto& scores = *session<KuaFuDataControl>().sangShiData;
        if (scores.one) panel->surplusPeople(scores.one);
        bool hasLeader = !scores.list.empty() && scores.list[0].jifen;
        if (hasLeader) panel->shaRenMaxUserNma(scores.list[0].name);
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
     [](KuaFuSurplusView& view, Survival battle) {
         view.data({battle.battid, battle.reday_time, battle.start_time});
     }},
    {"data", [](KuaFu3V3EndView& view) { return view.result; },
     [](KuaFu3V3EndView& view, TeamBattleResult result) { view.data(result); }},
};

}  // namespace
