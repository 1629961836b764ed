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

constexpr int32_t potion = 210200001, otherPotion = 210200003;

struct ScriptNewsPlay : Play {
    static std::string told(const std::string& expression) { return Script::eval(expression).text(); }
    // What scripts hear of an event while the function runs.
    template <class F> std::string heard(const std::string& event, F happens) {
        Script::execute(
            "var heard = \"\"; function hears(a, b) { heard += \"[\" + a + \",\" + b + \"]\"; }"
            "addEvent(\"" +
            event + "\", hears);");
        happens();
        Script::execute("removeEvent(\"" + event + "\");");
        return told("heard");
    }
};

TEST_F(ScriptNewsPlay, ScriptsAskWhatTheGameItselfNeverAsks) {
    enterGame();
    Script::execute("ItemDataManager.UpChangeXiChuan({id: 20001, cid: 105000001, chongzhu: [{part: 3, value: 7}]});");
    Script::execute("var middle = {}; MapUtil.getRealPosition(1, 2, middle);");
    Script::execute(
        "FuzhuDatacontrol.arr[1] = 60; FuzhuDatacontrol.arr.push(7); HookDataControl.instance.mountsCid = 7;");
    Script::execute("var slot = new Basebox(); slot.data = new SkillVO(461000001);");
    Script::execute("var offer = ScriptApp.getInstanceScript(\"ZhuangBeiTishiView\"); offer.dispose();");
    const std::pair<const char*, const char*> answers[] = {
        {"MapUtil.isBaseScene2(12000)", "true"},
        {"MapUtil.isJinYingMoster(10903)", "false"},
        {"MapUtil.isGuanBi(30100)", "true"},
        {"MapUtil.reachLvl(UserData.getInstance().data.lvl) + '' + MapUtil.isDuplicate()", "truefalse"},
        {"MapUtil.getScenceIDWithNPCId(800500441)", "5004"},
        {"MapUtil.getMovePoint(3, {x: 10, y: 10}).y", "5"},  // the step of the direction before it
        {"MapUtil.MapNodeToPoint([{x: 1, y: 2}])[0].y", "80"},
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
        {"ZhuangBeiTishiView.canPlayerTishi(MoreUtil.getVobycid(103910610))", "false"},  // a shield grows by itself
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
        {"offer.numChildren > 0", "true"},  // it has ended, and can be shown again
        {"TooTipsUtil.getAllrry([1, 2], [3])[0]", "4"},
        {"TaskConfig.getTaskType(TaskDataManager.getTaskid())", "1"},
        {"TaskDataManager.getLoopVo(1)", "undefined"},  // who gives none
        {"ScriptViewUtil.activityTime(0, 2400) + ScriptViewUtil.getMiaoNum()", "86400"},
    };
    for (const auto& [question, answer] : answers) EXPECT_EQ(told(question), answer) << question;
    Script::execute(
        "var name = new Label(); var value = new Label();"
        "TooTipsUtil.TipsgetwenziHeArr([0, 5, 1, 2], [name], [\"生命\", \"魔法\"]);"
        "TooTipsUtil.TipsgetshuxingHeArr([0, 5, 1, 2], [value]);");
    EXPECT_EQ(told("name.text + value.text"), "魔法：5");
}

TEST_F(ScriptNewsPlay, ScriptsSplitAPileAndUseBothParts) {
    enterGame();
    FuzhuDatacontrol::arr[FuzhuDatacontrol::autoYao] = 0;  // he doesn't drink by himself meanwhile
    weaken(100);
    auto piles = [] { return session<ItemDataManager>().getItemArrByItemCid(potion); };
    Script::execute("var part = ItemDataManager.getVoByCid(210200001); part.counts = 5; SendEvent('s_chaifen', part);");
    until("five lie beside the others", [&] { return piles().size() == 2 && piles()[1]->counts == 5; });
    Script::execute(
        "var all = ItemDataManager.getItemArrByItemCid(210200001);"
        "SendEvent('usebagall', [all[0].id, 1, all[1].id, 1]);");
    until("one of each is drunk", [&] { return piles()[0]->counts == 14 && piles()[1]->counts == 4; });
}

