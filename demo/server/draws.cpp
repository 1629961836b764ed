// Wheels, paths and boxes among the activities.
#include "Bag.h"
#include "base/lists.h"
#include "features/draws/wheel/messages.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Recharged.h"
#include "screens/texts.h"
#include "Server.h"

namespace draws {

using namespace demo;

using All = XinHuoDongGanS;

constexpr int32_t ingot = 1, notYet = -3703;

// Tickets win ingots, which are gathered until he takes them out.
struct IngotWheel {
    static constexpr const char* saved = "ingotwheel";
    int32_t pool = 0;
};
const OnSpecial pool(All::WheelTurns, [](Role& role) { return role.get<IngotWheel>().pool; });

void spin(Role& role) {
    Value wheel = activityRow(role, All::ybZhuan);
    role.get<Bag>().spend(wheel.i("get_condition1"), wheel.i("get_condition1_num"));
    auto cell = pick(wheel["award_num"].size());
    int32_t& pool = role.get<IngotWheel>().pool;
    pool += wheel["award_num"][cell].i();
    role.send(wheelWasTurned, WheelDrawn{pool, cell});
}

const OnActivity wheel(
    All::ybZhuan,
    [](Role& role) {
        return XinHuoDong{All::ybZhuan, {}, {{0, 0}, {1, role.get<IngotWheel>().pool ? 1 : 0}}};
    },
    [](Role& role, int32_t row) {
        if (row == 0) return spin(role);
        int32_t& pool = role.get<IngotWheel>().pool;
        if (!pool || role.record.tequanLvl < activityRow(role, All::ybZhuan).i("special_condition"))
            throw Refused{notYet};
        int32_t won = pool;
        takeDue(role, [&] { pool = 0; });
        role.get<Bag>().give(ingot, won, Came::Reward);
    });
const OnDue gathered("元宝转盘", {[](const Role& role, DueList& due) {
                                      int32_t pool = role.get<IngotWheel>().pool;
                                      if (pool && isActivityOn(role, All::ybZhuan)) due.add(0, 0, {{ingot, pool}});
                                  },
                                  [](Role& role, const Due&) { role.get<IngotWheel>().pool = 0; }});

// Ten of the prizes lie there in an order of their own, until he has won all of them, pays for new ones or the time has
// come. That is the same for all such wheels.
struct StarWheels {
    static constexpr const char* saved = "starwheels";
    struct Wheel {
        std::vector<int32_t> cells, won;
        int32_t next = 0;  // second at which they are renewed for nothing
    };
    std::map<int32_t, Wheel> byActivity;
};

int32_t nextStars(const Role& role) {
    constexpr int32_t everySeconds = 4 * 3600;
    return (role.server.seconds() / everySeconds + 1) * everySeconds;
}
const OnSpecial renewal(All::LuckyWheelEnd, [](Role& role) { return nextStars(role); });

StarWheels::Wheel& layOut(Role& role, int32_t id) {
    int32_t next = nextStars(role);
    tellActivitiesLater(role, next - role.server.seconds());
    return role.get<StarWheels>().byActivity[id] = {
               pickSome(activityRow(role, id)["award_items"].size(), 10), {}, next};
}
StarWheels::Wheel& starsOf(Role& role, int32_t id) {
    StarWheels::Wheel& stars = role.get<StarWheels>().byActivity[id];
    bool isOver = role.server.seconds() >= stars.next || stars.won.size() >= stars.cells.size();
    return isOver ? layOut(role, id) : stars;
}

void drawStar(Role& role, int32_t id) {
    Value row = activityRow(role, id);
    StarWheels::Wheel& stars = starsOf(role, id);
    std::vector<int32_t> left;
    for (int32_t prize : stars.cells)
        if (!std::ranges::count(stars.won, prize)) left.push_back(prize);
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    role.get<Bag>().spend(ingot, row["consume_num"][0].i() + row.i("get_condition1_num") * std::ssize(stars.won));
    int32_t prize = left[pick(left.size())];
    role.get<Bag>().give(row["award_items"][prize].i(), row["award_num"][prize].i(), Came::Found);
    stars.won.push_back(prize);
}

template <int32_t id> XinHuoDong shownStars(Role& role) {
    const StarWheels::Wheel& stars = starsOf(role, id);
    XinHuoDong shown{id, {}, {}};
    for (int32_t prize : stars.cells) shown.state.push_back({prize, XinHuoDong::NotYet});  // each has its price
    for (int32_t prize : stars.won) shown.anum.push_back({prize, 1});
    return shown;
}
template <int32_t id> void claimStar(Role& role, int32_t row) {
    checkStillThere(role, role.get<StarWheels>().byActivity[id].next);
    if (row >= 0) return drawStar(role, id);
    role.get<Bag>().spend(ingot, activityRow(role, id)["consume_num"][0].i());
    layOut(role, id);
}
constexpr int32_t wishingStar = 2060;
const OnActivity luckyStar(All::XingYunZPid, shownStars<All::XingYunZPid>, claimStar<All::XingYunZPid>),
    wishes(wishingStar, shownStars<wishingStar>, claimStar<wishingStar>);

// A path that he goes step by step. On some days another one begins.
struct Maze {
    static constexpr const char* saved = "maze";
    int32_t steps = 0;
    int32_t first = -1;  // its first row
};
int32_t& stepsOf(Role& role) {
    auto& maze = role.get<Maze>();
    All::Rows cells = rowsOf(role, All::ZouMiGongId);
    int32_t first = cells.empty() ? maze.first : cells[0].kindex, before = std::exchange(maze.first, first);
    if (before >= 0 && before != first) maze.steps = 0;
    return maze.steps;
}

const OnActivity maze(
    All::ZouMiGongId,
    [](Role& role) {
        XinHuoDong shown{All::ZouMiGongId, {}, {}};
        All::Rows cells = rowsOf(role, All::ZouMiGongId);
        cells.resize(std::min(cells.size(), static_cast<size_t>(stepsOf(role))));
        for (const All::Row& cell : cells) shown.state.push_back({cell.kindex, XinHuoDong::Taken});
        return shown;
    },
    [](Role& role, int32_t row) {
        int32_t& steps = stepsOf(role);
        All::Rows cells = rowsOf(role, All::ZouMiGongId);
        if (steps >= std::ssize(cells) || cells[static_cast<size_t>(steps)].kindex != row) throw Refused{notYet};
        const Value& cell = cells[static_cast<size_t>(steps)].row;
        if (cell.i("special_condition") > role.get<Recharged>().today()) throw Refused{notYet};
        Award award = awardFor(role, cell);
        role.get<Bag>().claim(steps, steps + 1, award.items, award.counts);
    });

const OnDue steps("迷宫寻宝",
                  {[](const Role& role, DueList& due) {
                       All::Rows cells = rowsOf(role, All::ZouMiGongId);
                       if (!isActivityOn(role, All::ZouMiGongId)) return;
                       for (auto step = static_cast<size_t>(role.get<Maze>().steps); step < cells.size(); ++step) {
                           int32_t needs = cells[step].row.i("special_condition");
                           if (!needs || needs > role.get<Recharged>().today()) return;
                           Award award = awardFor(role, cells[step].row);
                           due.add(static_cast<int32_t>(step), role.get<Maze>().first, award.items, award.counts);
                       }
                   },
                   [](Role& role, const Due& due) {
                       if (role.get<Maze>().first == due.period) role.get<Maze>().steps = due.row + 1;
                   },
                   [](Role& role) { stepsOf(role); }});

// Boxes, and something more at certain numbers of them. They are counted anew in each round.
struct Boxes {
    static constexpr const char* saved = "magicboxes";
    int32_t bought = 0, round = 0;
};
int32_t& boxesOf(Role& role) {
    constexpr int32_t days = 7;
    auto& boxes = role.get<Boxes>();
    int32_t round = (role.server.day() - 1) / days;
    if (boxes.round != round) {
        boxes.round = round;
        boxes.bought = 0;
    }
    return boxes.bought;
}

constexpr int32_t magicBox = 2036;
const OnActivity boxes(
    magicBox,
    [](Role& role) {
        XinHuoDong shown{magicBox, {}, {}};
        if (All::Rows offers = rowsOf(role, magicBox); !offers.empty())
            shown.anum.push_back({offers[0].kindex, boxesOf(role)});
        return shown;
    },
    [](Role& role, int32_t row) {
        auto& bag = role.get<Bag>();
        int32_t& bought = boxesOf(role);
        int place = indexOf(rowsOf(role, magicBox), row, &All::Row::kindex);
        if (place < 0) throw Refused{notYet};  // it was yesterday's
        bool isForFive = place > 0;
        int32_t before = bought, count = isForFive ? 5 : 1;
        if (!bag.hasRoom(3)) throw Refused{Texts::bagFull};
        Value box = activityRow(role, magicBox);
        bag.spend(ingot, activityRow(role, magicBox, isForFive)["consume_num"][0].i());
        bag.give(box["award_items"][0].i(), count * box["award_num"][0].i(), Came::Reward);
        bought += count;
        for (int i = 0; i < static_cast<int>(box["get_condition1"].size()); ++i)
            if (int32_t needs = box["get_condition1"][i].i(); before < needs && needs <= bought)
                bag.give(box["get_condition1_num"][i].i(), box["special_condition"][i].i(), Came::Reward);
    });

}  // namespace draws
