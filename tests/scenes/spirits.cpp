#include "Bag.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"
#include "script/Script.h"

namespace {

// Spirits (元神) are worn like equipment, each kind in its own slot.
constexpr int32_t common = 115400102, rare = 115400104;  // for the first slot
constexpr int32_t fine = 115400203, finest = 115400205;  // for the second slot
constexpr int32_t stone = 210204011;                     // pays for a star of a spirit

// The player wears spirits, feeds them, and hands their levels on to better ones.
struct SpiritEquipment : Play {
    // Components of the windows that the tests use
    static constexpr auto spiritsWindow = "yuanshen";
    static constexpr auto spiritsTab = "yuanshendi/but_ys";
    static constexpr auto spiritBagButton = "yuanshen_yuanshen/btn_beibao";
    static constexpr auto resonanceButton = "yuanshen_yuanshen/btn_dj";
    static constexpr auto sumButton = "yuanshen_yuanshen/btn_zsx";
    static constexpr auto resonanceWindow = "yuanshen_shuxing1";
    static constexpr auto confirmChoiceButton = "yuanshen_beibao/btn_queding";
    static constexpr auto firstInSpiritBag = "yuanshen_beibao/grid/item0";
    static constexpr auto firstWornSpirit = "yuanshen_guaiwu/list_xz/item0";
    static constexpr auto thirdFoodSlot = "yuanshen_shengji_you/list_gezi/item2";
    static constexpr auto feedButton = "yuanshen_shengji_you/btn_ts";
    static constexpr auto chooseFoodButton = "yuanshen_shengji_you/btn_fr";
    static constexpr auto progressLabel = "yuanshen_shengji_you/lab_jindu";
    static constexpr auto expOfFoodLabel = "yuanshen_shengji_you/lab_exp";
    static constexpr auto raiseStarButton = "yuanshen_shengxing_you/btn_xs";
    static constexpr auto chooseHeirButton = "yuansheng_chuancheng/btn_jia1";
    static constexpr auto heirCard = "yuansheng_chuancheng/card_2";
    static constexpr auto handOnButton = "yuansheng_chuancheng/btn_cc";

    // The buttons of a spirit's card
    static constexpr auto levelButton = "but_1", starButton = "but_2", inheritButton = "but_3";
    demo::Bag* bag = nullptr;

