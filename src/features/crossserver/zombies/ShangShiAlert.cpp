#include "features/crossserver/arena/messages.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/battles/opening.h"
#include "features/crossserver/season/events.h"
#include "features/dungeons/team/messages.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "sangshi_1UI.h"
#include "sangshi_2UI.h"
#include "sangshi_3UI.h"
#include "sangshi_tishiUI.h"
#include "screens/Column.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "velm/Tween.h"
#include "world/events.h"
#include "world/leaving.h"
#include "world/map/MapUtil.h"
#include "world/map/messages.h"
#include "world/notices/events.h"
#include "world/notices/WayOut.h"

namespace {

// Creates a text for the seconds in a banner. It stands where the layout has a single digit, and can have several.
template <class Banner> ClipText& digitsIn(Banner& banner) {
    return banner.template addOver<ClipText>(banner.secondsClip, "png.comp.num.clip_shuzi", 1, 11);
}
void showSeconds(ClipText& digits, const UIBase3D& banner, int64_t seconds) {
    digits.text(std::to_string(seconds));
    digits.x((banner.width() - digits.textWidth()) / 2);
}

// The banners during the zombies' siege, which count down to the next zombies, and the window with the player's result.
class ShangShiAlert : public LeadsOut<sangshi_tishiUI> {
public:
    enum Kind {
        None,
        FirstZombies,  // a banner that counts down to the first zombies
        MoreZombies,   // a banner that counts down to more zombies
        Survived = 4,  // a result: the player has survived until the end
        First,         // a result: the player has the first place
        Died           // a result: the player has died
    };

    ShangShiAlert()
        : untilFirst_(digitsIn(*first_)),
          untilMore_(digitsIn(*more_)),
          awards_(addOver<BaseBoxpanel>(rewardSlot, 3, 1)) {
        awards_.targetObj(0, width());
        const std::array<UIBase3D*, 3> banners{first_.get(), more_.get(), wave_.get()};
        for (UIBase3D* banner : banners) {
            banner->mouseEnabled = false;
            banner->mouseChildren = false;
            standInColumn(*banner, Rank::Clock, Anchor::Near, 150);
        }
        click(leaveButton, [this] { close(); });
        time_.overHandler(then(&ShangShiAlert::ended));
        addEvent(Events::MobileKuaFuMateState, [this](int32_t) { showRewarded(); });
    }
    // Shows a banner with a countdown, or the result of the siege. While the window with the result is open, no banner
    // takes its place.
    void setData(Kind kind = FirstZombies) {
        bool isResultOpen = isPopup();
        if (isResultOpen) return;
        bool isResult = kind >= Survived;
        if (isResult) return showResult(kind);
        clearAlert();
        alertType_ = kind;
        if (kind == MoreZombies) {
            place(*more_);
            return time_.start(siegeTerms().i("buff_time"));
        }
        place(*first_);
        int32_t secondsToBegin = session<KuaFuDataControl>().battle(Map_SangShi).toBegin();  // 0 if it isn't known
        time_.start(secondsToBegin ? secondsToBegin : siegeTerms().i("monster_time"));
    }
    void close(const std::string& type = {}) override {
        LeadsOut::close(type);
        clearAlert();
    }
    void clearAlert() {
        first_->removeSelf();
        more_->removeSelf();
        wave_->removeSelf();
        time_.stop();
        alertType_ = None;
    }

private:
    void showTime(int64_t seconds) {
        if (alertType_ == FirstZombies) showSeconds(untilFirst_, *first_, seconds);
        if (alertType_ == MoreZombies) showSeconds(untilMore_, *more_, seconds);
    }
    void ended() {
        if (alertType_ == MoreZombies) return setData(FirstZombies);
        clearAlert();
        showWave();
    }
    static int32_t textOf(Kind result) {
        constexpr int32_t survivedText = 21503, diedText = 21502, firstText = 21504;
        if (result == Survived) return survivedText;
        return result == Died ? diedText : firstText;
    }
    void showResult(Kind kind) {
        constexpr int secondsToRead = 5;
        int32_t ownPlace = std::max(session<KuaFuDataControl>().sangShiData->index, 1);
        resultLabel.text(language(textOf(kind)));
        placeLabel.fillIn(ownPlace);
        showRewarded();
        const Value& awards = siegeTerms()["rank_award"];
        int awardRow = MoreUtil::rankOf(awards["rank"], ownPlace);
        setAwaditem(awards_, awards["award_item"][awardRow], awards["award_num"][awardRow]);
        clearAlert();
        session<WayOut>().open(*this, secondsToRead, Events::bigactivity_exit, timeLabel);
    }
    // Shows the rewards, or the hint that there are none: only the player's first fights of a day bring a reward. The
    // number of today's fights includes the present one.
    void showRewarded() {
        int32_t fightsToday = session<KuaFuDataControl>().getAwardNum(Map_SangShi);
        bool isRewarded = fightsToday <= siegeTerms().i("award_num");
        showIf(!isRewarded, noRewardImage);
        showIf(isRewarded, awards_, leaveButton);
    }
    // Announces a wave of zombies: the banner is faded in, stays for some seconds and is faded out.
    void showWave() {
        constexpr double secondsToAppear = 1, secondsToStay = 2, faint = .1;
        place(*wave_);
        wave_->alpha(faint);
        Tween::to(*wave_, secondsToAppear, {.alpha = 1});
        doOnce((secondsToAppear + secondsToStay) * 1000, [this] { hideWave(); });
    }
    void hideWave() {
        constexpr double secondsToDisappear = 1, faint = .1;
        Tween::to(*wave_, secondsToDisappear, {.alpha = faint}, then([this] { wave_->removeSelf(); }));
    }
    // Shows a banner below the windows.
    static void place(UIBase3D& banner) { App::getBottom().addChild(banner); }

