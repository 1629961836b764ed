#include "Bag.h"
#include "Drop.h"
#include "features/character/holyspirit/ShengLingControl.h"
#include "features/character/outfits/QiLingData.h"
#include "features/forge/insurance/events.h"
#include "features/forge/ronglian/events.h"
#include "features/forge/washing/XiLianMange.h"
#include "features/opsactivities/window/messages.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "Play.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "Tasks.h"
#include "velm/Clip.h"
#include "velm/StageObj.h"

namespace {

struct Forging : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto ringsWindow = "tejie";
    static constexpr auto forgeWindow = "zb_zhuzao";
    static constexpr auto inheritanceWindow = "xilianchuancheng";
    static constexpr auto spiritsWindow = "shengling";
    static constexpr auto furnaceWindow = "ronglian";
    static constexpr auto recycleButton = "huishou/but_1";
    static constexpr auto claimRingGoalButton = "huodong_tejie/but_shengji";
    static constexpr auto furnaceShopTab = "ronglianlu/but_sc";
    static constexpr auto buyThirdOfferButton = "ronglianlu/ronglianlu_shangcheng/list_shang/item2/btn_queren";
    static constexpr auto smeltButton = "ronglianlu/ronglianlu_ronglian/but_ronglian";
    static constexpr auto advancedSmeltButton = "ronglianlu/ronglianlu_ronglian/but_ronglian1";
    static constexpr auto moreKernelsArrow = "shouhun/clip_la";
    static constexpr auto refineTab = "tejie_xin/btn_tjsj3";
    static constexpr auto previousRingsButton = "tejie_xin/tejie_jieduan/btn_zuo";
    static constexpr auto raiseRingsButton = "tejie_xin/tejie_xin_tejie/but_jh";
    static constexpr auto ringsDoneImage = "tejie_xin/tejie_xin_tejie/lab_yjh";
    static constexpr auto insureButton = "tips/but_toubao";
    static constexpr auto newSetWindow = "tishi_shenghzuangtao";
    static constexpr auto closeNewSetButton = "tishi_shenghzuangtao/but_guanbi";
    static constexpr auto newSpiritSetWindow = "tishi_taozhuangtao1";
    static constexpr auto highestSetImage = "tishi_taozhuangtao1/zuida";
    static constexpr auto moreInsuranceButton = "toubao_1/btn_jia";
    static constexpr auto buyInsuranceButton = "toubao_1/btn_toubao";
    static constexpr auto charmsLabel = "toubao_1/lab_jifen";
    static constexpr auto insuredLabel = "toubao_1/number";

    demo::Bag* bag = nullptr;

    // Enters the game with enough coins.
    void enter(int32_t level = 60) {
        bag = &enterGrown(level).get<demo::Bag>();
        bag->give(coin, 1000000);
    }
};

TEST_F(Forging, RingsAreRaisedAndRefined) {
    constexpr int32_t shard = 210207001, grindstone = 210207002;
    enter();
    bag->give(shard, 40);
    bag->give(grindstone, 40);
    open(ringsWindow);
    EXPECT_FALSE(isShown(refineTab)) << "the player has no ring yet";
    int32_t before = myself().zhandou;
    for (int32_t level = 1; level <= 9; ++level) {
        tap(raiseRingsButton);
        until(
            "the rings have the next level", [=] { return session<GameStatic>().tejieLvl == level; }, 3);
    }
    EXPECT_GT(myself().zhandou, before);
    seconds(1);
    picture("rings");
    tap(previousRingsButton);
    seconds(.5);
    picture("rings_done");
    EXPECT_TRUE(isShown(ringsDoneImage));

    // Refining may fail. After some attempts it succeeds.
    tap(refineTab);
    seconds(.5);
    const std::string page = "tejie_xin/tejie_xin_damosuipian/", refineButton = page + "btn_tjsj",
                      levelLabel = page + "lab_5";
    const std::string level = text(levelLabel);
    for (int i = 0; i < 20 && text(levelLabel) == level; ++i) {
        tap(refineButton);
        seconds(.3);
    }
    EXPECT_NE(text(levelLabel), level);
    picture("rings_refine");
    open(skillsWindow, 2);
    picture("rings_skills");

    // Two activities reward the player for the level of his rings.
    int64_t shards = bag->count(shard);
    open("fuli", XinHuoDongGanS::TeJieDaMoId);
    seconds(1);
    picture("rings_goals");
    tap(claimRingGoalButton);
    until(
        "the player has the reward of the first activity", [&] { return bag->count(shard) == shards + 10; }, 3);

    int64_t stones = bag->count(grindstone);
    open("moneyactivity", ActivityVO::SpecialSkill);
    picture("rings_activity");
    tap(claimRingGoalButton);
    until(
        "the player has the reward of the operator's activity", [&] { return bag->count(grindstone) == stones + 3; },
        3);
}

