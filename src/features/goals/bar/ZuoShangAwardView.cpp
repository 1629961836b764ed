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

constexpr int32_t wings = 10014, wingsOfHeroes = 10029, shieldGoal = 10019, office = 10015, prestige = 10018,
                  constellations[] = {10011, 10012, 10016, 10017, 10020};

// Which goals the player has reached and taken. Some of them open a feature.
class ZuoshangControl : public BaseControl {
public:
    ZuoshangControl() {
        reply(listGoals, [this](const std::vector<ReachedGoal>& goals) {
            for (const ReachedGoal& goal : goals) session<JionPanel>().setZuoShang({goal.id, goal.isL});
            SendEvent(Events::updateZuoShangTiShi);
        });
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

    // The first goal that is left, as its row of the table "goal"; null when all are taken.
    static const Value& next() {
        static const Value none;
        const Value* first = &none;
        auto place = [](const Value& row) { return std::pair(row.i("level"), row.i("goal_id")); };
        for (const Value::Field& field : table("goal").fields()) {
            const Value& row = field.value;
            bool isLeft = row.i("auto_open") == 1 && session<JionPanel>().isLeft(row.i("goal_id"));
            if (isLeft && (first->isNull() || place(row) < place(*first))) first = &row;
        }
        return *first;
    }
};

const Controller<ZuoshangControl> zuoshangControl;

// Features that begin with a goal wait for the player as soon as he has reached it.
template <int32_t goal> bool waits() { return session<JionPanel>().isReady(goal); }
const RedDot dots[] = {{"guanzhi", waits<office>}, {"shengwang", waits<prestige>}};

// For scripts. What they write in a feature's record counts.
ScriptValue recordOf(const JionPanel::Feature& feature) {
    return kept(feature, [](const JionPanel::Feature& now) { session<JionPanel>().setZuoShang(now); });
}
const OfferAs goalRules[] = {
    {"JionPanel.getZuoshang",
     [](int32_t id) -> ScriptValue {
         const auto& all = session<JionPanel>().all();
         auto known = all.find(id);
         return known == all.end() ? nullptr : recordOf(known->second);
     }},
    {"NewZuoShang.OverState", [](int32_t goal) { return session<JionPanel>().isReady(goal); }},
    {"NewZuoShang.keepState", &JionPanel::setZuoShang},
    {"NewZuoShang.isbaowuBo",
     [] {
         for (int page = 0; page < static_cast<int>(std::size(constellations)); ++page)
             if (SystemOpen::PageOpen("xingchen", page, Silently) && session<JionPanel>().isReady(constellations[page]))
                 return true;
         return false;
     }},
    {"MobileZuoShangTiShi3DView.LoadZuoshang", [] { SendEvent(Events::getherodata); }},
    {"MobileZuoShangTiShi3DView.ishide", Told{[] { return !ZuoshangControl::next().isNull(); }}},
};

constexpr int32_t leastLevel = 10;  // of who sees the bar
constexpr int32_t renown = 10021;
constexpr int takesItself = 5000;

// He fights nobody, nor is he where he would find no road back to.
bool isAtPeace() { return !isInFight() && mayBeLedTo(MAP_VILLAGE); }

std::string keyOf(const Value& goal) {
    std::string key = std::to_string(goal.i("goal_id"));
    if (goal.s("open").empty() && goal.i("career")) key += "_" + std::to_string(session<UserData>().getBaseFun());
    return key;
}
void showPicture(Image& picture, const Value& goal) { picture.skin("png.zuoshangtips." + keyOf(goal)); }

// What a goal brings. Once it is reached, one takes it here; before, any tap puts it away. It comes out of the bar, and
// goes back there.
struct ZuoShangAwardView : zuoshang_lingquUI {
    Value goal;
    bool isReached = false;

