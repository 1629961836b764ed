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

const ScriptEvent<> kefu_xisigan("kefu_xisigan");  // the customer service has a message for the player

constexpr int pauseBeforeOpening = 2000;  // milliseconds
constexpr double scrollSpeed = 3;         // pixels a frame
constexpr double rodWidth = 16;

// A scroll that opens below the portrait. It says what the player still has to do for the next VIP level: to kill
// bosses, or to wait for its day.
class VipScroll : public VIPshengjiUI {
public:
    // At first only a narrow strip between the two rods is visible. After a moment the scroll opens.
    VipScroll() {
        digits_.setSkin(numberClip.skin(), "0123456789/", 1, 11);
        digits_.gap(-5);
        digits_.scale(.75);
        digits_.y(numberClip.y());
        numberClip.removeSelf();
        rightRodImage.x(leftRodImage.x() + rodWidth / 2);
        showWidth(rodWidth);
        uirect = Rectangle{0, 0, width(), height()};
        clickHandler(then([] { UIopenManager::Open({"quanli", 1}); }));
        standInColumn(*this, Rank::Hint, Anchor::Near, 58);
        doOnce(pauseBeforeOpening, [this] { doFrameLoop(1, &VipScroll::unroll); });
    }
    // `done` and `needed` are the bosses that the player has killed and must kill for the next level.
    void vipShengJi(int32_t level, int32_t done, int32_t needed) {
        int32_t daysLeft = table("VIP")["vip_item"][level].i("kaifu_day") - 1 - DateUtil::kfDayNum();
        bool mustWait = daysLeft > 0;
        levelClip.index(mustWait ? level + 1 : level);
        bossLevelClip.index(level + 1);
        digits_.text(std::to_string(mustWait ? daysLeft : std::max(0, needed - done)));
        digits_.x(centre_ - digits_.textWidth() * digits_.scale() / 2);
        showIf(!mustWait, stillNeededImage, bossLevelClip, bossesImage);
        showIf(mustWait, daysImage);
    }

private:
    void unroll() {
        rightRodImage.x(std::min(rightRodImage.x() + scrollSpeed, end_));
        showWidth(rightRodImage.x() + rodWidth);
        if (rightRodImage.x() == end_) clearTimer(&VipScroll::unroll);
    }
    void showWidth(double width) { scrollRect({0, 0, width, height()}); }

    FontClip& digits_ = add<FontClip>();
    const double centre_ = numberClip.x() + 12, end_ = rightRodImage.x();
};

const Screen<UIBase3D> talismans("DabaoZuo");

constexpr double dotX = 30, dotY = -6;  // of the red dots on the buttons

// The player's portrait in the upper left corner: name, level, combat power and VIP level, and buttons for VIP,
// privileges and the customer service.
class MRoleView3D : public zuoshangUI {
public:
    // Shows the player's values, and keeps them and the buttons up to date.
    MRoleView3D() {
        layNumber();
        addButtons();
        addEvent(Events::updataZuoShangZhanDouLi, &MRoleView3D::updataZhanDouLiText);  // another combat power
        addEvent(Events::UpDateClient, [] { SendEvent(kefu_xisigan); });
        addEvent(kefu_xisigan, &MRoleView3D::setKefub);
        // The service for the limit of the playing time has answered.
        addEvent(Events::updatecm, [this](std::optional<int32_t> afterAward) { upDateWallow(afterAward.value_or(0)); });
        addEvent(Events::role_vipup, &MRoleView3D::vipShengJi);
        talismansBox.addChild(talismans.shared());
        showValues();
        addDots();
        follow(*this, SuperVipRule::isReached).tell([this](bool on) {
            superVipButton.visible(on);
            layButtons();
        });
        power_.text(std::to_string(shownPower_));
        setKefub();
        upDateWallow(0);
    }

private:
    void addButtons() {
        click(portraitImage, [] { UIopenManager::Open({"juese"}); });
        click(vipButton, [] { UIopenManager::Open({"quanli", 1}); });
        click(privilegesButton, [] { UIopenManager::Open({"quanli"}); });
        click(strongerButton, [] { UIopenManager::Open({"strong"}); });
        click(superVipButton, [] { UIopenManager::Open({"chaojivip"}); });
        click(serviceButton, [] { TamselUtil::openTiWen(); });
        click(playTimeButton, &MRoleView3D::fang_click);
    }
    void showValues() {
        follow(*this, [this] {
            return "png.zuoshang.zs." + std::to_string(me.faction) + "_" + std::to_string(me.gender);
        }).tell([this](const std::string& skin) { portraitImage.skin(skin); });
        follow(*this, [this] { return me.lvl; }).tell([this](int32_t level) {
            levelLabel.text(std::to_string(level));
        });
        follow(*this, [this] { return me.nickname; }).tell([this](const std::string& name) { nameLabel.text(name); });
        follow(*this, [this] { return me.vip; }).tell([this](int32_t vip) { vipClip.index(vip); });
    }
    void addDots() {
        followTishi(strongerButton, dotX, dotY,
                    [] { return SystemOpen::OpenMobuleBoo("strong", Silently) && RedDot::isOn("strong"); });
        followTishi(vipButton, dotX, dotY, [] { return RedDot::isOn("quanli", 1); });
        followTishi(privilegesButton, dotX, dotY, [] {
            constexpr int privileges = 0, cards = 3;  // tabs
            return RedDot::isOn("quanli", privileges) || RedDot::isOn("quanli", cards);
        });
        followTishi(serviceButton, dotX, dotY, [] { return MobileConfig::cnum > 0; });
    }

