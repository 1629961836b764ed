#pragma once
#include "base/event.h"
#include "gamedata/ChatObjVO.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

struct AutoRouteVO;
struct EquipVO;
struct ItemUpdateVO;

namespace Events {

inline constexpr EventOf<int32_t> add_bodyitem{"add_bodyitem"};  // part
inline constexpr EventOf<ItemUpdateVO> add_trading_item{"add_trading_item"};
inline constexpr EventOf<ItemUpdateVO> addwarehouse{"addwarehouse"};
inline constexpr EventOf<int32_t, bool> bag_item_is_the_grey{"bag_item_is_the_grey"};  // seq, on
inline constexpr EventOf<> bagitemlenchange{"bagitemlenchange"};
inline constexpr EventOf<ItemUpdateVO> baozangupdate{"baozangupdate"};
inline constexpr EventOf<int32_t> delete_bagitem{"delete_bagitem"};    // place
inline constexpr EventOf<int32_t> delete_bodyitem{"delete_bodyitem"};  // part
inline constexpr EventOf<ItemUpdateVO> delete_trading_item{"delete_trading_item"};
inline constexpr EventOf<> cameBack{"cameBack"};  // the client has reconnected after a lost connection
inline constexpr EventOf<> eqdata_update{"eqdata_update"};
inline constexpr EventOf<> eqZhuLingChange{"eqZhuLingChange"};
inline constexpr EventOf<> fubenfubendata{"fubenfubendata"};
inline constexpr CommandOf<void(int32_t)> into_Battlefield{"into_Battlefield", 102204};
inline constexpr EventOf<ItemUpdateVO> other_add_trading_item{"other_add_trading_item"};
inline constexpr EventOf<ItemUpdateVO> other_delete_trading_item{"other_delete_trading_item"};
// goal, canFly, flies
inline constexpr EventOf<AutoRouteVO, std::optional<bool>, std::optional<bool>> player_automove{"player_automove"};
inline constexpr EventOf<> r_hunshigantan{"r_hunshigantan"};
inline constexpr EventOf<> r_shizhuang{"r_shizhuang"};
inline constexpr EventOf<> r_yuanbagdata{"r_yuanbagdata"};
inline constexpr EventOf<> r_yuanshengtujian{"r_yuanshengtujian"};
inline constexpr EventOf<std::shared_ptr<EquipVO>> refreshBagEquBiJiaoAdd{"refreshBagEquBiJiaoAdd"};
inline constexpr EventOf<int32_t> refreshBagEquBiJiaoSub{"refreshBagEquBiJiaoSub"};
inline constexpr EventOf<> s_baoshi_listgan{"s_baoshi_listgan"};
inline constexpr EventOf<int32_t> s_jinrufuben{"s_jinrufuben"};                            // id
inline constexpr EventOf<int32_t> s_zhenglibag{"s_zhenglibag"};                            // container
inline constexpr EventOf<int32_t, int32_t, int32_t> send_hdawarddata{"send_hdawarddata"};  // hid, row, ptype
inline constexpr EventOf<int32_t> claimFailed{"claimFailed"};                              // hid
inline constexpr EventOf<ItemUpdateVO> SubWareHouseItem{"SubWareHouseItem"};
inline constexpr EventOf<> team_stateupdate{"team_stateupdate"};
inline constexpr EventOf<> up_yuanshentujiantishi{"up_yuanshentujiantishi"};
inline constexpr EventOf<> updata_hunshuishuzu{"updata_hunshuishuzu"};
inline constexpr EventOf<int32_t> updateproconts{"updateproconts"};  // cid
inline constexpr EventOf<> upduihuanwashi{"upduihuanwashi"};
inline constexpr EventOf<> upherodaojudata{"upherodaojudata"};
inline constexpr EventOf<> upyuanshen_xing{"upyuanshen_xing"};
inline constexpr EventOf<> zeroclear_event{"zeroclear_event"};
inline constexpr EventOf<int32_t, std::optional<ChatObjVO>> zhutishi{"zhutishi"};  // type, line

// Events that only scripts listen to.
inline constexpr EventOf<> up_hero_showgan{"up_hero_showgan"};
inline constexpr EventOf<> updatebagtishi{"updatebagtishi"};
inline constexpr EventOf<std::string, bool> youshangshowgantan{"youshangshowgantan"};  // key, on

}  // namespace Events
