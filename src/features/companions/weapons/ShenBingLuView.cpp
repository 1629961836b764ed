#include "features/companions/weapons/events.h"
#include "features/companions/weapons/ShenBingControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/ProPanlView.h"
#include "screens/widgets/Regxing.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UIeffadd.h"
#include "shenbinglu_listUI.h"
#include "shenbingUI.h"

namespace {

constexpr int group = 10;  // stars of one colour
constexpr const char* marks[] = {"png.shenbinglu.xing1", "png.shenbinglu.xing2", "png.shenbinglu.xing3",
                                 "png.shenbinglu.yue2", "png.shenbinglu.yue1"};

using Weapons = ShenBingControl;
const Value& about(int32_t id) { return Weapons::tierRow(id, 1); }

class ShenBingIconItem : public shenbinglu_listUI {
public:
    ShenBingIconItem() { item.showTips = false, item.mouseEnabled = false; }
    void dataSource(int32_t id) {
        const auto& weapons = session<Weapons>();
        bool isOwned = weapons.haveShen(id);
        item.show(about(id).i("name_inage"));
        item.gray(!isOwned);
        lab_name.text(about(id).s("gonggaoming"));
        lab_name.gray(!isOwned);
        chuandai.visible(weapons.shenbingId == id);
        followTishi(*this, width() - 26, 2, [id] { return session<Weapons>().isCanShow(id); });
    }
};

// The record of the divine weapons: how each is woken, and its stars and tiers.
class ShenBingLuView : public shenbingUI {
public:
    ShenBingLuView() {
        texiao.mouseEnabled = false;
        list_zuo.selectHandler(then(&ShenBingLuView::redraw));
        tabs_.addBtnArr({&btn_shengxing, &btn_shengjie});
        click(btn_jihuo, &ShenBingLuView::wake);
        click(btn_chuandai, [this] { control_.sendChuanDai(selected()); });
        click(btn_peiyan, &ShenBingLuView::raise);
        redrawOn({Events::shenbing_info, Events::eqdata_update}, &ShenBingLuView::refresh);
        followTishi(btn_shengxing, btn_shengxing.width() - 24, 0, [this] {
            const DivineWeapon* weapon = control_.haveShen(selected());
            return weapon && control_.SigleShenBing(*weapon);
        });
        followTishi(btn_shengjie, btn_shengjie.width() - 24, 0, [this] {
            const DivineWeapon* weapon = control_.haveShen(selected());
            return weapon && control_.SigleShenBingJie(*weapon);
        });
        addEvent(Events::shenbing_showeffect,
                 [this](const std::string& name) { UIeffadd::playOnceEff(name, *this, texiao.x(), texiao.y()); });
        tabs_.setindex(0);
    }
    void opened() override {
        control_.sendInfo();
        refresh();
    }

private:
    int32_t selected() const {
        const int32_t* id = list_zuo.getItem<int32_t>(std::max(list_zuo.selectedIndex(), 0));
        return id ? *id : 0;
    }
    void refresh() {
        list_zuo.array<ShenBingIconItem>(session<Weapons>().dataIdrr);
        list_zuo.keep();
    }
    void redraw(int) {
        int32_t id = selected();
        if (!id) return;
        const DivineWeapon* weapon = control_.haveShen(id);
        texiao.setSourcedata("effect", Weapons::getEfferName(id), true);
        texiao.gray(!weapon);
        lab_name.text(about(id).s("gonggaoming")), lab_ms.text(about(id).s("mioashu"));
        showIf(!weapon, btn_jihuo, lab1, tiaojian_2);
        showIf(weapon, btn_shengxing, btn_shengjie, btn_peiyan, stars_, tiers_, lab_xing, lab_jie);
        showIf(weapon && control_.shenbingId != id, btn_chuandai);
        showIf(false, jinjie, zuida, lab_xiaohao, lab_shenyu, tiao, lab_jnmc, skill_img, lab_jnms, lab_jnmc1,
               skill_img1, lab_jnms1);
        if (!weapon) return showSleeping(id);
        int32_t star = std::max(weapon->xlvl, 1), tier = std::max(weapon->jlvl, 1);
        bool isFull = control_.isMaxXingBoo(id);
        int lit = isFull ? group : (star - 1) % group + 1;
        stars_.skin(isFull ? marks[4] : marks[(star - 1) / group % 5]);
        stars_.show(lit, lit), tiers_.show(tier, tier);
        lab_xing.text(std::to_string(star) + "星"), lab_jie.text(std::to_string(tier) + "阶");
        if (tabs_.index()) showTier(*weapon);
        else showStar(*weapon);
    }

