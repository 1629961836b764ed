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
    PrayerCounts& today() {
        if (role.server.updateDay(day)) done = {};
        return done;
    }
    Role& role;
    int32_t day = 0;
    PrayerCounts done;
};

const OnCommand counts(Events::qifu_sendalldata, [](Role& role) { return role.get<Prayers>().today(); });

const OnCommand pray(Events::senpraydataup, [](Role& role, Prayer kind) {
    constexpr int32_t coins = 4;
    PrayerCounts& today = role.get<Prayers>().today();
    const Value& row = table("buy_exp")[today.of(kind) + 1];
    bool forMoney = kind == Prayer::Money;
    if (row.isNull() || (!forMoney && kind != Prayer::Experience)) throw Refused{Texts::noneLeft};
    role.get<Bag>().spend(1, row.i(forMoney ? "money_gold" : "lilian_gold"));
    ++(forMoney ? today.moneyNum : today.expNum);
    if (forMoney) role.get<Bag>().give(coins, row.i("money"), Came::Reward);
    else gainExp(role, row.i("lilian"));
});

const OnActivity page(XinHuoDongGanS::qifuId, OnActivity::never);

}  // namespace prayers
