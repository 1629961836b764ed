#include "features/character/holyspirit/ShengLingControl.h"

#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "screens/panels/rules.h"

ShengLingControl::ShengLingControl() {
    reply(501146, [this](const std::vector<int32_t>& levels) {
        for (size_t i = 0; i < std::min<size_t>(levels.size(), places); ++i) levels_[i + 1] = levels[i];
        SendEvent("updateShengLingLvInfo_ZhuKongView");
    });
    reply(501147, [this](int32_t place, int32_t level) {
        if (place < 1 || place > places) return;
        levels_[static_cast<size_t>(place)] = level;
        SendEvent("ShengLingUpgradeInfo_ShengLingEquipView", place, level);
        SendEvent("updateShengLingLvInfo_ZhuKongView");
    });
    con.Send(101146);
}

const Value& ShengLingControl::rowOf(int32_t level) { return table("shengling")["level"][level]; }

bool ShengLingControl::canRise(int32_t place) const {
    const Value& next = rowOf(levelOf(place) + 1);
    return !next.isNull() &&
           session<ItemDataManager>().getItemCntByItemCid(next.i("sub_item")) >= next["sub_num"][place - 1].i();
}

bool ShengLingControl::checkShengLingCanUpgrade() const {
    for (int32_t place = 1; place <= places; ++place)
        if (place != without && canRise(place)) return true;
    return false;
}

int32_t ShengLingControl::share() const {
    int32_t sum = 0;
    for (int32_t place = 1; place <= places; ++place)
        if (place != without) sum += rowOf(levelOf(place))["add_rate"][place - 1].i();
    return sum;
}

namespace {

const RedDot waiting("shengling", 0, [] { return session<ShengLingControl>().checkShengLingCanUpgrade(); });
const Registered<ShengLingControl> entered;

}  // namespace
