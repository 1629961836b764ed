#pragma once
#include "gamedata/ErrorUtil.h"
#include "screens/Deal.h"
#include "screens/texts.h"

inline const Question beforeRenewal{.id = Again::Renewal};
// The question before the player pays for new prizes or goods. They are also renewed for free from time to time. If
// that has happened while the player was reading the question (`isNew`), he is told so and pays nothing.
inline Asking renewal(bool isNew, const Price& price, const Order& renew) {
    if (isNew) {
        Alert("已经免费刷新了");
        return Asking();
    }
    return paying(price, language(Texts::askToRefresh), renew);
}
