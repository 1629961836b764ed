#include "Excursion.h"

#include "Bag.h"
#include "base/lists.h"
#include "Bosses.h"
#include "Deeds.h"
#include "features/crossserver/season/messages.h"
#include "gamedata/Definitions.h"

namespace demo {

namespace excursion {

constexpr Cell square{29, 24};  // where players arrive in the camp
constexpr int32_t ingots = 1;

// Whether the player has gained something in a public scene, for which he may have paid. Then the price isn't refunded.
// There everything counts that he gathers or picks up.
bool hasGained(Role& role, Deed deed) {
    auto scene = role.get<Player>().scene;
    bool isPublic = scene && scene->refills;
    return isPublic && (deed == Deed::Gathered || deed == Deed::Picked);
}
// The last call to a battleground. It is repeated if the player comes back shortly after, because he may have lost his
// connection before he got it.
struct Call {
    static constexpr bool passes = true;
    int32_t battleground = 0, until = 0;  // `until` in seconds
};
void callAgain(Role& role) {
    const Call& last = role.get<Call>();
    if (role.server.seconds() < last.until && mayBeCalled(role)) role.send(matchFound, last.battleground, 0);
}

const OnDeed moves([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) {
        role.get<Excursion>().tell();
        callAgain(role);
    }
    if (deed == Deed::Entered) role.get<Excursion>().arrive();
    if (hasGained(role, deed)) role.get<Excursion>().earn(role.record.sceneId);
});

// Whether two scenes are floors of the same place.
bool isSamePlace(int32_t scene, int32_t other) { return scene / 100 == other / 100; }

// How many of these items in the bag can't be traded.
int32_t boundOf(const Bag& bag, int32_t cid) {
    int32_t count = 0;
    for (const ItemRecord& item : bag.list(SequenceUtil::sBag).items)
        if (item.cid == cid && item.bind) count += item.counts;
    return count;
}

// The next floor behind each floor of a personal place. All players of a team come to the same one. A floor ends when
// the last player has left it.
struct Floors {
    static constexpr bool passes = true;
    std::map<std::weak_ptr<Scene>, std::weak_ptr<Scene>, std::owner_less<>> next;
};

}  // namespace excursion

std::shared_ptr<Scene> Excursion::place() const {
    auto place = place_.lock();
    bool isInside = venue_ && place && role_.get<Player>().goal() == place.get();
    return isInside ? place : nullptr;
}

// Stores where the player returns, and brings him into the personal place. From another such place he returns to where
// he was before both.
void Excursion::begin(const Venue& venue, const std::shared_ptr<Scene>& place, int aside) {
    Player& player = role_.get<Player>();
    leave();
    day_ = role_.server.date();
    bool isInPublicScene = player.goal() && player.goal()->refills;
    if (isInPublicScene) {
        scene_ = role_.record.sceneId;
        back_ = player.cell();
    } else if (!scene_) {
        scene_ = MAP_CAMP;
        back_ = excursion::square;
    }
    venue_ = &venue;
    place_ = place;
    const Value& entrance = place->row()["enter"];
    player.bring(place, {entrance[0].i() + aside, entrance[1].i()});
}

void Excursion::end() {
    constexpr int32_t notInside = -2106;
    if (!scene_) throw Refused{notInside};
    leave();
    auto home = role_.server.world.scene(std::exchange(scene_, 0));
    try {
        role_.get<Player>().bring(home, back_);
    } catch (const Refused&) { bringHome(role_); }  // the scene can't be entered any more
}

// Returns the scene behind a gate: the next floor of the personal place, which is created for the first player who
// comes, or a public scene.
std::shared_ptr<Scene> Excursion::beyond(int32_t scene) {
    auto here = place();
    if (!here || !excursion::isSamePlace(here->id, scene)) return role_.server.world.scene(scene);
    auto& nextFloors = role_.server.get<excursion::Floors>().next;
    std::erase_if(nextFloors, [](const auto& floors) { return floors.second.expired(); });
    auto floor = nextFloors[here].lock();
    if (!floor || floor->id != scene) {
        floor = role_.server.world.copy(scene);
        nextFloors[here] = floor;
    }
    place_ = floor;
    return floor;
}

