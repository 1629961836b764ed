/*
 * Compares an item's row with the given class and the player's own gender; 0 in the row suits
 * everybody.
 */
#include "gamedata/isFor.h"

#include "gamedata/UserData.h"

bool isFor(const Value& item, int32_t job) {
    int32_t wanted = item.i("job"), sex = item.i("sex");
    return (!wanted || wanted == job) && (!sex || sex == myself().gender);
}
