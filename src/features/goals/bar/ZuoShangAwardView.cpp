#include "animations/GameClip2D.h"
#include "base/number.h"
#include "features/bosses/suit/events.h"
#include "features/companions/wings/events.h"
#include "features/goals/bar/events.h"
#include "features/goals/bar/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/JionPanel.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/Column.h"
#include "screens/panels/room.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/EffectFly.h"
#include "script/KeptRecord.h"
#include "script/Offer.h"
#include "velm/Taps.h"
#include "velm/Tween.h"
#include "world/entities/events.h"
#include "world/replication/events.h"
#include "zuoshang_lingquUI.h"
#include "zuoshang_tishiUI.h"

namespace {

// The ids of some goals in the table "goal". When the player reaches a goal, he can unlock a feature. Each constant has
// the name of this feature.
constexpr int32_t wings = 10014, wingsOfHeroes = 10029, shieldGoal = 10019, office = 10015, prestige = 10018,
                  constellations[] = {10011, 10012, 10016, 10017, 10020};

// Keeps the features that the player has unlocked by reaching goals, and reports each new one.
class ZuoshangControl : public BaseControl {
public:
    // Keeps what the server says about the player's goals, and reports which feature he has just unlocked.
    ZuoshangControl() {
        reply(listGoals, [this](const std::vector<ReachedGoal>& goals) {
            for (const ReachedGoal& goal : goals) session<JionPanel>().setZuoShang({goal.id, goal.isL});
            SendEvent(Events::updateZuoShangTiShi);
        });
        // The player has unlocked a feature. Most features have an event that tells their own windows.
        reply(Events::sendzuoshangdata, [this](Asked<int32_t> id) {
            session<JionPanel>().setZuoShang({id, 1});
            if (id == wings) SendEvent(Events::jihuochibangdata);
            if (id == wingsOfHeroes) SendEvent(Events::jihuohero_chibang);
            if (id == shieldGoal) SendEvent(Events::JIHUOSHENSHI);
            if (id == office) SendEvent(Events::jihuoguanzhi);
            if (id == prestige) SendEvent(Events::jihuoshengwang);
            if (has(constellations, id)) SendEvent(Events::jihuoshengludata, id);
            SendEvent(Events::updateZuoShangTiShi);
        });
    }
    void start() override { con.Send(listGoals); }

    // The next goal of the player: of all goals whose feature he hasn't unlocked yet, the row with the lowest level.
    // Null when he has unlocked all of them.
    static const Value& next() {
        static const Value none;
        const Value* first = &none;
        auto order = [](const Value& row) { return std::pair(row.i("level"), row.i("goal_id")); };
        for (const Value::Field& field : table("goal").fields()) {
            const Value& row = field.value;
            bool isLeft = row.i("auto_open") == 1 && session<JionPanel>().isLeft(row.i("goal_id"));
            bool isEarlier = first->isNull() || order(row) < order(*first);
            if (isLeft && isEarlier) first = &row;
        }
        return *first;
    }
};

const Controller<ZuoshangControl> zuoshangControl;

// The panels of these features have a red dot as soon as the player can unlock them.
template <int32_t goal> bool canUnlock() { return session<JionPanel>().isReady(goal); }
const RedDot dots[] = {{"guanzhi", canUnlock<office>}, {"shengwang", canUnlock<prestige>}};

// The record of a feature for scripts. When a script changes a field of this record, the feature itself changes too.
ScriptValue recordOf(const JionPanel::Feature& feature) {
    return kept(feature, [](const JionPanel::Feature& changed) { session<JionPanel>().setZuoShang(changed); });
}
const OfferAs goalRules[] = {
    {"JionPanel.getZuoshang",
     [](int32_t id) -> ScriptValue {
         const auto& features = session<JionPanel>().all();
         auto feature = features.find(id);
         return feature == features.end() ? nullptr : recordOf(feature->second);
     }},
    {"NewZuoShang.OverState", [](int32_t goal) { return session<JionPanel>().isReady(goal); }},
    {"NewZuoShang.keepState", &JionPanel::setZuoShang},
    // Whether the player can unlock one of the constellations.
    {"NewZuoShang.isbaowuBo",
     [] {
         for (int page = 0; page < static_cast<int>(std::size(constellations)); ++page) {
             bool isPageOpen = SystemOpen::PageOpen("xingchen", page, Silently);
             if (isPageOpen && session<JionPanel>().isReady(constellations[page])) return true;
         }
         return false;
     }},
    {"MobileZuoShangTiShi3DView.LoadZuoshang", [] { SendEvent(Events::getherodata); }},
    {"MobileZuoShangTiShi3DView.ishide", Told{[] { return !ZuoshangControl::next().isNull(); }}},
};

// Whether a window may open for a goal: the player isn't in a fight, nor in a place out of which the game may not lead
// him, such as a dungeon.
bool isAtPeace() { return !isInFight() && mayBeLedTo(MAP_VILLAGE); }

// Whether the player gets a reward for the goal. A goal without a reward opens a panel instead.
bool hasReward(const Value& goal) { return goal.s("open").empty(); }

// The name of a goal's picture. Some rewards look different for each class.
std::string pictureOf(const Value& goal) {
    std::string name = std::to_string(goal.i("goal_id"));
    bool dependsOnClass = hasReward(goal) && goal.i("career");
    return dependsOnClass ? name + "_" + std::to_string(session<UserData>().getBaseFun()) : name;
}
void showPicture(Image& picture, const Value& goal) { picture.skin("png.zuoshangtips." + pictureOf(goal)); }

// The window that shows a goal and its reward. When the player has reached the goal, he claims the reward here. Before
// that, a tap anywhere closes the window. It grows out of the bar beside the player's portrait, and shrinks back into
// it.
struct ZuoShangAwardView : zuoshang_lingquUI {
    Value goal;
    bool isReached = false;

