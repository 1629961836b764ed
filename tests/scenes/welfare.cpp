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

struct Welfare : Play {
    void enter() {
        enterGame();
        open("fuli");
        waitFor("kaifumubiao_meiridenglu");
    }
    int64_t ingots() { return role().get<demo::Bag>().count(1); }
};

TEST_F(Welfare, ComingEveryDayIsRewarded) {
    enter();
    picture("welfare_days");
    int64_t before = ingots();
    tap("kaifumubiao_meiridenglu/btn_lingqu");
    until(
        "the first day's reward is there", [&] { return ingots() == before + 50; }, 2);
    EXPECT_EQ(the<List>("kaifumubiao_meiridenglu/list_ts").selectedIndex(), 1);

    tap("fuli/btnbox/item1");
    waitFor("fuli_qiandao_new/list_jiangli/item0/btn_qd");
    picture("welfare_signin");
    tap("fuli_qiandao_new/list_jiangli/item0/btn_qd");
    waitFor("fuli_qiandao_new/list_jiangli/item0/ylq");

    tap("fuli/btnbox/item2");
    waitFor("fuli_zaixianjiangli/lite_item/item0/lab_sysj");
    picture("welfare_online");
    seconds(62);
    tap("fuli_zaixianjiangli/lite_item/item0/but_duihuan");
    until(
        "the reward for a minute is taken",
        [] {
            auto& all = session<XinHuoDongGanS>();
            return all.stateOf(1004, all.getOtherHDArr(1004)[0].kindex) == XinHuoDong::Taken;
        },
        2);

    passDays(3);
    enter();
    EXPECT_TRUE(isShown("kaifumubiao_meiridenglu/btn_lingqu")) << "the second day on which he comes";
    tap("fuli/btnbox/item1");
    waitFor("fuli_qiandao_new/list_jiangli/item1/btn_bq");
    EXPECT_TRUE(isShown("fuli_qiandao_new/list_jiangli/item3/btn_qd"));
    picture("welfare_late");
    before = ingots();
    tap("fuli_qiandao_new/list_jiangli/item1/btn_bq");
    waitFor("xinxitishi");
    tap("xinxitishi/but_1");
    waitFor("fuli_qiandao_new/list_jiangli/item1/ylq");
    EXPECT_EQ(ingots(), before - 10);

    demo::recharge(role(), 2000);
    seconds(1);  // with his privilege another day costs nothing, and brings ten ingots
    before = ingots();
    tap("fuli_qiandao_new/list_jiangli/item2/btn_bq");
    waitFor("fuli_qiandao_new/list_jiangli/item2/ylq");
    EXPECT_EQ(ingots(), before + 10);
}

TEST_F(Welfare, APhoneIsBoundWithTheCodeThatItGets) {
    enter();
    open("fuli", 1022);
    waitFor("bangdingshouji/btn_lingqu");
    picture("phone");
    tap("bangdingshouji/btn_lingqu");
    waitFor("bangdingshouji_xiao");
    type("bangdingshouji_xiao/text_num", "13800138000");
    tap("bangdingshouji_xiao/btn_yanzhengma");
    auto& letters = role().get<demo::Mailbox>().letters;
    auto codeIn = [&] {
        for (const auto& letter : letters)
            if (letter.title == "验证码") return letter.text.substr(letter.text.find_first_of("0123456789"), 6);
        return std::string();
    };
    until("the code has come", [&] { return !codeIn().empty(); });
    type("bangdingshouji_xiao/text_num1", "000000");
    tap("bangdingshouji_xiao/but_bangding");
    seconds(1);
    EXPECT_TRUE(isShown("bangdingshouji_xiao")) << "a wrong code binds nothing";
    picture("phone_code");
    type("bangdingshouji_xiao/text_num1", codeIn());
    tap("bangdingshouji_xiao/but_bangding");
    waitFor("bangdingshouji/yibangding");
    EXPECT_FALSE(isShown("bangdingshouji/btn_lingqu"));
    EXPECT_EQ(letters.back().title == "绑定手机" || letters.front().title == "绑定手机", true);
}

