#include "Bag.h"
#include "combat/attackRules.h"
#include "Deeds.h"
#include "features/chat/events.h"
#include "features/chat/messages.h"
#include "features/guild/events.h"
#include "features/guild/messages.h"
#include "features/guild/window/events.h"
#include "features/social/friends/events.h"
#include "features/social/friends/FriendDataControl.h"
#include "features/social/team/events.h"
#include "gamedata/ChatObjVO.h"
#include "gamedata/ItemConst.h"
#include "gamedata/Scenes.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "Guilds.h"
#include "log.h"
#include "login/messages.h"
#include "Mailbox.h"
#include "net/MainConnection.h"
#include "Play.h"
#include "Scene.h"
#include "screens/hooks.h"
#include "screens/widgets/events.h"
#include "velm/CheckBox.h"
#include "velm/List.h"
#include "velm/StageObj.h"
#include "velm/UIButton.h"
#include "world/entities/ThingUtil.h"
#include "world/map/events.h"
#include "world/notices/events.h"
#include "world/replication/messages.h"

namespace {

// Another player, of whom only the commands are seen.
struct Partner : Owner {
    std::shared_ptr<MainConnection> gate = make<MainConnection>();
    std::shared_ptr<Connection> chat = make<Connection>();
    int64_t id = 0;
    ChatEnterGame entry;
    std::string heard;  // what the player read last in the chat

    Partner() {
        gate->connected.add(then([] {}));
        gate->connectError.add(then([](int32_t) {}));
    }
    void enterChat(const demo::Server& server) {
        addEvent(Events::MobileZhuKongChat, [this](const ChatObjVO& line) { heard = line.cont; });
        const PlayerRecord& own = server.accounts.findRole(id)->record;
        entry = {id, own.lvl, own.sceneId, own.px, own.py, own.gender, own.faction, own.nickname, "", ""};
        chat->connected.add(then([this] { chat->Send(joinChat, entry); }));
        chat->connect("127.0.0.1", server.port(demo::Door::Chat));
    }
};

struct Social : Play {
    std::shared_ptr<Partner> other = make<Partner>();

    ~Social() override {
        other->gate->close();
        other->chat->close();
    }

