// Carts that characters bring from the camp's stables to its gate, a few times a day. Others may rob them.
#include "Bag.h"
#include "Crime.h"
#include "features/tasks/escort/escort.h"
#include "features/tasks/escort/events.h"
#include "features/tasks/escort/messages.h"
#include "features/tasks/tracker/events.h"
#include "features/welfare/retrieval/Missed.h"
#include "Fighter.h"
#include "gamedata/Scenes.h"
#include "gamedata/TaskTrackItemVO.h"
#include "Hours.h"
#include "Lots.h"
#include "Mailbox.h"
#include "OnCommand.h"
#include "OnMissed.h"
#include "Server.h"
#include "session/messages.h"
#include "Tasks.h"
#include "world/map/AStar.h"

namespace escorts {

using namespace demo;

constexpr int32_t ownEscort = 710000001, robbedEscort = 600000003;
constexpr int32_t refusedCode = -1, noneLeft = -2046, alreadyEscorting = -3805, alreadyBest = -3806,
                  noRobberyLeft = -3809;
constexpr int32_t beast = 500910901;
constexpr Cell start{9, 22}, goal{38, 24};
constexpr int qualities = 5, near = 8, safety = 60;

class Cart;

int32_t rateNow(Role& role, EscortEnding ending) {
    return escortRate(ending, [&](const Value& row) { return activityLeft(role.server, row) > 0; });
}

struct Escorts {
    static constexpr const char* saved = "escorts";
    explicit Escorts(Role& role) : role(role) {}
    template <class S> void body(S& s) {
        s(day, done, refreshed, quality, running, isInsured, times, missed, robbed, began, ingots, vouchers, isRobbed,
          rate);
    }

    void beginDay() {
        int32_t today = role.server.date(), before = std::exchange(day, today);
        if (before == today) return;
        missed = leftOut(before, today, done, escortRules().i("time"));
        done = refreshed = robbed = 0;
    }
    int32_t left() {
        beginDay();
        return std::max(0, escortRules().i("time") - done);
    }
    bool mayRob() {
        beginDay();
        return robbed < escortRules().i("time");
    }
    // What is left of a robbed cart. He gets it at the latest with the next one.
    void claimRest();
    // Of the hours in which it ended, or of those in which he claims it, if they are better.
    int32_t takeRate(EscortEnding ending) { return std::max(std::exchange(rate, 1), rateNow(role, ending)); }
    void begin();
    void end(EscortEnd how);
    // Who is away finds a letter, and so does he whose cart was too slow: his client only takes it away.
    template <class... T> void tellLoss(const std::string& letter, EscortEnd how, const T&... news) {
        if (role.gate) role.send(escortEnded, how, news...);
        if (!role.gate || how == EscortEnd{}) role.get<Mailbox>().send({.title = "押镖", .text = letter});
    }
    void leaveCart();
    void tellPlace();
    // Carts don't last longer than the server runs: whoever had one may take the same once more.
    void forgetLost();

    Role& role;
    int32_t day = 0, done = 0, refreshed = 0;
    int32_t missed = 0;   // yesterday
    int32_t robbed = 0;   // carts of others, today
    int32_t quality = 0;  // of the cart on offer
    int32_t running = 0;  // of the one that he escorts, or that has arrived
    int32_t isInsured = 0;
    int32_t times = 1;  // the reward of the last one
    int32_t began = 0, safeUntil = 0;
    int32_t ingots = 0, vouchers = 0;  // what its protection has cost
    int32_t isRobbed = 0;              // and what is left of it waits for him
    int32_t rate = 1;                  // of the hours in which it ended
    std::weak_ptr<Thing> cart;
};

struct CartState {
    DartEnters record{};
};

// It goes on as long as its owner is near.
class Cart : CartState, public Living {
public:
    explicit Cart(Role& owner) : Living(record, 90), keeps_(owner.shared_from_this()), owner_(owner) {
        const Escorts& escort = owner.get<Escorts>();
        const Value& row = table("robot")[beast + escort.running];
        record.id = owner.server.newId();
        record.cid = beast + escort.running;
        record.hp = record.maxhp = row["property"][0].i();
        record.px = start.x;
        record.py = start.y;
        record.dir = 3;
        record.ownerId = owner.record.id;
        record.lvl = owner.record.lvl;
    }

