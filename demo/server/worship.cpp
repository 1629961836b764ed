// Worship (膜拜): each day players worship the lord of the castle for experience. The more players take part, the more
// each of them gets.
#include "features/crossserver/worship/worship.h"
#include "Castle.h"
#include "Deeds.h"
#include "features/crossserver/worship/events.h"
#include "features/crossserver/worship/messages.h"
#include "gamedata/Scenes.h"
#include "Hours.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "session/messages.h"
#include "world/replication/messages.h"

namespace worship {

using namespace demo;

enum Refusal { noneLeftToday = -2048 };

struct Worships {
    static constexpr const char* saved = "worships";
    explicit Worships(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, done); }
    // How often the player has worshipped today.
    int32_t& today() {
        if (role.server.updateDay(day)) done = 0;
        return done;
    }
    Role& role;
    int32_t day = 0, done = 0;
};

// How many players have worshipped today.
int32_t participants(Server& server) {
    int32_t count = 0;
    server.accounts.eachRole([&](Role& role) {
        if (role.get<Worships>().today() > 0) ++count;
    });
    return count;
}

const OnCommand record(askWorship, [](Role& role) {
    WorshipRecord record{.chengZhuID = lordOfCastle(role.server), .allNum = role.get<Worships>().today()};
    if (auto lord = role.server.accounts.findRole(record.chengZhuID)) record.name = lord->record.nickname;
    record.moBaiRenShu = participants(role.server);
    record.beishu = Worship::rate(record.moBaiRenShu);
    return record;
});

// Worship is possible in certain hours of the day.
bool isOpen(const Server& server) { return leftOf(server, Worship::hours()[0].i(), Worship::hours()[1].i()) > 0; }
const OnCommand worship(Events::S_moBaiChengZhu, [](Role& role, int32_t) {
    int32_t& worshipsToday = role.get<Worships>().today();
    if (!isOpen(role.server)) throw Refused{Texts::notBegun};
    if (worshipsToday >= Worship::mostADay) throw Refused{noneLeftToday};
    ++worshipsToday;
    gainExp(role, Worship::experience(role.record.lvl, Worship::rate(participants(role.server))));
});

// While worship is possible, a player who stands in the scene of the lord's statue also gains experience every five
// seconds.
struct Visit {
    static constexpr bool passes = true;
    bool gains = false;  // as the client was told last
};
// Tells the client whether the player gains experience by standing there, and by which factor it is multiplied. The
// factor grows with the number of players who have worshipped today.
void tellRate(Role& role, bool gains) {
    role.get<Visit>().gains = gains;
    role.send(worshipRateChanged, int32_t{gains}, Worship::rate(participants(role.server)));
}
// Repeats itself every five seconds as long as the player is in the scene of the statue, and gives him experience while
// worship is possible.
void gainWhileThere(Role& role) {
    constexpr int32_t fromWorship = 19;  // where the experience comes from, for the client
    constexpr int64_t pause = 5000;
    if (!role.gate || role.record.sceneId != MAP_THRONE) return;
    bool isOn = isOpen(role.server);
    if (role.get<Visit>().gains != isOn) tellRate(role, isOn);
    else if (isOn) {
        int32_t experience = table("paodian")[role.record.lvl].i("worship_exp");
        gainExp(role, experience * Worship::rate(participants(role.server)), fromWorship);
    }
    role.server.after(pause, role, gainWhileThere);
}
const OnCommand ask(askWorshippedOnes, [](Role& role) {
    if (role.record.sceneId == MAP_THRONE) tellRate(role, role.get<Visit>().gains);
    return NoAnswer{};
});
const OnDeed arrives([](Role& role, Deed deed, int32_t scene, int32_t) {
    if (deed != Deed::Entered || scene != MAP_THRONE) return;
    role.get<Visit>().gains = false;
    gainWhileThere(role);
});

}  // namespace worship