    void meet() {
        expectLog("没有被处理");  // the partner reads nothing
        enterGame("hero");
        comes(*other, "partner", "风清扬");
    }
    void comes(Partner& player, const std::string& account, const std::string& name) {
        player.id = server->accounts.createRole(server->accounts[account], {name, 1, 2}).record.id;
        player.gate->connect("127.0.0.1", server->port(demo::Door::Gate));
        until("he is connected", [&] { return player.gate->IsConnect(); });
        player.gate->Send(enterGate, EnterRequest{{account, "k", "0", 2, 0}, 2, "", ""});
        player.gate->Send(chooseRole, 0);
        player.gate->Send(chooseLine, 1);
        player.gate->Send(beReady);
        until("he plays", [&] { return server->accounts.findRole(player.id)->gate; });
    }
    demo::Role& enterAsGuildLeader() {
        demo::Role& role = enterGrown(10);
        role.get<demo::Bag>().give(1, 1000);
        SendEvent(Events::s_creathanghui, "青云会", 0);
        waitFor("chengweihuizhang");
        tap("chengweihuizhang/btn_queding");
        return role;
    }
    const demo::Role& own() { return *server->accounts["hero"].gate->role; }
};

TEST_F(Social, WhoWouldLikeToBeAFriendIsKnownAtOnce) {
    meet();
    other->gate->Send(Events::s_addfriend, std::vector{myself().id});
    waitFor("zhukong/but_jiayou", 3);
    const auto& asking = session<FriendDataControl>().yaoQingList;
    until(
        "the red dots know of him", [&] { return asking.size() == 1 && asking[0].id == other->id; }, 2);
    SendEvent(Events::s_addfriend, std::vector{other->id});
    seconds(.2);
    other->gate->Send(Events::s_friendaddinfo, 0, int64_t{0});
    until(
        "who is a friend asks no more", [&] { return asking.empty(); }, 2);
}

TEST_F(Social, FriendsAreMadeAndLost) {
    meet();
    open("haoyou");
    picture("friends_none");
    type("haoyou/text_haoyou", "风清扬");
    tap("haoyou/but_tj");
    seconds(.2);
    other->gate->Send(Events::s_friendaddinfo, 0, int64_t{0});
    waitFor("haoyou/liebiao/item0");
    EXPECT_EQ(text("haoyou/liebiao/item0/namelab"), "风清扬");
    picture("friends_one");

    tap("haoyou/liebiao/item0");
    waitFor("hanghuilist_1");
    picture("friends_menu");
    press(Key::Escape);
    waitForEnd("hanghuilist_1", 1);  // it goes with the window
    open("haoyou");
    tap("haoyou/liebiao/item0");
    waitFor("hanghuilist_1");
    tap("hanghuilist_1/list_shenqing/item4");  // the blacklist
    confirm();
    waitForEnd("haoyou/liebiao/item0");
    EXPECT_FALSE(isShown("hanghuilist_1"));
    tap("haoyou/btn_hei");
    EXPECT_EQ(text("haoyou/liebiao/item0/namelab"), "风清扬");
    other->gate->Send(Events::s_yaoq_team, myself().id);
    seconds(.5);
    EXPECT_FALSE(session<TeamDataManager>().isTeam()) << "who is on the blacklist asks in vain";
    SendEvent(Events::s_delblack, other->id, 1);
    tap("haoyou/btn_hao");
    type("haoyou/text_haoyou", "风清扬");
    tap("haoyou/but_tj");
    seconds(.2);
    other->gate->Send(Events::s_friendaddinfo, 0, int64_t{0});
    until("they are friends again",
          [&] { return server->accounts.findRole(myself().id)->states.rows()["friends"][0].size() == 1; });
    tap("haoyou/btn_fujin");
    frames(2);
    picture("friends_near");
    tap("zudui_fujinwanjia/btn_chuangjian");
    waitForEnd("zudui_fujinwanjia/btn_chuangjian", 2);
}

TEST_F(Social, LettersAreReadAndEmptied) {
    meet();
    int64_t ingots = own().get<demo::Bag>().count(1);
    open("youjian");
    waitFor("youjian/but_lingqu");
    frames(2);
    picture("mail");
    tap("youjian/but_lingqu");
    waitForEnd("youjian/but_lingqu");
    EXPECT_EQ(own().get<demo::Bag>().count(1), ingots + 100);
    tap("youjian/btn_xx");
    waitFor("youjian/zanwu");
    picture("mail_none");
    tap("youjian/close");
    demo::Role& hero = *server->accounts["hero"].gate->role;
    hero.get<demo::Mailbox>().send({.title = "问候"});
    waitFor("zhukong/but_youjian");
    seconds(.5);
    EXPECT_TRUE(isShown("zhukong/but_youjian")) << "nothing lies in it, but he hasn't read it";
    hero.get<demo::Mailbox>().send({.title = "再见"});
    open("youjian");
    waitFor("youjian/list_weizhi1/item1");
    seconds(.5);
    tap("youjian/btn_xx");
    waitForEnd("youjian/list_weizhi1/item1");
    tapAtOnce("youjian/btn_xx");
    seconds(.5);
    EXPECT_TRUE(isShown("youjian/list_weizhi1/item0")) << "a second tap was for the letter before";
    tap("youjian/btn_xx");
    waitFor("youjian/zanwu");

    constexpr int32_t sword = 101100002;
    auto& bag = hero.get<demo::Bag>();
    while (bag.add(sword)) {}
    hero.get<demo::Mailbox>().send({.title = "奖励", .items = {{1, 50}, {sword, 1}}});
    closeNotices();
    open("youjian");
    waitFor("youjian/but_lingqu");
    tap("youjian/btn_tq");
    until("he has what needs no room", [&] { return own().get<demo::Bag>().count(1) == ingots + 150; });
    seconds(.5);
    EXPECT_FALSE(the<UIButton>("youjian/btn_tq").disabled()) << "the sword waits";
    bag.spend(sword);
    tap("youjian/but_lingqu");
    waitForEnd("youjian/but_lingqu");
    hero.get<demo::Mailbox>().send({.title = "又一封", .items = {{1, 50}}});
    waitFor("youjian/list_weizhi1/item1");
    seconds(.5);
    EXPECT_EQ(hero.get<demo::Mailbox>().letters.back().state, MailSummary::Unread) << "he reads on in the other one";
    tap("youjian/close");
    waitFor("zhukong/but_youjian");
}

TEST_F(Social, ATeamIsFoundedJoinedAndLeft) {
    meet();
    open("zudui");
    frames(3);
    picture("team_none");
    tap("zudui_wodeduiwu/btn_xiugai");
    waitFor("tuanduifuben_wode");
    picture("team_settings");
    tap("tuanduifuben_wode/but_1");
    until("he leads a team", [] { return myself().leader(); });
    other->gate->Send(Events::s_shenq_team, myself().id);
    confirm();
    waitFor("zudui_wodeduiwu/list/item1");
    seconds(.3);
    picture("team");
    EXPECT_EQ(text("zudui_wodeduiwu/list/item1/lab_name"), "风清扬");
    passDays(1);
    seconds(1);
    EXPECT_EQ(session<TeamDataManager>().values().size(), 2u) << "also on the next day";

    auto call = [&](const std::string& words) {
        other->enterChat(*server);
        until("he is in the chat", [&] { return server->accounts.findRole(other->id)->chat; });
        other->chat->Send(tellChatTeam, myself().nickname);
        other->chat->Send(sayToTeam, words);
        until("his team hears him", [&] { return other->heard == words; });
    };
    call("出发");
    expectLog("closed by the other side");
    server->drop(demo::Door::Chat);
    seconds(5);
    call("都在吗");

    other->gate->Send(Events::s_exit_team);
    waitForEnd("zudui_wodeduiwu/list/item1");
    tap("zudui/btn_2");
    seconds(.3);
    picture("team_near");
    tap("zudui/btn_3");
    waitFor("zudui_fujinwanjia/list/item0");
    picture("team_players");
    tap("zudui/btn_1");
    other->gate->Send(Events::s_shenq_team, myself().id);
    confirm();
    waitFor("zudui_wodeduiwu/list/item1");
    demo::Role& friendly = *server->accounts.findRole(other->id);
    friendly.get<demo::Player>().travel(HeroMapId, {30, 39});
    the<List>("zudui_wodeduiwu/list").selectedIndex(1);
    demo::gainExp(friendly, demo::neededExp(friendly));
    until("he has heard of the new level elsewhere",
          [&] { return text("zudui_wodeduiwu/list/item1/lab_lvl") == std::to_string(friendly.record.lvl) + "级"; });
    EXPECT_EQ(the<List>("zudui_wodeduiwu/list").selectedIndex(), 1) << "he is still chosen";
    the<List>("zudui_wodeduiwu/list").selectedIndex(-1);
    other->gate->close();
    waitForEnd("zudui_wodeduiwu/list/item1", 30);
    tap("zudui_wodeduiwu/btn_tuichuduiwu");
    until("he is alone", [] { return !session<TeamDataManager>().isTeam(); });
}

TEST_F(Social, WhoeverWhispersIsAnswered) {
    meet();
    other->enterChat(*server);
    until("he is in the chat", [&] { return server->accounts.findRole(other->id)->chat; });
    other->chat->Send(sayPrivately, myself().nickname, std::string("在吗"));
    until("the player is told", [&] { return other->heard == "在吗"; });
    seconds(.5);
    picture("chat_whispered");
    open("mobileChat", 5);
    waitFor("liaotian/btn_siliao");
    EXPECT_EQ(text("liaotian/clip_siliao"), "风清扬");
    type("liaotian/lab_input", "来了");
    tap("liaotian/but_6");
    until("it is said", [&] { return other->heard == "来了"; });
    picture("chat_private");
    server->accounts.findRole(other->id)->get<demo::Bag>().give(ItemConst::Gaiming, 1);
    other->gate->Send(Events::s_changname, std::string("令狐冲"));
    until("he is reached by his new name", [&] { return text("liaotian/clip_siliao") == "令狐冲"; });
    tap("liaotian/btn_siliao");
    tap("liaotian_siliao/list_sd/item0/btn_guanbi");
    waitForEnd("liaotian/btn_siliao", 2);
    server->accounts.findRole(myself().id)->chat->send(sayToTeam, Spoken{.sendName = "令狐冲", .cont = "来这边"});
    seconds(.3);
    tap("liaotian/but_guanbi");
    waitFor("zhukong/but_zuduilt");  // who whispers doesn't see what his team says
}

TEST_F(Social, WhoTakesAnotherNameIsKnownByItAtOnce) {
    meet();
    server->accounts.findRole(other->id)->get<demo::Bag>().give(ItemConst::Gaiming, 2);
    open("haoyou");
    type("haoyou/text_haoyou", "风清扬");
    tap("haoyou/but_tj");
    seconds(.2);
    other->gate->Send(Events::s_friendaddinfo, 0, int64_t{0});
    waitFor("haoyou/liebiao/item0");
    other->gate->Send(Events::creat_team_data, 0, 0);
    other->gate->Send(Events::s_yaoq_team, myself().id);
    confirm();
    until("they are a team", [&] { return session<TeamDataManager>().contains(other->id); });

    other->gate->Send(Events::s_changname, std::string("令狐冲"));
    until("the friends know it", [&] { return text("haoyou/liebiao/item0/namelab") == "令狐冲"; });
    EXPECT_EQ(myself().teamname, "令狐冲") << "by which the chat knows his team";
    SendEvent(Events::s_addblack, other->id);
    waitForEnd("haoyou/liebiao/item0");
    other->gate->Send(Events::s_changname, std::string("东方白"));
    until("whom one doesn't hear stays unheard", [] { return Hooks::isInBlacklist("东方白"); });
}

TEST_F(Social, WhoLeadsATeamSaysWhoComesAndWhoGoes) {
    meet();
    open("zudui");
    tap("zudui/btn_2");
    tap("zudui_fujintuandui/check_zs_shoudong");  // he wants to be asked
    tap("zudui/btn_1");
    tap("zudui_wodeduiwu/btn_xiugai");
    waitFor("tuanduifuben_wode");
    tap("tuanduifuben_wode/but_1");
    until("he leads a team", [] { return myself().leader(); });
    for (const char* answer : {"but_jj", "but_ty"}) {
        other->gate->Send(Events::s_shenq_team, myself().id);
        waitFor("xinxitishi");
        seconds(.5);
        tap("xinxitishi/close");  // he decides later
        open("teamsq");
        waitFor("zudui_yaoqing/Flist/item0");
        seconds(.5);
        picture("team_applicant");
        tap(std::string("zudui_yaoqing/Flist/item0/") + answer);
        seconds(.3);
        EXPECT_EQ(session<TeamDataManager>().values().size(), answer == std::string("but_ty") ? 2u : 1u);
        tap("zudui_yaoqing/close");
    }

    tap("zudui_wodeduiwu/btn_xiugai");
    waitFor("tuanduifuben_wode");
    type("tuanduifuben_wode/text_money", "3");
    tap("tuanduifuben_wode/but_1");
    until("they want strong ones", [] { return myself().nhlvl == 30000; });
    tap("zudui_wodeduiwu/list/item1");
    waitFor("hanghuilist_1");
    seconds(.3);
    picture("team_menu");
    tap("hanghuilist_1/list_shenqing/item0");
    EXPECT_TRUE(isSaid(the("xinxitishi"), "当队长吗")) << "only he can give that back";
    tap("xinxitishi/but_1");
    until("the other one leads", [] { return !myself().leader(); });
    other->gate->Send(Events::change_duizhang, myself().id);
    until("he leads again", [] { return myself().leader(); });
    seconds(.3);
    tap("zudui_wodeduiwu/list/item1");
    waitFor("hanghuilist_1");
    tap("hanghuilist_1/list_shenqing/item4");
    waitForEnd("zudui_wodeduiwu/list/item1");

    tap("zudui_wodeduiwu/btn_tuichuduiwu");
    until("he is alone", [] { return !session<TeamDataManager>().isTeam(); });
    other->gate->Send(Events::creat_team_data, 0, 0);
    seconds(.3);
    SendEvent(Events::s_shenq_team, other->id);
    seconds(.3);
    other->gate->Send(Events::tong_team, myself().id, int32_t{1});
    until("whoever is accepted learns it", [] { return isToldOf("你加入了队伍"); });
}

TEST_F(Social, WhoeverLeadsATeamIsCalledToWhoWaits) {
    meet();
    auto member = make<Partner>();
    comes(*member, "third", "令狐冲");
    SendEvent(Events::s_create_team);
    until("he leads a team", [] { return myself().leader(); });
    member->gate->Send(Events::s_shenq_team, myself().id);
    confirm();
    until("they are a team", [&] { return session<TeamDataManager>().contains(member->id); });
    other->gate->Send(Events::s_shenq_team, myself().id);
    waitFor("xinxitishi");
    seconds(.5);
    tap("xinxitishi/close");  // he decides later
    waitFor("zhukong/but_zudui");
    stop();
    enterGame("hero");
    waitFor("zhukong/but_zudui");

    ConnectionManager::getConnection().Send(Events::change_duizhang, member->id);
    waitForEnd("zhukong/but_zudui");
    member->gate->Send(Events::change_duizhang, myself().id);
    waitFor("zhukong/but_zudui");
    tap("zhukong/but_zudui");
    tap("zudui_yaoqing/Flist/item0/but_ty");
    waitForEnd("zhukong/but_zudui");
    EXPECT_TRUE(session<TeamDataManager>().contains(other->id));
    member->gate->close();
}

TEST_F(Social, AGuildGrowsAndIsHandedOver) {
    meet();
    demo::Role &hero = *server->accounts["hero"].gate->role, &partner = *server->accounts.findRole(other->id);
    hero.get<demo::Bag>().give(1, 1000);
    hero.record.gift = myself().gift = 5'000'000;
    hero.record.lvl = myself().lvl = 10;
    open("hanghui");
    tap("chuanghui_xinjian/btn_chuangjian");
    tap("chuanghui_chuanghui/btn_chuangjian");
    seconds(.5);
    EXPECT_FALSE(hero.record.familyId) << "he has typed no name yet";
    type("chuanghui_chuanghui/lab_name", "青云会");
    tap("chuanghui_chuanghui/btn_chuangjian");
    confirm();
    waitFor("chengweihuizhang");
    tap("chengweihuizhang/btn_queding");
    waitFor("hanghui_xinxi");
    other->gate->Send(Events::s_jionhc, std::string("青云会"), int32_t{0});
    until("its leader sees who has joined", [&] { return text("hanghui_xinxi/lab_renshu") == "2/20"; });
    other->gate->Send(Events::s_exitfamily);
    until("and who has left", [&] { return text("hanghui_xinxi/lab_renshu") == "1/20"; });
    tap("hanghui_xinxi/btn_shenqing");
    waitFor("hanghui_sqliebiao");
    auto& isOpen = the<CheckBox>("hanghui_sqliebiao/check_zd");
    server->refused[setGuildEntry] = -1;
    tap("hanghui_sqliebiao/check_zd");
    until("it is as the server has it", [&] { return isOpen.selected(); });
    server->refused.clear();
    tap("hanghui_sqliebiao/check_zd");  // not everybody
    for (const char* answer : {"btn_jj", "btn_ty"}) {
        other->gate->Send(Events::s_jionhc, std::string("青云会"), int32_t{0});
        if (!UIopenManager::isOpen("hanghui")) {
            waitFor("zhukong/but_rubang");
            seconds(.5);
            tap("zhukong/but_rubang");
        }
        waitFor("hanghui_sqliebiao/list_zt/item0/btn_jj");
        seconds(.3);
        picture("guild_applicant");
        tap(std::string("hanghui_sqliebiao/list_zt/item0/") + answer);
        seconds(.3);
        EXPECT_EQ(partner.record.familyId != 0, answer == std::string("btn_ty"));
        if (!partner.record.familyId) UIopenManager::closeDialog("hanghui");  // a prompt tells of the next one
    }

    tap("hanghui_sqliebiao/but_ruhui");
    tap("hanghui_xinxi/btn_juanxian");
    waitFor("hanghui_juanxian");
    type("hanghui_juanxian/text_gxd", "400");
    picture("guild_gift");
    tap("hanghui_juanxian/but_jx");
    demo::Guild& guild = server->get<demo::Guilds>().of(hero);
    until("the guild has it", [&] { return guild.money >= 4'000'000; });
    seconds(.3);
    EXPECT_EQ(myself().gift, hero.record.gift);
    tap("hanghui_juanxian/but_jx");  // he doesn't have as much again
    seconds(.3);
    EXPECT_EQ(guild.money, 4'000'000);
    tap("hanghui_juanxian/close");
    tap("hanghui_xinxi/btn_shengji");
    until("the guild has risen", [&] { return *guild.lvl == 2 && myself().familyLvl == 2; });

    tap("hanghui_chengyuan/list_zt/item1");
    waitFor("hanghuilist_1");
    seconds(.3);
    picture("guild_posts");
    tap("hanghuilist_1/list_shenqing/item4");
    confirm();
    until("the other one leads", [&] { return guild.leader == partner.record.id; });
    waitFor("hanghui_xinxi/btn_tuichu");
    tap("hanghui_xinxi/btn_tuichu");
    confirm();
    until("he has left", [] { return !myself().familyId; });
}

TEST_F(Social, GuildsBecomeAlliesAndEnemies) {
    meet();
    demo::Role &hero = *server->accounts["hero"].gate->role, &partner = *server->accounts.findRole(other->id);
    hero.record.yb = partner.record.yb = 1000;
    while (hero.record.lvl < 10) demo::gainExp(hero, 1000);
    SendEvent(Events::s_creathanghui, "青云会", 0);
    other->gate->Send(foundGuild, std::string("逍遥阁"), int32_t{0});
    waitFor("chengweihuizhang");
    tap("chengweihuizhang/btn_queding");
    until("there are two guilds", [&] { return hero.record.familyId && partner.record.familyId; });

    other->gate->Send(Events::s_tongmeng, hero.record.familyId);
    seconds(.5);
    picture("guild_prompt");
    open("tongmeng");
    waitFor("hanghui_jiemeng/list_jm/item0");
    EXPECT_EQ(text("hanghui_jiemeng/list_jm/item0/lab_1"), "逍遥阁");
    picture("guild_request");
    ConnectionManager::getConnection().Send(Events::s_tongmeng, partner.record.familyId);
    confirm();
    tap("hanghui_jiemeng/btn_jm");
    waitForEnd("hanghui_jiemeng");
    other->gate->Send(answerAlliance, hero.record.familyId, int32_t{0});
    seconds(.3);
    EXPECT_TRUE(Sides::isLeague(partner.record.familyId)) << "both have asked, and one yes was enough";
    constexpr int32_t amongGuilds = 3, allyText = 101851;
    myself().fightState = amongGuilds;
    EXPECT_EQ(whyNot(*ThingUtil::getThingById(partner.record.id)), allyText);

    open("hanghui", 4);
    waitFor("chuanghui_liebiao/list_hh/item1");
    picture("guild_allied");
    other->gate->Send(Events::s_xuanzhan, hero.record.familyId);
    until("they are enemies", [&] { return Sides::isAttack(partner.record.familyId); });
    EXPECT_FALSE(Sides::isLeague(partner.record.familyId));
    until("the list says so", [&] { return text("chuanghui_liebiao/list_hh/item1/lab_time").starts_with("已宣战"); });
    passDays(1);
    EXPECT_FALSE(Sides::isAttack(partner.record.familyId)) << "it lasts for a day";
    EXPECT_TRUE(isShown("chuanghui_liebiao/list_hh/item1/btn_xz"));
    tap("chuanghui_liebiao/list_hh/item1/btn_jm");
    confirm();
    EXPECT_FALSE(isShown("chuanghui_liebiao/list_hh/item1/btn_jm"));
    other->gate->Send(answerAlliance, hero.record.familyId, int32_t{0});
    waitFor("chuanghui_liebiao/list_hh/item1/btn_jm");
    for (int32_t post : {3, 0}) {
        server->get<demo::Guilds>().of(hero).posts[hero.record.id] = post;
        hero.send(guildPostChanged, post);
        until("only leaders declare wars", [&] { return isShown("chuanghui_liebiao/list_hh/item1/btn_xz") == !post; });
    }
    tap("hanghui/but_xinxi");
    seconds(.5);
    picture("guild_info");
    other->gate->Send(Events::s_tongmeng, hero.record.familyId);
    seconds(.5);
    int64_t ally = partner.record.familyId;
    ConnectionManager::getConnection().Send(answerAlliance, ally, int32_t{1});
    until("they are allies again", [&] { return Sides::isLeague(ally); });
    other->gate->Send(Events::s_tongmeng, hero.record.familyId);
    seconds(.5);
    other->gate->Send(dissolveGuild, std::string());
    seconds(.5);
    EXPECT_FALSE(Sides::isLeague(ally)) << "it was dissolved";
    open("tongmeng");
    waitForEnd("hanghui_jiemeng");  // nobody is left who could be answered
}

TEST_F(Social, WhoJoinsAGuildIsWelcomeUntilItsLeaderExpelsHim) {
    meet();
    demo::Role &hero = *server->accounts["hero"].gate->role, &partner = *server->accounts.findRole(other->id);
    partner.record.yb = 1000;
    while (hero.record.lvl < 10) demo::gainExp(hero, 1000);
    other->gate->Send(foundGuild, std::string("逍遥阁"), int32_t{0});
    until("there is a guild", [&] { return partner.record.familyId; });
    SendEvent(Events::s_jionhc, "逍遥阁", 0);
    waitFor("xinxitishi");
    picture("guild_welcome");
    confirm();
    waitFor("hanghui_xinxi");
    until("he knows it", [&] { return text("hanghui_xinxi/lab_huizhang") == "风清扬"; });
    other->gate->Send(Events::s_changedesc, std::string("今晚攻城"));
    until("he reads what the leader has written", [&] { return text("hanghui_xinxi/lab_gonggao") == "今晚攻城"; });
    tap("hanghui_chengyuan/list_zt/item0");
    tap("hanghuilist_1/list_shenqing/item1");
    seconds(.2);
    other->gate->Send(Events::s_friendaddinfo, 0, int64_t{0});
    until("the leader is his friend", [] { return !session<FriendDataControl>().getAllData()[0].empty(); });

    auto& posts = server->get<demo::Guilds>().of(hero).posts;
    other->gate->Send(Events::s_fuhuizhang, hero.record.id, int32_t{1});
    until("he is a deputy", [&] { return myself().familyState == demo::Guild::Deputy; });
    waitFor("hanghui_chengyuan/list_zt/item0");
    closeNotices();  // of a skill that his level has brought
    tap("hanghui_chengyuan/list_zt/item0");
    waitFor("hanghuilist_1");
    seconds(.5);
    picture("guild_member");
    other->gate->Send(summonGuild, int32_t{17});
    waitFor("xinxitishi");
    picture("guild_summoned");
    tap("xinxitishi/but_2");
    SendEvent(Events::s_out_user, other->id);
    SendEvent(Events::s_tongyiadd,
              static_cast<int32_t>(server->accounts.createRole(server->accounts["third"], {"路人", 1, 2}).record.id));
    seconds(.5);
    EXPECT_EQ(posts.size(), 2u) << "a deputy can't expel the leader, nor take in who never asked";
    other->gate->Send(Events::s_out_user, hero.record.id);
    waitFor("chuanghui_xinjian");
    EXPECT_EQ(myself().familyName, "");
}

TEST_F(Social, RedPacketsOfTheGuildAreForWhoIsFast) {
    demo::Role& hero = enterAsGuildLeader();
    int64_t before = hero.get<demo::Bag>().count(1);
    SendEvent(Events::s_sendhongbao, 0, 88, 1);
    waitFor("mobile_shang/hongbao");
    EXPECT_EQ(count(1), before - 88);
    seconds(1);
    picture("guild_packet_waits");
    tap("mobile_shang/hongbao");
    waitFor("hongbao/btn_c");
    seconds(.5);
    picture("guild_packet");
    tap("hongbao/btn_c");
    waitFor("hongbao/item");
    seconds(.5);
    picture("guild_packet_opened");
    EXPECT_EQ(text("hongbao/lab_name"), "恭喜抢到88元宝");
    EXPECT_EQ(count(1), before);
    EXPECT_FALSE(isShown("mobile_shang/hongbao"));
    tap("hongbao/btn_yuan");
    SendEvent(Events::s_sendhongbao, 0, 88, 1);
    waitFor("mobile_shang/hongbao");
    server->get<demo::Guilds>().of(hero).packets.clear();  // others are faster
    tap("mobile_shang/hongbao");
    tap("hongbao/btn_c");
    waitFor("hongbao/lab_name");
    EXPECT_EQ(text("hongbao/lab_name"), "没有可以领取的红包");
    waitForEnd("mobile_shang/hongbao");
    tap("hongbao/btn_qianwang");
    open("hongbao");
    SendEvent(Events::s_sendhongbao, 0, 88, 1);
    waitFor("hongbao/btn_c");  // the empty window shows one that comes
}

TEST_F(Social, TheGuildsDiceAreForThoseWhoHavePlayedLongEnough) {
    demo::Role& role = enterAsGuildLeader();
    open("hanghui");
    waitFor("hanghui/but_hongbao");
    tap("hanghui/but_hongbao");
    waitFor("hanghui_hongbao/but_yaoyiyao");
    tap("hanghui_hongbao/but_yaoyiyao");
    const int32_t& shakes = role.get<demo::GuildMembership>().shakes;
    for (int expected : {0, 1, 1}) {
        SendEvent(Events::s_getYao);
        seconds(1);
        EXPECT_EQ(shakes, expected);
        if (!expected) server->advance(1'900'000);
    }
    passDays(1);
    until("the first place is rewarded", [&] {
        const auto& letters = role.get<demo::Mailbox>().letters;
        return !letters.empty() && letters.back().items.size() == 2;
    });
}

TEST_F(Social, TheStoreOfTheGuildTakesAndGivesEquipment) {
    constexpr int32_t sword = 101100002, ring = 104000004;
    demo::Role& hero = enterGrown(20);
    makeGuild(hero);
    until("he knows it", [] { return myself().familyId; });
    auto& bag = hero.get<demo::Bag>();
    bag.give(sword);
    bag.give(ring);
    auto& store = server->get<demo::Guilds>().of(hero).store;
    auto tapItem = [&](int32_t cid) { tap("hanghui_cangku/" + std::to_string(cid)); };
    open("hanghui", 2);
    waitFor("hanghui_cangku/" + std::to_string(sword));
    seconds(.5);
    for (int32_t better : {sword, ring}) {
        tapItem(better);
        choose("存入");
        confirm();
        seconds(.5);
    }
    picture("guild_store");
    EXPECT_EQ(store.size(), 2u);
    hero.get<demo::GuildMembership>().give(100);
    seconds(.5);
    tapItem(sword);
    auto [slot, thing] = *store.begin();
    ItemRecord other = *store.rbegin()->second;
    other.seq = slot;
    hero.send(itemStored, StoredItem{other});
    seconds(.5);
    choose("取出");
    seconds(.5);
    EXPECT_EQ(store.size(), 2u) << "somebody else has taken what he has looked at";
    hero.send(itemStored, StoredItem{*thing});
    seconds(.5);
    tapItem(sword);
    choose("取出");
    EXPECT_EQ(bag.count(sword), 1);
    tap("hanghui_cangku/but_cuihui");
    seconds(.2);
    EXPECT_FALSE(isShown("xinxitishi")) << "he has chosen nothing that could be destroyed";
    tapItem(ring);
    for (Input::Kind finger : {Input::Press, Input::Release}) touch(finger, {40, 360});  // its tip closes
    tap("hanghui_cangku/but_cuihui");
    waitFor("xinxitishi");
    SendEvent(Events::s_cuihuicangku, store.begin()->first, 1);
    until("the other is destroyed", [&] { return store.empty(); });
    until("nothing is left to ask about", [&] { return !isShown("xinxitishi"); });
    tapItem(sword);
    choose("存入");
    confirm();
    seconds(.5);
    for (const char* part : {"combo_wp", "list1/list_xz/item1", "but_yijian"}) {
        tap(std::string("hanghui_cangku/") + part);
        seconds(.2);
    }
    confirm();
    until("all pieces of these levels are destroyed", [&] { return store.empty(); });

    hero.get<demo::GuildMembership>().give(100);
    int64_t life = myself().maxhp;
    SendEvent(Events::s_h_jianzhu_shengji, 1);
    until("a building makes him stronger", [&] { return myself().maxhp > life; });
}

TEST_F(Social, RankingsTellWhoIsAhead) {
    meet();
    server->accounts.findRole(other->id)->get<demo::Bag>().wearNew(103201400);
    open("paihangbang");
    waitFor("paihangbang/list/item1");
    picture("rankings");
    tap("paihangbang/btn_zhanli");
    waitFor("paihangbang/list/item1");
    seconds(1);
    picture("rankings_power");
    tap("paihangbang/btn_chibang");
    waitForEnd("paihangbang/list/item1");
    waitFor("paihangbang/list/item0");
    EXPECT_EQ(text("paihangbang/list/item0/namelab"), "风清扬");
    seconds(1);
    picture("rankings_wings");
}

}  // namespace
