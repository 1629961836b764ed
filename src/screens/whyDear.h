#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct EquipVO;
struct PropsVO;

// The reason why an item is valuable to the player, as a text for him: "带有幸运、洗炼". Empty when he won't miss the
// item. The game never sells or recycles valuable items automatically, and asks the player before he gives one away
// himself.
std::string whyDear(const PropsVO& item);
// Returns the reason why this single item is valuable to the player, such as improvements that he has paid for. That
// all items of this kind are rare doesn't count as a reason here, but it does for whyDear().
std::string whyThisOne(const PropsVO& item);
// Whether an item is valuable because of its quality. Always false for equipment, because the player may have much
// better pieces.
bool isRare(const PropsVO& item);
// Whether a piece of equipment can be recycled and isn't valuable to the player.
bool isUseless(const EquipVO& equip);
// The name of an item, with the count and the reason why it is valuable: "碎冰巨剑（带有幸运、洗炼）",
// "元宝券x500（稀有）".
std::string withReason(const PropsVO& item, int64_t count = 1);
// Returns the names of several items, with their counts and the reasons why they are valuable. Equal items from several
// slots are added up: "精铁x1300、碎冰巨剑（带有幸运、洗炼）".
using Several = std::vector<std::pair<std::shared_ptr<const PropsVO>, int64_t>>;
std::string withReason(const Several& things);
// The reason why another item of this kind would be useless to the player: "你已拥有赤霄战袍，". Empty when it is
// useful. The question before he buys the item begins with this text, and no red dot recommends the item.
std::string whyInVain(int32_t cid);
