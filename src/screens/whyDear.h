#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct EquipVO;
struct PropsVO;

// Why the player wouldn't like to lose a thing: "带有幸运、洗炼". Nothing when he won't miss it. Whoever chooses things
// by himself leaves out those that are dear to him; those that he gives away with his own hand he is asked about.
std::string whyDear(const PropsVO& item);
// What makes this one dear, whatever others of its kind are worth. Of equipment quality says little: he has better.
std::string whyThisOne(const PropsVO& item);
bool isRare(const PropsVO& item);
// What may be recycled, and he won't miss.
bool isUseless(const EquipVO& equip);
// With its name: "碎冰巨剑（带有幸运、洗炼）", "元宝券x500（稀有）".
std::string withReason(const PropsVO& item, int64_t count = 1);
// Each kind once, wherever they lie: "精铁x1300、碎冰巨剑（带有幸运、洗炼）".
using Several = std::vector<std::pair<std::shared_ptr<const PropsVO>, int64_t>>;
std::string withReason(const Several& things);
// Why one more of a kind would bring him nothing: "你已拥有赤霄战袍，". Whoever sells it begins his question with that,
// and no dot calls for it.
std::string whyInVain(int32_t cid);
