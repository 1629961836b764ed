#include "Bag.h"
#include "base/amf.h"
#include "base/lists.h"
#include "combat/HookDataControl.h"
#include "config/GlobalConfig.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/battles/messages.h"
#include "Fights.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "log.h"
#include "Mailbox.h"
#include "Scene.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "script/Script.h"
#include "velm/Button.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingUtil.h"

namespace {

// The battle of two camps for the treasure of Pelmar. The winners may open a chest.
struct Camps : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto battlesWindow = "sangshi";
    static constexpr auto chestKey = "pelmarbaoxiang";
    static constexpr auto closeCampsButton = "lingdizhan_zhenying/close";
    static constexpr auto chestWindow = "pelmarbaozang";
    static constexpr auto openChestButton = "pelmarbaozang/but_kaiqi";
    static constexpr auto openingsLeftLabel = "pelmarbaozang/lab_xhby";
    static constexpr auto signUpPage = "pelmarbaozangbaoming";
    static constexpr auto signUpButton = "pelmarbaozangbaoming/btn_bm";
    static constexpr auto leadingCampLabel = "renwuyindao_pelmarbaozang/fact_name";
    static constexpr auto resultWindow = "zhenying_jiesuan";
    static constexpr auto goToChestButton = "zhenying_jiesuan/btn_zidong";

    static constexpr int32_t untilEnd = 480 * 1000;  // the length of the battle in milliseconds

    demo::Role* role = nullptr;
};

TEST_F(Camps, TheWinnersOpenTheChest) {
    role = &enterGrown(40);
    enterAt(19, 40);
    open(battlesWindow, 4);
    waitFor(signUpPage);
    picture("camps_page");
    tap(signUpButton);
    until("the player has signed up", [&] { return the<Button>(signUpButton).label() == "取消报名"; });
    waitForScene(MAP_PELMAR_WAR);
    seconds(2);
    killAll(*role);
    seconds(1);
    picture("camps_battle");
    EXPECT_EQ(text(leadingCampLabel), "领先阵营 朱雀");
    tap(closeCampsButton);

    // A camp gets points for holding a stone. The stone looks different when a camp holds it.
    constexpr int32_t stone = 800500458;
    constexpr auto freeLook = "800500500", heldLook = "800500499";
    auto look = [] { return ThingUtil::getAnimalById(stone)->body->getPart(MulitBody::BODY)->cid(); };
    EXPECT_EQ(look(), freeLook);
    demo::Player& player = role->get<demo::Player>();
    player.scene->place(player, player.scene->openNear({26, 31}));
    seconds(1);
    Hooks::checkNpc(stone);
    until("the stone belongs to the player's camp", [] { return session<KuaFuDataControl>().getNpcState(stone) == 1; });
    seconds(1.5);
    picture("camps_stone");
    EXPECT_EQ(look(), heldLook);
    EXPECT_EQ(Script::eval("KuaFuDataControl.sangShiData.index + KuaFuDataControl.sangShiData.list[0].name").text(),
              "1" + myself().nickname);
    EXPECT_EQ(Script::eval("KuaFuDataControl.intoBattID + '' + KuaFuDataControl.getNpcState(800500458)").text(),
              "307001");

    server->advance(untilEnd);
    GlobalConfig::serverTime(server->now());
    waitFor(resultWindow);
    seconds(.5);
    picture("camps_won");
    startAutoFight();  // the player still fights automatically
    seconds(2);
    tap(goToChestButton);
    waitFor(rewardsWindow);
    tap(closeRewardsButton);
    waitFor(chestWindow, 40);  // the player walks there automatically
    seconds(.5);
    picture("camps_chest");

    // The player closes the window before the light has stopped at a prize. That costs him no opening.
    tap(openChestButton);
    seconds(.4);
    UIopenManager::closeDialog(chestKey);
    open(chestKey);
    seconds(1);
    EXPECT_EQ(text(openingsLeftLabel), "还可开启3次");
    tap(openChestButton);
    until("the player has got a prize", [&] { return text(openingsLeftLabel) == "还可开启2次"; });
    seconds(2);
    picture("camps_prize");

    // The connection is lost, and the client connects again.
    expectLog(connectionError);
    role->gate->drop();
    until("the player has left the scene", [&] { return !player.scene; });
    until("the player is back", [&] { return player.scene != nullptr; });
    seconds(2);
    EXPECT_FALSE(isShown(resultWindow)) << "the player has read the result before";
}

// After the battle the client leads the player to the chest. If he doesn't open it in time, he gets a letter.
TEST_F(Camps, APlayerWhoTapsNothingGetsAPrizeOfTheChestByLetter) {
    role = &enterGrown(40);
    enterAt(19, 40);
    ask<joinBattleground, MAP_PELMAR_WAR, 1>();
    waitForScene(MAP_PELMAR_WAR);
    seconds(1);
    killAll(*role);
    server->advance(untilEnd);
    GlobalConfig::serverTime(server->now());
    waitFor(resultWindow);
    waitFor(chestWindow, 60);
    server->advance(120 * 1000);  // the player doesn't open the chest in time
    waitForScene(MAP_CAMP);
    auto& letters = role->get<demo::Mailbox>().letters;
    until(
        "the letter comes", [&] { return any(letters, [](const auto& letter) { return letter.title == "佩玛宝藏"; }); },
        70);
}

// In this test an opening of the chest costs coins. The player has enough ingots, but no coins.
TEST_F(Camps, TheChestTellsWhichMoneyIsMissing) {
    constexpr int32_t price = 5'000'000, coinsAreMissing = -1410;
    enterGame();
    Value battles = table("kf_battle"), battle = battles[MAP_PELMAR_WAR], opening = battle["box_award"][0];
    opening.set("use_money", price);
    opening.set("money_type", int32_t{MoneyUtil::Money});
    battle.set("box_award", std::vector{opening});
    battles.set(std::to_string(MAP_PELMAR_WAR), battle);

    // The client loads the changed table. The player has the price, but in ingots.
    Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{"kf_battle", battles}})));
    Play::role().get<demo::Bag>().give(MoneyUtil::Yuanbao, price);
    open(chestKey);
    seconds(1);
    tap(openChestButton);
    EXPECT_TRUE(isToldOf(language(coinsAreMissing)));
}

}  // namespace