// A main task asks the player to enhance his equipment. If he does nothing, the client shows him how, by doing it once.
TEST_F(Forging, TheGuideOfATaskEnhancesOnlyOnce) {
    constexpr int32_t firstTask = 100000001, enhancementTask = 100000018, iron = 210300002;
    demo::Role& role = enterGrown(20);
    auto& tasks = role.get<demo::Tasks>();
    tasks.giveUp(firstTask);
    tasks.take(enhancementTask);
    auto& items = role.get<demo::Bag>();
    items.give(coin, 1000);
    items.give(iron, 2);
    seconds(1);
    open(forgeWindow);
    until("the equipment is enhanced", [&] { return items.count(iron) == 1; });
    seconds(10);
    EXPECT_EQ(items.count(iron), 1) << "the client has enhanced the equipment only once";
}

// "Washing" gives random attributes to equipment. The player moves an attribute of a ring to the slot in which he wears
// rings. The slot keeps this attribute when he wears another ring.
TEST_F(Forging, SlotsInheritAttributesFromEquipment) {
    constexpr int32_t silverRing = 104000003, helmet = 109602001;
    enter();
    constexpr int32_t life = 0, defence = 9, firstRingSlot = 5, helmetSlot = 20;
    ItemRecord washed = demo::dropped(silverRing), awakened = demo::dropped(helmet);
    washed.chongzhu = {{life, 50}, {defence, 7}};
    awakened.qlvl = 2;
    bag->give(washed, Came::Silent);
    bag->give(awakened, Came::Silent);
    seconds(1);
    open(inheritanceWindow);
    const std::string window = "zb_chuancheng/", firstItem = window + "list_zuo/item0",
                      inheritButton = window + "but_cc", awakeningTab = window + "but_kcc";
    tap(firstItem);
    seconds(.5);
    picture("inherit_washed");
    tap(inheritButton);
    until(
        "the ring has no washed attributes any more", [] { return XiLianMange::washedPieces().empty(); }, 3);
    seconds(1);
    EXPECT_FALSE(session<XiLianMange>().chongzhu(firstRingSlot).empty());

    // The player wears two rings. The second inheritance goes to the empty slot, and the third one would replace it.
    washed.chongzhu = {{life, 10}};
    for (int i = 0; i < 2; ++i) {
        bag->give(washed, Came::Silent);
        seconds(1);
        tap(firstItem);
        tap(inheritButton);
        seconds(1);
    }
    EXPECT_TRUE(isSaid(the(messageWindow), "左戒指现有的生命10会被替换"));
    tap(noButton);

    // In the same way the player moves the awakening of a helmet to the slot for helmets.
    tap(awakeningTab);
    seconds(.5);
    tap(firstItem);
    seconds(.5);
    picture("inherit_awakened");
    tap(inheritButton);
    until(
        "the slot for helmets is awakened", [] { return session<QiLingData>().getQlingPartLvl(helmetSlot) == 2; }, 3);
}

