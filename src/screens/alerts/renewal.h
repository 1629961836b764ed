#pragma once
#include "gamedata/ErrorUtil.h"
#include "screens/Deal.h"
#include "screens/texts.h"

inline const Question beforeRenewal{.id = Again::Renewal};
// Other prizes or wares for a price, where they also change by themselves: not when that has happened while he read.
inline Asking renewal(bool isNew, const Price& price, const Order& renew) {
    if (isNew) {
        Alert("已经免费刷新了");
        return Asking();
    }
    return paying(price, language(Texts::askToRefresh), renew);
}
