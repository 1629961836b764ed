#include "Bag.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"
#include "script/Script.h"

namespace {

constexpr int32_t common = 115400102, rare = 115400104, stone = 210204011;  // of the first part
constexpr int32_t finest = 115400205, fine = 115400203;                     // of the second one

struct SpiritEquipment : Play {
    demo::Bag* bag = nullptr;

    void enter() {
        demo::Role& role = enterGrown(60);
        bag = &role.get<demo::Bag>();
        bag->give(common);
        bag->give(stone, 50);
        bag->give(4, 100000);
        UIopenManager::Open({"yuanshen"});
        seconds(1);
    }
    const ItemRecord& worn() const { return bag->at(SequenceUtil::YuanXQ + 401); }
    void wearBest() {
        tap("yuanshen_yuanshen/btn_beibao");
        seconds(.5);
        picture("spirits_bag");
        tap("yuanshen_beibao/btn_queding");
        until(
            "something is worn", [&] { return !bag->list(SequenceUtil::YuanXQ).items.empty(); }, 3);
        seconds(1);
    }
    // From the card of the worn one.
    void open(const std::string& button) {
        tap("yuanshendi/but_ys");
        seconds(.5);
        tap("yuanshen_guaiwu/list_xz/item0");
        seconds(.5);
        picture("spirits_detail");
        tap("yuanshen_xiangqing/" + button);
        seconds(1);
    }
    void chooseHeir() {
        tap("yuansheng_chuancheng/btn_jia1");
        seconds(.5);
        tap("yuanshen_beibao/grid/item0");
        seconds(.5);
    }
    template <class F> void untilWorn(const std::string& what, F holds) {
        until(
            what, [&] { return holds(worn()); }, 3);
        seconds(1);
    }
};

TEST_F(SpiritEquipment, GrowsAndIsHandedOn) {
    enter();
    bag->give(finest);
    int32_t before = myself().zhandou;
    wearBest();
    EXPECT_GT(myself().zhandou, before) << "it counts for him";
    picture("spirits_codex");
    EXPECT_EQ(Script::eval("NewYuanShenGan.Instance.getPartEquip(401).cid + '' + NewYuanShenGan.sligeGan(401)").text(),
              "115400102false");
    Script::execute("NewYuanShenBag.showView(8)");
    seconds(.5);
    EXPECT_FALSE(isShown("yuanshen_beibao/" + std::to_string(common))) << "what he wears isn't fed";
    Script::execute("NewYuanShenBag.closeView()");

    bag->give(common, 2);
    bag->give(common);
    bag->give(fine);
    open("but_1");
    picture("spirits_level");
    tap("yuanshen_shengji_you/list_gezi/item2");
    tap("yuanshen_shengji_you/btn_ts");
    untilWorn("it has risen by what it was fed", [](const ItemRecord& piece) { return piece.lucky == 2; });
    EXPECT_EQ(worn().exp_qiu, 20) << "the rest counts for the next level";
    EXPECT_EQ(text("yuanshen_shengji_you/lab_jindu"), "20/40");
    EXPECT_EQ(text("yuanshen_shengji_you/lab_exp"), "可获得经验：0")
        << "what he has left out stays out, and so does what is better than the one that eats";
    for (int left = 0; left < 2; ++left) bag->take(bag->list(SequenceUtil::YuanBag).items.at(0).seq, 1, Went::Silent);

    open("but_2");
    picture("spirits_star");
    tap("yuanshen_shengxing_you/btn_xs");
    untilWorn("it has a star more", [](const ItemRecord& piece) { return piece.reglvl == 2; });

    bag->give(rare);
    open("but_3");
    chooseHeir();
    bag->take(bag->list(SequenceUtil::YuanBag).items.at(0).seq, 1, Went::Silent);
    seconds(.5);
    EXPECT_TRUE(isShown("yuansheng_chuancheng/btn_jia1")) << "what is gone lies there no longer";
    bag->give(rare);
    seconds(.5);
    chooseHeir();
    picture("spirits_inherit");
    bag->give(common);
    server->line.delay = 1000;
    tap("yuansheng_chuancheng/btn_cc");
    tap("yuansheng_chuancheng/card_2");
    seconds(.5);
    tap("yuanshen_beibao/" + std::to_string(common));
    untilWorn("the other one has it all", [](const ItemRecord& piece) { return piece.lucky == 1; });
    seconds(1);
    EXPECT_TRUE(isShown("yuansheng_chuancheng/card_2")) << "what he has chosen since stays";
    server->line.delay = 0;
    bag->take(bag->list(SequenceUtil::YuanBag).items.at(1).seq, 1, Went::Silent);
    const ItemRecord heir = bag->list(SequenceUtil::YuanBag).items.at(0);
    EXPECT_EQ(heir.cid, rare);
    EXPECT_EQ(std::tuple(heir.lucky, heir.reglvl, heir.exp_qiu), std::tuple(2, 2, 20));

    open("but_1");
    bag->give(common);
    seconds(.5);
    tap("yuanshen_shengji_you/btn_ts");
    seconds(1);
    EXPECT_EQ(bag->list(SequenceUtil::YuanBag).items.size(), 2) << "what has just come isn't fed by itself";
    tap("yuanshen_shengji_you/btn_fr");
    seconds(.5);
    tap("yuanshen_beibao/" + std::to_string(rare));
    bag->give(common);
    seconds(.5);
    tap("yuanshen_beibao/btn_queding");
    seconds(.5);
    tap("yuanshen_shengji_you/btn_ts");
    confirm();  // it has grown
    until(
        "what was ticked is fed, although something has come since",
        [&] { return bag->list(SequenceUtil::YuanBag).items.size() == 2; }, 3);

    tap("yuanshendi/but_ys");
    seconds(.5);
    tap("yuanshen_yuanshen/btn_dj");
    seconds(.5);
    picture("spirits_resonance");
    tap("yuanshen_shuxing1");
    seconds(.5);
    tap("yuanshen_yuanshen/btn_zsx");
    seconds(.5);
    picture("spirits_sum");
}

}  // namespace