void Excursion::leave() {
    const Venue* venue = std::exchange(venue_, nullptr);
    if (venue && venue->left) venue->left(role_);
    day_ = 0;
    forget();
}

// Takes the price for the entrance to a scene, and stores what has to be refunded if the player gains nothing there.
// Returns false if he has too little. What he pays may be partly vouchers or bound items, so these are stored
// separately: he gets back exactly what he has paid.
bool Excursion::pay(int32_t scene, int32_t cid, int32_t count) {
    using excursion::ingots;
    constexpr int32_t bossScrolls = 18;
    Bag& bag = role_.get<Bag>();
    auto vouchers = static_cast<int32_t>(bag.vouchersFor(count));
    int32_t boundBefore = excursion::boundOf(bag, cid);
    Went how = cid == ingots ? Went::HandedIn : Went::Spent;  // ingots only count as spent in earn()
    bool isPaid = cid == bossScrolls ? useBossScrolls(role_, count) : bag.remove(cid, count, how);
    if (!isPaid) return false;
    auto addStake = [&](int32_t cid, int32_t count, int32_t isBound) {
        if (count > 0) stakes_.push_back({scene, cid, count, isBound});
    };
    if (cid == ingots) {
        addStake(ingots, count - vouchers, 0);
        addStake(ItemConst::YBjuan, vouchers, 0);
    } else {
        int32_t paidBound = boundBefore - excursion::boundOf(bag, cid);
        addStake(cid, paidBound, 1);
        addStake(cid, count - paidBound, 0);
    }
    return true;
}

void Excursion::earn(int32_t scene) {
    for (const Stake& stake : std::exchange(stakes_, {})) {
        bool isForThisPlace = excursion::isSamePlace(stake.scene, scene);
        if (!isForThisPlace) stakes_.push_back(stake);
        else if (stake.cid == excursion::ingots) did(role_, Deed::Spent, excursion::ingots, stake.count);
    }
}

// Returns what the player has paid for places that he has left without having gained anything.
void Excursion::refund() {
    for (const Stake& stake : std::exchange(stakes_, {})) {
        bool isStillThere = excursion::isSamePlace(stake.scene, role_.record.sceneId);
        if (isStillThere) stakes_.push_back(stake);
        else role_.get<Bag>().give(stake.cid, stake.count, Came::Back, 0, stake.isBound);
    }
}

void Excursion::tell() {
    if (!place()) return;
    if (venue_->tell) venue_->tell(role_);
    if (result_) role_.gate->send(Message{{result_->id}, result_->body});
}

void Excursion::arrive() {
    if (scene_ && !place()) {
        leave();
        scene_ = 0;
    }
    refund();
}

// Personal places end with the server. A character who was in one returns to the place where he was before.
void Excursion::breakOff() {
    if (!scene_) return;
    PlayerRecord& record = role_.record;
    record.sceneId = std::exchange(scene_, 0);
    record.px = static_cast<int16_t>(back_.x);
    record.py = static_cast<int16_t>(back_.y);
}

void bringHome(Role& role) { role.get<Player>().bring(role.server.world.scene(MAP_CAMP), excursion::square); }

bool staysAway(const Role& role) {
    int32_t since = std::max(role.record.serverTime, role.server.began());
    return !role.gate && role.server.seconds() > since + toComeBack;
}

bool mayBeCalled(Role& role) {
    constexpr int32_t openWorld = 1;  // in scenes with other first digits the client ignores a call
    auto scene = role.get<Player>().goal();
    if (role.record.hp <= 0 || !scene || !scene->refills) return false;
    return scene->id / 10000 == openWorld;
}

void call(Role& role, int32_t battleground) {
    constexpr int32_t secondsToRepeat = 10;
    role.get<excursion::Call>() = {battleground, role.server.seconds() + secondsToRepeat};
    role.send(matchFound, battleground, 0);
}

}  // namespace demo
