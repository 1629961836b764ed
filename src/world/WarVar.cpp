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

// They have badges that say it.
void showBadges() {
    for (AnKind::Kind kind : {AnKind::PLAYER, AnKind::USER})
        for (Thing* user : ThingUtil::getThingsByKind(kind)) user->sprite.upDateName();
}

}  // namespace

WarVar::WarVar() {
    reply(newCamps, *this, &WarVar::setCamps);
    // The camps of the next scene may come while its map is still being loaded.
    addEvent(Events::mapChange, [this](int32_t scene) {
        if (scene != MapUtil::here()) clear();
    });
}

// A list may come when he has left the battle, and in the open world there are no camps.
int32_t WarVar::getCamp(int64_t role) const {
    if (MapUtil::isBaseScene()) return 0;
    return role == myself().id ? myCamp : valueIn(dicCamps_, role);
}

bool WarVar::isOfTeam(const Thing& thing) const {
    auto* pet = dynamic_cast<const Pet*>(&thing);
    int64_t role = pet ? pet->petData().ownerId : thing.key.id;
    bool isSomebody = pet || thing.data().kind == AnKind::USER;
    return myCamp && isSomebody && inMyCamp(role);
}

void WarVar::setCamps(const std::vector<CampOfRole>& camps) {
    dicCamps_.clear();
    for (const CampOfRole& role : camps)
        if (role.role == myself().id) myCamp = myself().ZhenYing = role.camp;
        else dicCamps_[role.role] = role.camp;
    showBadges();
}

void WarVar::setLeader(int64_t role) {
    if (leader_ != role) {
        leader_ = role;
        showBadges();
    }
}

void WarVar::clear() {
    dicCamps_.clear();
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
