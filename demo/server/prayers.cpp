// Prayers (祈福): a few times a day the player can buy coins or experience for ingots, at a price that rises each time.
#include "Bag.h"
#include "Deeds.h"
#include "features/welfare/prayer/events.h"
#include "features/welfare/prayer/messages.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"

namespace prayers {

using namespace demo;

struct Prayers {
    static constexpr const char* saved = "prayers";
    explicit Prayers(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, done); }
    // The number of prayers of each kind today.
    PrayerCounts& today() {
        if (role.server.updateDay(day)) done = {};
        return done;
    }
    Role& role;
    int32_t day = 0;
    PrayerCounts done;
};

const OnCommand counts(Events::qifu_sendalldata, [](Role& role) { return role.get<Prayers>().today(); });

// Prays for coins or for experience. The table "buy_exp" has a row for each prayer of a day, with its price and with
// what it gives.
const OnCommand pray(Events::senpraydataup, [](Role& role, Prayer kind) {
    constexpr int32_t ingots = 1, coins = 4;
    bool isForMoney = kind == Prayer::Money;
    if (!isForMoney && kind != Prayer::Experience) throw Refused{Texts::noneLeft};
    PrayerCounts& today = role.get<Prayers>().today();
    const Value& nextPrayer = table("buy_exp")[today.of(kind) + 1];
    if (nextPrayer.isNull()) throw Refused{Texts::noneLeft};
    role.get<Bag>().spend(ingots, nextPrayer.i(isForMoney ? "money_gold" : "lilian_gold"));
    if (isForMoney) {
        ++today.moneyNum;
        role.get<Bag>().give(coins, nextPrayer.i("money"), Came::Reward);
    } else {
        ++today.expNum;
        gainExp(role, nextPrayer.i("lilian"));
    }
});

const OnActivity page(XinHuoDongGanS::qifuId, OnActivity::never);

}  // namespace prayers
