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

// The longer, the better; after the last one's time it stays as it is.
const Value& rowFor(int32_t away) {
    const Value* longest = &table("offline");
    for (const Value::Field& row : table("offline").fields()) {
        longest = &row.value;
        if (away <= row.value.i("max_sec")) break;
    }
    return *longest;
}
std::vector<ItemCount> rewardFor(const Role& role, int32_t away) {
    constexpr int32_t experience = 5;
    const Value& row = rowFor(away);
    int32_t levels = role.record.lvl - row.i("base_level");
    if (row.isNull() || away < row.i("min_sec") || levels <= 0) return {};
    std::vector<ItemCount> all{{experience, levels * row.i("offline_exp")}};
    for (int i = 0; i < static_cast<int>(row["award_item"].size()); ++i)
        all.push_back({row["award_item"][i].i(), row["award_num"][i].i()});
    return all;
}

// When somebody was last here, to a minute.
struct LastSeen : std::enable_shared_from_this<LastSeen> {
    static constexpr const char* saved = "seen";
    explicit LastSeen(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(at, away); }

    // What he hasn't taken yet waits for him until the next time that brings something. Then it comes by letter.
    void comes() {
        int32_t last = at ? role.server.seconds() - at : 0;
        if (!rewardFor(role, last).empty()) {
            auto before = rewardFor(role, std::exchange(away, last));
            if (!before.empty())
                role.get<Mailbox>().send(
                    {.title = "离线奖励", .text = "这是你上次没有领取的离线奖励。", .items = before});
        }
        keep();
    }
    void keep() {
        constexpr int64_t minute = 60000;
        if (!role.gate) return;
        at = role.server.seconds();
        role.server.after(minute, *this, [](LastSeen& seen) { seen.keep(); });
    }

    Role& role;
    int32_t at = 0, away = 0;
};

const OnCommand ask(askOffline, [](Role& role) {
    role.get<LastSeen>().comes();
    return OfflineHook{role.get<LastSeen>().away, {}};
});
// Whoever asks late has been here all the same.
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) role.get<LastSeen>().comes();
});

const OnCommand take(takeOfflineGains, [](Role& role) {
    auto reward = rewardFor(role, std::exchange(role.get<LastSeen>().away, 0));
    if (reward.empty()) throw Refused{-1};
    for (const ItemCount& one : reward) role.get<Bag>().give(one.cid, one.count, Came::Reward);
});

}  // namespace offline
