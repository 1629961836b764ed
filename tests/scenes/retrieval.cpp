#include "Dungeons.h"
#include "features/welfare/retrieval/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Play.h"
#include "velm/List.h"

namespace {

// The player can pay for the rewards of activities that he has left out on the day before.
struct Retrieval : Play {
    // Components of the windows that the tests use
    static constexpr auto retrievalList = "fuli_ziyuan/lite_item";
    static constexpr auto firstRetrieveButton = "fuli_ziyuan/lite_item/item0/but_ty";
};

TEST_F(Retrieval, ThePlayerGetsRewardsThatHeHasMissedOnTheDayBefore) {
    constexpr int32_t goblinCamp = 20300;
    constexpr auto missedTwice = "哥布林营地 2次";  // "Goblin camp, 2 times"
    demo::Role& role = enterGrown(12);
    role.get<demo::Dungeons>().of(goblinCamp).runs = 1;
    SendEvent(Events::S_ZiYuanZhaoHuiData);  // the server notes that the player is in the game today
    seconds(1);
    passDays(1);
    SendEvent(Events::S_ZiYuanZhaoHuiData);  // asks for the missed rewards
    seconds(1);
    openPage(XinHuoDongGanS::ziyuan, firstRetrieveButton);
    picture("retrieval");

    // Looks for the row of the missed dungeon.
    auto nameOf = [&](const std::string& row) { return text(row + "/clip_lvl1"); };
    std::string row;
    for (int i = 0; i < 4 && row.empty(); ++i) {
        std::string candidate = std::string(retrievalList) + "/item" + std::to_string(i);
        if (nameOf(candidate) == missedTwice) row = candidate;
    }

    // For coins the player gets 70 % of the reward for two runs.
    const std::string retrieveButton = row + "/but_ty";
    int64_t coins = count(coin);
    tap(retrieveButton);
    until("the player has the coins", [&] { return count(coin) == coins + 3000 * 2 * 7 / 10; });

    // The next activity moves up into this row. A tap that follows at once was meant for the old activity, and is
    // ignored.
    std::string next = nameOf(row);
    EXPECT_NE(next, missedTwice);
    tapAtOnce(retrieveButton);
    seconds(.25);
    EXPECT_EQ(nameOf(row), next);
    tap(retrieveButton);
    seconds(.5);
    EXPECT_NE(nameOf(row), next);
    auto& list = the<List>(retrievalList);
    list.scrollTo(list.length() - 1);
    seconds(.5);
    picture("retrieval_tasks");
}

}  // namespace
