/*
 * Runs the real client against a demo server and lets scripts take part in the game. A test writes
 * script classes and layouts into a package folder, starts or enters the game with that folder,
 * and then works from three sides: script text goes in through Script::execute and Script::eval,
 * taps and key presses go in through the windows, and role() changes the player on the server.
 * What the server does reaches the client later, so the tests wait with until or waitFor before
 * they compare. The classes and variables of scripts are shared state of the whole process, so the
 * fixture clears them after each test. The last tests call everything that is offered to scripts
 * with odd arguments, and watch the log and the player's possessions.
 */
#include "Bag.h"
#include "base/files.h"
#include "base/lists.h"
#include "clone.h"
#include "combat/FightConfig.h"
#include "combat/HookDataControl.h"
#include "combat/messages.h"
#include "config/GlobalConfig.h"
#include "engine/core/Engine3D.h"
#include "engine/sprites/Lights2D.h"
#include "features/activities/frame/events.h"
#include "features/character/outfits/QiLingData.h"
#include "features/chat/events.h"
#include "Fighter.h"
#include "gamedata/ChatObjVO.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "log.h"
#include "login/events.h"
#include "login/messages.h"
#include "platform/Application.h"
#include "Play.h"
#include "Scene.h"
#include "screens/hooks.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "script/names.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "script/Script.h"
#include "script/ScriptEvents.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "velm/List.h"
#include "velm/UIButton.h"
#include "velm/UIMouseMgr.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/ThingPickControl.h"
#include "world/replication/messages.h"

#include <filesystem>

namespace {

namespace fs = std::filesystem;

// The layout of a window that many of the scripts below use
constexpr const char* greeting = R"(<Dialog width="400" height="200">
        <Image skin="png.comp.chuangkou" sizeGrid="16,16,16,16" width="400" height="200"/>
        <Label var="lab_text" size="24" x="20" y="40" width="360" height="30" align="center"/>
        <Button var="btn_ok" label="好" skin="png.comp.btn.btn_tongyong2" stateNum="1" x="130" y="120"/></Dialog>)";

// An operator can change the game by a package with scripts. Here it is the package of the demo world with more files
// in it, which a test can write into the folder `package`.
struct Scripted : Play {
    // Components of the windows that the tests use
    static constexpr auto operationsWindow = "moneyactivity";
    // Such names are keys of windows. The tests pass them to open, waitFor and isShown, and a path
    // to a part of a window starts with them.
    static constexpr auto friendsWindow = "haoyou";
    static constexpr auto bossesWindow = "yongzhezhilu";
    // Opening this key shows a window whose parts are found below the same word, as in
    // "offline/lab_text". That stays so when a script replaces the window with another layout.
    static constexpr auto offlineKey = "offline";
    static constexpr auto mailWindow = "youjian";
    // A path goes from the window down by the names of the components, separated by slashes. Here
    // it is the label lab_fujian in the window youjian.
    static constexpr auto attachmentLabel = "youjian/lab_fujian";
    // A window of a script takes its name from the text that its constructor passes to super,
    // unless it is opened by a key. So each script below that calls super("greeting") and is shown
    // directly is found here.
    static constexpr auto scriptWindow = "greeting";
    static constexpr auto scriptLabel = "greeting/lab_text";
    static constexpr auto scriptButton = "greeting/btn_ok";
    // The tests that log in by hand wait for these pages in turn. Which page comes first depends
    // on how the player is logged in: a script of a shop leads straight to the page of the
    // servers.
    static constexpr auto accountPage = "denglu1";
    static constexpr auto loginButton = "denglu1/btn_denglu";
    static constexpr auto serverPage = "denglu2";
    static constexpr auto enterServerButton = "denglu2/clip_game";
    static constexpr auto mainButtons = "zhukong";
    static constexpr auto activitiesWindow = "fuli";
    static constexpr auto auctionWindow = "paimaihang";
    static constexpr auto dungeonsWindow = "Richangfuben";
    static constexpr auto chatWindow = "mobileChat";
    static constexpr auto npcWindow = "renwu";
    static constexpr auto confirmPurchaseButton = "npc_shangdian_goumai/but_queding";
    static constexpr auto purchaseWindow = "npc_shangdian_goumai";
    // Rows of a list are named item0, item1 and so on, so this is the first row.
    static constexpr auto firstMenuEntry = "hanghuilist_1/list_shenqing/item0";

    // It lies in the temporary folder of the base class, which is constructed earlier, so `folder`
    // is already set here. A test uses the package only if it passes this path to start or
    // enterGame.
    std::string package = folder + "/package";

    // Expressions of scripts, with the text that each must result in.
    using Expectations = std::initializer_list<std::pair<const char*, const char*>>;
    // Compares the text of each value, so one row can check several values that the expression
    // joins. Numbers add up unless a text comes between them: 1 + 2 gives "3", but 1 + '' + 2
    // gives "12". A wrong row doesn't stop the others, and the failure names its expression.
    static void expectValues(Expectations expectations) {
        for (const auto& [expression, expected] : expectations)
            EXPECT_EQ(Script::eval(expression).text(), expected) << expression;
    }

    // Builds the package from one real file and many links. The layout comes first because its
    // folders must be real before links can be put beside them. The folder assets is skipped in
    // the first round, since it exists already, and its content is linked in the second. Tests may
    // write below assets/script or into new folders, but a path below a linked folder would change
    // the files of the demo world itself. If assets of the demo world had an entry named script,
    // create_symlink would throw, as that name is taken here.
    Scripted() {
        writeFile(package + "/assets/script/xml/greeting.xml", greeting);
        // The other files are links to the ones of the demo world.
        for (const char* part : {"", "assets/"})
            for (const auto& entry : fs::directory_iterator(fs::path(inBuild("package")) / part))
                if (entry.path().filename() != "assets")
                    fs::create_symlink(entry.path(), package + "/" + part + entry.path().filename().string());
    }
    // The game ends first, so nothing of it is still running when the scripts go. Both the list of
    // scripts and the state that dispose() drops are static. Without this, a class such as
    // ScriptMain of one test could still be known in the next one.
    ~Scripted() override {
        stop();
        Script::scripts.clear();
        Script::dispose();
    }
};

// Nothing here creates ScriptMain. The client does that by itself at the start, and its
// constructor shows the window, so the window appears without a login.
TEST_F(Scripted, APackageAddsAWindow) {
    // The entry point of the package. It has no base class and needs none: its constructor is all
    // that the client has to run.
    writeFile(package + "/assets/script/ScriptMain.as",
              "class ScriptMain { function ScriptMain() { "
              "var window = new Greeting(); window.show(); } }");
    // The names btn_ok and lab_text come from the attribute var in the layout, and are fields of
    // the window once super has loaded it. So super must be called before they are used. The
    // counter belongs to the object and starts at 0: the first tap shows 1 in the text, and the
    // second makes it 2, which closes the window.
    writeFile(package + "/assets/script/Greeting.as", R"(class Greeting extends Dialog {
        var taps:int = 0;
        function Greeting() { super("greeting"); btn_ok.click = tapped; lab_text.text = "你好"; }
        function tapped() { taps++; lab_text.text = "点了" + taps + "次"; if (taps == 2) close(); }
    })");
    // It starts the client without entering the game, because the window belongs to the start and
    // not to a scene.
    start(Value::object({{"package", package}}));
    waitFor(scriptWindow);
    EXPECT_EQ(text(scriptLabel), "你好");
    tap(scriptButton);
    EXPECT_EQ(text(scriptLabel), "点了1次");
    picture("script_window");
    tap(scriptButton);
    // The second tap has called close() in the script, which is the only thing that ends this
    // window here.
    waitForEnd(scriptWindow);
}

// A script can extend a window of the game, such as the mail, or replace it, such as the window for offline experience.
TEST_F(Scripted, APackageExtendsAndReplacesWindowsOfTheGame) {
    // A class that extends its own name stands in for the client's class and has that class as its
    // base. The call of super.show() comes first, so that whatever it writes into the label is
    // replaced by the script's text afterwards.
    writeFile(package + "/assets/script/EmailView.as", R"(class EmailView extends EmailView {
        function show() { super.show(); lab_fujian.text = "来自脚本"; }
    })");
    // The test creates neither of them by name. Their constructors count in a static variable, so
    // a count above 0 shows that the client has used the script's classes where it needs its own.
    constexpr const char* parts[] = {"EmailItem", "PKmoshi"};  // a row of a list, and a menu that a button opens
    for (const std::string part : parts)
        writeFile(
            package + "/assets/script/" + part + ".as",
            "class " + part + " extends " + part + " { static var made = 0; function " + part + "() { made++; } }");
    // This class extends Dialog and not its own name, so nothing of the client's window is left:
    // the layout, the label and the button come from greeting.xml. The client still opens it by
    // the key "offline".
    writeFile(package + "/assets/script/LiXianHooKView.as", R"(class LiXianHooKView extends Dialog {
        function LiXianHooKView() { super("greeting"); lab_text.text = "空空如也"; btn_ok.click = close; }
    })");
    // It counts only after super.popup() has returned, so an error in the client's popup would
    // leave the count at 0.
    writeFile(package + "/assets/script/DiedAlert.as", R"(class DiedAlert extends DiedAlert {
        static var times = 0;
        function popup() { super.popup(); times++; }
    })");
    // The files must be complete at this point, as the package is handed over here.
    enterGame("test1", Value::object({{"package", package}}));
    // Opening the mailbox creates the script's EmailView, and with it the rows and the menu that
    // are counted below.
    open(mailWindow);
    EXPECT_EQ(text(attachmentLabel), "来自脚本");
    for (const char* part : parts) EXPECT_GT(Script::getStaticFunc(part, "made").number(), 0) << part;
    // The script reaches through the window and its list to a record of a letter. So the list is
    // still filled by the client, although the window is now a class of the package.
    EXPECT_EQ(Script::eval("ScriptApp.getInstanceScript('EmailView').list_weizhi1.selectedItem.isHaveItem").text(),
              "1");
    picture("script_mailbox");
    // The key is the client's, the content is the script's. The expected text stands only in the
    // class above.
    open(offlineKey);
    EXPECT_EQ(text("offline/lab_text"), "空空如也");
    tap("offline/btn_ok");
    waitForEnd("offline");
    // This is the player on the server. The client hears of his death by a message, which is why
    // the test waits for the window afterwards.
    auto& player = role().get<demo::Player>();
    // The damage is a hundred times the full life, so nothing that reduces it a little can save
    // him. The attacker is the player himself, so no monster is needed.
    demo::hurt(player, player.maxhp * 100, demo::Hurt::Plain, player);  // the player dies
    waitFor(reviveWindow);
    // The count is exactly 1, so popup ran once for this death and wasn't called again while the
    // window was shown.
    EXPECT_EQ(Script::getStaticFunc("DiedAlert", "times").number(), 1)
        << "the window of a dead player has no key, but can be extended as well";
}

// Controllers send the client's commands when they hear certain events. A package can replace a controller. Then each
// command must be sent once, also after another login.
TEST_F(Scripted, AControllerOfAPackageReplacesTheOneOfTheGame) {
    // It extends BaseControl and so takes the place of the client's controller instead of adding
    // to it. The connection `con` is inherited. For the event raised below with part 1 it sends
    // command 100251 with the number 10001. The answers in these tests have the number of the
    // command plus 400000, here 500251.
    writeFile(package + "/assets/script/BodyEquipControl.as", R"(class BodyEquipControl extends BaseControl {
        function BodyEquipControl() { super(null); addEvent("s_deletequip", asks); }
        function asks(part) { var command = new SimpleCmd(100251); command.writeInt(10000 + part); con.Send(command); }
    })");
    // The function notes does nothing on purpose of the check: the event "s_team_shenqing" gets
    // its answer 500510 although this class sends no command for it. So another controller of the
    // client must still hear the event while this one listens as well.
    writeFile(package + "/assets/script/FriendDataControl.as", R"(class FriendDataControl extends BaseControl {
        function FriendDataControl() {
            super(null); addEvent("s_friendsend", asks); addEvent("s_team_shenqing", notes);
        }
        function asks() { con.Send(new SimpleCmd(100708)); }
        function notes() {}
    })");

    // ScriptMain creates its helper only once, but at each login there is another mailbox. Both hear the event "myown".
    writeFile(package + "/assets/script/ScriptMain.as", R"(class ScriptMain {
        static var helper = null;
        function ScriptMain() { addEvent("minmapChangeid", came); }
        function came() { if (!ScriptMain.helper) ScriptMain.helper = new Helper(); }
    })");
    // An object that isn't a window. It is created once, on the first arrival in a scene, and
    // registers its listener only then. That listener has to outlive the logout, because nobody
    // would register it again.
    writeFile(package + "/assets/script/Helper.as", R"(class Helper {
        static var heard = "";
        function Helper() { addEvent("myown", came); }
        function came() { Helper.heard += "helper "; }
    })");
    // Here it is the other way round. A new mailbox registers its own listener after the second
    // login, so the one of the old mailbox has to be gone by then. Otherwise the word "mailbox"
    // would be noted twice.
    writeFile(package + "/assets/script/EmailView.as", R"(class EmailView extends EmailView {
        function EmailView() { addEvent("myown", came); }
        function came() { Helper.heard += "mailbox "; }
    })");
    enterGame("test1", Value::object({{"package", package}}));
    // The mailbox must be opened before the logout. Only then is there a listener from the first
    // login that could wrongly live on.
    open(mailWindow);

    // The player logs out and in again.
    SendEvent(Events::restGame);  // logs out
    // After the logout the client shows the page for the account again, so the whole way through
    // login and choice of a character is gone a second time. This is when controllers could be
    // created twice.
    waitFor(accountPage);
    seconds(1);
    tap(loginButton);
    waitFor(chooseCharacterWindow);
    tap(enterGameButton);
    // The main buttons belong to the game and not to the login, so the player is in the game when
    // they are there.
    waitFor(mainButtons);
    // Gives the client time to finish what it does on arrival, so that its own messages don't mix
    // with the answers that are counted next.
    seconds(2);

    // A script raises three events. For each the client must send one command, so three answers come.
    Script::execute(R"(var answers = ""; function came(message) { answers += message.type + " "; }
        var con = ConnectionManager.getConnection();
        con.addEventListener(500251, came); con.addEventListener(500708, came); con.addEventListener(500510, came);
        SendEvent("s_deletequip", 1); SendEvent("s_friendsend"); SendEvent("s_team_shenqing");)");
    // A fixed time and not until(): a wait that ends with the third answer would miss a fourth
    // one, and surplus answers are what this test looks for.
    seconds(2);
    // The text holds the number of each answer in the order of arrival. A controller that exists
    // twice would make its number appear twice.
    EXPECT_EQ(Script::eval("answers").text(), "500251 500708 500510 ");
    // This is the mailbox of the second login. It has to exist before "myown" is raised, or only
    // the helper would hear it.
    open(mailWindow);
    Script::execute("SendEvent('myown');");
    // Each word appears once: the helper has survived the logout, and of the two mailboxes only
    // the present one listens. The helper comes first because it registered first.
    EXPECT_EQ(Script::getStaticFunc("Helper", "heard").text(), "helper mailbox ");
}

// Scripts were written for older versions, in which some parts of windows were classes of their own.
TEST_F(Scripted, ScriptsCanUseOldNamesOfClasses) {
    // No package is passed here. The names must be known to the client itself.
    enterGame("test1");
    // construct takes the arguments by this object, and an empty one stands for `new Name()`. It
    // is used again for each class.
    ScriptArgs none;
    // Each entry pairs an old name with the window it belongs to. The name must lead to a class,
    // and the class must create an object without any argument. The window is used only in the
    // message of a failure.
    for (auto [oldName, window] : PartNames::all())
        EXPECT_TRUE(Script::getDef(std::string(oldName)).object()->construct(none).object())
            << oldName << " of " << window;
    // In the first row `new` doesn't make anything new: the old name gives the window that exists
    // already, so both sides are the same object. The row with indexOf asks for a position above
    // 0, so the folder must occur in the path but not at its beginning.
    expectValues({
        {"new EmailControl(null) == EmailView.Instance", "true"},
        {"new ZhuizongView().lab_name.text", "玩家名字"},
        {"UrlManager.getModule('bag').indexOf('Module/') > 0", "true"},
        {"DateUtil.isOpenActivity1([1], null, null)", "false"},
        {"XinheroMange.isCanTishi()", "false"},
    });

    // Objects that would need too much memory are refused.
    for (const char* large : {"new BaseBoxpanel(1, 100000000)", "new TweenItemPanel('x', 210200001)",
                              "new BaseItempanel('x', 65536, 65536)", "new YuanBagPanel(9, 9).setRowOrhCor(9999, 9)"})
        EXPECT_THROW(Script::eval(large), ScriptError) << large;

    // The number of children that a script asks for is limited to what can be seen.
    Script::execute(R"(var stars = new BossXingScript(); stars.changeXing(101100002, null);
        var dots = new PagDianView(); dots.setLen(101100002);
        var pages = new TweenItemPanel('x', 2, 2, 4, 4, "png.comp.gezi_beibao1", false, 101100002);
        var list = new List(); list.repeatX = list.repeatY = 101100002; list.itemRender = Label; list.array = [1, 2];)");
    // The script asked for 101100002 children in both cases, and each object has stopped at 100.
    // No error is raised for this, unlike for the panels above, whose constructors throw.
    EXPECT_EQ(Script::eval("stars.numChildren + ' ' + dots.numChildren").text(), "100 100");
    // The text doubles twenty times from one character, so it ends with 2 to the power of 20, or
    // 1048576, characters. The second loop has no end of its own: it writes this text again and
    // again to nine files, as i % 9 runs from 0 to 8. Only a limit that raises a script error can
    // stop it, and the test would hang without one.
    EXPECT_THROW(Script::execute("var much = 'x'; for (var i = 0; i < 20; i++) much += much;"
                                 "while (true) Files.appendString('assets/notes' + i++ % 9 + '.txt', much);"),
                 ScriptError);
}

// A script raises the event that hides most buttons of the screen. The package hears another event, by which the client
// tells that the buttons are hidden or shown again.
TEST_F(Scripted, APackageRaisesAndHearsEventsOfTheGame) {
    // The constructor adds the same function twice for the same event. It must still be called
    // once for each event, or the text would be "falsefalsetruetrue".
    writeFile(package + "/assets/script/ScriptMain.as", R"(class ScriptMain {
        static var shown = "";
        function ScriptMain() { addEvent("mobile_zhukong_visible", orb); addEvent("mobile_zhukong_visible", orb); }
        function orb(on) { shown += on; }
    })");
    enterGame("test1", Value::object({{"package", package}}));
    // The script sends true to clear the screen and then false to bring the buttons back. The loop
    // joins the words into the text of a script, which is why they are texts and not bool.
    for (const char* isClear : {"true", "false"})
        Script::execute("SendEvent(\"MobileIntoFuBenJingJian\", " + std::string(isClear) + ");");
    // What is heard is the opposite of what was sent: clearing with true makes the buttons
    // invisible, which is told as false, and then the other way round.
    EXPECT_EQ(Script::getStaticFunc("ScriptMain", "shown").text(), "falsetrue");
    // Only the end of the path is compared, since its beginning depends on where the resources
    // lie.
    EXPECT_TRUE(Script::eval("UrlManager.getFubenImg(3)").text().ends_with("fuben/3.atf"));
    EXPECT_EQ(Script::eval("Definitions.getSpeakWord(500960003, true)").text(), "止步！");
}