    const std::shared_ptr<sangshi_1UI> first_ = make<sangshi_1UI>();
    const std::shared_ptr<sangshi_2UI> more_ = make<sangshi_2UI>();
    const std::shared_ptr<sangshi_3UI> wave_ = make<sangshi_3UI>();
    ClipText &untilFirst_, &untilMore_;
    BaseBoxpanel& awards_;
    Kind alertType_ = None;
    Countdown time_{then(&ShangShiAlert::showTime)};
};

// Shows the banners and the result of the zombies' siege in which the player is.
struct SangShiControl : BaseControl {
    // Connects the messages of the siege with the banners: its beginning, each wave of zombies, and its end.
    SangShiControl() {
        reply(battleEnded, *this, &SangShiControl::showResult);
        reply(teamBattleEnded, [this](const TeamBattleResult& result) { *isOver |= result.id == Map_SangShi; });
        // Counts down to the first zombies. The countdown begins again when the server corrects the time.
        follow(*this, [] {
            const auto& battle = session<KuaFuDataControl>().battle(Map_SangShi);
            bool isBeforeFight = MapUtil::here() == Map_SangShi && battle.toBegin();
            return isBeforeFight ? battle.begins : 0;
        }).tell([](int32_t begins) {
            if (begins) alert().setData();
        });
        // A wave of zombies has come. After a lost connection the server sends the present wave once more, which is
        // ignored.
        reply(siegeWaveCame, [this](int32_t wave) {
            if (MapUtil::here() != Map_SangShi || *stage_ == wave) return;
            *stage_ = wave;
            SendEvent(Events::sangshiindex);
            alert().setData(ShangShiAlert::MoreZombies);
        });
        // The player has entered or left the siege.
        addEvent(Events::minmapChangeid, [this](int32_t scene) {
            if (scene == Map_SangShi) return session<KuaFuDataControl>().s_State(Map_SangShi);
            if (session().find<ShangShiAlert>()) alert().clearAlert();
        });
    }
    // The siege is over for the player: he is the first, has survived or has died.
    void showResult(const BattleResult& result) {
        constexpr ShangShiAlert::Kind kindOfResult[] = {ShangShiAlert::First, ShangShiAlert::Survived,
                                                        ShangShiAlert::Died};
        if (result.id != Map_SangShi) return;
        *isOver = true;
        alert().setData(kindOfResult[std::clamp(result.second, 0, 2)]);
        session<KuaFuDataControl>().s_State(Map_SangShi);
    }
    static ShangShiAlert& alert() { return session<ShangShiAlert>(); }

    Here<bool> isOver;
    Here<int32_t> stage_;
};
const Controller<SangShiControl> sangShiControl;
const OfferAs forScripts[] = {
    {"ShangShiAlert.setData", [](ShangShiAlert::Kind kind) { session<ShangShiAlert>().setData(kind); },
     ShangShiAlert::FirstZombies},
    {"ShangShiAlert.clearAlert", [] { session<ShangShiAlert>().clearAlert(); }},
    {"KuaFuDataControl.index", Told{[] { return *session<SangShiControl>().stage_; }}},
};
// The player loses his reward if he leaves the siege before its end. After his death he has got the result already.
const AtStake siege([] { return MapUtil::here() == Map_SangShi; },
                    []() -> std::string {
                        constexpr int32_t losesRewardText = 215082;
                        bool isFighting = myself().hp > 0 && !*session<SangShiControl>().isOver;
                        return isFighting ? language(losesRewardText) : "";
                    });

}  // namespace
