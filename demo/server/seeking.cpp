// Stairs of prizes, and boards under whose cells treasures lie.
#include "Bag.h"
#include "features/opsactivities/seek/events.h"
#include "features/opsactivities/seek/messages.h"
#include "Lots.h"
#include "OnCommand.h"
#include "Operations.h"
#include "screens/texts.h"

namespace seeking {

using namespace demo;

enum Refusal { notYet = -2222 };
constexpr size_t winsKept = 20;

// A grand prize isn't a matter of luck alone.
FoundItem prizeOf(const Value& row) {
    std::vector<FoundItem> all;
    for (int i = 0; i < static_cast<int>(row["award_item"].size()); ++i) {
        FoundItem item{row["award_item"][i].i(), row["award_num"][i].i(1)};
        bool isGrand =
            std::ranges::any_of(row["big_item"].items(), [&](const Value& grand) { return grand.i() == item.itemId; });
        if (!isGrand) all.push_back(item);
    }
    return all.at(static_cast<size_t>(pick(all.size())));
}

struct Climber {
    static constexpr const char* saved = "climber";
    int32_t used = 0, layer = 0;
    std::vector<FoundItem> won;
};
RiseState riseOf(Role& role) {
    auto& own = role.get<Climber>();
    return {1, role.get<Effort>().chargedInAll(), own.used, own.layer, own.won};
}
const OnCommand riseInfo(Events::send_gaosheng_info, [](Role& role) { return riseOf(role); });

// Half of the draws lead one step up; from the top one begins anew.
const OnCommand climb(Events::send_gaosheng_award, [](Role& role) {
    mustRun(role, ActivityVO::Rise);
    auto& own = role.get<Climber>();
    const Value &layers = table("back_gaosheng")[1], &layer = layers[own.layer];
    if (role.get<Effort>().chargedInAll() - own.used < layer.i("recharge_num")) throw Refused{notYet};
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    FoundItem prize = prizeOf(layer);
    takeDue(role, [&] {
        own.used += layer.i("recharge_num");
        if (pick(2)) own.layer = (own.layer + 1) % static_cast<int32_t>(layers.size());
    });
    role.get<Bag>().give(prize.itemId, prize.itemNum, Came::Reward);
    own.won.insert(own.won.begin(), prize);
    own.won.resize(std::min(own.won.size(), winsKept));
    return Climbed{};
});

const OnDue climbs("步步高升", {[](const Role& role, DueList& due) {
                       const auto& own = role.get<Climber>();
                       const Value& layer = table("back_gaosheng")[1][own.layer];
                       int32_t price = std::max(layer.i("recharge_num"), 1),
                               charged = role.get<Effort>().chargedInAll();
                       if (runningOperationOf(role, ActivityVO::Rise).isNull()) return;
                       for (int32_t used = own.used + price; used <= charged; used += price) {
                           FoundItem prize = prizeOf(layer);
                           due.add(used, 0, {{prize.itemId, prize.itemNum}});
                       }
                   }});

struct Seeker {
    static constexpr const char* saved = "seeker";
    std::map<int32_t, std::vector<OpenCell>> boards;
    std::map<int32_t, int32_t> big, resets;  // by board, and how often today
    int32_t day = 0;
};
const Value& boards() { return table("back_baozang")[1]; }
// Another one than before, as far as there are others.
int32_t newBig(int32_t board, int32_t before) {
    std::vector<int32_t> others;
    for (const Value& item : boards()[board]["big_item"].items())
        if (item.i() != before) others.push_back(item.i());
    return others.empty() ? before : others[pick(others.size())];
}

// On each board lies a grand prize from the beginning.
Seeker& seekerOf(Role& role) {
    auto& own = role.get<Seeker>();
    if (role.server.updateDay(own.day)) own.resets.clear();
    for (int32_t board = 0; board < static_cast<int32_t>(boards().size()); ++board)
        if (!own.big[board]) own.big[board] = newBig(board, 0);
    return own;
}

SeekState seekOf(Role& role) {
    auto& own = seekerOf(role);
    SeekState state{.dangwei = 1};
    for (int32_t board = 0; board < static_cast<int32_t>(boards().size()); ++board) {
        state.boards.push_back(own.boards[board]);
        state.dajian.push_back({board, own.big[board]});
        state.chongzhi.push_back({board, own.resets[board]});
    }
    return state;
}
const OnCommand seekInfo(askSeeking, [](Role& role) { return seekOf(role); });

bool isFound(const std::vector<OpenCell>& cells, int32_t big) {
    return std::ranges::any_of(cells, [&](const OpenCell& cell) { return cell.items[0].itemId == big; });
}

// The grand prize lies under one of the cells that are left.
void openCell(Role& role, int32_t board, int32_t cell) {
    constexpr size_t size = 20;
    auto& own = seekerOf(role);
    auto& cells = own.boards[board];
    if (cell < 0 || cell >= static_cast<int32_t>(size) || std::ranges::count(cells, cell, &OpenCell::index))
        throw Refused{notYet};
    const Value &row = boards()[board], &prices = row["sub_num"];
    auto& bag = role.get<Bag>();
    if (!bag.hasRoom()) throw Refused{Texts::bagFull};
    int32_t price = prices[static_cast<int64_t>(std::min(cells.size(), prices.size() - 1))].i();
    bag.spend(row.i("sub_item"), price);
    bool isBig = !isFound(cells, own.big[board]) && !pick(size - cells.size());
    FoundItem prize = isBig ? FoundItem{own.big[board], 1} : prizeOf(row);
    bag.give(prize.itemId, prize.itemNum, Came::Reward);
    cells.push_back({cell, {prize}});
}

const OnCommand act(Events::send_xunzhao_award, [](Role& role, const SeekAction& wanted) {
    mustRun(role, ActivityVO::Seek);
    if (wanted.board < 0 || wanted.board >= static_cast<int32_t>(boards().size())) throw Refused{notYet};
    auto& own = seekerOf(role);
    const Value& row = boards()[wanted.board];
    int32_t& big = own.big[wanted.board];
    if (wanted.reset) {
        if (own.resets[wanted.board] >= row.i("resetting_num")) throw Refused{Texts::noneLeft};
        ++own.resets[wanted.board];
        own.boards[wanted.board].clear();
        big = newBig(wanted.board, big);
    } else if (wanted.refresh) {
        if (isFound(own.boards[wanted.board], big)) throw Refused{notYet};
        role.get<Bag>().spend(row.i("bigitem"), row.i("bigitem_num"));
        big = newBig(wanted.board, big);
    } else openCell(role, wanted.board, wanted.cell);
});

}  // namespace seeking