// Calls each function and raises each event once that the client has only for scripts about activities.
TEST_F(Scripted, APackageUsesActivitiesThatTheGameItselfDoesntUse) {
    // No package is needed, as the test calls what the client offers and feeds it with data by
    // script.
    enterGrown(80);
    // Some calls are wrong or unusual on purpose. The second setJsonObjecte passes a broken text,
    // "{", after a good one with the same number, and the values of the first must stay. The file
    // is written with "a" and then extended by "b". The variable wings takes the value of isL
    // before the last statement sets it to 1, so both states can be checked afterwards.
    Script::execute(R"(
        JionPanel.setJsonObjecte(1111, '{"opensv_time": 20.7, "welfare_open": {"level": [1, 1, 1, 500]}}');
        JionPanel.setJsonObjecte(1111, '{');
        JionPanel.setJsonObjecte(9999, '{"10000": {"open": [0, 3], "limits": [1]}}');
        JionPanel.setJsonObjecte(10999, '{"11010": {"show": {"id": [11001]}, "11001": {"limits": [5]}}}');
        FuliVo.KeepAwardData(1003, [1, 1, 0]); FuliVo.KeepAwardData(1004, [1, 9]);
        FuliVo.KeepAwardData(1008, [2, 2, 5]);
        JieRiVo.KeepAwardData(10000, [2, 1]); KaiFuMubiao.dic[11010] = [1, 1, 1, 1, 1, 1, 1];
        AIRUtils.writeString("assets/notes.txt", "a"); Files.appendString("assets/notes.txt", "b");
        var wings = JionPanel.getZuoshang(10014).isL; JionPanel.getZuoshang(10014).isL = 1;)");
    // The time of the opening is 20 although the table says 20.7, so the fraction is cut off, and
    // the broken table that followed hasn't removed it. The limit 5 is found by two ways, by
    // getLimit and in limitDic, and comes from the nested entry 11001. The hour of the time 0 is
    // 8, because the epoch begins at midnight UTC and dates are given in China's time.
    expectValues({{"JionPanel.getOpenSeverTime()", "20"},
                  {"JionPanel.getHefuTime()", "0"},
                  {"JionPanel.getTeHui()", "null"},
                  {"FuliVo.qiandaoBool()", "false"},
                  {"FuliVo.meirichonOver()", "true"},
                  {"FuliVo.isZaiXian()", "true"},
                  {"FuliVo.isAwardbool()", "false"},
                  {"KaiFuMubiao.isKMboo()", "true"},
                  {"KaiFuMubiao.getLimit(11001)[0]", "5"},
                  {"JieRiVo.isGan(10000)", "true"},
                  {"JieRiVo.zhufuzhiboo(10000)", "false"},
                  {"JieRiVo.jieriboss(10000)", "true"},
                  {"KaiFuMubiao.limitDic[11001][0]", "5"},
                  {"JieRiVo.awdic[10000]", "true"},
                  {"FuliDataControl.lvlAwadObj.length", "0"},
                  {"FuliDataControl.onliTimer", "0"},
                  {"DateUtil.returndate(0).getHours()", "8"},
                  {"new YuanBagPanel(600, 300).getPanelBase().length", "28"}});
    // "ab" shows that appending has kept the first text, and the 0 behind it is the value of isL
    // from before the change.
    EXPECT_EQ(Script::eval("AIRUtils.readString('assets/notes.txt') + wings").text(), "ab0");
    // getZuoshang has to give the same record at each call. With a copy, the 1 that was written to
    // the first result would be lost.
    EXPECT_EQ(Script::eval("JionPanel.getZuoshang(10014).isL").text(), "1");

    // Each row has an event that the script raises, its other arguments, and the event that the client must raise then.
    const std::array<const char*, 3> events[] = {
        {"s_jierihuodong", "", "upjieri_buttonshow"},
        {"s_kaifumubiao", "", "showyoushangbut"},
        {"updataWingTishi", "", "upchibangdata"},
        {"shieldData", "", "shield_data"},
        {"s_yongzheinfo", "", "upshengshi_jifendata"},
        {"S_GeRenFuBenData", "", "upgerenfuben_datas"},
        {"S_ZiYuanZhaoHuiData", "", "ziyuanzhaohuiUpdate"},
        {"s_shenmilist", ", 3, 0", "updateBangYuanShangCheng"},
        {"s_smshopdate", "", "up_xianshishopdata"},
        {"s_zhanglingallinfo", "", "upzhanling_gantan"},
        {"upbossshousha", "", "upbossshousha_data"},
        {"wingLucky_data", "", "upchibanglvl"},
        {"send_xinhuodonglist", ", 17, [{hid: 2014}]", "RETURN_SINGLELIST_ZX"},
        {"return_hdawarddata", ", [{hid: 1004, index: 0, iaw: true}]", "updaygiftbut"}};
    // The second element begins with a comma if there are more arguments, so it can be put behind
    // the name as it is. The row for the secret shop becomes SendEvent("s_shenmilist", 3, 0), and
    // a row with an empty element becomes a call with the name alone.
    for (const auto& [raised, values, heard] : events) {
        // The variable of the script starts at 0 again for each row, so an event from an earlier
        // row can't count for this one. The listener is added before the event is raised, since
        // the client may answer at once.
        Script::execute("var heard = 0; function hears() { heard++; } addEvent(\"" + std::string(heard) +
                        "\", hears); SendEvent(\"" + raised + "\"" + values + ");");
        // In C++ `heard` is the name of the event and serves as the message of a failure. In the
        // script it is the counter. The wait allows for events that come later than the call.
        until(heard, [] { return Script::eval("heard").number() > 0; });
    }
}

// The package adds a shop to the game. The shop uses tables, texts, timers, questions, events and commands.
TEST_F(Scripted, APackageAddsAShop) {
    // One of the three listeners uses a constant of EventControl, while the shop raises the event
    // by the text "stall_sold". Both must mean the same event. The function claimed gets one
    // record with the fields hid and iaw, although the client raises this event with three
    // separate values.
    writeFile(package + "/assets/script/ScriptMain.as", R"(class ScriptMain {
        static var told = "";
        function ScriptMain() {
            addEvent(EventControl.STALL_SOLD, sold);
            addEvent("return_hdawarddata", claimed);
            addEvent("entergame", begins);
        }
        function begins() { told += "begins "; }
        function sold(cid, count) { told += "sold" + cid + "x" + count + " "; }
        function claimed(answer) { told += "claimed" + answer.hid + answer.iaw + " "; }
    })");
    // The item's number travels through two handlers: the button's handler passes 1 to asks, which
    // asks the question and passes it on to buy. There the list [1, 2] is sent with the event and
    // arrives as two arguments, so sold(cid, count) gets 1 and 2. The timer stops itself from
    // inside its own function at the third tick. The variable told is written before the mailbox
    // is opened, so it is complete when the test sees that window.
    writeFile(package + "/assets/script/Stall.as", R"(class Stall extends Dialog {
        static var told = "";
        var ticks = 0;
        function Stall() {
            super("greeting");
            btn_ok.tag = 2;
            btn_ok.clickHandler = new Handler(asks, [1]);
            lab_text.text = Definitions.getInstance().getJson("item")[1].name + ErrorUtil.get(10063);
            App.timer.doLoop(100, tick);
        }
        function tick() { ticks++; if (ticks == 3) App.timer.clearTimer(tick); }
        function asks(cid) { MyAlert.Instance.alertText("买吗？", new Handler(buy, [cid])); }
        function buy(cid) {
            SendEvent("stall_sold", [cid, btn_ok.tag]);
            btn_ok.label = "再买";
            told = btn_ok.label + lab_text.width + ticks;
            UIopenManager.getInstance().Open(new MenuParams("youjian", 0, MenuParams.OPEN));
        }
    })");
    // Sends a command when it is created and listens for one answer. It adds 1 to the number it
    // reads, so that mails is above 0 even if the mailbox is empty, and 0 means that no answer has
    // come. The type of the message is compared with a text here and must be equal to it. The
    // listener removes itself while it is being called.
    writeFile(package + "/assets/script/Postman.as", R"(class Postman extends BaseControl {
        var mails = 0;
        var answers = 0;
        function Postman() { super(null); con.addEventListener(501201, came); asks(); }
        function asks() { con.Send(new SimpleCmd(101201)); }
        function came(message) {
            var isGranted = message.type == "501201" && message.getHeadData(2) == 0;
            if (isGranted) mails = message.getSimpleMsg().readInt() + 1;
            answers++;
            con.removeEventListener(501201, came);
        }
    })");
    // ScriptMain is created on the way into the game, early enough to hear "entergame". That is
    // why its text starts with "begins".
    enterGame("test1", Value::object({{"package", package}}));
    Script::execute("var stall = new Stall(); stall.show();");
    waitFor(scriptWindow);
    // The label joins two things: the name of item 1 from a table, 元宝, and the text number 10063,
    // 确定.
    EXPECT_EQ(text(scriptLabel), "元宝确定");
    // The timer needs three ticks of 100 ms. After a second it has stopped, and the number of
    // ticks in the text below is certain.
    seconds(1);
    tap(scriptButton);
    // The tap has only opened the question. The purchase runs when it is answered with yes.
    confirm();
    waitFor(mailWindow);
    // Three parts: the new label 再买, the width 360 of the label from greeting.xml, and 3 ticks.
    // They are joined and not added, because the first part is a text. A timer that had gone on
    // would give a larger last number.
    EXPECT_EQ(Script::getStaticFunc("Stall", "told").text(), "再买3603");
    // The event is raised from C++ and must reach the listener of the script as one record.
    SendEvent(Events::return_hdawarddata, 1003, 2, true);  // a reward of activity 1003 was claimed
    // The words stand in the order of the events: the arrival, the sale of 2 pieces of item 1, and
    // the reward.
    EXPECT_EQ(Script::getStaticFunc("ScriptMain", "told").text(), "begins sold1x2 claimed1003true ");

    // The script sends commands and hears the answers: of the mail, of the chat, of a refused command, and of a ping.
    Script::execute(R"(var postman = new Postman(); var con = ConnectionManager.getConnection();
        var said = ""; var speech = new SimpleCmd(401007); speech.writeStr("hello");
        function heard(message) { said = "heard"; }
        Server.CHAT.addEventListener(901007, heard); ConnectionManager.getConnection("chat").Send(speech);)");
    // The letters must be known before the next question. By then the postman has also removed its
    // listener.
    until("the script knows the letters", [] { return Script::eval("postman.mails").number() > 0; });
    // It asks once more on purpose. The answer will come, but the postman must not hear it.
    Script::execute("postman.asks();");
    Script::execute(R"(var why = 0; function refuses(message) { why = message.ErrorCode; }
        var ping = null; function pinged(event) { ping = event.data; }
        con.addEventListener(ConnectEvent.CONNECTPING, pinged);
        con.addEventListener(501202, refuses); var unknown = new SimpleCmd(101202); unknown.writeInt(99);
        con.Send(unknown);)");
    // 0 is the value from before the answer. A refused command must still reach the listener of
    // its answer, with the reason in ErrorCode.
    until("the script knows why a letter was refused", [] { return Script::eval("why").number() != 0; });
    // The script has added its listener by Server.CHAT and sent the line by getConnection("chat").
    // The line is heard only if both mean the same connection.
    until("the script has heard the line of the chat", [] { return Script::eval("said").text() == "heard"; });
    // The script doesn't ask for a ping. It only listens, and the variable stays null until the
    // client has measured one.
    until("the script knows the time of the ping", [] { return !Script::eval("ping").isNothing(); });
    // It is still 1, although the command was sent twice. The check stands behind three other
    // waits, so the second answer has had time to arrive.
    EXPECT_EQ(Script::eval("postman.answers").number(), 1);

    // The script connects to a server of its own, and hears who enters the game.
    Script::execute(R"(var voice = ConnectionManager.getConnection("voice"); var isUp = false; var guest = "";
        function opened() { isUp = ConnectionManager.getConnection("voice").IsConnect(); }
        voice.addEventListener(ConnectEvent.CONNECTTED, opened);
        voice.connect(ServerConfig.chatServer, ServerConfig.chatPort);
        function entered(event) { guest = event.data.name; }
        ConnectionManager.getManager().addEventListener(ConnectEvent.USER_ENTER, entered);)");
    // The body of the message is written by hand, field by field, in the order in which the client
    // reads it: the name first, then two numbers.
    Writer body;
    body(std::string("苏小雨"), 2, 1);
    // It is sent from the server to this one player, so the event arises from a message and not
    // from a call in the script.
    role().gate->send(Message{{userEntered.id}, body.bytes});
    // "voice" is a name that the script has chosen. The connection is a new one, although it uses
    // the address of the chat. The function opened asks the manager again for it, so the same name
    // must give the same connection.
    until("the script is connected to its own server", [] { return Script::eval("isUp").truthy(); });
    until("the script knows who has entered the game", [] { return Script::eval("guest").text() == "苏小雨"; });

    // The script gives its window the key "stall", and opens the window by this key.
    Script::execute("ScriptApp.uicladic.stall = \"Stall\"; UIopenManager.Open(new MenuParams(\"stall\"));");
    // This time the window is found as "stall" and not as "greeting", because it was opened by its
    // key. The key leads to the class Stall by the entry in uicladic.
    waitFor("stall");
}

// Scripts read and change tables and texts, calculate with dates, and ask what the ids of items and monsters mean.
TEST_F(Scripted, APackageReadsAndChangesTablesAndCalculatesWithDates) {
    mayLog("item.*.seen is read");  // a field that the script adds to a table
    // The comment inside the first shop must not become part of its text. The second shop has no
    // text, only a child with an attribute. The expressions below ask for both.
    writeFile(package + "/assets/script/xml/shops.xml",
              "<shops><shop id='4'>药店<!-- old --></shop><shop id='5'><ware cid='1'/></shop></shops>");
    enterGame("test1", Value::object({{"package", package}}));
    // The day of the opening is a number made of year, month and day. It counts as the first day,
    // so with the time set in the next line it is the fifth day of the server.
    DateUtil::openData() = {.opendate = 20240301};
    // The clock is fixed before the script runs, because many of the expected texts are worked out
    // from it. Note that it is in milliseconds.
    GlobalConfig::serverTime(1709641800000);  // 2024-03-05 20:30
    // Several steps are traps. The record held contains itself, and 5000 rows are added to the
    // table of items. The three calls of callLater name the same function: the second is dropped
    // as one is waiting, and the third replaces its argument because of the true, so said becomes
    // "c". The second exeCallLater finds nothing to run. The clock is a local variable of wind(),
    // and must still tick after wind() has returned.
    Script::execute(R"(
        Definitions.addAll({first: {name: "own"}}, "owns");
        Definitions.resolveFile("{\"8\": {\"name\": \"more\"}}", "owns");
        Definitions.getItem(1).seen = 2; Definitions.getItem(2).name = "铜钱";
        Definitions.getJson("item")["own"] = {price: 3}; Definitions.addAll({own: {pos: [1, 2]}}, "scriptpach");
        Definitions.getJson("scriptpach").own.pos.push(3, 4); ErrorUtil.langs["own"] = "Own";
        var item = Definitions.getJson("item"); var held = {price: 4}; item.held = held; held.self = held;
        for (var more = 0; more < 5000; more++) item["more" + more] = {price: more};
        Definitions.getscene_effect()[10110][0].px = null; Definitions.getscene_effect()[10110][0].px = 7;
        AnKind.addDefense([5, 6]); AnKind.removeDefense(6);
        JionPanel.setJsonObjecte(1111, "{\"opensv_time\": 20}"); JionPanel.setJsonObjecte(1111, "");
        FirstRechargeVo.S_stateArr = [2, 1, 0];
        Setting.team = 2;
        App.lang.data = {lost: "{0} lost {1}, {0}"};
        var said = "";
        function say(word) { said += word; }
        App.render.callLater(say, ["a"]); App.render.callLater(say, ["b"]); App.render.callLater(say, ["c"], true);
        App.render.exeCallLater(say); App.render.exeCallLater(say);
        var offer = new ShopVo(); offer.cid = 1; offer.cnt = 3;
        var beats = 0; function beat() { beats++; }
        function wind() { var clock = new GameTimer(100, 2); clock.addEventListener("timer", beat); clock.start(); }
        wind();)");
    // A row that held its own table would make a circle, so the assignment has to fail and leave
    // the table as it was.
    EXPECT_ANY_THROW(Script::execute("Definitions.getItem(1).all = item;")) << "a row can't contain its table";
    session<QiLingData>().qilingPart[30] =
        5;  // the level of a spirit in a sword, which is higher than the sword allows
    // Some results, worked out: held costs 4 and more4999 costs 4999, together 5003. 100000
    // seconds are a day and 13600 seconds, so 1天3:46. From 20:30 to midnight there are 12600
    // seconds. Day 30 and hour 25 of a February with 29 days run over into March, and month 14
    // becomes month 2 of the next year. new Date() without arguments gives the server's hour, 20.
    // Days 5 to 7 include today, days 6 to 7 don't.
    expectValues({
        {"Definitions.getInstance().getItem(1).name", "元宝"},
        {"getXML('shops').shop.length() + getXML('shops').shop[1]['@id'] + getXML('shops').shop[0]", "25药店"},
        {"getXML('shops').child('shop').children().attribute('cid') + getXML('shops').shop[2] + getXML('none')",
         "1undefinednull"},
        {"Definitions.getJson('owns').first.name + Definitions.getJson('owns')[8].name", "ownmore"},
        {"GlobalVar.definitions.item[1].seen + MoreUtil.getVobycid(2).name + Definitions.getItem(null)", "2铜钱null"},
        {"Definitions.getprice('own') + Definitions.getduplicatePoint('own').length + ErrorUtil.get('own')", "5Own"},
        {"Definitions.getprice('held') + Definitions.getprice('more4999')", "5003"},
        {"Definitions.getMaxJJexp(100000)[0]", "-100"},
        {"Definitions.getJson(Definitions.ITEM)[1].name + Definitions.VIP + Definitions.smmall", "元宝VIPsm_mall"},
        {"MenuParams.PRAY + MenuParams.Friend + MenuParams.friend + Bug.lvlten + Bug.LoadMMP",
         "prayhaoyoufriendlvltenloadmmp"},
        {"DateUtil.getPeriodTime_5(3725) + DateUtil.getPeriodTime_5(125)", "1小时2分钟2分钟"},
        {"DateUtil.getPeriodTimes6(100000)", "1天3:46"},
        {"DateUtil.getPeriodTimes5(100000) + runScript('DateUtilScript').getPeriodTimes5(100000)",
         "1天3小时1天3小时46分"},
        {"DateUtil.getTimeFormat(1709641800000)", "03 - 05 20:30"},
        {"DateUtil.getTimeFormatTime(1709641800000)", "03月05日 20:30"},
        {"DateUtil.getTimeFormatyear(2024, 3, 5, 20, 5)", "2024年03月05日 20:05"},
        {"DateUtil.getDayTimes(1) + (DateUtil.getDayTimes(7) == null)", "周一true"},
        {"DateUtil.WeekArr.length + DateUtil.WeekArr[1]", "7星期一"},
        {"DateUtil.getStrToTime('8:30') + DateUtil.getMinutes(90000) + DateUtil.getSecByTime(0, 1)", "90602"},
        {"DateUtil.getSevertTime()", "20240305"},
        {"new Date(2024, 1, 30, 25).getTime() + ',' + new Date(2023, 14, 1).month + new Date().hours",
         "1709312400000,220"},
        {"DateUtil.getCountMonth(3, 30) + DateUtil.getMouthday(2, 2024)", "4月4日29"},
        {"DateUtil.getOpenKaifu(86400)", "2024年3月1日 -- 2024年3月2日"},
        {"DateUtil.isDaojishi(4, 1)", "12600"},
        {"DateUtil.isOverActivity(4) + '' + DateUtil.isOverActivity(5)", "truefalse"},
        {"DateUtil.getDate(20240303, 2) + '' + DateUtil.getDate(20240303, 2, 203000)", "falsetrue"},
        {"DateUtil.isReach(1709641800000, 20, 0, 600)", "1200"},
        {"DateUtil.openActitBoo({kaifu_day: [5, 7]}) + '' + DateUtil.kaifuDayBoo({kaifu_day: [6, 7]})", "truefalse"},
        {"DateUtil.isOpenActivity1([2], [800, 2000], [900, 2100])", "true"},
        {"DateUtil.getKFORHFJIDOU()", "27"},
        {"AnKind.getBossName(500960001) + AnKind.isBoss1(500960001)", "精英true"},
        {"AnKind.B_NAMES[2] + new DupVo(1).awad.length + offer.name + offer.conle().cnt", "精英0元宝-1"},
        {"AnKind.isDefense(5) + '' + AnKind.isDefense(6)", "truefalse"},
        {"AnKind.getId(AnKind.T_EXIT, 1) + AnCategory.BODYNAME[4] + AnCategory.getUserEQ(5, 2)", "145wepon5_2"},
        {"ItemConst.getItemtype('none') + ItemConst.getItemtype('0501') + ItemConst.getItemtype(509000001)", "513"},
        {"ItemConst.getItemtype(ItemConst.YBjuan) + ItemConst.BAOSHIID.length + ItemConst.ItamAddarr[0]", "7获得"},
        {"EqConst.canXieXia(EqConst.DOULI) + '' + EqConst.showLvlPart(EqConst.TRINKET)", "truefalse"},
        {"SequenceUtil.Check(24999, SequenceUtil.sBag) + '' + SequenceUtil.Check(25000, 20000)", "truefalse"},
        {"MoneyUtil.haveMoney(1000000000, false) + '' + MoneyUtil.haveMoney(0)", "falsetrue"},
        {"FilterText.getInstance().getFilterStr('找 13912345678')", "找***********"},
        {"TipConst.EQPart[1] + TipConst.Fanarr[2] + TipConst.sexArr[0]", "武器法师通用"},
        {"AnKind.getCategory(21) + AnCategory.getUserlib(2, 1)", "npcman3"},
        {"ColorUtil.EQCOLORNAME[6]", "神话"},
        {"ItemUtil.geteqColorStr(3, 9) + ItemUtil.geteqColorStr(3, 2)",
         "png.comp.gezi40.tx_qh_1png.comp.gezi60.tx_item_2"},
        {"MoreUtil.getVobycid(1).name", "元宝"},
        {"Quat.getColorMatrixFilter(255)[16] + Engine3D.COLOR_UI_MATRIX.length", "21"},
        {"TooTipsUtil.eqTaoZhuang([null, MoreUtil.getVobycid(101100002)])[0]", "0"},
        {"TooTipsUtil.isSuit(109603101, MoreUtil.getVobycid(109603102))",
         "true"},  // the second one is the next tier of the first
        {"TooTipsUtil.isSuit(109603102, MoreUtil.getVobycid(109603101))", "false"},
        {"ScriptViewUtil.getCurrQiLvl([null, MoreUtil.getVobycid(109603002)]) + ScriptViewUtil.QiLingLevel(null)", "4"},
        {"UrlManager.getUserHead(1, 2)", "png.zuoshang.1_2"},
        {"Utils.getCDInfo(0, 40).x + Utils.drawCD(0, 0, 40, 0, 270).length", "27"},
        {"Utils.getThingId(1, 35) + Utils.equalsAnData({kind: 1, id: 5}, null)", "1_zfalse"},
        {"ItemUtil.isEqupetJop({cid: 101100002}) + ItemUtil.SuperItemNamearr[0]", "false金创药"},
        {"UrlManager.getAudioMusic('a') == UrlManager.soundURL + 'audio/a.mp3'", "true"},
        {"JionPanel.getOpenSeverTime() + JionPanel.getHefuTime()", "20"},
        {"XinHuoDongGanS.getInstance().isActivityOver(1002) + '' + XinHuoDongGanS.jingJiGameOver()", "falsefalse"},
        {"XinHuoDongGanS.XianShiData().souin", "1"},
        {"GuoZhanControl.GuoZhanMapId[9] + GuoZhanControl.getInstance().openTime", "12509"},
        {"FirstRechargeVo.isAward() + '' + FirstRechargeVo.isJinri() + FirstRechargeVo.OverAward()", "10false"},
        {"ScriptApp.getInstanceScript('BagView') == BagView.getInstance()", "true"},
        {"MobileReceivePromptView._thisView == MobileReceivePromptView.thisView", "true"},
        {"ConnectionManager.getManager().getRoleList()[0].lvl + GlobalVar.OpenData.opendate", "20240302"},
        {"Setting.team + Script.eval('args[0] * 2', 5) + Utils.getArray([5, 1, 3])[0]", "13"},
        {"new LiXianHookViewControl() == new LiXianHookViewControl()", "true"},
        {"KuaFuDataControl.getIndexByJifen(KuaFuDataControl.jifenArr[2])", "2"},
        {"BossTiaoZhanMangeS.ishaveMoster(2, 500960023).arr[0].mapID + '' + "
         "BossTiaoZhanMangeS.isMosterJihuo(2, 500960023) + BossTiaoZhanMangeS.ishaveMoster(3, 500960023)",
         "13530falseundefined"},
        {"BirNalMiJing.getListArr()[1].npctype + ',' + BirNalMiJing.getListArr()[1].auto.sceneId", "447,13500"},
        {"App.lang.getLang('lost', 'he', 3) + App.lang.getLang('{0}!', 'so') + said", "he lost 3, {0}so!c"},
    });
    // The script has set the field to null and then to 7. Here the client's own access to the
    // table is used, so both sides work on the same table.
    EXPECT_EQ(table("scene_effect")[10110][0].i("px"), 7);
    // The clock beats every 100 ms, so a second leaves room for about ten beats.
    seconds(1);
    // It was created for two beats and stops by itself after them.
    EXPECT_EQ(Script::eval("beats").text(), "2");
}

