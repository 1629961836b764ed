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

// Pages that other features define: the offers of the group "Exclusive", and the skills that the hero uses together
// with the player.
const Screen<UIBase3D> offersScreen("XinZhuanXiangView"), combosScreen("PickHeroView");

using All = XinHuoDongGanS;

constexpr int32_t artifactsPanel = 21;  // claims send this number of the window to the server

// The parts of a row's text, see ShownRow::part().
enum Part { Name, Picture, Halo };
// An artifact is a weapon or a skill. Only weapons have a halo.
bool isSkill(const Value& artifact) { return split(artifact.s("special_condition_desc"), ',').size() <= Halo; }
// Skills aren't listed as long as the player can get wings and hasn't.
bool isHidden(const Value& artifact) {
    constexpr int32_t wings = 10014;
    return isSkill(artifact) && session<JionPanel>().isReady(wings);
}
// Some artifacts are sold. The others are rewards for buying ingots.
bool isSold(const ShownRow& artifact) { return !artifact.data.i("get_condition1_num"); }
int32_t priceOf(const ShownRow& artifact) { return artifact.data["consume_num"][0].i(); }

struct ShenQiJihuoAnniu : fuli_anniuUI {
    void dataSource(const ShownRow& artifact) {
        lab_name.text(artifact.part(Name));
        showTishi(*this, artifact.isDue(), width() - 24, 0);
    }
};

// The page of the artifacts (神器), which the player buys or gets for buying ingots.
class ShenQiJiHuoView : public jihuo1UI {
public:
    ShenQiJiHuoView() {
        artifactList.selectHandler(then(&ShenQiJiHuoView::select));
        click(activateButton, &ShenQiJiHuoView::activate);
    }
    // Selects the artifact with this item or skill. With 0 the last selection stays.
    void showItem(int32_t cid) {
        std::vector<ShownRow> artifacts;
        int wantedIndex = 0;
        for (const auto& [row, index] : session<All>().getOtherHDArr(All::shenqiZuLing2Id)) {
            if (isHidden(row)) continue;
            if (row.i("get_condition1") == cid) wantedIndex = static_cast<int>(artifacts.size());
            artifacts.push_back({row, RowNumber{index}, session<All>().stateOf(All::shenqiZuLing2Id, index), 0,
                                 All::shenqiZuLing2Id, artifactsPanel});
        }
        artifactList.array<ShenQiJihuoAnniu>(std::move(artifacts));
        if (cid) artifactList.choose(wantedIndex);
        else artifactList.keep();
    }
    // The state of an artifact has changed.
    void upshenqiData() { showItem(0); }

private:
    void select(int index) {
        auto* artifact = artifactList.getItem<ShownRow>(index);
        if (!artifact) return;
        nameLabel.text(artifact->part(Name));
        artifactImage.skin("png.jihuo." + artifact->part(Picture));
        std::string halo = artifact->part(Halo);
        if (!halo.empty()) halo_.setSourcedata("effect", halo, true);
        showIf(!halo.empty(), halo_);
        int32_t itemOrSkill = artifact->data.i("get_condition1");  // only one of the two tables has it
        descriptionLabel.text(table("item")[itemOrSkill].s("des") + table("skill")[itemOrSkill].s("remark"));
        showConditions(*artifact);
    }
    // The price and the privilege that the artifact needs, as long as the player doesn't have it.
    void showConditions(const ShownRow& artifact) {
        bool isOwned = artifact.isDone();
        showIf(!isOwned, activateButton);
        showIf(isOwned, activeImage);
        showIf(!isOwned && isSold(artifact), ingotIcon, priceLabel);
        priceLabel.text(std::to_string(priceOf(artifact)));
        std::string claimText = artifact.isDue() ? language(Texts::claim) : "充值赠送";
        activateButton.label(isSold(artifact) ? buyText_ : claimText);
        int32_t privilege = artifact.data.i("special_condition");
        showIf(!isOwned && privilege > 0, privilegeLabel);
        privilegeLabel.text(language(Texts::privilegeNeeded, ItemConst::TeQuanName(privilege - 1)));
    }
    void activate() {
        auto* artifact = artifactList.selectedItem<ShownRow>();
        if (!artifact) return;
        if (isSold(*artifact)) buy(*artifact);
        else if (artifact->isDue()) artifact->claim();
        else MoneyUtil::chongzhi();
    }
    static void buy(const ShownRow& artifact) {
        if (!checkPrivilege(artifact.data.i("special_condition"))) return;
        auto buying = [](const ShownRow& artifact) {
            return artifact.asking("确定花费{0}激活" + artifact.part(Name) + "吗？",
                                   {MoneyUtil::Yuanbao, priceOf(artifact)});
        };
        MyAlert({buying, artifact});
    }

