// The devil's tower (魔王塔), which the players of all servers climb floor by floor. The local server ranks only its
// own players.
#include "Asked.h"
#include "Bag.h"
#include "Climb.h"
#include "Excursion.h"
#include "features/dungeons/abroad/events.h"
#include "features/dungeons/messages.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/Tower.h"
#include "Mailbox.h"
#include "OnWeek.h"
#include "screens/texts.h"

namespace abroad {

using namespace demo;

enum Refusal { noVisitsLeft = -2102, nothingToSweep = -3403 };

// The player's progress in the tower. Each day he begins on the first floor again, and can sweep the floors that he has
// cleared before, which gives their rewards without fights.
struct Abroad : Climb {
    static constexpr const char* saved = "abroad";
    static constexpr Kind kind{.scene = MAP_KFTONGTIAN,
                               .floors = "kf_tongguan",
                               .cleared = abroadCleared,
                               .failed = abroadFailed,
                               .isDaily = true};
    explicit Abroad(Role& role) : Climb(role, kind) {}
    template <class S> void body(S& s) {
        Climb::body(s);
        s(today, reached);
    }

    // The floor that the player has to clear or to sweep next today.
    int32_t& nextFloor() {
        if (role.server.updateDay(today)) reached = 1;
        return reached;
    }
    int32_t today = 0, reached = 1;  // the date for which `reached` is valid, and the next floor
};
// Counts killed monsters. When the last one of a floor is dead, the player has to clear the floor above it next. A run
// that has begun before midnight doesn't count for the new day.
const OnDeed killed([](Role& role, Deed deed, int32_t what, int32_t count) {
    Climb::heard<Abroad>(role, deed, what, count);
    auto& climb = role.get<Abroad>();
    bool hasEnteredToday = role.get<Excursion>().day() == role.server.date();
    bool isFloorCleared = climb.isThere() && !climb.left();
    if (hasEnteredToday && isFloorCleared) climb.nextFloor() = std::max(climb.nextFloor(), climb.floor + 1);
});

const OnCommand state(Events::send_kuafutongtian_info, [](Role& role) {
    auto& climb = role.get<Abroad>();
    return TowerState{climb.isThere() ? climb.floor : climb.nextFloor(), climb.known(), climb.began, climb.left(),
                      climb.sweepsToday()};
});
const OnCommand enter(Events::send_kuafutongtian_Join, [](Role& role, int32_t) {
    auto& climb = role.get<Abroad>();
    int32_t floor = climb.nextFloor();
    if (floor > climb.top()) throw Refused{noVisitsLeft};
    // If the next floor is the highest one that the player has ever cleared, he begins above it, because this floor
    // can't be swept alone.
    if (floor == climb.highest) ++floor;
    climb.enter(floor);
});
const OnCommand leave(Events::send_kuafutongtian_Exit, [](Role& role) { role.get<Excursion>().end(); });
const OnCommand next(climbAbroad, [](Role& role) { role.get<Abroad>().next(); });

// Sweeps the tower: without a fight, the player gets the rewards of all floors from his next one up to the highest one
// that he has ever cleared. The highest floor is only swept together with floors below it, never alone. The price
// depends on the highest floor.
const OnCommand sweep(Events::send_kuafutongtian_saodang, [](Role& role, int32_t) {
    auto& climb = role.get<Abroad>();
    const Value& price = climb.row(climb.highest)["saodang_item"];
    int32_t sweepsPerDay = climb.row(1).i("saodang");  // only the row of the first floor has this column
    if (climb.sweepsToday() >= sweepsPerDay) throw Refused{Texts::sweptToday};
    bool isBelowHighest = climb.nextFloor() < climb.highest;
    if (!isBelowHighest) throw Refused{nothingToSweep};
    role.get<Bag>().spend(price[0].i(), price[1].i());
    ++climb.sweepsToday();
    for (; climb.nextFloor() <= climb.highest; ++climb.nextFloor()) {
        const Value& floor = climb.row(climb.nextFloor());
        role.get<Bag>().reward(floor["award_item"], floor["award_num"]);
    }
});

// Returns all players who have cleared a floor, the highest floor first.
std::vector<AbroadRanked> rankedPlayers(Server& server) {
    std::vector<AbroadRanked> ranking;
    server.accounts.eachRole([&](Role& role) {
        const PlayerRecord& record = role.record;
        if (int32_t highest = role.get<Abroad>().highest)
            ranking.push_back({0, record.id, record.nickname, record.familyName, record.faction, highest});
    });
    std::ranges::stable_sort(ranking, std::greater(), &AbroadRanked::value);
    int32_t place = 0;
    for (AbroadRanked& row : ranking) {
        ++place;
        row.index = place;
    }
    return ranking;
}
const OnCommand ranking(Events::send_kuafutongtian_RankInfo, [](Role& role, const AbroadRankingAsk& wanted) {
    std::vector<AbroadRanked> ranking = rankedPlayers(role.server);
    auto rows = rowsOf(ranking, wanted.from, wanted.to);
    AbroadRanking page{static_cast<int32_t>(ranking.size()), {rows.begin(), rows.end()}, 0};
    for (const AbroadRanked& row : ranking)
        if (row.id == role.record.id) page.own = row.index;
    return page;
});
// Sends the rewards for the places in the ranking by mail, each week.
const OnWeek prizes([](Server& server) {
    const Value& award = table("kf_tongguan")[1]["rank_award"];
    for (const AbroadRanked& row : rankedPlayers(server)) {
        int prize = MoreUtil::rankOf(award["rank1"], row.index);
        if (prize < 0) continue;
        std::string text = "你在本周的排行中名列第" + std::to_string(row.index) + "。";
        server.accounts.findRole(row.id)->get<Mailbox>().reward("魔王塔排行奖励", text, award["award_item1"][prize],
                                                                award["award_num1"][prize]);
    }
});

}  // namespace abroad