// Scripts read and change the variables of the game in GlobalVar. Variables that only scripts use are reset at each
// login.
TEST_F(Scripted, APackageReadsAndChangesGlobalVariables) {
    // The values that the script changes next belong to this login. That matters at the end, where
    // a second login has to start anew.
    enterGame("test1", Value::object({{"package", package}}));
    // A few of the values: guaiwu is set to 5 and lowered to 4, and completenum of the new record
    // goes from 0 to 1, which later reads "41". The variable lastShowLvl ends at 1 after 2 was
    // added, so it began at -1. The function day is put into zeroClear and runs because the script
    // raises "zeroclear_event" itself. The record for 99900 must be stored as the object that the
    // script made, or the later ++ wouldn't be seen.
    Script::execute(
        "GlobalVar.isCheng = false; GlobalVar.thingSpvis = false; GlobalVar.hunItemPart += 3; GlobalVar.yaoyiyao = 1;"
        "GlobalVar.player.moveTo(MapData.getWalkRandom());"
        "var goal = new AutoRouteVO(); goal.sceneId = 10100; goal.thingId = 0; goal.cell = MapData.getWalkRandom();"
        "var part = 0; function cools(over) { part = over; } var button = {showCool: cools};"
        "GlobalVar.player.moveToMap(goal); GlobalVar.coolManager.StartCool(210200011, 60000, button);"
        "GlobalVar.isIntoFuBen = true; SendEvent('MobileIntoFuBenJingJian'); GlobalVar.chaojiVo = null;"
        "var days = 0; function day() { days++; } GlobalVar.zeroClear.push(new Handler(day));"
        "SendEvent('zeroclear_event');"
        "GlobalVar.qmboss = {boss: 500960001}; TeamFuBenControl.isBaoMing = true; GlobalVar.tongguan.guaiwu = 5;"
        "var own = new DupInfoVo(); own.id = 99900; FubenDataControl.dic[99900] = own;"
        "GlobalVar.tongguan.guaiwu--; GlobalVar.tongguan.arrkeji = [2]; FubenDataControl.dic[99900].completenum++;"
        "var isEarly = !PelMarZYView.over; PelMarZYView.over = true;"
        "QunMoLaiXiView.getTimeObj(); ThinginfoControl.CYHP -= 500;"
        "MobileZuoShangTiShi3DView.isDouli = false; XinGongNengView.lastShowLvl += 2;");
    // These two lines look at the client's own settings, not at the script's names for them. So an
    // assignment to GlobalVar has to reach the place that the client reads.
    EXPECT_FALSE(FuzhuDatacontrol::isShown(FuzhuDatacontrol::titles));
    EXPECT_FALSE(session<ThingSprite>().thingSpvis);
    // The cooldown calls showCool of the button while frames are drawn, and the variable part is
    // set only there.
    frames(2);
    // Where an expression ends with && and a number, its result is that number: the path isn't
    // empty and days is 1, so the text is "1". The 60 seconds of the cooldown have only just
    // begun, so more than 50000 ms are left.
    expectValues({
        {"GlobalVar.isIntoFuBen && part > 0", "true"},
        {"GlobalVar.isCheng + '' + GlobalVar.isShowPets", "falsetrue"},
        {"GlobalVar.hunItemPart + GlobalVar.arrhunpart + GlobalVar.hongbaoIndex", "5"},
        {"MobileZuoShangTiShi3DView.isDouli + '' + XinGongNengView.lastShowLvl", "false1"},
        {"GlobalVar.isLvl == UserData.data.lvl && GlobalVar.chaojiVo.cid == null", "true"},
        {"GlobalVar.mainSprite.menu == GlobalVar.zhukong && GlobalVar.mainSprite.getPidIndex() > 0", "true"},
        {"GlobalVar.mainSprite.receivePrompt == MobileReceivePromptView.thisView", "true"},
        {"GlobalVar.player.pendingPath.length > 0 && days", "1"},
        {"GlobalVar.coolManager.isCoolobjs(210200011).timeover > 50000", "true"},
        {"MapConst.width / MapConfig.cellWidth == MapConfig.xLen", "true"},
        {"new WorldBossMian().bossOpen() && TeamFuBenControl.isBaoMing", "true"},
        {"GlobalVar.tongguan.guaiwu + '' + FubenDataControl.dic[99900].completenum", "41"},
        {"GlobalVar.tongguan.arrkeji[0]", "2"},
        {"isEarly && PelMarZYView.getNpcState()", "true"},
        {"ThinginfoControl.CYHP", "19500"},
        {"PackMgr.packs.testui.w + WarVar.dicCamps[UserData.userId]", "128"},
        {"AIRUtils.readString('assets/script/xml/greeting.xml').indexOf('<Dialog')", "0"},
    });

    // A window that a script has put on a list closes when the player comes into another scene.
    Script::execute(
        "UIopenManager.changeMapCloseDialog.push('youjian'); UIopenManager.Open(new MenuParams('youjian'));");
    // The window must be open first, or the next check would pass without any effect of the list.
    EXPECT_TRUE(isShown(mailWindow));
    // The script only pretends that the scene has changed. The event alone is enough to close the
    // windows on the list.
    Script::execute("SendEvent('minmapChangeid', 10100);");
    EXPECT_FALSE(isShown(mailWindow));
    // The game ends and begins again within the same test, so the static state of the fixture
    // isn't cleared in between. The reset has to come from the login itself.
    stop();
    enterGame("test1", Value::object({{"package", package}}));
    // The variable had been raised by 3 before.
    EXPECT_EQ(Script::eval("GlobalVar.hunItemPart").text(), "0");
}

// Scripts read the records about draws. Their fields must have the names that scripts know.
TEST_F(Scripted, APackageReadsWhoHasWonADraw) {
    // The item that the player gets before the draw.
    constexpr int32_t incense = 250300003;
    enterGame("test1", Value::object({{"package", package}}));
    // It is put into the bag on the server, as only the server decides whether a draw is possible.
    role().get<demo::Bag>().give(incense, 1);
    Script::execute("SendEvent('send_god_money_chou', 805, 1);");
    // The list of the player's own prizes is filled by the answer of the server, so it is empty
    // for some time after the event.
    until("the player has won something",
          [] { return Script::eval("GlobalVar.Nvsheng.gerenlist.length").number() > 0; });
    Script::execute(
        "SendEvent('send_god_money_alljilu'); var won = GlobalVar.Nvsheng.gerenlist[0];"
        "var claims = new Button('png.comp.btn.btn_tongyong');");
    // The list of all winners is asked for by a second event and comes in a message of its own.
    until("the list of all winners has come",
          [] { return Script::eval("GlobalVar.Nvsheng.alljilurr.length").number() > 0; });
    // The second row ends with && and a number, so its text is the value of dangwei. The last row
    // calls getState with a button: the function returns 0 and also writes 未达成, "not reached", on
    // that button. The result is joined from left to right, so the label is read after the call.
    expectValues({
        {"GlobalVar.Nvsheng.alljilurr[0].names == UserData.data.nickname", "true"},
        {"GlobalVar.Nvsheng.alljilurr[0].itemid == won.itemid && GlobalVar.Nvsheng.dangwei", "1"},
        {"GlobalVar.mibaoOBJ.swItemArr[0].itemId > 0 && GlobalVar.mibaoOBJ.swItemArr[0].itemnum > 0", "true"},
        {"ActivityUtil.getState(ActivityControlS.activiArrData[0].itemObjArr[0], claims) + claims.label", "0未达成"},
    });
    // The end of the waiting time is in seconds, but the server's clock is in milliseconds, hence
    // the division. The question stays valid for 50 seconds, far longer than the test needs.
    Script::execute("SiJiTishiAlert.showOther(1, '张三丰', GlobalConfig.serverTime / 1000 + 50);");
    waitFor("saiji_queren");
    // The name was only passed to the function, so it must have been put into the text of the
    // window.
    EXPECT_TRUE(isToldOf("张三丰"));
    Script::execute("ScriptApp.getInstanceScript('KuaFuTiShiView').show(true, null, 0);");
    // The window is the client's instance, shown by a script with arguments, and not a new object.
    waitFor("kuafu_3V3_pipei");
}

// A script opens a window of the game at one of its tabs, and uses pages of the game in its own windows.
TEST_F(Scripted, APackageShowsPagesOfTheGame) {
    enterGame("test1", Value::object({{"package", package}}));
    // The first line opens a window at its second tab, as tabs count from 0. The page and the
    // giver aren't opened as windows: they are created and get their data by tag. One takes a
    // number there, the other a record with a type and a person.
    Script::execute(R"(runScript("HuoYueView").show(true, null, 1);
        var states = 0; function changes() { states++; } addEvent("MobileKuaFuMateState", changes);
        var page = runScript("TeamFuBenView"); page.tag = 1;
        var giver = runScript("Npc_LoopView"); giver.tag = {type: 150, npcid: 800500045};)");
    // The amount follows from the record in tag alone, and it is there at once, without a message
    // from the server.
    EXPECT_EQ(Script::eval("giver.lab_yb.text").text(), "2000");
    // The path names the page inside the tab pane, so this checks the tab and not just the window.
    waitFor("huoyuedu/tabpane/meirihuodong_richang");
    // The tag can be read back after it was set, and the page has chosen the boss that belongs to
    // it.
    EXPECT_EQ(Script::eval("page.boss_img.text + page.tag").text(), "墓园骑士1");
    // The script doesn't raise this event. It has only created the page and listens.
    until("the script knows the state of the battle", [] { return Script::eval("states").number() > 0; });
}

// The package has a window with a text field, a link, a tip and a list of items. The window also hears events and uses
// several timers.
TEST_F(Scripted, APackageUsesTheGamesComponents) {
    // The layout has a component named Own, which the client doesn't know. The button has a name
    // but no var: it is no field of the window, and its name "ok" is what the closeHandler gets.
    writeFile(package + "/assets/script/xml/kit.xml",
              "<Dialog width='400' height='400'><Label var='lab_name' textType='input' font='SimSun' width='200'/>"
              "<Own var='own' y='50'/><Label var='link' isHtml='true' size='20' y='350' width='40' height='20'/>"
              "<Button name='ok' label='好' skin='png.comp.btn.btn_tongyong2' y='300'/></Dialog>");
    // Own has to be registered as a component before a layout with it is built. Its constructor
    // changes the name, which shows later that this class was used.
    writeFile(package + "/assets/script/Own.as", "class Own extends Box { function Own() { name = 'mine'; } }");
    // Each listener appends a word to told, so the text shows which taps arrived and in which
    // order. Two timers call tick: the repeating one is cleared by its key, and the single one
    // must stay. The last argument, false, lets both exist for the same function. The call
    // clearTimer(items) passes a variable that has no value yet, and must do nothing. The list has
    // a gap in its second slot.
    writeFile(package + "/assets/script/Kit.as", R"(class Kit extends Dialog {
        static var told = "";
        static var ticks = 0;
        static var lifted = 0;
        var items;
        function Kit() {
            super("kit");
            addEventListener("click", onClick);
            closeHandler = closed;
            lab_name.addEventListener("focusIn", typed);
            link.text = HtmlUtil.href("礼包", "gift ");
            link.nativeText.addEventListener("link", follows);
            UIMouseMgr.stage.addEventListener("touchEnd", lifts);
            App.tip.defaultTipHandler = tells;
            var key = App.timer.doLoop(100, tick, null, false);
            App.timer.doOnce(100, tick, null, false);
            App.timer.clearTimer(key);
            App.timer.clearTimer(items);
            items = new ListItemPanelScript();
            items.setInIt("", 5, 1, 7, 7, "png.comp.gezi_beibao1", 1);
            items.setClickhander(new Handler(picked));
            items.setData([MoreUtil.getVobycid(210200001), null, MoreUtil.getVobycid(210200001)]);
            items.y = 150;
            addChild(items);
            var line = new ProView();
            line.dataSource = {name: "攻击:", value: "5", add: 1};
            line.y = 80;
            addChild(line);
        }
        function tick() { ticks++; }
        function lifts() { lifted++; }
        function follows(event) { told += event.text; }
        function typed() { told += "typed "; }
        function tells(text) { told += text; }
        function picked(cell) { if (cell && cell.data) { cell.select = true; items.refresh(); told += cell.index; } }
        function closed(type) { told += type; }
    })");
    enterGame("test1", Value::object({{"package", package}}));
    // registerComponent comes before the window is created, because the constructor of Kit loads
    // the layout at once.
    Script::execute("View.registerComponent('Own', Own); var kit = new Kit(); kit.show();");
    waitFor("kit");
    // Ten times the interval of the timers. If the repeating one were still alive, the count would
    // be about 10.
    seconds(1);
    // The name of the script's component, one tick, and the size 2 of the list, which doesn't
    // count the empty slot.
    EXPECT_EQ(Script::eval("kit.own.name + Kit.ticks + kit.items.getSize()").text(), "mine12");
    // A tap gives the text field the focus, and the script hears "focusIn".
    tap("kit/lab_name");
    // A slot with an item has the item's number as its name. The same item lies in the first and
    // the third slot, and the tap reaches the third, with index 2.
    tap("kit/210200001");
    // It is sent to the stage from C++, like a component that asks for a tip. The script has put
    // its own function in the place of the normal tip.
    UIMouseMgr::stage.send(UIEvent::showTip, std::string("tip "));
    picture("script_kit");
    // Only the cell that was tapped is marked. The two slots hold the same kind of item, but each
    // has a record of its own.
    EXPECT_EQ(Script::eval("kit.items.getItemData(0).select + '' + kit.items.getItemData(2).select").text(),
              "falsetrue");
    tap("kit/link");
    // The button has no handler in the script. It closes the window by its name, and closeHandler
    // is told this name.
    tap("kit/ok");
    // In order: the focus, the index of the picked cell, the tip, the link and the button. The
    // four taps have each ended with a "touchEnd" on the stage, so lifted is 4, which is more than
    // 3.
    EXPECT_EQ(Script::eval("Kit.told + (Kit.lifted > 3)").text(), "typed 2tip gift oktrue");
}

// The package shows a window with a list. The window and the rows of the list use layouts of the game.
TEST_F(Scripted, APackageFillsAListWithItsOwnRows) {
    // The base is a layout of the game that is used like a class. The setter calls super first and
    // then overwrites the label, so the script's bold text is what is seen.
    writeFile(package + "/assets/script/Goal.as", R"(class Goal extends guanghuizhilu_xlistUI {
        function set dataSource(goal) {
            super.dataSource = goal;
            lab_mb.text = HtmlUtil.bold(goal.text);
        }
    })");
    // The list begins with "one" and "two". Position 9 lies behind the end, so "last" is appended.
    // Deleting row 9 does nothing, and deleting row 0 leaves "two" and "last". Of the two calls of
    // callLater for the same function the first stays and the second is dropped, so only "drawn "
    // is noted.
    writeFile(package + "/assets/script/Goals.as", R"(class Goals extends xiaoxi_zhuizong_2UI {
        static var told = "";
        var list;
        function Goals() {
            btn_qr.clickHandler = close;
            list = new List();
            list.itemRender = Goal;
            list.repeatY = 2;
            list.y = 240;
            list.setSize(620, 128);
            list.selectHandler = chosen;
            list.array = [{text: "one"}, {text: "two"}];
            list.addItemAt({text: "last"}, 9);
            list.deleteItem(9);
            list.deleteItem(0);
            addClildObj(list);
            callLater(drawing, ["drawn "]);
            callLater(drawing, ["again "]);
        }
        function drawing(text) { told += text; }
        function chosen(index) { told += index + list.selectedItem.text + list.selection.lab_mb.text; }
    })");
    enterGame("test1", Value::object({{"package", package}}));
    Script::execute("var goals = new Goals(); goals.show();");
    waitFor("xiaoxi_zhuizong_2");
    // The delayed call and the rows need some frames before the picture is taken.
    seconds(.5);
    picture("script_rows");
    // After the changes in the constructor, item1 is the row "last".
    tap("xiaoxi_zhuizong_2/item1");
    // The handler gets index 1. The record has the plain text, while the label of the row has the
    // bold one, so both the data and the row on the screen belong to the chosen index.
    EXPECT_EQ(Script::eval("Goals.told").text(), "drawn 1last<b>last</b>");
    // The button calls close of the window directly, with no function of the script in between.
    tap("xiaoxi_zhuizong_2/btn_qr");
    waitForEnd("xiaoxi_zhuizong_2");
}

