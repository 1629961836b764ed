#include "features/companions/weapons/events.h"
#include "features/companions/weapons/ShenBingControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/ProPanlView.h"
#include "screens/widgets/Regxing.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "shenbing_sjUI.h"
#include "shenbing_sxUI.h"
#include "shenbinglu_listUI.h"
#include "shenbingUI.h"
#include "velm/OfferRow.h"

namespace {

constexpr int group = 10;               // stars of one colour
constexpr uint32_t missing = 0xFF9A5A;  // the colour of what a weapon still waits for
constexpr const char* marks[] = {"png.shenbinglu.xing1", "png.shenbinglu.xing2", "png.shenbinglu.xing3",
                                 "png.shenbinglu.yue2", "png.shenbinglu.yue1"};

using Weapons = ShenBingControl;
const Value& about(int32_t id) { return Weapons::tierRow(id, 1); }

class ShenBingIconItem : public shenbinglu_listUI {
public:
    ShenBingIconItem() {
        item.showTips = false;
        item.mouseEnabled = false;
    }
    void dataSource(int32_t id) {
        const auto& weapons = session<Weapons>();
        bool isOwned = weapons.haveShen(id);
        item.show(about(id).i("name_inage"));
        item.gray(!isOwned);
        shenbing_as1.skin("png.shenbinglu." + about(id).s("name"));
        shenbing_as1.gray(!isOwned);
        chuandai.visible(weapons.shenbingId == id);
        followTishi(*this, width() - 26, 2, [id] { return session<Weapons>().isCanShow(id); });
    }
};

void showSkill(int32_t id, int32_t tier, Image& picture, Label& text, Label* name = nullptr) {
    const Value& row = Weapons::tierRow(id, tier);
    if (row.isNull()) return;
    std::string skill = row.s("skill_id");
    picture.skin("png.skill." + skill);
    text.text(table("skill_prop")[skill][row.i("skill_level") - 1].s("desc"));
    if (name) name->text(std::to_string(tier) + "阶：" + table("skill")[skill].s("name"));
}

void showCost(auto& page, Basebox& material, const Value& next) {
    bool canGrow = !next.isNull();
    showIf(!canGrow, page.zuida);
    showIf(canGrow, page.lab_xiaohao, page.lab_shenyu, page.tiao, page.btn_peiyan, material);
    if (!canGrow) return;
    Needed needed(next);
    material.show(needed.cid);
    page.lab_xiaohao.text(needed.name());
    needed.show(page.lab_shenyu);
}

// What the next star of a weapon gives and takes. One that sleeps only tells what it would give.
struct ShenBingXing : shenbing_sxUI {
    ProPanlView& attributes = add<ProPanlView>(lab_gj);
    int32_t shown = 0;

    ShenBingXing() { click(btn_peiyan, &ShenBingXing::raise); }
    void setData(const DivineWeapon* weapon, int32_t id) {
        shown = id;
        int32_t star = weapon ? weapon->xlvl : 0;
        const Value &now = Weapons::starRow(id, star), &next = Weapons::starRow(id, star + 1);
        auto gives = [](const Value& row) { return getNeedProArr(row["property"], myself().faction); };
        if (now.isNull()) attributes.setData(gives(next), {}, false);
        else attributes.setData(gives(now), gives(next));
        showCost(*this, yumao, weapon ? next : Value());
        bool isTooLow = weapon && weapon->jlvl < next.i("class_level");
        showIf(isTooLow, jinjie);
        showIf(weapon && next.isNull(), zuida);
        btn_peiyan.disabled(isTooLow);
    }
    void raise() {
        auto& weapons = session<Weapons>();
        const DivineWeapon* weapon = weapons.haveShen(shown);
        if (weapon && weapons.SigleShenBing(*weapon)) weapons.sendShengX(shown);
        else if (weapon) Prompts::showKuaiJie("shenbing1");
    }
};

// What it can do at its tier and at the next one, and what that takes.
struct ShenBingJie : shenbing_sjUI {
    int32_t shown = 0;