TEST_F(ScriptNewsPlay, ScriptsFillInNotices) {
    constexpr int32_t unknown = 999999, wolf = 500910003;
    enterGame();
    Script::execute(R"(var text = ""; var killed = {};
        function came(message) {
            var body = message.getSimpleMsg(); body.readInt(); body.readInt();
            text = ScriptViewUtil.checkSeverStr("{str}|{mcid}|{num}", body, 0, 0, 0, "", killed);
        }
        ConnectionManager.getConnection("chat").addEventListener(950001, came);)");
    role().chat->send(chatNoticeCame, 10, unknown, std::string("甲"), wolf, 7);
    until("it is there", [] { return !told("text").empty(); });
    EXPECT_EQ(told("HtmlUtil.removeHtml(text)"), "甲|" + told("killed.mname") + "|7");
    EXPECT_EQ(told("killed.pname + killed.mid + GlobalVar.Hangjieshu"), "甲5009100037");
}

TEST_F(ScriptNewsPlay, ScriptsHearWhatFollowsFromOtherThings) {
    enterGame();
    auto& bag = role().get<demo::Bag>();
    EXPECT_NE(heard("add_bagitem",
                    [&] {
                        bag.give(potion);
                        seconds(1);
                    }),
              "");
    EXPECT_EQ(heard("updataWingLevel", [] { Script::execute("ItemDataManager.changeChibang(103201401);"); }),
              "[undefined,undefined]");
    EXPECT_EQ(heard("showchibang", [] { FuzhuDatacontrol::show(FuzhuDatacontrol::wings, false); }),
              "[undefined,undefined]");
    EXPECT_EQ(heard("MobileKuaFu", [] { SendEvent(Events::mapChange, Map_SangShi); }), "[false,undefined]");
    EXPECT_EQ(Script::eval("GlobalVar.isKuaFu").text(), "true") << "he is on his way there";
    EXPECT_EQ(heard("mafangmidatanext", [] { SendEvent(Events::minmapChangeid, MAP_MOFANG); }),
              "[undefined,undefined]");
    EXPECT_EQ(heard("mafangmidatanext", [] { SendEvent(Events::minmapChangeid, MAP_MOFANGBOSS); }), "");
    auto isIn = [](int32_t state) { return [state] { session<StateMap>().addSelf({.id = state, .leftTime = 60}); }; };
    EXPECT_NE(heard("addbuf", isIn(30)), "");
    EXPECT_EQ(heard("addbuf", isIn(60)), "") << "it has no large icon";
    Script::execute("UserStateInfo.Instance.showP();");
    EXPECT_EQ(told("UserStateInfo.Instance.numChildren > 2 && UserStateInfo.Instance.parent != null"), "true");
}

TEST_F(ScriptNewsPlay, ScriptsHearWhichButtonsAreOpen) {
    enterGame();
    Value rows = Value::object();
    for (const char* row : {"1", "500", "550", "1000", "1005", "10500", "2000000000"})
        rows.set(row, Value::object({{"type", 2}, {"exe", row}}));
    Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{"newdialog", rows}})));
    EXPECT_EQ(heard("showyoushangbut",
                    [&] {
                        ConnectionManager::getConnection().Send(listTasks);
                        seconds(1);
                    }),
              "[2,1][2,1000][2,10500]");
}

// What others say of a button holds until its own rule says something else; the bar doesn't hear itself.
TEST_F(ScriptNewsPlay, ScriptsRaiseWhatTheGameHears) {
    enterGrown(60);
    Script::execute("SendEvent(\"changebuttonskin\", \"btn_fuli\", \"png.zhukong.you.btn_temai\");");
    Script::execute("SendEvent(\"s_addhotkey\", [13, " + std::to_string(potion) + "]);");
    EXPECT_EQ(told("ItemDataManager.isUserOver(" + std::to_string(potion) + ")"), "false");
    Script::execute("var bar = GlobalVar.mainSprite.newYouShan; bar.isHideVisi(true); bar.removeBtn(\"btn_fuli\");");
    for (const char* on : {"true", "false"}) {
        Script::execute(std::string("SendEvent(\"update_meirihuodong\", {name: \"狼潮\"}, ") + on + ");");
        seconds(1);
        EXPECT_EQ(told("bar.btn_duobaoqibing.parent != null"), on);
    }
    EXPECT_EQ(told("bar.buttonOver(\"fuli\") && bar.isHaveOpenBut(\"fuli\", false)"), "true");
    Script::execute("bar.showBtn(\"btn_fuli\", 4, true);");
    Script::execute(
        "SendEvent(\"deltehotkey\", 13); SendEvent(\"upxinshibei\"); SendEvent(\"lvl_gifttishi\", 0);"
        "SendEvent(\"send_lunhui_fenpei\", 1, [0, 0, 0, 0, 0, 0]);");
    Script::execute(
        "var list = new MaxMapList(); list.setMonsterData([{name: \"狼\", scid: 10110, cid: 500910003}]);"
        "var places = new Dialog(\"xiaoxi_zhuizong_2\"); places.addChild(list); places.show();");
    seconds(1);
    tap("xiaoxi_zhuizong_2/怪物");
    EXPECT_NE(heard("player_automove", [this] { tap("xiaoxi_zhuizong_2/狼"); }), "");
    tap("xiaoxi_zhuizong_2/btn_qr");
    constexpr int32_t stone = 301000001, sword = 101100031;
    role().get<demo::Bag>().give(sword);
    seconds(1);
    Script::execute("SendEvent(\"s_xinfenjiedata\", [ItemDataManager.getVoByCid(" + std::to_string(sword) + ")]);");
    until(
        "it is taken apart", [] { return !heldOf(sword); }, 3);
    role().get<demo::Bag>().give(stone);
    seconds(1);
    std::string place = std::to_string(session<ItemDataManager>().getBagItemVoByCid(stone)->id);
    Script::execute("SendEvent(\"s_hunshiadd\", [1, " + place + ", " + std::to_string(stone) + "]);");
    until(
        "it is set in", [] { return !heldOf(stone); }, 3);
    EXPECT_EQ(told("NewBaoShiGan.needItemNumb(0, 2)[0].cun"), "2");
    role().get<demo::Bag>().give(stone, 2);
    seconds(1);
    EXPECT_EQ(told("NewBaoShiGan.singUpLvleNum(0, 2)[0].itemId + NewBaoShiGan.needItemNumb(0, 2).length"), "301000001");
}

