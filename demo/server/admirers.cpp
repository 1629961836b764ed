// Players worship the best of each class at his statue, a few times a day.
#include "Bag.h"
#include "features/tasks/messages.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"

namespace admirers {

using namespace demo;

enum Refusal { notYet = -2222 };

struct Admiration {
    static constexpr const char* saved = "admiration";
    explicit Admiration(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, done, received); }
    int32_t& today() {
        if (role.server.updateDay(day)) done = 0;
        return done;
    }
    int32_t left() {
        constexpr int32_t perDay = 3;
        return std::max(0, perDay - today());
    }
    Role& role;
    int32_t day = 0, done = 0, received = 0;
};

const OnCommand counts(countAdmirers, [](Role& role) {
    auto& own = role.get<Admiration>();
    return Admirers{own.left(), own.received};
});

const OnCommand worship(worshipPlayer, [](Role& role, int64_t id, int32_t) {
    constexpr int32_t coins = 4, reward = 1000;
    auto other = role.server.accounts.findRole(id);
    if (!other) throw Refused{notYet};
    auto& own = role.get<Admiration>();
    if (!own.left()) throw Refused{Texts::noneLeft};
    ++own.today();
    ++other->get<Admiration>().received;
    role.get<Bag>().give(coins, reward, Came::Reward);
});

}  // namespace admirers
