// The lord of the castle is worshipped for experience. The more players take part in a day, the more each one gets.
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

enum Refusal { noneLeft = -2048 };

struct Worships {
    static constexpr const char* saved = "worships";
    explicit Worships(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, done); }
    int32_t& today() {
        if (role.server.updateDay(day)) done = 0;
        return done;
    }
    Role& role;
    int32_t day = 0, done = 0;
};

int32_t participants(Server& server) {
    int32_t count = 0;
    server.accounts.eachRole([&](Role& role) { count += role.get<Worships>().today() > 0; });
    return count;
}

const OnCommand record(askWorship, [](Role& role) {
    WorshipRecord record{.chengZhuID = lordOfCastle(role.server), .allNum = role.get<Worships>().today()};
    if (auto lord = role.server.accounts.findRole(record.chengZhuID)) record.name = lord->record.nickname;
    record.moBaiRenShu = participants(role.server);
    record.beishu = Worship::rate(record.moBaiRenShu);
    return record;
});

const OnCommand worship(Events::S_moBaiChengZhu, [](Role& role, int32_t) {
    int32_t& done = role.get<Worships>().today();
    if (!leftOf(role.server, Worship::hours()[0].i(), Worship::hours()[1].i())) throw Refused{Texts::notBegun};
    if (done >= Worship::mostADay) throw Refused{noneLeft};
    ++done;
    gainExp(role, Worship::experience(role.record.lvl, Worship::rate(participants(role.server))));
});

// On the square around his statue experience comes by itself.
struct Visit {
    static constexpr bool passes = true;
    bool gains = false;
};
void tell(Role& role, bool gains) {
    role.get<Visit>().gains = gains;
    role.send(worshipRateChanged, int32_t{gains}, Worship::rate(participants(role.server)));
}
void stay(Role& role) {
    if (!role.gate || role.record.sceneId != MAP_THRONE) return;
    bool isOn = leftOf(role.server, Worship::hours()[0].i(), Worship::hours()[1].i()) > 0;
    if (role.get<Visit>().gains != isOn) tell(role, isOn);
    else if (isOn) {
        constexpr int32_t byWorship = 19;
        gainExp(role, table("paodian")[role.record.lvl].i("worship_exp") * Worship::rate(participants(role.server)),
                byWorship);
    }
    role.server.after(5000, role, stay);
}
const OnCommand ask(askWorshippedOnes, [](Role& role) {
    if (role.record.sceneId == MAP_THRONE) tell(role, role.get<Visit>().gains);
    return NoAnswer{};
});
const OnDeed arrives([](Role& role, Deed deed, int32_t scene, int32_t) {
    if (deed != Deed::Entered || scene != MAP_THRONE) return;
    role.get<Visit>().gains = false;
    stay(role);
});

}  // namespace worship
