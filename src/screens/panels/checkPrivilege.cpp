/*
 * Decides by the player's present level alone, and leaves opening the panel to the question's
 * callback.
 */
#include "screens/panels/checkPrivilege.h"

#include "gamedata/ErrorUtil.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"

bool checkPrivilege(int32_t level) {
    // An equal level is enough.
    if (myself().tequanLvl >= level) return true;
    MyAlert(Texts::privilegeTooLow, [] { UIopenManager::Open({"quanli", 0, MenuParams::OPEN}); });
    return false;
}
