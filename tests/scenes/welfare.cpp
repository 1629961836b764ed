/*
 * Plays through the rewards for daily visits, activity and progress as a player would, by tapping
 * in the client's windows. A test enters the game with the welfare window open, brings about what
 * a reward needs, claims it, and compares the bag on the server with a count taken before. Kills
 * and experience are given straight to the role on the server, and the client has to show the
 * result. Answers arrive some time after a tap, so most results are awaited before anything that
 * depends on them is checked.
 */
#include "Bag.h"
#include "Deeds.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Mailbox.h"
#include "Play.h"
#include "Recharged.h"
#include "screens/panels/UIopenManager.h"
#include "velm/List.h"
#include "velm/UILabel.h"

namespace {

// Rewards for players who come every day and are active.
struct Welfare : Play {
    // Components of the windows that the tests use
    static constexpr auto welfareWindow = "fuli";
    static constexpr auto dailyGoalsWindow = "huoyuedu";
    // A name without a slash is a whole window or page. With a slash it is the path to a component
    // inside it, so the page has to be shown before the component can be tapped.
    static constexpr auto dailyLoginPage = "kaifumubiao_meiridenglu";
    static constexpr auto claimLoginRewardButton = "kaifumubiao_meiridenglu/btn_lingqu";
    static constexpr auto loginDays = "kaifumubiao_meiridenglu/list_ts";
    static constexpr auto signInTab = "fuli/btnbox/item1";
    // Rows count from zero, so item0 is the first day and item3 the fourth. In a row, btn_qd signs
    // in for today, btn_bq signs in late for a missed day, and ylq marks a day as signed.
    static constexpr auto signInButton = "fuli_qiandao_new/list_jiangli/item0/btn_qd";
    static constexpr auto firstDaySigned = "fuli_qiandao_new/list_jiangli/item0/ylq";
    static constexpr auto signInLateButton = "fuli_qiandao_new/list_jiangli/item1/btn_bq";
    static constexpr auto secondDaySigned = "fuli_qiandao_new/list_jiangli/item1/ylq";
    static constexpr auto signThirdDayLateButton = "fuli_qiandao_new/list_jiangli/item2/btn_bq";
    static constexpr auto thirdDaySigned = "fuli_qiandao_new/list_jiangli/item2/ylq";
    static constexpr auto signFourthDayButton = "fuli_qiandao_new/list_jiangli/item3/btn_qd";
    static constexpr auto onlineTab = "fuli/btnbox/item2";
    static constexpr auto onlineTimeLabel = "fuli_zaixianjiangli/lite_item/item0/lab_sysj";
    static constexpr auto claimOnlineRewardButton = "fuli_zaixianjiangli/lite_item/item0/but_duihuan";
    static constexpr auto bindPhoneButton = "bangdingshouji/btn_lingqu";
    static constexpr auto phoneBoundMark = "bangdingshouji/yibangding";
    static constexpr auto phoneWindow = "bangdingshouji_xiao";
    static constexpr auto phoneInput = "bangdingshouji_xiao/text_num";
    static constexpr auto sendCodeButton = "bangdingshouji_xiao/btn_yanzhengma";
    static constexpr auto codeInput = "bangdingshouji_xiao/text_num1";
    static constexpr auto confirmCodeButton = "bangdingshouji_xiao/but_bangding";
    static constexpr auto prayForCoinsButton = "fuli_qifu/btn_qifu1";
    static constexpr auto coinPrayerPriceLabel = "fuli_qifu/lab_jia1";
    static constexpr auto prayForExpButton = "fuli_qifu/btn_qifu2";
    static constexpr auto expPrayerPriceLabel = "fuli_qifu/lab_jia2";
    static constexpr auto openChestButton = "huoyuedu_mubiao/btn_lingqu";
    static constexpr auto activityPointsLabel = "huoyuedu_mubiao/lab_dq";
    static constexpr auto todayTab = "huoyuedu/btn_meiri";
    static constexpr auto battlePassTab = "huoyuedu/btn_zhanling";
    static constexpr auto newServerTab = "fuli/btn_kf";
    static constexpr auto firstGoalProgressLabel = "kaifu_dengji/list_dj/item0/lab_jd";
    static constexpr auto firstGoalTitle = "kaifu_dengji/list_dj/item0/lab_bt";
    static constexpr auto claimFirstGoalButton = "kaifu_dengji/list_dj/item0/btn_lq";
    static constexpr auto claimSecondGoalButton = "kaifu_dengji/list_dj/item1/btn_lq";
    static constexpr auto handInWindow = "tijiaozhuangbei";
    static constexpr auto confirmHandInButton = "tijiaozhuangbei/but_goumai";
    static constexpr auto claimFirstPassRewardButton = "zhanling/list_mf/item0/btn_lq";
    static constexpr auto buyPassLevelsButton = "zhanling/btn_gmdj";
    static constexpr auto passExpLabel = "zhanling/lab_sh";
    static constexpr auto claimAllPassRewardsButton = "zhanling/btn_peiyan";

