#include "Bag.h"
#include "features/activities/frame/messages.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Heroes.h"
#include "Play.h"
#include "Recharged.h"
#include "screens/panels/UIopenManager.h"
#include "Tasks.h"

namespace {

using Activities = XinHuoDongGanS;

// Activities of a new server: draws, rewards for players who buy ingots, and shops.
struct Offers : Play {
    // Components of the windows that the tests use
    static constexpr auto welfareWindow = "fuli";
    static constexpr auto luckyWheelWindow = "choujiang";
    static constexpr auto firstPurchaseWindow = "xinshouchong";
    static constexpr auto artifactsKey = "shengqijihuo";
    static constexpr auto treasureWindow = "baozang";
    static constexpr auto ingotWheel = "yuanbaozhuanpan";
    static constexpr auto drawOnceButton = "yuanbaozhuanpan/btn_cj";
    static constexpr auto claimPoolButton = "yuanbaozhuanpan/btn_lianzhi2";
    static constexpr auto pointsWheel = "zhuanpan";
    static constexpr auto turnWheelButton = "zhuanpan/btn_cj";
    static constexpr auto pointsLabel = "zhuanpan/lab_2";
    static constexpr auto turnsLeftLabel = "zhuanpan/lab_4";
    static constexpr auto luckyStarPage = "tehui_xingyunxing";
    static constexpr auto drawStarButton = "tehui_xingyunxing/but_shengji";
    static constexpr auto starPriceLabel = "tehui_xingyunxing/shengyutime";
    static constexpr auto mazePage = "migong_huodong";
    static constexpr auto walkMazeButton = "migong_huodong/btn_kaishi";
    static constexpr auto magicBoxPage = "huodong_mohe";
    static constexpr auto buyFiveBoxesButton = "huodong_mohe/but_gm5";
    static constexpr auto boxCountLabel = "huodong_mohe/lab_dq";
    static constexpr auto guideArrow = "xinshouzhiyin";
    static constexpr auto firstRechargeWindow = "shoucicongzhi";
    static constexpr auto claimFirstRechargeButton = "shoucicongzhi/btn_chongzhi";
    static constexpr auto firstDailyReward = "kaifu_dengji/list_dj/item0";
    static constexpr auto claimDailyRewardButton = "kaifu_dengji/list_dj/item0/btn_lq";
    static constexpr auto dailyRewardTitle = "kaifu_dengji/list_dj/item0/lab_bt";
    static constexpr auto buyPackButton = "kaifu_tehui/but_gm";
    static constexpr auto buyFirstShopItemButton = "shenmi_shangdian/list_sd/item0/btn_sd";
    static constexpr auto buySecondShopItemButton = "shenmi_shangdian/list_sd/item1/btn_sd";
    static constexpr auto refreshShopButton = "shenmi_shangdian/btn_zidong";
    static constexpr auto rentWeaponButton = "tehui_shenqizulin/list_chengjiu/item0/but_gm";
    static constexpr auto secondWeaponPrice = "tehui_shenqizulin/list_chengjiu/item1/base_price";
    static constexpr auto rentBestWeaponButton = "tehui_shenqizulin/list_chengjiu/item2/but_sj";
    static constexpr auto investButton = "tehui_touzilicai/but_shengji";
    static constexpr auto artifactsWindow = "jihuo_di";
    static constexpr auto buyArtifactButton = "jihuo_di/jihuo1/btn_gm";

