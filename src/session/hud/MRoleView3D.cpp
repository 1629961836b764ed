#include "config/ServerConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "login/events.h"
#include "login/TamselUtil.h"
#include "login/WallowAlert.h"
#include "screens/Column.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/ClipText.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "script/ScriptEvents.h"
#include "session/hud/events.h"
#include "session/hud/RollViews.h"
#include "session/hud/SuperVipRule.h"
#include "velm/StageObj.h"
#include "VIPshengjiUI.h"
#include "world/notices/events.h"
#include "zuoshangUI.h"

namespace {

const ScriptEvent<> kefu_xisigan("kefu_xisigan");  // the service has something to say

constexpr int rolledUp = 2000;  // milliseconds until it opens
constexpr double scrollSpeed = 3, rod = 16;

// Unrolls below the portrait: what is missing for the next VIP level.
class VipScroll : public VIPshengjiUI {
public:
    VipScroll() {
        left_.setSkin(clip_bossnum.skin(), "0123456789/", 1, 11);
        left_.gap(-5);
        left_.scale(.75);
        left_.y(clip_bossnum.y());
        clip_bossnum.removeSelf();
        juanzhou2.x(juanzhou1.x() + rod / 2);
        showWidth(rod);
        uirect = Rectangle{0, 0, width(), height()};
        clickHandler(then([] { UIopenManager::Open({"quanli", 1}); }));
        standInColumn(*this, Rank::Hint, Anchor::Near, 58);
        doOnce(rolledUp, [this] { doFrameLoop(1, &VipScroll::unroll); });
    }
    // Before its day has come, it tells how long that takes.
    void vipShengJi(int32_t level, int32_t done, int32_t needed) {
        int32_t days = table("VIP")["vip_item"][level].i("kaifu_day") - 1 - DateUtil::kfDayNum();
        bool isEarly = days > 0;
        clip_shengji.index(isEarly ? level + 1 : level);
        clip_bosslv.index(level + 1);
        left_.text(std::to_string(isEarly ? days : std::max(0, needed - done)));
        left_.x(centre_ - left_.textWidth() * left_.scale() / 2);
        showIf(!isEarly, img1, clip_bosslv, VIPboss);
        showIf(isEarly, img2);
    }

private:
    void unroll() {
        juanzhou2.x(std::min(juanzhou2.x() + scrollSpeed, end_));
        showWidth(juanzhou2.x() + rod);
        if (juanzhou2.x() == end_) clearTimer(&VipScroll::unroll);
    }
    void showWidth(double width) { scrollRect({0, 0, width, height()}); }