// Bosses drop equipment that already has washed attributes.
TEST_F(Forging, OfSeveralPiecesWithWashedAttributesTheBestIsKept) {
    constexpr int32_t shoes = 105000041, better = 105000051;
    enter();
    for (int32_t life : {20, 30, 50, 10}) {
        ItemRecord washed = demo::dropped(shoes);
        washed.chongzhu = {{0, life}};
        bag->give(washed, Came::Picked);
    }
    until(
        "the player wears one pair of shoes", [&] { return bag->count(shoes) == 3; }, 10);
    open(bagWindow, 2);
    tap(recycleButton);
    until(
        "two of the other pairs are recycled", [&] { return bag->count(shoes) == 1; }, 3);
    EXPECT_EQ(asEquip(session<ItemDataManager>().getVoByCid(shoes))->chongzhu[0].value, 50)
        << "the player can move this attribute to his slot";
    UIopenManager::closeDialog(bagWindow);

    // The client puts shoes of a better kind on, although the player has improved the worn shoes.
    constexpr int32_t shoesPart = 11;
    ItemRecord forged = *bag->worn(shoesPart);
    forged.reglvl = 1;
    bag->change(forged);
    bag->give(better);
    until(
        "the player wears the better shoes", [&] { return !bag->count(better); }, 10);
}

TEST_F(Forging, ThePlayerIsToldWhenASetIsComplete) {
    enter(30);
    for (int32_t piece : {102000003, 103000003, 105000003}) bag->wearNew(piece);
    constexpr size_t defence = 9;  // the index of the attribute that the set brings
    double before = bag->property().at(defence);
    open(bagWindow);
    for (int32_t piece : {106000003, 105000001, 105000003}) {
        bag->wearNew(piece);
        seconds(.5);
    }
    UIopenManager::closeDialog(bagWindow);
    waitFor(newSetWindow, 3);
    seconds(.5);
    picture("set_whole");
    EXPECT_GT(bag->property().at(defence), before);
    tap(closeNewSetButton);
    waitForEnd(newSetWindow, 1);

    // Holy spirits of the same level are a set as well.
    constexpr int32_t spiritStone = 210204006, spirits = 11;
    bag->give(spiritStone, 100);
    open(spiritsWindow);
    for (int32_t spirit = 1; spirit <= spirits; ++spirit)
        for (int i = 0; i < 3; ++i) session<ShengLingControl>().req_ShengLingUpgrade(spirit);
    waitFor(newSpiritSetWindow, 3);
    seconds(.5);
    picture("set_spirits");
    EXPECT_FALSE(isShown(highestSetImage));
}

// Insured equipment isn't lost when another player kills its owner.
TEST_F(Forging, EquipmentIsInsuredWithCharms) {
    constexpr int32_t armour = 102000003, armourPart = 2, charm = 210206003;
    enter(30);
    bag->wearNew(armour);
    bag->give(charm, 10);
    seconds(1);
    Hooks::showTips(session<ItemDataManager>().getDataByPart(armourPart), true, characterWindow);
    seconds(.5);
    picture("insurance_tip");
    tap(insureButton);
    seconds(.5);
    tap(moreInsuranceButton);
    tap(moreInsuranceButton);
    EXPECT_EQ(text(charmsLabel), "10/4");
    tap(buyInsuranceButton);
    seconds(.5);
    touch(Input::Press, {20, 420});  // a tap beside the question doesn't close it
    touch(Input::Release, {20, 420});
    tap(yesButton);
    until(
        "the armour is insured", [&] { return text(insuredLabel) == "3"; }, 3);
    picture("insurance");
    EXPECT_EQ(bag->count(charm), 6);
    EXPECT_EQ(bag->worn(armourPart)->jianding, 3);

    // Lucky equipment is never lost, so it needs no insurance.
    ItemRecord lucky = *bag->worn(armourPart);
    lucky.lucky = 1;
    bag->change(lucky);
    seconds(.5);
    tap(buyInsuranceButton);
    seconds(.5);
    tap(yesButton);
    seconds(.5);
    EXPECT_EQ(bag->count(charm), 6);
}

