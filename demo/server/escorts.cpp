// Escorts (押镖): the player brings a cart through the camp to its gate, some times a day, and gets a reward. Other
// players can destroy the cart on its way. Then the robber gets a part of the reward, and the owner the rest.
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

constexpr int32_t ownEscort = 710000001, robbedEscort = 600000003;  // tasks: the escort, and claiming what is left
enum Refusal {
    notAllowed = -1,
    noneLeftToday = -2046,
    alreadyEscorting = -3805,
    alreadyBest = -3806,
    noRobberyLeft = -3809
};
constexpr int32_t firstCart = 500910901;  // the row of the worst cart in the table "robot", followed by the better ones
constexpr int32_t ingot = 1;
constexpr Cell start{9, 22}, goal{38, 24};
constexpr int qualities = 5;
constexpr EscortEnd tooSlow{};     // how an escort ends when its time is over. EscortEnd has no name for this value
constexpr int followDistance = 8;  // the cart goes on while its owner is within so many cells
constexpr int protectionSeconds = 60;

class Cart;

// By how much the reward is multiplied now: 2 while an activity is on that doubles the rewards for this ending,
// otherwise 1.
int32_t currentRate(Role& role, EscortEnding ending) {
    return escortRate(ending, [&](const Value& row) { return activityLeft(role.server, row) > 0; });
}
// Which part of a cart's reward its robber gets, from 0 to 1.
double robbersShare() { return escortRules().d("jiebiao") / 100; }
// The player's task to escort a cart. He has it until he claims the reward, gives it up or loses the cart.
std::optional<TaskState> escortTask(const Role& role) {
    return role.get<Tasks>().ofType(TaskTrackItemVO::T_chargeDart);
}

struct Escorts {
    static constexpr const char* saved = "escorts";
    explicit Escorts(Role& role) : role(role) {}
    template <class S> void body(S& s) {
        s(day, done, refreshed, quality, running, isInsured, times, missed, robbed, began, ingots, vouchers, isRobbed,
          rate);
    }

    // Resets the numbers of the day when a new one has begun. The escorts that the player has left out yesterday are
    // stored in `missed`, because he can still get their rewards.
    void beginDay() {
        int32_t today = role.server.date(), lastDay = day;
        if (lastDay == today) return;
        day = today;
        missed = leftOut(lastDay, today, done, escortRules().i("time"));
        done = 0;
        refreshed = 0;
        robbed = 0;
    }
    int32_t escortsLeft() {
        beginDay();
        return std::max(0, escortRules().i("time") - done);
    }
    bool hasRobberiesLeft() {
        beginDay();
        return robbed < escortRules().i("time");
    }
    // Returns by how much the reward is multiplied: 2 if an activity doubles it now, or has doubled it when the escort
    // ended. Resets the stored `rate`, which is valid for one reward only.
    int32_t takeRate(EscortEnding ending) {
        int32_t rateAtEnd = rate;
        rate = 1;
        return std::max(rateAtEnd, currentRate(role, ending));
    }
    void begin();
    void end(EscortEnd how);
    // Gives the player what is left of a robbed cart.
    void claimRest();
    // Tells the player that he has lost his cart. `news` are the further fields of the message escortEnded. The player
    // also gets the text `letter` by mail if he is offline, or if the cart was too slow, because the client shows
    // nothing then.
    template <class... T> void tellLoss(const std::string& letter, EscortEnd how, const T&... news) {
        if (role.gate) role.send(escortEnded, how, news...);
        if (!role.gate || how == tooSlow) role.get<Mailbox>().send({.title = "押镖", .text = letter});
    }
    void removeCart();
    void tellPlace();
    void refundLostCart();

    Role& role;
    int32_t day = 0, done = 0, refreshed = 0;  // the date, and the escorts and the changes of the offered cart then
    int32_t missed = 0;                        // escorts that the player has left out yesterday
    int32_t robbed = 0;                        // carts of other players that he has robbed today
    int32_t quality = 0;                       // of the offered cart, from 0 to 4
    int32_t running = 0;                       // the quality of the cart that he escorts or has escorted last
    int32_t isInsured = 0;                     // he gets the whole reward if the cart is robbed, but less if it isn't
    int32_t times = 1;                         // the multiple of the reward for which he has paid
    int32_t began = 0, safeUntil = 0;          // seconds: when the escort began, and until when nobody can rob the cart
    int32_t ingots = 0, vouchers = 0;          // what he has paid to protect it
    int32_t isRobbed = 0;                      // the cart was robbed, and he hasn't claimed the rest of the reward
    int32_t rate = 1;                          // the factor of the hours in which the escort ended
    std::weak_ptr<Thing> cart;
};

