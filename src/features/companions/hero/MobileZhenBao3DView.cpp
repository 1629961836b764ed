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

// The skill that the player uses together with his heroes, beside the others on the bar.
class MobileZhenBao3DView : public MSkillItem3D {
public:
    MobileZhenBao3DView() {
        session<KeyboardControl>().addUiClickEvent(item, Key{'5'}, "5");
        follow(*this, [] {
            bool isOpen = SystemOpen::OpenMobuleBoo("but_zs", Silently) && XinheroMange::heroAt(0);
            return std::pair(isOpen ? worn() : 0, YiChuControl::getSkill_CoolValue());
        }).tell([this](const std::pair<int32_t, double>& now) { show(now.first, now.second); });
        follow(*this, isAsked).tell([this](bool on) { showTishi(on); });
    }
    void use() override {
        constexpr int32_t notOnPlayersText = 215253, noHero = -1508, tooFewScrolls = -1370;
        if (!XinheroMange::zhuantai()) return alertLanguage(noHero);
        if (!XinheroMange::IsCanChuzhan(Silently)) return alertLanguage(215085);
        if (session<CoolManager>().isCool(SkillConst::ZhenBaoSkill)) return;
        Thing* target = ThingUtil::getThingById(session<FightConfig>().selectID());
        if (!target) return alertLanguage(Texts::noTarget);
        if (target->data().kind == AnKind::USER) return alertLanguage(notOnPlayersText);
        if (whyNot(*target) == tooFewScrolls) return alertLanguage(tooFewScrolls);
        session<FightControl>().useSkill(worn());
    }

    static int32_t comboFor(const Animal& goal) {
        bool isReady = SystemOpen::OpenMobuleBoo("but_zs", Silently) && XinheroMange::zhuantai() &&
                       XinheroMange::IsCanChuzhan(Silently) && !session<CoolManager>().isCool(SkillConst::ZhenBaoSkill);
        return isReady && goal.data().kind != AnKind::USER ? worn() : 0;
    }
    // Uses it, or only tells which one could strike now whom he has chosen, 0 for none.
    static int32_t useZhenBaoSkill(bool isAuto) {
        const Animal* chosen = ThingUtil::getAnimalById(session<FightConfig>().selectID());
        int32_t skill = chosen ? comboFor(*chosen) : 0;
        if (!isAuto) session<MobileZhenBao3DView>().use();
        return skill;
    }
    static int32_t worn() {
        int32_t id = session<YiChuControl>().ChuanSkill();
        return id ? id : int32_t{SkillConst::ZhenBaoSkill};
    }

private:
    // It is meant for bosses.
    static bool isAsked() {
        const Animal* boss = ThingUtil::getAnimalById(session<FightConfig>().selectID());
        bool isStruck = boss && !boss->isDied() && boss->anData().boss > 0 && !AnKind::isBoss3(boss->data().cid);
        return isStruck && !FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZhenBaoSkill] && comboFor(*boss);
    }
    void showTishi(bool on) {
        UIeffadd::glow(glow_, item, "hetitishi", on, item.height() / 2);
        if (on) arrow_->showDis(item, NewbieView::Above);
        else arrow_->removeFromParent();
    }
    void show(int32_t id, double cool) {
        visible(id);
        if (!id) return;
        auto skill = std::make_shared<SkillVO>(id);
        skill->cool = static_cast<int32_t>(skill->cool * cool);
        changeSkillvo(skill);
    }

    std::shared_ptr<GameClip2D> glow_;
    const std::shared_ptr<NewbieView> arrow_ = make<NewbieView>();
};

const Registered<MobileZhenBao3DView> mobileZhenBao3DView;
const Answer combo(HookDataControl::comboFor, MobileZhenBao3DView::comboFor);
const Offer<&MobileZhenBao3DView::useZhenBaoSkill> treasureSkill;
int32_t wornFor(int32_t id) { return SkillConst::isHeJi(id) ? MobileZhenBao3DView::worn() : id; }
const OfferAs wornSkill[] = {{"MainSprite.isZhenBaoJin", wornFor}, {"MainSprite.isZhenBaoZhuanJin", wornFor}};
const OfferAs onTheBar("MSkill3D.autoZhenBaoSkill", &MobileZhenBao3DView::useZhenBaoSkill);

}  // namespace