    ZuoShangAwardView() {
        closeOther = false;
        click(btn_lingqu, &ZuoShangAwardView::take);
        click(*this, [this] {
            if (!isReached) close();
        });
        addEvent(Events::playerlvlup, [this] {
            if (!isReached) upData(goal);
        });
        addEvent(Events::updateZuoShangTiShi, [this] {  // it was taken meanwhile
            if (!btn_lingqu.disabled() && !session<JionPanel>().isLeft(goal.i("goal_id"))) close();
        });
    }
    void fly() {
        Tween::Goal middle{.x = x(), .y = y(), .scale = 1, .alpha = 1};
        setPosition(350, 30);
        scale(.3);
        TweenFlyControl::FlyTweenVie(*this, middle);
    }
    void upData(const Value& row) {
        goal = row;
        showPicture(img_item, goal);
        constexpr int32_t go = 20026;
        text.text(goal.s("desc"));
        btn_lingqu.label(language(goal.s("open").empty() && goal.i("career") ? Texts::claim : go));
        isReached = reachLvl(goal.i("level"), Silently);
        btn_lingqu.disabled(!isReached);
        if (isReached) doOnce(takesItself, &ZuoShangAwardView::takeUnasked);
    }
    // What he has turned to meanwhile stays open. Only what leads to a panel waits for the end of a fight.
    void takeUnasked() {
        bool isQuiet = goal.s("open").empty() || isAtPeace();
        if (takeTurn(Turn::News, then(&ZuoShangAwardView::takeUnasked), this, isQuiet)) take();
    }
    void take() {
        btn_lingqu.disabled(true);  // a second tap would find it on its way to the bar
        close({});
        std::string target = goal.s("open");
        auto panel = split(target, ',');
        int tab = panel.size() > 1 ? toInt(toNumber(panel[1])) : 0;
        if (!panel[0].empty()) UIopenManager::Open({std::string(panel[0]), tab, MenuParams::OPEN});
        else SendEvent(Events::sendzuoshangdata, goal.i("goal_id"));
    }
    void close(const std::string& type = {}) override {
        clearTimer(&ZuoShangAwardView::takeUnasked);
        leaveTurn(then(&ZuoShangAwardView::takeUnasked));
        if (!isPopup()) return zuoshang_lingquUI::close(type);
        closing = true;
        Taps::leaves(*this);  // on its way to the bar it hides nothing
        TweenFlyControl::FlyTweenVie(*this, {.x = 350, .y = 20, .scale = .3, .alpha = .2},
                                     then([this] { zuoshang_lingquUI::close("ok"); }));
    }
};

// The next goal, beside the portrait.
class MobileZuoShangTiShi3DView : public zuoshang_tishiUI {
public:
    MobileZuoShangTiShi3DView() {
        uirect = Rectangle{0, 0, width(), height()};
        keepClearOf(*this);
        halo_.setPosition(img_bg.x() + img_bg.width() / 2, img_bg.y() + img_bg.height() / 2);
        halo_.mouseEnabled = false;
        img_bg.mouseEnabled = false;
        clickHandler(then([this] {
            if (dialog_.isPopup()) return;
            open();
            dialog_.fly();
        }));
        server_.failed(Events::sendzuoshangdata, [this] { wasShown_ = false; });
        addEvent({Events::updateZuoShangTiShi, Events::delete_bagitem, Events::getherodata},
                 &MobileZuoShangTiShi3DView::updata);
        addEvent(Events::playerlvlup, &MobileZuoShangTiShi3DView::upLevel);
        addEvent(Events::upshengwangshowtishi, [this] {
            isDouli = true;
            updata();
        });
        updata();
    }

    bool isDouli = false;  // somebody's renown has come

private:
    void updata() {
        goal_ = ZuoshangControl::next();
        if (!goal_.isNull() && isReached() && !std::exchange(wasShown_, true)) tell();
        bool on = !goal_.isNull() && myself().lvl >= leastLevel;
        SendEvent(Events::up_supervippoint);
        SendEvent(Events::showtequanbtn, goal_.isNull());
        for (const auto& part : children()) part->visible(on);
        mouseEnabled = on;
        if (!on) return;
        showPicture(img_bg, goal_);
        halo_.setSourcedata("effect", keyOf(goal_), true);
        labei4.text(goal_.s("level_str"));
    }
    // Whoever reaches a goal is told at once.
    void upLevel() {
        updata();
        tell();
    }
    // Goals of rebirths are left to him.
    bool isReached() const { return goal_.i("level") <= myself().lvl; }
    // When he has a moment for it, though he may be on his way.
    void tell() {
        if (goal_.isNull() || !isReached()) return;  // he has taken it meanwhile
        auto again = then(&MobileZuoShangTiShi3DView::tell);
        if (!takeTurn(Turn::News, again, &dialog_, isAtPeace())) return;
        int32_t id = goal_.i("goal_id");
        if (id == renown) wasShown_ = std::exchange(isDouli, false);
        bool waits = id == renown && !wasShown_;
        if (dialog_.isPopup() || waits || (id == shieldGoal && std::exchange(wasShieldShown_, true))) return;
        open();
    }
    void open() {
        dialog_.upData(goal_);
        dialog_.show();
    }

    GameClip2D& halo_ = add<GameClip2D>();
    Value goal_;
    bool wasShown_ = false, wasShieldShown_ = false;  // by itself
    BaseControl server_;
    ZuoShangAwardView& dialog_ = session<ZuoShangAwardView>();
};

const Registered<MobileZuoShangTiShi3DView> bar;

// For scripts.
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