// No window of theirs is open, or ever was.
TEST_F(ScriptNewsPlay, WhatScriptsHaveRaisedIsHigher) {
    constexpr int32_t weapon = 1, pearl = 53, key = 210210621;
    auto& bag = enterGrown(60).get<demo::Bag>();
    const Value &cost = table("part_refine")["rafine"][1], &first = table("baozhu")[pearl];
    bag.give(cost.i("item_id"), 10);
    bag.give(4, 100000);
    bag.give(first["sub_item"][0].i(), 5);
    bag.give(key);
    seconds(1);
    Script::execute("SendEvent(\"s_regeq_2\", 1, 0, 0); SendEvent(\"send_pmbaozhu_leveldata\", 53);");
    until("the place has its level", [] {
        return any(session<ItemDataManager>().EquptPartArr,
                   [](const EquptPart& place) { return place.part == weapon && place.reglvl == 1; });
    });
    Script::execute("SendEvent(\"send_xunzhao_award\", [0, 3, 0, 0]);");
    until("the cell is open", [&] { return !heldOf(key); });
    until("he wears the pearl", [&] { return wornAt(pearl) && wornAt(pearl)->cid == first.i("next_id"); });
}

// The game's own rows know these things from elsewhere.
TEST_F(ScriptNewsPlay, RecordsTellMoreThanTheirMessages) {
    enterGame();
    Script::execute(R"(var told = "";
        function near(teams) { told += teams[0].mname + " "; }
        function ranked(own, teams) { told += teams[1].index + "in" + teams[1].mapid + " "; }
        function found(kind, level, miner) { told += miner.item[1] + "x" + miner.item_num[1] + " "; }
        function first(rows) { told += "type" + rows[0].type; }
        function best(own, all) { told += own.index + "of" + all[1].index + " "; }
        function champions(cards) { told += cards[0] + "," + cards[1].data.faction + " "; }
        function bracket(all) { told += all[1][1].index + " "; }
        function final(all) { told += all[1][0].hua + "for" + all[1][0].data.faction + " "; }
        addEvent("r_saijipaihang", best); addEvent("r_saijidiyilist", champions);
        addEvent("r_duizhentu", bracket); addEvent("r_juesaidata", final);
        function talks(talk) { told += talk.npcname + talk.taskname + " "; }
        addEvent("talknpc", talks); addEvent("Return_NearTeamInfo", near); addEvent("r_teamfuben_paimingInfo", ranked);
        addEvent("rNpcGuajiData", found); addEvent("fencepaihang", first);
        function shaken(points, shakes, all) { told += points + "by" + all[1].type + " "; }
        addEvent("r_getYaoList", shaken);)");
    SendEvent(Events::talknpc, TalkNpcVo::about({.tID = 100000011}, 800500022));
    SendEvent(Events::Return_NearTeamInfo, std::vector<NearTeam>{{.ptype = 2}});
    SendEvent(Events::r_teamfuben_paimingInfo, OwnPlace(), std::vector<RankedTeam>(2), 30900);
    SendEvent(Events::rNpcGuajiData, 1, 1, Miner{.goods = {{1, 2}, {3, 4}}});
    SendEvent(Events::r_saijipaihang, OwnPlace{.index = 1}, std::vector<BattleRanked>(2));
    SendEvent(Events::r_saijidiyilist, std::vector<PlayerCard>{{}, {.id = 5, .chengzhuname = "甲", .chengzhufun = 2}});
    SendEvent(Events::r_duizhentu, std::vector<std::vector<BracketEntry>>{{}, std::vector<BracketEntry>(2)});
    SendEvent(Events::r_juesaidata, std::vector<std::vector<PlayerCard>>{{}, {{.id = 5, .chengzhufun = 3, .hua = 9}}});
    SendEvent(Events::r_getYaoList, 12, 1, std::vector<GuildShaker>(2));
    Script::execute("SendEvent(\"s_paihanglist\", 2, 0, 1, 8);");
    until("the ranking has come", [] { return told("told").ends_with("type2"); });
    EXPECT_EQ(told("told"), "云霄侠影相随 升级 2in30900 3x4 1of2 null,2 1 9for3 12by2 type2");
}