    void enter() {
        demo::Role& role = enterGrown(60);
        bag = &role.get<demo::Bag>();
        bag->give(common);
        bag->give(stone, 50);
        bag->give(coin, 100000);
        UIopenManager::Open({spiritsWindow});
        seconds(1);
    }
    // The spirit that the player wears in the first slot
    const ItemRecord& worn() const { return bag->at(SequenceUtil::YuanXQ + 401); }
    static std::string slotInBag(int32_t cid) { return "yuanshen_beibao/" + std::to_string(cid); }
    void wearBest() {
        tap(spiritBagButton);
        seconds(.5);
        picture("spirits_bag");
        tap(confirmChoiceButton);
        until(
            "the player wears a spirit", [&] { return !bag->list(SequenceUtil::YuanXQ).items.empty(); }, 3);
        seconds(1);
    }
    // Opens the card of the worn spirit and taps one of its buttons.
    void openCard(const std::string& button) {
        tap(spiritsTab);
        seconds(.5);
        tap(firstWornSpirit);
        seconds(.5);
        picture("spirits_detail");
        tap("yuanshen_xiangqing/" + button);
        seconds(1);
    }
    // Chooses the first spirit of the bag to inherit the levels of the worn one.
    void chooseHeir() {
        tap(chooseHeirButton);
        seconds(.5);
        tap(firstInSpiritBag);
        seconds(.5);
    }
    template <class F> void untilWorn(const std::string& what, F holds) {
        until(
            what, [&] { return holds(worn()); }, 3);
        seconds(1);
    }
};

TEST_F(SpiritEquipment, ASpiritIsFedImprovedAndInheritedByABetterOne) {
    enter();
    bag->give(finest);
    int32_t before = myself().zhandou;
    wearBest();
    EXPECT_GT(myself().zhandou, before) << "the spirit makes the player stronger";
    picture("spirits_codex");

    // A script reads which spirit the player wears. Then it opens the bag in which the player chooses spirits as food.
    // The worn spirit isn't there.
    EXPECT_EQ(Script::eval("NewYuanShenGan.Instance.getPartEquip(401).cid + '' + NewYuanShenGan.sligeGan(401)").text(),
              "115400102false");
    Script::execute("NewYuanShenBag.showView(8)");
    seconds(.5);
    EXPECT_FALSE(isShown(slotInBag(common)));
    Script::execute("NewYuanShenBag.closeView()");

    // The player feeds his spirit with two others. He has taken a third one out of the food.
    bag->give(common, 2);
    bag->give(common);
    bag->give(fine);
    openCard(levelButton);
    picture("spirits_level");
    tap(thirdFoodSlot);
    tap(feedButton);
    untilWorn("the spirit has the next level", [](const ItemRecord& piece) { return piece.lucky == 2; });
    EXPECT_EQ(worn().exp_qiu, 20) << "the rest of the food counts for the next level";
    EXPECT_EQ(text(progressLabel), "20/40");
    EXPECT_EQ(text(expOfFoodLabel), "可获得经验：0")
        << "neither the spirit that the player has left out nor a better one is chosen as food";
    // Removes the two spirits that are left in the bag.
    for (int left = 0; left < 2; ++left) bag->take(bag->list(SequenceUtil::YuanBag).items.at(0).seq, 1, Went::Silent);

    // The player raises the spirit's star.
    openCard(starButton);
    picture("spirits_star");
    tap(raiseStarButton);
    untilWorn("the spirit has another star", [](const ItemRecord& piece) { return piece.reglvl == 2; });

    // The player chooses an heir: the spirit in his bag that will get the levels of the worn spirit. When the heir
    // disappears from the bag, the player can choose again.
    bag->give(rare);
    openCard(inheritButton);
    chooseHeir();
    bag->take(bag->list(SequenceUtil::YuanBag).items.at(0).seq, 1, Went::Silent);
    seconds(.5);
    EXPECT_TRUE(isShown(chooseHeirButton));

    // The player chooses another heir and hands the levels on to it. Before the server has answered, he chooses a third
    // spirit as the next heir.
    bag->give(rare);
    seconds(.5);
    chooseHeir();
    picture("spirits_inherit");
    bag->give(common);
    server->line.delay = 1000;  // milliseconds until answers arrive
    tap(handOnButton);
    tap(heirCard);
    seconds(.5);
    tap(slotInBag(common));
    untilWorn("the worn spirit has handed its levels on", [](const ItemRecord& piece) { return piece.lucky == 1; });
    seconds(1);
    EXPECT_TRUE(isShown(heirCard)) << "the next heir stays chosen";
    server->line.delay = 0;

    // Removes the next heir. The spirit that is left in the bag has got the levels.
    bag->take(bag->list(SequenceUtil::YuanBag).items.at(1).seq, 1, Went::Silent);
    const ItemRecord heir = bag->list(SequenceUtil::YuanBag).items.at(0);
    EXPECT_EQ(heir.cid, rare);
    EXPECT_EQ(std::tuple(heir.lucky, heir.reglvl, heir.exp_qiu), std::tuple(2, 2, 20));

    // A spirit that comes into the bag while the window is open isn't chosen as food automatically.
    openCard(levelButton);
    bag->give(common);
    seconds(.5);
    tap(feedButton);
    seconds(1);
    EXPECT_EQ(bag->list(SequenceUtil::YuanBag).items.size(), 2);

    // The player ticks the spirit that he wants to feed. The tick stays on this spirit when another one comes into the
    // bag.
    tap(chooseFoodButton);
    seconds(.5);
    tap(slotInBag(rare));
    bag->give(common);
    seconds(.5);
    tap(confirmChoiceButton);
    seconds(.5);
    tap(feedButton);
    confirm();  // asks because this spirit has levels
    until(
        "the chosen spirit is fed", [&] { return bag->list(SequenceUtil::YuanBag).items.size() == 2; }, 3);

    // The windows with the sums of all spirits
    tap(spiritsTab);
    seconds(.5);
    tap(resonanceButton);
    seconds(.5);
    picture("spirits_resonance");
    tap(resonanceWindow);
    seconds(.5);
    tap(sumButton);
    seconds(.5);
    picture("spirits_sum");
}

}  // namespace
