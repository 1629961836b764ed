// Trading between two players: each puts items on the table, and when both have agreed the items change hands.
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

// Texts of refusals.
constexpr int32_t partnerOffline = -1501, tooFarAway = -2362, noLongerPossible = -1, blocked = -2353,
                  partnerIsTrading = -2359, changedMeanwhile = -2360, itemIsBound = 10227, partnersBagIsFull = -2361,
                  tableIsFull = -2363;
constexpr int32_t mostItems = 10;
constexpr int32_t farthest = 8;  // cells between the two players

// The trade of one player with another. The offered items stay in his bag until both players have agreed.
struct Trade {
    static constexpr bool passes = true;
    Shared<int64_t> asking;  // the player who has asked him for a trade and waits for his answer; 0 for nobody
    int64_t askedAt = 0;     // when that was, by Server::now()
    int64_t partner = 0;     // the player with whom he trades; 0 for nobody
    Shared<std::map<int32_t, ItemRecord>> offers;  // by their places on the table, as they were when he offered them
    bool agrees = false;
    int64_t changedAt = 0;  // when an offer of either player changed last, by Server::now()
};

TradePartner nameOf(const Role& role) { return {role.record.id, role.record.nickname}; }

// The player with this id. The command is refused if he is offline, or if it is the player who has sent it.
Maybe<Role> mustBeOnline(Role& role, int64_t id) {
    auto other = role.server.accounts.findRole(id);
    if (!other || !other->gate || other == &role) throw Refused{partnerOffline};
    return other;
}

// The player's trading partner, or null. Both must have each other as partners, because one of them may have left or
// begun a trade with somebody else.
Maybe<Role> tradingWith(Role& role) {
    auto other = role.server.accounts.findRole(role.get<Trade>().partner);
    return other && other->gate && other->get<Trade>().partner == role.record.id ? other : nullptr;
}
Maybe<Role> partnerOf(Role& role) {
    auto other = tradingWith(role);
    return other ? other : throw Refused{noLongerPossible};
}

// Ends the trade of a player. If another player has asked him for a trade in the meantime, he can still answer.
void resetTrade(Role& role) {
    role.get<Trade>() = {.asking = role.get<Trade>().asking, .askedAt = role.get<Trade>().askedAt};
}

void mustBeNear(Role& role, Role& other) {
    Player &me = role.get<Player>(), &him = other.get<Player>();
    if (!me.scene || me.scene != him.scene || !Scene::isNear(me.cell(), him.cell(), farthest))
        throw Refused{tooFarAway};
}

// Whether a third player, other than `by`, has asked the player for a trade and waits for his answer. He can answer for
// 30 seconds.
bool isAskedByAnother(Role& role, const Role& by) {
    constexpr int64_t timeToAnswer = 30'000;
    const Trade& trade = role.get<Trade>();
    auto asker = role.server.accounts.findRole(*trade.asking);
    bool isWaiting = asker && asker->gate && role.server.now() < trade.askedAt + timeToAnswer;
    return isWaiting && &*asker != &by;
}

// Asks another player for a trade.
const OnCommand ask(Events::s_jiaoyi, [](Role& role, int64_t id) {
    auto other = mustBeOnline(role, id);
    mustBeNear(role, *other);
    bool acceptsTrades = other->gate->account->settings.deal;
    if (blocks(*other, role) || !acceptsTrades) throw Refused{blocked};
    if (tradingWith(role) || tradingWith(*other) || isAskedByAnother(*other, role)) throw Refused{partnerIsTrading};
    Trade& trade = other->get<Trade>();
    // If this question replaces one of a third player, the other player may just be answering the old question. by()
    // stores when it was replaced, so that his answer is refused unless he has seen the new one.
    bool isReplaced = *trade.asking && *trade.asking != role.record.id;
    if (isReplaced) trade.asking.by(role) = role.record.id;
    else trade.asking = role.record.id;
    trade.askedAt = role.server.now();
    other->send(tradeRequested, nameOf(role));
    return nameOf(*other);
});

void beginTrade(Role& role, Role& other) {
    mustBeNear(role, other);
    if (tradingWith(role) || tradingWith(other)) throw Refused{partnerIsTrading};
    resetTrade(role);
    resetTrade(other);
    role.get<Trade>().partner = other.record.id;
    other.get<Trade>().partner = role.record.id;
}
// Answers another player who has asked for a trade. `refused` is 0 for yes and 1 for no. For a yes the other player
// must still be online, for a no he needn't be.
const OnCommand answer(answerTrade, [](Role& role, int32_t refused) {
    const auto& asking = role.get<Trade>().asking;
    auto other = role.server.accounts.findRole(*asking);
    if (!other || !refused) other = mustBeOnline(role, *asking);
    if (!refused) {
        asking.mustBeSeenBy(role);
        beginTrade(role, *other);
    }
    role.get<Trade>().asking = {};
    other->send(tradeAnswered, TradeAnswer{refused, nameOf(role)});
    return TradeAnswer{refused, nameOf(*other)};
});

// After a change of an offer both players have to agree again.
void withdrawConsent(Role& role, Role& other) {
    for (Role* trader : {&role, &other}) {
        trader->get<Trade>().agrees = false;
        trader->get<Trade>().changedAt = role.server.now();
    }
}

