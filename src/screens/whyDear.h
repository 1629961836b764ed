#pragma once
#include "gamedata/ItemCount.h"
#include "gamedata/OwnSlot.h"
#include "screens/alerts/alerts.h"

struct PropsVO;

// Why the player wouldn't like to lose a thing: "带有幸运、洗炼". Nothing when he won't miss it. Whoever chooses things
// by himself leaves out those that are dear to him; those that he gives away with his own hand he is asked about.
std::string whyDear(const PropsVO& item);
// With its name: "碎冰巨剑（带有幸运、洗炼）".
std::string withReason(const PropsVO& item);

// What takes these things from him, as a question only if one of them is dear to him. The text names those in its {0}.
Asking givingAway(const std::vector<OwnSlot>& things, FixedText text, const Order& give);
void giveAway(const PropsVO& item, FixedText text, const Order& give);
// The same for an order that names only a kind, and how many of it: what he has worked on goes last.
std::string dearAmong(int32_t cid, int64_t count);
void giveAway(const std::vector<ItemCount>& kinds, const Order& give);
