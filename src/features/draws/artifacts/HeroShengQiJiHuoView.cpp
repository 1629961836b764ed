#include "animations/GameClip2D.h"
#include "base/text.h"
#include "features/activities/frame/events.h"
#include "fuli_anniuUI.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemConst.h"
#include "gamedata/JionPanel.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/XinHuoDongGanS.h"
#include "jihuo1UI.h"
#include "jihuo_diUI.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/checkPrivilege.h"
#include "screens/panels/events.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "script/session.h"
#include "velm/OfferRow.h"

namespace {

const Screen<UIBase3D> exclusive("XinZhuanXiangView"), combos("PickHeroView");

using All = XinHuoDongGanS;

constexpr int32_t artifactType = 21;

enum { Name, Picture, Halo };
// They have no halo.
bool isSkill(const Value& artifact) { return split(artifact.s("special_condition_desc"), ',').size() < 3; }
// Skills wait until he has spread the wings that he could have.
bool isLeftOut(const Value& artifact) {
    constexpr int32_t wings = 10014;
    return isSkill(artifact) && session<JionPanel>().isReady(wings);
}
bool isSold(const ShownRow& artifact) { return !artifact.data.i("get_condition1_num"); }
int32_t priceOf(const ShownRow& artifact) { return artifact.data["consume_num"][0].i(); }

struct ShenQiJihuoAnniu : fuli_anniuUI {
    void dataSource(const ShownRow& artifact) {
        lab_name.text(artifact.part(Name));
        showTishi(*this, artifact.isDue(), width() - 24, 0);
    }
};

// Weapons and skills of legend, which one buys or gets for recharging.
class ShenQiJiHuoView : public jihuo1UI {
public:
    ShenQiJiHuoView() {
        btnbox.selectHandler(then(&ShenQiJiHuoView::select));
        click(btn_gm, &ShenQiJiHuoView::press);
    }
    // The one of this id of the catalogue, or else the one that was chosen last.
    void showItem(int32_t cid) {
        std::vector<ShownRow> artifacts;
        int wanted = 0;
        for (const auto& [row, index] : session<All>().getOtherHDArr(All::shenqiZuLing2Id)) {
            if (isLeftOut(row)) continue;
            if (row.i("get_condition1") == cid) wanted = static_cast<int>(artifacts.size());
            artifacts.push_back({row, RowNumber{index}, session<All>().stateOf(All::shenqiZuLing2Id, index), 0,
                                 All::shenqiZuLing2Id, artifactType});
        }
        btnbox.array<ShenQiJihuoAnniu>(std::move(artifacts));
        cid ? btnbox.choose(wanted) : btnbox.keep();
    }
    void upshenqiData() { showItem(0); }  // it was bought

private:
    void select(int index) {
        auto* artifact = btnbox.getItem<ShownRow>(index);
        if (!artifact) return;
        lab_name.text(artifact->part(Name));
        jihuoshenqi.skin("png.jihuo." + artifact->part(Picture));
        std::string halo = artifact->part(Halo);
        if (!halo.empty()) halo_.setSourcedata("effect", halo, true);
        showIf(!halo.empty(), halo_);
        int32_t given = artifact->data.i("get_condition1");
        lab_des.text(table("item")[given].s("des") + table("skill")[given].s("remark"));
        bool isLeft = !artifact->isDone();
        showIf(isLeft, btn_gm);
        showIf(!isLeft, yigoumai);
        showIf(isLeft && isSold(*artifact), yb, lab_jg);
        lab_jg.text(std::to_string(priceOf(*artifact)));
        btn_gm.label(isSold(*artifact) ? buy_ : artifact->isDue() ? language(Texts::claim) : "充值赠送");
        int32_t level = artifact->data.i("special_condition");
        showIf(isLeft && level > 0, lab_tq);
        lab_tq.text(language(Texts::privilegeNeeded, ItemConst::TeQuanName(level - 1)));
    }
    void press() {
        auto* artifact = btnbox.selectedItem<ShownRow>();
        if (!artifact) return;
        if (!isSold(*artifact)) {
            if (artifact->isDue()) artifact->claim();
            else MoneyUtil::chongzhi();
            return;
        }
        if (!checkPrivilege(artifact->data.i("special_condition"))) return;
        auto buying = [](const ShownRow& artifact) {
            return artifact.asking("确定花费{0}激活" + artifact.part(Name) + "吗？",
                                   {MoneyUtil::Yuanbao, priceOf(artifact)});
        };
        MyAlert({buying, *artifact});
    }