    // The button claims the reward of the goal. Before the player has reached the goal, a tap anywhere closes the
    // window.
    ZuoShangAwardView() {
        closeOther = false;
        click(claimButton, &ZuoShangAwardView::claim);
        click(*this, [this] {
            if (!isReached) close();
        });
        // The player may have reached the goal with his new level.
        addEvent(Events::playerlvlup, [this] {
            if (!isReached) upData(goal);
        });
        // The window closes when the player has claimed the reward elsewhere in the meantime.
        addEvent(Events::updateZuoShangTiShi, [this] {
            bool offersReward = !claimButton.disabled();
            bool isClaimed = !session<JionPanel>().isLeft(goal.i("goal_id"));
            if (offersReward && isClaimed) close();
        });
    }
    void flyOutOfBar() {
        Tween::Goal open{.x = x(), .y = y(), .scale = 1, .alpha = 1};
        setPosition(350, 30);
        scale(.3);
        TweenFlyControl::FlyTweenVie(*this, open);
    }
    // Shows a goal, which is a row of the table "goal".
    void upData(const Value& row) {
        constexpr int32_t goToPanel = 20026;
        constexpr int timeToClaim = 5000;  // in milliseconds
        goal = row;
        showPicture(goalImage, goal);
        descriptionLabel.text(goal.s("desc"));
        claimButton.label(language(hasReward(goal) && goal.i("career") ? Texts::claim : goToPanel));
        isReached = reachLvl(goal.i("level"), Silently);
        claimButton.disabled(!isReached);
        if (isReached) doOnce(timeToClaim, &ZuoShangAwardView::claimByItself);
    }
    // Called when the window has been open for some seconds: claims the reward for the player. If the goal opens a
    // panel instead, this waits until he isn't in a fight.
    void claimByItself() {
        bool canClaim = hasReward(goal) || isAtPeace();
        if (takeTurn(Turn::News, then(&ZuoShangAwardView::claimByItself), this, canClaim)) claim();
    }
    // Opens the panel of the goal, or claims its reward with the event sendzuoshangdata.
    void claim() {
        claimButton.disabled(true);  // no second tap while the window flies back into the bar
        close({});
        std::string target = goal.s("open");  // the key of a panel and its tab, such as "beibao,1"
        auto panel = split(target, ',');
        int tab = panel.size() > 1 ? toInt(toNumber(panel[1])) : 0;
        if (!panel[0].empty()) UIopenManager::Open({std::string(panel[0]), tab, MenuParams::OPEN});
        else SendEvent(Events::sendzuoshangdata, goal.i("goal_id"));
    }
    void close(const std::string& type = {}) override {
        clearTimer(&ZuoShangAwardView::claimByItself);
        leaveTurn(then(&ZuoShangAwardView::claimByItself));
        if (!isPopup()) return zuoshang_lingquUI::close(type);
        closing = true;
        Taps::leaves(*this);  // on its way to the bar the window takes no taps
        TweenFlyControl::FlyTweenVie(*this, {.x = 350, .y = 20, .scale = .3, .alpha = .2},
                                     then([this] { zuoshang_lingquUI::close("ok"); }));
    }
};

// Shows the next goal in a bar beside the player's portrait. A tap opens the window for the goal. When the player
// reaches the goal, the window opens by itself.
class MobileZuoShangTiShi3DView : public zuoshang_tishiUI {
public:
    // Prepares the picture of the next goal, and listens to all events after which the bar shows another goal.
    MobileZuoShangTiShi3DView() {
        uirect = Rectangle{0, 0, width(), height()};
        keepClearOf(*this);
        halo_.setPosition(goalImage.x() + goalImage.width() / 2, goalImage.y() + goalImage.height() / 2);
        halo_.mouseEnabled = false;
        goalImage.mouseEnabled = false;
        // A tap on the bar opens the window for the next goal.
        clickHandler(then([this] {
            if (dialog_.isPopup()) return;
            open();
            dialog_.flyOutOfBar();
        }));
        // When the server refuses the reward, the window may open by itself again.
        server_.failed(Events::sendzuoshangdata, [this] { wasShown_ = false; });
        // After these events the bar may have to show another goal.
        addEvent({Events::updateZuoShangTiShi, Events::delete_bagitem, Events::getherodata},
                 &MobileZuoShangTiShi3DView::showNext);
        addEvent(Events::playerlvlup, &MobileZuoShangTiShi3DView::levelChanged);
        // The player has got renown, which the goal of renown needs.
        addEvent(Events::upshengwangshowtishi, [this] {
            isDouli = true;
            showNext();
        });
        showNext();
    }

