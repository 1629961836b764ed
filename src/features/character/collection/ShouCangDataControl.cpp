/*
 * Keeps which parts of each equipment collection the player has handed in, and works out what he
 * could still hand in. Server replies fill `collected_`, keyed by collection and class, and then
 * an event announces the change. The queries combine that map with the `collection` and `item`
 * tables and the bag; the red dot and the answer to the `isGanShouCang` hook are built on them.
 */
#include "features/character/collection/ShouCangDataControl.h"

#include "base/maps.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/isFor.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/UserData.h"
#include "screens/hooks.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "session/hud/events.h"

static const Refusal collections(ByCode, {501139});
static const Refusal collectionLists(Never, {501138});

ShouCangDataControl::ShouCangDataControl() {
    reply(501138, [this](const std::vector<Collected>& all) {
        for (const Collected& collection : all)
            for (const CollectedParts& job : collection.classes) collected_[{collection.id, job.job}] = job.parts;
        // Sent after the map is filled, so that whoever handles it reads the new state.
        SendEvent(Events::shoucangtishi);
    });
    reply(501139, [this](const Asked<GivenPiece>& given) {
        collected_[{given->id, given->job}].push_back(given->part);
        SendEvent(Events::shoucangtishi);
    });
    // `canGive` also depends on the equipment the player holds, so a change there is announced
    // like a change of the collections.
    addEvent(Events::eqdata_update, [] { SendEvent(Events::shoucangtishi); });
}

const Value& ShouCangDataControl::rowsOf(int32_t id) { return table("collection")[id]; }

int32_t ShouCangDataControl::pieceOf(int32_t id, size_t place, int32_t job) {
    // A place can list several kinds; the first one that has an item row and suits the class
    // counts, so the order in the table matters.
    for (const Value& piece : rowsOf(id)[0]["items"][static_cast<int>(place)].items()) {
        const Value& item = table("item")[piece.i()];
        if (!item.isNull() && isFor(item, job)) return piece.i();
    }
    return 0;
}

bool ShouCangDataControl::isCollected(int32_t id, int32_t part, int32_t job) const {
    return has(valueIn(collected_, {id, job}), part);
}

int32_t ShouCangDataControl::countOf(int32_t id, int32_t job) const {
    return static_cast<int32_t>(valueIn(collected_, {id, job}).size());
}

bool ShouCangDataControl::canGive(int32_t id, size_t place, int32_t job) const {
    int32_t piece = pieceOf(id, place, job);
    // `place` is an index and `isCollected` expects a part number: place 9 is part 11.
    if (!piece || isCollected(id, parts[place], job)) return false;
    auto mine = asEquip(session<ItemDataManager>().getBagItemVoByCid(piece));
    return mine && !ItemUtil::isNeeded(*mine);
}

bool ShouCangDataControl::canGive(int32_t id, int32_t job) const {
    for (size_t place = 0; place < std::size(parts); ++place)
        if (canGive(id, place, job)) return true;
    return false;
}

namespace {

template <class F> bool anyCollection(F holds) {
    return any(session<UserData>().funArr, [&](int32_t job) {
        return any(table("collection").fields(), [&](const Value::Field& row) { return holds(row.key.i(), job); });
    });
}

const RedDot collectionWaits("shoucang", 0, [] {
    return anyCollection([](int32_t id, int32_t job) { return session<ShouCangDataControl>().canGive(id, job); });
});

// Who recycles equipment keeps what a collection still wants.
bool isWanted(const DragVO& piece) {
    auto* equip = dynamic_cast<const EquipVO*>(&piece);
    // Equipment whose `job` is 0 is never reported as wanted.
    if (!equip || !equip->job || !SystemOpen::OpenMobuleBoo("btn_shoucang", false)) return false;
    if (ItemUtil::isNeeded(*equip)) return false;
    int32_t cid = piece.cid;
    return anyCollection([&](int32_t id, int32_t job) {
        auto& control = session<ShouCangDataControl>();
        // Only the kind that `pieceOf` picks for a place is compared, so a later alternative in
        // the same place doesn't match.
        for (size_t place = 0; place < std::size(ShouCangDataControl::parts); ++place)
            if (control.pieceOf(id, place, job) == cid && !control.isCollected(id, control.parts[place], job))
                return true;
        return false;
    });
}
const Controller<ShouCangDataControl> shouCangDataControl;
const Answer collected(Hooks::isGanShouCang, isWanted);

}  // namespace