TEST_F(ScriptNewsPlay, ScriptsHearWhoLeadsABattle) {
    enterGrown(60);
    ASSERT_TRUE(take(role(), MAP_ZHENGFENG, {20, 20}));
    waitForScene(MAP_ZHENGFENG);
    BattleRanks ranking;
    ranking.ranks = {{.name = "甲"}, {.name = "乙"}};
    Script::execute(
        "var second = \"\"; function ranked(rows) { second = rows[1].name + rows[1].num; }"
        "addEvent(\"s_shuiyuzhenlistdatas\", ranked);");
    role().gate->send(newBattleRanks, ranking);
    until(
        "the script knows the second", [] { return told("second") == "乙1"; }, 2);
}

TEST_F(ScriptNewsPlay, ScriptsHearWhichPacketsWait) {
    enterGame();
    Script::execute(
        "var waiting = \"\"; function came(packets) { waiting += packets.length + packets[0].name; }"
        "addEvent(\"r_getHongbaojilu\", came); addEvent(\"r_getHongbaojilu1\", came);");
    role().gate->send(Events::s_getHongbaojilu, std::vector<GuildPacket>{{.name = "甲", .isAward = 1}, {.name = "乙"}});
    until(
        "both have come", [] { return told("waiting") == "1乙1乙"; }, 2);
}

TEST_F(ScriptNewsPlay, MistypedNamesAreToldOnce) {
    static std::string logged;
    static auto before = Log::send;
    enterGame();
    Log::level = Log::LOG_LEVEL;
    Log::send = [](Log::Severity severity, const std::string& line) {
        logged += line;
        before(severity, line);
    };
    for (int times = 2; times; --times)
        Script::execute(
            "function hears() {} addEvent(\"updateprocont\", hears); addEvent(\"updateproconts\", hears);"
            "SendEvent(\"s_savefuzhudat\"); runScript(\"EmailVeiw\");");
    Log::send = before;
    Log::level = 0;
    for (const char* name : {"updateprocont", "s_savefuzhudat", "EmailVeiw"}) {
        size_t first = logged.find(name);
        EXPECT_NE(first, std::string::npos) << name;
        EXPECT_EQ(logged.find(name, first + 1), std::string::npos) << name;
    }
}

// What was bought to be used at once isn't kept; and nothing is used when the purchase has failed.
TEST_F(ScriptNewsPlay, WhatIsBoughtToBeUsedIsUsed) {
    enterGame();
    weaken(100);
    auto& bag = role().get<demo::Bag>();
    int64_t before = bag.count(potion);
    session<BoughtToUse>().isBuyCId(potion);
    bag.give(potion);
    until("it is drunk", [&] { return bag.count(potion) == before; });
    EXPECT_FALSE(session<BoughtToUse>().isBuyCId());

    // Not while another one still works, but then.
    weaken(100);
    session<CoolManager>().StartCool(otherPotion, 2000);
    session<BoughtToUse>().isBuyCId(potion);
    bag.give(potion);
    seconds(1);
    EXPECT_EQ(bag.count(potion), before + 1);
    until("it is drunk as well", [&] { return bag.count(potion) == before; });

    // He has said no, so the next one is to be kept.
    session<BoughtToUse>().isBuyCId(potion);
    MessageAlert("买吗？");
    seconds(1);
    shownMessageAlert()->close();
    seconds(7);
    EXPECT_FALSE(session<BoughtToUse>().isBuyCId());
}

}  // namespace
