/*
 * Runs short scripts inside a playing client and checks that the functions, fields and events they
 * use give the expected results. A test enters the game, lets a script act or listen, and then
 * reads a global script variable back as text; such variables outlive the call that declared them,
 * so later calls build on them. Events go both ways: C++ raises one and a script notes it, or a
 * script raises one and the test looks at the client or at the server's bag. Whatever passes
 * through the server takes time, so these tests pause or poll before they compare.
 */
#include "Bag.h"
#include "base/amf.h"
#include "base/lists.h"
#include "base/Log.h"
#include "combat/StateMap.h"
#include "features/chat/messages.h"
#include "features/crossserver/season/events.h"
#include "features/crossserver/season/messages.h"
#include "features/dungeons/messages.h"
#include "features/dungeons/mining/events.h"
#include "features/dungeons/team/events.h"
#include "features/dungeons/team/messages.h"
#include "features/guild/events.h"
#include "features/guild/messages.h"
#include "features/items/use/BoughtToUse.h"
#include "features/social/team/events.h"
#include "features/social/team/messages.h"
#include "features/tasks/npc/events.h"
#include "features/tasks/npc/TalkNpcVo.h"
#include "gamedata/Battlefield.h"
#include "gamedata/CoolManager.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "net/ConnectionManager.h"
#include "Play.h"
#include "screens/alerts/alerts.h"
#include "script/Script.h"
#include "session/messages.h"
#include "velm/Dialog.h"
#include "world/events.h"
#include "world/notices/messages.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

constexpr int32_t largePotion = 210200003;

// Scripts of the operator use functions, fields and events of the client.
struct ScriptNewsPlay : Play {
    // The value of an expression of a script, as text.
    static std::string valueOf(const std::string& expression) { return Script::eval(expression).text(); }
    // The arguments with which a script hears an event while `happens` runs, such as "[1,undefined]". Empty if the
    // event doesn't come.
    template <class F> std::string heard(const std::string& event, F happens) {
        // Each call empties the script variable first, so the result holds nothing from an earlier
        // call. If the event comes several times, its brackets are joined in the order of arrival.
        // The function notes two arguments; further ones don't show in the result.
        Script::execute(
            "var heard = \"\"; function hears(a, b) { heard += \"[\" + a + \",\" + b + \"]\"; }"
            "addEvent(\"" +
            event + "\", hears);");
        // The listener exists just while this runs. A caller whose event depends on an answer of
        // the server must therefore wait inside `happens`, or the event comes too late to be
        // heard.
        happens();
        Script::execute("removeEvent(\"" + event + "\");");
        return valueOf("heard");
    }
};

