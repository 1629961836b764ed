#include "combat/attackRules.h"
#include "combat/FightConfig.h"
#include "combat/FightControl.h"
#include "combat/HookDataControl.h"
#include "combat/MSkillItem3D.h"
#include "features/companions/hero/XinheroMange.h"
#include "features/companions/wardrobe/YiChuControl.h"
#include "gamedata/CoolManager.h"
#include "gamedata/SkillConst.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/SystemOpen.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingUtil.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/KeyboardControl.h"

namespace {

// The button for the combined skill (合击), which the player uses together with his heroes. It stands on the main
// screen beside the other skills.
class MobileZhenBao3DView : public MSkillItem3D {
public:
    MobileZhenBao3DView() {
        session<KeyboardControl>().addUiClickEvent(item, Key{'5'}, "5");
        follow(*this, [] {
            bool isOpen = SystemOpen::OpenMobuleBoo("but_zs", Silently) && XinheroMange::heroAt(0);
            return std::pair(isOpen ? chosenSkill() : 0, YiChuControl::getSkill_CoolValue());
        }).tell([this](const std::pair<int32_t, double>& skill) { show(skill.first, skill.second); });
        follow(*this, isRecommended).tell([this](bool on) { showTishi(on); });
    }
    void use() override {
        constexpr int32_t noHeroHere = -1508, heroesNotAllowed = 215085, notOnPlayers = 215253, tooFewScrolls = -1370;
        if (!XinheroMange::zhuantai()) return alertLanguage(noHeroHere);
        if (!XinheroMange::areAllowedHere(Silently)) return alertLanguage(heroesNotAllowed);
        if (session<CoolManager>().isCool(SkillConst::ZhenBaoSkill)) return;
        Thing* target = ThingUtil::getThingById(session<FightConfig>().selectID());
        if (!target) return alertLanguage(Texts::noTarget);
        if (target->data().kind == AnKind::USER) return alertLanguage(notOnPlayers);
        if (whyNot(*target) == tooFewScrolls) return alertLanguage(tooFewScrolls);
        session<FightControl>().useSkill(chosenSkill());
    }

    // The combined skill that the player can use on this target now, or 0.
    static int32_t comboFor(const Animal& target) {
        if (!SystemOpen::OpenMobuleBoo("but_zs", Silently) || target.data().kind == AnKind::USER) return 0;
        bool hasHero = XinheroMange::zhuantai() && XinheroMange::areAllowedHere(Silently);
        bool isCoolingDown = session<CoolManager>().isCool(SkillConst::ZhenBaoSkill);
        return hasHero && !isCoolingDown ? chosenSkill() : 0;
    }
    // Returns the skill that the player can use on the selected target, or 0. If `isAuto` is false, it is used as well.
    static int32_t useZhenBaoSkill(bool isAuto) {
        const Animal* target = ThingUtil::getAnimalById(session<FightConfig>().selectID());
        int32_t skill = target ? comboFor(*target) : 0;
        if (!isAuto) session<MobileZhenBao3DView>().use();
        return skill;
    }
    // The combined skill that the player has chosen in his wardrobe, or the one that everybody has.
    static int32_t chosenSkill() {
        int32_t id = session<YiChuControl>().chosenSkill();
        return id ? id : int32_t{SkillConst::ZhenBaoSkill};
    }

private:
    // Whether an arrow points at the button. This is so while the player fights a boss, unless he has switched on that
    // the skill is used automatically.
    static bool isRecommended() {
        if (FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZhenBaoSkill]) return false;
        const Animal* target = ThingUtil::getAnimalById(session<FightConfig>().selectID());
        if (!target || target->isDied()) return false;
        bool isBoss = target->anData().boss > 0 && !AnKind::isBoss3(target->data().cid);
        return isBoss && comboFor(*target);
    }
    void showTishi(bool on) {
        UIeffadd::glow(glow_, item, "hetitishi", on, item.height() / 2);
        if (on) arrow_->showDis(item, NewbieView::Above);
        else arrow_->removeFromParent();
    }
    // `coolFactor` shortens the cooldown of the skill. Without a skill the button is hidden.
    void show(int32_t id, double coolFactor) {
        visible(id);
        if (!id) return;
        auto skill = std::make_shared<SkillVO>(id);
        skill->cool = static_cast<int32_t>(skill->cool * coolFactor);
        changeSkillvo(skill);
    }

    std::shared_ptr<GameClip2D> glow_;
    const std::shared_ptr<NewbieView> arrow_ = make<NewbieView>();
};

const Registered<MobileZhenBao3DView> mobileZhenBao3DView;
const Answer combo(HookDataControl::comboFor, MobileZhenBao3DView::comboFor);

// For scripts. Where they name any combined skill, the one that the player has chosen is meant.
const Offer<&MobileZhenBao3DView::useZhenBaoSkill> combinedSkill;
int32_t chosenFor(int32_t skill) { return SkillConst::isHeJi(skill) ? MobileZhenBao3DView::chosenSkill() : skill; }
const OfferAs chosenSkills[] = {{"MainSprite.isZhenBaoJin", chosenFor}, {"MainSprite.isZhenBaoZhuanJin", chosenFor}};
const OfferAs usesSkill("MSkill3D.autoZhenBaoSkill", &MobileZhenBao3DView::useZhenBaoSkill);

}  // namespace
