// Two activities for players who recharge. On the stairs (步步高升) each step has better prizes. On the boards the
// player opens cells, under one of which the grand prize lies.
#include "Bag.h"
#include "features/opsactivities/seek/events.h"
#include "features/opsactivities/seek/messages.h"
#include "Lots.h"
#include "OnCommand.h"
#include "Operations.h"
#include "screens/texts.h"

namespace seeking {

using namespace demo;

constexpr size_t winsKept = 20;

// Draws one of the usual prizes of a row. The row also lists the grand prizes, which are left out here, because they
// are won in another way.
FoundItem prizeOf(const Value& row) {
    std::vector<FoundItem> usualPrizes;
    for (int i = 0; i < static_cast<int>(row["award_item"].size()); ++i) {
        FoundItem item{row["award_item"][i].i(), row["award_num"][i].i(1)};
        bool isGrand =
            std::ranges::any_of(row["big_item"].items(), [&](const Value& grand) { return grand.i() == item.itemId; });
        if (!isGrand) usualPrizes.push_back(item);
    }
    return usualPrizes.at(static_cast<size_t>(pick(usualPrizes.size())));
}

struct Climber {
    static constexpr const char* saved = "climber";
    int32_t used = 0;   // bought ingots that were used up for draws
    int32_t layer = 0;  // the step on which the player stands, from 0
    std::vector<FoundItem> won;
};
RiseState riseStateOf(Role& role) {
    auto& climber = role.get<Climber>();
    return {1, role.get<Effort>().chargedInAll(), climber.used, climber.layer, climber.won};
}
const OnCommand riseInfo(Events::send_gaosheng_info, [](Role& role) { return riseStateOf(role); });

// Draws a prize of the step on which the player stands. After half of the draws he goes on to the next step, and from
// the last step back to the first.
const OnCommand climb(Events::send_gaosheng_award, [](Role& role) {
    mustRun(role, ActivityVO::Rise);
    auto& climber = role.get<Climber>();
    const Value& steps = table("back_gaosheng")[1];
    const Value& step = steps[climber.layer];
    int32_t price = step.i("recharge_num");
    if (role.get<Effort>().chargedInAll() - climber.used < price) throw Refused{Texts::conditionsNotMet};
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    FoundItem prize = prizeOf(step);
    takeDue(role, [&] {
        climber.used += price;
        bool goesOn = pick(2);
        if (goesOn) climber.layer = (climber.layer + 1) % static_cast<int32_t>(steps.size());
    });
    role.get<Bag>().give(prize.itemId, prize.itemNum, Came::Reward);
    climber.won.insert(climber.won.begin(), prize);
    climber.won.resize(std::min(climber.won.size(), winsKept));
    return Climbed{};
});

// Lists a prize for each draw that the player could still make with the ingots that he has bought.
void listClimbs(const Role& role, DueList& due) {
    if (runningOperationOf(role, ActivityVO::Rise).isNull()) return;
    const auto& climber = role.get<Climber>();
    const Value& step = table("back_gaosheng")[1][climber.layer];
    int32_t price = std::max(step.i("recharge_num"), 1), charged = role.get<Effort>().chargedInAll();
    for (int32_t used = climber.used + price; used <= charged; used += price) {
        FoundItem prize = prizeOf(step);
        due.add(used, noPeriod, {{prize.itemId, prize.itemNum}});
    }
}
const OnDue climbs("步步高升", {listClimbs});

struct Seeker {
    static constexpr const char* saved = "seeker";
    std::map<int32_t, std::vector<OpenCell>> boards;  // the open cells of each board
    std::map<int32_t, int32_t> grandPrizes;           // by board
    std::map<int32_t, int32_t> resets;                // by board: how often the player has reset it today
    int32_t day = 0;
};
const Value& boardRows() { return table("back_baozang")[1]; }
// Draws the grand prize of a board. It differs from the previous one, unless there is no other.
int32_t newGrandPrize(int32_t board, int32_t previous) {
    std::vector<int32_t> others;
    for (const Value& item : boardRows()[board]["big_item"].items())
        if (item.i() != previous) others.push_back(item.i());
    return others.empty() ? previous : others[pick(others.size())];
}

// Returns the player's boards. A board that he hasn't had before gets its grand prize first.
Seeker& seekerOf(Role& role) {
    auto& seeker = role.get<Seeker>();
    if (role.server.updateDay(seeker.day)) seeker.resets.clear();
    for (int32_t board = 0; board < static_cast<int32_t>(boardRows().size()); ++board)
        if (!seeker.grandPrizes[board]) seeker.grandPrizes[board] = newGrandPrize(board, 0);
    return seeker;
}

// Returns the state of the boards for the client: for each board its open cells, its grand prize (`dajian`), and how
// often it was reset today (`chongzhi`).
SeekState seekStateOf(Role& role) {
    auto& seeker = seekerOf(role);
    SeekState state{.dangwei = 1};
    for (int32_t board = 0; board < static_cast<int32_t>(boardRows().size()); ++board) {
        state.boards.push_back(seeker.boards[board]);
        state.dajian.push_back({board, seeker.grandPrizes[board]});
        state.chongzhi.push_back({board, seeker.resets[board]});
    }
    return state;
}
const OnCommand seekInfo(askSeeking, [](Role& role) { return seekStateOf(role); });

bool isFound(const std::vector<OpenCell>& cells, int32_t grandPrize) {
    return std::ranges::any_of(cells, [&](const OpenCell& cell) { return cell.items[0].itemId == grandPrize; });
}

// Opens a cell of a board. The grand prize is equally likely under each of the closed cells.
void openCell(Role& role, int32_t board, int32_t cell) {
    constexpr size_t cellsOfBoard = 20;
    auto& seeker = seekerOf(role);
    auto& openCells = seeker.boards[board];
    bool isCell = cell >= 0 && cell < static_cast<int32_t>(cellsOfBoard);
    if (!isCell || std::ranges::count(openCells, cell, &OpenCell::index)) throw Refused{Texts::conditionsNotMet};
    const Value &row = boardRows()[board], &prices = row["sub_num"];
    auto& bag = role.get<Bag>();
    if (!bag.hasRoom()) throw Refused{Texts::bagFull};
    auto priceStep = static_cast<int64_t>(std::min(openCells.size(), prices.size() - 1));  // each cell costs more
    bag.spend(row.i("sub_item"), prices[priceStep].i());
    int32_t grandPrize = seeker.grandPrizes[board];
    bool isGrand = !isFound(openCells, grandPrize) && pick(cellsOfBoard - openCells.size()) == 0;
    FoundItem prize = isGrand ? FoundItem{grandPrize, 1} : prizeOf(row);
    bag.give(prize.itemId, prize.itemNum, Came::Reward);
    openCells.push_back({cell, {prize}});
}

// Closes all cells of a board, and lays another grand prize.
void resetBoard(Seeker& seeker, int32_t board) {
    if (seeker.resets[board] >= boardRows()[board].i("resetting_num")) throw Refused{Texts::noneLeft};
    ++seeker.resets[board];
    seeker.boards[board].clear();
    seeker.grandPrizes[board] = newGrandPrize(board, seeker.grandPrizes[board]);
}
// Exchanges a grand prize that wasn't found yet for another one.
void exchangeGrandPrize(Role& role, Seeker& seeker, int32_t board) {
    const Value& row = boardRows()[board];
    int32_t& grandPrize = seeker.grandPrizes[board];
    if (isFound(seeker.boards[board], grandPrize)) throw Refused{Texts::conditionsNotMet};
    role.get<Bag>().spend(row.i("bigitem"), row.i("bigitem_num"));
    grandPrize = newGrandPrize(board, grandPrize);
}
const OnCommand act(Events::send_xunzhao_award, [](Role& role, const SeekAction& wanted) {
    mustRun(role, ActivityVO::Seek);
    bool isBoard = wanted.board >= 0 && wanted.board < static_cast<int32_t>(boardRows().size());
    if (!isBoard) throw Refused{Texts::conditionsNotMet};
    auto& seeker = seekerOf(role);
    if (wanted.reset) resetBoard(seeker, wanted.board);
    else if (wanted.refresh) exchangeGrandPrize(role, seeker, wanted.board);
    else openCell(role, wanted.board, wanted.cell);
});

}  // namespace seeking
