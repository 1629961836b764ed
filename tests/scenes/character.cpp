#include "Bag.h"
#include "base/lists.h"
#include "combat/FightConfig.h"
#include "combat/FightControl.h"
#include "combat/HookDataControl.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "features/items/recycling/messages.h"
#include "Fighter.h"
#include "gamedata/fightValues.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhuLingData.h"
#include "log.h"
#include "net/ConnectionManager.h"
#include "OnOrder.h"
#include "Operations.h"
#include "Play.h"
#include "Scene.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/attributes.h"
#include "script/Script.h"
#include "session/messages.h"
#include "velm/App.h"
#include "velm/CheckBox.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/List.h"
#include "velm/StageObj.h"
#include "world/entities/ThingUtil.h"
#include "world/notices/events.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"

namespace {

struct Character : Play {
    void open(const char* key) {
        Play::open(key);
        picture(key);
    }
};

TEST_F(Character, LearnsASecondClassAndGoesBackToTheFirst) {
    demo::Role& role = enterGrown(20);
    int32_t first = myself().faction, second = first == 3 ? 2 : 3;
    Play::open("juese", 1);  // which he is too young for
    picture("juese");
    EXPECT_EQ(text("juese_juese_xx/name_1"), myself().nickname);
    tap("juese_juese/btn_fuzhi");
    waitFor("xinxitishi");
    tap("xinxitishi/but_1");
    until(
        "he stands before the teacher", [&] { return isShown("npc_zhuanzhi"); }, 90);
    picture("zhuanzhi");
    tap("npc_zhuanzhi/but_ck");
    picture("zhuanzhi_asked");
    tap("xinxitishi/but_1");
    waitFor("yingxiong_zhaohuan");
    seconds(1);
    picture("zhuanzhi_changing");
    Cell before = avatar().pathPosition;
    avatar().moveTo({before.x + 4, before.y});
    until(
        "he has learnt it", [&] { return myself().faction == second; }, 5);
    EXPECT_EQ(avatar().pathPosition, before) << "nobody runs about meanwhile";
    EXPECT_EQ(session<UserData>().funArr, (std::vector<int32_t>{first, second}));
    seconds(.3);
    picture("zhuanzhi_changed");
    auto strikesAs = [&](int32_t faction) {
        int32_t type = table("skill")[session<FightControl>().BaseID].i("type");
        return (type ? type : 1) == faction;  // all know the warrior's plain blow
    };
    until(
        "he strikes as his new class does", [&] { return strikesAs(second); }, 3);
    demo::Player& figure = role.get<demo::Player>();
    figure.travel(MAP_WOOD, {12, 14});
    waitForScene(MAP_WOOD);
    demo::Monster& foe = figure.scene->spawn(500910001, figure.scene->openNear({figure.px + 2, figure.py}));
    foe.hp = foe.maxhp = 100000;
    until("it is seen", [&] { return ThingUtil::getAnimalById(foe.id); });
    session<FightConfig>().selectID(foe.id);
    seconds(.5);
    until(
        "it hurts",
        [&] {
            session<FightControl>().attack();
            return foe.hp < foe.maxhp;
        },
        10);
    fight().stophook();
    seconds(2);
    picture("zhuanzhi_bar");
    figure.travel(MAP_CAMP, {26, 17});  // the others would beat him
    waitForScene(MAP_CAMP);

    // He says which one is the first, and wears with it what he wore before.
    int32_t weapon = role.get<demo::Bag>().inSlot(SequenceUtil::sBody + 1)->cid;
    int32_t madeForSecond = 102000801 + second * 100000;
    role.get<demo::Bag>().wearNew(madeForSecond, SequenceUtil::sBody1 + 2);
    waitFor("xuanzezhiye2", 20);
    Play::open("beibao");
    press(Key::Escape);
    EXPECT_TRUE(isShown("xuanzezhiye2")) << "it stays until he answers";
    tap("xuanzezhiye2/but_xz1");
    seconds(1);
    picture("zhuanzhi_sets");
    tap("xuanzezhiye/user_view1/btn_shuxing4");
    seconds(.5);
    picture("zhuanzhi_compared");
    tap("taozhuang");  // it lies above
    waitForEnd("taozhuang");
    App::dialog->closeAll();
    tap("xuanzezhiye/but_xz2");
    EXPECT_TRUE(isSaid(the("xinxitishi"), "觉醒装备以后不能再提升"));
    tap("xinxitishi/but_1");
    tap("xinxitishi/but_1");
    until(
        "the second one is the first",
        [&] {
            return session<UserData>().funArr == std::vector{second, first};
        },
        3);
    seconds(1);
    EXPECT_EQ(role.record.funArr, session<UserData>().funArr);
    EXPECT_EQ(role.get<demo::Bag>().inSlot(SequenceUtil::sBody1 + 1)->cid, weapon);
    EXPECT_FALSE(session<ItemDataManager>().getDataByPart(1));
    open("juese");
    tap("juese_juese/btn_fuzhi");
    seconds(1);
    EXPECT_TRUE(isShown("juese_juese/zzlq")) << "not at once again";
    picture("zhuanzhi_waits");

    role.record.time = 0;
    open("juese");
    SendEvent(Events::playerzhuanzhi, first);
    waitFor("yingxiong_zhaohuan");
    EXPECT_FALSE(isShown("juese"));
    until(
        "he is what he was", [&] { return myself().faction == first && strikesAs(first); }, 5);

    purse.isTouched();  // by who has beaten him
    role.get<demo::Bag>().take(SequenceUtil::sBody1 + 1, 1, Went::Dropped);
    until(
        "he reads what he has lost", [&] { return isToldOf(PropsVO(weapon).name + "x1"); }, 3);
}

// Each of these ways asks for something that the character has gathered, and makes him stronger.
TEST_F(Character, GrowsBeyondHisLevels) {
    demo::Role& role = enterGrown(60);
    role.get<demo::Bag>().give(210204001, 20);
    struct Way {
        const char *tab, *button, *order;
    };
    constexpr Way ways[] = {{"btn_chenghao", "hudun/but_shengji", "neigong"},
                            {"btn_zhuansheng", "lianhun/btn_jh", ""},
                            {"btn_tianfu", "juese_tianfu/btn_jh", "tianfu"},
                            {"btn_lunhui", "juese_lunhui/btn_sj", "lunhui"}};
    for (const Way& way : ways) {
        open("juese");  // anew, because whoever is reborn is offered his stars
        if (*way.order) demo::OnUse::all().at(way.order).does(role, Value::object({{"value", 100}}), 1);
        tap(std::string("juese/") + way.tab);
        seconds(1);
        picture(way.tab);
        auto power = [&] { return role.record.zhandou + role.record.maxNeiGongMP; };
        int32_t before = power();
        tap(way.button);
        until(
            std::string("he is stronger by ") + way.tab, [&] { return power() > before; }, 3);
        seconds(1);
        picture(std::string(way.tab) + "_risen");
    }
}

TEST_F(Character, LightsAConstellation) {
    demo::Role& role = enterGrown(30);
    open("xingchen");
    int32_t before = role.record.zhandou;
    tap("xingchen1/but_jihuo");
    until(
        "he wears the first star", [&] { return role.record.zhandou > before; }, 3);
    before = role.record.zhandou;
    demo::OnUse::all().at("xingchen").does(role, Value::object({{"value", 50}}), 1);
    seconds(1);
    tap("xingchen1/btn_tp");
    until(
        "the next one is brighter", [&] { return role.record.zhandou > before; }, 3);
    seconds(.5);
    picture("xingchen_risen");
}

TEST_F(Character, IsOfferedAConstellationAfterTheFightAndAQuestion) {
    device.set("phone", 1);
    demo::Role& role = enterGrown(29);
    fight().startHook();
    while (role.record.lvl < 30) demo::gainExp(role, 1000);
    seconds(4);
    EXPECT_FALSE(isShown("xingchen1"));
    fight().stophook();
    avatar().stand();  // else he still goes to the next foe, and begins anew
    demo::Player& figure = role.get<demo::Player>();
    for (int blow = 0; blow < 4; ++blow) {
        demo::hurt(figure, 1, demo::Hurt::Plain, *figure.scene->near<demo::Monster>(figure.cell(), 10).at(0));
        seconds(1);
    }
    EXPECT_FALSE(isShown("xingchen1")) << "he is still being struck";
    killAll(role);
    MessageAlert("确定吗？");
    seconds(4);
    EXPECT_FALSE(isShown("xingchen1"));
    confirm();
    const DevicePoint stick{200, 600};
    touch(Input::Press, stick);
    seconds(4);
    EXPECT_FALSE(isShown("xingchen1")) << "it would take the stick out of his hand";
    touch(Input::Release, stick);
    seconds(2);
    EXPECT_FALSE(isShown("xingchen1")) << "he may look for the next button";
    waitFor("xingchen1/but_jihuo", 5);
}

TEST_F(Character, HasHolySpiritsAndACollection) {
    demo::Role& role = enterGrown(50);
    auto& bag = role.get<demo::Bag>();
    bag.give(210204006, 30);
    open("shengling");
    int32_t before = role.record.zhandou;
    for (int i = 0; i < 5; ++i) {
        tap("shengling1/btn_tp1");
        seconds(.5);
    }  // a little of a wooden weapon is nothing
    EXPECT_GT(role.record.zhandou, before) << "the weapon is stronger";
    picture("shengling");

    open("shoucang");
    bag.give(103000101);
    bag.give(103000101);
    bag.give(104000002);  // not before: what is better is put on by itself
    auto wanted = [] {
        auto alike = session<ItemDataManager>().getItemArrByItemCid(103000101);
        return std::ranges::count_if(alike, [](const auto& piece) { return Hooks::isGanShouCang(*piece); });
    };
    seconds(1);
    EXPECT_EQ(wanted(), 1) << "the other one can go";
    server->line.delay = 1000;
    ConnectionManager::getConnection().Send(
        recycleItems, std::vector<SlotCount>{{*session<ItemDataManager>().getVoByCid(104000002), 1}});
    tap("shoucang/4");
    tap("shoucang/btn_jihuo");
    EXPECT_FALSE(isShown("xinxitishi")) << "it is on its way to be recycled";
    server->line.delay = 0;
    seconds(2);
    bag.give(104000002);
    seconds(1);
    for (const char* slot : {"shoucang/3", "shoucang/4"}) {
        tap(slot);
        tap("shoucang/btn_jihuo");
        before = role.record.zhandou;
        tap("xinxitishi/but_1");
        seconds(1);
    }
    EXPECT_GT(role.record.zhandou, before);
    EXPECT_EQ(bag.count(103000101), 1);
    EXPECT_EQ(wanted(), 0);
    picture("shoucang");

    EXPECT_EQ(Script::eval("ShengLingControl.getItemNumByLv(1) + ' ' + ShengLingControl.getMinLv()").text(), "1 0");
    EXPECT_EQ(Script::eval("ShouCangDataControl.dicData['1_' + UserData.data.faction].partArr.length").text(), "2");
}

TEST_F(Character, InlaysStonesAndMakesBetterOnes) {
    auto& bag = enterGrown(50).get<demo::Bag>();
    auto slotOf = [&](int32_t cid) { return session<ItemDataManager>().getVoByCid(cid)->id; };
    auto& infused = session<ZhuLingData>();
    bag.give(210204006, 10);
    bag.give(210204013, 100);
    bag.give(210204014, 8);
    bag.give(210204023, 2);
    bag.give(210204025, 2);
    open("shengling");
    tap("shengling1/btn_tp1");
    seconds(1);
    tap("shengling_di/btn_chenghao");
    seconds(1);
    picture("zhuling");
    auto before = bag.property();
    auto entries = infused.getZhuLingShowText(slotOf(210204023)).markup;
    tap("zhuling_xq/btn_tp7");
    until(
        "he is stronger by a stone", [&] { return bag.property() != before; }, 3);
    seconds(1);
    EXPECT_EQ(infused.getZhuLingShowText(11001).markup, entries);
    picture("zhuling_inlaid");
    Hooks::showTips(session<ItemDataManager>().getDataByPart(1), false, "juese");
    seconds(.5);
    picture("zhuling_tip");
    tap("shengling_di/btn_chenghao");
    waitForEnd("tips/pan_sx", 2);
    tap("zhuling_xx/btn_tp7");
    until(
        "it is back in the bag", [&] { return bag.property() == before; }, 3);

    tap("shengling_di/btn_zhuansheng");
    auto stones = [&] { return bag.count(210204025); };
    auto wanted = infused.of(slotOf(210204025))[0];
    seconds(.5);
    auto putIn = [&](const char* given, const char* target) {
        for (const char* stone : {given, target}) tap(std::string("zhuling_hc/beibao/zhuling_list/") + stone);
        for (int i = 0; i < 4; ++i) tap("zhuling_zy/btn_jia");
    };
    putIn("item1", "item2");
    picture("zhuling_transfer");
    tap("zhuling_zy/btn_tp7");
    EXPECT_TRUE(isSaid(the("xinxitishi"), "成功后传说灵石消失，只有"));
    tap("xinxitishi/denglu");
    tap("xinxitishi/but_1");
    seconds(.6);
    picture("zhuling_flying");
    until(
        "the entry has gone over", [&] { return stones() == 1; }, 5);
    seconds(1);
    EXPECT_TRUE(any(infused.of(slotOf(210204025)),
                    [&](const Washed& entry) { return entry.part == wanted.part && entry.value == wanted.value; }));
    putIn("item1", "item0");
    tap("zhuling_zy/btn_tp7");
    seconds(3);
    EXPECT_TRUE(isSaid(the("xinxitishi"), "精良灵石")) << "he has ticked it for another stone";
    tap("xinxitishi/but_2");

    // The first tap is forgotten with the link, and one stone doesn't lie on both sides.
    expectLog("连接错误");
    tap("shengling_di/btn_tianfu");
    tap("zhuling_hc/beibao/zhuling_list/item0");
    server->drop(demo::Door::Gate);
    seconds(5);
    tap("zhuling_hc/beibao/btn_tp3");
    for (const char* item : {"item0", "item0", "item1"}) tap("zhuling_hc/beibao/zhuling_list/" + std::string(item));
    picture("zhuling_compose");
    tap("zhuling_hc/btn_tp1");
    tap("xinxitishi/denglu");
    confirm();  // its entries go with it
    waitFor("zhuling_cg", 5);
    seconds(.5);
    picture("zhuling_made");
    tap("zhuling_cg/btn_tp1");
}

TEST_F(Character, WearsAMedalThatGrowsWithAchievements) {
    demo::Role& role = enterGrown(12);
    auto medal = [&] { return role.get<demo::Bag>().worn(19); };
    open("chengjiu");
    tap("chengjiu/btn_xz");
    seconds(.5);
    picture("xunzhang_none");
    tap("chengjiuxunzhang/but_jihuo");
    until(
        "he wears the first one", [&] { return medal() != nullptr; }, 3);
    seconds(1);
    picture("xunzhang");
    int32_t first = medal()->cid;
    tap("chengjiuxunzhang/but_shengji");
    until(
        "he wears a better one", [&] { return medal()->cid != first; }, 3);
    seconds(1);
}

TEST_F(Character, GetsAnOutfitForNothing) {
    demo::Role& role = enterGrown(20);
    role.get<demo::Effort>().kills = 10;
    open("mianfeisz");
    tap("mianfeishizhuang/btn_cb");
    EXPECT_EQ(text("mianfeishizhuang/lab_1"), "等级达到15级") << "one piece after the other";
    tap("mianfeishizhuang/btn_lq");
    until(
        "he has the first piece", [&] { return role.get<demo::Bag>().count(104501411) == 1; }, 3);
    seconds(.5);
    tap("mianfeishizhuang/btn_cb");
    EXPECT_EQ(text("mianfeishizhuang/lab_1"), "等级达到25级");
    picture("mianfeisz_second");
}

TEST_F(Character, ExchangesMaterialsForPieces) {
    auto& bag = enterGrown(40).get<demo::Bag>();
    bag.give(210204007, 5);
    open("rongzhuang");
    tap("shenzhuang_hc/btn_duihuan");
    seconds(1);
    tap("shenzhuang_duihuan/btn_jia");
    picture("duihuan");
    int32_t cid = *the<List>("shenzhuang_duihuan/list_shang").getItem<int32_t>(0);
    tap("shenzhuang_duihuan/btn_zidong");
    tap("xinxitishi/but_1");
    until(
        "he has two", [&] { return bag.count(cid) == 2; }, 3);
    EXPECT_EQ(bag.count(210204007), 3);
}

TEST_F(Character, HidesOnlyWhatHeHasChosen) {
    demo::OnOrder::all().at("level")(enterGrown(69), {70});  // from then on he sees all again
    seconds(1);
    Play::open("shiqu");
    tap("fuzhu/but_qita");
    EXPECT_FALSE(the<CheckBox>("fuzhu_qita/btn_allplayer").selected());
    tap("fuzhu_qita/btn_chibang");
    EXPECT_FALSE(FuzhuDatacontrol::isShown(FuzhuDatacontrol::wings));
    EXPECT_TRUE(FuzhuDatacontrol::isShown(FuzhuDatacontrol::others));
}

TEST_F(Character, IsAskedForHisSecondPasswordOnce) {
    auto type = [&](std::string_view digits) {
        for (char digit : digits) tap("mima_erji/jian_" + (digit == '0' ? "10" : std::string(1, digit)));
        seconds(.5);
    };
    auto drop = [&] {
        const auto& items = session<ItemDataManager>().itemarr();
        SendEvent(Events::s_diuqi, **std::ranges::find_if(items, [](const auto& item) { return item != nullptr; }));
        seconds(.5);
    };
    auto& bag = enterGrown(10).get<demo::Bag>();
    Play::open("shiqu");
    tap("fuzhu/but_qita");
    seconds(.5);
    picture("mima_settings");
    tap("fuzhu_qita/btn_mima");
    type("135790");
    type("135790");
    waitForEnd("mima_erji", 3);
    stop();
    server->step();
    enterGame();

    auto left = bag.list(SequenceUtil::sBag).items.size();
    drop();
    waitFor("mima_erji", 3);
    picture("mima");
    type("135791");
    EXPECT_TRUE(isShown("mima_erji"));
    type("135790");
    waitForEnd("mima_erji", 3);
    EXPECT_EQ(bag.list(SequenceUtil::sBag).items.size(), left);
    drop();
    EXPECT_EQ(bag.list(SequenceUtil::sBag).items.size(), left - 1);

    stop();
    server->step();
    enterGame();
    drop();
    for (int i = 0; i < 5; ++i) type("135791");
    EXPECT_FALSE(isShown("mima_erji")) << "the right one wouldn't help now";
    drop();
    EXPECT_FALSE(isShown("mima_erji"));
    server->advance(600'000);
    seconds(1);
    drop();
    EXPECT_TRUE(isShown("mima_erji")) << "he may try again";
}

TEST_F(Character, MakesDivinePiecesAndWearsHonours) {
    demo::Role& role = enterGrown(40);
    auto& bag = role.get<demo::Bag>();
    constexpr int32_t first = 109603001;
    open("rongzhuang");
    EXPECT_FALSE(isShown("shenzhuang_hc/item2")) << "the first piece comes from the shop";
    picture("rongzhuang_first");
    bag.give(210204007, 4);
    bag.wearNew(first);
    seconds(1);
    tap("shenzhuang_hc/btn_peiyan");
    until(
        "it is a better one", [&] { return bag.worn(30)->cid == first + 1; }, 3);
    seconds(1);
    EXPECT_EQ(bag.count(210204007), 0);
    picture("rongzhuang_made");
    bag.give(250310090, 1);
    int32_t before = role.record.zhandou;
    tap("shenzhuang_hc/btn_qiling");
    tap("shenzhuang_hc/btn_peiyan");
    until(
        "the piece is awakened", [&] { return role.record.zhandou > before; }, 3);
    seconds(.5);
    picture("rongzhuang_awakened");
    EXPECT_EQ(Script::eval("ScriptApp.getInstanceScript('QiLingData').qilingPart[30]").text(), "1");
    bag.wearNew(109604101);
    open("juese");
    tap("juese/btn_rongyao");
    seconds(1);
    picture("rongyao");
}

TEST_F(Character, IsShownInWindowsOfScripts) {
    enterGrown(40);
    Script::execute(R"(
        var told = ""; function hears(slot) { told += slot.index + " "; }
        var page = new User_eq(); page.init(false, "", true); page.setusdata(UserData.data);
        page.user_zb.selectClickHandler(new Handler(hears));
        var window = new Dialog(); window.setSize(600, 600); window.addChild(page); window.show();
        page.user_zb.selectItem(page.user_zb.getitemBox(3)); page.user_zb.upDateType(3);)");
    seconds(.5);
    picture("script_worn");
    EXPECT_EQ(Script::eval("told + (page.user_zb.usdata.id == UserData.data.id)").text(), "3 1 true");
    Script::execute(R"(
        var places = ScriptApp.runScript("ShengLingEquipmentView"); window.addChild(places);
        var spirit = ScriptApp.runScript("ShengLingUpgradeView"); spirit.tag = 5000000;
        places.selectClickHandler(new Handler(spirit.selectItem)); places.restSelect();)");
    EXPECT_EQ(Script::eval("spirit.lab_name.text").text(), "武器");
}

TEST_F(Character, MakesEquipmentForHisOtherClasses) {
    demo::Role& role = enterGrown(40);
    auto& bag = role.get<demo::Bag>();
    bag.give(210204007, 12);
    bag.give(4, 50000);
    int32_t first = role.record.faction, second = first == 3 ? 2 : 3;
    open("rongzhuang");
    tap("shenzhuang_hc/btn_juexing");
    seconds(.5);
    EXPECT_TRUE(isShown("shenzhuang_hc/btn_sz")) << "he has no other class yet";
    int32_t weapon = bag.worn(1)->cid;
    role.get<demo::Player>().travel(MAP_CAMP, {29, 22});
    waitForScene(MAP_CAMP);
    open("rongzhuang");
    SendEvent(Events::playerzhuanzhi, second);
    until(
        "he has learnt it", [&] { return myself().faction == second; }, 5);
    EXPECT_FALSE(bag.worn(1)) << "what he wore belongs to his first class";
    open("rongzhuang");
    tap("shenzhuang_hc/btn_qita");
    seconds(.5);
    picture("rongzhuang_recipes");
    tap("shenzhuang_hc/btn_juexing");
    seconds(.5);
    picture("rongzhuang_class");
    bag.give(250310091, 5);
    tap("shenzhuang_hc/btn_peiyan");
    until(
        "he wears it", [&] { return bag.worn(1) != nullptr; }, 3);
    seconds(.5);
    picture("rongzhuang_class_made");
    ItemRecord lucky = *bag.worn(1);
    lucky.lucky = 2;
    lucky.jianding = 1;
    bag.change(lucky);
    bag.give(250310091, 10);
    seconds(.5);
    tap("shenzhuang_hc/btn_peiyan");
    EXPECT_TRUE(isSaid(the("xinxitishi"), "的幸运、保险")) << "what he'd lose";
    picture("rongzhuang_class_asks");
    shownMyAlert()->close();
    tap("shenzhuang_hc/btn_lh");
    role.record.time = 0;
    SendEvent(Events::playerzhuanzhi, first);
    until(
        "he is back", [&] { return myself().faction == first; }, 5);
    EXPECT_EQ(bag.worn(1)->cid, weapon);
}

TEST_F(Character, HearsNoMoreOfTheSkillsOfAClassThatHeHasLeft) {
    demo::Role& role = enterGrown(40);
    struct Learned {
        int32_t shown, waiting;
        const char* name;
    };
    constexpr Learned learned[] = {
        {411000003, 411000005, "直刺"}, {421000001, 421000008, "冰咆哮"}, {431000002, 431000004, "治愈"}};
    int32_t first = role.record.faction, second = first % 3 + 1;
    const Learned& skills = learned[first - 1];
    role.get<demo::Player>().travel(MAP_CAMP, {29, 22});
    waitForScene(MAP_CAMP);
    role.send(skillRose, skills.shown, int32_t{0});
    role.send(skillRose, skills.waiting, int32_t{0});
    waitFor("xinjineng");
    ConnectionManager::getConnection().Send(switchClass, second);
    until(
        "he has changed", [&] { return myself().faction == second; }, 2);
    for (int i = 0; i < 12; ++i, seconds(.5))
        EXPECT_TRUE(!isShown("xinjineng") || text("xinjineng/skill_name") != skills.name);
}

TEST_F(Character, ReadsWhichOfHisClassesPutsSomethingOn) {
    constexpr int32_t chain = 107000051;
    demo::Role& role = enterGrown(60);
    int32_t first = role.record.faction, second = first % 3 + 1;
    role.get<demo::Player>().travel(MAP_CAMP, {29, 22});
    waitForScene(MAP_CAMP);
    ConnectionManager::getConnection().Send(switchClass, second);
    until("he has changed", [&] { return myself().faction == second; });
    auto& bag = role.get<demo::Bag>();
    for (int32_t worn : {SequenceUtil::sBody + 8, SequenceUtil::sBody + 7})
        if (bag.inSlot(worn)) bag.takeOff(worn);
    bag.give(chain);
    until("he reads it", [&] { return isToldOf(MoreUtil::jobName(first) + "穿上了" + PropsVO(chain).name); });
    picture("worn_by_other_class");
}

TEST_F(Character, AdmiresAWholeOutfit) {
    enterGrown(40);
    open("shoucangsh");
    seconds(1);
    picture("shoucangsh");
    tap("rongyaoshenzhuang1/list_renwu1/item4/but_qianwang");
    waitFor("shenzhuang_hc");
}

TEST_F(Character, ReadsWhatHisSetsGive) {
    constexpr int32_t shoes = 105000001, hood = 103000101, gloves = 106000001;
    demo::Role& role = enterGrown(60);
    auto& bag = role.get<demo::Bag>();
    bag.wearNew(hood);
    bag.wearNew(gloves);
    double before = bag.property().at(0);
    bag.wearNew(shoes);
    EXPECT_EQ(bag.property().at(0), before + 2 + 20) << "the fifth piece brings the first set";
    seconds(.5);
    open("juese");
    for (const char* button : {"4", "3", "5", "2", ""}) {
        std::string window = *button == '2' ? "shenzhuang_taozhuang" : "taozhuang";
        tap(std::string("juese_juese/user_eqview/btn_shuxing") + button);
        waitFor(window);
        picture(std::string("set") + button);
        tap(window + "/close");
    }
    tap("juese_juese/user_eqview/btn_qh");
    waitFor("chakanzyqh");
    picture("suppression");
}

// Names stand in the layout, and what he is able to comes by its place in a message.
TEST_F(Character, ReadsEachValueInItsOwnRow) {
    constexpr int32_t attributesChanged = 9;
    enterGame();
    std::vector<double> able(Strength::count);
    for (size_t place = 0; place < able.size(); ++place) able[place] = 1000. + static_cast<double>(place);
    role().send(valuesChanged, role().record.id, attributesChanged, FightValues::of(able));
    seconds(.5);
    open("juese");
    std::map<std::string, std::string> rows;
    const UILabel* name = nullptr;
    for (const auto& part : the("juese_juese_xx").children()) {
        auto* label = dynamic_cast<const UILabel*>(part.get());
        if (name && label) rows[name->text()] = label->text();
        name = name ? nullptr : label;
    }
    std::vector<std::string> missing;
    for (int32_t place = Strength::Hit; place <= Strength::Loot; ++place) {
        auto row = rows.find(attributeName(place));
        if (row == rows.end()) missing.push_back(attributeName(place));
        else EXPECT_EQ(row->second, Strength::isShare(place) ? percent(1000 + place) : std::to_string(1000 + place));
    }
    EXPECT_EQ(missing, std::vector<std::string>{"神圣"}) << "nobody has any of it";
}

TEST_F(Character, TakesANewName) {
    enterGame();
    role().get<demo::Bag>().give(ItemConst::Gaiming, 1);
    open("gaiming");
    EXPECT_GE(text("gaiming/juesename").size(), 6u) << "there is a proposal";
    type("gaiming/juesename", "燕归来");
    tap("gaiming/but_2");
    confirm();
    until(
        "the server knows it", [&] { return role().record.nickname == "燕归来"; }, 3);
}

}  // namespace