// The preparations below leave global variables and changed client state behind, which the table
// of expressions then reads. They have to run before the loop that evaluates the table.
TEST_F(ScriptNewsPlay, ScriptsCanCallFunctionsThatOnlyTheyUse) {
    enterGame();

    // Prepares what the expressions below use.
    Script::execute("ItemDataManager.UpChangeXiChuan({id: 20001, cid: 105000001, chongzhu: [{part: 3, value: 7}]});");
    // The function writes its result into the object it is given. For the cell 1,2 this is 90,100,
    // and its y lies 20 below the 80 that MapNodeToPoint gives for the same cell.
    Script::execute("var middle = {}; MapUtil.getRealPosition(1, 2, middle);");
    // The pushed 7 becomes the last element. This is why autoSkillIndex(7) is compared with the
    // length minus one and not with a fixed index.
    Script::execute(
        "FuzhuDatacontrol.arr[1] = 60; FuzhuDatacontrol.arr.push(7); HookDataControl.instance.mountsCid = 7;");
    // The slot gets a skill that was made from its number alone. The table then expects its name,
    // which this script hasn't set.
    Script::execute("var slot = new Basebox(); slot.data = new SkillVO(461000001);");
    Script::execute("var offer = ScriptApp.getInstanceScript(\"ZhuangBeiTishiView\"); offer.dispose();");
    // Answers are compared as text. The + '' between two values joins them instead of adding them:
    // the directions 4 and 7 give 47, not 11. Some answers show a calculation: getAwardNums turns
    // 90 and 3 with 7000 into 63 and 2, as 90 × 0.7 = 63 and 3 × 0.7 = 2.1 without its fraction.
    // getXiLianPartValue turns 150 with 80 into 120, which is 80 percent.
    const std::pair<const char*, const char*> answers[] = {
        // expressions and their values
        {"MapUtil.isBaseScene2(12000)", "true"},
        {"MapUtil.isJinYingMoster(10903)", "false"},
        {"MapUtil.isGuanBi(30100)", "true"},
        {"MapUtil.reachLvl(UserData.getInstance().data.lvl) + '' + MapUtil.isDuplicate()", "truefalse"},
        {"MapUtil.getScenceIDWithNPCId(800500441)", "5004"},
        {"MapUtil.getMovePoint(3, {x: 10, y: 10}).y", "5"},  // a cell five steps away
        {"MapUtil.MapNodeToPoint([{x: 1, y: 2}])[0].y", "80"},
        // The numbers of directions are 4 and 7.
        {"MapUtil.getDirection(1, 1, 2, 2) + '' + MapUtil.getDirectionBy({x: 1, y: 1}, {x: 0, y: 1})", "47"},
        {"middle.x + ',' + middle.y", "90,100"},
        {"MapUtil.reachLvl_2(UserData.getInstance().data.lvl) + '' + MapUtil.gotoBoo(1001, 1005)", "true-1307"},
        {"MapUtil.HeroOrPlayerLvl(1) + '' + MapUtil.reachHeroLvl(1)", "truefalse"},
        {"ThingUtil.getMonstersId()[0] + ThingUtil.getMonstersName()[0]", "500910004小沙蚁"},
        {"MapUtil.getExits(10100)[0].id + MapUtil.zhuanHuan(1003)", "101103转"},
        {"ItemDataManager.getItemCntByItemCid(210200001)", "20"},
        {"ItemDataManager.getVoByCid(210200001).counts", "20"},
        {"ItemDataManager.getBagByType(2)[1].cid", "210200001"},
        {"ItemDataManager.getBaoShiBag().length", "0"},
        {"ItemDataManager.getSkill_num(411000002)", "null"},
        {"ItemDataManager.haveJie(60, 1)", "false"},
        {"ItemDataManager.isChuanDai(ItemDataManager.getVoByCid(105000001))", "true"},
        {"ItemDataManager.isBagByItemID(20001)", "true"},
        {"ItemDataManager.cheakZhanli(MoreUtil.getVobycid(102100902), MoreUtil.getVobycid(102100056))", "true"},
        {"ZhuangBeiTishiView.canPlayerTishi(MoreUtil.getVobycid(103910610))",
         "false"},  // a shield isn't offered, because it grows when it is improved
        {"ItemDataManager.getVoByCid(105000001).chongzhu[0].value", "7"},
        {"ItemDataManager.getSkillByFun(3).pop().name", "蚀骨之毒"},
        {"ItemDataManager.getShopVoByCid(1)", "undefined"},
        {"ItemDataManager.getShopVo(210200100).MoneyType", "1"},  // the mall's first offer
        {"ItemDataManager.getAwardNums([90, 3], [7000], [[1, 999]]).join()", "63,2"},
        {"ItemDataManager.getHeroYaoId('blood_magic').id", "210200001"},
        {"ZhanDouLi.equipZhanDouLi([1000, 0, 10, 20, 0, 0, 0, 0, 5, 5, 5, 5], 1)", "1190"},
        {"ZhanDouLi.equipZhanDouLi([1000, 0, 10, 20, 0, 0, 0, 0, 5, 5, 5, 5], 2)", "2322"},
        {"TooTipsUtil.isShuwei(4, 7, 0)", "   7"},
        {"TooTipsUtil.isShuwei(10, 5, 0)", "5"},
        {"TooTipsUtil.getMobileEqReg([0, 5, 1, 2])", "5\n1 - 2\n"},
        {"TooTipsUtil.getEqRegArr([]).length", "12"},
        {"TooTipsUtil.getGemShuXing([], [0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1250, 0, 300])",
         "暴击率：12.5%反伤：300"},
        {"TooTipsUtil.getXinchenArr([7], 1)", "<font color='#f9f5e0'>生命:</font><font color='#00ff00'>7</font>\n"},
        {"TooTipsUtil.getProDescArr([7], \"\", \"\", \"\")[0]", "生命           7"},
        {"TooTipsUtil.eqTaoZhuang([])[0]", "0"},
        {"TooTipsUtil.tranLvlToStr(1007)", "二转1重"},
        {"TooTipsUtil.getPkStateStr(2)", "负"},
        {"TooTipsUtil.getlvlStr(999) + TooTipsUtil.getlvlStr(1005) + TooTipsUtil.getAllEqlvl(10001)", "999级5转轮回1"},
        {"TooTipsUtil.numberToZh(1) + TooTipsUtil.numberToZh(99) + TooTipsUtil.getTequanStr(1)", "二null特权1级"},
        {"TooTipsUtil.sortKey(Definitions.getJson(\"item\"))[0]", "1"},
        {"TooTipsUtil.RechColor(true)", "65280"},
        {"FlyControl.chuansong(999) + '' + FlyControl.isCanGoShenwei(305)", "falsetrue"},
        {"FlyToMapControl.VIPLvl(1, false) + '' + FlyToMapControl.chuansBoo(104, 0)", "falsetrue"},
        {"HookDataControl.hooking + '' + HookDataControl.instance.mountsCid", "false7"},
        {"FightConfig.selectID + '' + FightConfig.getSelectUser()", "0null"},
        {"FuzhuDatacontrol.arr[1] + '' + FuzhuDatacontrol.getPickbyType(0)", "60true"},
        {"FuzhuDatacontrol.autoSkillIndex(7) == FuzhuDatacontrol.arr.length - 1", "true"},
        {"StateMap.getInstance().hasStates(UserData.data.id, [14, 28]) + UserStateUtil.getSName(29)", "false身怀宝物"},
        {"UserStateUtil.getDemonsValue(55)[0] + FuzhuDatacontrol.getPickData().length", "35%6"},
        {"ChiyaoControl.autoHuifu(210200001, 210200001) + '' + FuZhuPingBi.getPingbi(1)", "truetrue"},
        {"ChiyaoControl.getYao('blood_magic')[0].value", "50"},
        {"EqTipsProView.getXiLianPartValue([{part: 3, value: 150}], 80)[0].value", "120"},
        {"AnConst.getYrot(AnConst.RIGHT) + AnConst.DIE", "93"},
        {"TaskUtil.getStrName(\"<mb>beibao,打开背包,0</mb>\")", "打开背包"},
        {"TooTipsUtil.getBossJiFenTips([[1, 2, 3]]).length", "12"},
        {"TooTipsUtil.getNeedProArr([0, 0, 1, 2])[0].value", "1 - 2"},
        {"TooTipsUtil.getNeedProArr([0, 0, 1, 2], 1, true, true, 1)[1].value", "2"},
        {"TooTipsUtil.getNeedProArr([7])[0].value + 1", "8"},
        {"slot.data.name", "护体"},
        {"offer.numChildren > 0", "true"},  // the window was disposed, and is created again
        {"TooTipsUtil.getAllrry([1, 2], [3])[0]", "4"},
        {"TaskConfig.getTaskType(TaskDataManager.getTaskid())", "1"},
        {"TaskDataManager.getLoopVo(1)", "undefined"},  // this character has no task
        {"ScriptViewUtil.activityTime(0, 2400) + ScriptViewUtil.getMiaoNum()", "86400"},
    };
    // The expression is printed with a failure, because the line number is the same for the whole
    // table. A wrong answer doesn't stop the loop.
    for (const auto& [expression, answer] : answers) EXPECT_EQ(valueOf(expression), answer) << expression;

    // The script fills the labels for the attributes in the tip of an item.
    Script::execute(
        "var name = new Label(); var value = new Label();"
        "TooTipsUtil.TipsgetwenziHeArr([0, 5, 1, 2], [name], [\"生命\", \"魔法\"]);"
        "TooTipsUtil.TipsgetshuxingHeArr([0, 5, 1, 2], [value]);");
    // The first attribute is 0 and gets no row, so the single pair of labels shows the second one,
    // 魔法 with 5. The values 1 and 2 find no label left. Names and values are filled by separate
    // calls, which must skip the same attributes to stay in step.
    EXPECT_EQ(valueOf("name.text + value.text"), "魔法：5");
}

