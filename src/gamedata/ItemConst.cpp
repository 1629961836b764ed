/*
 * Sorts ids by their leading digits and looks up privilege names.
 */
#include "gamedata/ItemConst.h"

#include "gamedata/ErrorUtil.h"

int32_t ItemConst::getItemtype(int32_t cid) {
    int32_t firstDigits = cid;
    while (firstDigits >= 1000) firstDigits /= 10;
    if (firstDigits == AnimalSkill || firstDigits == Produce) return firstDigits;
    // 210200075 has shrunk to 210 here, which gives 2, PROPS.
    return firstDigits < 100 ? PROPS : firstDigits / 100;
}

std::string ItemConst::TeQuanName(size_t index) { return languageList(215405, index); }
