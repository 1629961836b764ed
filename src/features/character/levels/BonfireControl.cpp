// What bonfires bring in a day, and gifts for levels that are there for some time only.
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
            con.Send(askBonfire, kind, target.value_or(1));
        });
        reply(askBonfire, [this](int32_t today) { add(today - guohuoexp); });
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
    int64_t guohuoexp = 0;  // today
};

const OnFight burns(5, [](PlayerData&, int64_t gain, int64_t, int32_t source) {
    constexpr int32_t bonfire = 15;
    if (source == bonfire) session<BonfireControl>().add(gain);
});
const Controller<BonfireControl> bonfireControl;
const OfferAs today("GlobalVar.guohuoexp", &BonfireControl::guohuoexp);

}  // namespace