// The character starts with one stack of 20 potions. Splitting off 5 leaves 15 and 5, and using
// one of each leaves 14 and 4.
TEST_F(ScriptNewsPlay, ScriptsSplitAStackAndUseItemsOfBothStacks) {
    enterGame();
    // A potion that the client drank by itself would change the counts that this test expects.
    FuzhuDatacontrol::arr[FuzhuDatacontrol::autoYao] = 0;  // the client uses no potions automatically
    weaken(100);
    // Asks the client anew at each call, since the list changes while the test waits.
    auto stacks = [] { return session<ItemDataManager>().getItemArrByItemCid(potion); };
    // The count that is written into the record tells how many potions go to the new stack.
    Script::execute("var part = ItemDataManager.getVoByCid(210200001); part.counts = 5; SendEvent('s_chaifen', part);");
    until("there is a new stack with five potions", [&] { return stacks().size() == 2 && stacks()[1]->counts == 5; });
    // The list holds pairs of an item's id and the number to use. Both stacks have the same kind
    // of item, so the ids are what tells them apart.
    Script::execute(
        "var all = ItemDataManager.getItemArrByItemCid(210200001);"
        "SendEvent('usebagall', [all[0].id, 1, all[1].id, 1]);");
    until("one potion of each stack is used", [&] { return stacks()[0]->counts == 14 && stacks()[1]->counts == 4; });
}