// The rows of the game's lists get their records from scripts, in the form that scripts know.
TEST_F(Scripted, APackageUsesTheGamesRowsInItsOwnLists) {
    enterGame("test1", Value::object({{"package", package}}));
    // The function show puts a single record into a new list with the given class of rows. It
    // keeps the list in a variable outside the function, so that later calls of Script::execute
    // and Script::eval can reach it.
    Script::execute(
        "var list; function show(row, record) { "
        "list = new List(); list.itemRender = row; list.repeatY = 1; list.setSize(600, 100); list.array = [record]; "
        "App.addChild(list); }");
    // The text in `shown` is put behind "row.", so its first part has no "row." and each further
    // part has to name it. For the first entry the script evaluates row.lab_paiming.text +
    // row.lab_name.text + row.lab_jf.text. That entry also shows that ranks count from 0 in the
    // record and from 1 on the screen: num 2 is shown as 3. The second one shortens 1234567 to
    // 123万. Many texts come from tables and not from the record.
    constexpr struct {
        const char *row, *record, *shown, *expected;  // the row's class, what it shows, an expression and its value
    } rows[] = {
        {"TaskGuidePlayerIntegralItem", "{num: 2, name: '云', jifen: 50}",
         "lab_paiming.text + row.lab_name.text + row.lab_jf.text", "3云50"},
        {"TaskKuaFuListLabel", "{num: 0, id: 1, name: '云', jifen: 1234567}", "lab_name.text + row.lab_jf.text",
         "云123万"},
        {"TaskTuanDuiFuBenListItem", "{num: 0, id: 1, name: '云', jifen: 5, teamid: 1}",
         "lab_paiming.text + row.duizhang.visible", "1true"},
        {"PaiMingList", "{index: 7, name: '云', value: 12}", "lab_num.text + row.lab_manname.text", "7第12层"},
        {"PaiMingListItem", "{index: 2, name: '云'}", "lab_name.text + row.clip_ph.index", "云1"},
        {"HuoYueitemView", "{name: '云', currNum: 5, maxNum: 7, awadNum: 3, flydesc: ''}",
         "lab_shijian.text + row.lab_shuzi.text + row.lab_huoyue.text", "云5/7+3"},
        {"MeiRiHuoDongList", "{show_time: '20:00', isopen: 2}", "lab_shijian.text + row.lab_zt.text", "20:00已结束"},
        {"ZhanLingItemMF", "{sort: 4, data: ZhanLingGan.getZlArrId()[4], ling: 3, ling2: 3}",
         "lab_dj.text + row.yilingqu.visible", "5级true"},
        {"WBossList", "WorldDataMange.getListBoss(0, 1)[0]", "lab_name.text", "修罗神殿"},
        {"WorldBossListItem", "WorldDataMange.getBossItemArr(1, 0)[0]", "lab_map.text", "卢德拉神殿一层"},
        {"BossTiaoZhanItem", "BossTiaoZhanMangeS.getShowDic('xiyou')[1][0]", "img_jisha2.visible", "false"},
        {"Skillitem", "ItemDataManager.getSkillvo(411000005)", "skill_name.text", "直刺"},
        {"Skill_WuPinItem", "MoreUtil.getVobycid(210200010)", "lab_name.text", "回城卷轴"},
        {"YuanShenGuaiListItem", "{part: 402}", "lab_1.text + row.ishave", "沙蚁元神false"},
        {"ChengJiuRightView",
         "{id: 1, child_id: '1_1', desc: '云', amount: 3, item: [], item_num: [], state: 0, progress: 1}",
         "lab_chengjiuname.text + row.lab_num.text", "云1/3"},
        {"GeRenFuBenItem", "GeRenfuBenGan.listArr[0]", "lab_name.text == GeRenfuBenGan.listArr[0].name", "true"},
        {"ShijiebossListItem", "{index: 2, name: '云', jifen: 5}", "lab_paiming.text + row.lab_name.text", "3云"},
        {"TaskGuideBenyuanItem", "{id: 800000001, name: '', lvl: 60, time: 0}", "lab_time1.text", "60级"},
        {"PhItem", "{index: 4, id: 1200345, name: '云', jifen: 5, job: 1}", "lab_pm.text + row.lab_qf.text", "412"},
        {"SaiJiShopItem", "ItemDataManager.getShopVo(210200010)", "number_2.text", "回城卷轴"},
        {"XdengjiItem",
         "{data: XinHuoDongGanS.getOtherHDArr(2003)[0], index: 0, state: 1, numd: 0, hid: 2003, ptype: 2}",
         "lab_bt.text + row.btn_lq.visible", "达到5级true"},
        {"HFdengluItem", "{data: {get_condition1: 3}, index: 2, state: 2, hid: 3003, ptype: 3}",
         "lab_bt.text + row.yilingqu.visible", "累计登录3天true"},
        {"HuiShouActivityItem",
         "{item_id: 210200113, item_num: 2, award_items: [1], award_num: [5], max: 5, index: 0, state: 1, num: 4, "
         "paneType: 17}",
         "lab_cs1.text + row.img_wp1.data.counts", "寻宝令2"},
        {"XinRankListItem", "{data: {}, index: 1, rname: '云', money: 5, mondi: 1}", "lab_name.text", "云"},
        {"XinZhouChangListItem", "{data: {desc: '云', amount: 5}, index: 0, daIndex: 0, currnum: 3}",
         "lab_1.text + row.lab_2.text", "云3/5"},
        {"XinZhengFuListItem2", "XinZhengFuMange.getListAwrd()[0]", "lab_money.text", "完成2项"},
        {"KTZListItem", "{type: 5, exts: '云,jineng,0'}", "lab_name.text", "云"},
        {"TeamFuBenPaimingListItem", "{index: 2, times: 90, mapid: 38000, chenyuan: []}",
         "lab_9.text + row.clip_pm.index", "用时 00:01:301"},
        {"XinBossList", "{msid: 500910009, isSha: 1, mapId: [500910009, 20]}", "lab_name.text + row.boss_lvl.text",
         "落霞飞龙20"},
        {"RichangGeRenFubenListView", "new DupVo(20300)", "lab_lvl.text", "3级"},
        {"EmailItem", "{id: 1, time: 5, isRead: 3, isHaveItem: 0, senderName: '云', EmailTitle: ''}",
         "lab_fajianren.text", "云"},
        {"Shangchengitem", "ItemDataManager.getShopVo(210200100)",
         "number_1.text == ItemDataManager.getShopVo(210200100).money", "true"},
        {"PaiMaiBuyList",
         "{Moeny: 7, timer: 90, name: '', yaoheTime: 0, provo: MoreUtil.getVobycid(210200010), id: 9, moneytype: 0}",
         "lab_yuanbao.text + row.lab_wpname.text", "7回城卷轴"},
        {"XinKfLeiItemList", "{data: XinHuoDongGanS.getOtherHDArr(1019)[0], index: 0, hid: 1019}", "lab_bt.text",
         "累计充值100元宝"},
        {"Activity1itemView", "ActivityControlS.activiArrData[0].itemObjArr[1]", "item_name.text", "等级达到10级"},
        {"NSduiItemList", "{itemid: 210200113, suntnum: 10}", "lab_xu.text", "需要福缘 10"},
        {"Activity22items", "ActivityControlS.activiArrData[0].itemObjArr[1]", "lab_ci.text", "10"},
        {"ActivityType23ListItem", "{index: 3, tabindex: 0, bigId: []}", "clip_pinjie.visible", "true"},
        {"ActivityType23YuLanListItem", "{itemId: 210200010, itemnum: 2, bigId: [210200010]}",
         "item_0.data.counts + '' + row.dj.visible", "2true"},
        {"ActivityType26ListItem", "ActivityControlS.activiArrData[0].itemObjArr[1]", "lab_name.text", "未上榜"},
        {"ActivityType26ListItem2", "{pm: '2--3', item_arr: [210200010], item_conts: [2]}", "lab_pm1.text", "2--3"},
        {"BaoDuihuanLabelItemView", "{name: '神兵'}", "lab_name.text", "神兵"},
        {"BaoProView", "{name: '生命:', value: '5'}", "lab_name1.text + row.lab_1.text", "生命:5"},
        {"BaoShiBeiBaoList", "MoreUtil.getVobycid(302000002)", "lab_dj.text", "2级"},
        {"BaoShiZuoList", "{index: 10, name: '鞋子', gan: 0, type: 2}", "lab_name.text", "鞋子"},
        {"Cailiao", "{data: null, isgou: false}", "btn_jiahao.visible", "true"},
        {"ClothItem", "ItemDataManager.getShopVo(210200010)", "lab_name.text", "回城卷轴"},
        {"DaZaoListItem", "MoreUtil.getVobycid(102000003)", "lab_name.text == MoreUtil.getVobycid(102000003).name",
         "true"},
        {"FaBuList", "{id: 1}", "lab_jisha.text", "看守粮仓"},
        {"HangHuiJianZhuNewList", "{id: 1, lvl: 2, index: 0}", "lab_lv.text", "lv：2"},
        {"JueseChengHaoListItemView", "{id: 1, has: true, time: 0, newtime: 5}", "lab_time.text", "永久"},
        {"JueseShizhuangListItemView", "{have: false, data: MoreUtil.getVobycid(104501111), sort: 1, shiZhuang: true}",
         "lab_name.text", "墨龙战甲"},
        {"JueseShizhuangListItemView", "{have: false, data: null, sort: 1, shiZhuang: true}", "visible", "false"},
        {"hejiItem", "{id: 462000021, data: null, have: true, haveIndex: 0, gold: 100}", "lab_name.text", "冰封万里"},
        {"KuaiSuBuyItem", "210200010", "lab_name.text", "回城卷轴"},
        {"HselectItemListView", "{name: '8', label: '复制名字', data: {id: 5, name: '云'}}", "but_1.label", "复制名字"},
        {"MobileTaskViewZuduiList", "UserData.data", "lab_name.text == UserData.data.nickname", "true"},
        {"TeamListItem", "UserData.data", "lab_zdl.text == UserData.data.zhandou", "true"},
        {"NearUserItem", "{id: 5, nickname: '云', lvl: 3, faction: 1, familyName: ''}",
         "lab_lvl.text + row.btn_jiahaoyou.visible", "3true"},
        {"PaihangItemView", "{index: 3, id: 5, name: '云', familyName: '', faction: 1, value: 60, value2: 0, type: 1}",
         "namelab.text + row.paiming.text + row.shuju.text", "云360级"},
        {"PartForgeItem", "{part: 1, lvl: 4, type: 0, can: true}", "lab_name.text + row.text_0.text", "武器+4"},
        {"RongLianShopItem", "ItemDataManager.getShopVo(210200010)", "number_2.text", "回城卷轴"},
        {"ShouHunItem", "{cid: 210208001, part: 0, value: 20, num: 0, max: false}", "lab_name.text + row.lab_num.text",
         "青木兽核x0"},
        {"TZlistItem", "{name: '云'}", "lab_name.text", "云"},
        {"TeamFuBenPiPeiListItem", "{}", "lab_zdl.text", "战斗力 0"},
        {"XinShenmiShopListItem", "{index: 0, hid: 2030, ptype: 58}", "lab_name.text != ''", "true"},
        {"XuanZeJiangLiListItem", "{item: 210200010, num: 2, index: 0}", "lab_buwei2.text", "回城卷轴"},
        {"YouList", "{name: '1', money: 5, rate: 2, vip: 0, itemid: 0}", "lab_yb.text", "5"},
        {"ZhuanshengshendianItemView", "{name: '云', lowest: 1001, highest: 1003}", "lab_dizhi.text", "云 (1转 - 3转)"},
        {"AnDianList", "{name: '云', index: 1}", "lab_dizhi.text", "云 (二层)"},
        {"zuoButList", "{name: 3, tishi: false}", "but_vip.label", "VIP 3"},
        {"zuoList", "{name: '白虎', index: 1}", "lab_name.text", "白虎"},
        {"listBoxItemScript",
         "{skin: 'png.comp.gezi_beibao1', itemform: 'hbag', select: true, index: 0, showTips: true, showJiantou: "
         "true, data: MoreUtil.getVobycid(210200010)}",
         "getChildAt(0).data.cid", "210200010"},
    };
    // The class of the rows is passed as a text in quotes and the record as script code. So a
    // record can be a literal, a call that fetches real data, or a mere number as for
    // KuaiSuBuyItem.
    for (const auto& [row, record, shown, expected] : rows) {
        Script::execute(std::string("show('") + row + "', " + record + ");");
        // The list creates and fills its rows while frames are drawn. Without this, getCell(0)
        // would be asked too early.
        frames(2);
        // The variable is declared again for each entry, so it can't hold the row of the entry
        // before.
        Script::execute("var row = list.getCell(0);");
        EXPECT_EQ(Script::eval(std::string("row.") + shown).text(), expected) << row;
    }

    // A tap on a button of a row raises an event.
    Script::execute(
        "var claimed = ''; function claims(claim) { claimed += claim.index + ' for ' + claim.money; } "
        "addEvent('tafang_lingqujiangli', claims); "
        "show('YouList', {name: '1', money: 5, rate: 2, vip: 0, itemid: 0}); list.name = 'rewards';");
    // The list has just got the name "rewards", by which the next line finds it. Its row has to
    // exist before it can be tapped.
    frames(2);
    tap("rewards/item0/one_receive");
    // The row is the first one, item0, but the claim carries the index 1. A listener has to go by
    // the record and not by the position in the list.
    EXPECT_EQ(Script::eval("claimed").text(), "1 for 5");
}

// A window of the package puts an effect and the guide's arrow on a button. A tap on the button removes them, and items
// fly across the screen.
TEST_F(Scripted, APackageUsesTheGamesEffects) {
    // The button and the panel are created with the fields of the object, so they are ready when
    // the constructor places them. In the vertical layout the panel comes second, 60 below the
    // first at 60, so at 120. The function claim undoes both things that the constructor has put
    // on the button, and lets the items fly from the cells of the panel to a corner.
    writeFile(package + "/assets/script/Prizes.as", R"(class Prizes extends Dialog {
        var sign = new Button("png.comp.btn.btn_tongyong", "奖");
        var prizes = new YuanBagPanel(300, 80);
        function Prizes() {
            super("greeting");
            btn_ok.click = claim;
            ObjFilterUtil.showEffect(btn_ok, true);
            ObjectUtils.gray(sign);
            addClildObj(sign);
            addClildObj(prizes);
            UILayout.doVLayout([sign, prizes], 20, 60, 60);
            prizes.setData([MoreUtil.getVobycid(210200001)]);
            NewbieNeverView.getInstance().showDis(btn_ok, 2, "领取");
        }
        function claim() {
            NewbieNeverView.getInstance().removeSelf();
            ToolFlyUtlis.flyBuyitemArr(prizes.getPanelBase(), {x: StageObj.startWidth - 50, y: 50});
            ObjFilterUtil.showEffect(btn_ok, false);
        }
    })");
    enterGame("test1", Value::object({{"package", package}}));
    Script::execute("var prizes = new Prizes(); prizes.show();");
    waitFor(scriptWindow);
    // Gives the effect and the arrow time to be created and placed.
    seconds(1);
    // A reference to the component itself. It can be used after the tap because the window stays
    // open.
    const UIBase3D& button = the(scriptButton);
    // The effect is a child of the button with this name, so looking for the child tells whether
    // the effect is on.
    EXPECT_TRUE(button.getChildByName("anniuyindao"));
    EXPECT_EQ(Script::eval("prizes.sign.gray + '' + prizes.prizes.y").text(), "true120");
    // The arrow with its text was put into the window of the button, as its path shows.
    EXPECT_EQ(text("greeting/xinshouzhiyin/lab_wenben"), "领取");
    tap(scriptButton);
    // Neither may be left. The effect is asked for on the button and the arrow by its path in the
    // window.
    EXPECT_FALSE(button.getChildByName("anniuyindao") || isShown("greeting/xinshouzhiyin"));
    // A short wait, so that the picture catches the items on their way.
    seconds(0.3);
    picture("script_prizes");
    // fillArray replaces values from the front and keeps the rest: [1, 2] with 'a' becomes a,2.
    // The rectangle follows without a separator, so the 2 and its first number 0 stand together as
    // 20.
    EXPECT_EQ(Script::eval("StringUtils.fillArray([1, 2], 'a').join() + StringUtils.rectToString([0, 5, 9, 9])").text(),
              "a,20,5,9,9");
}

// The window of the activities shows the page of the package, and calls its functions.
TEST_F(Scripted, APackageReplacesAPageOfTheActivities) {
    // The page has no layout and no client class behind it. It offers the three functions that the
    // client calls: setDate when the page is shown, returnAward when an answer about a reward
    // comes, and clears when the window closes.
    writeFile(package + "/assets/script/XinQiRiView.as", R"(class XinQiRiView extends View {
        static var told = "";
        function setDate(hid, ptype) { told += "shows" + hid + "in" + ptype; }
        function returnAward(hid, row, claimed) { told += " answers" + row + claimed; }
        function clears() { told += " ends"; }
    })");
    enterGame("test1", Value::object({{"package", package}}));
    // The second argument chooses the activity and not a position of a tab. The page gets the same
    // number in setDate.
    Script::execute("UIopenManager.getInstance().Open(new MenuParams('fuli', 1002, MenuParams.OPEN));");
    waitFor(activitiesWindow);
    // It is raised while the page is open, and with the number of the activity that is shown. The
    // page then gets the row 2 and the result.
    SendEvent(Events::return_hdawarddata, 1002, 2, true);
    // The same function closes a window if the parameter says CLOSE.
    Script::execute("UIopenManager.getInstance().Open(new MenuParams('fuli', 0, MenuParams.CLOSE));");
    waitForEnd(activitiesWindow);
    // One call of each kind, in the order of opening, answer and closing.
    EXPECT_EQ(Script::getStaticFunc("XinQiRiView", "told").text(), "shows1002in1 answers2true ends");
}

// The package replaces one page of the game with a page of its own, and extends another page.
TEST_F(Scripted, APackageReplacesAndExtendsPagesForTheOperatorsActivities) {
    // This page replaces the client's one, so its setter is all that happens when the activity is
    // shown. It reads the record as scripts know it, with a list of goals in itemObjArr.
    writeFile(package + "/assets/script/ActivityType1View.as", R"(class ActivityType1View extends View {
        static var told = "";
        function set dataSource(activity) { told = activity.type + activity.itemObjArr[0].desc; }
    })");
    // This page extends the client's one. The setter of the base has to run first, since it fills
    // the part `tou` whose text is read afterwards.
    writeFile(package + "/assets/script/ActivityType4View.as", R"(class ActivityType4View extends ActivityType4View {
        static var told = "";
        function set dataSource(activity) { super.dataSource = activity; told = activity.type + tou.shuoming.text; }
    })");
    enterGame("test1", Value::object({{"package", package}}));
    // The number chooses the activity by its type. It comes back in the text of the page.
    open(operationsWindow, 101);
    open(operationsWindow, 502);
    // The text still has its {0}: the record holds the pattern, and putting in the number is left
    // to the page.
    EXPECT_EQ(Script::getStaticFunc("ActivityType1View", "told").text(), "101等级达到{0}级");
    EXPECT_EQ(Script::getStaticFunc("ActivityType4View", "told").text(), "502数量有限，售完即止。");
}

