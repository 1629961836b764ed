// The collection (收藏): the player gives away pieces of equipment sets. Parts of a set that are complete enough add
// attributes to his character.
#include "Bag.h"
#include "base/lists.h"
#include "features/character/collection/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "OnCommand.h"

namespace collections {

using namespace demo;

constexpr int32_t noSuchPiece = 215362;
constexpr int32_t lastPart = 11, medalPart = 10;  // medals can't be collected

struct Collections {
    static constexpr const char* saved = "collections";
    std::vector<Collected> all;
};

// Returns the list of the parts that the player has collected of an equipment set for a class. The list is created if
// it is missing.
std::vector<int32_t>& partsOf(Role& role, int32_t id, int32_t job) {
    auto& collections = role.get<Collections>().all;
    if (!findIn(collections, id, &Collected::id)) collections.push_back({id, {}});
    auto& classes = findIn(collections, id, &Collected::id)->classes;
    if (!findIn(classes, job, &CollectedParts::job)) classes.push_back({job, {}});
    return findIn(classes, job, &CollectedParts::job)->parts;
}

const OnCommand list(listCollected, [](Role& role) { return role.get<Collections>().all; });

// Takes a piece for this part of the set out of the player's bag, and adds it to his collection.
const OnCommand give(collectItem, [](Role& role, int32_t id, int32_t part, int32_t job) {
    const Value& piecesOfParts = table("collection")[id][0]["items"];
    bool isPart = part >= 1 && part <= lastPart && part != medalPart;
    bool isClass = job >= 1 && job <= 3;
    if (piecesOfParts.isNull() || !isPart || !isClass) throw Refused{noSuchPiece};
    auto& collectedParts = partsOf(role, id, job);
    if (has(collectedParts, part)) throw Refused{noSuchPiece};
    int32_t row = part < medalPart ? part - 1 : part - 2;  // the table has no row for the medal
    for (const Value& piece : piecesOfParts[row].items()) {
        int32_t pieceJob = table("item")[piece.i()].i("job");
        bool isForClass = !pieceJob || pieceJob == job;
        bool isTaken = isForClass && role.get<Bag>().remove(piece.i());
        if (!isTaken) continue;
        collectedParts.push_back(part);
        return;
    }
    throw Refused{noSuchPiece};
});

// Adds the attributes of a set for each number of parts that the player has reached.
void addAttributes(Value& sum, int32_t collection, int32_t partCount) {
    for (const Value& tier : table("collection")[collection].items())
        if (partCount >= tier.i("amount")) MoreUtil::addPro(sum, tier["property"]);
}
// The attributes that the character gets from all collected sets of his present class.
const OnProperty property([](Role& role) {
    Value sum = Value::list();
    for (const Collected& collection : role.get<Collections>().all)
        for (const CollectedParts& collected : collection.classes)
            if (collected.job == role.record.faction)
                addAttributes(sum, collection.id, static_cast<int32_t>(collected.parts.size()));
    return sum;
});

}  // namespace collections
