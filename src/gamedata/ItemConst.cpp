#include "gamedata/ItemConst.h"

#include "base/number.h"
#include "gamedata/ErrorUtil.h"

int32_t ItemConst::getItemtype(std::string_view cid) {
    auto first = static_cast<int32_t>(toNumber(cid.substr(0, 3)));
    if (first == AnimalSkill || first == Produce) return first;
    return first < 100 ? PROPS : first / 100;
}

std::string ItemConst::TeQuanName(size_t index) { return languageList(215405, index); }