// The fields of a cart. They are in a base class of their own, because the class Living needs them when it is created.
struct CartState {
    DartEnters record{};
};

// A cart on its way through the camp. It moves by itself as long as its owner is near.
class Cart : CartState, public Living {
public:
    explicit Cart(Role& owner) : Living(record, speed), keepsOwner_(owner.shared_from_this()), owner_(owner) {
        int32_t cid = firstCart + owner.get<Escorts>().running;
        record.id = owner.server.newId();
        record.cid = cid;
        record.maxhp = table("robot")[cid]["property"][0].i();
        record.hp = record.maxhp;
        record.px = start.x;
        record.py = start.y;
        record.dir = 3;
        record.ownerId = owner.record.id;
        record.lvl = owner.record.lvl;
    }

    void enter(Role& viewer) const override {
        DartEnters appearance = record;
        appearance.name = owner_.record.nickname;
        viewer.send(cartEntered, appearance);
    }
    std::vector<double> strength() const override {
        std::vector<double> attributes;
        for (const Value& value : table("robot")[record.cid]["property"].items()) attributes.push_back(value.d());
        return attributes;
    }
    bool isFairGame(const Player& robber) const override {
        bool isProtected = scene->server.seconds() < owner_.get<Escorts>().safeUntil;
        bool isOwner = &robber.role == &owner_, isBeginner = robber.role.record.lvl <= youngest;
        return !isProtected && !isOwner && !isBeginner && !whyEnough(robber);
    }
    int32_t whyEnough(const Player& robber) const override {
        return robber.role.get<Escorts>().hasRobberiesLeft() ? 0 : noRobberyLeft;
    }
    // Called when the cart was destroyed, which means that it was robbed. The robber gets a part of the reward, and the
    // owner gets a task with which he can claim the rest.
    void fall(Living& killer) override {
        Escorts& escort = owner_.get<Escorts>();
        auto robber = killer.master();  // null if no player has done it
        std::string name = robber ? robber->role.record.nickname : table("robot")[record.cid].s("name");
        if (robber) rewardRobber(robber->role);
        // The empty text is the name of the robber's guild, which the client doesn't show.
        escort.tellLoss("镖车被" + name + "劫走了。保住的那部分奖励，可以在任务里领取。", EscortEnd::Robbed, name,
                        std::string(), escort.running);
        escort.end(EscortEnd::Robbed);
        escort.isRobbed = 1;
        owner_.get<Tasks>().take(robbedEscort);
    }
    // Called again and again while the cart is in the scene. Moves it on, and ends the escort when it has reached the
    // goal. A cart whose owner has given up the task is removed.
    void live() override {
        constexpr int64_t pause = 500, reportPause = 5000;
        Escorts& escort = owner_.get<Escorts>();
        if (!escortTask(owner_)) return scene->leave(*this);
        int64_t now = scene->server.now();
        if (Scene::isNear(cell(), goal, 1)) return escort.end(EscortEnd::Arrived);
        busyUntil = now + pause;  // live() isn't called again before then
        const Player& player = owner_.get<Player>();
        bool isOwnerNear = player.scene == scene && Scene::isNear(cell(), player.cell(), followDistance);
        if (isOwnerNear) goOn();
        if (now >= nextReport_) {
            nextReport_ = now + reportPause;
            escort.tellPlace();
        }
    }

private:
    static constexpr int16_t speed = 90;

    // Gives the robber his part of the reward, unless he has already robbed as many carts today as he may.
    void rewardRobber(Role& robber) {
        Escorts& robberState = robber.get<Escorts>();
        if (!robberState.hasRobberiesLeft()) return;
        int32_t quality = owner_.get<Escorts>().running;
        CartAward loot = awardOf(quality, robbersShare());
        robber.get<Bag>().reward(loot.items, loot.counts);
        ++robberState.robbed;
        robber.send(escortEnded, EscortEnd::Robbery, owner_.record.nickname, robberState.robbed, quality);
    }
    // Moves up to three cells towards the goal.
    void goOn() {
        constexpr size_t cells = 3;
        AStar way(scene->grid);
        way.findPath(cell(), goal);
        auto last = way.path.begin() + std::min(cells + 1, way.path.size());
        scene->walk(*this, std::vector<Cell>(way.path.begin() + 1, last));
    }

    const std::shared_ptr<Role> keepsOwner_;  // so that `owner_` stays valid if the character is deleted
    Role& owner_;
    int64_t nextReport_ = 0;  // when the client is told the place of the cart again
};