    // Whether a reward of an activity can be claimed, is claimed already, or can't be claimed yet. `place` is its index
    // among the rewards that are offered today.
    static int32_t stateOf(int32_t id, int32_t place) {
        Activities::Rows rows = session<Activities>().getOtherHDArr(id);
        int32_t firstRow = rows.empty() ? 0 : rows[0].kindex;
        return session<Activities>().stateOf(id, place + firstRow);
    }
};

TEST_F(Offers, AWheelThatIsTurnedWithTicketsBringsIngots) {
    constexpr int32_t ticket = 210290001;
    demo::Role& role = enterGrown(20);
    demo::recharge(role, 100);  // brings the first VIP level
    role.get<demo::Bag>().give(ticket, 2);
    seconds(1);
    open(pointsWheel);
    waitFor(ingotWheel);
    picture("wheel");
    tap(drawOnceButton);
    until("one ticket is used", [&] { return count(ticket) == 1; });
    seconds(3);
    picture("wheel_won");

    // Each turn adds ingots to a pool, which the player can claim.
    int32_t pool = session<Activities>().special(Activities::IngotPool);  // for this wheel: the ingots in the pool
    EXPECT_GT(pool, 0);
    int64_t before = count(ingot);
    tap(claimPoolButton);
    until("the player has the ingots of the pool", [&] { return count(ingot) == before + pool; });
    EXPECT_EQ(session<Activities>().special(Activities::IngotPool), 0);
    role.send(listActivities, ActivityList{});
    waitForEnd(ingotWheel);  // the window closes because no activity is open any more
}

TEST_F(Offers, APlayerWhoBuysIngotsGetsPointsForTheLuckyWheel) {
    constexpr int prizes = 8;
    demo::Role& role = enterGrown(20);
    seconds(1);
    open(luckyWheelWindow);
    waitFor(pointsWheel);
    tap(turnWheelButton);
    seconds(.3);
    EXPECT_FALSE(the(turnWheelButton).disabled()) << "without points the wheel doesn't turn";
    demo::recharge(role, 35);  // the player buys ingots
    until("the player has points", [&] { return text(pointsLabel) == "我的积分：35"; });

    // The wheel turns twice. Each prize can be won once.
    for (int won = 1; won <= 2; ++won) {
        tap(turnWheelButton);
        until("the wheel turns", [&] { return the(turnWheelButton).disabled(); });
        until("the wheel has stopped", [&] { return !the(turnWheelButton).disabled(); });
        seconds(1);
        if (isShown(rewardsWindow)) tap(closeRewardsButton);
        EXPECT_EQ(text(turnsLeftLabel), "剩余抽奖次数：" + std::to_string(prizes - won));
    }

    // The server sends a message about another wheel. The points for this wheel stay as they are.
    role.send(listActivities, ActivityList{1, {{Activities::XiaoHaoZhuanId, {}, {{0, XinHuoDong::Claimable}}}}, {}});
    seconds(.5);
    EXPECT_EQ(text(pointsLabel), "我的积分：5");  // "my points: 5"
    picture("luckywheel");
}

TEST_F(Offers, EachDrawOfTheLuckyStarAndEachStepOfTheMazeBringsAPrize) {
    constexpr int32_t magicBoxes = 2036, magicBox = 210290003;
    demo::Role& role = enterGrown(20);
    role.get<demo::Bag>().give(ingot, 1000);
    seconds(1);
    openPage(Activities::XingYunZPid, luckyStarPage);
    picture("luckystar");
    tap(drawStarButton);
    confirm();
    auto prizesOf = [](int32_t activity) { return session<Activities>().getAwartdBySounInd(activity)->anum.size(); };
    until("a prize is won", [&] { return prizesOf(Activities::XingYunZPid) == 1; });
    until("the next draw costs more", [&] { return text(starPriceLabel) == "30"; });
    picture("luckystar_won");

    // During the animation of the next draw the player opens the page of another activity, and draws there as well.
    constexpr int32_t wishingStar = 2060;
    tap(drawStarButton);
    confirm();
    openPage(wishingStar, luckyStarPage);
    EXPECT_EQ(text(starPriceLabel), "50");
    tap(drawStarButton);
    confirm();
    until("the other activity brings a prize", [&] { return prizesOf(wishingStar) == 1; });
    EXPECT_EQ(prizesOf(Activities::XingYunZPid), 2u) << "the player has paid for the second draw";

    // The player walks through a maze, step by step.
    openPage(Activities::ZouMiGongId, mazePage);
    for (int32_t step = 0; step < 4; ++step) {
        tap(walkMazeButton);
        until("the step is done", [&] { return stateOf(Activities::ZouMiGongId, step) == XinHuoDong::Taken; });
        seconds(1);
    }
    seconds(.5);
    picture("maze_activity");

    // The player buys five magic boxes.
    openPage(magicBoxes, magicBoxPage);
    tap(buyFiveBoxesButton);
    tap(yesButton);
    until("there are five boxes", [&] { return text(boxCountLabel) == "5"; });
    EXPECT_EQ(count(magicBox), 5);
    picture("magicbox");
}

TEST_F(Offers, TheGuideShowsHowTreasuresAreDrawn) {
    constexpr int32_t treasureKey = 210200113, firstTask = 100000001, treasureTask = 100000044;
    demo::Role& role = enterGrown(20);
    role.get<demo::Bag>().give(treasureKey, 5);
    role.get<demo::Tasks>().giveUp(firstTask);
    role.get<demo::Tasks>().take(treasureTask);
    seconds(1);
    open(treasureWindow);
    waitFor(guideArrow);
    picture("treasure_guided");
    until(
        "the guide has drawn once", [&] { return count(treasureKey) < 5; }, 12);
    seconds(2);
    picture("treasure_guided_further");
}

TEST_F(Offers, APlayerWhoBuysIngotsGetsRewards) {
    demo::Role& role = enterGrown(20);
    seconds(1);

    // The first purchase brings a reward on several days.
    EXPECT_EQ(stateOf(Activities::XinShouChongId, 0), XinHuoDong::NotYet);
    demo::recharge(role, 100);  // the player buys ingots
    until("the first reward can be claimed",
          [&] { return stateOf(Activities::XinShouChongId, 0) == XinHuoDong::Claimable; });
    open(firstPurchaseWindow);
    waitFor(firstRechargeWindow);
    picture("firstrecharge");
    tap(claimFirstRechargeButton);
    until("the first reward is claimed", [&] { return stateOf(Activities::XinShouChongId, 0) == XinHuoDong::Taken; });
    EXPECT_EQ(stateOf(Activities::XinShouChongId, 1), XinHuoDong::NotYet)
        << "the second reward can be claimed on the next day";

    // Each day on which the player buys ingots brings a reward.
    openPage(Activities::dayChongzhiId, claimDailyRewardButton);
    picture("recharge_today");
    int64_t coins = count(coin);
    tap(claimDailyRewardButton);
    until("the day's reward is there", [&] { return count(coin) > coins; });
    openPage(Activities::leijiCZId, "kaifu_lianxuchongzhi2");
    picture("recharge_days");
    openPage(Activities::ChongZhiGiftId, "kaifu_dengji");
    picture("recharge_sum");
    setDay(role, 100);  // by now the server has been merged with others, and other rewards are offered
    openPage(Activities::dayChongzhiId, firstDailyReward);
    EXPECT_EQ(text(dailyRewardTitle), "今日充值300元宝");  // "buy 300 ingots today"
}

TEST_F(Offers, ShopsRentalsAndInvestmentsArePaidWithIngots) {
    demo::Role& role = enterGrown(30);
    role.get<demo::Bag>().give(ingot, 3000);
    seconds(1);

    // The player buys a pack.
    openPage(Activities::tehuiId, buyPackButton);
    picture("packs");
    tap(buyPackButton);
    confirm();
    until("the pack is bought", [&] { return stateOf(Activities::tehuiId, 0) == XinHuoDong::Taken; });
    EXPECT_EQ(count(ingot), 2940);

    // The player looks at some shops.
    openPage(Activities::MeiRiTehuiId, "meiritehui/list_th/item0/but_gm");
    picture("packs_daily");
    openPage(Activities::FuLiLibaoId2, "fuli_baoxiang/but_jl");
    picture("boxes");
    openPage(Activities::ShiZhuanGouId, "huodong_shizhuanggoumai/but_goumai");
    picture("outfit");
    openPage(Activities::ShenMiShangId, buyFirstShopItemButton);
    picture("mysteryshop");

    // The mystery shop gets other goods every two hours.
    int32_t end = session<Activities>().special(Activities::MysteryShopEnd);
    server->advance(2 * 3'600'000);
    until("the shop has other goods", [&] { return session<Activities>().special(Activities::MysteryShopEnd) > end; });

    // The player asks the shop for other goods. Before the server has answered, he taps an item of the old goods.
    server->line.delay = 2000;  // milliseconds until answers arrive
    tap(refreshShopButton);
    confirm();
    tap(buySecondShopItemButton);
    EXPECT_TRUE(isToldOf("商品已经更换")) << "the player would get another item than the one that he has tapped";
    server->line = {};

    // The player rents a divine weapon, which makes him stronger, and then a better one for the difference.
    openPage(Activities::shenqiZuLinId, rentWeaponButton);
    picture("rental");
    int64_t power = role.record.zhandou;
    tap(rentWeaponButton);
    confirm();
    until("the price of a better weapon is lower", [&] { return text(secondWeaponPrice) == "200"; });
    EXPECT_EQ(count(ingot), 2820);
    EXPECT_GT(role.record.zhandou, power);
    tap(rentBestWeaponButton);
    confirm();
    until("the rental has no red dot, because the player has the best weapon",
          [] { return !session<Activities>().sateByHid(Activities::shenqiZuLinId); });
    role.get<demo::Bag>().give(ingot, 500);
    UIopenManager::closeDialog(welfareWindow);
    EXPECT_FALSE(session<Activities>().sateByHid(Activities::tehuiId))
        << "the packs have no red dot any more, because the player has seen them";

    // The player invests ingots, and gets more back when he reaches certain levels.
    openPage(Activities::CaoZhiLiCai, investButton);
    picture("invest");
    tap(investButton);
    confirm();
    until("the player can claim ingots for his level",
          [&] { return stateOf(Activities::CaoZhiLiCai, 1) == XinHuoDong::Claimable; });
    seconds(.5);
    picture("invested");

    // The player buys an artifact for his heroes.
    open(artifactsKey);
    waitFor(artifactsWindow);
    picture("artifacts");
    auto attack = [&] {
        constexpr size_t highestAttack = 3;  // its place in the list of attributes
        return role.get<demo::Heroes>().strength(1)[highestAttack];
    };
    double before = attack();
    tap(buyArtifactButton);
    confirm();
    until("the heroes are stronger", [&] { return attack() > before; });
}

}  // namespace