    void enter(Role& viewer) const override {
        DartEnters seen = record;
        seen.name = owner_.record.nickname;
        viewer.send(cartEntered, seen);
    }
    std::vector<double> strength() const override {
        std::vector<double> all;
        for (const Value& value : table("robot")[record.cid]["property"].items()) all.push_back(value.d());
        return all;
    }
    bool isFairGame(const Player& robber) const override {
        bool isSafe = scene->server.seconds() < owner_.get<Escorts>().safeUntil;
        return !isSafe && &robber.role != &owner_ && robber.role.record.lvl > youngest && !whyEnough(robber);
    }
    int32_t whyEnough(const Player& robber) const override {
        return robber.role.get<Escorts>().mayRob() ? 0 : noRobberyLeft;
    }
    void fall(Living& killer) override {
        Escorts& escort = owner_.get<Escorts>();
        auto robber = killer.master();
        std::string name = robber ? robber->role.record.nickname : table("robot")[record.cid].s("name");
        Escorts* his = robber ? &robber->role.get<Escorts>() : nullptr;
        if (his && his->mayRob()) {
            CartAward loot = awardOf(escort.running, escortRules().d("jiebiao") / 100);
            robber->role.get<Bag>().reward(loot.items, loot.counts);
            robber->role.send(escortEnded, EscortEnd::Robbery, owner_.record.nickname, ++his->robbed, escort.running);
        }
        escort.tellLoss("镖车被" + name + "劫走了。保住的那部分奖励，可以在任务里领取。", EscortEnd::Robbed, name,
                        std::string(), escort.running);
        escort.end(EscortEnd::Robbed);
        escort.isRobbed = 1;
        owner_.get<Tasks>().take(robbedEscort);  // leads to the window where he claims what is left
    }
    void live() override {
        Escorts& escort = owner_.get<Escorts>();
        if (!owner_.get<Tasks>().ofType(TaskTrackItemVO::T_chargeDart)) return scene->leave(*this);
        int64_t now = scene->server.now();
        if (Scene::isNear(cell(), goal, 1)) return escort.end(EscortEnd::Arrived);
        busyUntil = now + 500;
        const Player& player = owner_.get<Player>();
        if (player.scene == scene && Scene::isNear(cell(), player.cell(), near)) goOn();
        if (now >= tellsAt_) {
            tellsAt_ = now + 5000;
            escort.tellPlace();
        }
    }

private:
    void goOn() {
        constexpr size_t steps = 3;
        AStar way(scene->grid);
        way.findPath(cell(), goal);
        std::vector<Cell> next(way.path.begin() + 1, way.path.begin() + std::min(steps + 1, way.path.size()));
        scene->walk(*this, next);
    }