TEST_F(ScriptNewsPlay, ScriptsFillInTheTextsOfChatNotices) {
    constexpr int32_t unknown = 999999;
    enterGame();

    // The script reads the notice and replaces {str}, {mcid} and {num} by a name, a monster and a number.
    Script::execute(R"(var text = ""; var killed = {};
        function came(message) {
            var body = message.getSimpleMsg(); body.readInt(); body.readInt();
            text = ScriptViewUtil.checkSeverStr("{str}|{mcid}|{num}", body, 0, 0, 0, "", killed);
        }
        ConnectionManager.getConnection("chat").addEventListener(950001, came);)");
    // The two readInt calls of the script skip 10 and the unknown number. The body then stands at
    // the name, and the placeholders take their values in the order in which they are sent here:
    // the name, the monster, the number. The listener has to be registered before this.
    role().chat->send(chatNoticeCame, 10, unknown, std::string("甲"), minotaur, 7);
    until("the script has the notice", [] { return !valueOf("text").empty(); });
    // The filled text contains markup, which is removed before the comparison. The monster's name
    // is taken from the object that the call has filled, so it needn't be repeated here.
    EXPECT_EQ(valueOf("HtmlUtil.removeHtml(text)"), "甲|" + valueOf("killed.mname") + "|7");
    // Three values are joined here: the name 甲, the monster's number 500910003 and the 7 that was
    // sent as {num}. The call leaves the first two in `killed` and the last in GlobalVar.
    EXPECT_EQ(valueOf("killed.pname + killed.mid + GlobalVar.Hangjieshu"), "甲5009100037");
}

