/*
 * Fills a page with artifacts that are either bought for ingots or claimed after recharging.
 * showItem() builds the list from the activity's rows and chooses an entry, select() shows that
 * entry's picture, halo, text and price, and press() buys, claims or opens the recharge. The state
 * in each row is taken when the list is built, so showItem() has to run again after a change.
 */
#include "features/draws/artifacts/ShenQiJiHuoView.h"

#include "base/text.h"
#include "fuli_anniuUI.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemConst.h"
#include "gamedata/JionPanel.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "script/session.h"

namespace {

using All = XinHuoDongGanS;

constexpr int32_t artifactType = 21;

// A name and the key of a picture.
std::string partOf(const ShownRow& artifact, size_t part) {
    std::string all = artifact.data.s("special_condition_desc");
    auto parts = split(all, ',');
    // A missing part gives an empty text: for "a,b", part 2 is "", which select() takes as having
    // no halo.
    return part < parts.size() ? std::string(parts[part]) : "";
}
// Skills, which have no halo, wait until he has spread the wings that he could have.
bool isLeftOut(const Value& artifact) {
    constexpr int32_t wings = 10014;
    // Both wing conditions must hold, so a player below the level for wings still sees the skills.
    return split(artifact.s("special_condition_desc"), ',').size() < 3 && !session<JionPanel>().isUnlocked(wings) &&
           reachLvl(table("goal")[wings].i("level"));
}
// A row without a recharge amount is sold; otherwise the amount marks it as a reward.
bool isSold(const ShownRow& artifact) { return !artifact.data.i("get_condition1_num"); }
int32_t priceOf(const ShownRow& artifact) { return artifact.data["consume_num"][0].i(); }

struct ShenQiJihuoAnniu : fuli_anniuUI {
    void dataSource(const ShownRow& artifact) {
        lab_name.text(partOf(artifact, 0));
        bool isDue = session<All>().stateOf(All::shenqiZuLing2Id, artifact.index) == XinHuoDong::Claimable;
        showTishi(*this, isDue, width() - 24, 0);
    }
};

}  // namespace

ShenQiJiHuoView::ShenQiJiHuoView() {
    btnbox.selectHandler(then(&ShenQiJiHuoView::select));
    click(btn_gm, &ShenQiJiHuoView::press);
}

void ShenQiJiHuoView::showItem(int32_t cid) {
    std::vector<ShownRow> artifacts;
    // An id that isn't found, or is left out, thus falls back to the first entry. With 0 the last
    // selection stays.
    if (cid) selected_ = 0;
    for (const auto& [row, index] : session<All>().getOtherHDArr(All::shenqiZuLing2Id)) {
        if (isLeftOut(row)) continue;
        // This is the place in the filtered list, not the row's index: if one earlier row is left
        // out, the fourth row gets place 2.
        if (cid && row.i("get_condition1") == cid) selected_ = static_cast<int>(artifacts.size());
        artifacts.push_back(
            {row, index, session<All>().stateOf(All::shenqiZuLing2Id, index), 0, All::shenqiZuLing2Id, artifactType});
    }
    btnbox.array<ShenQiJihuoAnniu>(std::move(artifacts));
    // The list can be shorter than before: with 4 entries left, an old selection of 5 becomes 3.
    btnbox.choose(std::min(selected_, btnbox.length() - 1));
}

void ShenQiJiHuoView::select(int index) {
    auto* artifact = btnbox.getItem<ShownRow>(index);
    if (!artifact) return;
    selected_ = index;
    lab_name.text(partOf(*artifact, 0));
    jihuoshenqi.skin("png.jihuo." + partOf(*artifact, 1));
    std::string halo = partOf(*artifact, 2);
    // Without a halo the clip keeps its previous effect, so it must be hidden below.
    if (!halo.empty()) halo_.setSourcedata("effect", halo, true);
    showIf(!halo.empty(), halo_);
    int32_t given = artifact->data.i("get_condition1");
    lab_des.text(table("item")[given].s("des") + table("skill")[given].s("remark"));
    bool isLeft = !artifact->isDone();
    showIf(isLeft, btn_gm), showIf(!isLeft, yigoumai);
    showIf(isLeft && isSold(*artifact), yb, lab_jg);
    lab_jg.text(std::to_string(priceOf(*artifact)));
    btn_gm.label(isSold(*artifact) ? buy_ : artifact->isDue() ? language(Texts::claim) : "充值赠送");
    int32_t level = artifact->data.i("special_condition");
    showIf(isLeft && level > 0, lab_tq);
    // Levels count from 1 but names from 0, so level 3 asks for name 2.
    lab_tq.text(language(Texts::needsPrivilege, ItemConst::TeQuanName(level - 1)));
}

void ShenQiJiHuoView::press() {
    auto* artifact = btnbox.selectedItem<ShownRow>();
    if (!artifact) return;
    if (!isSold(*artifact)) {
        if (artifact->isDue()) artifact->claim();
        else MoneyUtil::chongzhi();
        return;
    }
    // A level equal to the required one is enough, and 0 asks for none.
    if (myself().tequanLvl < artifact->data.i("special_condition"))
        return MyAlert(language(Texts::privilegeTooLow), [] {
            UIopenManager::Open({MenuParams::QUANLI, 0, MenuParams::OPEN});
        });
    int32_t price = priceOf(*artifact);
    MyAlert(language(Texts::askToSpend, price), ifPaid(price, MoneyUtil::Yuanbao, artifact->order()));
}
