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

// A number in the place of the banner's single digit.
template <class Banner> ClipText& digitsIn(Banner& banner) {
    return banner.template addOver<ClipText>(banner.clip_sangshinum, "png.comp.num.clip_shuzi", 1, 11);
}
void showSeconds(ClipText& digits, const UIBase3D& banner, int64_t seconds) {
    digits.text(std::to_string(seconds));
    digits.x((banner.width() - digits.textWidth()) / 2);
}

// What one sees of a siege of the dead besides the scene: countdowns before they come, and how it ended.
class ShangShiAlert : public LeadsOut<sangshi_tishiUI> {
public:
    enum Kind { None, DaoJiShi, DU, OVER = 4, DIYI, DIED };  // until they come, until there are more; results

    ShangShiAlert()
        : untilFirst_(digitsIn(*first_)), untilMore_(digitsIn(*more_)), awards_(addOver<BaseBoxpanel>(item1, 3, 1)) {
        awards_.targetObj(0, width());
        for (UIBase3D* banner : {static_cast<UIBase3D*>(first_.get()), static_cast<UIBase3D*>(more_.get()),
                                 static_cast<UIBase3D*>(wave_.get())}) {
            banner->mouseEnabled = banner->mouseChildren = false;
            standInColumn(*banner, Rank::Clock, Anchor::Near, 150);
        }
        click(but_jx, [this] { close(); });
        time_.overHandler(then(&ShangShiAlert::ended));
        addEvent(Events::MobileKuaFuMateState, [this](int32_t) { showRewarded(); });
    }
    // A result stays whatever else comes.
    void setData(Kind kind = DaoJiShi) {
        if (isPopup()) return;
        if (kind >= OVER) return showResult(kind);
        clearAlert();  // the last banner would stand still where this one counts
        alertType_ = kind;
        place(kind == DU ? static_cast<UIBase3D&>(*more_) : *first_);
        int32_t toBegin = session<KuaFuDataControl>().battle(Map_SangShi).toBegin();
        time_.start(kind == DU ? siegeTerms().i("buff_time") : toBegin ? toBegin : siegeTerms().i("monster_time"));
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
    void showTime(int64_t left) {
        if (alertType_ == DaoJiShi) showSeconds(untilFirst_, *first_, left);
        if (alertType_ == DU) showSeconds(untilMore_, *more_, left);
    }
    void ended() {
        if (alertType_ == DU) return setData(DaoJiShi);
        clearAlert();
        showWave();
    }
    void showResult(Kind kind) {
        constexpr int toRead = 5;
        constexpr int32_t over = 21503, died = 21502, first = 21504;
        auto& control = session<KuaFuDataControl>();
        int32_t own = std::max(control.sangShiData->index, 1);
        lab_name.text(language(kind == OVER ? over : kind == DIED ? died : first));
        lab_num.fillIn(own);
        showRewarded();
        const Value& awards = siegeTerms()["rank_award"];
        int tier = MoreUtil::rankOf(awards["rank"], own);
        setAwaditem(awards_, awards["award_item"][tier], awards["award_num"][tier]);
        clearAlert();
        session<WayOut>().open(*this, toRead, Events::bigactivity_exit, lab_time);
    }
    // The count of today, with this fight in it, tells whether he gets anything.
    void showRewarded() {
        bool isRewarded = session<KuaFuDataControl>().getAwardNum(Map_SangShi) <= siegeTerms().i("award_num");
        showIf(!isRewarded, yongwan);
        showIf(isRewarded, awards_, but_jx);
    }
    void showWave() {
        static constexpr double appears = 1, stays = 2, goes = 1, faint = .1;
        place(*wave_);
        wave_->alpha(faint);
        Tween::to(*wave_, appears, {.alpha = 1});
        doOnce((appears + stays) * 1000,
               [this] { Tween::to(*wave_, goes, {.alpha = faint}, then([this] { wave_->removeSelf(); })); });
    }
    static void place(UIBase3D& banner) { App::getBottom().addChild(banner); }  // windows cover it

    const std::shared_ptr<sangshi_1UI> first_ = make<sangshi_1UI>();
    const std::shared_ptr<sangshi_2UI> more_ = make<sangshi_2UI>();
    const std::shared_ptr<sangshi_3UI> wave_ = make<sangshi_3UI>();
    ClipText &untilFirst_, &untilMore_;
    BaseBoxpanel& awards_;
    Kind alertType_ = None;
    Countdown time_{then(&ShangShiAlert::showTime)};
};

// Hears of the siege that the player is in.
struct SangShiControl : BaseControl {
    SangShiControl() {
        reply(battleEnded, [this](const BattleResult& result) {
            constexpr ShangShiAlert::Kind fates[] = {ShangShiAlert::DIYI, ShangShiAlert::OVER, ShangShiAlert::DIED};
            if (result.id != Map_SangShi) return;
            *isOver = true;
            alert().setData(fates[std::clamp(result.second, 0, 2)]);
            session<KuaFuDataControl>().s_State(Map_SangShi);
        });
        reply(teamBattleEnded, [this](const TeamBattleResult& result) { *isOver |= result.id == Map_SangShi; });
        // The server puts it right once he is there.
        follow(*this, [] {
            const auto& battle = session<KuaFuDataControl>().battle(Map_SangShi);
            return MapUtil::here() == Map_SangShi && battle.toBegin() ? battle.begins : 0;
        }).tell([](int32_t begins) {
            if (begins) alert().setData();
        });
        reply(siegeWaveCame, [this](int32_t stage) {  // told again to who comes back
            if (MapUtil::here() != Map_SangShi || *stage_ == stage) return;
            *stage_ = stage;
            SendEvent(Events::sangshiindex);
            alert().setData(ShangShiAlert::DU);
        });
        addEvent(Events::minmapChangeid, [this](int32_t scene) {
            if (scene == Map_SangShi) return session<KuaFuDataControl>().s_State(Map_SangShi);
            if (session().find<ShangShiAlert>()) alert().clearAlert();
        });
    }
    static ShangShiAlert& alert() { return session<ShangShiAlert>(); }

    Here<bool> isOver;
    Here<int32_t> stage_;
};
const Controller<SangShiControl> sangShiControl;
const OfferAs forScripts[] = {
    {"ShangShiAlert.setData", [](ShangShiAlert::Kind kind) { session<ShangShiAlert>().setData(kind); },
     ShangShiAlert::DaoJiShi},
    {"ShangShiAlert.clearAlert", [] { session<ShangShiAlert>().clearAlert(); }},
    {"KuaFuDataControl.index", Told{[] { return *session<SangShiControl>().stage_; }}},
};
// Who has fallen is out.
const AtStake siege([] { return MapUtil::here() == Map_SangShi; },
                    [] { return myself().hp > 0 && !*session<SangShiControl>().isOver ? language(215082) : ""; });

}  // namespace
