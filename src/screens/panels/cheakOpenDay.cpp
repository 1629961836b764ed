#include "screens/panels/cheakOpenDay.h"

#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "screens/alerts/alerts.h"
#include "screens/texts.h"

bool cheakOpenDay(DayFeature feature) {
    constexpr int32_t days = 33;
    int32_t first = table("fight_sundry")[days][static_cast<int>(feature)].i();
    if (DateUtil::kfDayNum() + 1 >= first) return true;
    Alert(language(Texts::opensOnDay, first));
    return false;
}