    void showSleeping(int32_t id) {
        const Value& row = about(id);
        int32_t before = row.i("shangji_shenqi"), level = row.i("jihuo_level");
        tiaojian_2.text(before > 0 ? language(180312, about(before).s("gonggaoming")) : "");
        if (int32_t price = row.i("jihuo_gold")) lab1.text("花费" + std::to_string(price) + "钻石激活");
        else if (const Value& boss = row["jihuo_boss"]; boss.size())
            lab1.text(language(180311, boss[0].s()) + boss[1].s());
        else lab1.text(language(level > 10000 ? 180310 : level > 1000 ? 180309 : 180308) + zhuanHuan(level));
        attributes_.setData(getNeedProArr(Weapons::starRow(id, 1)["property"], myself().faction), {}, false);
        showSkill(id, 1, skill_img, lab_jnmc, lab_jnms);
    }
    void showStar(const DivineWeapon& weapon) {
        const Value &now = Weapons::starRow(weapon.id, weapon.xlvl),
                    &next = Weapons::starRow(weapon.id, weapon.xlvl + 1);
        auto gives = [](const Value& row) { return getNeedProArr(row["property"], myself().faction); };
        if (now.isNull()) attributes_.setData(gives(next), {}, false);
        else attributes_.setData(gives(now), gives(next));
        showCost(next);
        bool isTooLow = weapon.jlvl < next.i("class_level");
        showIf(isTooLow, jinjie);
        btn_peiyan.disabled(isTooLow);
    }
    void showTier(const DivineWeapon& weapon) {
        const Value& next = Weapons::tierRow(weapon.id, weapon.jlvl + 1);
        attributes_.setData({});
        // Above the one that the next tier brings.
        if (!next.isNull() && weapon.jlvl > 0) showSkill(weapon.id, weapon.jlvl, skill_img1, lab_jnmc1, lab_jnms1);
        showSkill(weapon.id, weapon.jlvl + !next.isNull(), skill_img, lab_jnmc, lab_jnms);
        showCost(next);
        btn_peiyan.disabled(false);
    }
    static void showSkill(int32_t id, int32_t tier, Image& picture, Label& name, Label& text) {
        const Value& row = Weapons::tierRow(id, tier);
        std::string skill = row.s("skill_id");
        showIf(true, picture, name, text);
        picture.skin("png.skill." + skill);
        name.text(std::to_string(tier) + "阶：" + table("skill")[skill].s("name"));
        text.text(table("skill_prop")[skill][row.i("skill_level") - 1].s("desc"));
    }
    void showCost(const Value& next) {
        bool canGrow = !next.isNull();
        zuida.skin(tabs_.index() ? "png.zi.manjie" : "png.zi.manxing");
        showIf(!canGrow, zuida), showIf(canGrow, lab_xiaohao, lab_shenyu, tiao, btn_peiyan);
        if (!canGrow) return;
        lab_xiaohao.text(Needed(next).name());
        Needed(next).show(lab_shenyu);
        btn_peiyan.label(tabs_.index() ? "升阶" : "升星");
    }

    void wake() {
        int32_t id = selected();
        if (control_.isPreviousReady(id) && control_.isConditionMet(id)) control_.sendJihuo(id);
        else AlertCode(180313);
    }
    void raise() {
        const DivineWeapon* weapon = control_.haveShen(selected());
        if (!weapon) return;
        bool isTier = tabs_.index() > 0;
        if (!(isTier ? control_.SigleShenBingJie(*weapon) : control_.SigleShenBing(*weapon)))
            return Prompts::showKuaiJie(isTier ? "shenbing2" : "shenbing1");
        isTier ? control_.sendShengJ(weapon->id) : control_.sendShengX(weapon->id);
    }

    ShenBingControl& control_ = session<ShenBingControl>();
    Regxing &stars_ = addOver<Regxing>(xing_1), &tiers_ = addOver<Regxing>(jie_xing, "png.shenbinglu.jie1");
    ProPanlView& attributes_ = add<ProPanlView>(view_sx);
    TabPane& tabs_ = add<TabPane>(then(&ShenBingLuView::redraw), false);
};

const Registered<ShenBingLuView> shenbinglu("shenbinglu");

}  // namespace