    ShenBingJie() { click(btn_peiyan, &ShenBingJie::raise); }
    void setData(const DivineWeapon& weapon) {
        shown = weapon.id;
        const Value& next = Weapons::tierRow(weapon.id, weapon.jlvl + 1);
        bool isTop = next.isNull();
        showIf(!isTop && weapon.jlvl > 0, tb_1, tb_2, skill_img, lab_jnmc, lab_jnms);
        showIf(!isTop, tb_3, tb_4, skill_img1, lab_jnmc1, lab_jnms1);
        showIf(isTop, skill_img2, lab_jnmc2, lab_jnms2);
        showSkill(weapon.id, weapon.jlvl, skill_img, lab_jnms, &lab_jnmc);
        showSkill(weapon.id, weapon.jlvl + 1, skill_img1, lab_jnms1, &lab_jnmc1);
        showSkill(weapon.id, weapon.jlvl, skill_img2, lab_jnms2, &lab_jnmc2);
        showCost(*this, heiyaoshi, next);
    }
    void raise() {
        auto& weapons = session<Weapons>();
        const DivineWeapon* weapon = weapons.haveShen(shown);
        if (weapon && weapons.SigleShenBingJie(*weapon)) weapons.sendShengJ(shown);
        else if (weapon) Prompts::showKuaiJie("shenbing2");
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
        redrawOn({Events::shenbing_info, Events::eqdata_update}, &ShenBingLuView::refresh);
        followTishi(btn_shengxing, btn_shengxing.width() - 24, 0, [this] {
            const DivineWeapon* weapon = control_.haveShen(selected());
            return weapon && control_.SigleShenBing(*weapon);
        });
        followTishi(btn_shengjie, btn_shengjie.width() - 24, 0, [this] {
            const DivineWeapon* weapon = control_.haveShen(selected());
            return weapon && control_.SigleShenBingJie(*weapon);
        });
        addEvent(Events::shenbing_showeffect, [this](const std::string& name, std::optional<int32_t> id) {
            if (!id || id == selected()) UIeffadd::playOnceEff(name, *this, texiao.x(), texiao.y());
        });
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
        miaoshu.shenbing_as.skin("png.shenbinglu." + about(id).s("shenqi_1"));
        miaoshu.lab_ms.text(about(id).s("mioashu"));
        showIf(!weapon, btn_jihuo, lab1, tiaojian_2, miaoshu.skill_img, miaoshu.skill1, miaoshu.lab_skill);
        showIf(weapon, btn_shengxing, btn_shengjie, xing_di, jie_di);
        showIf(weapon && control_.shenbingId != id, btn_chuandai);
        bool isTier = weapon && tabs_.index();
        showIf(isTier, tierPage_);
        showIf(!isTier, starPage_);
        if (!isTier) starPage_.setData(weapon, id);
        if (!weapon) return showSleeping(id);
        int32_t star = std::max(weapon->xlvl, 1), tier = std::max(weapon->jlvl, 1);
        bool isFull = control_.isMaxXingBoo(id);
        int lit = isFull ? group : (star - 1) % group + 1;
        stars_.skin(isFull ? marks[4] : marks[(star - 1) / group % 5]);
        stars_.show(lit, lit);
        tiers_.show(tier, tier);
        xing.text(std::to_string(star) + "星");
        jie.text(std::to_string(tier) + "阶");
        if (isTier) tierPage_.setData(*weapon);
    }

    void showSleeping(int32_t id) {
        const Value& row = about(id);
        int32_t before = row.i("shangji_shenqi"), level = row.i("jihuo_level");
        tiaojian_2.text(before > 0 ? language(180312, about(before).s("gonggaoming")) : "");
        if (int32_t price = row.i("jihuo_gold")) lab1.text("花费" + std::to_string(price) + "元宝激活");
        else if (const Value& boss = row["jihuo_boss"]; boss.size())
            lab1.text(language(180311, boss[0].s()) + boss[1].s());
        else lab1.text(language(level > 10000 ? 180310 : level > 1000 ? 180309 : 180308) + zhuanHuan(level));
        markMet(tiaojian_2, control_.isPreviousReady(id));
        markMet(lab1, control_.isConditionMet(id));
        miaoshu.skill1.skin("png.shenbinglu." + row.s("skill"));
        showSkill(id, 1, miaoshu.skill_img, miaoshu.lab_skill);
    }
    static void markMet(Label& condition, bool isMet) { condition.color(isMet ? Color::PALE_GREEN : missing); }

    void wake() {
        int32_t id = selected();
        if (!control_.isPreviousReady(id) || !control_.isConditionMet(id)) return AlertCode(180313);
        auto waking = [](int32_t id) -> Asking {
            return paying({MoneyUtil::Yuanbao, about(id).i("jihuo_gold")},
                          "确定花费{0}激活" + about(id).s("gonggaoming") + "吗？",
                          {[](int32_t id) { session<Weapons>().sendJihuo(id); }, id});
        };
        MessageAlert({waking, id}, {.cancel = true});
    }

    ShenBingControl& control_ = session<ShenBingControl>();
    ShenBingXing& starPage_ = part("shengxing");
    ShenBingJie& tierPage_ = part("shengjie");
    Regxing &stars_ = xing_di.addOver<Regxing>(xing_1),
            &tiers_ = jie_di.addOver<Regxing>(jie_xing, "png.shenbinglu.jie1");
    TabPane& tabs_ = add<TabPane>(then(&ShenBingLuView::redraw), false);
};

const Registered<ShenBingLuView, ShenBingXing, ShenBingJie> shenbinglu("shenbinglu");
const OfferRow<ShenBingIconItem, int32_t> weaponRow;
const OfferMember growthOfTheirs[] = {
    {"setData", [](ShenBingXing& page, const DivineWeapon& weapon, int32_t id) { page.setData(&weapon, id); }},
    {"setData", [](ShenBingJie& page, const DivineWeapon& weapon, int32_t) { page.setData(weapon); }},
};

}  // namespace