// Calls each function and uses each field of the game's components once, by the names that scripts know.
TEST_F(Scripted, ScriptsCanUseAllFunctionsOfComponents) {
    // A row without any picture. It only keeps the text of its record, so the tests can see that
    // the setter was called and with which record.
    writeFile(package + "/assets/script/Line.as", R"(class Line extends Box {
        var goal;
        function set dataSource(record) { goal = record.text; }
    })");
    // The entry in viewClassMap must be there before super.createView builds the layout, because
    // the class of each part is chosen while it is built. After that, view_chushou is a Line, and
    // its field goal can be read.
    writeFile(package + "/assets/script/Sale.as", R"(class Sale extends View {
        function Sale() { loadUI("test/paimaihang_chushou.xml"); }
        function createView(layout) {
            View.viewClassMap["game.ui.test.paimaihang_chushou1UI"] = "Line";
            super.createView(layout);
        }
    })");
    enterGame("test1", Value::object({{"package", package}}));
    // Steps worth knowing: the tree is open at first and shows 2 nodes, and 1 after isOpen is
    // false. The listener for "sold" is removed before the second event, so only the 5 is noted.
    // The button `other` has both a handler and a listener, so one click counts twice. The box
    // `grows` is empty until a view with a height of 200 is put into it, and "resize" then makes
    // the stack move the button below. Several properties are set to null to see that the
    // components bear it.
    Script::execute(R"(
        var sale = new Sale(); sale.view_chushou.dataSource = {text: "sold"};
        var tree = new Tree(); tree.xml = "<all><one isOpen='true'><two/></one></all>";
        var open = tree.array.length; tree.source[0].isOpen = false; tree.array = tree.source;
        tree.selectedItem = tree.array[0]; var number = new FontClip(); number.sheet = "0123"; number.numIndex = 2;
        var items = new ListItemPanel("huishou", 5, 1); items.upDateLen(12); items.setData([]);
        var window = new Dialog("greeting"); var button = window.btn_ok; var told = "";
        function hears(event) { told += event.type + event.data; }
        function says() { return Log.getOut("x"); }
        var begun = new View(); begun.addChild(new Label()); begun.loadUI("test/greeting.xml");
        button.addEventListener("sold", hears); button.sendEvent("sold", 5);
        button.removeEventListener("sold", hears); button.sendEvent("sold", 6);
        var taps = 0; function taken() { taps++; } var other = new Button("png.comp.btn.btn_tongyong2");
        other.clickHandler = taken; other.addEventListener("click", taken); other.sendEvent("click");
        var stack = new VBox(); var grows = new UIBase3D(); stack.addChild(grows); stack.addChild(other);
        RenderManager.renderAll(); grows.addChild(new View("greeting")); grows.sendEvent("resize");
        RenderManager.renderAll();
        var owner = {}; var crate = View.createComp(View.getUIXML("test/greeting.xml"), new Box(), owner);
        var whole = new View(); View.createComp("test/greeting.xml", whole, whole);
        var list = new List(); list.itemRender = Line; list.repeatY = 2;
        list.array = [{text: "one"}, {text: "two"}]; list.selectedItem = list.array[1];
        var rows = new List(); rows.itemRender = "guanghuizhilu_xlistUI"; rows.repeatY = 2;
        rows.array = [1, 2, 3, 4, 5];
        var pages = ""; function paged(page) { pages += page; } rows.setScrollHandler(1, paged);
        rows.scrollBar.value = 10; rows.scrollBar.value = 20; rows.scrollBar.value = 300; rows.scrollBar.value = 0;
        rows.array = null;
        var box = new CheckBox("png.comp.btn.btn_tongyong2", "x"); var before = box.uilabel.x;
        box.labelMarginNew = [5, 0, 2, 0]; box.selected = true;
        var lacks = new Button("png.comp.btn.btn_tongyong2", "x"); lacks.label = null; lacks.toolTip = null;
        lacks.visible = null; var picture = new Image("png.comp.btn.btn_tongyong2"); picture.skin = null;
        picture.sizeGrid = [4, 4, 4, 4]; picture.sizeGrid = null;
        var slot = new Itembox("png.comp.gezi_beibao1"); slot.data = MoreUtil.getVobycid(210200001);
        var marked = new Basebox(); marked.isShowBindImg = false; marked.showbind(true); marked.showZhulvl(1);
        marked.showLvl(MoreUtil.getVobycid(109603101)); marked.showJobImage(1); marked.showJobImage(2);
        var closed = new Basebox(); closed.setOtherData(3000);
        var loads = new Loading(); loads.setLables("almost"); loads.setpercent(50);
        var silent = new Button("png.comp.btn.btn_tongyong2"); silent.uilabel.text = "later";
        function shows(mark) { var part = marked.getChildByName(mark); return part ? part.visible : false; }
        var grid = new BaseBoxpanel(3, 2); grid.setData([slot.data, null, slot.data]);
        var name = new Label(); var value = new Label(); var next = new Label();
        var attributes = new ProTextShow(); attributes.setArr([name], [value], [next]);
        attributes.setProtName([200], 1); attributes.setNext([300], 1);
        var goal = new Label(); LableChangeColor.setLableColor(goal, true, 3, 10, true);
        var bar = new ProgressBar(""); LableChangeColor.setBarParasss(bar, 2.5, 4, true);
        var html = new HtmlString("a"); html.br(); html.appendHtmlStr("b", "#ff0000", 14, "center");
        var tapped = 0; function filtered(filter) { tapped = filter.lvl; }
        var filters = new ShaiXuanView(button); filters.array([{cid: 210200001}, {lvl: 60, isDown: true}]);
        filters.clickHan(filtered); filters.list_xz.selectedIndex = 2;
        UIopenManager.getInstance().Open(new MenuParams("CangbaotuAward", 0, MenuParams.OPEN));
        UIopenManager.getInstance().getDiaog("CangbaotuAward").setAwardArr([{itemId: 210200001, itemNum: 2}]);)");
    // Some sums: the panel has rows of 5, so a length of 12 becomes 15. A margin of 5 on one side
    // and 2 on the other moves the label by 3. The index 1 and the width 128 of the picture give
    // 129. The grid has 3 by 2 cells, of which 2 are filled. The filter makes three rows out of
    // two records, and choosing the third one gives the level -1. A property visible that was set
    // to null reads as false, and a skin set to null as an empty text.
    expectValues({
        {"told", "sold5"},
        {"begun.numChildren - window.numChildren", "1"},
        {"taps + ',' + other.y", "2,200"},
        {"owner.btn_ok.label + crate.height + whole.btn_ok.label", "好200好"},
        {"says().substr(10)", "[____globalclass][says]x"},
        {"sale.view_chushou.goal", "sold"},
        {"open + '' + tree.array.length + tree.source.length", "212"},
        {"tree.selectedIndex + number.sheet + number.clipX + number.numIndex", "0012312"},
        {"tree.source[1].nodeParent.isDirectory + '' + !tree.array[0].isOpen", "truetrue"},
        {"items.getDataArr().length + items.getItemData(0).itemform", "15huishou"},
        {"(button is Button) + '' + (button is Label)", "truefalse"},
        {"list.selectedIndex + list.selection.goal", "1two"},
        {"list.getDropIndex({dropTarget: list.getCell(1)}) + PackMgr.getAsset('testui').w", "129"},
        {"html.toString()", "a\n<p align='center'><font size='14' color='#ff0000'>b</font></p>"},
        {"pages + rows.length", "130"},
        {"box.uilabel.x - before", "3"},
        {"lacks.label + lacks.toolTip + lacks.visible + picture.skin", "xfalse"},
        {"new TextInput('typed').text + new ProgressBar('png.boss.xue').skin", "typedpng.boss.xue"},
        {"loads.getText() + silent.uilabel.text", "almostlater"},
        {"slot.data.name + slot.isCtrl", "金创药false"},
        {"closed.getChildByName('marker').skin", "png.beibao.clip_vip"},
        {"shows('bind') + '' + shows('png.comp.bao') + shows('lvl') + shows('png.comp.zhan') + shows('png.comp.fa')",
         "falsetruetruefalsetrue"},
        {"grid.getitemArr().length + '' + grid.getUserLen() + grid.getitemArr()[2].data.cid", "62210200001"},
        {"name.text + value.text + next.text", "生命200300"},
        {"goal.text + goal.color + bar.label + LableChangeColor.ColorStr('x', 255)",
         "3 / 10652802.5/4<font color='#0000ff'>x</font>"},
        {"tapped + '' + filters.list_xz.array.length", "-13"},
        {"StringUtils.fillArray([0], '1', Number)[0] + 1", "2"},
        {"AddTishi.showTishi(button, true, 5).x + '' + AddTishi.hasTarget(button)", "5true"},
        {"KuaiSuGouMaiView.getInstance().isPopup", "false"},
        {"UIopenManager.getInstance().isOpen('CangbaotuAward')", "true"},
    });

    // A question without a label for "no" has only one button.
    Script::execute("MyAlert.Instance.alertText('sold', null, 'well', null, null);");
    // The labels are the last arguments. The one for "no" is null, which has to leave out the
    // button and not show an empty one.
    waitFor(yesButton);
    EXPECT_FALSE(isShown(noButton));
    Script::execute("MyAlert.Instance.close();");
    // close() without an argument isn't an answer, so the question stays. Only a type, as in the
    // next call, closes it.
    EXPECT_TRUE(Script::eval("MyAlert.Instance.isPopup").truthy());
    Script::execute("MyAlert.Instance.close('close');");
    EXPECT_FALSE(Script::eval("MyAlert.Instance.isPopup").truthy());
}

// A window of the package has tabs with pages, a number that two buttons change, and a button with animations.
TEST_F(Scripted, APackageUsesTabsNumberFieldsAndAnimations) {
    enterGame("test1", Value::object({{"package", package}}));
    // The variable told is emptied after the preparation. Then the tabs 0 and 1 are chosen, and
    // choosing 1 again isn't reported. The counter adds "!", and the slider reports 1 of 4 as
    // 0.25. The third tab is added without a page, and gets one by writing into the list of
    // getAllComponent, so this must be the real list and not a copy. The second counter has no
    // handler, and a label in place of the text field.
    Script::execute(R"(
        var window = new Dialog("greeting"); window.show();
        var told = ""; function chosen(index) { told += index; } function counted() { told += "!"; }
        var other = new Button("png.comp.btn.btn_tongyong2", "二"); window.addChild(other);
        var tabs = new TabPane(chosen, 0); window.addChild(tabs);
        tabs.additem(window.btn_ok, new Label("first")); tabs.additem(other, new Label("second"));
        tabs.addBtnArr([new Button("", "三"), null]); tabs.setindex(2);
        tabs.getAllComponent()[2] = new Label("third");
        var made = tabs.getBut(2).label + tabs.getSelectComponent().text + tabs.getAllComponent().length; told = "";
        tabs.setindex(0); tabs.setindex(1); tabs.setindex(1);
        var pages = new ViewStack(); pages.addItem(new Label("a")); pages.addItem(new Label("b"));
        var marks = new Tab(); marks.addItem(new Button("", "1")); marks.addItem(new Button("", "2"));
        marks.selectHandler = pages.setIndexHandler; marks.selectedIndex = 1;
        var more = new Button("", "+"); var field = new TextInput("");
        var count = new ShopNumControl(more, new Button("", "-"), field, counted); count.setNum(5);
        var shown = new Label(""); new ShopNumControl(more, other, shown).setNum(7);
        var slider = new CrosswiseBraceView(); slider.callBackHan = chosen; slider.setProValue(1, 4);
        var line = new ShangChengHengLaTiao(); line.setProValue(1, 2);
        var parts = window.btn_ok.numChildren;
        UIeffadd.playOnceEff("huishou", window.btn_ok, 5, 5);
        var ring = UIeffadd.addClipEffect(5, 0, "huodongtishi", window.btn_ok, true, 0, 0, "effect");
        ring.gotoAndStop(0);)");
    // The first text is "01", "!", "0.25", then the index 1 and the page "second". Two effects
    // were put on the button, one that plays once and one that stays, so it has two more children
    // than before. The ring is placed 5 to the right of the middle of the button.
    expectValues({
        {"told + tabs.index + tabs.getSelectComponent().text", "01!0.251second"},
        {"made + tabs.getAllComponent()[0].text", "三third3first"},
        {"pages.selection.text + field.text + count.getNum() + shown.text + line.value", "b5570.5"},
        {"ring.x - window.btn_ok.width / 2", "5"},
        {"window.btn_ok.numChildren - parts", "2"},
        {"UserData.getInstance().data.id == UserData.userId && GlobalVar.sceneReady", "true"},
        {"UserData.getBaseFun() == UserData.funArr[UserData.getFunIndex()]", "true"},
    });
    // The effect that plays once removes itself from the button. The ring was stopped at its first
    // frame and stays, so one additional child is left.
    until("the animation that plays once is over",
          [] { return Script::eval("window.btn_ok.numChildren - parts").number() == 1; });
    // It closes the windows of scripts, too, not just those that were opened by a key.
    Script::execute("App.dialog.closeAll();");
    EXPECT_FALSE(isShown(scriptWindow));
}

// A script can remove children that a component has created itself. The component must still work.
TEST_F(Scripted, ComponentsStillWorkWhenAScriptHasRemovedTheirChildren) {
    enterGame("test1", Value::object({{"package", package}}));
    // Each component loses a child that it made itself: the button its label, the list its first
    // child, the bar its picture, and the label its text. Putting box into inner would make a
    // circle, as inner is inside box already, so this has to throw. The function tells is used
    // twice: with an index it notes the index, and with a loaded record the field a.
    Script::execute(R"(var told = ""; function tells(what) { told += what.a ? what.a : what; }
        function hears(event) { told += event.type + event.data; }
        var button = new Button("png.comp.btn.btn_tongyong2", "x"); button.removeAllChild();
        var list = new List(); list.removeChildAt(0); var bar = new ProgressBar("png.boss.xue"); bar.bar.removeSelf();
        var box = new Box(); box.addChild(new Label("a").nativeText);
        var inner = new Box(); box.add(inner); box.addAt(new Box()); inner.setPosition(3, 4);
        try { inner.addChild(box); } catch (e) { told += "never "; }
        var shelf = new Box(); shelf.addChild(new Box()).x = 7; inner.addChild(shelf.removeChildAt(0));
        var tabs = new Tab("one,two", "png.comp.btn.btn_tongyong2"); tabs.selectHandler = tells;
        var window = new Dialog(); window.name = "own"; window.loadUI("test/greeting.xml");
        window.addEventListener("removedFromStage", hears);
        App.dialog.addEventListener("DialogClose", hears); App.dialog.show(window);
        ResLoader.setResLoaded("own", {a: "loaded "}); App.loader.loadDB("own", tells);)");
    // The window was given a name of its own before it was shown, and is found by it instead of
    // the name of its layout.
    waitFor("own/btn_ok");
    // Now the components are used after their children were taken away. A setter that relied on
    // such a child would fail here.
    Script::execute(
        "button.label = 'y'; button.width = 200; list.array = [1]; bar.value = 0.5; tabs.selectedIndex = 1;");
    seconds(.1);
    // The width 200 and the position 130 of the second tab give 330. A new box was put in front,
    // so inner moved to index 2. Its position 3, 4 has stayed. The box that was taken from the
    // shelf kept its x of 7, and the shelf is empty.
    expectValues({
        {"button.width + tabs.items[1].x + tabs.items[1].label + tabs.labels", "330twoone,two"},
        {"[box.getChildIndex(inner), box.contains(inner), inner.x, inner.y].join()", "2,true,3,4"},
        {"inner.getChildAt(0).x + '' + shelf.numChildren", "70"},
        {"window.closeing + '' + (tabs.selectHandler == tells)", "falsetrue"},
    });
    Script::execute("App.dialog.close(window);");
    // In order: the attempt with the circle, the loaded record, the chosen tab, and the two events
    // of closing. The window hears first that it leaves the stage, with no data, and then the
    // manager tells the name of the window.
    EXPECT_EQ(Script::eval("told").text(), "never loaded 1removedFromStagenullDialogCloseown");
}

// The client has two windows that only scripts use: one for the prizes of a draw, and one for the reward of a level. A
// script fills and opens them.
TEST_F(Scripted, APackageShowsRewardsForDrawsAndLevels) {
    enterGame("test1", Value::object({{"package", package}}));
    // The prizes are a list of records with a number and an amount. The window opens by this call,
    // with no draw on the server.
    Script::execute("var drawn = new Activity6Alert(); drawn.showdata([{id: 1, num: 50}]);");
    waitFor("choujiang_jieguo/btn_lq");
    seconds(.5);
    // The tap closes nothing that the next step needs. That step opens a window of its own.
    tap("choujiang_jieguo/btn_lq");
    // The script supplies the table of rewards as JSON, the state of each reward, and then the
    // event of a new level. The word 'none' is pushed into the list of states, where numbers are
    // expected, and must not keep the window from opening.
    Script::execute(R"(
        JionPanel.setJsonObjecte(1000, '{"1006": {"level": [1, 1, 99], "award": [[1], [1]], "awardNum": [[5], [50]]}}');
        FuliDataControl.lvlAwardArr = [2, 1]; FuliDataControl.lvlAwardArr.push('none');
        SendEvent("playerlvlup");)");
    waitFor("lvlaward/btn_one");
    picture("script_reward");
}

// A page gets the number of its tab, and a panel for a scene gets the number of the scene.
TEST_F(Scripted, PagesOfAPackageAreToldTheirTabAndTheirScene) {
    // The setter replaces the text instead of appending to it, so the check at the end doesn't
    // depend on how often the window was shown.
    writeFile(package + "/assets/script/EquipView.as", R"(class EquipView extends EquipView {
        static var told = "";
        function set tag(tab) { told = "tab " + tab; }  // again when it is shown anew
    })");
    // The scene's number comes as dataSource when the player enters, and removeSelf is called when
    // he leaves. The label is read in the setter, so the layout must be complete before the data
    // is given.
    writeFile(package + "/assets/script/TaskGuideXingchen.as", R"(class TaskGuideXingchen extends TaskGuideXingchen {
        static var told = "";
        function set dataSource(scene) { told += scene + lab_ydsh.text; }
        function removeSelf() { told += " gone"; }
    })");
    enterGame("test1", Value::object({{"package", package}}));
    // The script raises both changes of the scene itself. The first one brings the panel, and the
    // second one, to another scene, takes it away.
    Script::execute("SendEvent('minmapChangeid', 12900); SendEvent('minmapChangeid', 10100);");
    EXPECT_EQ(Script::eval("TaskGuideXingchen.told").text(), "12900本次累计声望 0 gone");
    // Any component keeps a value in tag. The page of the talents acts on it as well, while the
    // plain window just stores it.
    Script::execute("var talents = new NewTianFuView(); talents.tag = 4; var window = new Dialog(); window.tag = 5;");
    EXPECT_EQ(Script::eval("talents.lab_ji.text + talents.tag + window.tag").text(), "0级45");
    // The tag can also be a record. Setting it fills the labels at once, so no frame is needed
    // before the check.
    Script::execute("var place = new DuiZhenItemView(); place.tag = {name: '云', pos: 1};");
    EXPECT_EQ(Script::eval("place.lab_name.text").text(), "云");
    // Here the tag has a stronger effect: setting it makes the window appear.
    Script::execute("ScriptApp.getInstanceScript('SijiJiLuView').tag = 1;");
    waitFor("saiji_xiazhujilu");
    open(characterWindow);
    waitFor(characterWindow);
    // The window of the character opens at its first page, and that page is told the number 0.
    EXPECT_EQ(Script::eval("EquipView.told").text(), "tab 0");
}

// The package replaces the window of the chat. The client calls its functions for each line.
TEST_F(Scripted, APackageReplacesTheChatWindow) {
    // It replaces the window but still uses the client's ChatControl, to which it passes itself.
    // The control then calls these functions on it: returnLine for the state of the connection,
    // returnChat for a line, and SendAll for a text that goes to all.
    writeFile(package + "/assets/script/MobileChatView.as", R"(class MobileChatView extends Dialog {
        static var heard = ""; var control;
        function MobileChatView() { super("greeting"); control = new ChatControl(this); }
        function returnChat(line) { heard += line.sendName + ":" + line.cont + " "; }
        function returnLine(ok) { heard += "line" + ok + " "; }
        function SendAll(text) { heard += text + " "; }
    })");
    enterGame("test1", Value::object({{"package", package}}));
    // It reads the variable from the class and not from an object, so it works no matter which
    // window the client has created. It is a function because the text grows while the test waits.
    auto heard = [] { return Script::getStaticFunc("MobileChatView", "heard").text(); };
    // The line below can be sent only when the connection is there. The state comes as the number
    // 1 and not as true.
    until("the client is connected to the chat server", [&] { return heard() == "line1 "; });
    // The event with "all" stays in the client and reaches SendAll. The second line goes to the
    // server. The script sets only its type and its text.
    Script::execute(R"(SendEvent("addallchat", "all"); var said = new ChatObjVO(); said.type = 1; said.cont = "hi";
        ChatControl.sendChat(said);)");
    // The name of the sender wasn't set by the script, so the line that comes back was completed
    // on the way. Each text is there once, so the player's own line isn't shown twice.
    until("the player's own line has come", [&] { return heard() == "line1 all " + myself().nickname + ":hi "; });
}

