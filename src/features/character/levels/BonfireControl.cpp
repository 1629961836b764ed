// Counts the experience that the player gains at bonfires, and asks the server for gifts that are there for a limited
// time.
#include "features/character/levels/events.h"
#include "features/character/levels/messages.h"
#include "net/BaseControl.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "script/session.h"
#include "world/replication/updates.h"

namespace {

const Refusal bonfire(Never, {askBonfire});

struct BonfireControl : BaseControl {
    BonfireControl() {
        addEvent(Events::slevel_giftTime, [this](int32_t kind, std::optional<int32_t> target) {
            constexpr int32_t hero = 1;
            con.Send(askBonfire, kind, target.value_or(hero));
        });
        reply(askBonfire, [this](int32_t expToday) { add(expToday - guohuoexp); });
    }
    void start() override {
        constexpr Command<int32_t()> askOnlyBonfire{askBonfire.id};
        con.Send(askOnlyBonfire);
        SendEvent(Events::slevel_giftTime, 0, 0);
    }
    void add(int64_t gain) {
        guohuoexp += gain;
        SendEvent(Events::addgouhuoexp, guohuoexp);
    }
    int64_t guohuoexp = 0;  // the experience that the player has gained at bonfires today
};

const OnFight bonfireGain(experienceChanged, [](PlayerData&, int64_t gain, int64_t, int32_t source) {
    constexpr int32_t bonfire = 15;
    if (source == bonfire) session<BonfireControl>().add(gain);
});
const Controller<BonfireControl> bonfireControl;
const OfferAs expToday("GlobalVar.guohuoexp", &BonfireControl::guohuoexp);

}  // namespace