TEST_F(ScriptNewsPlay, ScriptsHearEventsThatTheClientRaisesForThem) {
    enterGame();
    auto& bag = role().get<demo::Bag>();
    // Here it matters just that the event comes, not what it carries.
    EXPECT_NE(heard("add_bagitem",
                    [&] {
                        bag.give(potion);
                        // The item reaches the client through the server's message, so the
                        // listener has to stay registered for a while.
                        seconds(1);
                    }),
              "");
    // Two undefined values mean that the event came without arguments. An empty text would mean
    // that it didn't come.
    EXPECT_EQ(heard("updataWingLevel", [] { Script::execute("ItemDataManager.changeChibang(103201401);"); }),
              "[undefined,undefined]");
    EXPECT_EQ(heard("showchibang", [] { FuzhuDatacontrol::show(FuzhuDatacontrol::wings, false); }),
              "[undefined,undefined]");
    EXPECT_EQ(heard("MobileKuaFu", [] { SendEvent(Events::mapChange, Map_SangShi); }), "[false,undefined]");
    // Reads a value that the event above has left behind, so it must follow that line.
    EXPECT_EQ(Script::eval("GlobalVar.isKuaFu").text(), "true")
        << "the player is on his way to a battle between servers";
    EXPECT_EQ(heard("mafangmidatanext", [] { SendEvent(Events::minmapChangeid, MAP_MOFANG); }),
              "[undefined,undefined]");
    // The same event with the other map must not reach the script. This also shows that the result
    // of the line before was cleared.
    EXPECT_EQ(heard("mafangmidatanext", [] { SendEvent(Events::minmapChangeid, MAP_MOFANGBOSS); }), "");
    // The event about a new state comes only if the state has a large icon.
    auto addState = [](int32_t state) {
        // The state is captured by value, because the inner function runs after addState has
        // returned.
        return [state] { session<StateMap>().addSelf({.id = state, .leftTime = 60}); };
    };
    constexpr int32_t withIcon = 30, withoutIcon = 60;
    EXPECT_NE(heard("addbuf", addState(withIcon)), "");
    EXPECT_EQ(heard("addbuf", addState(withoutIcon)), "");
    Script::execute("UserStateInfo.Instance.showP();");
    EXPECT_EQ(valueOf("UserStateInfo.Instance.numChildren > 2 && UserStateInfo.Instance.parent != null"), "true");
}

TEST_F(ScriptNewsPlay, ScriptsHearWhichFeatureButtonsAreShown) {
    enterGame();

    // A table with buttons that appear at certain tasks or levels. Only some of them are reached.
    Value rows = Value::object();
    // The number of the row is also stored in it as "exe". The script hears it as the second
    // argument, so the expected text shows which rows were chosen: 1, 1000 and 10500, but not 500,
    // 550, 1005 or 2000000000.
    for (const char* row : {"1", "500", "550", "1000", "1005", "10500", "2000000000"})
        rows.set(row, Value::object({{"type", 2}, {"exe", row}}));
    // The table is encoded and handed to the handler for loaded tables, so the client decodes it
    // like a real one. This must happen before the tasks are requested.
    Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{"newdialog", rows}})));
    EXPECT_EQ(heard("showyoushangbut",
                    [&] {
                        // The buttons are reported in the course of this request, so the wait
                        // belongs inside the function that is being listened to.
                        ConnectionManager::getConnection().Send(listTasks);
                        seconds(1);
                    }),
              "[2,1][2,1000][2,10500]");
}