// Begins an escort with the cart that was offered: resets the state of the previous escort, creates the cart, and sets
// the timer that ends the escort if the cart is too slow. If the previous cart was robbed, the player first gets the
// rest of its reward.
void Escorts::begin() {
    auto scene = role.server.world.scene(MAP_CAMP);
    if (!scene) throw Refused{notAllowed};
    if (isRobbed) claimRest();
    running = quality;
    quality = 0;
    isInsured = 0;
    safeUntil = 0;
    times = 1;
    rate = 1;
    began = role.server.seconds();
    ingots = 0;
    vouchers = 0;
    ++done;
    Cart& newCart = scene->add<Cart>(role);
    cart = newCart.weak_from_this();
    int64_t timeLimit = escortRules().i("failed_time") * 1000ll;
    role.server.after(timeLimit, role, newCart, [](Role& role, Cart&) { role.get<Escorts>().end(tooSlow); });
    role.record.dartState = 1;  // others see that the player is escorting a cart
    role.send(cartStateChanged, 1, 0);
}

void Escorts::claimRest() {
    isRobbed = 0;
    role.get<Tasks>().giveUp(robbedEscort);
    double share = isInsured ? 1 : 1 - robbersShare();
    double factor = share * takeRate(RobbedHours) * times;
    times = 1;
    CartAward rest = awardOf(running, factor);
    role.get<Bag>().reward(rest.items, rest.counts);
}

void Escorts::removeCart() {
    role.record.dartState = 0;
    if (auto thing = cart.lock(); thing && thing->scene) thing->scene->leave(*thing);
}

// Tells the client where the cart is, because its owner may be in another scene.
void Escorts::tellPlace() {
    if (auto thing = cart.lock(); thing && thing->scene)
        role.send(newCartPlace, DartPlace{thing->id, 1, thing->scene->id, thing->px, thing->py, began});
}

// Ends the escort and removes the cart. After the arrival the player keeps the task, because he claims the reward with
// it. If he has lost the cart, the task is removed.
void Escorts::end(EscortEnd how) {
    bool hasArrived = how == EscortEnd::Arrived;
    rate = currentRate(role, hasArrived ? ArrivedHours : RobbedHours);
    if (hasArrived) {
        did(role, Deed::Escorted, MAP_CAMP);  // this completes the task
        role.send(escortEnded, how);
    } else {
        role.get<Tasks>().giveUp(ownEscort);
        if (how == tooSlow) tellLoss("镖车没能按时送到。", how);
    }
    removeCart();
}

// Carts aren't saved. So a player whose cart was lost with the end of the server can escort the same one again, and
// gets back what he has paid for its protection.
void Escorts::refundLostCart() {
    auto task = escortTask(role);
    bool isEscorting = task && task->state == TaskTrackItemVO::ACCEPTED;
    if (!isEscorting || !cart.expired()) return;
    bool hasBegunToday = began >= Server::startOf(day);
    if (hasBegunToday) --done;
    quality = running;
    int32_t paidIngots = std::exchange(ingots, 0), paidVouchers = std::exchange(vouchers, 0);
    role.get<Bag>().give(ingot, paidIngots, Came::Back);
    role.get<Bag>().give(ItemConst::YBjuan, paidVouchers, Came::Back);
    role.get<Tasks>().giveUp(ownEscort);
    removeCart();
    role.get<Mailbox>().send({.title = "押镖", .text = "镖车没能走完。这一趟不计入次数，可以重新押镖。"});
}

// How many escorts the player has left out yesterday. He can still get their rewards.
int32_t missedEscorts(Role& role) {
    auto& escort = role.get<Escorts>();
    escort.beginDay();
    bool isLevelReached = role.record.lvl >= escortRules().i("level");
    return isLevelReached ? escort.missed : 0;
}
const OnMissed missed(Missed::Escort, {missedEscorts});

// Keeps the cart and the client up to date: when the player enters a scene, a cart that was lost with the end of the
// server is refunded. After a login the client is told where the cart is. When the player gives up the task, the cart
// is removed.
const OnDeed updateCart([](Role& role, Deed deed, int32_t what, int32_t) {
    auto& escort = role.get<Escorts>();
    if (deed == Deed::Entered) escort.refundLostCart();
    if (deed == Deed::Returned) escort.tellPlace();
    bool hasGivenUpTask = deed == Deed::Asked && what == Events::S_quitPrestigeTask.id;
    if (hasGivenUpTask && !escortTask(role)) escort.removeCart();
});

// Shows the offered cart and how many escorts are left today. The escort begins when the player accepts the task.
const OnCommand offer(beginEscort, [](Role& role, int32_t) {
    auto& escort = role.get<Escorts>();
    return Escort{ownEscort, escort.escortsLeft(), escort.refreshed, escort.quality};
});

