// Wheels, paths and boxes among the activities.
#include "Bag.h"
#include "features/draws/wheel/messages.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Recharged.h"
#include "Server.h"

namespace draws {

using namespace demo;

using All = XinHuoDongGanS;

constexpr int32_t ingot = 1, notYet = -3703, bagFull = -1406;

const Value& rowOf(int32_t id, int32_t index = 0) { return table("other_activity")[id][index]; }

// Tickets win ingots, which are gathered until he takes them out.
struct IngotWheel {
    static constexpr const char* saved = "ingotwheel";
    int32_t pool = 0;
};
const OnSpecial pool(All::WheelTurns, [](Role& role) { return role.get<IngotWheel>().pool; });

void spin(Role& role) {
    const Value& wheel = rowOf(All::ybZhuan);
    payWith(role, wheel.i("get_condition1"), wheel.i("get_condition1_num"));
    auto cell = pick(wheel["award_num"].size());
    int32_t& pool = role.get<IngotWheel>().pool;
    pool += wheel["award_num"][cell].i();
    role.send(800606, WheelDrawn{pool, cell});
}

const OnActivity wheel(
    All::ybZhuan,
    [](Role& role) {
        return XinHuoDong{All::ybZhuan, {}, {{0, 0}, {1, role.get<IngotWheel>().pool ? 1 : 0}}};
    },
    [](Role& role, int32_t row) {
        if (row == 0) return spin(role);
        int32_t& pool = role.get<IngotWheel>().pool;
        if (!pool || role.record.tequanLvl < rowOf(All::ybZhuan).i("special_condition")) throw Refused{notYet};
        role.get<Bag>().add(ingot, std::exchange(pool, 0), Came::Reward);
    });

// Ten of the prizes lie there in an order of their own, until he pays for new ones or the time has come.
struct Stars {
    static constexpr const char* saved = "stars.wheel";
    std::vector<int32_t> cells, won;
    int32_t next = 0;  // second at which they are renewed for nothing
};

void layOut(Role& role, Stars& stars) {
    constexpr int32_t everySeconds = 4 * 3600;
    stars.cells = pickSome(rowOf(All::XingYunZPid)["award_items"].size(), 10);
    stars.won.clear();
    stars.next = role.server.seconds() + everySeconds;
    tellActivitiesLater(role, everySeconds);
}
Stars& starsOf(Role& role) {
    auto& stars = role.get<Stars>();
    if (stars.cells.empty() || role.server.seconds() >= stars.next) layOut(role, stars);
    return stars;
}
const OnSpecial renewal(All::LuckyWheelEnd, [](Role& role) { return starsOf(role).next; });

void drawStar(Role& role, Stars& stars) {
    const Value& row = rowOf(All::XingYunZPid);
    std::vector<int32_t> left;
    for (int32_t prize : stars.cells)
        if (!std::ranges::count(stars.won, prize)) left.push_back(prize);
    if (left.empty()) throw Refused{notYet};
    if (!role.get<Bag>().hasRoom()) throw Refused{bagFull};
    payWith(role, ingot, row["consume_num"][0].i() + row.i("get_condition1_num") * std::ssize(stars.won));
    int32_t prize = left[pick(left.size())];
    role.get<Bag>().add(row["award_items"][prize].i(), row["award_num"][prize].i(), Came::Found);
    stars.won.push_back(prize);
}

const OnActivity starWheel(
    All::XingYunZPid,
    [](Role& role) {
        const Stars& stars = starsOf(role);
        XinHuoDong shown{All::XingYunZPid, {}, {}};
        for (int32_t prize : stars.cells) shown.state.push_back({prize, XinHuoDong::Claimable});
        for (int32_t prize : stars.won) shown.anum.push_back({prize, 1});
        return shown;
    },
    [](Role& role, int32_t row) {
        checkStillThere(role, role.get<Stars>().next);
        Stars& stars = starsOf(role);
        if (row >= 0) return drawStar(role, stars);
        payWith(role, ingot, rowOf(All::XingYunZPid)["consume_num"][0].i());
        layOut(role, stars);
    });

// A path that he goes step by step.
struct Maze {
    static constexpr const char* saved = "maze";
    int32_t steps = 0;
};

const OnActivity maze(
    All::ZouMiGongId,
    [](Role& role) {
        XinHuoDong shown{All::ZouMiGongId, {}, {}};
        for (int32_t i = 0; i < role.get<Maze>().steps; ++i) shown.state.push_back({i, XinHuoDong::Taken});
        return shown;
    },
    [](Role& role, int32_t row) {
        int32_t& steps = role.get<Maze>().steps;
        const Value& cell = rowOf(All::ZouMiGongId, row);
        bool isOpen = cell.i("special_condition") <= role.get<Recharged>().today();
        if (row != steps || cell.isNull() || !isOpen) throw Refused{notYet};
        Award award = awardFor(role, cell);
        role.get<Bag>().claim(steps, row + 1, award.items, award.counts);
    });

// Boxes, and something more at certain numbers of them.
struct Boxes {
    static constexpr const char* saved = "magicboxes";
    int32_t bought = 0;
};

constexpr int32_t magicBox = 2036;
const OnActivity boxes(
    magicBox,
    [](Role& role) {
        return XinHuoDong{magicBox, {{0, role.get<Boxes>().bought}}, {}};
    },
    [](Role& role, int32_t row) {
        auto& bag = role.get<Bag>();
        int32_t& bought = role.get<Boxes>().bought;
        int32_t before = bought, count = row == 1 ? 5 : 1;
        if (!bag.hasRoom(3)) throw Refused{bagFull};
        const Value& box = rowOf(magicBox);
        payWith(role, ingot, rowOf(magicBox, count > 1)["consume_num"][0].i());
        bag.add(box["award_items"][0].i(), count * box["award_num"][0].i(), Came::Reward);
        bought += count;
        for (int i = 0; i < static_cast<int>(box["get_condition1"].size()); ++i)
            if (int32_t needs = box["get_condition1"][i].i(); before < needs && needs <= bought)
                bag.add(box["get_condition1_num"][i].i(), box["special_condition"][i].i(), Came::Reward);
    });

}  // namespace draws