    // The layout has one digit as a sample for the number.
    void layNumber() {
        power_.setSkin(powerClip.skin(), "0123456789%", 1, 10);
        power_.scale(powerClip.height() / digitHeight);
        power_.setPosition(powerClip.x(), powerClip.y());
        powerClip.removeSelf();
    }
    void updataZhanDouLiText() {
        int32_t gain = me.zhandou - shownPower_;
        shownPower_ = me.zhandou;
        power_.text(std::to_string(me.zhandou));
        if (gain > 0) session<ZhanLiRollView>().rollZhanli(gain);
    }
    void setKefub() {
        serviceButton.visible(MobileConfig::cf > 0);
        layButtons();
    }
    // Puts the buttons that not all players have side by side, without gaps. The first two stand in one row, and the
    // third below the second, where the goal of the player's task leaves room.
    void layButtons() {
        int count = 0;
        for (Button* button : {&serviceButton, &playTimeButton, &superVipButton}) {
            if (!button->visible()) continue;
            int column = std::min(count, 1), row = count / 2;
            button->setPosition(first_.x + column * step_, first_.y + row * step_);
            ++count;
        }
    }

    // Some channels limit the playing time (防沉迷) of players whose real name they don't know, and of players who are
    // under protection. These players see a button for it. A player who has proved his name gets a gift once.
    // `afterAward` is 1 if the server has just told about this gift, so it needn't be asked again.
    void upDateWallow(int32_t afterAward) {
        bool isRuleOn = ServerConfig::cmObj["anti_addiction"].truthy();
        bool isLimited = ServerConfig::cm == nameUnknown || ServerConfig::cm == underProtection;
        playTimeButton.visible(isRuleOn && isLimited);
        layButtons();
        if (!isRuleOn) return;
        bool hasGift = ServerConfig::cmObj["gift_qualification"].truthy() && !session<UserData>().fangAwardState;
        if (hasGift && !isLimited) return SendEvent(Events::s_wallow, ServerConfig::cm, takesGift);
        if (!afterAward) SendEvent(Events::s_wallow, ServerConfig::cm, onlyReports, session<WallowAlert>().isPopup());
    }
    // The first three constants are the values of ServerConfig::cm, which says what the channel knows about the
    // player's real name. The other two are the second value of the event `s_wallow`, which says whether the player
    // takes the reward for his name.
    static constexpr int32_t nameUnknown = 0, nameKnown = 1, underProtection = 2;
    static constexpr int32_t onlyReports = 0, takesGift = 1;
    // Shows what is missing for the next VIP level. `on` is false when there is no next level.
    void vipShengJi(bool on, int32_t vip, int32_t done, int32_t needed) {
        if (!on) {
            if (scroll_) scroll_->removeSelf();
            return;
        }
        if (!scroll_) scroll_ = make<VipScroll>();
        if (!scroll_->parent()) addChild(scroll_);
        scroll_->vipShengJi(vip, done, needed);
    }
    void fang_click() {
        bool hasGift = ServerConfig::cmObj["gift_qualification"].truthy() && ServerConfig::cm == nameKnown;
        if (hasGift) SendEvent(Events::s_wallow, ServerConfig::cm, takesGift);
        else SendEvent(Events::s_wallow, ServerConfig::cm, onlyReports, true);
    }

    static constexpr double digitHeight = 40;  // of the font
    const PlayerData& me = myself();
    std::shared_ptr<VipScroll> scroll_;
    ClipText& power_ = add<ClipText>();
    int32_t shownPower_ = me.zhandou;
    const UIPoint first_{serviceButton.x(), serviceButton.y()};
    const double step_ = playTimeButton.x() - serviceButton.x();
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