// The player eats the kernels. Of each kind he can eat only a certain number.
TEST_F(Forging, KernelsOfBeastsMakeThePlayerStronger) {
    constexpr int32_t green = 210208001, red = 210208003;
    enter();
    bag->give(green, 60);
    bag->give(red, 2);
    seconds(1);
    constexpr size_t life = 0;  // the index of the attribute
    double lifeBefore = bag->property().at(life);
    open(forgeWindow, 1);
    const std::string page = "zb_qianghdi/shouhun/", eatButton = page + "but_fy", eatAllButton = page + "but_fy1",
                      thirdKernel = page + "item2";
    tap(eatButton);
    until(
        "one kernel is eaten", [&] { return bag->count(green) == 59; }, 3);
    seconds(1);
    picture("beastsoul");
    EXPECT_EQ(the<Clip>(moreKernelsArrow).index(), 0) << "the arrow shows that there are more kernels below";
    tap(eatAllButton);
    until(
        "the player can eat no more green kernels", [&] { return bag->count(green) == 10; }, 3);
    EXPECT_EQ(bag->property().at(life), lifeBefore + 1000);
    seconds(.5);
    EXPECT_EQ(text(thirdKernel), "赤炎兽核") << "the list still shows the red kernel in its third row";
    picture("beastsoul_full");
}

TEST_F(Forging, TheFurnaceSmeltsItemsForMoneyOfItsOwn) {
    constexpr int32_t iron = 210300002, washStone = 210206001, rare = 210208002;
    enter();
    bag->give(iron, 60);
    bag->give(washStone, 15);
    bag->give(washStone, 5, Came::Found, 0, true);  // these are bound to the player
    bag->give(rare, 2);
    seconds(1);
    int64_t before = bag->count(iron);
    open(furnaceWindow);

    // One button puts all common items into the furnace. Before they are smelted, the player is asked, because he
    // hasn't chosen them himself.
    const std::string fillButton = "ronglianlu/ronglianlu_ronglian/but_yijian";
    tap(fillButton);
    seconds(.5);
    picture("furnace_full");
    tap(smeltButton);
    seconds(.5);
    EXPECT_TRUE(isSaid(the(messageWindow), "洗炼石x20"));
    tap(yesButton);
    until(
        "the iron is smelted", [&] { return bag->count(iron) < before; }, 3);
    seconds(1);
    EXPECT_EQ(bag->count(rare), 2) << "the button doesn't put rare items into the furnace";

    // The player puts a rare item into the furnace himself. He is asked until he ticks that he isn't asked again, and
    // then once more for a much larger number.
    int32_t slot = session<ItemDataManager>().getVoByCid(rare)->id;
    auto putIn = [&](int32_t count) {
        SendEvent(Events::ronglianadd, slot - SequenceUtil::sBag + SequenceUtil::furnaceBag, count);
        seconds(.5);
        tap(smeltButton);
        seconds(.5);
    };
    putIn(1);
    EXPECT_TRUE(isSaid(the(messageWindow), "熔炼后就没有了"));
    picture("furnace");
    tap(dontAskAgainBox);
    tap(yesButton);
    until("the rare item is smelted", [&] { return bag->count(rare) == 1; });
    seconds(1);
    putIn(1);
    until("the second rare item is smelted without a question", [&] { return !bag->count(rare); });
    bag->give(rare, 9);
    seconds(1);
    slot = session<ItemDataManager>().getVoByCid(rare)->id;
    putIn(9);
    EXPECT_TRUE(isSaid(the(messageWindow), "x9（稀有）"));
    tap(noButton);

    // With the furnace's money the player buys items in its shop.
    tap(furnaceShopTab);
    seconds(.5);
    picture("furnace_shop");
    tap(buyThirdOfferButton);
    seconds(.5);
    tap(buyButton);
    seconds(.5);
    tap(yesButton);
    until(
        "the player has bought two stones", [&] { return bag->count(washStone) == 2; }, 3);
}

// The furnace has a second button for advanced smelting. The player taps it before the server has answered to the first
// one.
TEST_F(Forging, ItemsThatAreBeingSmeltedCantBeSmeltedAgain) {
    constexpr int32_t iron = 210300002;
    enter();
    bag->give(iron, 60);
    bag->give(ingot, 100);
    seconds(1);
    open(furnaceWindow);
    tap("ronglianlu/ronglianlu_ronglian/" + std::to_string(iron));
    choose("添加");
    server->line.delay = 1000;
    tap(smeltButton);
    tap(advancedSmeltButton);
    EXPECT_FALSE(isShown(messageWindow));
    seconds(3);
    EXPECT_EQ(bag->count(iron), 0);
    EXPECT_EQ(bag->count(ingot), 100);
}

}  // namespace
