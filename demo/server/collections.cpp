#include "Bag.h"
#include "features/character/collection/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "OnCommand.h"

namespace collections {

using namespace demo;

constexpr int32_t missing = 215362, ordinary = 11, medal = 10;

struct Collections {
    static constexpr const char* saved = "collections";
    std::vector<Collected> all;
};

std::vector<int32_t>& partsOf(Role& role, int32_t id, int32_t job) {
    auto& all = role.get<Collections>().all;
    auto found = std::ranges::find(all, id, &Collected::id);
    Collected& collection = found == all.end() ? all.emplace_back(Collected{id, {}}) : *found;
    auto known = std::ranges::find(collection.classes, job, &CollectedParts::job);
    return (known == collection.classes.end() ? collection.classes.emplace_back(CollectedParts{job, {}}) : *known)
        .parts;
}

const OnCommand list(listCollected, [](Role& role) { return role.get<Collections>().all; });

// The first piece in his bag that belongs there.
const OnCommand give(collectItem, [](Role& role, int32_t id, int32_t part, int32_t job) {
    const Value& items = table("collection")[id][0]["items"];
    if (items.isNull() || part < 1 || part > ordinary || part == medal || job < 1 || job > 3) throw Refused{missing};
    auto& parts = partsOf(role, id, job);
    if (std::ranges::count(parts, part)) throw Refused{missing};
    for (const Value& piece : items[part == ordinary ? part - 2 : part - 1].items()) {
        const Value& item = table("item")[piece.i()];
        if ((item.i("job") && item.i("job") != job) || !role.get<Bag>().remove(piece.i())) continue;
        parts.push_back(part);
        return;
    }
    throw Refused{missing};
});

const OnProperty property([](Role& role) {
    Value sum = Value::list();
    for (const Collected& collection : role.get<Collections>().all)
        for (const CollectedParts& job : collection.classes)
            for (const Value& tier : table("collection")[collection.id].items())
                if (job.job == role.record.faction && static_cast<int32_t>(job.parts.size()) >= tier.i("amount"))
                    MoreUtil::addPro(sum, tier["property"]);
    return sum;
});

}  // namespace collections
