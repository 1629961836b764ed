#include "Bag.h"
#include "combat/offline/messages.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "Server.h"

namespace offline {

using namespace demo;

// When somebody was last here, to a minute.
struct LastSeen : std::enable_shared_from_this<LastSeen> {
    static constexpr const char* saved = "seen";
    explicit LastSeen(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(at); }

    // What he hasn't taken yet waits for him, also when his line breaks meanwhile.
    void comes() {
        if (at) away = std::max(away, role.server.seconds() - at);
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

const OnCommand ask(102701, [](Role& role) {
    role.get<LastSeen>().comes();
    return OfflineHook{role.get<LastSeen>().away, {}};
});
// Whoever asks late has been here all the same.
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) role.get<LastSeen>().comes();
});

// The longer, the better; after the last one's time it stays as it is.
const Value& rowFor(int32_t away) {
    const auto rows = table("offline").fields();
    for (const Value::Field& row : rows)
        if (away <= row.value.i("max_sec")) return row.value;
    return rows.back().value;
}

const OnCommand take(102704, [](Role& role) {
    int32_t away = std::exchange(role.get<LastSeen>().away, 0);
    const Value& row = rowFor(away);
    if (away < row.i("min_sec") || role.record.lvl <= row.i("base_level")) throw Refused{-1};
    gainExp(role, int64_t{role.record.lvl - row.i("base_level")} * row.i("offline_exp"));
    role.get<Bag>().reward(row["award_item"], row["award_num"]);
});

}  // namespace offline