// Checks that the player can offer so many pieces of an item, and returns the item with this count.
ItemRecord offerable(Role& role, int32_t seq, int32_t count) {
    ItemRecord item = role.get<Bag>().at(seq);
    const auto& offers = *role.get<Trade>().offers;
    bool isOffered = std::ranges::any_of(offers, [&](const auto& offer) { return offer.second.seq == seq; });
    bool isInBag = SequenceUtil::GetType(seq) == SequenceUtil::sBag;
    bool hasCount = count >= 1 && count <= item.counts;
    if (!isInBag || isOffered || !hasCount) throw Refused{noLongerPossible};
    if (item.bind) throw Refused{itemIsBound};
    item.counts = count;
    return item;
}
// Puts an item on the table, where both clients show it: each of them on its own side or on the partner's side.
const OnCommand offer(offerInTrade, [](Role& role, const SlotCount& wanted) {
    auto other = partnerOf(role);
    Trade& trade = role.get<Trade>();
    ItemRecord item = offerable(role, usualSlot(role, wanted.id), wanted.counts);
    int32_t place = 1;
    while (trade.offers->contains(place)) ++place;
    if (place > mostItems) throw Refused{tableIsFull};
    trade.offers.by(role)[place] = item;
    withdrawConsent(role, *other);
    for (auto [viewer, side] : {std::pair(&role, SequenceUtil::sTrading), {&*other, SequenceUtil::sOtherTrading}}) {
        item.seq = side + place;
        viewer->send(gotItems, ItemsCame{Came::Silent, {{item, item.counts}}});
        tellInfused(*viewer, {item});
    }
});

const OnCommand takeBack(takeBackFromTrade, [](Role& role, int32_t seq) {
    auto other = partnerOf(role);
    int32_t slot = seq - SequenceUtil::sTrading;
    auto& offers = role.get<Trade>().offers;
    if (!offers->contains(slot)) throw Refused{noLongerPossible};
    int32_t count = offers->at(slot).counts;
    offers.by(role).erase(slot);
    withdrawConsent(role, *other);
    role.send(lostItems, std::vector<WentItem>{{seq, count, Went::Silent}});
    other->send(lostItems, std::vector<WentItem>{{SequenceUtil::sOtherTrading + slot, count, Went::Silent}});
});

// The items that the player has offered. The trade is refused if one of them isn't in his bag any more, has changed
// since he offered it, or has expired.
std::vector<ItemRecord> offeredItems(Role& role) {
    std::vector<ItemRecord> items;
    for (const auto& [place, offer] : *role.get<Trade>().offers) {
        ItemRecord item = role.get<Bag>().at(offer.seq);
        bool hasExpired = keepsUntil(item) <= role.server.seconds();
        if (item.counts < offer.counts || hasExpired) throw Refused{noLongerPossible};
        item.counts = offer.counts;
        if (stateOf(item) != stateOf(offer)) throw Refused{noLongerPossible};
        items.push_back(item);
    }
    return items;
}

// Whether the player's bag has room for the items that he gets. Items that he gives away completely free their slots.
bool hasRoom(Role& role, const std::vector<ItemRecord>& gives, const std::vector<ItemRecord>& gets) {
    const Bag& bag = role.get<Bag>();
    auto freesSlot = [&](const ItemRecord& item) { return bag.at(item.seq).counts == item.counts; };
    auto freedSlots = std::ranges::count_if(gives, freesSlot);
    return bag.hasRoom(static_cast<int32_t>(std::ssize(gets) - freedSlots));
}

// Gives each player the items of the other one. If a bag has no room, both players are told whose bag it is.
void exchange(Role& role, Role& other) {
    std::vector<ItemRecord> ownItems = offeredItems(role), othersItems = offeredItems(other);
    bool hasOwnRoom = hasRoom(role, ownItems, othersItems);
    bool hasOtherRoom = hasRoom(other, othersItems, ownItems);
    if (!hasOwnRoom || !hasOtherRoom) {
        // The other player has sent no command that could be refused now. So he gets the message tradeLocked with the
        // result 1, for which his client shows the text as well.
        int32_t textForOther = hasOwnRoom ? Texts::bagFull : partnersBagIsFull;
        other.gate->send(Message{{tradeLocked.id, 0, 1, 0, 0, textForOther}});
        throw Refused{hasOwnRoom ? partnersBagIsFull : Texts::bagFull};
    }
    auto take = [](Role& from, const std::vector<ItemRecord>& items) {
        for (const ItemRecord& item : items) from.get<Bag>().take(item.seq, item.counts, Went::Traded);
    };
    take(role, ownItems);
    take(other, othersItems);
    for (const ItemRecord& item : ownItems) other.get<Bag>().give(item, Came::Traded);
    for (const ItemRecord& item : othersItems) role.get<Bag>().give(item, Came::Traded);
}

// Agrees to the offers. When the second player agrees, the trade is carried out. A player can only agree if his client
// has shown the partner's latest offer, and at the earliest one second after the last change.
const OnCommand agree(Events::tradingMsg, [](Role& role) {
    constexpr int64_t timeToLook = 1000;
    checkSecondPassword(role);
    auto other = partnerOf(role);
    if (role.server.now() < role.get<Trade>().changedAt + timeToLook) throw Refused{changedMeanwhile};
    other->get<Trade>().offers.mustBeSeenBy(role);
    bool haveBothAgreed = other->get<Trade>().agrees;
    if (haveBothAgreed) exchange(role, *other);
    role.get<Trade>().agrees = true;
    other->send(tradeLocked);
    if (!haveBothAgreed) return;
    for (Role* trader : {&role, &*other}) {
        trader->send(tradeCompleted);
        resetTrade(*trader);
    }
});

void cancel(Role& role) {
    auto other = tradingWith(role);
    resetTrade(role);
    if (other) {
        resetTrade(*other);
        other->send(tradeCancelled);
    }
}
const OnCommand stop(Events::Cancel_Trading, [](Role& role) { cancel(role); });
// A trade ends when one of the players loses his connection. It also ends when he comes back with a new client before
// the server has noticed that the old connection is lost, because the new client doesn't show the offers.
const OnDeed gone([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Lost || deed == Deed::Returned) cancel(role);
});

}  // namespace trading
