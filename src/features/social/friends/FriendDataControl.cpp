/*
 * Keeps the three player lists and the pending requests in step with the server, and answers
 * questions about them for hooks and scripts. The event s_friendsAll is the hub: it requests
 * everything again, and each reply replaces its list whole. Changes to the three lists end in
 * showChange, which sorts the list and raises friendupdate, so a screen reads the lists again
 * instead of getting them with the event. Pending requests take a separate path, through
 * yaoQingList and friendsenddaata.
 */
#include "features/social/friends/FriendDataControl.h"

#include "base/HtmlUtil.h"
#include "base/lists.h"
#include "base/text.h"
#include "features/social/friends/events.h"
#include "features/social/friends/messages.h"
#include "gamedata/ErrorUtil.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/panels/rules.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "script/session.h"
#include "world/replication/updates.h"

namespace {

const Refusal friends(Silent, {Events::s_addblack, Events::s_friendsend});

// Erases the first entry with this id and keeps the order of the rest; an absent id changes
// nothing.
void removeFrom(std::vector<FriendVO>& list, int64_t id) {
    auto found = std::ranges::find(list, id, &FriendVO::id);
    if (found != list.end()) list.erase(found);
}

}  // namespace

FriendDataControl::FriendDataControl() {
    addEvent(Events::s_friendsAll, &FriendDataControl::requestAll);
    // The three replies have the same type and don't say which list they hold, so each command is
    // bound to its own instance of replace.
    reply(listFriends, *this, &FriendDataControl::replace<FriendVO::Friend>);
    reply(listBlocked, *this, &FriendDataControl::replace<FriendVO::Blacklist>);
    reply(listFoes, *this, &FriendDataControl::replace<FriendVO::Enemies>);
    // This reply carries the blocked player himself, so the lists are changed in place without
    // another request.
    reply(Events::s_addblack, *this, &FriendDataControl::addToBlacklist);
    // The player has removed somebody from a list, or has answered a request.
    reply({Events::s_delfriend, Events::s_delblack, Events::s_friendaddinfo}, [] { SendEvent(Events::s_friendsAll); });
    listenForRequests();
}

void FriendDataControl::requestAll() {
    con.Send(listFriends);
    con.Send(listBlocked);
    con.Send(listFoes);
    con.Send(Events::s_friendsend);  // the players who want to be friends
}

// Requests of the player to be the friend of others, and requests of other players.
void FriendDataControl::listenForRequests() {
    reply(Events::s_addfriend, [] { Alert("已发送好友请求"); });
    reply(Events::s_addfriend_name, [] { Alert("请求已发送"); });
    reply(friendAsked, [](int32_t kind, const std::string& name) { showAnswer(kind, name); });
    reply(friendsChanged, [] { SendEvent(Events::s_friendsend); });  // the message doesn't contain the new request
    reply(Events::s_friendsend, [this](const std::vector<FriendVO>& players) {
        // Stored before the event goes out, so that handlers which read yaoQingList already find
        // the new requests.
        yaoQingList = players;
        SendEvent(Events::friendsenddaata, players);
    });
}

// Tells the player how somebody has answered his request. `kind` is 0 if he has accepted it, and 1 if he has refused
// it.
void FriendDataControl::showAnswer(int32_t kind, const std::string& name) {
    constexpr int32_t answers = 10185;  // a text for each kind, separated by commas
    std::string texts = language(answers);
    // The parts are views into `texts`, which has to stay alive and unchanged while they are used.
    std::vector<std::string_view> textOfKind = split(texts, ',');
    // A kind without a text, such as 2 when there are two texts, shows no alert, but the lists are
    // still requested.
    if (kind >= 0 && static_cast<size_t>(kind) < textOfKind.size())
        Alert(fillIn(std::string(textOfKind[kind]), {Html(name).markup}));
    SendEvent(Events::s_friendsAll);
}

template <FriendVO::List list> void FriendDataControl::replace(const std::vector<FriendVO>& players) {
    lists_[list] = players;
    // A friend can't stay blocked: whoever is in the new list of friends leaves the local
    // blacklist. This happens before showChange, so its event covers both lists.
    if (list == FriendVO::Friend)
        for (const FriendVO& player : players) removeFrom(lists_[FriendVO::Blacklist], player.id);
    showChange(list);
}

void FriendDataControl::addToBlacklist(const FriendVO& player) {
    auto& blacklist = lists_[FriendVO::Blacklist];
    // A player who is already blocked causes neither a second entry nor an event.
    bool isKnown = findIn(blacklist, player.id, &FriendVO::id) != nullptr;
    if (isKnown) return;
    blacklist.push_back(player);
    // Must precede showChange, because the single event has to find both lists up to date.
    removeFrom(lists_[FriendVO::Friend], player.id);
    showChange(FriendVO::Blacklist);
}

// Sorts the list, so that players who are offline come last, and reports its change.
void FriendDataControl::showChange(FriendVO::List list) {
    // The friends window chooses the actions of a player's menu by this value, so it must match
    // the list that holds him.
    for (FriendVO& player : lists_[list]) player.priority = list;
    // Lines are compared as text in descending order: 9 comes before 12, and 0, which means
    // offline, comes after both. Players on the same line keep their order.
    std::ranges::stable_sort(lists_[list], std::greater(),
                             [](const FriendVO& player) { return std::to_string(player.line); });
    SendEvent(Events::friendupdate);
}

// The same player may be in several lists, so the search goes on after a match, and each list that
// has him raises its own event.
void FriendDataControl::rename(int64_t id, const std::string& name) {
    for (auto list : {FriendVO::Friend, FriendVO::Enemies, FriendVO::Blacklist}) {
        FriendVO* player = findIn(lists_[list], id, &FriendVO::id);
        if (!player) continue;
        // Set before showChange, whose sorting can move another player to the place that this
        // pointer refers to.
        player->name = name;
        showChange(list);
    }
}

static const Controller<FriendDataControl> friendDataControl;
constexpr int32_t requestsButton = 1, nameChanged = 3;
static const Calling toRequests(requestsButton, [] { return Calling::by(session<FriendDataControl>().yaoQingList); });
static const OnInfo newName(nameChanged,
                            [](int64_t id, const std::string& name) { session<FriendDataControl>().rename(id, name); });
// Compares names exactly, so it depends on rename to keep the blacklist current.
static const Answer isBlocked(Hooks::isInBlacklist, [](const std::string& name) {
    const auto& blacklist = session<FriendDataControl>().getAllData()[FriendVO::Blacklist];
    return any(blacklist, [&](const FriendVO& player) { return player.name == name; });
});

static const Answer isFriend(Hooks::isFriend, [](int64_t player) {
    return findIn(session<FriendDataControl>().getAllData()[FriendVO::Friend], player, &FriendVO::id) != nullptr;
});

// For scripts.
static const Offer<&FriendDataControl::yaoQingList> requests;
template <FriendVO::List list> static auto listOf() {
    return Told{[] { return session<FriendDataControl>().getAllData()[list]; }};
}
static const OfferAs friendLists[] = {{"FriendDataControl.getAllData",
                                       [] {
                                           const auto& lists = session<FriendDataControl>().getAllData();
                                           // Copies the fixed array into a vector whose positions
                                           // are still the values of FriendVO::List.
                                           return std::vector(lists.begin(), lists.end());
                                       }},
                                      {"FriendDataControl.friendList", listOf<FriendVO::Friend>()},
                                      {"FriendDataControl.ConfidantList", listOf<FriendVO::Enemies>()},
                                      {"FriendDataControl.blackList", listOf<FriendVO::Blacklist>()}};