// Scripts raise events that the client handles. For example, the button of an activity appears and disappears when a
// script reports that the activity has begun or ended. Scripts can also hide and show buttons themselves.
TEST_F(ScriptNewsPlay, TheClientHearsEventsThatScriptsRaise) {
    constexpr int32_t soulStone = 301000001, axe = 101100031;
    enterGrown(60);
    Script::execute("SendEvent(\"changebuttonskin\", \"btn_fuli\", \"png.zhukong.you.btn_temai\");");
    Script::execute("SendEvent(\"s_addhotkey\", [13, " + std::to_string(potion) + "]);");
    EXPECT_EQ(valueOf("ItemDataManager.isUserOver(" + std::to_string(potion) + ")"), "false");
    // The variable `bar` is used by the scripts further down, up to the one that shows the removed
    // button again.
    Script::execute("var bar = GlobalVar.mainSprite.newYouShan; bar.isHideVisi(true); bar.removeBtn(\"btn_fuli\");");
    // The same word is the argument of the event and the expected answer. The button must have a
    // parent after "true" and none after "false".
    for (const char* on : {"true", "false"}) {
        Script::execute(std::string("SendEvent(\"update_meirihuodong\", {name: \"狼潮\"}, ") + on + ");");
        seconds(1);
        EXPECT_EQ(valueOf("bar.btn_duobaoqibing.parent != null"), on);
    }
    EXPECT_EQ(valueOf("bar.buttonOver(\"fuli\") && bar.isHaveOpenBut(\"fuli\", false)"), "true");
    Script::execute("bar.showBtn(\"btn_fuli\", 4, true);");

    // Events that must not cause an error
    Script::execute(
        "SendEvent(\"deltehotkey\", 13); SendEvent(\"upxinshibei\"); SendEvent(\"lvl_gifttishi\", 0);"
        "SendEvent(\"send_lunhui_fenpei\", 1, [0, 0, 0, 0, 0, 0]);");

    // The script shows a list of monsters. When the player taps a monster, the client leads him to it.
    Script::execute(
        "var list = new MaxMapList(); list.setMonsterData([{name: \"狼\", scid: 10110, cid: 500910003}]);"
        "var places = new Dialog(\"xiaoxi_zhuizong_2\"); places.addChild(list); places.show();");
    seconds(1);
    // The heading of the monsters is tapped first, then the entry with the name that the script
    // has given.
    tap("xiaoxi_zhuizong_2/怪物");
    EXPECT_NE(heard("player_automove", [this] { tap("xiaoxi_zhuizong_2/狼"); }), "");
    tap("xiaoxi_zhuizong_2/btn_qr");

    // A script lets the player decompose an axe and set a soul stone.
    role().get<demo::Bag>().give(axe);
    // The client must have received the axe before the script looks it up by its kind.
    seconds(1);
    Script::execute("SendEvent(\"s_xinfenjiedata\", [ItemDataManager.getVoByCid(" + std::to_string(axe) + ")]);");
    until(
        "the axe is decomposed", [] { return !heldOf(axe); }, 3);
    role().get<demo::Bag>().give(soulStone);
    seconds(1);
    // The event needs the id of this one item, which is known only once the stone has arrived in
    // the client's bag.
    std::string place = std::to_string(session<ItemDataManager>().getBagItemVoByCid(soulStone)->id);
    Script::execute("SendEvent(\"s_hunshiadd\", [1, " + place + ", " + std::to_string(soulStone) + "]);");
    until(
        "the stone is set", [] { return !heldOf(soulStone); }, 3);
    // With one stone set and none in the bag, two more are needed for level 2.
    EXPECT_EQ(valueOf("NewBaoShiGan.needItemNumb(0, 2)[0].cun"), "2");
    role().get<demo::Bag>().give(soulStone, 2);
    seconds(1);
    // The list of needed items is empty now that the bag holds two stones. Its length 0 is added
    // to the item's number and leaves 301000001 unchanged; any other length would change the sum.
    EXPECT_EQ(valueOf("NewBaoShiGan.singUpLvleNum(0, 2)[0].itemId + NewBaoShiGan.needItemNumb(0, 2).length"),
              "301000001");
}

// Players do this in windows. Scripts can do it without them, so none of these windows is opened.
TEST_F(ScriptNewsPlay, ScriptsImproveEquipmentAndPearls) {
    // 53 serves both as the pearl's row in the table and as the place where it is worn.
    constexpr int32_t weapon = 1, pearl = 53, bronzeKey = 210210621;
    auto& bag = enterGrown(60).get<demo::Bag>();
    // The costs are read from the tables, so the test gives the right items even if the tables
    // change.
    const Value &cost = table("part_refine")["rafine"][1], &first = table("baozhu")[pearl];
    bag.give(cost.i("item_id"), 10);
    bag.give(coin, 100000);
    bag.give(first["sub_item"][0].i(), 5);
    bag.give(bronzeKey);
    seconds(1);
    // Both requests are sent at once. The weapon is checked next and the pearl at the end, so the
    // order in which the answers come doesn't matter.
    Script::execute("SendEvent(\"s_regeq_2\", 1, 0, 0); SendEvent(\"send_pmbaozhu_leveldata\", 53);");
    until("the weapon's slot has level 1", [] {
        return any(session<ItemDataManager>().EquptPartArr,
                   [](const EquptPart& place) { return place.part == weapon && place.reglvl == 1; });
    });
    Script::execute("SendEvent(\"send_xunzhao_award\", [0, 3, 0, 0]);");
    until("the key has opened a cell of the treasure hunt", [&] { return !heldOf(bronzeKey); });
    // The place is checked first, because nothing may be worn there while the answer is on its
    // way. The expected pearl is the successor that the table names for row 53.
    until("the player wears the next pearl", [&] { return wornAt(pearl) && wornAt(pearl)->cid == first.i("next_id"); });
}