    // Ends only when the page for daily logins is shown, so a test can tap on it at once. It is
    // needed again after days have passed, because the player then comes back into the game.
    void enter() {
        enterGame();
        open(welfareWindow);
        waitFor(dailyLoginPage);
    }
    // Counts in the server's bag, not in what the client displays. Right after a tap the number
    // may still be the old one.
    int64_t ingots() { return role().get<demo::Bag>().count(ingot); }
};

TEST_F(Welfare, PlayersAreRewardedForEachDayAndForTheTimeInTheGame) {
    constexpr int32_t onlineRewards = 1004;  // an activity
    enter();
    picture("welfare_days");
    int64_t before = ingots();
    tap(claimLoginRewardButton);
    until(
        "the player has the reward of the first day", [&] { return ingots() == before + 50; }, 2);
    // The list has moved on to the next day: index 0 was the day just claimed, index 1 is the
    // second.
    EXPECT_EQ(the<List>(loginDays).selectedIndex(), 1);

    // The player signs in for today.
    tap(signInTab);
    waitFor(signInButton);
    picture("welfare_signin");
    tap(signInButton);
    waitFor(firstDaySigned);

    // After a minute in the game the player gets another reward.
    tap(onlineTab);
    waitFor(onlineTimeLabel);
    picture("welfare_online");
    // Two seconds more than the minute that the reward needs.
    seconds(62);
    tap(claimOnlineRewardButton);
    // Looks at the state that the client keeps for the activity, not at the bag. The state is
    // stored under the row's kindex, which is therefore read from the first row instead of being
    // assumed.
    until(
        "the reward is claimed",
        [] {
            auto& activities = session<XinHuoDongGanS>();
            int32_t firstRow = activities.getOtherHDArr(onlineRewards)[0].kindex;
            return activities.stateOf(onlineRewards, firstRow) == XinHuoDong::Taken;
        },
        2);

    // The player comes back after three days. Now he can sign in for today, and pay for the days that he has missed.
    passDays(3);
    enter();
    EXPECT_TRUE(isShown(claimLoginRewardButton)) << "the player can claim the reward for his second day in the game";
    tap(signInTab);
    waitFor(signInLateButton);
    // Logins and sign-ins count differently. Day 1 plus three days is day 4, so item3 is today's
    // row and items 1 and 2 were missed, although this is only the second day on which the player
    // came.
    EXPECT_TRUE(isShown(signFourthDayButton));
    picture("welfare_late");
    before = ingots();
    tap(signInLateButton);
    waitFor(messageWindow);
    tap(yesButton);
    waitFor(secondDaySigned);
    EXPECT_EQ(ingots(), before - 10);

    // With a privilege a missed day costs nothing, and brings ten ingots.
    demo::recharge(role(), 2000);  // the player buys ingots
    seconds(1);
    // Counted anew, because the purchase has changed the number of ingots.
    before = ingots();
    // No question is answered here, unlike for the second day, since nothing has to be paid.
    tap(signThirdDayLateButton);
    waitFor(thirdDaySigned);
    EXPECT_EQ(ingots(), before + 10);
}

TEST_F(Welfare, APhoneNumberIsConfirmedWithACode) {
    constexpr int32_t phoneActivity = 1022;
    enter();
    open(welfareWindow, phoneActivity);
    waitFor(bindPhoneButton);
    picture("phone");
    tap(bindPhoneButton);
    waitFor(phoneWindow);
    type(phoneInput, "13800138000");
    tap(sendCodeButton);
    // A reference, so that letters which arrive later are seen through it too.
    auto& letters = role().get<demo::Mailbox>().letters;
    // The local server sends the code by mail.
    auto codeIn = [&] {
        // Takes six characters from the first digit on, so the words around the code don't matter.
        for (const auto& letter : letters)
            if (letter.title == "验证码") return letter.text.substr(letter.text.find_first_of("0123456789"), 6);
        // Empty means that the letter hasn't come yet. The type is written out because both
        // returns of the lambda must have the same one.
        return std::string();
    };
    until("the player has the code", [&] { return !codeIn().empty(); });
    type(codeInput, "000000");
    tap(confirmCodeButton);
    // Gives the server time to answer. Without the pause the window would still be open even if
    // the wrong code were accepted.
    seconds(1);
    EXPECT_TRUE(isShown(phoneWindow)) << "a wrong code isn't accepted";
    picture("phone_code");
    type(codeInput, codeIn());
    tap(confirmCodeButton);
    waitFor(phoneBoundMark);
    EXPECT_FALSE(isShown(bindPhoneButton));
    // The confirmation may stand at either end of the list, so the test doesn't depend on the
    // order of the letters.
    EXPECT_TRUE(letters.back().title == "绑定手机" || letters.front().title == "绑定手机");
}

TEST_F(Welfare, APrayerBringsCoinsOrExperienceAndOnlyTheFirstIsFree) {
    enter();
    auto& bag = role().get<demo::Bag>();
    // Enough for the second prayer, which costs 5.
    bag.give(ingot, 10);
    openPage(XinHuoDongGanS::qifuId, "fuli_qifu");
    picture("welfare_prayer");
    int64_t coins = bag.count(coin);
    tap(prayForCoinsButton);
    until("the player has the coins of the free prayer", [&] { return bag.count(coin) == coins + 2000; });
    until("the next prayer has a price", [&] { return text(coinPrayerPriceLabel) == "5"; });
    int64_t before = ingots();
    tap(prayForCoinsButton);
    confirm();
    // The coins are compared with the count before the first prayer: 2000 from the free one and
    // 3000 from this one make 5000.
    until("the second prayer is paid for", [&] { return bag.count(coin) == coins + 5000 && ingots() == before - 5; });
    tap(prayForExpButton);
    // Only the price is checked: it appears once the free prayer for experience is used up.
    until("the other prayer is used as well", [&] { return text(expPrayerPriceLabel) == "5"; });
}

TEST_F(Welfare, KilledMonstersBringPointsThatOpenAChest) {
    enter();
    // The local variable hides the method of the same name, so the method has to be called with
    // its class.
    demo::Role& role = Play::role();
    // Done before the window opens, so the label there can be read without waiting. Twenty kills
    // make 40 points.
    demo::did(role, demo::Deed::Killed, 0, 20);  // the player kills twenty monsters
    open(dailyGoalsWindow);
    waitFor(openChestButton);
    EXPECT_EQ(text(activityPointsLabel), "40");
    seconds(.3);
    picture("liveness");
    int64_t coins = role.get<demo::Bag>().count(coin);
    tap(openChestButton);
    until(
        "the player has the coins of the chest", [&] { return role.get<demo::Bag>().count(coin) == coins + 200; }, 2);
    tap(todayTab);
    seconds(.3);
    picture("liveness_today");
}

TEST_F(Welfare, TheFirstPlayersWhoReachALevelAreRewarded) {
    enter();
    demo::Role& role = Play::role();
    tap(newServerTab);
    waitFor(firstGoalProgressLabel);
    EXPECT_EQ(text(firstGoalProgressLabel), "1/5");
    while (role.record.lvl < 10) demo::gainExp(role, 1000);
    // Lets the notices come first, as one that came later could close the window again.
    seconds(4);
    open(welfareWindow, 1);  // the notices about new levels have closed the window
    // Level 10 fulfils the first two goals, so a button in the second row shows that the client
    // knows the new level.
    waitFor(claimSecondGoalButton);
    seconds(1);
    picture("race");
    int64_t coins = role.get<demo::Bag>().count(coin);
    tap(claimFirstGoalButton);
    until(
        "the player has the reward", [&] { return role.get<demo::Bag>().count(coin) == coins + 500; }, 2);
    // The claimed goal has left the first row, and the title there now reads "reach level 10".
    until(
        "the next goal stands first", [&] { return text(firstGoalTitle) == "达到10级"; }, 2);
}

TEST_F(Welfare, ThePlayerDoesTheChallengesOfAWeekAndRaisesHisBattlePass) {
    constexpr int32_t armour = 102100001, manaPotion = 210200002;
    enter();
    demo::Role& role = Play::role();
    auto& bag = role.get<demo::Bag>();
    bag.give(armour);
    open(dailyGoalsWindow, 2);
    const std::string last = "zhouchang/ChouChangListItem/";  // the components of the last challenge
    waitFor(last + "lab_lq1");
    // Fulfils the challenges about kills, so that the first row left asks for equipment of level
    // 20.
    demo::did(role, demo::Deed::Killed, 0, 300);  // the player kills 300 monsters
    until("only equipment is left to be handed in",
          [&] { return text(last + "list_team2/item0/lab_1") == "提交20级装备"; });
    seconds(.3);
    picture("week");
    tap(last + "list_team2/item0/btn_qw");
    waitFor(handInWindow);
    seconds(.3);
    // In this window the component of an item is named after the item's number.
    tap(std::string("tijiaozhuangbei/") + std::to_string(armour));
    seconds(.1);
    picture("week_handin");
    tap(confirmHandInButton);
    confirm();  // the player is asked because he could wear this armour
    // This button appears once the armour is accepted, so the bag can be checked right after it.
    waitFor(last + "btn_lq1");
    EXPECT_EQ(bag.count(armour), 0);
    int64_t coins = bag.count(coin);
    tap(last + "btn_lq1");
    waitFor(last + "yilingwan", 2);
    EXPECT_EQ(bag.count(coin), coins + 5000);

    // The battle pass has rewards for each level, and levels can be bought.
    tap(battlePassTab);
    waitFor(claimFirstPassRewardButton);
    seconds(.3);
    picture("pass");
    coins = bag.count(coin);
    tap(claimFirstPassRewardButton);
    until(
        "the player has the reward of the first level", [&] { return bag.count(coin) == coins + 300; }, 2);
    tap(buyPassLevelsButton);
    waitFor(messageWindow);
    tap(yesButton);
    until(
        "two levels are bought", [&] { return text(passExpLabel) == "0/60"; }, 2);
    tap(claimAllPassRewardsButton);
    // Compares with a fixed number, which holds only while the player has no such potions from
    // elsewhere.
    until(
        "the player has the rewards of the bought levels", [&] { return bag.count(manaPotion) == 10; }, 2);
    closeNotices();
    // The first tap has already claimed what is free, so this one leads to the message about the
    // privilege.
    tap(claimAllPassRewardsButton);
    until("the player is told that the other rewards need a privilege",
          [] { return isToldOf("拥有特权后才能领取传奇奖励"); });
}

}  // namespace
