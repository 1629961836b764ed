#include "features/goals/rank/LadderView.h"
#include "gamedata/Definitions.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/panels/rules.h"
#include "screens/widgets/UIeffadd.h"

namespace {

const Value& rowOf(int32_t level) { return table("weiwang")["shuxing"][level]; }

const Ladder prestige{"声望",
                      "击败首领可获得声望",
                      [] { return myself().weiMingLvl; },
                      [] { return myself().weiMing; },
                      [] { return int64_t{rowOf(myself().weiMingLvl + 1).i("weiwang_value")}; },
                      rowOf};

struct ShengWangControl : BaseControl {
    ShengWangControl() {
        request("Shengwang", 100146);
        reply(500146, [] { SendEvent("upshengwangdata"); });
        addEvent("upshengwangshowtishi", [] { SendEvent("upshengwangdata"); });
    }
};

struct HuoyueShengwangView : LadderView {
    HuoyueShengwangView() : LadderView(prestige) {
        showIf(false, lab_fl, lab_hdjb, but_lingqu, yilingqu);
        redrawOn("upshengwangdata", &HuoyueShengwangView::redraw);
    }
    void rise() override {
        if (!prestige.canRise()) return Prompts::showKuaiJie("shengwang");
        SendEvent("Shengwang");
        UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, width() / 2, height() / 2);
    }
    std::string nameOf(int32_t level) const override { return std::to_string(level) + "级声望"; }
    std::string iconOf(int32_t level) const override { return level ? "necklace_red" : "necklace_white"; }
};

const RedDot waiting("shengwang", [] { return prestige.canRise(); });
const Registered<ShengWangControl> control;
const Registered<HuoyueShengwangView> shengwang("shengwang");

}  // namespace
