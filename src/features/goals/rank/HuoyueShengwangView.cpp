#include "features/goals/rank/events.h"
#include "features/goals/rank/LadderView.h"
#include "gamedata/Definitions.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "screens/widgets/TapAway.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "tips_swUI.h"
#include "velm/Button.h"
#include "world/replication/events.h"

namespace {

// The row of a level of prestige.
const Value& rowOf(int32_t level) { return table("weiwang")["shuxing"][level]; }

const Ladder prestigeLadder{.title = "声望",
                            .hint = "击败首领可获得声望",
                            .goal = 10018,
                            .level = [] { return myself().weiMingLvl; },
                            .points = [] { return myself().weiMing; },
                            .needed = [] { return int64_t{rowOf(myself().weiMingLvl + 1).i("weiwang_value")}; },
                            .from = [] { return int64_t{rowOf(myself().weiMingLvl).i("weiwang_value")}; },
                            .row = rowOf};

// Tells the window of the prestige when the player's prestige has changed.
struct ShengWangControl : BaseControl {
    ShengWangControl() {
        reply(Events::Shengwang, [] { SendEvent(Events::upshengwangdata); });
        addEvent(Events::upshengwangshowtishi, [] { SendEvent(Events::S_WeiMingData); });
        addEvent(Events::S_WeiMingData, [] { SendEvent(Events::upshengwangdata); });
    }
};

// A picture with all emblems of the prestige. A tap anywhere closes it.
struct ShengWangAlertView : TapAway<tips_swUI> {};
const OfferMember explains("setData", [](ShengWangAlertView& view) { view.show(); });  // for scripts

// The window of the prestige (声望). Where the official ranks show a salary, it shows by how much the player's attacks
// suppress players with less prestige.
struct HuoyueShengwangView : LadderView {
    HuoyueShengwangView() : LadderView(prestigeLadder) {
        // The layout is that of the official ranks. The button for the salary is covered by one that shows all emblems.
        auto& preview = addOver<Button>(claimButton, "png.comp.btn.btn_tongyong", "声望预览");
        preview.name = "btn_yulan";
        preview.labelSize(20);
        click(preview, [] { session<ShengWangAlertView>().show(); });
        showIf(false, claimedImage);
        salaryCaption.text("声望压制");
        emblem_.offsetX(.5);
        emblem_.offsetY(.5);
        emblem_.setPosition(iconPlace.x() + iconPlace.width() / 2, iconPlace.y() + iconPlace.height() / 2);
        redrawOn(Events::upshengwangdata, &HuoyueShengwangView::redraw);
    }
    void opened() override {
        shownLevel_ = myself().weiMingLvl;
        LadderView::opened();
    }
    void rise() override {
        if (!prestigeLadder.canRise()) return Prompts::showKuaiJie("shengwang");
        SendEvent(Events::Shengwang);
    }
    std::string nameOf(int32_t level) const override { return std::to_string(level) + "级声望"; }
    std::string iconOf(int32_t) const override { return ""; }
    // Shows the player's level of prestige with its emblem, and by how many per cent his attacks suppress players with
    // less prestige. A player without a level sees the first emblem in grey.
    void redraw() override {
        constexpr int suppression = 23;  // the index of this attribute, which has a value for each class
        LadderView::redraw();
        int32_t level = myself().weiMingLvl;
        bool hasRisen = shownLevel_ < level;
        shownLevel_ = level;
        if (hasRisen) celebrate(UIeffadd::SHENGJI);
        // The layout belongs to the official ranks. Where they show the salary, this window shows the percentage.
        showIf(ladder.hasBegun(), salaryCaption, salaryLabel, levelLabel);
        int32_t percent = rowOf(level)["property"][suppression][myself().faction - 1].i();
        salaryLabel.text(std::to_string(percent) + "%");
        std::string emblem = rowOf(std::max(1, level)).s("img");
        showIf(!emblem.empty(), emblem_);
        if (!emblem.empty()) emblem_.skin("png.huoyuedu.shengwang." + emblem);
        emblem_.gray(!level);
    }

private:
    Image& emblem_ = add<Image>();
    int32_t shownLevel_ = 0;
};

const OfferAs emblemOfPlayer("ChengzhangGan.weiwanStr", [] { return rowOf(myself().weiMingLvl).s("img"); });
const RedDot prestigeWaits("shengwang", [] { return prestigeLadder.canRise(); });
const Controller<ShengWangControl> prestigeControl;
const Registered<HuoyueShengwangView> shengwang("shengwang");

}  // namespace