// Each feature offers scripts events, objects, parts of windows and layouts. The test uses a few of each kind.
TEST_F(Scripted, ScriptsCanUseWhatFeaturesOffer) {
    enterGame("test1", Value::object({{"package", package}}));
    // Two rankings are asked for in two ways, by an event and by a function, and their answers
    // raise two different events. The other lines set values of features that the next expressions
    // read back.
    Script::execute(R"(var told = "";
        function ranked(rows, total) { told += rows.length + "of" + total + rows[0].name + " "; }
        function contest(rows, type) { told += "type" + type + " "; }
        addEvent("setpaihang", ranked); addEvent("new_activity_lvl_zl_h", contest);
        NewTianFuGan.Data = {level: 3, jifen: 9}; GameStatic.zhaoHuanShuliang = 2; UserData.data.crime = 7;
        GlobalVar.xiuluoBaozang_time = GlobalConfig.serverTime / 1000 + 600;
        var gear = new MaJuView(); gear.upDateType(1); gear.sheEqData(UserData.data.eqvoarr, true);
        SendEvent("s_paihanglist", 1, 0, 1, 8); PaihangDataControl.s_list(2, 0, 1, 8);)");
    // The ranking of type 2 was asked for last, so this is the one to wait for.
    until("the script has both rankings",
          [] { return Script::eval("told").text().find("type2") != std::string::npos; });
    // Expressions like addAttack(77) || isAttack(77) call a function that gives nothing back, and
    // then show the effect as the value of the second part. The three rows about 77 build on each
    // other and must keep their order. The faces of the chat have codes of a slash and two digits:
    // /05 is replaced, but /241 isn't. The row with the other player opens the window of the chat
    // and then reads his name there.
    expectValues({
        {"NewTianFuGan.Data.level + '' + GameStatic.zhaoHuanShuliang + GlobalVar.xiuluoBossKill", "321"},
        {"gear.item1.index + gear.lab_1.text", "13阶解锁"},
        {"HanghuiVar.isAttack(77)", "false"},
        {"HanghuiVar.addAttack(77) || HanghuiVar.isAttack(77)", "true"},
        {"HanghuiVar.deleteAttack(77) || HanghuiVar.isAttack(77)", "false"},
        {"XinheroMange.getInstance().IsCanChuzhan()", "true"},
        {"UserData.data.crime + '' + UserData.data.getLongChengIndex()", "72"},
        {"new Dialog(\"juese_zuoqi\").clip_jj.text", "1阶"},
        {"CangbaotuControl.isCanUser() || CangbaotuControl.isShowBtn() || CangbaotuControl.sendUserItem()", "false"},
        {"CangbaotuControl.priceBoo(0) + '' + CangbaotuControl.priceBoo(2)", "truefalse"},
        {"new HuoYueduData().huoyue", "0"},
        {"new ShenBingLuView().shengjie.lab_jnmc.text", "1阶：破军"},
        {"ShenBingControl.SigleShenBing({id: 1, xlvl: 1, jlvl: 1}, 1)", "false"},
        {"TipsButView.butNameArr[TipsButView.CUNRU] + TipsButView.cangku", "存入false"},
        {"TaskConfig.getTaskFileName(1000000000) + TaskConfig.getTaskFileName(400000120)", "t_client"},
        {"'/05 /241'.replace(ChatFaceUtil.getRegExp, 'face')", "face /241"},
        {"TesKelYiJiControls.xuemaiBoo() + '' + NewHanghuiTishi.getDateArr().length", "false0"},
        {"UIopenManager.Open(new MenuParams('mobileChat', 5, 1, {nickname: '她', id: 5})) || "
         "MobileChatView.isPrivate() + MobileChatView.getInstance().clip_siliao.text",
         "true她"},
        {"TeamDataManager.instance.isTeam + '' + TeamDataManager.values().length", "false0"},
        {"new JueSeShenZhuangleft().zbView.getitemBox(12).index", "12"},
        {"new JueSeHunZhuangLeft().btn_sz.visible || new LianHunDuiHuanView().setData()", "false"},
        {"FriendDataControl.getAllData().length + UserData.data.hrwinid + QiLingData.getQlingPartLvl(30)", "3"},
    });
    // The numbers of the parts and their sizes can be read right after the calls, before a frame
    // is drawn.
    Script::execute(R"(var stars = new YongZheXingView(); stars.creatStar(5); stars.setStarNum(3);
        var notice = new BossTiXingScript(); notice.setDate(800000001);
        var digits = new ShuziGunDong(); digits.setClip(new Clip("png.comp.num.clip_zhanli", 1, 10));
        digits.creatStar(12345, 100, 1000, 200, 50);)");
    EXPECT_EQ(Script::eval("stars.numChildren + digits.width").text(), "259");
    Script::execute(R"(var lines = new ChatPanel(300, 200); lines.maxDeleteNumber = 1;
        lines.setNewMessage([new ChatVO(1, "a"), new ChatVO(1, "b"), new ChatVO(1, "c")]);
        var chosen = new TextInput(); var faces = new ChatBiaoQing(); faces.setText(chosen);
        var chat = new Dialog("greeting"); chat.addChild(faces); chat.addChild(lines); chat.show();)");
    // The faces were added to the window by the script, so the tap below goes to a component of
    // the game inside a window of the package.
    waitFor("liaotian_biaoqing/bq_7");
    // The lines are laid out during this time, and old ones removed.
    seconds(1);
    tap("liaotian_biaoqing/bq_7");
    // Three lines came in at once and 2 are left, as the panel drops one when it has too many. The
    // tap on the face has put its code /07 into the text field that the script had connected with
    // setText.
    EXPECT_EQ(Script::eval("lines.getChildAt(0).getChildAt(0).numChildren + chosen.text").text(), "2/07");
    // Assigning Text changes what is shown and makes the line higher, but not the record, whose
    // text stays "a". The second line gets the longer text from the beginning, and must come out
    // as high as the first one after its change.
    Script::execute(R"(var line = new ChatText(300, new ChatVO(1, 'a')); var low = line.height; line.Text = 'a<br/>b';
        var own = new ChatText(300, new ChatVO(1, 'a<br/>b', true, null, line.chatvo.vo));)");
    EXPECT_EQ(Script::eval("line.chatvo.cont + (line.height > low) + (own.height == line.height)").text(), "atruetrue");
    // It makes room for the windows that follow, which would otherwise lie over the chat or under
    // it.
    Script::execute("chat.close();");

    // The page is created by its type and the activity's number, and then gets the same numbers in
    // setDate, as the window of the activities would do it.
    Script::execute(R"(var login = runScript("XinHuodongMoblue").getMobluView(1, 1002); login.setDate(1002, 1);
        var calling = new HeroZiDongAlert(); calling.setData();)");
    // The type 1 stands for the class XinQiRiView, the same page that another test replaces.
    EXPECT_EQ(Script::eval("runScript('XinHuodongMoblue').getTypeName(1)").text(), "XinQiRiView");
    waitFor("zidongzhaohuan/but_queding");

    // It sets the first day of the server and, in the next line, a time on that same day. The
    // countdown below depends on both.
    DateUtil::openData() = {.opendate = 20240301};
    GlobalConfig::serverTime(1709272800000);  // 14:00 on that day
    // The first label waits for day 1 and the second for day 3. The text of the second has a place
    // {0} for the remaining time.
    Script::execute(R"(var open = new Label(); var opens = new Label();
        JieFengTimeFuc.Instance.setInit(open, 1); JieFengTimeFuc.Instance.setInit(opens, 3, "in {0}");)");
    // Day 1 has begun, so the first label is hidden. From 14:00 on day 1 to the start of day 3
    // there are 10 and 24 hours, so 34.
    EXPECT_EQ(Script::eval("open.visible + opens.text").text(), "falsein 34:00:00");

    // Item 1 is the second in the list of prizes, but it is also named in show_item. Such a prize
    // is moved to the front and gets a mark.
    Script::execute(R"(var prizes = new ActivityType23YuLanView();
        prizes.setType23Data({award_item: [4, 1], award_num: [20, 30], show_item: [1]});)");
    // The rows of the list are created in this time.
    seconds(.5);
    EXPECT_TRUE(isShown("xunzhaoyulan/list_gezi/item0/dj")) << "the grand prize is the first one";
    EXPECT_FALSE(isShown("xunzhaoyulan/list_gezi/item1/dj"));
    // The first call shows gained experience, and the second the tip of an item that lies in a
    // part of the bag.
    Script::execute(R"(ExpRollView.getView("heroExp").gundong(1234567);
        TipUIManager.show(ItemDataManager.getDataByPart(1), null, true, "juese");)");
    waitFor("jingyanhuode");
    waitFor("tips");
    // The variable is set by its name in scripts, and the next line reads it in the client's own
    // manager. The tip gets a record with a text and prizes in place of an item.
    Script::execute("TipsButView.cangku = true; TipUIManager.show({str: '奖励', award_item: [4], award_num: [5]});");
    EXPECT_TRUE(session<ItemDataManager>().cangku && isToldOf("奖励"));
}

// Items, skills, tasks and players are records with fields for scripts, whether a script or a message has created them.
TEST_F(Scripted, ScriptsReadRecordsOfItemsSkillsAndTasks) {
    enterGame("test1", Value::object({{"package", package}}));
    // The script reads the answer about the bag by itself, so the order of the reads has to match
    // the bytes of the message. It skips one number and reads three, of which the last is the
    // number of items. The first item is a piece of equipment and is read on its own, with its two
    // numbers given to the constructor before the rest. The loop begins at 1 for that reason, and
    // appends each further item to the list.
    Script::execute(R"(var con = ConnectionManager.getConnection(); var bag = []; var first = null;
        function came(message) {
            message.getSimpleMsg().readInt();
            var body = message.getSimpleMsg(); var head = [body.readInt(), body.readInt(), body.readInt()];
            first = new EquipVO(body.readInt(), body.readInt());
            PropsMsg.readEquipMsg(body, first);
            for (var i = 1; i < head[2]; i++) PropsMsg.readALLprops(body, bag);
        }
        con.addEventListener(500301, came);
        var ask = new SimpleCmd(100301); ask.writeInt(20000); con.Send(ask);
        var potion = new PropsVO(); potion.cid = 210200001; potion.counts = 9; MoreUtil.props(potion);
        var sum = [1, 2]; MoreUtil.addPro(sum, [0, 5, 7]);
        var fire = new SkillVO(421000001); fire.lvl = 3;
        var task = new TaskTrackItemVO(); task.tID = 100000002; task.tState = 3;
        var me = UserData.data;)");
    // More than 2, because the third element is used below.
    until("the script has the content of the bag", [] { return Script::eval("bag.length").number() > 2; });
    // props has added the name from the table to the potion and kept its amount of 9. addPro
    // changes the first list itself: [1, 2] and [0, 5, 7] give 1, 7 and 7, so the shorter list
    // grows. The text of a skill depends on its level, which was set after the record was created.
    expectValues({
        {"first.name + first.id + first.reglvl", "草鞋200010"},
        {"bag[2].name + bag[2].counts", "金创药20"},
        {"potion.name + potion.counts + potion.yuanshenExp", "金创药90"},
        {"sum + ''", "1,7,7"},
        {"new SkillVO(411000001).isnear + '' + new UsData().familyState", "true4"},
        {"fire.desc + (task.trackText == Definitions.getTask(100000002).track.exec)", "造成220%的魔法伤害true"},
        {"new TaskTrackItemVO(100000001, 1).taskname + TaskDataManager.getTruckTask().typeindex", "初到青溪1"},
        {"ItemDataManager.EQarr[0].name + ItemDataManager.getVobyseq(10001).uselvl + me.equips[1]", "木剑1101000001"},
    });
}

// The package adds a description to the window of a character and a row to the list of bosses. It also learns which
// boss the client looks for.
TEST_F(Scripted, APackageChangesTheWindowsOfCharactersAndBosses) {
    // The function is called by the client while it looks for the next boss. The script doesn't
    // call super here, it only notes the number.
    writeFile(package + "/assets/script/MonterAutoBoss.as", R"(class MonterAutoBoss extends MonterAutoBoss {
        static var next = 0;
        function onPositionHand(boss) { next = boss; }
    })");
    // A field with a value is enough to change the window. Everything else is inherited.
    writeFile(package + "/assets/script/AnDianView.as",
              "class AnDianView extends AnDianView { var isShowShuoMing = false; }");
    enterGame("test1", Value::object({{"package", package}}));
    auto& player = role().get<demo::Player>();
    // He is moved on the server, and the client follows by a message. The next line waits until it
    // shows the new scene.
    player.travel(MAP_STATION, {25, 21});
    waitForScene(MAP_STATION);

    // The first window has a description, the second one hasn't.
    for (auto [type, npc, isShowShuoMing] : {std::tuple(352, 800500031, true), {353, 800500032, false}}) {
        // Both persons use the same window. The tag with the type and the person decides which
        // page is in it.
        UIopenManager::Open({npcWindow, 0, MenuParams::OPEN, NpcTag{type, npc}});
        // The script asks for the description in both cases, but it may appear only for the first
        // person. So the page itself must decide, not the caller.
        Script::execute("var talk = UIopenManager.getDiaog('renwu'); talk.showShuoMing({npcid: " + std::to_string(npc) +
                        "});");
        seconds(.5);
        EXPECT_EQ(isShown("npc_shuoming/label"), isShowShuoMing);
        picture("script_npc" + std::to_string(type));
        // It must be closed, as the next round opens the same key for another person and has to
        // begin with a fresh page.
        UIopenManager::closeDialog(npcWindow);
    }

    // A new row of the table of bosses appears in the list.
    Script::execute(R"(Definitions.resolveFile("{\"9\": [{\"type\": 1, \"table\": 0, \"name\": \"冰封神殿\",
            \"scene\": 10901, \"path\": \"None\", \"monster\": [500960001], \"show\": [4]}]}", "scene_boss");
        var host = new Dialog("greeting"); var page = new WorldBossMian();
        host.addChild(page); host.show(); page.setPanelInit(1);)");
    // The row was added to the table before the page was created, and the list is filled while the
    // page is built and drawn.
    seconds(.5);
    // The name stands only in the row of the script, so the list must have been filled from the
    // changed table.
    EXPECT_EQ(text("yongzhezhilu_shijie/list_boss/item0/lab_name"), "冰封神殿");
    // It looks at the direct children of the page for a visible button with this label. A hidden
    // one is allowed, because the page may create its tabs and hide those it doesn't need.
    EXPECT_TRUE(std::ranges::none_of(the("yongzhezhilu_shijie").children(), [](const auto& part) {
        auto* button = dynamic_cast<const UIButton*>(part.get());
        return button && button->visible() && button->label() == "禁地";
    })) << "this list has only one tab";
    picture("script_bosses");

    // In the automatic mode the client tells the package's class which boss it looks for next.
    constexpr int32_t temple = 10901, itsBoss = 500960001;
    // The level is changed in the record on the server, before the travel, so that the player is
    // strong enough for the scene when he arrives.
    role().record.lvl = 60;
    player.travel(temple, {25, 29});
    waitForScene(temple);
    // This turns on the automatic mode, as the button of the game would. From here on the client
    // acts by itself.
    session<HookDataControl>().hooking = true;
    // The number starts at 0 and is set by the function of the package. It has to be the boss of
    // this scene.
    until("the script knows the next boss",
          [] { return Script::getStaticFunc("MonterAutoBoss", "next").number() == itsBoss; });
}

// Scripts hear which monster the player has selected, and hear it again when the monster is hurt.
TEST_F(Scripted, ScriptsGetARecordOfTheSelectedBoss) {
    enterGame("test1", Value::object({{"package", package}}));
    // The record starts with a life of -1, which no monster has, so the waits below can't end
    // before the event has come. When the selection ends, the function gets null and puts a record
    // with a life of 0 in its place, so boss.hp can be read at any time.
    Script::execute(R"(var boss = {hp: -1}; function chosen(who) { boss = who ? who : {hp: 0}; }
        addEvent("Click_Boss", chosen);)");
    auto& figure = role().get<demo::Player>();
    // The monster stands two cells away in both directions, near enough to be seen by the client.
    demo::Monster& boss = figure.scene->spawn(minotaur, {figure.px + 2, figure.py + 2});
    // It compares the script's number with the life on the server. After a hit the server's value
    // changes at once and the script's only when the message has come, so the same function serves
    // for each wait.
    auto isLifeKnown = [&] { return Script::eval("boss.hp").number() == static_cast<double>(boss.hp); };
    until(
        "the client sees the boss", [&] { return ThingUtil::getThingById(boss.id); }, 2);
    // Selecting must be done after the client knows the monster, as it goes by the number of the
    // object.
    session<FightConfig>().selectID(boss.id);
    until("the script knows the boss", isLifeKnown, 2);
    // The name isn't sent by the test. It comes from the table of monsters.
    EXPECT_EQ(Script::eval("boss.nickname").text(), table("robot")[minotaur].s("name"));
    // The selection hasn't changed, so the event must be raised again for the hit alone.
    demo::hurt(boss, 5, demo::Hurt::Plain, figure);
    until("the script knows that the boss is hurt", isLifeKnown, 2);
    // The record is kept in `first` before null is sent, because the listener replaces the
    // variable boss.
    Script::execute("var first = boss; SendEvent('Click_Boss', null);");
    EXPECT_EQ(Script::eval("boss.hp").number(), 0) << "scripts can raise the event, too";
    // The record that a script passes back must still be usable, with the life it had.
    Script::execute("SendEvent('Click_Boss', first);");
    EXPECT_TRUE(isLifeKnown());
    // Now the life on the server is 0, and the script has to learn it while the monster is still
    // selected.
    killAll(role());
    until("the script knows that the boss is dead", isLifeKnown, 2);
}

// Scripts find the players and monsters of the scene, read their fields and change them.
TEST_F(Scripted, ScriptsUseThePlayersAndMonstersOfTheScene) {
    enterGame("test1", Value::object({{"package", package}}));
    auto& figure = role().get<demo::Player>();
    // It stands three cells to the side of the player, so its x is larger than his. An expression
    // below relies on that.
    demo::Monster& boss = figure.scene->spawn(minotaur, {figure.px + 3, figure.py});
    until(
        "the client sees the boss", [&] { return ThingUtil::getThingById(boss.id); }, 2);
    // The script looks for the monster by its kind and keeps its id. The hero is a monster that
    // exists only in the client, one cell below the player. The value of 5000000000 in the last
    // call doesn't fit into 32 bits and has to arrive complete. The call ui.removeSelf() tries to
    // remove a layer of the engine, which must go on existing.
    Script::execute(R"(var boss = ThingUtil.getMonsterByCid(500910003); var id = boss.id; var scene;
        scene = GlobalVar.thingSprite; var me = scene.player; var hero; var sign = new GameClip2D();
        hero = scene.addClientAnimal(500910003, {x: me.pathPosition.x, y: me.pathPosition.y + 1}, AnKind.C_MONSTER);
        boss.changeBody("goblin"); boss.setAction(AnConst.ATTACK, true); boss.sprite.ShowName(false);
        boss.addUiState(sign); boss.hurt(1, 5, me.otherId); boss.sprite.showVip(); boss.sprite.showjuanz();
        GlobalVar.engine.eff3d0.addChild(new Image3D()); GlobalVar.engine.ui.removeSelf();
        var lamp = new Light2D(); lamp.x = 640; lamp.distance = 200; GlobalVar.engine.light2d.addLight(lamp);
        me.infoUpdate(3, ["改名"]); me.infoUpdate(15, [5000000000, 3, 0]);)");
    // The large number plus the level 3 gives 5000000003, so no digit was lost. A part that the
    // body doesn't have gives nothing, and !nothing is true. The effect added to the layer is
    // counted, and the lamp gives 640 + 200.
    expectValues({{"ThingUtil.getThings().get(id) == boss", "true"},
                  {"boss.ClipBody == boss.body.getPart(1) && !boss.body.getPart(99)", "true"},
                  {"boss.x > me.x && !boss.isDied && boss.Action == AnConst.ATTACK", "true"},
                  {"ThingUtil.getNameById(me.otherId)", "改名"},
                  {"me.usData.weiMing + me.usData.weiMingLvl", "5000000003"},
                  {"scene.things.get(id) == boss && boss.body.contains(sign)", "true"},
                  {"GlobalVar.engine.eff3d0.numChildren + GlobalVar.engine.ui.numChildren", "1"},
                  {"me.sprite.getNameheight() > 0", "true"},
                  {"lamp.x + lamp.distance", "840"},
                  {"hero.disposed", "false"}});
    seconds(1);
    picture("script_scene");
    // A body inside itself would be a circle, so this must be an error and not an endless loop
    // when it is drawn.
    EXPECT_ANY_THROW(Script::execute("boss.body.addeffect(boss.body);"));
    // The lamp is looked up in the engine itself, not by the script.
    EXPECT_EQ(BasicEngine3D::current->light2d->lights().size(), 1u);
    // The same call is made for the hero and for the player. Only the first may have an effect.
    Script::execute("GlobalVar.engine.light2d.removeLight(lamp); scene.removeThing(hero); scene.removeThing(me);");
    EXPECT_TRUE(BasicEngine3D::current->light2d->lights().empty());
    EXPECT_EQ(Script::eval("hero.disposed && !me.disposed").text(), "true")
        << "the player's own character can't be removed";
    killAll(role());
    // It depends on the moment which of the two is seen: the monster may lie dead in the scene, or
    // may have been removed, and then its data is gone.
    until("the boss is gone or dead",
          [] { return !Script::eval("boss.anData").truthy() || Script::eval("boss.isDied").truthy(); });
}

