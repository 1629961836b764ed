// The tower that players of all servers climb. Here there is one server, so its ranking is of its own players.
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

enum Refusal { usedUp = -2102, nothingToSweep = -3403 };

// Each day one begins at the bottom again, and may sweep what one has cleared before.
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

    int32_t& next() {
        if (role.server.updateDay(today)) reached = 1;
        return reached;
    }
    int32_t today = 0, reached = 1;
};
const OnDeed killed([](Role& role, Deed deed, int32_t what, int32_t count) {
    Climb::heard<Abroad>(role, deed, what, count);
    auto& climb = role.get<Abroad>();
    bool isOfToday = role.get<Excursion>().day() == role.server.date();
    if (isOfToday && climb.isThere() && !climb.left()) climb.next() = std::max(climb.next(), climb.floor + 1);
});

const OnCommand state(Events::send_kuafutongtian_info, [](Role& role) {
    auto& climb = role.get<Abroad>();
    return TowerState{climb.isThere() ? climb.floor : climb.next(), climb.known(), climb.began, climb.left(),
                      climb.sweepsToday()};
});
const OnCommand enter(Events::send_kuafutongtian_Join, [](Role& role, int32_t) {
    auto& climb = role.get<Abroad>();
    if (climb.next() > climb.top()) throw Refused{usedUp};
    bool isBehind = climb.next() == climb.highest;  // with nothing to sweep one goes on where one has got to
    climb.enter(climb.next() + isBehind);
});
const OnCommand leave(Events::send_kuafutongtian_Exit, [](Role& role) { role.get<Excursion>().end(); });
const OnCommand next(climbAbroad, [](Role& role) { role.get<Abroad>().Climb::next(); });

const OnCommand sweep(Events::send_kuafutongtian_saodang, [](Role& role, int32_t) {
    auto& climb = role.get<Abroad>();
    const Value& price = climb.row(climb.highest)["saodang_item"];
    if (climb.sweepsToday() >= climb.row(1).i("saodang")) throw Refused{Texts::sweptToday};
    if (climb.next() >= climb.highest) throw Refused{nothingToSweep};
    role.get<Bag>().spend(price[0].i(), price[1].i());
    ++climb.sweepsToday();
    for (; climb.next() <= climb.highest; ++climb.next())
        role.get<Bag>().reward(climb.row(climb.next())["award_item"], climb.row(climb.next())["award_num"]);
});

std::vector<AbroadRanked> ranked(Server& server) {
    std::vector<AbroadRanked> all;
    server.accounts.eachRole([&](Role& role) {
        const PlayerRecord& record = role.record;
        if (int32_t highest = role.get<Abroad>().highest)
            all.push_back({0, record.id, record.nickname, record.familyName, record.faction, highest});
    });
    std::ranges::stable_sort(all, std::greater(), &AbroadRanked::value);
    for (int32_t place = 0; AbroadRanked & row : all) row.index = ++place;
    return all;
}
const OnCommand ranking(Events::send_kuafutongtian_RankInfo, [](Role& role, const AbroadRankingAsk& wanted) {
    std::vector<AbroadRanked> all = ranked(role.server);
    auto rows = rowsOf(all, wanted.from, wanted.to);
    AbroadRanking page{static_cast<int32_t>(all.size()), {rows.begin(), rows.end()}, 0};
    for (const AbroadRanked& row : all)
        if (row.id == role.record.id) page.own = row.index;
    return page;
});
const OnWeek prizes([](Server& server) {
    const Value& award = table("kf_tongguan")[1]["rank_award"];
    for (const AbroadRanked& row : ranked(server))
        if (int span = MoreUtil::rankOf(award["rank1"], row.index); span >= 0)
            server.accounts.findRole(row.id)->get<Mailbox>().reward(
                "魔王塔排行奖励", "你在本周的排行中名列第" + std::to_string(row.index) + "。",
                award["award_item1"][span], award["award_num1"][span]);
});

}  // namespace abroad
