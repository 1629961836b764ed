// Players worship the best player of each class at his statue, three times a day, and get coins for it.
#include "Bag.h"
#include "features/tasks/messages.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"

namespace admirers {

using namespace demo;

// How often the player has worshipped others today, and how often he was worshipped at all.
struct Admiration {
    static constexpr const char* saved = "admiration";
    explicit Admiration(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, done, received); }
    int32_t& doneToday() {
        if (role.server.updateDay(day)) done = 0;
        return done;
    }
    int32_t timesLeft() {
        constexpr int32_t timesPerDay = 3;
        return std::max(0, timesPerDay - doneToday());
    }
    Role& role;
    int32_t day = 0, done = 0, received = 0;
};

const OnCommand counts(countAdmirers, [](Role& role) {
    auto& admiration = role.get<Admiration>();
    return Admirers{admiration.timesLeft(), admiration.received};
});

const OnCommand worship(worshipPlayer, [](Role& role, int64_t id, int32_t) {
    constexpr int32_t coins = 4, reward = 1000;
    auto worshipped = role.server.accounts.findRole(id);
    if (!worshipped) throw Refused{Texts::conditionsNotMet};
    auto& admiration = role.get<Admiration>();
    if (!admiration.timesLeft()) throw Refused{Texts::noneLeft};
    ++admiration.doneToday();
    ++worshipped->get<Admiration>().received;
    role.get<Bag>().give(coins, reward, Came::Reward);
});

}  // namespace admirers
