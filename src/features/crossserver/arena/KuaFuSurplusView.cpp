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

// The panel at the right edge of the screen during a battle. It shows the time that is left, the number of survivors,
// and the leading player.
class KuaFuSurplusView : public kuafu_shengyuUI {
public:
    static constexpr const char* battleOver = "type";  // the argument of close() that closes the panel in any case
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
    // On a battleground the panel stays open when another window opens. Only `battleOver` closes it there.
    void close(const std::string& type = {}) override {
        if (MapUtil::isKuaFu() && type != battleOver) return;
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

    // Connects two buttons with which the player goes on to another battle. KuaFuDataControl signs him up for it when
    // he has left this one.
    KuaFu3V3EndView() {
        constexpr int32_t searchesAgainText = 20089;
        constexpr double awardTop = 146;
        award_.setPosition(0, awardTop);
        award_.targetObj(0, width());  // centres the reward in the window
        // The player stays until the countdown ends, and the server keeps his team together.
        click(searchAgainButton, [this] {
            alertLanguage(searchesAgainText);
            session<KuaFuDataControl>().continueMateBattID = result.id;
            SendEvent(Events::S_MobileKuaFuContinueMate, result.id, result.teamNumber);
        });
        // The player leaves at once, and gets another team.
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
        session<KuaFuSurplusView>().close(KuaFuSurplusView::battleOver);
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
    TeamBattleControl() {
        // The battle is over.
        reply(teamBattleEnded, [](const TeamBattleResult& result) {
            session<KuaFu3V3EndView>().data(result);
            session<KuaFu3V3EndView>().show();
        });
        // The player has entered a battleground. Some servers don't send how long the battle lasts. Then the panel
        // isn't shown, because it couldn't count down.
        reply(Events::MobileKuaFuIntoBattleground, [](const BattlegroundEntry& battle) {
            bool isLengthKnown = battle.start_time != 0;
            if (MapUtil::isKuaFu(battle.id) && isLengthKnown) session<KuaFuSurplusView>().data(battle);
        });
        // New scores have come.
        addEvent(Events::sangshiuptate, [] { showScores(); });
        // The player has come to another scene.
        addEvent(Events::minmapChangeid, [](int32_t scene) {
            auto* panel = session().find<KuaFuSurplusView>();
            if (panel && !MapUtil::isKuaFu(scene)) panel->close(KuaFuSurplusView::battleOver);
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
