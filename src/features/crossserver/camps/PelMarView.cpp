#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/battles/opening.h"
#include "gamedata/DateUtil.h"
#include "gamedata/daysUntil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "pelmarbaozangbaomingUI.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "velm/DialogManager.h"

namespace {

// Signing up for the battle of the two camps.
class PelMarView : public pelmarbaozangbaomingUI {
public:
    PelMarView() {
        lab_xiayichang.text(language(Texts::minutes, campTerms().i("start_time") / 60));
        click(btn_bm, &PelMarView::clickPiPei);
        follow(*this, wish).tell([this](const std::string& text) { btn_bm.label(text); });
        follow(*this, [] { return when() + window(); }).tell([this](const std::string& text) { lab_time.text(text); });
        follow(*this, [] {
            return isSignUp() ? DateUtil::haveTimeNum(campTerms().i("open"), campTerms().i("close")) : 0;
        }).tell([this](int32_t left) {
            constexpr int32_t closesIn = 215468;
            lab_baoming.visible(left > 0);
            lab_baoming.text(language(closesIn, DateUtil::getPeriodTimes(left)));
        });
    }
    void dataSource(const Value&) override {
        session<KuaFuDataControl>().s_State(MAP_PELMAR_WAR);
        setAwaditem(award_, table("award_show")["pelmarbaozangbaoming"], {});
    }
    void clickPiPei() {
        constexpr int32_t noSignUpText = 215473;
        if (mayEnter()) {
            DialogManager::current().closeAll();
            return SendEvent(Events::MobileKuaFuIntoBattleground, MAP_PELMAR_WAR);
        }
        if (!battle().state && !isSignUp()) return AlertCode(noSignUpText);
        SendEvent(Events::MobileKuaFuMate, MAP_PELMAR_WAR, battle().state ? 0 : 1);
    }

private:
    static const KuaFuDataControl::Battle& battle() { return session<KuaFuDataControl>().battle(MAP_PELMAR_WAR); }
    static bool isOn(int32_t day) {
        return any(campTerms()["open_day"].items(), [&](const Value& one) { return one == day; });
    }
    static std::string window() {
        return DateUtil::getShijianTime(campTerms().i("open")) + "-" + DateUtil::getShijianTime(campTerms().i("close"));
    }
    static std::string when() {
        constexpr const char* days[] = {"周日 ", "周一 ", "周二 ", "周三 ", "周四 ", "周五 ", "周六 "};
        int32_t today = DateUtil::getwhatDay();
        if (isSignUp()) return "报名中 ";
        return isOn(today) ? "今天 " : days[(today + daysUntil(campTerms()["open_day"], 1)) % 7];
    }
    // Young servers have an evening of their own, whatever day of the week it is.
    static bool isSignUp() {
        bool isFirst = !DateUtil::isHeOrOpen() && DateUtil::kfDayNum() == campTerms().i("kaifu") - 1;
        return DateUtil::isOpenActivity(campTerms().i("open"), campTerms().i("close")) &&
               (isFirst || isOn(DateUtil::getwhatDay()));
    }

    // Whoever has left the battle may return as long as it lasts.
    static bool mayEnter() { return battle().state2 && (!battle().ends || battle().toEnd()); }
    static std::string wish() {
        constexpr int32_t signUp = 215469, cancel = 215470;
        return mayEnter() ? "进入战场" : language(battle().state ? cancel : signUp);
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item1, 5, 1, SlotLook{.offx = 3});
};

const Registered<PelMarView> pelMarView;
const Offer<&PelMarView::clickPiPei> signsUp;

}  // namespace