    GameClip2D& halo_ = view_clip.add<GameClip2D>();
    const std::string buy_ = btn_gm.label();
};

// What makes a hero a legend: weapons, skills that he uses together with the player, and what only he is offered.
class HeroShengQiJiHuoView : public jihuo_diUI {
public:
    HeroShengQiJiHuoView() {
        for (UIBase3D* other : {&offers_, combos_.get()}) other->setPosition(page.x(), page.y());
        addChild(offers_);
        click(but_shenqi, [this] { showTab(Artifacts); });
        click(but_shenji, [this] { showTab(Combos); });
        click(but_tehui, [this] { showTab(Offers); });
        redrawOn(Events::return_xinhuodonglist, &HeroShengQiJiHuoView::redraw);
        redrawOn(Events::return_hdawarddata, &HeroShengQiJiHuoView::redraw);
    }
    void opened() override {
        constexpr int firstActivity = 100, firstItem = 1000;
        artifacts_.showItem(index > firstItem ? index : 0);
        bool isActivity = index > firstActivity && index < firstItem;
        if (isActivity) showTab(Offers, index);
        else showTab(index == Combos || index == Offers ? static_cast<Tab>(index) : Artifacts);
        if (auto* combo = std::any_cast<int>(&tag); combo && index == Combos) combos_->dataSource(*combo);
        redraw();
    }
    void close(const std::string& type) override {
        jihuo_diUI::close(type);
        offersPage().clears();
    }

private:
    enum Tab { Artifacts, Combos, Offers };
    ActivityPanel& offersPage() { return dynamic_cast<ActivityPanel&>(offers_); }
    void showTab(Tab tab, int32_t hid = 0) {
        index = tab;
        but_shenqi.selected(tab == Artifacts);
        but_shenji.selected(tab == Combos);
        but_tehui.selected(tab == Offers);
        showIf(tab == Artifacts, artifacts_);
        showIf(tab == Offers, offers_);
        if (tab == Offers) offersPage().setDate(hid, All::Exclusive);
        else offersPage().clears();
        if (tab == Combos) {
            addChild(combos_);
            combos_->dataSource({});
        } else combos_->removeSelf();
    }
    void redraw() {
        artifacts_.upshenqiData();
        followTishi(but_shenqi, 106, 2, [] { return session<All>().isAnyDue(All::shenqiZuLing2Id); });
        showIf(!session<All>().ActByTypeOver(All::Exclusive), but_tehui);
        followTishi(but_tehui, 106, 2, [] { return session<All>().hasDot(All::Exclusive); });
    }

    ShenQiJiHuoView& artifacts_ = addOver<ShenQiJiHuoView>(page);
    UIBase3D& offers_ = exclusive.shared();
    const std::shared_ptr<UIBase3D> combos_ = combos.fresh();
};
const Registered<HeroShengQiJiHuoView> shengqijihuo("shengqijihuo");
const OfferRow<ShenQiJihuoAnniu, ShownRow> artifactRow;

// For scripts.
struct Skill {
    int32_t index, cid;
};
std::vector<Skill> artifactsOf(bool areSkills) {
    std::vector<Skill> found;
    for (const auto& [row, index] : session<All>().getOtherHDArr(All::shenqiZuLing2Id))
        if (isSkill(row) == areSkills) found.push_back({index, row.i("get_condition1")});
    return found;
}
std::vector<int32_t> shenqiItemId() {
    std::vector<int32_t> items;
    for (const Skill& weapon : artifactsOf(false)) items.push_back(weapon.cid);
    return items;
}
const Offer<shenqiItemId> weapons("XinHuoDongGanS");
const Offer<&ShenQiJiHuoView::upshenqiData> redrawsArtifacts;
const OfferAs artifactRules[] = {
    {"XinHuoDongGanS.shenqiJinengId", [] { return artifactsOf(true); }},
    {"XinHuoDongGanS.isShenqi", [](int32_t cid) { return !has(shenqiItemId(), cid); }},
    {"XinHuoDongGanS.isShenqiIndex",
     [](int32_t cid) { return std::max(0, indexOf(shenqiItemId(), cid, std::identity())); }},
    {"XinHuoDongGanS.shenqijihuoGan",
     [](int32_t, int32_t row) { return session<All>().stateOf(All::shenqiZuLing2Id, row) == XinHuoDong::Claimable; }},
};

}  // namespace