    const std::shared_ptr<Role> keeps_;  // also when the character is deleted meanwhile
    Role& owner_;
    int64_t tellsAt_ = 0;
};

void Escorts::begin() {
    auto scene = role.server.world.scene(MAP_CAMP);
    if (!scene) throw Refused{refusedCode};
    if (isRobbed) claimRest();
    running = std::exchange(quality, 0);
    isInsured = 0;
    safeUntil = 0;
    times = rate = 1;
    began = role.server.seconds();
    ingots = vouchers = 0;
    ++done;
    Cart& added = scene->add<Cart>(role);
    cart = added.weak_from_this();
    role.server.after(escortRules().i("failed_time") * 1000ll, role, added,
                      [](Role& role, Cart&) { role.get<Escorts>().end(EscortEnd{}); });
    role.record.dartState = 1;
    role.send(cartStateChanged, 1, 0);
}

void Escorts::claimRest() {
    isRobbed = 0;
    role.get<Tasks>().giveUp(robbedEscort);
    double share = isInsured ? 1 : 1 - escortRules().d("jiebiao") / 100;
    CartAward rest = awardOf(running, share * takeRate(RobbedHours) * std::exchange(times, 1));
    role.get<Bag>().reward(rest.items, rest.counts);
}

void Escorts::leaveCart() {
    role.record.dartState = 0;
    if (auto thing = cart.lock(); thing && thing->scene) thing->scene->leave(*thing);
}

// Its owner may be anywhere.
void Escorts::tellPlace() {
    if (auto thing = cart.lock(); thing && thing->scene)
        role.send(newCartPlace, DartPlace{thing->id, 1, thing->scene->id, thing->px, thing->py, began});
}

void Escorts::end(EscortEnd how) {
    rate = rateNow(role, how == EscortEnd::Arrived ? ArrivedHours : RobbedHours);
    if (how == EscortEnd::Arrived) {
        did(role, Deed::Escorted, MAP_CAMP);
        role.send(escortEnded, how);
    } else {
        role.get<Tasks>().giveUp(ownEscort);
        if (how == EscortEnd{}) tellLoss("镖车没能按时送到。", how);
    }
    leaveCart();
}

void Escorts::forgetLost() {
    auto task = role.get<Tasks>().ofType(TaskTrackItemVO::T_chargeDart);
    if (!task || task->state != TaskTrackItemVO::ACCEPTED || !cart.expired()) return;
    if (began >= Server::startOf(day)) --done;
    quality = running;
    constexpr int32_t ingot = 1;
    role.get<Bag>().give(ingot, std::exchange(ingots, 0), Came::Back);
    role.get<Bag>().give(ItemConst::YBjuan, std::exchange(vouchers, 0), Came::Back);
    role.get<Tasks>().giveUp(ownEscort);
    leaveCart();
    role.get<Mailbox>().send({.title = "押镖", .text = "镖车没能走完。这一趟不计入次数，可以重新押镖。"});
}

const OnMissed rest(Missed::Escort, {[](Role& role) {
                        auto& escort = role.get<Escorts>();
                        escort.beginDay();
                        return role.record.lvl < escortRules().i("level") ? 0 : escort.missed;
                    }});

const OnDeed back([](Role& role, Deed deed, int32_t what, int32_t) {
    if (deed == Deed::Entered) role.get<Escorts>().forgetLost();
    if (deed == Deed::Returned) role.get<Escorts>().tellPlace();
    if (deed == Deed::Asked && what == Events::S_quitPrestigeTask.id &&
        !role.get<Tasks>().ofType(TaskTrackItemVO::T_chargeDart))
        role.get<Escorts>().leaveCart();
});

const OnCommand offer(beginEscort, [](Role& role, int32_t) {
    auto& escort = role.get<Escorts>();
    return Escort{ownEscort, escort.left(), escort.refreshed, escort.quality};
});

const OnCommand refresh(refreshEscort, [](Role& role) {
    auto& escort = role.get<Escorts>();
    escort.beginDay();
    if (escort.quality == qualities - 1) throw Refused{alreadyBest};
    const Value& price = escortRules()["refresh_gold"];
    bool isFree = escort.refreshed < escortRules().i("refresh_free");
    if (!isFree) role.get<Bag>().spend(price[0].i(), price[1].i());
    ++escort.refreshed;
    std::discrete_distribution<int32_t> chances{{4, 3, 2, 1, .5}};
    return escort.quality = std::max(escort.quality, chances(lots()));
});

const OnCommand state(askEscort, [](Role& role) {
    auto& escort = role.get<Escorts>();
    return EscortState{escort.running, escort.safeUntil, escort.isInsured};
});

const OnCommand protect(Events::s_wudidart, [](Role& role) {
    auto& escort = role.get<Escorts>();
    const Value& price = escortRules()["wudi_gold"];
    if (escort.cart.expired()) throw Refused{refusedCode};
    auto vouchers = static_cast<int32_t>(role.get<Bag>().vouchersFor(price[1].i()));
    role.get<Bag>().spend(price[0].i(), price[1].i());
    escort.ingots += price[1].i() - vouchers;
    escort.vouchers += vouchers;
    escort.safeUntil = role.server.seconds() + safety;
});

const OnCommand insure(Events::s_baoxiandart, [](Role& role) {
    auto& escort = role.get<Escorts>();
    if (escort.cart.expired() || escort.isInsured) throw Refused{refusedCode};
    escort.isInsured = 1;
});

// Twice the rest of a robbed cart costs him nothing then.
bool hasCard(Role& role) { return role.get<Player>().states.contains(table("VIP")["vip_month"][1].i("buff_id")); }

// Before the cart is handed in. What is left of a robbed one he gets with it, also once.
const OnCommand more(Events::s_awarddart, [](Role& role, int32_t times) {
    auto& escort = role.get<Escorts>();
    auto task = role.get<Tasks>().ofType(TaskTrackItemVO::T_chargeDart);
    bool isThere = escort.isRobbed || (task && task->state == TaskTrackItemVO::DELIVER && escort.times == 1);
    if (times < (escort.isRobbed ? 0 : 1) || times > 2 || !isThere) throw Refused{refusedCode};
    bool isFree = !times || (times == 1 && escort.isRobbed && hasCard(role));
    if (!isFree) role.get<Bag>().spend(1, escortRules()["rate_gold"][times - 1].i());
    escort.times = times + 1;
    if (escort.isRobbed) escort.claimRest();
});

const OnTask rules(TaskTrackItemVO::T_chargeDart, [](Role& role, int32_t task, bool isDone) {
    auto& escort = role.get<Escorts>();
    if (isDone) {
        double share = escort.isInsured ? escortRules().d("baoxian_get") / 100 : 1;
        share *= escort.takeRate(ArrivedHours);
        CartAward award = awardOn(role.server.day(), escort.running, std::exchange(escort.times, 1) * share);
        return role.get<Bag>().reward(award.items, award.counts);
    }
    if (task != ownEscort || role.record.lvl < escortRules().i("level")) throw Refused{refusedCode};
    if (!escort.left()) throw Refused{noneLeft};
    if (role.get<Tasks>().ofType(TaskTrackItemVO::T_chargeDart)) throw Refused{alreadyEscorting};
    escort.begin();
});

}  // namespace escorts
