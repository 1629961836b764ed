/*
 * Shows the list of talismans with the details of the selected one, and sends the request to
 * activate it. opened() asks for a fresh state, fills the list and chooses the first entry, and
 * select() stores its tier in tier_, which showTier() and the activate button use. When the answer
 * has come, up_xingdabaonums leads to redraw(), which keeps the selection. The sound and the
 * effect wait for return_mojindabaojihuo, not for the click.
 */
#include "features/draws/talismans/DabaoData.h"
#include "features/draws/talismans/events.h"
#include "gamedata/ItemConst.h"
#include "mojinUI.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/SystemOpen.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/UIeffadd.h"
#include "script/session.h"
#include "shouzhi_nameUI.h"

namespace {

// The last two count on from 215519, so byLevelText is 215520 and packsTexts 215521. A name put
// between them would shift these ids.
enum Text { byPrivilegeText = 180705, byLevelOrPrivilegeText = 215519, byLevelText, packsTexts };

const DabaoData& talismans() { return session<DabaoData>(); }

struct MojingListItem : shouzhi_nameUI {
    void dataSource(int32_t tier) {
        bool isActive = talismans().isjihuoOver(tier);
        // Tiers count from 1 and the clips from 0, so tier 3 has index 2.
        nameClip.index(tier - 1);
        talismanClip.index(tier - 1);
        nameClip.gray(!isActive);
        talismanClip.gray(!isActive);
        conditionLabel.text(isActive ? "" : conditionOf(DabaoData::sinleData(tier)));
        followTishi(*this, width() - 50, 4, [tier] { return talismans().iscanjihuo(tier); });
    }
    void dataSource(const Value& row) override {
        dataSource(row.i("mid"));
    }  // called when a script's list has this row
    // The level or the privilege that activates the talisman.
    static std::string conditionOf(const Value& row) {
        // A value of 0 means that this way doesn't exist, as in iscanjihuo. Level 80 with
        // privilege 2 names both, level 80 with 0 only the level, and 0 with privilege 2 only the
        // privilege.
        int32_t level = row.i("level"), privilege = row.i("tequan");
        if (privilege <= 0) return language(byLevelText, zhuanHuan(level));
        std::string privilegeName = ItemConst::TeQuanName(static_cast<size_t>(privilege) - 1);
        if (level <= 0) return privilegeName + language(byPrivilegeText);
        return language(byLevelOrPrivilegeText, zhuanHuan(level), privilegeName);
    }
};

// The window of the talismans (摸金神符): a list of them, and what the selected one brings.
class XingYunDaBaoView : public mojinUI {
public:
    XingYunDaBaoView() {
        talismanClip.frameSpeed = 150;
        talismanList.selectHandler(then(&XingYunDaBaoView::select));
        click(activateButton, [this] { SendEvent(Events::send_mojindabaojihuo, tier_); });
        click(recordsButton, [] { showPackRecords(); });
        redrawOn(Events::up_xingdabaonums, &XingYunDaBaoView::redraw);
        addEvent(Events::return_mojindabaojihuo, [this] {
            NewSoundControl::getInstance().playAudio("jihuo");
            UIeffadd::playOnceEff(UIeffadd::JIHUO, *this, talismanClip.x(), talismanClip.y());
        });
    }
    void opened() override {
        SendEvent(Events::send_xingdabaoinfo);
        talismanList.array<MojingListItem>(talismans().getListarr);
        talismanList.choose(0);
    }

private:
    void redraw() {
        talismanList.refresh();
        showTier();
    }
    void select(int index) {
        const auto* tier = talismanList.getItem<int32_t>(index);
        // Without an item at this index the earlier selection stays.
        if (!tier) return;
        tier_ = *tier;
        showTier();
    }
    // Shows the selected talisman, whether it is active, and what it brings.
    void showTier() {
        const Value& row = DabaoData::sinleData(tier_);
        if (row.isNull()) return;
        bool isActive = talismans().isjihuoOver(tier_);
        nameClip.index(tier_ - 1);
        talismanClip.setSourcedata("neiguan", "mj_" + std::to_string(tier_), true);
        talismanClip.gray(!isActive);
        showIf(isActive, activeImage);
        showIf(!isActive, activateButton);
        activateButton.disabled(!talismans().iscanjihuo(tier_));
        showIngots(row);
        showPacks(row);
    }
    void showIngots(const Value& row) {
        int32_t factor = row.i("gold_rate");  // some talismans multiply the ingots
        mostIngotsLabel.fillIn(row.s("maxgold"));
        showIf(factor > 1, ingotRateLabel, ingotRateClip);
        // A factor of 2 has index 1. For 0 or 1 the clip is hidden above.
        ingotRateClip.index(factor - 1);
        // These numbers belong to the highest active talisman, so they are the same whichever is
        // selected, while mostIngotsLabel has the limit of the selected one.
        auto ingots = talismans().ingots();
        gainedIngotsLabel.text(ingots ? std::to_string(ingots->first) + "/" + std::to_string(ingots->second)
                                      : language(Texts::notActive));
    }
    void showPacks(const Value& row) {
        int32_t packs = row.i("dabao_num"), kind = row.i("dabao_name") - 1;
        showIf(packs > 0, packsCaption, packClip);
        packClip.index(kind);
        // A dabao_name of 0 makes `kind` -1, which the cast would turn into a huge index.
        std::string text = languageList(packsTexts, static_cast<size_t>(std::max(0, kind)));
        packsLabel.text(packs > 0 ? fillIn(text, {std::to_string(packs)}) : "");
    }

    int32_t tier_ = 0;  // of the selected talisman
};

const Registered<XingYunDaBaoView> xingyundabao("xingyundabao");

}  // namespace
