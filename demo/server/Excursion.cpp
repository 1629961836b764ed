#include "Excursion.h"

#include "Bag.h"
#include "base/lists.h"
#include "Bosses.h"
#include "Deeds.h"
#include "features/crossserver/season/messages.h"
#include "gamedata/Definitions.h"

namespace demo {

namespace excursion {

constexpr Cell square{29, 24};  // of the camp

// On common ground all that one finds is worth the way.
bool isWorthIt(Role& role, Deed deed) {
    auto scene = role.get<Player>().scene;
    return scene && scene->refills && (deed == Deed::Gathered || deed == Deed::Picked);
}
// To a battleground, a moment ago: his line may have been dead by then.
struct Call {
    static constexpr bool passes = true;
    int32_t battleground = 0, until = 0;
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
    if (isWorthIt(role, deed)) role.get<Excursion>().earn(role.record.sceneId);
});

bool isSamePlace(int32_t scene, int32_t other) { return scene / 100 == other / 100; }  // on whichever floor

int32_t boundOf(const Bag& bag, int32_t cid) {
    int32_t count = 0;
    for (const ItemRecord& item : bag.list(SequenceUtil::sBag).items)
        if (item.cid == cid && item.bind) count += item.counts;
    return count;
}

// Behind each floor the next one, as long as somebody is there: whoever follows him comes to the same.
struct Floors {
    static constexpr bool passes = true;
    std::map<std::weak_ptr<Scene>, std::weak_ptr<Scene>, std::owner_less<>> next;
};

}  // namespace excursion

std::shared_ptr<Scene> Excursion::place() const {
    auto place = place_.lock();
    return venue_ && place && role_.get<Player>().goal() == place.get() ? place : nullptr;
}

void Excursion::begin(const Venue& venue, const std::shared_ptr<Scene>& place, int aside) {
    Player& player = role_.get<Player>();
    leave();
    day_ = role_.server.date();
    if (player.goal() && player.goal()->refills) {
        scene_ = role_.record.sceneId;
        back_ = player.cell();
    } else if (!scene_) {
        scene_ = MAP_CAMP;
        back_ = excursion::square;
    }
    venue_ = &venue;
    place_ = place;
    const Value& cell = place->row()["enter"];
    player.bring(place, {cell[0].i() + aside, cell[1].i()});
}

void Excursion::end() {
    constexpr int32_t notInside = -2106;
    if (!scene_) throw Refused{notInside};
    leave();
    auto home = role_.server.world.scene(std::exchange(scene_, 0));
    try {
        role_.get<Player>().bring(home, back_);
    } catch (const Refused&) { bringHome(role_); }  // its gate is shut by now
}

std::shared_ptr<Scene> Excursion::beyond(int32_t scene) {
    auto here = place();
    if (!here || here->id / 100 != scene / 100) return role_.server.world.scene(scene);
    auto& floors = role_.server.get<excursion::Floors>().next;
    std::erase_if(floors, [](const auto& one) { return one.second.expired(); });
    auto floor = floors[here].lock();
    if (!floor || floor->id != scene) floors[here] = floor = role_.server.world.copy(scene);
    place_ = floor;
    return floor;
}

void Excursion::leave() {
    const Venue* left = std::exchange(venue_, nullptr);
    if (left && left->left) left->left(role_);
    day_ = 0;
    forget();
}

// Ingots are spent when he has had something for them.
bool Excursion::pay(int32_t scene, int32_t cid, int32_t count) {
    constexpr int32_t ingots = 1, bossScrolls = 18;
    Bag& bag = role_.get<Bag>();
    auto vouchers = static_cast<int32_t>(bag.vouchersFor(count));
    int32_t bound = excursion::boundOf(bag, cid);
    bool isPaid = cid == bossScrolls ? useBossScrolls(role_, count)
                                     : bag.remove(cid, count, cid == ingots ? Went::HandedIn : Went::Spent);
    if (!isPaid) return false;
    auto stake = [&](int32_t cid, int32_t count, int32_t isBound) {
        if (count > 0) stakes_.push_back({scene, cid, count, isBound});
    };
    bound -= excursion::boundOf(bag, cid);
    if (cid == ingots) {
        stake(ingots, count - vouchers, 0);
        stake(ItemConst::YBjuan, vouchers, 0);
    } else {
        stake(cid, bound, 1);
        stake(cid, count - bound, 0);
    }
    return true;
}

void Excursion::earn(int32_t scene) {
    constexpr int32_t ingots = 1;
    for (const Stake& one : std::exchange(stakes_, {}))
        if (!excursion::isSamePlace(one.scene, scene)) stakes_.push_back(one);
        else if (one.cid == ingots) did(role_, Deed::Spent, ingots, one.count);
}

void Excursion::settle() {
    for (const Stake& one : std::exchange(stakes_, {}))
        if (excursion::isSamePlace(one.scene, role_.record.sceneId)) stakes_.push_back(one);
        else role_.get<Bag>().give(one.cid, one.count, Came::Back, 0, one.isBound);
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
    settle();
}

// Such places end with the server: who was there then stands where he had come from.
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
    constexpr int32_t afield = 10000;  // elsewhere his client doesn't hear the call
    auto scene = role.get<Player>().goal();
    return role.record.hp > 0 && scene && scene->refills && scene->id / afield == 1;
}

void call(Role& role, int32_t battleground) {
    constexpr int32_t inTime = 10;  // to get there
    role.get<excursion::Call>() = {battleground, role.server.seconds() + inTime};
    role.send(matchFound, battleground, 0);
}

}  // namespace demo
