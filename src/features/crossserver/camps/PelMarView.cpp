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

// The page on which the player signs up for the battle of the camps.
class PelMarView : public pelmarbaozangbaomingUI {
public:
    PelMarView() {
        durationLabel.text(language(Texts::minutes, campTerms().i("start_time") / 60));
        click(signUpButton, &PelMarView::clickPiPei);
        follow(*this, captionOfButton).tell([this](const std::string& caption) { signUpButton.label(caption); });
        follow(*this, nextOpening).tell([this](const std::string& text) { nextOpeningLabel.text(text); });
        follow(*this, secondsToSignUp).tell([this](int32_t seconds) {
            constexpr int32_t closesIn = 215468;
            signUpTimeLabel.visible(seconds > 0);
            signUpTimeLabel.text(language(closesIn, DateUtil::getPeriodTimes(seconds)));
        });
    }
    void dataSource(const Value&) override {
        session<KuaFuDataControl>().s_State(MAP_PELMAR_WAR);
        setAwaditem(award_, table("award_show")["pelmarbaozangbaoming"], {});
    }
    // The button enters the battle if it is running. Otherwise it signs the player up, or off again.
    void clickPiPei() {
        constexpr int32_t noSignUpText = 215473;
        if (mayEnter()) {
            DialogManager::current().closeAll();
            return SendEvent(Events::MobileKuaFuIntoBattleground, MAP_PELMAR_WAR);
        }
        bool isSignedUp = battle().state;
        if (!isSignedUp && !isSignUpOpen()) return AlertCode(noSignUpText);
        SendEvent(Events::MobileKuaFuMate, MAP_PELMAR_WAR, isSignedUp ? 0 : 1);
    }

private:
    static const KuaFuDataControl::Battle& battle() { return session<KuaFuDataControl>().battle(MAP_PELMAR_WAR); }
    // Whether the battle takes place on this day of the week; 0 is Sunday.
    static bool isOn(int32_t weekDay) {
        return any(campTerms()["open_day"].items(), [&](const Value& day) { return day == weekDay; });
    }
    // The day and the hours of the next battle, such as 周三 20:00-20:30.
    static std::string nextOpening() {
        std::string hours =
            DateUtil::getShijianTime(campTerms().i("open")) + "-" + DateUtil::getShijianTime(campTerms().i("close"));
        if (isSignUpOpen()) return "报名中 " + hours;
        int32_t today = DateUtil::getwhatDay();
        if (isOn(today)) return "今天 " + hours;
        constexpr const char* weekDays[] = {"周日 ", "周一 ", "周二 ", "周三 ", "周四 ", "周五 ", "周六 "};
        return weekDays[(today + daysUntil(campTerms()["open_day"], 1)) % 7] + hours;
    }
    // On a new server there is a first battle on a fixed day after its opening, whatever day of the week it is.
    static bool isSignUpOpen() {
        bool isFirstBattle = !DateUtil::isHeOrOpen() && DateUtil::kfDayNum() == campTerms().i("kaifu") - 1;
        bool isToday = isFirstBattle || isOn(DateUtil::getwhatDay());
        return isToday && DateUtil::isOpenActivity(campTerms().i("open"), campTerms().i("close"));
    }
    static int32_t secondsToSignUp() {
        return isSignUpOpen() ? DateUtil::haveTimeNum(campTerms().i("open"), campTerms().i("close")) : 0;
    }

    // Whether the player can enter the battle now. If he has left it, he can return until it ends.
    static bool mayEnter() {
        bool isOver = battle().ends && !battle().toEnd();
        return battle().state2 && !isOver;
    }
    static std::string captionOfButton() {
        constexpr int32_t signUp = 215469, cancel = 215470;
        if (mayEnter()) return "进入战场";
        return language(battle().state ? cancel : signUp);
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 5, 1, SlotLook{.offx = 3});
};

const Registered<PelMarView> pelMarView;
const Offer<&PelMarView::clickPiPei> signsUp;

}  // namespace