// The client reads some values from tables, such as the name of a monster, because the server doesn't send them. When a
// script hears an event, the client adds these values to the records that the server has sent.
TEST_F(ScriptNewsPlay, ScriptsFindMoreFieldsInRecordsThanTheMessagesHave) {
    enterGame();

    // Each function of the script hears one event, and notes a value that the client has added to its records.
    Script::execute(R"(var report = "";
        function near(teams) { report += teams[0].mname + " "; }
        function ranked(own, teams) { report += teams[1].index + "in" + teams[1].mapid + " "; }
        function found(kind, level, miner) { report += miner.item[1] + "x" + miner.item_num[1] + " "; }
        function first(rows) { report += "type" + rows[0].type; }
        function best(own, all) { report += own.index + "of" + all[1].index + " "; }
        function champions(cards) { report += cards[0] + "," + cards[1].data.faction + " "; }
        function bracket(all) { report += all[1][1].index + " "; }
        function final(all) { report += all[1][0].hua + "for" + all[1][0].data.faction + " "; }
        addEvent("r_saijipaihang", best); addEvent("r_saijidiyilist", champions);
        addEvent("r_duizhentu", bracket); addEvent("r_juesaidata", final);
        function talks(talk) { report += talk.npcname + talk.taskname + " "; }
        addEvent("talknpc", talks); addEvent("Return_NearTeamInfo", near); addEvent("r_teamfuben_paimingInfo", ranked);
        addEvent("rNpcGuajiData", found); addEvent("fencepaihang", first);
        function shaken(points, shakes, all) { report += points + "by" + all[1].type + " "; }
        addEvent("r_getYaoList", shaken);)");
    // The expected text lists the results in the order of these calls, so they can't be swapped
    // without changing it.
    SendEvent(Events::talknpc, TalkNpcVo::about({.tID = 100000011}, 800500022));
    SendEvent(Events::Return_NearTeamInfo, std::vector<NearTeam>{{.ptype = 2}});
    // Both teams are left at their defaults. The script still reads "2in30900": the place follows
    // from the position in the list, and the map from the last argument.
    SendEvent(Events::r_teamfuben_paimingInfo, OwnPlace(), std::vector<RankedTeam>(2), 30900);
    // The pairs of goods become two lists, one of items and one of amounts. The second pair, 3 and
    // 4, is read as "3x4".
    SendEvent(Events::rNpcGuajiData, 1, 1, Miner{.goods = {{1, 2}, {3, 4}}});
    SendEvent(Events::r_saijipaihang, OwnPlace{.index = 1}, std::vector<BattleRanked>(2));
    // The card without a player reaches the script as null. The other one gets a `data` record
    // whose faction is the 2 given here.
    SendEvent(Events::r_saijidiyilist, std::vector<PlayerCard>{{}, {.id = 5, .chengzhuname = "甲", .chengzhufun = 2}});
    SendEvent(Events::r_duizhentu, std::vector<std::vector<BracketEntry>>{{}, std::vector<BracketEntry>(2)});
    SendEvent(Events::r_juesaidata, std::vector<std::vector<PlayerCard>>{{}, {{.id = 5, .chengzhufun = 3, .hua = 9}}});
    // The second record is empty, yet the script finds the type 2 in it.
    SendEvent(Events::r_getYaoList, 12, 1, std::vector<GuildShaker>(2));
    // This one asks the server, so its event comes later than the others. It stands last so that
    // waiting for "type2" at the end of the report is enough.
    Script::execute("SendEvent(\"s_paihanglist\", 2, 0, 1, 8);");
    until("the ranking has come", [] { return valueOf("report").ends_with("type2"); });
    EXPECT_EQ(valueOf("report"), "云霄侠影相随 升级 2in30900 3x4 1of2 null,2 1 9for3 12by2 type2");
}

TEST_F(ScriptNewsPlay, ScriptsHearTheRankingOfABattle) {
    enterGrown(60);
    // Without the battle's map the rest can't work, so the test stops here if the player isn't let
    // in.
    ASSERT_TRUE(take(role(), MAP_ZHENGFENG, {20, 20}));
    waitForScene(MAP_ZHENGFENG);
    BattleRanks ranking;
    // Only the names are set. The script reads num 1 for 乙 in the second row, so the number counts
    // from 0.
    ranking.ranks = {{.name = "甲"}, {.name = "乙"}};
    Script::execute(
        "var second = \"\"; function ranked(rows) { second = rows[1].name + rows[1].num; }"
        "addEvent(\"s_shuiyuzhenlistdatas\", ranked);");
    role().gate->send(newBattleRanks, ranking);
    until(
        "the script knows the second player of the ranking", [] { return valueOf("second") == "乙1"; }, 2);
}

