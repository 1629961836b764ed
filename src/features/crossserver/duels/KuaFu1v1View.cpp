#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/opening.h"
#include "features/crossserver/duels/DuelControl.h"
#include "features/crossserver/duels/events.h"
#include "features/crossserver/season/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Scenes.h"
#include "kuafurongyao_1v1_anniuUI.h"
#include "kuafurongyao_1v1UI.h"
#include "kuafurongyao_duanweiUI.h"
#include "screens/Watcher.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "velm/Taps.h"
#include "velm/UIMouseMgr.h"

namespace {

// Shows the grades of duels, and how many points the player needs for each.
struct GradesPopup : kuafurongyao_duanweiUI {
    GradesPopup() {
        auto pointsOfGrade = DuelControl::jifenArr();
        for (size_t i = 0; i < firstPointsClip.size(); ++i) {
            auto& digits = addOver<ClipText>(*firstPointsClip[i], firstPointsClip[i]->skin(), 1, 11);
            digits.text(i < pointsOfGrade.size() ? std::to_string(pointsOfGrade[i]) : "");
        }
    }
    void refresh() { pointsLabel.fillIn(DuelControl::getJifen()); }
};

// The page on which the player looks for an opponent for a duel.
class KuaFu1v1View : public kuafurongyao_1v1UI {
public:
    // Places the list of the grades above its button, and connects the buttons and events.
    KuaFu1v1View() {
        double middleOfButton = gradesButton.x() + gradesButton.width() / 2;
        grades_.setPosition(middleOfButton - grades_.width() / 2, (height() - grades_.height()) / 2);
        grades_.visible(false);
        // The button starts the search for an opponent, or ends it.
        click(searchButton, [this] {
            bool isWaiting = battle().state;
            SendEvent(Events::MobileKuaFuMate, Map_1v1, isWaiting ? 0 : 1);
        });
        // A tap anywhere closes the list of the grades.
        UIMouseMgr::stage.add(UIEvent::mouseDown, then(&KuaFu1v1View::hideGrades));
        // Two parts of the page open this list: its button, and the picture of the player's grade.
        for (UIBase3D* part : {static_cast<UIBase3D*>(&gradesButton), static_cast<UIBase3D*>(&gradeImage)})
            click(*part, &KuaFu1v1View::turnGrades);
        redrawOn(Events::MobileKuaFuMateState, &KuaFu1v1View::refresh);
        // Shows how long the player has been waiting for an opponent. Without a search the time is below 0.
        follow(*this, [] { return battle().waited(); }).tell([this](int32_t seconds) {
            if (seconds < 0) waitingTimeLabel.text("");
            else waitingTimeLabel.fillIn(DateUtil::getPeriodTimes(seconds));
        });
    }
    void dataSource(const Value&) override {
        SendEvent(Events::S_1v1Task);
        session<KuaFuDataControl>().s_State(Map_1v1);
        refresh();
    }
    void removedFromStage() override { grades_.visible(false); }

private:
    static const KuaFuDataControl::Battle& battle() { return session<KuaFuDataControl>().battle(Map_1v1); }

    // Any tap hides the list of the grades. A tap on its button then shows it again, but only if it wasn't visible
    // before.
    void hideGrades(const UIMouseEvent& event) {
        if (!UIMouseMgr::isTap(event.touchPointID)) return;
        wereGradesShown_ = grades_.visible();
        grades_.visible(false);
    }
    void turnGrades() {
        grades_.refresh();
        grades_.visible(!wereGradesShown_);
    }

    void refresh() {
        searchButton.label(battle().state ? "取消匹配" : "开始匹配");
        rewardsLabel.fillIn(std::to_string(battle().awardnum) + "/" + DuelControl::terms().s("times"));
        daysLeftLabel.fillIn(DateUtil::getDayLong());
        openingLabel.text(openingOf(DuelControl::terms()));
        constexpr const char* imageOfGrade[] = {"img_qt", "img_by", "img_bj", "img_zs", "img_wz"};
        int32_t grade = DuelControl::getIndexByJifen(DuelControl::getJifen());
        gradeClip.index(grade);
        size_t image = std::min<size_t>(grade, std::size(imageOfGrade) - 1);
        gradeImage.skin(std::string("png.kuafu.1v1.dw.") + imageOfGrade[image]);
    }

    GradesPopup& grades_ = add<GradesPopup>();
    bool wereGradesShown_ = false;  // at the beginning of the present tap
};

// The pages for duels: looking for an opponent, tasks, shop and ranking.
class KuaFu1V1MaxView : public kuafurongyao_1v1_anniuUI {
public:
    KuaFu1V1MaxView() {
        pages_.setPosition(160, 0);
        pages_.additem<KuaFu1v1View>(searchTab);
        pages_.additem(tasksTab, "KuaFuTaskView");
        pages_.additem(shopTab, "pkShopView");
        pages_.additem(rankingTab, "KuaFuAwardView");
        followTishi(tasksTab, tasksTab.width() - 40, 5, [] {
            const auto& duels = session<DuelControl>();
            return duels.taskTishi(0) || duels.taskTishi(1);
        });
    }
    void dataSource(const Value&) override { openView(0); }
    void openView(int page) { pages_.setindex(page, true); }

private:
    TabPane& pages_ = add<TabPane>(Callback(), false);
};

const Registered<KuaFu1V1MaxView> kuaFu1V1MaxView;
const OfferMember pagesForScripts("openView", &KuaFu1V1MaxView::openView);

}  // namespace
