#include "BareClient.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "world/entities/AnConst.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/player/Player.h"

namespace {

constexpr int stepTime = 264;  // milliseconds, as a client walks

// Two players on one server. The second one has a client without a screen, which speaks as the real one does.
struct Meeting : Play {
    std::shared_ptr<Client> second;
    Cell at;  // where he is

    void meet() {
        enterGame();
        second = make<Client>();
        second->gate->connected.add(second->then([] {}));
        second->gate->connect("localhost", server->port(demo::Door::Gate));
        until("there is a link", [&] { return second->gate->IsConnect(); });
        ask(100001, EnterRequest{{"second", "k", "1", 1, 0}, 2, "", "94"});
        ask(100002, NewRole{"云中鹤", 2, 1});
        ask(100013, 0);
        second->gate->Send(100014, 1);
        until("he has his record", [&] { return second->came.count(500004); });
        ask(100009);
        auto record = second->read<PlayerRecord>(500004);
        id = record.id, at = {record.px, record.py};
        until("they see each other", [&] { return seen() && second->came.count(800001); });
    }
    template <class... T> void ask(int32_t command, const T&... body) {
        second->came.erase(command + 400000);
        second->gate->Send(command, body...);
        until("there is an answer to " + std::to_string(command), [&] { return second->came.count(command + 400000); });
    }
    // Cell by cell, each when the last step has ended.
    void go(int dx, int dy, int cells) {
        for (; cells; --cells) {
            at = {at.x + dx, at.y + dy};
            second->gate->Send(100101, PlayerGo{250, {{static_cast<int16_t>(at.x), static_cast<int16_t>(at.y)}}});
            seconds(stepTime / 1000.0);
        }
    }
    User* seen() const { return dynamic_cast<User*>(ThingUtil::getThingById(id)); }

    int64_t id = 0;
};

TEST_F(Meeting, TwoPlayersSeeEachOther) {
    meet();
    EXPECT_EQ(seen()->data().nickname, "云中鹤");
    EXPECT_TRUE(seen()->inView);
    auto first = second->read<UserEnters>(800001);
    EXPECT_EQ(first.id, myself().id);
    seconds(1);
    picture("meeting");
    go(1, 0, 3);
    EXPECT_EQ(seen()->Dir(), AnConst::RIGHT);
    picture("meeting_walks");
    go(0, 1, 1);
    seconds(.5);
    EXPECT_EQ(seen()->pathPosition, at);
    EXPECT_EQ(seen()->Dir(), AnConst::DOWN);
    EXPECT_EQ(seen()->Action(), AnConst::STAND);

    Cell to{avatar().pathPosition.x - 1, avatar().pathPosition.y + 2};
    avatar().moveTo(to);
    seconds(2);
    auto moves = second->take<ThingMoves>(800005);
    ASSERT_TRUE(moves);
    EXPECT_EQ(moves->id, myself().id);
    EXPECT_EQ((Cell{moves->pathArr[0].x, moves->pathArr[0].y}), to);

    second->gate->close();
    seconds(1);
    EXPECT_FALSE(seen());
}

}  // namespace