TEST_F(ScriptNewsPlay, ScriptsHearWhichGuildPacketsCanBeOpened) {
    enterGame();
    Script::execute(
        "var waiting = \"\"; function came(packets) { waiting += packets.length + packets[0].name; }"
        "addEvent(\"r_getHongbaojilu\", came); addEvent(\"r_getHongbaojilu1\", came);");

    // The first packet has been opened already.
    role().gate->send(Events::s_getHongbaojilu, std::vector<GuildPacket>{{.name = "甲", .isAward = 1}, {.name = "乙"}});
    until(
        "both events have come", [] { return valueOf("waiting") == "1乙1乙"; }, 2);
}

TEST_F(ScriptNewsPlay, EachUnknownNameInAScriptIsLoggedOnce) {
    // The replacement for Log::send captures nothing, so the text and the previous function have
    // to be static.
    static std::string logged;
    static auto before = Log::send;
    enterGame();
    Log::level = Log::LOG_LEVEL;
    Log::send = [](Log::Severity severity, const std::string& line) {
        logged += line;
        // Passes the line on, so the log is still written while the test collects it.
        before(severity, line);
    };

    // Misspelled names of an event that is heard, of one that is raised, and of a window
    for (int times = 2; times; --times)
        Script::execute(
            "function hears() {} addEvent(\"updateprocont\", hears); addEvent(\"updateproconts\", hears);"
            "SendEvent(\"s_savefuzhudat\"); runScript(\"EmailVeiw\");");
    // The previous function is put back before the checks, so that their messages and later tests
    // don't add to the collected text.
    Log::send = before;
    Log::level = 0;
    for (const char* name : {"updateprocont", "s_savefuzhudat", "EmailVeiw"}) {
        size_t first = logged.find(name);
        EXPECT_NE(first, std::string::npos) << name;
        // Looks for the name again, one character further on. As "updateprocont" is also the
        // beginning of "updateproconts", this fails too if both spellings are logged.
        EXPECT_EQ(logged.find(name, first + 1), std::string::npos) << name;
    }
}

// The client can buy an item for the player that he wants to use at once. BoughtToUse notes which item it is.
TEST_F(ScriptNewsPlay, AnItemThatWasBoughtForUseIsUsedWhenItArrives) {
    enterGame();
    weaken(100);
    auto& bag = role().get<demo::Bag>();
    // The count on the server is the measure for the whole test: one more means that the potion
    // was kept, the same number that it was used.
    int64_t before = bag.count(potion);
    // With an argument the function notes the item, without one it returns what is noted.
    session<BoughtToUse>().isBuyCId(potion);
    bag.give(potion);
    until("the potion is used", [&] { return bag.count(potion) == before; });
    // Using the potion clears the note; otherwise the next one that arrives would be used as well.
    EXPECT_FALSE(session<BoughtToUse>().isBuyCId());

    // While another potion still works, the new one isn't used.
    weaken(100);
    // The cooldown is started directly, so the player needs no large potion. It lasts longer than
    // the one second after which the test checks that the new potion is still there.
    session<CoolManager>().StartCool(largePotion, 2000);
    session<BoughtToUse>().isBuyCId(potion);
    bag.give(potion);
    seconds(1);
    EXPECT_EQ(bag.count(potion), before + 1);
    // The note outlasts the cooldown, so the potion is used without a further request.
    until("this potion is used as well", [&] { return bag.count(potion) == before; });

    // If the player refuses the purchase, the next item of this kind isn't used.
    session<BoughtToUse>().isBuyCId(potion);
    // The question is opened after the item was noted, as in a purchase that still waits for the
    // player's consent.
    MessageAlert("买吗？");
    seconds(1);
    shownMessageAlert()->close();  // refuses
    // The note needn't vanish at the moment of the refusal; the test just requires that it is gone
    // after this wait.
    seconds(7);
    EXPECT_FALSE(session<BoughtToUse>().isBuyCId());
}

}  // namespace
