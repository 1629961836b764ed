#include "gamedata/ItemConst.h"

#include "gamedata/ErrorUtil.h"

int32_t ItemConst::getItemtype(int32_t cid) {
    int32_t first = cid;
    while (first >= 1000) first /= 10;
    if (first == AnimalSkill || first == Produce) return first;
    return first < 100 ? PROPS : first / 100;
}

std::string ItemConst::TeQuanName(size_t index) { return languageList(215405, index); }
