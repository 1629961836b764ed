#include "Bag.h"
#include "Deeds.h"
#include "features/items/bag/messages.h"
#include "features/mall/trade/events.h"
#include "features/mall/trade/messages.h"
#include "gamedata/SequenceUtil.h"
#include "Infusion.h"
#include "OnCommand.h"
#include "Scene.h"
#include "screens/texts.h"
#include "screens/widgets/events.h"
#include "SecondPasswords.h"
#include "Server.h"
#include "Shared.h"
#include "Team.h"

namespace trading {

using namespace demo;

constexpr int32_t partnerOffline = -1501, tooFar = -2362, notHere = -1, blocked = -2353, partnerTrading = -2359,
                  changedMeanwhile = -2360, bound = 10227, otherFull = -2361, tableFull = -2363;
constexpr int32_t most = 10, farthest = 8;

// What somebody has put in. Nothing leaves his bag before both agree.
struct Trade {
    static constexpr bool passes = true;
    Shared<int64_t> asking;  // who waits for his answer, and since when
    int64_t asked = 0, partner = 0;
    Shared<std::map<int32_t, ItemRecord>> offers;  // as the partner was shown them
    bool agrees = false;
    int64_t changed = 0;  // when one of the two has changed his offer last
};

TradePartner nameOf(const Role& role) { return {role.record.id, role.record.nickname}; }

Maybe<Role> playing(Role& role, int64_t id) {
    auto other = role.server.accounts.findRole(id);
    if (!other || !other->gate || other == &role) throw Refused{partnerOffline};
    return other;
}

// Two trade with each other, or nobody does: one may have left, or begun anew with somebody else.
Maybe<Role> tradingWith(Role& role) {
    auto other = role.server.accounts.findRole(role.get<Trade>().partner);
    return other && other->gate && other->get<Trade>().partner == role.record.id ? other : nullptr;
}
Maybe<Role> partnerOf(Role& role) {
    auto other = tradingWith(role);
    return other ? other : throw Refused{notHere};
}

// Who wants to trade with him still waits for his answer.
void reset(Role& role) { role.get<Trade>() = {.asking = role.get<Trade>().asking, .asked = role.get<Trade>().asked}; }

void mustBeNear(Role& role, Role& other) {
    Player &me = role.get<Player>(), &him = other.get<Player>();
    if (!me.scene || me.scene != him.scene || !Scene::isNear(me.cell(), him.cell(), farthest)) throw Refused{tooFar};
}

// Who has asked first has his answer first, but for who says nothing.
bool isAskedByAnother(Role& role, const Role& by) {
    constexpr int64_t longest = 30'000;
    const Trade& trade = role.get<Trade>();
    auto other = role.server.accounts.findRole(*trade.asking);
    return other && other->gate && &*other != &by && role.server.now() < trade.asked + longest;
}

const OnCommand ask(Events::s_jiaoyi, [](Role& role, int64_t id) {
    auto other = playing(role, id);
    mustBeNear(role, *other);
    if (blocks(*other, role) || !other->gate->account->settings.deal) throw Refused{blocked};
    if (tradingWith(role) || tradingWith(*other) || isAskedByAnother(*other, role)) throw Refused{partnerTrading};
    Trade& trade = other->get<Trade>();
    bool isInstead = *trade.asking && *trade.asking != role.record.id;  // a yes to that one may be under way
    if (isInstead) trade.asking.by(role) = role.record.id;
    else trade.asking = role.record.id;
    trade.asked = role.server.now();
    other->send(tradeBegan, nameOf(role));
    return nameOf(*other);
});

const OnCommand answer(answerTrade, [](Role& role, int32_t refused) {
    const auto& asking = role.get<Trade>().asking;
    auto other = role.server.accounts.findRole(*asking);
    if (!other || !refused) other = playing(role, *asking);  // to somebody who has left one can still say no
    if (!refused) {
        asking.mustBeSeenBy(role);
        mustBeNear(role, *other);
        if (tradingWith(role) || tradingWith(*other)) throw Refused{partnerTrading};
        reset(role);
        reset(*other);
        role.get<Trade>().partner = other->record.id;
        other->get<Trade>().partner = role.record.id;
    }
    role.get<Trade>().asking = {};
    other->send(tradeAsked, TradeAnswer{refused, nameOf(role)});
    return TradeAnswer{refused, nameOf(*other)};
});

void disagree(Role& role, Role& other) {
    for (Role* one : {&role, &other}) {
        one->get<Trade>().agrees = false;
        one->get<Trade>().changed = role.server.now();
    }
}

const OnCommand offer(offerInTrade, [](Role& role, const SlotCount& wanted) {
    auto other = partnerOf(role);
    Trade& trade = role.get<Trade>();
    int32_t seq = usualSlot(role, wanted.id);
    ItemRecord item = role.get<Bag>().at(seq);
    bool isOffered = std::ranges::any_of(*trade.offers, [&](const auto& known) { return known.second.seq == seq; });
    bool isInBag = SequenceUtil::GetType(seq) == SequenceUtil::sBag;
    if (!isInBag || isOffered || wanted.counts < 1 || wanted.counts > item.counts) throw Refused{notHere};
    if (item.bind) throw Refused{bound};
    int32_t slot = 1;
    while (trade.offers->contains(slot)) ++slot;
    if (slot > most) throw Refused{tableFull};
    item.counts = wanted.counts;
    trade.offers.by(role)[slot] = item;
    disagree(role, *other);
    for (auto [sees, side] : {std::pair(&role, SequenceUtil::sTrading), {&*other, SequenceUtil::sOtherTrading}}) {
        item.seq = side + slot;
        sees->send(gotItems, ItemsCame{Came::Silent, {{item, item.counts}}});
        tellInfused(*sees, {item});
    }
});

const OnCommand takeBack(takeBackFromTrade, [](Role& role, int32_t seq) {
    auto other = partnerOf(role);
    int32_t slot = seq - SequenceUtil::sTrading;
    auto& offers = role.get<Trade>().offers;
    if (!offers->contains(slot)) throw Refused{notHere};
    int32_t count = offers->at(slot).counts;
    offers.by(role).erase(slot);
    disagree(role, *other);
    role.send(lostItems, std::vector<WentItem>{{seq, count, Went::Silent}});
    other->send(lostItems, std::vector<WentItem>{{SequenceUtil::sOtherTrading + slot, count, Went::Silent}});
});

// Nothing changes hands when one of the things was used meanwhile, or another lies in its place.
std::vector<ItemRecord> given(Role& role) {
    std::vector<ItemRecord> all;
    for (const auto& [slot, offer] : *role.get<Trade>().offers) {
        ItemRecord item = role.get<Bag>().at(offer.seq);
        if (item.counts < offer.counts || keepsUntil(item) <= role.server.seconds()) throw Refused{notHere};
        item.counts = offer.counts;
        if (stateOf(item) != stateOf(offer)) throw Refused{notHere};
        all.push_back(item);
    }
    return all;
}

// What he gives away whole makes room for what comes.
bool hasRoom(Role& role, const std::vector<ItemRecord>& gives, const std::vector<ItemRecord>& comes) {
    const Bag& bag = role.get<Bag>();
    auto isWhole = [&](const ItemRecord& item) { return bag.at(item.seq).counts == item.counts; };
    return bag.hasRoom(static_cast<int32_t>(std::ssize(comes) - std::ranges::count_if(gives, isWhole)));
}

// Who agrees last; both read whose bag is full.
void exchange(Role& role, Role& other) {
    std::vector<ItemRecord> own = given(role), others = given(other);
    bool hasOwnRoom = hasRoom(role, own, others);
    if (!hasOwnRoom || !hasRoom(other, others, own)) {
        other.gate->send(Message{{tradeLocked.id, 0, 1, 0, 0, hasOwnRoom ? Texts::bagFull : otherFull}});
        throw Refused{hasOwnRoom ? otherFull : Texts::bagFull};
    }
    auto take = [](Role& from, const std::vector<ItemRecord>& items) {
        for (const ItemRecord& item : items) from.get<Bag>().take(item.seq, item.counts, Went::Traded);
    };
    take(role, own);
    take(other, others);
    for (const ItemRecord& item : own) other.get<Bag>().give(item, Came::Traded);
    for (const ItemRecord& item : others) role.get<Bag>().give(item, Came::Traded);
}

const OnCommand agree(Events::tradingMsg, [](Role& role) {
    checkSecondPassword(role);
    constexpr int64_t toLook = 1000;
    auto other = partnerOf(role);
    if (role.server.now() < role.get<Trade>().changed + toLook) throw Refused{changedMeanwhile};
    other->get<Trade>().offers.mustBeSeenBy(role);
    bool isLast = other->get<Trade>().agrees;
    if (isLast) exchange(role, *other);
    role.get<Trade>().agrees = true;
    other->send(tradeLocked);
    if (!isLast) return;
    for (Role* one : {&role, &*other}) {
        one->send(tradeCompleted);
        reset(*one);
    }
});

void cancel(Role& role) {
    auto other = tradingWith(role);
    reset(role);
    if (other) {
        reset(*other);
        other->send(tradeCancelled);
    }
}
const OnCommand stop(Events::Cancel_Trading, [](Role& role) { cancel(role); });
// His partner learns at once that he is gone. He may also come back before the old line is known to be lost: what he
// agreed to isn't before his eyes any more.
const OnDeed gone([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Lost || deed == Deed::Returned) cancel(role);
});

}  // namespace trading