    GameClip2D& halo_ = haloView.add<GameClip2D>();
    const std::string buyText_ = activateButton.label();
};

// The window with the artifacts, the skills that a hero uses together with the player (合击), and offers.
class HeroShengQiJiHuoView : public jihuo_diUI {
public:
    HeroShengQiJiHuoView() {
        for (UIBase3D* otherPage : {&offers_, combos_.get()}) otherPage->setPosition(pageView.x(), pageView.y());
        addChild(offers_);
        click(artifactsTabButton, [this] { showTab(Artifacts); });
        click(combosTabButton, [this] { showTab(Combos); });
        click(offersTabButton, [this] { showTab(Offers); });
        redrawOn(Events::return_xinhuodonglist, &HeroShengQiJiHuoView::redraw);
        redrawOn(Events::return_hdawarddata, &HeroShengQiJiHuoView::redraw);
    }
    // The window is opened for a tab, for an activity among the offers, or for an artifact. `index` is the tab or the
    // id of one of the others.
    void opened() override {
        constexpr int firstActivity = 100, firstItem = 1000;
        artifacts_.showItem(index > firstItem ? index : 0);
        bool isActivity = index > firstActivity && index < firstItem;
        bool isOtherTab = index == Combos || index == Offers;
        if (isActivity) showTab(Offers, index);
        else showTab(isOtherTab ? static_cast<Tab>(index) : Artifacts);
        auto* combo = std::any_cast<int>(&tag);
        if (combo && index == Combos) combos_->dataSource(*combo);
        redraw();
    }
    void close(const std::string& type) override {
        jihuo_diUI::close(type);
        offersPage().clears();
    }

private:
    enum Tab { Artifacts, Combos, Offers };
    ActivityPanel& offersPage() { return dynamic_cast<ActivityPanel&>(offers_); }
    // Shows the page of a tab and hides the others. `hid` is the activity that the page with the offers selects.
    void showTab(Tab tab, int32_t hid = 0) {
        index = tab;
        artifactsTabButton.selected(tab == Artifacts);
        combosTabButton.selected(tab == Combos);
        offersTabButton.selected(tab == Offers);
        showIf(tab == Artifacts, artifacts_);
        showIf(tab == Offers, offers_);
        if (tab == Offers) offersPage().setDate(hid, All::Exclusive);
        else offersPage().clears();
        if (tab == Combos) {
            addChild(combos_);
            combos_->dataSource({});
        } else {
            combos_->removeSelf();
        }
    }
    void redraw() {
        artifacts_.upshenqiData();
        followTishi(artifactsTabButton, 106, 2, [] { return session<All>().isAnyDue(All::shenqiZuLing2Id); });
        showIf(!session<All>().ActByTypeOver(All::Exclusive), offersTabButton);
        followTishi(offersTabButton, 106, 2, [] { return session<All>().hasDot(All::Exclusive); });
    }

    ShenQiJiHuoView& artifacts_ = addOver<ShenQiJiHuoView>(pageView);
    UIBase3D& offers_ = offersScreen.shared();
    const std::shared_ptr<UIBase3D> combos_ = combosScreen.fresh();
};
const Registered<HeroShengQiJiHuoView> shengqijihuo("shengqijihuo");
const OfferRow<ShenQiJihuoAnniu, ShownRow> artifactRow;

// For scripts. `cid` is a skill or an item.
struct Artifact {
    int32_t index, cid;
};
// All skills, or all weapons.
std::vector<Artifact> artifactsOf(bool areSkills) {
    std::vector<Artifact> found;
    for (const auto& [row, index] : session<All>().getOtherHDArr(All::shenqiZuLing2Id))
        if (isSkill(row) == areSkills) found.push_back({index, row.i("get_condition1")});
    return found;
}
std::vector<int32_t> shenqiItemId() {
    std::vector<int32_t> items;
    for (const Artifact& weapon : artifactsOf(false)) items.push_back(weapon.cid);
    return items;
}
const Offer<shenqiItemId> weapons("XinHuoDongGanS");
const Offer<&ShenQiJiHuoView::upshenqiData> redrawArtifacts;
const OfferAs artifactRules[] = {
    {"XinHuoDongGanS.shenqiJinengId", [] { return artifactsOf(true); }},
    {"XinHuoDongGanS.isShenqi", [](int32_t cid) { return !has(shenqiItemId(), cid); }},
    {"XinHuoDongGanS.isShenqiIndex",
     [](int32_t cid) { return std::max(0, indexOf(shenqiItemId(), cid, std::identity())); }},
    {"XinHuoDongGanS.shenqijihuoGan",
     [](int32_t, int32_t row) { return session<All>().stateOf(All::shenqiZuLing2Id, row) == XinHuoDong::Claimable; }},
};

}  // namespace
