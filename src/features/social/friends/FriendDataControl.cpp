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

void forgetIn(std::vector<FriendVO>& list, int64_t id) {
    if (auto known = std::ranges::find(list, id, &FriendVO::id); known != list.end()) list.erase(known);
}

}  // namespace

FriendDataControl::FriendDataControl() {
    addEvent(Events::s_friendsAll, [this] {
        con.Send(listFriends);
        con.Send(listFoes);
        con.Send(listBlocked);
        con.Send(Events::s_friendsend);
    });

    reply(listFriends, *this, &FriendDataControl::listCame<FriendVO::Friend>);
    reply(listFoes, *this, &FriendDataControl::listCame<FriendVO::Blacklist>);
    reply(listBlocked, *this, &FriendDataControl::listCame<FriendVO::Confidant>);
    reply(Events::s_addfriend, [] { Alert("已发送好友请求"); });
    reply(Events::s_addblack, *this, &FriendDataControl::blackened);
    reply(Events::s_friendsend, [this](const std::vector<FriendVO>& all) {
        yaoQingList = all;
        SendEvent(Events::friendsenddaata, all);
    });
    reply(Events::s_addfriend_name, [] { Alert("请求已发送"); });
    reply({Events::s_delfriend, Events::s_delblack, Events::s_friendaddinfo}, [] { SendEvent(Events::s_friendsAll); });
    reply(friendAsked, [](int32_t kind, const std::string& name) {
        std::string text = language(10185);
        std::vector<std::string_view> notices = split(text, ',');
        if (kind >= 0 && static_cast<size_t>(kind) < notices.size())
            Alert(fillIn(std::string(notices[kind]), {Html(name).markup}));
        SendEvent(Events::s_friendsAll);
    });
    reply(friendsChanged, [] { SendEvent(Events::s_friendsend); });  // who it is, only the list says
}

void FriendDataControl::replace(FriendVO::List which, const std::vector<FriendVO>& all) {
    lists_[which] = all;
    if (which == FriendVO::Friend)
        for (const FriendVO& other : all) forgetIn(lists_[FriendVO::Blacklist], other.id);
    changed(which);
}

void FriendDataControl::blackened(const FriendVO& other) {
    auto& blacklist = lists_[FriendVO::Blacklist];
    if (any(blacklist, [&](const FriendVO& known) { return known.id == other.id; })) return;
    blacklist.push_back(other);
    forgetIn(lists_[FriendVO::Friend], other.id);
    changed(FriendVO::Blacklist);
}

// Who isn't there stands last.
void FriendDataControl::changed(FriendVO::List which) {
    for (FriendVO& other : lists_[which]) other.priority = which;
    std::ranges::stable_sort(lists_[which], std::greater(),
                             [](const FriendVO& other) { return std::to_string(other.line); });
    SendEvent(Events::friendupdate);
}

void FriendDataControl::renamed(int64_t id, const std::string& name) {
    for (auto which : {FriendVO::Friend, FriendVO::Confidant, FriendVO::Blacklist})
        if (auto* known = findIn(lists_[which], id, &FriendVO::id)) {
            known->name = name;
            changed(which);
        }
}

static const Controller<FriendDataControl> friendDataControl;
static const Calling toRequests(1, [] { return Calling::by(session<FriendDataControl>().yaoQingList); });
static const OnInfo newName(3, [](int64_t id, const std::string& name) {
    session<FriendDataControl>().renamed(id, name);
});
static const Answer unheard(Hooks::isInBlacklist, [](const std::string& name) {
    const auto& blacklist = session<FriendDataControl>().getAllData()[2];
    return any(blacklist, [&](const FriendVO& other) { return other.name == name; });
});

static const Answer friendly(Hooks::isFriend, [](int64_t player) {
    return findIn(session<FriendDataControl>().getAllData()[FriendVO::Friend], player, &FriendVO::id) != nullptr;
});

static const Offer<&FriendDataControl::yaoQingList> invited;
template <FriendVO::List which> static auto listOf() {
    return Told{[] { return session<FriendDataControl>().getAllData()[which]; }};
}
static const OfferAs friendLists[] = {{"FriendDataControl.getAllData",
                                       [] {
                                           const auto& lists = session<FriendDataControl>().getAllData();
                                           return std::vector(lists.begin(), lists.end());
                                       }},
                                      {"FriendDataControl.friendList", listOf<FriendVO::Friend>()},
                                      {"FriendDataControl.ConfidantList", listOf<FriendVO::Confidant>()},
                                      {"FriendDataControl.blackList", listOf<FriendVO::Blacklist>()}};
