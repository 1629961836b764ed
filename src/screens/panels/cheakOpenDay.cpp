/*
 * Takes the feature's enum value as the column that holds its opening day.
 */
#include "screens/panels/cheakOpenDay.h"

#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "screens/alerts/alerts.h"
#include "screens/texts.h"

bool cheakOpenDay(DayFeature feature) {
    constexpr int32_t openingDays = 33;
    int32_t firstDay = table("fight_sundry")[openingDays][static_cast<int>(feature)].i();
    // With day 3 in the table, this passes once kfDayNum() returns 2.
    if (DateUtil::kfDayNum() + 1 >= firstDay) return true;
    Alert(language(Texts::opensOnDay, firstDay));
    return false;
}
