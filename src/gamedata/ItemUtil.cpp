#include "gamedata/ItemUtil.h"

#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/UserData.h"

namespace {

bool isForOthers(int32_t wanted, int32_t own) { return wanted && wanted != own; }

}  // namespace

bool ItemUtil::isEqupetJop(const PropsVO& item, bool second) {
    const auto& player = session<UserData>();
    bool hasSecond = second && player.funArr.size() > 1;
    return isForOthers(item.job, hasSecond ? player.funArr[1] : player.getBaseFun()) || isEqupetSex(item);
}

bool ItemUtil::isItemJopOrSex(const std::string& cid) {
    return table("item")[cid].isNull() || isEqupetJop(PropsVO(cid));
}

bool ItemUtil::isEqupetSex(const PropsVO& item) { return isForOthers(item.sex, myself().gender); }

bool ItemUtil::canUse(const std::string& cid) {
    return !table("item")[cid].isNull() && hasReached(PropsVO(cid).uselvl);
}

std::string ItemUtil::getProColorStr(int32_t quality) {
    return quality ? "png.comp.gezi60.tx_item_" + std::to_string(quality - 1) : "";
}
