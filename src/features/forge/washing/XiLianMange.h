#pragma once
#include "base/maps.h"
#include "base/value.h"
#include "features/forge/washing/messages.h"
#include "gamedata/ItemDataManager.h"
#include "net/BaseControl.h"

#include <map>

// Places where equipment is worn have attributes of their own, which washing changes.
struct XiLianMange : BaseControl {
    XiLianMange();
    void start() override { con.Send(listWashedParts); }

    static const Value& getSingData(int32_t part) { return table()[part]; }
    static std::vector<int32_t> getPartArr();
    std::vector<WashRow>* getPartPropose(int32_t part) { return findIn(XilianObjs_, part); }
    std::vector<Washed> chongzhu(int32_t part);  // what it has by now

    // Kinds of attributes: their names, and values as they are shown. Some are shares.
    static std::string nameOf(int32_t kind);
    static std::string valueOf(int32_t kind, int32_t value);
    static bool BaiFenBi(int32_t kind) { return isListed("bfbsx", kind); }
    static bool WeiYiArr(int32_t kind) { return isListed("weiyi", kind); }  // the same in every piece of equipment
    static int32_t maximum(int32_t part, int32_t kind);

    static bool isWashable(const EquipVO& equip) { return !getSingData(equip.part).isNull(); }
    static bool isWashed(const EquipVO& equip) { return !equip.chongzhu.empty() && equip.chongzhu[0].value > 0; }
    // Equipment that carries such attributes itself: what is worn, then what lies in the bag.
    static ItemDataManager::Items chuanXilianListrr();

private:
    static const Value& table();
    static bool isListed(const char* list, int32_t kind);

    std::map<int32_t, std::vector<WashRow>> XilianObjs_;
};
