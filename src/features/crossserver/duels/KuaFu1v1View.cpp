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

// The grades, and the points that each begins with.
struct GradesPopup : kuafurongyao_duanweiUI {
    GradesPopup() {
        auto levels = DuelControl::jifenArr();
        for (size_t i = 0; i < clip_jf.size(); ++i) {
            auto& digits = addOver<ClipText>(*clip_jf[i], clip_jf[i]->skin(), 1, 11);
            digits.text(i < levels.size() ? std::to_string(levels[i]) : "");
        }
    }
    void refresh() { lab_jifen.fillIn(DuelControl::getJifen()); }
};

// Looks for an opponent.
class KuaFu1v1View : public kuafurongyao_1v1UI {
public:
    KuaFu1v1View() {
        grades_.setPosition(btn_dw.x() + (btn_dw.width() - grades_.width()) / 2, (height() - grades_.height()) / 2);
        grades_.visible(false);
        click(btn_pp, [this] { SendEvent(Events::MobileKuaFuMate, Map_1v1, battle().state ? 0 : 1); });
        // Any tap puts the grades away, and so does a second one on their button.
        UIMouseMgr::stage.add(UIEvent::mouseDown, then([this](const UIMouseEvent& event) {
                                  if (!UIMouseMgr::isTap(event.touchPointID)) return;
                                  wasShown_ = grades_.visible();
                                  grades_.visible(false);
                              }));
        for (UIBase3D* part : {static_cast<UIBase3D*>(&btn_dw), static_cast<UIBase3D*>(&img_dw)})
            click(*part, [this] {
                grades_.refresh();
                grades_.visible(!wasShown_);
            });
        redrawOn(Events::MobileKuaFuMateState, &KuaFu1v1View::refresh);
        follow(*this, [] { return battle().waited(); }).tell([this](int32_t waited) {
            waited < 0 ? lab_pipei.text("") : lab_pipei.fillIn(DateUtil::getPeriodTimes(waited));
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

    void refresh() {
        btn_pp.label(battle().state ? "取消匹配" : "开始匹配");
        lab_jinri.fillIn(std::to_string(battle().awardnum) + "/" + DuelControl::terms().s("times"));
        lab_xiayichang.fillIn(DateUtil::getDayLong());
        lab_time.text(openingOf(DuelControl::terms()));
        int32_t grade = DuelControl::getIndexByJifen(DuelControl::getJifen());
        constexpr const char* names[] = {"img_qt", "img_by", "img_bj", "img_zs", "img_wz"};
        clip_dw.index(grade);
        img_dw.skin(std::string("png.kuafu.1v1.dw.") + names[std::min<size_t>(grade, std::size(names) - 1)]);
    }

    GradesPopup& grades_ = add<GradesPopup>();
    bool wasShown_ = false;
};

// All about duels, a page for each button.
class KuaFu1V1MaxView : public kuafurongyao_1v1_anniuUI {
public:
    KuaFu1V1MaxView() {
        pages_.setPosition(160, 0);
        pages_.additem<KuaFu1v1View>(btn_pipei);
        pages_.additem(btn_ry, "KuaFuTaskView");
        pages_.additem(btn_sc, "pkShopView");
        pages_.additem(btn_ph, "KuaFuAwardView");
        followTishi(btn_ry, btn_ry.width() - 40, 5, [] {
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