    FontClip& left_ = add<FontClip>();  // bosses that are still to be killed, or days
    const double centre_ = clip_bossnum.x() + 12, end_ = juanzhou2.x();
};

const Screen<UIBase3D> talismans("DabaoZuo");

constexpr double dotX = 30, dotY = -6;

// Who one is, and the ways to become more.
class MRoleView3D : public zuoshangUI {
public:
    MRoleView3D() {
        layNumber();
        click(head_img, [] { UIopenManager::Open({"juese"}); });
        click(but_vip, [] { UIopenManager::Open({"quanli", 1}); });
        click(btn_tq, [] { UIopenManager::Open({"quanli"}); });
        click(btn_bianqiang, [] { UIopenManager::Open({"strong"}); });
        click(btn_chaojivip, [] { UIopenManager::Open({"chaojivip"}); });
        click(btn_kefu, [] { TamselUtil::openTiWen(); });
        click(btn_fangchenmi, &MRoleView3D::fang_click);
        addEvent(Events::updataZuoShangZhanDouLi, &MRoleView3D::updataZhanDouLiText);
        addEvent(Events::UpDateClient, [] { SendEvent(kefu_xisigan); });
        addEvent(kefu_xisigan, &MRoleView3D::setKefub);
        addEvent(Events::updatecm, [this](std::optional<int32_t> afterAward) { upDateWallow(afterAward.value_or(0)); });
        addEvent(Events::role_vipup, &MRoleView3D::vipShengJi);
        view_mojin.addChild(talismans.shared());
        follow(*this, [this] {
            return "png.zuoshang.zs." + std::to_string(me.faction) + "_" + std::to_string(me.gender);
        }).tell([this](const std::string& skin) { head_img.skin(skin); });
        follow(*this, [this] { return me.lvl; }).tell([this](int32_t now) { level.text(std::to_string(now)); });
        follow(*this, [this] { return me.nickname; }).tell([this](const std::string& now) { lab_name.text(now); });
        follow(*this, [this] { return me.vip; }).tell([this](int32_t now) { clip_v.index(now); });
        followTishi(btn_bianqiang, dotX, dotY,
                    [] { return SystemOpen::OpenMobuleBoo("strong", Silently) && RedDot::isOn("strong"); });
        followTishi(but_vip, dotX, dotY, [] { return RedDot::isOn("quanli", 1); });
        followTishi(btn_tq, dotX, dotY, [] {
            constexpr int privileges = 0, cards = 3;
            return RedDot::isOn("quanli", privileges) || RedDot::isOn("quanli", cards);
        });
        followTishi(btn_kefu, dotX, dotY, [] { return MobileConfig::cnum > 0; });
        follow(*this, SuperVipRule::isReached).tell([this](bool on) {
            btn_chaojivip.visible(on);
            layButtons();
        });
        power_.text(std::to_string(zhandou_));
        setKefub();
        upDateWallow(0);
    }

private:
    // The digits stand where the layout has one for a sample.
    void layNumber() {
        power_.setSkin(number_zhandouli.skin(), "0123456789%", 1, 10);
        power_.scale(number_zhandouli.height() / digitHeight);
        power_.setPosition(number_zhandouli.x(), number_zhandouli.y());
        number_zhandouli.removeSelf();
    }
    void updataZhanDouLiText() {
        int32_t gain = me.zhandou - std::exchange(zhandou_, me.zhandou);
        power_.text(std::to_string(me.zhandou));
        if (gain > 0) session<ZhanLiRollView>().rollZhanli(gain);
    }
    void setKefub() {
        btn_kefu.visible(MobileConfig::cf > 0);
        layButtons();
    }
    // Not everybody has these. They leave no gaps, and the goal beside them its place: the third stands below, where
    // the arrow of the counter leaves room.
    void layButtons() {
        int count = 0;
        for (Button* button : {&btn_kefu, &btn_fangchenmi, &btn_chaojivip}) {
            if (!button->visible()) continue;
            button->setPosition(first_.x + std::min(count, 1) * step_, first_.y + count / 2 * step_);
            ++count;
        }
    }

    void upDateWallow(int32_t afterAward) {
        bool isAsked = ServerConfig::cmObj["anti_addiction"].truthy();
        btn_fangchenmi.visible(isAsked && (ServerConfig::cm == 0 || ServerConfig::cm == 2));
        layButtons();
        if (!isAsked) return;
        bool mayTake = ServerConfig::cmObj["gift_qualification"].truthy() && !session<UserData>().fangAwardState;
        if (mayTake && !btn_fangchenmi.visible()) return SendEvent(Events::s_wallow, ServerConfig::cm, 1);
        if (!afterAward) SendEvent(Events::s_wallow, ServerConfig::cm, 0, session<WallowAlert>().isPopup());
    }
    // There is no next level any more when it isn't `on`.
    void vipShengJi(bool on, int32_t vip, int32_t done, int32_t needed) {
        if (!on) return void(scroll_ && scroll_->removeSelf());
        if (!scroll_) scroll_ = make<VipScroll>();
        if (!scroll_->parent()) addChild(scroll_);
        scroll_->vipShengJi(vip, done, needed);
    }
    void fang_click() {
        bool mayTake = ServerConfig::cmObj["gift_qualification"].truthy() && ServerConfig::cm == 1;
        if (mayTake) SendEvent(Events::s_wallow, ServerConfig::cm, 1);
        else SendEvent(Events::s_wallow, ServerConfig::cm, 0, true);
    }

    static constexpr double digitHeight = 40;
    const PlayerData& me = myself();
    std::shared_ptr<VipScroll> scroll_;
    ClipText& power_ = add<ClipText>();
    int32_t zhandou_ = me.zhandou;
    const UIPoint first_{btn_kefu.x(), btn_kefu.y()};
    const double step_ = btn_fangchenmi.x() - btn_kefu.x();
};

const Registered<MRoleView3D> portrait;
const OfferMember portraitMembers[] = {
    {"setVis", [](MRoleView3D& view, bool on) { view.visible(on); }},
    {"vipShengJi",
     [](MRoleView3D&, bool on, int32_t vip, int32_t done, int32_t needed) {
         SendEvent(Events::role_vipup, on, vip, done, needed);
     },
     0, 0, 0},
};

}  // namespace