// A script adds a plant, an item, a campfire and a pet to the scene. It also adds followers: objects of the script that
// are told about each step of a character.
TEST_F(Scripted, APackageAddsObjectsToTheScene) {
    enterGame("test1", Value::object({{"package", package}}));
    // The function near gives a record its number, its kind and a cell beside the player, so the
    // things stand in one row. A follower is any object with the two functions. The falcon is
    // added twice to the pet but must be told once, and it is removed from the player before he
    // tells his followers anything. Removing the pet from the scene ends the following. The
    // variable pet is first the record and then the figure that addPet makes of it.
    Script::execute(R"(var scene = GlobalVar.thingSprite; var me = scene.player; var heard = "";
        function near(record, id, cid, x) {
            record.id = id; record.cid = cid; record.px = me.pathPosition.x + x; record.py = me.pathPosition.y;
            return record;
        }
        var grass = scene.addPro(near(new ThingData(), 7001, 509000001, 1));
        var item = scene.addToolThing(near(new ThingData(), 7002, 4, 2));
        var fire = scene.addhuoThing(near(new ThingData(), 7003, 0, -1));
        var pet = near(new PetData(), 7004, 500910003, -2); pet.ownerId = me.otherId; pet = scene.addPet(pet);
        function moved(leader) { heard += leader.otherId + ";"; }
        function gone(leader) { heard += "gone"; }
        var falcon = {onTargetMoved: moved, onTargetGone: gone};
        pet.addFollower(falcon); pet.addFollower(falcon); me.addFollower(falcon); me.removeFollower(falcon);
        pet.notifyFollowers(); me.notifyFollowers(); scene.removeThing(pet);)");
    // One message from the pet with its number 7004, then the farewell. Nothing came from the
    // player.
    EXPECT_EQ(Script::eval("heard").text(), "7004;gone");
    // Each variable holds the object that the scene has returned, so the result of the three
    // functions is checked as well.
    for (const char* thing : {"grass", "item", "fire"})
        EXPECT_TRUE(Script::eval(std::string(thing) + ".inView").truthy()) << thing;
    // A number in place of a record has to be an error.
    EXPECT_ANY_THROW(Script::execute("scene.addPro(5);"));
    // Effects over all characters: one of an attack, which ends by itself, and one that the script removes.
    auto effectCount = [] { return std::ssize(BasicEngine3D::current->eff3d.objs()); };
    // The number is taken before the script runs, because other effects may be in the layer
    // already. All checks below compare with it.
    auto before = effectCount();
    // The blow gets a function that is called at its end, and notes whether it was given the blow
    // itself. The beam has no end: it is created, added and later removed by the script.
    Script::execute(R"(function ended(clip) { heard = clip == blow; }
        var blow = new GameClip3D(); blow.setSourcedata("player", "u1"); me.body.addclipeff(blow);
        blow.SetAction(6, true, ended);
        var beam = new TejieEff(me, new Point(50, 200)); beam.create("TJ_MaBi"); beam.added();)");
    EXPECT_EQ(effectCount(), before + 1);
    // The callback writes over the text in `heard`, which had the notes of the followers before.
    // "true" means that the argument was the very clip of the script.
    until("the animation of the attack is over", [] { return Script::eval("heard").text() == "true"; });
    Script::execute("beam.removed();");
    // No effect is left: one has ended, and the other was removed by the script.
    EXPECT_EQ(effectCount(), before);

    // A tap on a campfire opens the window that the script has set for it.
    Cell bonfire{avatar().pathPosition.x + 3, avatar().pathPosition.y};
    // The thing lies three cells beside the player, which is the cell that is tapped. The entry in
    // uicladic has to be set before the tap, because the client looks up the class when it opens
    // the window.
    Script::execute("scene.addToolThing(near(new ThingData(), 7005, 17, 3)); ScriptApp.uicladic.gouhuo = 'EmailView';");
    // The thing must be drawn in the scene before a tap can hit it.
    seconds(1);
    tapMap(bonfire);
    EXPECT_TRUE(UIopenManager::isOpen("gouhuo"));
    // The client remembers which campfire was tapped, so that a script can ask for it.
    EXPECT_EQ(Script::eval("GlobalVar.isgouhuo.id").whole(), 7005);

    // The script counts how often the player can still mine. Only the first message about it counts.
    Script::execute(
        "ScriptApp.uicladic.vipwakuang = 'EmailView'; UIopenManager.Open(new MenuParams('vipwakuang'));"
        "GlobalVar.wakuang = 1; var digs = 0; function dug() { digs++; } addEvent('r_wakuangcishu', dug);");
    // The same message is sent twice, as if the player had finished twice. The number of tries is
    // 1 before that.
    for (int dig : {1, 2}) {
        role().send(finishGathering);
        seconds(.1 * dig);
    }
    // The first message takes the number from 1 to 0 and raises the event. The second finds no try
    // left: it neither goes below 0 nor raises the event again.
    EXPECT_EQ(Script::eval("digs + '' + GlobalVar.wakuang").text(), "10");
}

// A script sets a goal for the player. He doesn't walk there before the script calls exechangpos().
TEST_F(Scripted, APackageLeadsThePlayerToAGoal) {
    enterGame("test1", Value::object({{"package", package}}));
    // A copy of the cell, since the position changes when he walks.
    Cell from = avatar().pathPosition;
    // The goal is in the present scene, two cells to the right, and thingId 0 means that no figure
    // is looked for there. Setting lastMoveAuto only stores the goal.
    Script::execute(R"(var me = GlobalVar.player; var goal = new AutoRouteVO(); goal.sceneId = UserData.currSceneId;
        goal.thingId = 0; goal.cell = {x: me.pathPosition.x + 2, y: me.pathPosition.y}; me.lastMoveAuto = goal;)");
    // Long enough to walk two cells, so a figure that started at once would be found elsewhere.
    seconds(1);
    EXPECT_EQ(avatar().pathPosition, from);
    Script::execute("me.exechangpos();");
    // The goal is cleared on arrival, which is the sign that the walk is over.
    until("the player has reached the goal", [] { return !Script::eval("me.lastMoveAuto").truthy(); });
    EXPECT_EQ(avatar().pathPosition, (Cell{from.x + 2, from.y}));
}

// The client calls certain functions of a package before it applies its own rules. The package can decide instead of
// the client, and can call the client's functions for that.
TEST_F(Scripted, APackageChangesRulesOfTheGame) {
    // canAttack asks the client's rule in FightControl, although that function itself asks the
    // package. The inner call must therefore use the client's own rule, or the two would call each
    // other without end. Where the client says yes, the package returns -1, which forbids the
    // attack. fightUpDate returns true only for kind 7 with the value 5, and thereby takes this
    // one message away from the client. setThingName does the same for the name of the player.
    writeFile(package + "/assets/script/AnimalScript.as", R"(class AnimalScript {
        public var fallen = 0;
        public function canAttack(target, skill, safety, prompt) { return FightControl.canAttack(target) ? -1 : 0; }
        public function fightUpDate(id, kind, values) { return kind == 7 && values[0] == 5; }
        public function AnimalDied(who) { fallen++; }
        public function setThingName(thing) { return thing == GlobalVar.player; }
    })");
    // checkNpc returns true, so the client has nothing left to do for the person. canPickType
    // combines both rules: the client's own one must agree, and item 4 is excluded in addition.
    // The other functions only note that they were called, and with what.
    writeFile(package + "/assets/script/ScriptViewUtil.as", R"(class ScriptViewUtil {
        public var met = 0; public var built = 0; public var tab = "";
        public function checkNpc(type, isTask, npc) { met = npc; return true; }
        public function addMainOther() { built++; }
        public function TabClick(page, index, tabs) { tab = tabs.parent.name + index; }
        public function canPickType(cid) { return cid != 4 && ThingPickControl.canPickType(cid); }
    })");
    // It gives an answer for a single case, the second tab of the friends. For all others it
    // returns nothing, and then the client's rule counts.
    writeFile(package + "/assets/script/SystemOpen.as", R"(class SystemOpen {
        public function PageOpen(key, tab, prompt) { if (key + tab == "haoyou1") return false; }
    })");
    enterGame("test1", Value::object({{"package", package}}));
    auto& figure = role().get<demo::Player>();
    demo::Monster& wolf = figure.scene->spawn(minotaur, {figure.px + 3, figure.py});
    until(
        "the client sees the monster", [&] { return ThingUtil::getThingById(wolf.id); }, 2);
    Script::execute("var wolf = ThingUtil.getMonsterByCid(500910003);");
    // The client would allow the attack on a monster, and the package turns this into a refusal.
    EXPECT_EQ(Script::eval("FightControl.canAttack(wolf)").text(), "false");
    // The first value is left to the client, and the second is handled by the package. The server
    // sends them in this order, so a client that ignored the package would end with 5.
    for (int32_t crime : {3, 5}) role().send(valuesChanged, myself().id, 7, crime);
    killAll(role());
    // The death is sent after the two values. When it has arrived, they have been handled, too,
    // and the next check isn't too early.
    until("the script knows that the monster is dead",
          [] { return Script::eval("ScriptApp.getInstanceScript('AnimalScript').fallen").number() > 0; });
    EXPECT_EQ(myself().crime, 3) << "the package has handled the other message";
    EXPECT_EQ(avatar().sprite.getNameheight(), 0) << "the package shows the name itself";
    constexpr int32_t elder = 800500001;
    // Taken before the tap. A window that the tap opened would make the number larger.
    size_t before = openWindows().size();
    Hooks::checkNpc(elder);
    EXPECT_EQ(Script::eval("ScriptApp.getInstanceScript('ScriptViewUtil').met").number(), elder);
    EXPECT_EQ(openWindows().size(), before) << "the package has handled the tap on this person";
    // The allowed tab comes first and the refused one second. So the last tab that the package has
    // heard of must remain 2.
    for (int tab : {2, 1}) UIopenManager::Open({friendsWindow, tab, MenuParams::OPEN});
    frames(2);
    // It counts how often the client has built the other main buttons, which is once for a login.
    EXPECT_EQ(Script::eval("ScriptApp.getInstanceScript('ScriptViewUtil').built").number(), 1);
    EXPECT_EQ(Script::eval("ScriptApp.getInstanceScript('ScriptViewUtil').tab").text(), "haoyou2");
    // Item 1 passes both rules. Item 4 fails because of the package.
    EXPECT_TRUE(ThingPickControl::canPickType(1) && !ThingPickControl::canPickType(4));
}

// A script searches the auction house, sells items by the windows of the game, and asks a question with a timeout.
TEST_F(Scripted, APackageSearchesSellsAndAsksByWindowsOfTheGame) {
    enterGame("test1", Value::object({{"package", package}}));
    // Given on the server, to pay for what is bought below.
    role().get<demo::Bag>().give(ingot, 800);
    open(auctionWindow);
    // The first list of goods must have arrived, so that the search has something to replace.
    seconds(1);
    Script::execute("SendEvent('s_paimaibyname', '精铁');");
    // It waits for both: the item that was looked for is there, and another one that the full list
    // has is gone.
    until("the auction house shows the found items", [] { return isToldOf("精铁") && !isToldOf("回城卷轴"); });
    UIopenManager::closeDialog(auctionWindow);
    // Read by position from the goods that can be sold: the group 3 and its first entry.
    EXPECT_EQ(Script::eval("ShieldDataControl.ShangListCnt[3][0].cid").number(), 101100001);
    open(dungeonsWindow);
    EXPECT_EQ(Script::eval("ScriptApp.getInstanceScript('RichangGeRenFubenView').list_tu.array[0].id").number(), 20300);
    UIopenManager::closeDialog(dungeonsWindow);

    // The window of the mall sells an item of the script.
    Script::execute(R"(var told = ""; function bought(cid, count) { told += cid + "x" + count; }
        function no() { told += "no"; }
        var ware = new ShopVo(); ware.cid = 4; ware.money = 5; ware.MoneyType = 1; ware.cnt = 9; ware.conts = 3;
        ShangChengBuy._instance.setShop(ware, new Handler(bought));)");
    // The window for the purchase needs some frames before its button can be tapped.
    seconds(1);
    tap(buyButton);
    // The purchase is confirmed in a question of its own. Only then is the script's handler
    // called.
    confirm();
    // Item 4 and the amount 3, which the script had put into the field conts. The handler gets
    // both as arguments.
    EXPECT_EQ(Script::eval("told").text(), "4x3");

    // The window of a trader also sells an item of the script. It asks the player first. Before he has answered, the
    // script shows another item in this window, so the answer doesn't count.
    Script::execute("ware.cid = 104501111; ware.type = 7; ware.money = 300; ShopBuyView.showData(ware);");
    // The item is shown now, and the tap on the button below begins its sale.
    seconds(1);
    tap(confirmPurchaseButton);
    // The same record is changed and shown again while the sale of the first item isn't finished.
    Script::execute("ware.cid = 210200001; ShopBuyView.showData(ware);");
    seconds(1);
    EXPECT_TRUE(isShown(purchaseWindow)) << "the answer was for another item";
    // Now the first item is shown once more and stays in the window until the end, so this sale
    // goes through.
    Script::execute("ware.cid = 104501111; ShopBuyView.showData(ware);");
    seconds(1);
    tap(confirmPurchaseButton);
    // The window closes itself after a sale, so its absence tells that the item was sold.
    until("the item is sold", [&] { return !isShown(purchaseWindow); });

    // A question that isn't answered in time, or is closed, counts as refused.
    Script::execute("TradingTimer.alertText('?', null, '', '', new Handler(no)); TradingTimer.daojishiText(1);");
    // The countdown was set to one second and nobody answers. The handler for "no" then adds its
    // word to the text from the purchase.
    until("the question is refused after its time", [] { return Script::eval("told").text() == "4x3no"; });
    // The first question is over, so the handler can be called only by this one. close() has to
    // call it at once, as the next line doesn't wait.
    Script::execute("TradingTimer.alertText('?', null, '', '', new Handler(no)); TradingTimer.close();");
    EXPECT_EQ(Script::eval("told").text(), "4x3nono");
}

// A window of the package for rings consists of parts of the game's windows.
TEST_F(Scripted, APackageUsesPartsOfWindowsInItsOwnWindow) {
    // The function put places a part, adds it to the window and returns it, so the constructor can
    // keep it in a field. The parts get their data in different ways: by a list, by a function or
    // by dataSource. In the goal, progress and amount are both 3, so it is reached and its button
    // can be used.
    writeFile(package + "/assets/script/Rings.as", R"(class Rings extends Dialog {
        var recipes; var cell; var closed; var goal; var stars; var level;
        function Rings() {
            super("greeting");
            recipes = put(new TejieHechengView(), -430, -250);
            recipes.vip_list.array = [{id: 105000101}, {id: 10005}];
            cell = put(new TejieChangeBtn(), 500, -250);
            cell.changeImg(105000101);
            closed = put(new TejieClosedView(), -430, 260);
            closed.setDescribe(10005);
            goal = put(new TeJieXinJiHuoItem(), 0, 260);
            goal.dataSource = {id: 1, child_id: 2, state: 1, over: true, desc: "累计登录", progress: 3, amount: 3,
                               awardNum: [10]};
            stars = put(new BossXingScript(), 0, 0);
            stars.changeXing(4, btn_ok);
            level = put(new MonsterXingScript(), 20, 20);
            level.setlvlstr(3);
        }
        function put(part, x, y) { part.x = x; part.y = y; addChild(part); return part; }
    })");
    enterGame("test1", Value::object({{"package", package}}));
    // The recipes must be in the table before the window is created, since its constructor already
    // fills the list with rings.
    Script::execute(R"(Definitions.resolveFile(
            "{\"1001\": {\"105000102\": {\"item_id\": [210207001], \"amount\": [2], \"copper\": 100}}}", "foundry");
        var rings = new Rings(); rings.show(); var claimed = "";
        function claims(id, child) { claimed = id + "," + child; } addEvent("S_receiveAchieventAward", claims);)");
    // The button belongs to the part for the goal. The script has added that part to the window,
    // so its path starts with "greeting".
    waitFor("greeting/but_kjh");
    seconds(1);
    picture("script_parts");
    EXPECT_EQ(Script::eval("rings.closed.lab_ms.text").text(), "激活后攻击提高");
    // The second row is the ring 10005. The record has only this number, and the name is looked up
    // by the row.
    EXPECT_EQ(Script::eval("rings.recipes.vip_list.getCell(1).lab_name.text").text(), "战神特戒");
    tap("greeting/but_kjh");
    // The event carries the number of the goal and of its child, 1 and 2, as the script had set
    // them in the record.
    EXPECT_EQ(Script::eval("claimed").text(), "1,2");
}

// Scripts can open each window at any time, also late in the game.
TEST_F(Scripted, EachWindowCanBeCreatedInTheMiddleOfTheGame) {
    enterGame();
    // The player is raised first, so that windows for later parts of the game find a suitable
    // character.
    grow(role(), 60);
    seconds(1);
    // runScript creates the window by its name without opening it. A window that relied on the
    // state at the login would fail here.
    for (size_t i = 0; i < screens().size(); ++i) EXPECT_TRUE(runScript(screens()[i].name)) << screens()[i].name;
}

// A script can put more rows into a list than the game has data for. Taps on them must not fail.
TEST_F(Scripted, RowsThatAPackageAddsCanBeTapped) {
    enterGame();
    grow(role(), 60);
    // Each pair is a window and the name of the list in it. The first one is written with its
    // type, so that the second can be given by braces alone.
    for (auto [window, list] : {std::pair(mailWindow, "list_weizhi1"), {"shoucang", "btnbox"}}) {
        open(window);
        seconds(.5);
        // The first record is repeated until there are eight rows. They are all the same object,
        // which the list must bear as well.
        Script::execute("var list = UIopenManager.getInstance().getDiaog(\"" + std::string(window) + "\")." + list +
                        "; var row = list.array[0]; list.array = [row, row, row, row, row, row, row, row];");
        // The last of the eight rows, far behind the data that the game has.
        Script::execute("list.selectedIndex = 7;");
        // A failure while the row was chosen could have closed the window.
        EXPECT_TRUE(UIopenManager::isOpen(window));
        Script::execute("var before = list.length; list.addItem(row); list.deleteItem(0); list.deleteItem(0);");
        // One row was added and two were deleted, so the list is shorter by 1.
        EXPECT_EQ(Script::eval("before - list.length").text(), "1");
    }

    // A script can also add rows to the list of bosses and to the goals of an activity.
    open(bossesWindow, 2);
    seconds(.5);
    // The list is used from C++ here, while the row comes from a script.
    auto& bosses = the<List>("yongzhezhilu_xiyou/list_boss");
    // The record belongs to another group of bosses than the one that is shown, so the page can't
    // know it from its own list. toValue turns the object of the script into the form that the
    // list takes.
    Value another = toValue(Script::eval("BossTiaoZhanMangeS.getShowDic('jingdian')[2][0]"));
    bosses.array(std::vector{another});
    // Choosing the row shows the boss in the page, which is checked by his name.
    bosses.choose(0);
    std::string name = table("robot")[another.i("id")].s("name");
    // The label must begin with the name. An empty name would be found at position 0 of any text,
    // so "?" is searched for in its place and the check fails.
    EXPECT_EQ(text("yongzhezhilu_xiyou/lab_name").find(name.empty() ? "?" : name), 0);
    constexpr int32_t recharges = 1008;
    // The tag chooses the activity, while the tab in the parameters stays 0.
    UIopenManager::Open({activitiesWindow, 0, MenuParams::OPEN, ActivityTag{recharges}});
    seconds(.5);
    // The two goals are swapped by a new list made of the old records. The page has to accept its
    // own records in another order.
    Script::execute(
        "var goals = UIopenManager.getInstance().getDiaog('fuli').page.getChildAt(0).list_dj;"
        "goals.array = [goals.array[1], goals.array[0]];");
    EXPECT_EQ(Script::eval("goals.length + goals.array[0].panel").text(), "2");
}