// Tries to get a better cart, and returns its quality. The cart never becomes worse. Some attempts a day are free.
const OnCommand refresh(refreshEscort, [](Role& role) {
    auto& escort = role.get<Escorts>();
    escort.beginDay();
    if (escort.quality == qualities - 1) throw Refused{alreadyBest};
    const Value& price = escortRules()["refresh_gold"];
    bool isFree = escort.refreshed < escortRules().i("refresh_free");
    if (!isFree) role.get<Bag>().spend(price[0].i(), price[1].i());
    ++escort.refreshed;
    std::discrete_distribution<int32_t> randomQuality{{4, 3, 2, 1, .5}};  // better carts are drawn less often
    escort.quality = std::max(escort.quality, randomQuality(lots()));
    return escort.quality;
});

const OnCommand state(askEscort, [](Role& role) {
    auto& escort = role.get<Escorts>();
    return EscortState{escort.running, escort.safeUntil, escort.isInsured};
});

// Protects the cart for a minute, for a price in ingots. The player can also pay with vouchers. How much he has paid of
// each is stored, so that it can be refunded if the cart is lost with the end of the server.
const OnCommand protect(Events::s_wudidart, [](Role& role) {
    auto& escort = role.get<Escorts>();
    const Value& price = escortRules()["wudi_gold"];
    int32_t currency = price[0].i(), amount = price[1].i();
    if (escort.cart.expired()) throw Refused{notAllowed};
    auto vouchers = static_cast<int32_t>(role.get<Bag>().vouchersFor(amount));
    role.get<Bag>().spend(currency, amount);
    escort.ingots += amount - vouchers;
    escort.vouchers += vouchers;
    escort.safeUntil = role.server.seconds() + protectionSeconds;
});

// Insures the cart. The player gets the whole reward if it is robbed, but only a part if it arrives.
const OnCommand insure(Events::s_baoxiandart, [](Role& role) {
    auto& escort = role.get<Escorts>();
    if (escort.cart.expired() || escort.isInsured) throw Refused{notAllowed};
    escort.isInsured = 1;
});

// True if the player has a valid month card. It gives him a buff for that time.
bool hasMonthCard(Role& role) {
    int32_t cardState = table("VIP")["vip_month"][1].i("buff_id");
    return role.get<Player>().states.contains(cardState);
}

// True if the player can choose now how often he gets the reward in addition. After the arrival of the cart he can do
// so once, before he claims the reward. For a robbed cart he can also choose 0, which only claims the rest of the
// reward.
bool canMultiply(const Role& role, const Escorts& escort, int32_t extraTimes) {
    constexpr int32_t mostExtraTimes = 2;
    if (extraTimes > mostExtraTimes) return false;
    if (escort.isRobbed) return extraTimes >= 0;
    auto task = escortTask(role);
    bool hasArrived = task && task->state == TaskTrackItemVO::DELIVER;
    bool hasChosen = escort.times != 1;
    return hasArrived && !hasChosen && extraTimes >= 1;
}

// The player pays ingots to get the reward `extraTimes` times in addition. The rest of a robbed cart's reward is given
// at once. With a month card the player can double it for free.
const OnCommand multiplyReward(Events::s_awarddart, [](Role& role, int32_t extraTimes) {
    auto& escort = role.get<Escorts>();
    if (!canMultiply(role, escort, extraTimes)) throw Refused{notAllowed};
    bool isFreeWithCard = extraTimes == 1 && escort.isRobbed && hasMonthCard(role);
    bool isFree = extraTimes == 0 || isFreeWithCard;
    if (!isFree) role.get<Bag>().spend(ingot, escortRules()["rate_gold"][extraTimes - 1].i());
    escort.times = extraTimes + 1;
    if (escort.isRobbed) escort.claimRest();
});

// Gives the player the reward for a cart that has arrived. If it was insured, he gets only a part.
void claimReward(Role& role) {
    auto& escort = role.get<Escorts>();
    double share = escort.isInsured ? escortRules().d("baoxian_get") / 100 : 1;
    share *= escort.takeRate(ArrivedHours);
    double factor = escort.times * share;
    escort.times = 1;
    CartAward award = awardOn(role.server.day(), escort.running, factor);
    role.get<Bag>().reward(award.items, award.counts);
}

// Runs when the player accepts the task of an escort, and again, with `isDone`, when he claims its reward. Throws
// Refused if he can't accept it.
const OnTask acceptOrClaim(TaskTrackItemVO::T_chargeDart, [](Role& role, int32_t task, bool isDone) {
    if (isDone) return claimReward(role);
    auto& escort = role.get<Escorts>();
    bool isLevelReached = role.record.lvl >= escortRules().i("level");
    if (task != ownEscort || !isLevelReached) throw Refused{notAllowed};
    if (!escort.escortsLeft()) throw Refused{noneLeftToday};
    if (escortTask(role)) throw Refused{alreadyEscorting};
    escort.begin();
});

}  // namespace escorts
