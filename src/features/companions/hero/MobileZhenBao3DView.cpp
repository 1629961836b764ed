#include "combat/attackRules.h"
#include "combat/events.h"
#include "combat/FightConfig.h"
#include "combat/FightControl.h"
#include "combat/HookDataControl.h"
#include "combat/MSkillItem3D.h"
#include "features/companions/hero/events.h"
#include "features/companions/hero/XinheroMange.h"
#include "features/companions/wardrobe/YiChuControl.h"
#include "gamedata/CoolManager.h"
#include "gamedata/SkillConst.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/UIeffadd.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingUtil.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

// The skill that the player uses together with his heroes, beside the others on the bar.
class MobileZhenBao3DView : public MSkillItem3D {
public:
    MobileZhenBao3DView() : MSkillItem3D(4) {
        addEvent({Events::hejiSkillChange, Events::upzhenbaojiengn}, &MobileZhenBao3DView::refresh);
        addEvent(Events::Click_Boss, [this](int64_t boss) { boss_ = boss, showTishi(); });
        doLoop(500, &MobileZhenBao3DView::showTishi);
        refresh();
    }
    void use() override {
        constexpr int32_t nobody = 200143, isPlayer = 215253, noHero = -1508, tooFewScrolls = -1370;
        if (!XinheroMange::zhuantai()) return alertLanguage(noHero);
        if (!XinheroMange::IsCanChuzhan(false)) return alertLanguage(215085);
        if (session<CoolManager>().isCool(SkillConst::ZhenBaoSkill)) return;
        Thing* target = ThingUtil::getThingById(session<FightConfig>().selectID());
        if (!target) return alertLanguage(nobody);
        if (target->data().kind == AnKind::USER) return alertLanguage(isPlayer);
        if (whyNot(*target) == tooFewScrolls) return alertLanguage(tooFewScrolls);
        session<FightControl>().useSkill(worn());
    }

    static int32_t comboFor(const Animal& goal) {
        bool isReady = SystemOpen::OpenMobuleBoo("but_zs", false) && XinheroMange::zhuantai() &&
                       XinheroMange::IsCanChuzhan(false) && !session<CoolManager>().isCool(SkillConst::ZhenBaoSkill);
        return isReady && goal.data().kind != AnKind::USER ? worn() : 0;
    }

private:
    // It is meant for bosses.
    void showTishi() {
        constexpr int32_t puppet = 10, untouchable = 11;
        const Animal* boss = boss_ ? ThingUtil::getAnimalById(boss_) : nullptr;
        bool isByItself = FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZhenBaoSkill];
        bool isStruck = boss && boss->anData().boss != puppet && boss->anData().boss != untouchable;
        bool isAsked = isStruck && !isByItself && comboFor(*boss);
        UIeffadd::glow(glow_, item, "hetitishi", isAsked, item.height() / 2);
        if (isAsked == (arrow_ != nullptr)) return;
        if (arrow_) arrow_->removeFromParent();
        arrow_ = isAsked ? make<NewbieView>() : nullptr;
        if (arrow_) arrow_->showDis(item, NewbieView::Above);
    }
    static int32_t worn() {
        int32_t id = session<YiChuControl>().ChuanSkill();
        return id ? id : int32_t{SkillConst::ZhenBaoSkill};
    }
    void refresh() {
        bool isOpen = SystemOpen::OpenMobuleBoo("but_zs", false) && XinheroMange::heroAt(0);
        visible(isOpen);
        if (!isOpen) return;
        auto skill = std::make_shared<SkillVO>(worn());
        skill->cool = static_cast<int32_t>(skill->cool * YiChuControl::getSkill_CoolValue());
        changeSkillvo(skill);
    }

    int64_t boss_ = 0;
    std::shared_ptr<GameClip2D> glow_;
    std::shared_ptr<NewbieView> arrow_;
};

const Registered<MobileZhenBao3DView> mobileZhenBao3DView;
const Answer combo(HookDataControl::comboFor, MobileZhenBao3DView::comboFor);

}  // namespace
