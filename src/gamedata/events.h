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

// The player has put on equipment. The value is the part on which he wears it.
inline constexpr EventOf<int32_t> add_bodyitem{"add_bodyitem"};
// The player has put an item into a trade.
inline constexpr EventOf<ItemUpdateVO> add_trading_item{"add_trading_item"};
// An item was put into the storage.
inline constexpr EventOf<ItemUpdateVO> addwarehouse{"addwarehouse"};
// Shows the item in a slot of the bag grey, because it is in use elsewhere, or shows it normally again.
inline constexpr EventOf<int32_t, bool> bag_item_is_the_grey{"bag_item_is_the_grey"};
// The bag has another number of slots.
inline constexpr EventOf<> bagitemlenchange{"bagitemlenchange"};
// The storage for won treasures has changed.
inline constexpr EventOf<ItemUpdateVO> baozangupdate{"baozangupdate"};
// A slot of the bag has become empty. The value is its index.
inline constexpr EventOf<int32_t> delete_bagitem{"delete_bagitem"};
// The player has taken off equipment. The value is the part on which he wore it.
inline constexpr EventOf<int32_t> delete_bodyitem{"delete_bodyitem"};
// The player has taken an item back from a trade.
inline constexpr EventOf<ItemUpdateVO> delete_trading_item{"delete_trading_item"};
// The client has reconnected after a lost connection.
inline constexpr EventOf<> cameBack{"cameBack"};
// Items or money have changed.
inline constexpr EventOf<> eqdata_update{"eqdata_update"};
// The treasures that the player wears have changed.
inline constexpr EventOf<> eqZhuLingChange{"eqZhuLingChange"};
// The content of the bag has changed.
inline constexpr EventOf<> fubenfubendata{"fubenfubendata"};
// Asks the server to let the player into a battle. The value is its scene.
inline constexpr CommandOf<void(int32_t)> into_Battlefield{"into_Battlefield", 102204};
// The other player has put an item into the trade.
inline constexpr EventOf<ItemUpdateVO> other_add_trading_item{"other_add_trading_item"};
// The other player has taken an item back from the trade.
inline constexpr EventOf<ItemUpdateVO> other_delete_trading_item{"other_delete_trading_item"};
// Leads the player to a goal. If the last value is true he is taken there at once. The second value isn't used.
inline constexpr EventOf<AutoRouteVO, std::optional<bool>, std::optional<bool>> player_automove{"player_automove"};
// The gems in the bag for gems have changed.
inline constexpr EventOf<> r_hunshigantan{"r_hunshigantan"};
// The outfits in the wardrobe have changed.
inline constexpr EventOf<> r_shizhuang{"r_shizhuang"};
// The worn spirits have changed.
inline constexpr EventOf<> r_yuanbagdata{"r_yuanbagdata"};
// The spirits in the bag for spirits have changed.
inline constexpr EventOf<> r_yuanshengtujian{"r_yuanshengtujian"};
// The player has put on this equipment. For the marks of better equipment in the bag.
inline constexpr EventOf<std::shared_ptr<EquipVO>> refreshBagEquBiJiaoAdd{"refreshBagEquBiJiaoAdd"};
// The player has taken off the equipment on this part. For the marks of better equipment in the bag.
inline constexpr EventOf<int32_t> refreshBagEquBiJiaoSub{"refreshBagEquBiJiaoSub"};
// The gems in the bag for gems have changed.
inline constexpr EventOf<> s_baoshi_listgan{"s_baoshi_listgan"};
// Asks the server to let the player into a dungeon.
inline constexpr EventOf<int32_t> s_jinrufuben{"s_jinrufuben"};
// Asks the server to sort a container, such as the bag.
inline constexpr EventOf<int32_t> s_zhenglibag{"s_zhenglibag"};
// Asks the server for a reward. The values are the activity, the row of the reward and the group of the activity.
inline constexpr EventOf<int32_t, int32_t, int32_t> send_hdawarddata{"send_hdawarddata"};
// The server has refused a reward of this activity.
inline constexpr EventOf<int32_t> claimFailed{"claimFailed"};
// An item was taken from the storage.
inline constexpr EventOf<ItemUpdateVO> SubWareHouseItem{"SubWareHouseItem"};
// The team has another leader.
inline constexpr EventOf<> team_stateupdate{"team_stateupdate"};
// The worn spirits or those in their bag have changed. For red dots.
inline constexpr EventOf<> up_yuanshentujiantishi{"up_yuanshentujiantishi"};
// The gems in the player's equipment have changed.
inline constexpr EventOf<> updata_hunshuishuzu{"updata_hunshuishuzu"};
// The number of items of a kind has changed. The value is their `cid`.
inline constexpr EventOf<int32_t> updateproconts{"updateproconts"};
// The content of the bag has changed. For windows in which the player exchanges items.
inline constexpr EventOf<> upduihuanwashi{"upduihuanwashi"};
// The content of the bag has changed.
inline constexpr EventOf<> upherodaojudata{"upherodaojudata"};
// The content of the bag has changed.
inline constexpr EventOf<> upyuanshen_xing{"upyuanshen_xing"};
// A new day has begun.
inline constexpr EventOf<> zeroclear_event{"zeroclear_event"};
// Shows a round button above the skills.
inline constexpr EventOf<int32_t, std::optional<ChatObjVO>> zhutishi{"zhutishi"};

// Events that only scripts listen to.
inline constexpr EventOf<> up_hero_showgan{"up_hero_showgan"};
inline constexpr EventOf<> updatebagtishi{"updatebagtishi"};
// Shows or hides the exclamation mark of a button.
inline constexpr EventOf<std::string, bool> youshangshowgantan{"youshangshowgantan"};

}  // namespace Events
