// Rewards for the time between two logins (离线奖励): the player gets experience and items.
#include "Bag.h"
#include "combat/offline/messages.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "Mailbox.h"
#include "OnCommand.h"
#include "Server.h"
#include "world/replication/messages.h"

namespace offline {

using namespace demo;

// The table has a row for each length of time. For longer times than the last row's it returns the last row.
const Value& rowFor(int32_t secondsAway) {
    const Value* row = &table("offline");
    for (const Value::Field& field : table("offline").fields()) {
        row = &field.value;
        if (secondsAway <= row->i("max_sec")) break;
    }
    return *row;
}
// Returns the reward for this time; empty if the player was away too shortly or his level is too low.
std::vector<ItemCount> rewardFor(const Role& role, int32_t secondsAway) {
    constexpr int32_t experience = 5;
    const Value& row = rowFor(secondsAway);
    int32_t levels = role.record.lvl - row.i("base_level");
    if (row.isNull() || secondsAway < row.i("min_sec") || levels <= 0) return {};
    std::vector<ItemCount> reward{{experience, levels * row.i("offline_exp")}};
    for (int i = 0; i < static_cast<int>(row["award_item"].size()); ++i)
        reward.push_back({row["award_item"][i].i(), row["award_num"][i].i()});
    return reward;
}

// When the player was last in the game, and for how long he was away before that.
struct LastSeen : std::enable_shared_from_this<LastSeen> {
    static constexpr const char* saved = "seen";
    explicit LastSeen(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(at, away); }

    // The player has logged in. If there is a new reward for him, and he hasn't taken the previous one yet, the
    // previous one is sent by mail.
    void loggedIn() {
        int32_t secondsAway = at ? role.server.seconds() - at : 0;
        if (!rewardFor(role, secondsAway).empty()) {
            auto previousReward = rewardFor(role, away);
            away = secondsAway;
            if (!previousReward.empty())
                role.get<Mailbox>().send(
                    {.title = "离线奖励", .text = "这是你上次没有领取的离线奖励。", .items = previousReward});
        }
        updateTime();
    }

    Role& role;
    int32_t at = 0;    // the second in which he was last seen, to a minute
    int32_t away = 0;  // the seconds for which he can still take a reward; 0 for none

private:
    // Repeats itself each minute while the player is in the game.
    void updateTime() {
        constexpr int64_t minute = 60000;
        if (!role.gate) return;
        at = role.server.seconds();
        role.server.after(minute, *this, [](LastSeen& seen) { seen.updateTime(); });
    }
};

const OnCommand ask(askOffline, [](Role& role) {
    role.get<LastSeen>().loggedIn();
    return OfflineHook{role.get<LastSeen>().away, {}};
});
// The client may ask for the reward late or not at all, so the login itself counts as well.
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) role.get<LastSeen>().loggedIn();
});

const OnCommand take(takeOfflineGains, [](Role& role) {
    constexpr int32_t nothingToTake = -1;
    int32_t& secondsAway = role.get<LastSeen>().away;
    auto reward = rewardFor(role, secondsAway);
    secondsAway = 0;
    if (reward.empty()) throw Refused{nothingToTake};
    for (const ItemCount& item : reward) role.get<Bag>().give(item.cid, item.count, Came::Reward);
});

}  // namespace offline
