#include "features/forge/skills/events.h"
#include "features/forge/skills/messages.h"
#include "features/forge/skills/TejieControl.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"
#include "screens/alerts/fillUp.h"
#include "screens/hooks.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/UIeffadd.h"
#include "screens/widgets/ZhuFuZhiAlert.h"
#include "tejie_xin_damosuipian_listUI.h"
#include "tejie_xin_damosuipianUI.h"
#include "velm/OfferRow.h"

namespace {

struct TeJieRegListItem : tejie_xin_damosuipian_listUI {
    TeJieRegListItem() { img_tj.mouseEnabled = false; }
    void dataSource(int32_t ring) {
        lab_name.text(table("item")[ring].s("name"));
        img_tj.show(ring);
    }
};

// Refines the rings that are awake. What fails brings luck for the next time.
class TejieRefine : public tejie_xin_damosuipianUI {
public:
    TejieRefine() {
        vip_list.clickRest = true;
        vip_list.selectHandler(then(&TejieRefine::selectTejie));
        attributes_.setArr(std::array{&lab_2, &lab_3}, std::array{&lab_5, &lab_6}, std::array{&lab_8, &lab_9});
        gains_.setPtype(ZhuFuZhiAlert::Luck);
        gains_.setPosition(shangxian.x() + shangxian.width() + 14, weiwangtiao.y() - 120);
        click(btn_jiahao, [] { Prompts::showKuaiJie("tejiedamo"); });
        click(btn_tjsj, [this] { refine(TejieControl::Plain); });
        click(btn_tjsj1, [this] { refine(TejieControl::BuysMissing); });
        addEvent(Events::eqdata_update, &TejieRefine::upItemNums);
        server_.reply(Events::TEJIE_INFO, *this, [this](const RingRecord&) { upItemNums(); });
        server_.reply(refineRing, *this, &TejieRefine::returnDaMo);
    }
    void dataSource(const Value&) override {
        vip_list.array<TeJieRegListItem>(control_.tejieArr());
        SendEvent(Events::TEJIE_INFO);
        vip_list.selectedIndex(0);
    }

private:
    const int32_t* selected() const { return vip_list.selectedItem<int32_t>(); }
    void upItemNums() {
        if (scene()) selectTejie(vip_list.selectedIndex());
    }

    void selectTejie(int) {
        if (!selected()) return;
        const SpecialRing& ring = control_.ring(*selected());
        const Value &now = TejieControl::refineRow(ring.id, ring.lvl),
                    &next = TejieControl::refineRow(ring.id, ring.lvl + 1);
        int32_t skill = TejieControl::getSkillIdNum(TejieControl::refineRow(ring.id, 1)["skill_id"]);
        zhuangbei.show(ring.id);
        text_11.text(std::to_string(ring.lvl));
        lab_4.text("LV:" + std::to_string(control_.skillvl(skill)));
        attributes_.setGrowth(now["property"], next["property"], myself().faction, "max");
        bool isTop = next.isNull();
        showIf(!isTop, btn_tjsj, btn_tjsj1, btn_jiahao, htk, lab_shenyu, img_money, lab_money, lab_buzu);
        showIf(isTop, shangxian1);
        if (isTop) {
            weiwangtiao.value(1);
            return shangxian.text("");
        }
        showCost(ring, next);
    }
    void showCost(const SpecialRing& ring, const Value& next) {
        htk.show(next.i("item_id"));
        int64_t held = heldOf(next.i("item_id")), missing = std::max<int64_t>(next.i("item_num") - held, 0);
        lab_shenyu.text(std::to_string(held) + "/" + next.s("item_num"));
        auto sold = Hooks::getShopVo(next.i("item_id"));
        showIf(sold && missing, lab_buzu);
        if (sold) lab_buzu.text("补足需" + Price(sold->MoneyType, missing * sold->money).text());
        auto coins = static_cast<double>(MoneyUtil::haveMoenyNum(MoneyUtil::Money));
        lab_money.text(MoneyUtil::getMoneyShowStr(coins) + "/" + next.s("copper"));
        shangxian.text(std::to_string(ring.xingyun) + "/" + next.s("up_lucky"));
        weiwangtiao.value(std::min(1., ring.xingyun / std::max(1., next.d("up_lucky"))));
    }

    void refine(TejieControl::RefineType type) {
        if (!selected()) return;
        Order refining{Events::TEJIE_REFINE, *selected(), static_cast<int32_t>(type)};
        Needed cost(TejieControl::refineRow(*selected(), control_.ring(*selected()).lvl + 1));
        if (type == TejieControl::BuysMissing || cost.isThere()) fillUp(cost.cid, cost.count, refining);
        else refining();
    }
    // He may look at another ring by now.
    void returnDaMo(const RingRefined& result, const Asked<RefineRing>& asked) {
        if (!selected() || *selected() != asked->id) return;
        if (result.ok) UIeffadd::playOnceEff("qianghuachenggong", *this, 670, 90);
        else if (result.luck > 0) gains_.push(std::to_string(result.luck));
        upItemNums();
    }

    TejieControl& control_ = session<TejieControl>();
    BaseControl server_;
    ProTextShow attributes_;
    ZhuFuZhiAlert& gains_ = add<ZhuFuZhiAlert>();
};

const Registered<TejieRefine> tejieRefine;
const OfferRow<TeJieRegListItem> refinedRow;

}  // namespace