// Parts of the game's windows that scripts create by name and fill themselves.
TEST_F(Scripted, PartsOfWindowsAreCreatedByTheirNames) {
    enterGame();
    grow(role(), 60);
    seconds(1);
    // Each entry is a small program: create the part, run `script` on it, then compare an
    // expression. The members are std::string so that they can be joined with the text around
    // them.
    struct Part {
        std::string name, script, expression, expected;  // the script fills the part
    };
    // The parts are filled in the ways that scripts know: by fields, by functions or by
    // dataSource. Where a text depends on a table or on the time, the expression asks only for
    // something certain, such as a beginning, a length above 0 or a word in the text. The row of
    // LuYinTiShiView shows the part and removes it again, and then it must have no parent.
    const Part parts[] = {
        {"BaoShiItem", "part.part = 3; part.setDataSour({data: MoreUtil.getVobycid(301000001)})", "lab_1.text", "1级"},
        {"NewBaoShiBagView", "part.setData(3, new BaoShiItem())", "lab_wxq.text", "尚未镶嵌"},
        {"NewBaoShiShuXingView", "part.showAllPro([{name: '攻击:', value: '5'}])", "shuxing.numChildren", "1"},
        {"DupTaskView", "part.showId(20300)", "lab_name.text == new DupVo(20300).name", "true"},
        {"FengMoTask", "part.init(20900); part.initListener(); part.upDateExp(5, 0, 3)", "jindu_text.text.substr(0, 2)",
         "3/"},
        {"HselectItem",
         "part.setData({id: 5, name: '云', state: 3, faction: 1, lvl: 9, gongxian: 0, zhanli: 0, scid: 0, line: 1, "
         "vips: 0, sex: 1, offLineTime: 0})",
         "list_shenqing.array.length > 0", "true"},
        {"PickHeroView", "part.selectSkill(462000031); part.selectSkill(462000021)", "lab_hd.text", "100"},
        {"ShopClothView",
         "part.setListData([ItemDataManager.getShopVo(210200010)]); part.cleaAll(); "
         "part.updateShopItemCnt(ItemDataManager.getShopVo(210200010))",
         "shop_listy.array.length", "1"},
        {"paiHangBangView", "part.returnmy({index: 3, id: 5, name: '', faction: 1, value: 0})",
         "lab_paiming.text.indexOf('3') >= 0", "true"},
        {"HjiluItem", "part.dataSource = {desc: '加入行会', time: 0}", "lab_1.text.indexOf('加入行会') > 0", "true"},
        {"ListItem1", "part.dataSource = {cid: 105000101, source: ''}", "lab_num.text.length > 0", "true"},
        {"LunHuiLevelPanel", "part.selectView(1); part.upLevelData(3)", "getChildAt(1).visible", "true"},
        {"LuYinTiShiView", "part.show(); part.removeSelf()", "parent == null", "true"},
        {"MSkillItem3D", "part.changeSkillvo(MoreUtil.getVobycid(210200001))", "getSkillid()", "210200001"},
        {"NewHeCheng_1", "part.setData(HeChengGan.baghechenrr[0].kinds[0])", "list_hecheng.array.length > 0", "true"},
        {"NpcPelMarBaoZhuList", "part.setData(210200001)", "lab_gj.text", "金创药"},
        {"PartForgeProView", "part.setData(3, 2)", "lab_xiaohao.text.indexOf('/') > 0", "true"},
        {"ShenBingJie", "part.setData({id: 1, xlvl: 1, jlvl: 1}, 1)", "lab_jnmc.text", "1阶：破军"},
        {"ShenBingXing", "part.setData({id: 1, xlvl: 1, jlvl: 1}, 1)", "lab_xiaohao.text", "神兵碎片"},
        {"ShenZhuangSuitTips", "part.setIndex(0)", "numChildren > 1", "true"},
        {"ShopBangyuanView", "part.setListArr([ItemDataManager.getShopVo(210200010)])", "list_shang.array.length", "1"},
        {"SkillSetView", "part.setListArr()", "list_wp.array.length > 0", "true"},
        {"TipQiLingTeXiao", "part.setJieLvl(0)", "st.text", "启灵"},
        {"tequanItem", "part.dataSource = {index: 2}", "lab_dj.text", "特权2级"},
        {"TianFuZuoItem", "part.selectView(1); part.upLevelData(3); part.setJipinData(1)", "getChildAt(1).visible",
         "true"},
        {"User_bw", "part.init(true); part.setUsData(null)", "numChildren > 8", "true"},
        {"XingChenPro1View", "part.setData({id: 103910101}, 0)", "lab_name.text", "青龙星"},
        {"ZbChuanshu2", "part.dataSource = {part: 3, value: 5}", "lab_name.text.length > 0", "true"},
    };
    for (const Part& part : parts) {
        // The variable part is declared again for each entry. The script in the entry uses it by
        // this name, while the expression gets "part." put in front of it.
        Script::execute("var part = runScript('" + part.name + "'); " + part.script + ";");
        EXPECT_EQ(Script::eval("part." + part.expression).text(), part.expected) << part.name;
    }
}

// A script uses slots for items, a list with pages, and the menu that players open for another player.
TEST_F(Scripted, APackageUsesSlotsPagesAndTheMenuOfAPlayer) {
    enterGame("test1", Value::object({{"package", package}}));
    // The slot takes its place from a picture that is in the window already, hence its x of 20.
    // The record of the worn item gets values that a player's own item would have. Four potions in
    // pages of three by one need two pages. The pager shows two of three texts on a page. The menu
    // is filled only when the button is tapped: it gets the other player as its tag, and a list
    // with a single entry.
    Script::execute(R"(
        var window = new Dialog("greeting"); window.show(); var heard = "";
        function turned(page) { heard += "page" + page; }
        var potion = MoreUtil.getVobycid(210200001);
        var place = new Image("png.comp.gezi_60"); place.x = 20; window.addChild(place);
        var slot = new Itembox(place, 0, 0, false); slot._itemFrom = "shangcheng"; slot.data = potion;
        var theirs = MoreUtil.getVobycid(101100001); theirs.jianding = 2; theirs.chongzhu = [{part: 2, value: 7}];
        var worn = new Basebox(); worn.data = theirs;
        var pages = new TweenItemPanel("chat", 3, 1, 4, 4, "png.comp.gezi_beibao1", true);
        pages.setData([potion, potion, potion, potion]); pages.selectedButIndex = 1;
        var pager = new PageUIControl(new Button("", "<"), new Button("", ">"), new Label(), 2, turned);
        pager.setData(["a", "b", "c"]); pager.setIndex(2);
        function offers() {
            var menu = MobileOtherView.thisView; menu.tag = {id: 5, name: "她"};
            menu.arr = [UserGNControl.COPYname]; menu.show();
        }
        window.btn_ok.clickHandler = offers;)");
    // The window and its button must be there before the menu can be opened from it.
    waitFor(scriptButton);
    seconds(1);
    // The slot has moved to the place of the picture and is still an Itembox for the operator
    // `is`, although it was given a picture in its constructor.
    EXPECT_EQ(Script::eval("slot._itemFrom + slot.isShowCounts + slot.x + (slot is Itembox)").text(),
              "shangchengtrue20true");
    EXPECT_EQ(Script::eval("worn.data.jianding + '' + worn.data.chongzhu[0].value").text(), "27");
    // The second page is chosen, it has one potion, and the panel has four in all.
    EXPECT_EQ(Script::eval("pages.selectedButIndex + '' + pages.getUserLen() + pages.getData().length").text(), "114");
    // The handler is told 1 for the second page, there are 2 pages, and the last one holds "c"
    // alone.
    EXPECT_EQ(Script::eval("heard + pager.maxIndex() + pager.getcurrArr()[0]").text(), "page12c");
    // This opens the menu for the other player, and the next tap chooses its single entry.
    tap(scriptButton);
    tap(firstMenuEntry);
    // The name comes from the tag of the menu, so the entry has worked on the right player.
    EXPECT_EQ(Script::eval("UserGNControl.Coypname").text(), "她");
}

// Wrong arguments must be an error. If they counted as 0, they could open a chest or sell a sword.
TEST_F(Scripted, WrongArgumentsOfAScriptAreRefused) {
    enterGame("test1", Value::object({{"package", package}}));
    // The mistakes are of several kinds: a record where single values belong, no arguments at all,
    // numbers where something else is needed, a word where a number is needed, and a list in place
    // of a number. The error must come before a command is sent.
    for (const char* mistake :
         {R"(SendEvent("send_hdawarddata", {hid: 1003, row: 2}))", R"(SendEvent("send_hdawarddata"))",
          R"(SendEvent("send_xunzhao_award", 1, 2, 0))", R"(SendEvent("s_useitem", "sword", 1))",
          R"(SendEvent("s_xinfenjiedata", 5))", R"(SendEvent("sendlvlaward", [1, 2]))"})
        EXPECT_THROW(Script::execute(std::string(mistake) + ";"), ScriptError) << mistake;
}

// Calls everything that scripts can use: without arguments, with numbers, and with null. A call may end with a script
// error, but it must not cause an error in the log, and must not cost the player anything.
struct Offered : Scripted {
    // These would end the session in the middle of a test, and everything called after them would
    // run without a player.
    static constexpr std::string_view logouts[] = {"restGame", "enterline", "TamselUtil.logOut"};  // not called

    // Prepares the player for calls that might cost something. The base must be set up before the
    // game can be entered.
    void SetUp() override {
        Scripted::SetUp();
        enterGame("test1", Value::object({{"package", package}}));
        constexpr int32_t voucher = 2;
        // He gets a lot of each kind of money. With an empty purse a purchase would be refused,
        // and the test couldn't see that a call tries to pay.
        for (int32_t money : {ingot, voucher, coin}) role().get<demo::Bag>().give(money, 100000);
        // The counts are read from the client, so the gifts must have arrived there. If they came
        // later, they could hide a loss.
        seconds(2);
        // The log may contain these messages because of the strange arguments.
        mayLog("nobody answers");
        // A permitted text holds for the rest of the test. It may be a part of the line in the
        // log.
        mayLog("没有被处理");  // "isn't handled": old commands, and answers for closed windows
        mayLog("no picture");
        mayLog("loadererror");
        // The arguments 6 and 1 are numbers that some tables and texts don't have.
        mayLog("there is no text");  // for unknown numbers
        mayLog(connectionError);
    }
    // The player's money and the number of his items
    static auto possessions() {
        // The items in the bag and those on the body are added, so putting one on or taking it off
        // doesn't look like a loss. The tuple has the kinds of money first. Two tuples are
        // compared from the left, and the first value that differs decides.
        constexpr int32_t voucher = 2;
        const auto& bag = session<ItemDataManager>();
        return std::tuple(count(ingot), count(voucher), count(coin), bag.userItemNum() + bag.getBodyitem().size());
    }
    // Makes a call with different arguments.
    void tryCall(const std::string& name, const auto& call) {
        // For these names a loss is what the call is for. They are excused only from the check of
        // the possessions. The log has to stay without errors for them as well.
        constexpr std::string_view purchases[] = {"s_buyRichangnum",     "s_choujiang",
                                                  "s_creathanghui",      "s_zhangling_buytime",
                                                  "send_yunhaoli_award", "ActivityControlS.sendDuobaoAward"};
        // The three sets stand for too few arguments, plain numbers, and null where a value is
        // expected. The number 6 comes first in two of them, so that a call gets past its first
        // argument and the second one is tried, too.
        for (const ScriptArgs& values : {ScriptArgs(), ScriptArgs(6, 1), ScriptArgs(6, nullptr)}) {
            // Read anew for each set, so a loss is counted for the call that has caused it.
            auto before = possessions();
            try {
                // A script error is a proper answer to such arguments. Any other exception isn't
                // caught here and makes the test fail.
                call(values);
            } catch (const ScriptError&) {}
            // Some effects come only with the next frames, such as a window that is drawn or a
            // command that is sent.
            frames(2);
            // It notes the failure and goes on with the other arguments.
            if (possessions() < before && !has(purchases, name)) ADD_FAILURE() << name << " costs something";
            // FAIL leaves this function, so the other sets are skipped for this name, but the
            // caller goes on with the next one. The number of values tells which set it was.
            if (!isLogClean()) FAIL() << name << " with " << values.size() << " values";
        }
    }
};

TEST_F(Offered, AllEventsCanBeRaised) {
    // One function and one counter serve for all events. It takes no arguments, so it can be
    // called with whatever an event carries.
    Script::execute("var heard = 0; function hears() { heard++; }");
    // Each entry has the name of an event and a function that raises it with arguments from a
    // script.
    for (const auto& [name, event] : ScriptEvents::all()) {
        if (has(logouts, name)) continue;
        // With a listener the arguments have to be handed to the script as well. Without one,
        // raising the event would test only the half of the client.
        Script::execute("addEvent(\"" + std::string(name) + "\", hears);");
        tryCall(std::string(name), event.raise);
    }
    // An event counts each time when its arguments were accepted and it was raised, so up to three
    // times. The bound shows that the calls have really reached the listeners and weren't all
    // refused.
    EXPECT_GT(Script::eval("heard").number(), 900);
}

// Links, notices and packages can open a window at a tab that the window doesn't have. They can also send a message to
// a channel that has no tab in the chat.
TEST_F(Scripted, UnknownTabsAndChannelsCauseNoError) {
    enterGrown(70);
    // One number below the first tab and one far behind the last.
    for (int tab : {-1, 99})
        for (const PanelKey& panel : panels()) {
            // The number goes to the window as it is. The window has to cope with it and may
            // choose another tab.
            UIopenManager::Open({std::string(panel.key), tab, MenuParams::OPEN});
            frames(2);
            // Each window is tried alone, so one that stays open can't hide a failure of the next.
            App::dialog->closeAll();
        }
    constexpr int32_t voiceChannel = 8;
    // The first event stands for a line that comes in and the second for one that is sent. Both
    // must bear a type without a tab.
    for (const auto& event : {Events::addchat, Events::startSendChat})
        SendEvent(event, ChatObjVO{.type = voiceChannel, .cont = "你好", .sendName = "云中剑"});
    // The window is opened after the two lines, so it also has to build its content with them in
    // the history.
    open(chatWindow);
    waitFor(chatWindow);
    // The line belongs to no tab and may not appear in one that is meant for other channels.
    EXPECT_FALSE(isSaid(the(chatWindow), "你好"));
}

// Scripts can use thousands of functions, so each of four tests calls a part of them.
struct OfferedClasses : Offered, testing::WithParamInterface<size_t> {
    // The number of tests that share the work. It is used both to divide the classes and to create
    // the tests, so both change together.
    static constexpr size_t shares = 4;
};
// Runs once for each share. A class is tested as a whole in one share, with its functions in their
// order.
TEST_P(OfferedClasses, Work) {
    // These additions hold for static functions, which write more to the log when they get strange
    // arguments.
    for (const char* said : {"[warn]", "[error]", "][]", "no class is called"}) mayLog(said);
    size_t index = 0;
    for (const auto& [className, functions] : ScriptOffers::statics()) {
        // Counts the classes and picks every fourth: share 1 takes the classes 1, 5, 9 and so on.
        // The index grows in the condition itself, so it also counts the classes that are skipped.
        // The shares fit together because each run goes through the same order.
        if (index++ % shares != GetParam()) continue;
        for (const auto& [name, function] : functions) {
            // The list of logouts and the list of purchases name functions in this form, with the
            // class in front.
            std::string fullName = className + "." + name;
            if (!has(logouts, fullName)) tryCall(fullName, function.call);
        }
    }
}
// Range leaves out its end, so the parameters are 0, 1, 2 and 3, which are all the remainders that
// can occur.
INSTANTIATE_TEST_SUITE_P(Share, OfferedClasses, testing::Range<size_t>(0, OfferedClasses::shares));

// Calls the functions and reads and writes the fields of all objects: in the scene, in windows and in the session.
TEST_F(Offered, AllMembersOfObjectsCanBeUsed) {
    // The references are weak, because calls can remove things and close windows. The test must
    // neither keep them alive nor use them when they are gone.
    std::vector<std::weak_ptr<Owner>> objects;
    // The things of the scene come first, so a function that both a thing and a window have is
    // tried on the thing.
    session<ThingSprite>().eachThing([&](Thing& thing) { objects.push_back(thing.shared_from_this()); });
    // getInstanceScript gives the instance for this session and creates the window if needed,
    // without opening it.
    for (const PanelKey& panel : panels())
        objects.push_back(session().getInstanceScript(panel.view.name)->shared_from_this());
    // Some names stand for groups of static functions with no class behind them. Only those that
    // findClass knows can have an instance.
    for (const auto& [className, statics] : ScriptOffers::statics())
        if (findClass(className)) objects.push_back(session().getInstanceScript(className)->shared_from_this());

    // Reads each field from all objects that have it, and also from the parts of the windows. This is quick.
    auto objectsAndParts = objects;
    // It goes through the first list and appends to the copy. Appending to the list that is being
    // read would make its iterators invalid. Only the direct children of windows are added.
    for (const auto& reference : objects)
        if (auto* window = dynamic_cast<UIBase3D*>(reference.lock().get()))
            objectsAndParts.insert(objectsAndParts.end(), window->children().begin(), window->children().end());
    // It reads without arguments, which can't cost anything, so tryCall with its frames isn't
    // needed.
    for (const auto& [name, member] : ScriptOffers::members(ScriptOffers::Read))
        for (const auto& reference : objectsAndParts) {
            // The object is held as long as it is being read.
            auto object = reference.lock();
            // A name can belong to several classes. fits tells whether this object has the field.
            if (!object || !member.fits(*object)) continue;
            try {
                // A script error is accepted, as a field may be unreadable in this state. Another
                // exception is reported with the name of the field, and the loop goes on.
                member.call(*object, {});
            } catch (const ScriptError&) {
            } catch (const std::exception& failure) { ADD_FAILURE() << name << ": " << failure.what(); }
        }

    // Now each field is read and written, and each function called, with different arguments. This takes longer, so
    // only the first object is used that has the field or the function.
    size_t tried = 0;
    // Calling comes last, since functions change more than fields do and may remove objects that
    // the other two rounds still need.
    for (auto use : {ScriptOffers::Read, ScriptOffers::Written, ScriptOffers::Called})
        for (const auto& [name, member] : ScriptOffers::members(use)) {
            // It looks for the first object that still exists and has this member. The search is
            // made again for each member, because earlier calls may have removed the object that
            // was found before.
            auto owner = std::ranges::find_if(objects, [&](const auto& reference) {
                auto object = reference.lock();
                return object && member.fits(*object);
            });
            // The object may have gone, or the test has none of this class. Such a member isn't
            // counted as tried.
            if (owner == objects.end()) continue;
            ++tried;
            // The object is locked again for each set of arguments, as the call with the first set
            // may already have removed it. Then the remaining calls do nothing.
            tryCall(std::string(name), [&](const ScriptArgs& values) {
                if (auto object = owner->lock()) member.call(*object, values);
            });
        }
    // It guards against a test that passes because it found hardly any objects.
    EXPECT_GT(tried, 500);
}

// A shop that sells the game as an app can have its own login. Here the login is a script of the shop.
TEST_F(Scripted, AScriptOfAShopLogsThePlayerIn) {
    // The raw string needs a delimiter of its own, x, since the text contains a bracket followed
    // by a quotation mark, which would end a plain one. The bracket in the text is a place for the
    // userId that the script reports after the login.
    writeFile(package + "/seller/aneconfig.txt", R"x({"userid": "(aneobj.userId)"})x");
    // The client gives the constructor an object by which the script reports back. It then calls
    // init and login, and the script answers each by status with a code and data: first that a
    // floating button exists, then who the player is. exit is called when the player wants to
    // leave the game.
    writeFile(package + "/seller/script/SDKMain.as", R"(class SDKMain {
        static var told = "";
        var game;
        function SDKMain(known) { game = known; }
        function init() { told += game.folder; game.status(PayEvents.PAY_INIT, {code: 1, hasFloat: true}); }
        function login() { game.status("PayLogin", {code: 1, userId: "plugged"}); }
        function getSDK() { return this; }
        function exit() { told += " asked"; }
    })");
    start(Value::object({{"package", package}}));
    // The name is the folder in the package, where both files of the shop lie. The variable is
    // static, and the end of the test has to empty it again.
    Application::modules = {"seller"};
    // The page for the account is never filled in. The next page that the test sees is the one of
    // the servers, because the script has logged the player in.
    waitFor(serverPage);
    tap(enterServerButton);
    waitFor(chooseCharacterWindow);
    // The server knows the account by the name that the script has given, and the player is
    // connected with it.
    EXPECT_TRUE(server->accounts["plugged"].gate);
    // It was set by hasFloat in the script's answer to init.
    EXPECT_TRUE(GlobalConfig::isHasFlaot);
    // The key for going back asks the script first. The script only notes this and doesn't end the
    // game.
    press(Key::Back);
    // The first word is the folder of the module as the script sees it, noted in init. The second
    // comes from the key.
    EXPECT_EQ(Script::getStaticFunc("SDKMain", "told").text(), "seller asked");
    // Without this, the next test in the same process would also try to log in by the shop.
    Application::modules.clear();
}

}  // namespace
