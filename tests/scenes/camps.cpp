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

struct Camps : Play {
    demo::Role* role = nullptr;
};

TEST_F(Camps, TheWinnersOpenTheChest) {
    role = &enterGrown(40);
    enterAt(19, 40);
    open("sangshi", 4);
    waitFor("pelmarbaozangbaoming");
    picture("camps_page");
    tap("pelmarbaozangbaoming/btn_bm");
    until("he waits", [&] { return the<Button>("pelmarbaozangbaoming/btn_bm").label() == "取消报名"; });
    waitForScene(MAP_PELMAR_WAR);
    seconds(2);
    killAll(*role);
    seconds(1);
    picture("camps_battle");
    EXPECT_EQ(text("renwuyindao_pelmarbaozang/fact_name"), "领先阵营 朱雀");
    tap("lingdizhan_zhenying/close");
    constexpr int32_t stone = 800500458;
    auto look = [] { return ThingUtil::getAnimalById(stone)->body->getPart(MulitBody::BODY)->cid(); };
    EXPECT_EQ(look(), "800500500") << "it need not have a look of its own";
    demo::Player& player = role->get<demo::Player>();
    player.scene->place(player, player.scene->openNear({26, 31}));
    seconds(1);
    Hooks::checkNpc(stone);
    until("the stone is his", [] { return session<KuaFuDataControl>().getNpcState(stone) == 1; });
    seconds(1.5);
    picture("camps_stone");
    EXPECT_EQ(look(), "800500499");
    EXPECT_EQ(Script::eval("KuaFuDataControl.sangShiData.index + KuaFuDataControl.sangShiData.list[0].name").text(),
              "1" + myself().nickname);
    EXPECT_EQ(Script::eval("KuaFuDataControl.intoBattID + '' + KuaFuDataControl.getNpcState(800500458)").text(),
              "307001");

    server->advance(480 * 1000);
    GlobalConfig::serverTime(server->now());
    waitFor("zhenying_jiesuan");
    seconds(.5);
    picture("camps_won");
    session<HookDataControl>().startHook();  // he is still fighting
    seconds(2);
    tap("zhenying_jiesuan/btn_zidong");
    waitFor("huodewupin");
    tap("huodewupin/btn_lq");
    waitFor("pelmarbaozang", 40);  // he walks there by himself
    seconds(.5);
    picture("camps_chest");
    tap("pelmarbaozang/but_kaiqi");
    seconds(.4);
    UIopenManager::closeDialog("pelmarbaoxiang");  // before the light has chosen
    open("pelmarbaoxiang");
    seconds(1);
    EXPECT_EQ(text("pelmarbaozang/lab_xhby"), "还可开启3次");
    tap("pelmarbaozang/but_kaiqi");
    until("he has a prize", [&] { return text("pelmarbaozang/lab_xhby") == "还可开启2次"; });
    seconds(2);
    picture("camps_prize");

    expectLog("连接错误");
    role->gate->drop();
    until("he is away", [&] { return !player.scene; });
    until("he is back", [&] { return player.scene != nullptr; });
    seconds(2);
    EXPECT_FALSE(isShown("zhenying_jiesuan")) << "he has read how it ended";
}

TEST_F(Camps, WhoTapsNothingIsLedToTheChestAndHasItsFirstPrizeByLetter) {
    role = &enterGrown(40);
    enterAt(19, 40);
    ask<joinBattleground, MAP_PELMAR_WAR, 1>();
    waitForScene(MAP_PELMAR_WAR);
    seconds(1);
    killAll(*role);
    server->advance(480 * 1000);
    GlobalConfig::serverTime(server->now());
    waitFor("zhenying_jiesuan");
    waitFor("pelmarbaozang", 60);
    server->advance(120 * 1000);
    waitForScene(MAP_CAMP);
    auto& letters = role->get<demo::Mailbox>().letters;
    until(
        "the letter comes", [&] { return any(letters, [](const auto& one) { return one.title == "佩玛宝藏"; }); }, 70);
}

TEST_F(Camps, TheChestAsksForTheCurrencyOfItsPrice) {
    constexpr int32_t price = 5'000'000, coinsAreMissing = -1410;
    enterGame();
    Value battles = table("kf_battle"), battle = battles[MAP_PELMAR_WAR], opening = battle["box_award"][0];
    opening.set("use_money", price);
    opening.set("money_type", int32_t{MoneyUtil::Money});
    battle.set("box_award", std::vector{opening});
    battles.set(std::to_string(MAP_PELMAR_WAR), battle);
    Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{"kf_battle", battles}})));
    Play::role().get<demo::Bag>().give(MoneyUtil::Yuanbao, price);
    open("pelmarbaoxiang");
    seconds(1);
    tap("pelmarbaozang/but_kaiqi");
    EXPECT_TRUE(isToldOf(language(coinsAreMissing)));
}

}  // namespace
