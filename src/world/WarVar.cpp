#include "world/WarVar.h"

#include "base/maps.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "world/entities/Pet.h"
#include "world/entities/ThingUtil.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

const Refusal campLists(Never, {newCamps});

// Refreshes the badges beside all players, which show the camp and the leader.
void showBadges() {
    for (AnKind::Kind kind : {AnKind::PLAYER, AnKind::USER})
        for (Thing* user : ThingUtil::getThingsByKind(kind)) user->sprite.upDateName();
}

}  // namespace

WarVar::WarVar() {
    reply(newCamps, *this, &WarVar::setCamps);
    // Forgets the camps as soon as the player leaves for another scene. Later would be too late, because the server may
    // send the camps of the new scene while its map is still being loaded.
    addEvent(Events::mapChange, [this](int32_t scene) {
        if (scene != MapUtil::here()) clear();
    });
}

// In the open world nobody has a camp, although the server may still send the camps of the battle that the player has
// left.
int32_t WarVar::getCamp(int64_t role) const {
    if (MapUtil::isBaseScene()) return 0;
    return role == myself().id ? myCamp : valueIn(camps_, role);
}

bool WarVar::isOfTeam(const Thing& thing) const {
    auto* pet = dynamic_cast<const Pet*>(&thing);
    bool isPlayerOrPet = pet || thing.data().kind == AnKind::USER;
    int64_t player = pet ? pet->petData().ownerId : thing.key.id;
    return myCamp && isPlayerOrPet && inMyCamp(player);
}

void WarVar::setCamps(const std::vector<CampOfRole>& camps) {
    camps_.clear();
    for (const auto& [role, camp] : camps)
        if (role == myself().id) myCamp = myself().ZhenYing = camp;
        else camps_[role] = camp;
    showBadges();
}

void WarVar::setLeader(int64_t role) {
    if (leader_ != role) {
        leader_ = role;
        showBadges();
    }
}

void WarVar::clear() {
    camps_.clear();
    myCamp = 0;
    leader_ = 0;
    showBadges();
}

static const Controller<WarVar> warVar;
static const Offer<&WarVar::myCamp, &WarVar::getCamp, &WarVar::inMyCamp, &WarVar::clear> camps;
static void setCamp(int32_t camp) { session<WarVar>().myCamp = camp; }
static const OfferAs ownCamp[] = {
    {"WarVar.myCamp=", setCamp},
    {"WarVar._myCamp", &WarVar::myCamp},
    {"WarVar._myCamp=", setCamp},
};
