#pragma once
#include "gamedata/ItemCount.h"
#include "gamedata/OwnSlot.h"
#include "screens/alerts/alerts.h"

struct EquipVO;
struct PropsVO;

// Why the player wouldn't like to lose a thing: "带有幸运、洗炼". Nothing when he won't miss it. Whoever chooses things
// by himself leaves out those that are dear to him; those that he gives away with his own hand he is asked about.
std::string whyDear(const PropsVO& item);
// What may be recycled, and he won't miss.
bool isUseless(const EquipVO& equip);
// With its name: "碎冰巨剑（带有幸运、洗炼）", "元宝券x500（稀有）".
std::string withReason(const PropsVO& item, int64_t count = 1);
// Why one more of a kind would bring him nothing: "您已拥有赤霄战袍，". Whoever sells it begins his question with that,
// and no dot calls for it.
std::string whyInVain(int32_t cid);

// What takes these things from him, as a question only if one of them is dear to him. The text names those in its {0}.
Asking givingAway(const std::vector<OwnSlot>& things, FixedText text, const Order& give);
void giveAway(const PropsVO& item, FixedText text, const Order& give);
// The same for an order that names only a kind, and how many of it. He knows what it's worth, but not which ones go:
// what he has worked on goes last.
std::string dearAmong(int32_t cid, int64_t count);
void giveAway(const std::vector<ItemCount>& kinds, const Order& give);