    bool isDouli = false;  // the player has got renown since the window for the goal of renown was shown

private:
    static constexpr int32_t renown = 10021;  // the id of the goal

    // Shows the player's next goal: a level at which he can unlock another feature of the game. The bar is hidden below
    // level 10, and when the player has unlocked all features.
    void showNext() {
        constexpr int32_t firstLevel = 10;
        goal_ = ZuoshangControl::next();
        if (!goal_.isNull() && isReached() && !wasShown_) {
            wasShown_ = true;
            showReached();
        }
        bool isShown = !goal_.isNull() && myself().lvl >= firstLevel;
        // Sends two events to scripts. With the second event the scripts show the button of the privileges when the
        // player has no goal left.
        SendEvent(Events::up_supervippoint);
        SendEvent(Events::showtequanbtn, goal_.isNull());
        for (const auto& part : children()) part->visible(isShown);
        mouseEnabled = isShown;
        if (!isShown) return;
        showPicture(goalImage, goal_);
        halo_.setSourcedata("effect", pictureOf(goal_), true);
        levelLabel.text(goal_.s("level_str"));
    }
    void levelChanged() {
        showNext();
        showReached();
    }
    // Goals that need a rebirth count as not reached here, so their window never opens by itself.
    bool isReached() const { return goal_.i("level") <= myself().lvl; }
    // Opens the window for a goal that the player has reached, as soon as he isn't in a fight. For the goal of the
    // shield it opens only once, for the goal of renown each time that new renown has come.
    void showReached() {
        if (goal_.isNull() || !isReached()) return;  // the player has claimed the reward in the meantime
        auto again = then(&MobileZuoShangTiShi3DView::showReached);
        if (!takeTurn(Turn::News, again, &dialog_, isAtPeace())) return;
        int32_t id = goal_.i("goal_id");
        bool hasNewRenown = isDouli;
        // Marks the window for the goal of renown as shown only if the player has got new renown. Otherwise the window
        // may open by itself later, when he has got some.
        if (id == renown) {
            wasShown_ = hasNewRenown;
            isDouli = false;
        }
        if (dialog_.isPopup()) return;  // the player has opened it himself
        if (id == renown && !hasNewRenown) return;
        if (id == shieldGoal) {
            if (wasShieldShown_) return;
            wasShieldShown_ = true;
        }
        open();
    }
    void open() {
        dialog_.upData(goal_);
        dialog_.show();
    }

    GameClip2D& halo_ = add<GameClip2D>();
    Value goal_;
    bool wasShown_ = false, wasShieldShown_ = false;  // the window has opened by itself for this goal
    BaseControl server_;
    ZuoShangAwardView& dialog_ = session<ZuoShangAwardView>();
};

const Registered<MobileZuoShangTiShi3DView> bar;

// For scripts: tells them that the player has unlocked a constellation.
const ScriptNews<> starsWake("jihuobaowu", Incoming(Events::sendzuoshangdata),
                             [](Asked<int32_t> goal) { return has(constellations, goal.value); });

const Offer<&ZuoShangAwardView::upData> goalDialog;
const OfferProperty isShow(
    "isShow", [](MobileZuoShangTiShi3DView& bar) { return bar.visible(); },
    [](MobileZuoShangTiShi3DView& bar, bool on) { bar.visible(on); });
const OfferAs renownComes[] = {
    {"MobileZuoShangTiShi3DView.isDouli", &MobileZuoShangTiShi3DView::isDouli},
    {"MobileZuoShangTiShi3DView.isDouli=", [](bool on) { session<MobileZuoShangTiShi3DView>().isDouli = on; }},
};
const OfferAs onBlackboard("GlobalVar.zuoShangArr", Told{[] {
                               std::vector<ScriptValue> goals;
                               for (const auto& [id, goal] : session<JionPanel>().all())
                                   goals.push_back(recordOf(goal));
                               return goals;
                           }});

}  // namespace