TEST_F(Welfare, PrayersBringMoneyAndExperience) {
    enter();
    auto& bag = role().get<demo::Bag>();
    bag.give(1, 10);
    openPage(XinHuoDongGanS::qifuId, "fuli_qifu");
    picture("welfare_prayer");
    int64_t coins = bag.count(4);
    tap("fuli_qifu/btn_qifu1");
    until("the first prayer is free", [&] { return bag.count(4) == coins + 2000; });
    until("the next one isn't", [&] { return text("fuli_qifu/lab_jia1") == "5"; });
    int64_t before = ingots();
    tap("fuli_qifu/btn_qifu1");
    confirm();
    until("it is paid for", [&] { return bag.count(4) == coins + 5000 && ingots() == before - 5; });
    tap("fuli_qifu/btn_qifu2");
    until("there is experience as well", [&] { return text("fuli_qifu/lab_jia2") == "5"; });
}

TEST_F(Welfare, ABusyDayOpensChests) {
    enter();
    demo::Role& role = Play::role();
    demo::did(role, demo::Deed::Killed, 0, 20);
    open("huoyuedu");
    waitFor("huoyuedu_mubiao/btn_lingqu");
    EXPECT_EQ(text("huoyuedu_mubiao/lab_dq"), "40");
    seconds(.3);
    picture("liveness");
    int64_t coins = role.get<demo::Bag>().count(4);
    tap("huoyuedu_mubiao/btn_lingqu");
    until(
        "the chest's coins are there", [&] { return role.get<demo::Bag>().count(4) == coins + 200; }, 2);
    tap("huoyuedu/btn_meiri");
    seconds(.3);
    picture("liveness_today");
}

TEST_F(Welfare, TheFirstToReachALevelAreRewarded) {
    enter();
    demo::Role& role = Play::role();
    tap("fuli/btn_kf");
    waitFor("kaifu_dengji/list_dj/item0/lab_jd");
    EXPECT_EQ(text("kaifu_dengji/list_dj/item0/lab_jd"), "1/5");
    while (role.record.lvl < 10) demo::gainExp(role, 1000);
    seconds(4);
    open("fuli", 1);  // news about the levels has covered it
    waitFor("kaifu_dengji/list_dj/item1/btn_lq");
    seconds(1);
    picture("race");
    int64_t coins = role.get<demo::Bag>().count(4);
    tap("kaifu_dengji/list_dj/item0/btn_lq");
    until(
        "the reward is there", [&] { return role.get<demo::Bag>().count(4) == coins + 500; }, 2);
    until(
        "the next goal stands first", [&] { return text("kaifu_dengji/list_dj/item0/lab_bt") == "达到10级"; }, 2);
}

TEST_F(Welfare, AWeekHasChallengesAndASeasonLevels) {
    enter();
    demo::Role& role = Play::role();
    auto& bag = role.get<demo::Bag>();
    bag.give(102100001);
    open("huoyuedu", 2);
    const std::string last = "zhouchang/ChouChangListItem/";
    waitFor(last + "lab_lq1");
    demo::did(role, demo::Deed::Killed, 0, 300);
    until("the page follows: only equipment is left",
          [&] { return text(last + "list_team2/item0/lab_1") == "提交20级装备"; });
    seconds(.3);
    picture("week");
    tap(last + "list_team2/item0/btn_qw");
    waitFor("tijiaozhuangbei");
    seconds(.3);
    tap("tijiaozhuangbei/102100001");
    seconds(.1);
    picture("week_handin");
    tap("tijiaozhuangbei/but_goumai");
    confirm();  // he could wear it
    waitFor(last + "btn_lq1");
    EXPECT_EQ(bag.count(102100001), 0);
    int64_t coins = bag.count(4);
    tap(last + "btn_lq1");
    waitFor(last + "yilingwan", 2);
    EXPECT_EQ(bag.count(4), coins + 5000);

    tap("huoyuedu/btn_zhanling");
    waitFor("zhanling/list_mf/item0/btn_lq");
    seconds(.3);
    picture("pass");
    coins = bag.count(4);
    tap("zhanling/list_mf/item0/btn_lq");
    until(
        "the first level's award is there", [&] { return bag.count(4) == coins + 300; }, 2);
    tap("zhanling/btn_gmdj");
    waitFor("xinxitishi");
    tap("xinxitishi/but_1");
    until(
        "two levels are bought", [&] { return text("zhanling/lab_sh") == "0/60"; }, 2);
    tap("zhanling/btn_peiyan");
    until(
        "all awards are there", [&] { return bag.count(210200002) == 10; }, 2);
    closeNotices();
    tap("zhanling/btn_peiyan");
    until("he hears what the others wait for", [] { return isToldOf("拥有特权后才能领取传奇奖励"); });
}

}  // namespace
