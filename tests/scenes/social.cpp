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

// Another player without a screen. His client sends commands and reads only the chat.
struct Partner : Owner {
    std::shared_ptr<MainConnection> gate = make<MainConnection>();
    std::shared_ptr<Connection> chat = make<Connection>();
    int64_t id = 0;
    ChatEnterGame entry;
    std::string heard;  // the last line that the partner has read in the chat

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

// Friends, letters, teams, guilds and rankings of two players.
struct Social : Play {
    static constexpr auto storeAction = "存入", takeOutAction = "取出";  // labels of buttons in the tip of an item

    // Components of the windows that the tests use
    static constexpr auto chooseLevelsButton = "hanghui_cangku/combo_wp";
    static constexpr auto secondLevels = "hanghui_cangku/list1/list_xz/item1";
    static constexpr auto destroyManyButton = "hanghui_cangku/but_yijian";
    static constexpr auto guildWindow = "hanghui";
    static constexpr auto mailWindow = "youjian";
    static constexpr auto friendsWindow = "haoyou";
    static constexpr auto teamWindow = "zudui";
    static constexpr auto allianceWindow = "tongmeng";
    static constexpr auto chatWindow = "mobileChat";
    static constexpr auto applicantsWindow = "teamsq";
    static constexpr auto rankingsWindow = "paihangbang";
    static constexpr auto packetWindow = "hongbao";
    static constexpr auto friendRequestIcon = "zhukong/but_jiayou";
    static constexpr auto mailIcon = "zhukong/but_youjian";
    static constexpr auto teamRequestIcon = "zhukong/but_zudui";
    static constexpr auto guildRequestIcon = "zhukong/but_rubang";
    static constexpr auto teamMessageIcon = "zhukong/but_zuduilt";
    static constexpr auto friendNameInput = "haoyou/text_haoyou";
    static constexpr auto addFriendButton = "haoyou/but_tj";
    static constexpr auto firstFriend = "haoyou/liebiao/item0";
    static constexpr auto firstFriendLabel = "haoyou/liebiao/item0/namelab";
    static constexpr auto blacklistTab = "haoyou/btn_hei";
    static constexpr auto friendsTab = "haoyou/btn_hao";
    static constexpr auto playersNearbyTab = "haoyou/btn_fujin";
    static constexpr auto createTeamButton = "zudui_fujinwanjia/btn_chuangjian";
    static constexpr auto playerMenu = "hanghuilist_1";
    static constexpr auto firstMenuEntry = "hanghuilist_1/list_shenqing/item0";
    static constexpr auto secondMenuEntry = "hanghuilist_1/list_shenqing/item1";
    static constexpr auto fifthMenuEntry = "hanghuilist_1/list_shenqing/item4";
    static constexpr auto claimLetterButton = "youjian/but_lingqu";
    static constexpr auto claimAllLettersButton = "youjian/btn_tq";
    static constexpr auto deleteLetterButton = "youjian/btn_xx";
    static constexpr auto noLettersMark = "youjian/zanwu";
    static constexpr auto closeMailButton = "youjian/close";
    static constexpr auto firstLetter = "youjian/list_weizhi1/item0";
    static constexpr auto secondLetter = "youjian/list_weizhi1/item1";
    static constexpr auto ownTeamTab = "zudui/btn_1";
    static constexpr auto teamsNearbyTab = "zudui/btn_2";
    static constexpr auto playersForTeamTab = "zudui/btn_3";
    static constexpr auto teamSettingsButton = "zudui_wodeduiwu/btn_xiugai";
    static constexpr auto leaveTeamButton = "zudui_wodeduiwu/btn_tuichuduiwu";
    static constexpr auto memberList = "zudui_wodeduiwu/list";
    static constexpr auto secondMember = "zudui_wodeduiwu/list/item1";
    static constexpr auto secondMemberLabel = "zudui_wodeduiwu/list/item1/lab_name";
    static constexpr auto secondMemberLevelLabel = "zudui_wodeduiwu/list/item1/lab_lvl";
    static constexpr auto firstPlayerNearby = "zudui_fujinwanjia/list/item0";
    static constexpr auto askMeFirstBox = "zudui_fujintuandui/check_zs_shoudong";
    static constexpr auto teamSettingsWindow = "tuanduifuben_wode";
    static constexpr auto neededPowerInput = "tuanduifuben_wode/text_money";
    static constexpr auto saveTeamSettingsButton = "tuanduifuben_wode/but_1";
    static constexpr auto firstApplicant = "zudui_yaoqing/Flist/item0";
    static constexpr auto acceptFirstApplicantButton = "zudui_yaoqing/Flist/item0/but_ty";
    static constexpr auto closeApplicantsButton = "zudui_yaoqing/close";
    static constexpr auto closeQuestionButton = "xinxitishi/close";
    static constexpr auto privateChatButton = "liaotian/btn_siliao";
    static constexpr auto privatePartnerLabel = "liaotian/clip_siliao";
    static constexpr auto chatInput = "liaotian/lab_input";
    static constexpr auto sayButton = "liaotian/but_6";
    static constexpr auto closeChatButton = "liaotian/but_guanbi";
    static constexpr auto endFirstPrivateChatButton = "liaotian_siliao/list_sd/item0/btn_guanbi";
    static constexpr auto foundGuildButton = "chuanghui_xinjian/btn_chuangjian";
    static constexpr auto noGuildPage = "chuanghui_xinjian";
    static constexpr auto confirmNewGuildButton = "chuanghui_chuanghui/btn_chuangjian";
    static constexpr auto guildNameInput = "chuanghui_chuanghui/lab_name";
    static constexpr auto newLeaderWindow = "chengweihuizhang";
    static constexpr auto closeNewLeaderButton = "chengweihuizhang/btn_queding";
    static constexpr auto guildPage = "hanghui_xinxi";
    static constexpr auto guildSizeLabel = "hanghui_xinxi/lab_renshu";
    static constexpr auto guildLeaderLabel = "hanghui_xinxi/lab_huizhang";
    static constexpr auto guildNoticeLabel = "hanghui_xinxi/lab_gonggao";
    static constexpr auto applicantsButton = "hanghui_xinxi/btn_shenqing";
    static constexpr auto donateButton = "hanghui_xinxi/btn_juanxian";
    static constexpr auto raiseGuildButton = "hanghui_xinxi/btn_shengji";
    static constexpr auto leaveGuildButton = "hanghui_xinxi/btn_tuichu";
    static constexpr auto guildPageButton = "hanghui/but_xinxi";
    static constexpr auto guildPacketsTab = "hanghui/but_hongbao";
    static constexpr auto applicantList = "hanghui_sqliebiao";
    static constexpr auto acceptEverybodyBox = "hanghui_sqliebiao/check_zd";
    static constexpr auto closeApplicantListButton = "hanghui_sqliebiao/but_ruhui";
    static constexpr auto refuseFirstGuildApplicantButton = "hanghui_sqliebiao/list_zt/item0/btn_jj";
    static constexpr auto donationWindow = "hanghui_juanxian";
    static constexpr auto donationInput = "hanghui_juanxian/text_gxd";
    static constexpr auto confirmDonationButton = "hanghui_juanxian/but_jx";
    static constexpr auto closeDonationButton = "hanghui_juanxian/close";
    static constexpr auto firstGuildMember = "hanghui_chengyuan/list_zt/item0";
    static constexpr auto secondGuildMember = "hanghui_chengyuan/list_zt/item1";
    static constexpr auto allianceRequests = "hanghui_jiemeng";
    static constexpr auto firstAllianceRequest = "hanghui_jiemeng/list_jm/item0";
    static constexpr auto firstRequestLabel = "hanghui_jiemeng/list_jm/item0/lab_1";
    static constexpr auto acceptAllianceButton = "hanghui_jiemeng/btn_jm";
    static constexpr auto secondGuild = "chuanghui_liebiao/list_hh/item1";
    static constexpr auto secondGuildStateLabel = "chuanghui_liebiao/list_hh/item1/lab_time";
    static constexpr auto declareWarButton = "chuanghui_liebiao/list_hh/item1/btn_xz";
    static constexpr auto proposeAllianceButton = "chuanghui_liebiao/list_hh/item1/btn_jm";
    static constexpr auto packetIcon = "mobile_shang/hongbao";
    static constexpr auto openPacketButton = "hongbao/btn_c";
    static constexpr auto packetItem = "hongbao/item";
    static constexpr auto packetLabel = "hongbao/lab_name";
    static constexpr auto closeOpenedPacketButton = "hongbao/btn_yuan";
    static constexpr auto closeEmptyPacketButton = "hongbao/btn_qianwang";
    static constexpr auto shakeDiceButton = "hanghui_hongbao/but_yaoyiyao";
    static constexpr auto destroyButton = "hanghui_cangku/but_cuihui";
    static constexpr auto powerRankingTab = "paihangbang/btn_zhanli";
    static constexpr auto wingsRankingTab = "paihangbang/btn_chibang";
    static constexpr auto firstOfRanking = "paihangbang/list/item0";
    static constexpr auto firstOfRankingLabel = "paihangbang/list/item0/namelab";
    static constexpr auto secondOfRanking = "paihangbang/list/item1";

    static constexpr auto partnerName = "风清扬", guildName = "青云会", otherGuildName = "逍遥阁";
    std::shared_ptr<Partner> other = make<Partner>();

    ~Social() override {
        other->gate->close();
        other->chat->close();
    }

    void meet() {
        expectLog("没有被处理");  // messages to the partner
        enterGame("hero");
        logIn(*other, "partner", partnerName);
    }
    // Another player enters the game with a new character.
    void logIn(Partner& player, const std::string& account, const std::string& name) {
        player.id = server->accounts.createRole(server->accounts[account], {name, 1, 2}).record.id;
        player.gate->connect("127.0.0.1", server->port(demo::Door::Gate));
        until("the other player is connected", [&] { return player.gate->IsConnect(); });
        player.gate->Send(enterGate, EnterRequest{{account, "k", "0", 2, 0}, 2, "", ""});
        player.gate->Send(chooseRole, 0);
        player.gate->Send(chooseLine, 1);
        player.gate->Send(beReady);
        until("the other player is in the game", [&] { return server->accounts.findRole(player.id)->gate; });
    }
    // The player founds a guild.
    demo::Role& enterAsGuildLeader() {
        demo::Role& role = enterGrown(10);
        role.get<demo::Bag>().give(ingot, 1000);
        SendEvent(Events::s_creathanghui, guildName, 0);  // founds a guild
        waitFor(newLeaderWindow);
        tap(closeNewLeaderButton);
        return role;
    }
    // Sends a friend request to the partner, who accepts it.
    void addPartnerAsFriend() {
        type(friendNameInput, partnerName);
        tap(addFriendButton);
        seconds(.2);
        other->gate->Send(Events::s_friendaddinfo, 0, int64_t{0});  // accepts the friend request
    }
    const demo::Role& own() { return *server->accounts["hero"].gate->role; }
};

TEST_F(Social, AFriendRequestIsShownUntilThePlayersAreFriends) {
    meet();
    other->gate->Send(Events::s_addfriend, std::vector{myself().id});  // sends a friend request
    waitFor(friendRequestIcon, 3);
    const auto& requests = session<FriendDataControl>().yaoQingList;
    until(
        "the client knows the request", [&] { return requests.size() == 1 && requests[0].id == other->id; }, 2);
    SendEvent(Events::s_addfriend, std::vector{other->id});
    seconds(.2);
    other->gate->Send(Events::s_friendaddinfo, 0, int64_t{0});  // accepts the friend request
    until(
        "the request of a friend is removed", [&] { return requests.empty(); }, 2);
}

TEST_F(Social, ThePlayerMakesAFriendBlocksHimAndMakesHimAFriendAgain) {
    meet();
    open(friendsWindow);
    picture("friends_none");
    addPartnerAsFriend();
    waitFor(firstFriend);
    EXPECT_EQ(text(firstFriendLabel), partnerName);
    picture("friends_one");

    // The menu of a friend is closed together with the window.
    tap(firstFriend);
    waitFor(playerMenu);
    picture("friends_menu");
    press(Key::Escape);
    waitForEnd(playerMenu, 1);

    // The player puts his friend on the blacklist.
    open(friendsWindow);
    tap(firstFriend);
    waitFor(playerMenu);
    tap(fifthMenuEntry);
    confirm();
    waitForEnd(firstFriend);
    EXPECT_FALSE(isShown(playerMenu));
    tap(blacklistTab);
    EXPECT_EQ(text(firstFriendLabel), partnerName);
    other->gate->Send(Events::s_yaoq_team, myself().id);  // invites the other player into a team
    seconds(.5);
    EXPECT_FALSE(session<TeamDataManager>().isTeam()) << "invitations of players on the blacklist are refused";
    SendEvent(Events::s_delblack, other->id, 1);  // removes the player from the blacklist
    tap(friendsTab);
    addPartnerAsFriend();
    until("the players are friends again",
          [&] { return server->accounts.findRole(myself().id)->states.rows()["friends"][0].size() == 1; });

    // The player creates a team by a button in the list of players nearby.
    tap(playersNearbyTab);
    frames(2);
    picture("friends_near");
    tap(createTeamButton);
    waitForEnd(createTeamButton, 2);
}

TEST_F(Social, LettersAreReadClaimedAndDeleted) {
    meet();
    int64_t ingots = own().get<demo::Bag>().count(ingot);
    open(mailWindow);
    waitFor(claimLetterButton);
    frames(2);
    picture("mail");
    tap(claimLetterButton);
    waitForEnd(claimLetterButton);
    EXPECT_EQ(own().get<demo::Bag>().count(ingot), ingots + 100);
    tap(deleteLetterButton);
    waitFor(noLettersMark);
    picture("mail_none");
    tap(closeMailButton);

    // An icon tells of an unread letter, also if there is nothing in it.
    demo::Role& hero = *server->accounts["hero"].gate->role;
    hero.get<demo::Mailbox>().send({.title = "问候"});
    waitFor(mailIcon);
    seconds(.5);
    EXPECT_TRUE(isShown(mailIcon));

    // The player deletes one of two letters. A second quick tap doesn't delete the next one.
    hero.get<demo::Mailbox>().send({.title = "再见"});
    open(mailWindow);
    waitFor(secondLetter);
    seconds(.5);
    tap(deleteLetterButton);
    waitForEnd(secondLetter);
    tapAtOnce(deleteLetterButton);
    seconds(.5);
    EXPECT_TRUE(isShown(firstLetter));
    tap(deleteLetterButton);
    waitFor(noLettersMark);

    // With a full bag the player gets the ingots of a letter, but not the sword.
    constexpr int32_t sword = 101100002;
    auto& bag = hero.get<demo::Bag>();
    while (bag.add(sword)) {}
    hero.get<demo::Mailbox>().send({.title = "奖励", .items = {{ingot, 50}, {sword, 1}}});
    closeNotices();
    open(mailWindow);
    waitFor(claimLetterButton);
    tap(claimAllLettersButton);
    until("the player has the ingots", [&] { return own().get<demo::Bag>().count(ingot) == ingots + 150; });
    seconds(.5);
    EXPECT_FALSE(the<UIButton>(claimAllLettersButton).disabled()) << "the sword can still be claimed";
    bag.spend(sword);
    tap(claimLetterButton);
    waitForEnd(claimLetterButton);

    // A letter that arrives while the window is open isn't shown as read.
    hero.get<demo::Mailbox>().send({.title = "又一封", .items = {{ingot, 50}}});
    waitFor(secondLetter);
    seconds(.5);
    EXPECT_EQ(hero.get<demo::Mailbox>().letters.back().state, MailSummary::Unread);
    tap(closeMailButton);
    waitFor(mailIcon);
}

TEST_F(Social, ATeamIsCreatedJoinedAndLeft) {
    meet();
    open(teamWindow);
    frames(3);
    picture("team_none");
    tap(teamSettingsButton);
    waitFor(teamSettingsWindow);
    picture("team_settings");
    tap(saveTeamSettingsButton);
    until("the player leads a team", [] { return myself().leader(); });
    other->gate->Send(Events::s_shenq_team, myself().id);  // asks to join the team
    confirm();
    waitFor(secondMember);
    seconds(.3);
    picture("team");
    EXPECT_EQ(text(secondMemberLabel), partnerName);
    passDays(1);
    seconds(1);
    EXPECT_EQ(session<TeamDataManager>().values().size(), 2u) << "the team still exists on the next day";

    // The team can use its chat, also after a lost connection to the chat server.
    auto sayToOwnTeam = [&](const std::string& words) {
        other->enterChat(*server);
        until("the partner is in the chat", [&] { return server->accounts.findRole(other->id)->chat; });
        other->chat->Send(tellChatTeam, myself().nickname);
        other->chat->Send(sayToTeam, words);
        until("the team reads the message", [&] { return other->heard == words; });
    };
    sayToOwnTeam("出发");
    expectLog("closed by the other side");
    server->drop(demo::Door::Chat);
    seconds(5);
    sayToOwnTeam("都在吗");

    // The partner leaves the team and joins it again.
    other->gate->Send(Events::s_exit_team);  // leaves the team
    waitForEnd(secondMember);
    tap(teamsNearbyTab);
    seconds(.3);
    picture("team_near");
    tap(playersForTeamTab);
    waitFor(firstPlayerNearby);
    picture("team_players");
    tap(ownTeamTab);
    other->gate->Send(Events::s_shenq_team, myself().id);
    confirm();
    waitFor(secondMember);

    // While the partner is in another scene, he reaches the next level. The list is updated, and its selection stays.
    demo::Role& partner = *server->accounts.findRole(other->id);
    partner.get<demo::Player>().travel(HeroMapId, {30, 39});
    the<List>(memberList).selectedIndex(1);
    demo::gainExp(partner, demo::neededExp(partner));
    until("the new level is shown",
          [&] { return text(secondMemberLevelLabel) == std::to_string(partner.record.lvl) + "级"; });
    EXPECT_EQ(the<List>(memberList).selectedIndex(), 1);
    the<List>(memberList).selectedIndex(-1);

    // The partner leaves the game, and the player leaves the team.
    other->gate->close();
    waitForEnd(secondMember, 30);
    tap(leaveTeamButton);
    until("the player has no team", [] { return !session<TeamDataManager>().isTeam(); });
}

TEST_F(Social, ThePlayerAnswersAPrivateMessage) {
    meet();
    other->enterChat(*server);
    until("the partner is in the chat", [&] { return server->accounts.findRole(other->id)->chat; });
    other->chat->Send(sayPrivately, myself().nickname, std::string("在吗"));
    until("the message has arrived", [&] { return other->heard == "在吗"; });
    seconds(.5);
    picture("chat_whispered");
    constexpr int privateTab = 5;
    open(chatWindow, privateTab);
    waitFor(privateChatButton);
    EXPECT_EQ(text(privatePartnerLabel), partnerName);
    type(chatInput, "来了");
    tap(sayButton);
    until("the partner has read the answer", [&] { return other->heard == "来了"; });
    picture("chat_private");

    // The partner changes his name, under which he can still be reached.
    server->accounts.findRole(other->id)->get<demo::Bag>().give(ItemConst::Gaiming, 1);
    other->gate->Send(Events::s_changname, std::string("令狐冲"));  // changes the name
    until("the chat shows the new name", [&] { return text(privatePartnerLabel) == "令狐冲"; });
    tap(privateChatButton);
    tap(endFirstPrivateChatButton);
    waitForEnd(privateChatButton, 2);

    // A message of the team isn't shown in the private chat. An icon tells of it when the chat is closed.
    server->accounts.findRole(myself().id)->chat->send(sayToTeam, Spoken{.sendName = "令狐冲", .cont = "来这边"});
    seconds(.3);
    tap(closeChatButton);
    waitFor(teamMessageIcon);
}

TEST_F(Social, ANewNameOfAFriendIsKnownEverywhereAtOnce) {
    meet();
    server->accounts.findRole(other->id)->get<demo::Bag>().give(ItemConst::Gaiming, 2);
    open(friendsWindow);
    addPartnerAsFriend();
    waitFor(firstFriend);
    other->gate->Send(Events::creat_team_data, 0, 0);     // creates a team
    other->gate->Send(Events::s_yaoq_team, myself().id);  // invites the other player into a team
    confirm();
    until("the players are a team", [&] { return session<TeamDataManager>().contains(other->id); });

    other->gate->Send(Events::s_changname, std::string("令狐冲"));  // changes the name
    until("the list of friends shows the new name", [&] { return text(firstFriendLabel) == "令狐冲"; });
    EXPECT_EQ(myself().teamname, "令狐冲") << "the chat names a team after its leader";
    SendEvent(Events::s_addblack, other->id);  // puts the player on the blacklist
    waitForEnd(firstFriend);
    other->gate->Send(Events::s_changname, std::string("东方白"));
    until("the blacklist has the new name", [] { return Hooks::isInBlacklist("东方白"); });
}

TEST_F(Social, TheLeaderOfATeamAcceptsAndRemovesMembers) {
    meet();
    open(teamWindow);
    tap(teamsNearbyTab);
    tap(askMeFirstBox);  // the player wants to be asked before somebody joins
    tap(ownTeamTab);
    tap(teamSettingsButton);
    waitFor(teamSettingsWindow);
    tap(saveTeamSettingsButton);
    until("the player leads a team", [] { return myself().leader(); });
    constexpr auto refuseButton = "but_jj", acceptButton = "but_ty";
    for (const std::string answer : {refuseButton, acceptButton}) {
        other->gate->Send(Events::s_shenq_team, myself().id);  // asks to join the team
        waitFor(messageWindow);
        seconds(.5);
        tap(closeQuestionButton);  // the player decides later, in the list of applicants
        open(applicantsWindow);
        waitFor(firstApplicant);
        seconds(.5);
        picture("team_applicant");
        tap("zudui_yaoqing/Flist/item0/" + answer);
        seconds(.3);
        EXPECT_EQ(session<TeamDataManager>().values().size(), answer == acceptButton ? 2u : 1u);
        tap(closeApplicantsButton);
    }

    // The player sets the power that new members need.
    tap(teamSettingsButton);
    waitFor(teamSettingsWindow);
    type(neededPowerInput, "3");  // in units of ten thousand
    tap(saveTeamSettingsButton);
    until("the team has this condition", [] { return myself().nhlvl == 30000; });

    // The player makes the partner the leader of the team. Then the partner makes the player the leader again.
    tap(secondMember);
    waitFor(playerMenu);
    seconds(.3);
    picture("team_menu");
    tap(firstMenuEntry);
    EXPECT_TRUE(isSaid(the(messageWindow), "当队长吗")) << "the player is asked first";
    tap(yesButton);
    until("the partner is the leader", [] { return !myself().leader(); });
    other->gate->Send(Events::change_duizhang, myself().id);  // makes this player the leader
    until("the player is the leader again", [] { return myself().leader(); });

    // The player removes the partner from the team.
    seconds(.3);
    tap(secondMember);
    waitFor(playerMenu);
    tap(fifthMenuEntry);
    waitForEnd(secondMember);

    // The player leaves his team and joins the one of the partner.
    tap(leaveTeamButton);
    until("the player has no team", [] { return !session<TeamDataManager>().isTeam(); });
    other->gate->Send(Events::creat_team_data, 0, 0);  // creates a team
    seconds(.3);
    SendEvent(Events::s_shenq_team, other->id);
    seconds(.3);
    other->gate->Send(Events::tong_team, myself().id, int32_t{1});  // answers the request
    until("the player is told that he was accepted", [] { return isToldOf("你加入了队伍"); });
}

TEST_F(Social, OnlyTheLeaderOfATeamSeesTheIconForApplicants) {
    meet();
    auto member = make<Partner>();
    logIn(*member, "third", "令狐冲");
    SendEvent(Events::s_create_team);  // creates a team
    until("the player leads a team", [] { return myself().leader(); });
    member->gate->Send(Events::s_shenq_team, myself().id);  // asks to join the team
    confirm();
    until("the players are a team", [&] { return session<TeamDataManager>().contains(member->id); });
    other->gate->Send(Events::s_shenq_team, myself().id);
    waitFor(messageWindow);
    seconds(.5);
    tap(closeQuestionButton);  // the player decides later
    waitFor(teamRequestIcon);

    // The icon is shown again after a restart.
    stop();
    enterGame("hero");
    waitFor(teamRequestIcon);

    // The icon disappears when somebody else becomes the leader.
    ConnectionManager::getConnection().Send(Events::change_duizhang, member->id);  // makes this player the leader
    waitForEnd(teamRequestIcon);
    member->gate->Send(Events::change_duizhang, myself().id);
    waitFor(teamRequestIcon);
    tap(teamRequestIcon);
    tap(acceptFirstApplicantButton);
    waitForEnd(teamRequestIcon);
    EXPECT_TRUE(session<TeamDataManager>().contains(other->id));
    member->gate->close();
}

TEST_F(Social, AGuildIsFoundedAcceptsAMemberGrowsAndGetsANewLeader) {
    meet();
    demo::Role &hero = *server->accounts["hero"].gate->role, &partner = *server->accounts.findRole(other->id);
    hero.get<demo::Bag>().give(ingot, 1000);
    hero.record.gift = myself().gift = 5'000'000;  // coins
    hero.record.lvl = myself().lvl = 10;
    open(guildWindow);
    tap(foundGuildButton);
    tap(confirmNewGuildButton);
    seconds(.5);
    EXPECT_FALSE(hero.record.familyId) << "a guild needs a name";
    type(guildNameInput, guildName);
    tap(confirmNewGuildButton);
    confirm();
    waitFor(newLeaderWindow);
    tap(closeNewLeaderButton);
    waitFor(guildPage);
    other->gate->Send(Events::s_jionhc, std::string(guildName), int32_t{0});  // asks to join the guild
    until("the leader sees the new member", [&] { return text(guildSizeLabel) == "2/20"; });
    other->gate->Send(Events::s_exitfamily);  // leaves the guild
    until("the leader sees that the member has left", [&] { return text(guildSizeLabel) == "1/20"; });

    // At first everybody can join the guild. The leader wants to change that. The server refuses the first time, and
    // accepts the second time.
    tap(applicantsButton);
    waitFor(applicantList);
    auto& acceptEverybody = the<CheckBox>(acceptEverybodyBox);
    server->refused[setGuildEntry] = -1;
    tap(acceptEverybodyBox);
    until("the box shows the server's state", [&] { return acceptEverybody.selected(); });
    server->refused.clear();
    tap(acceptEverybodyBox);

    // The player refuses the first request and accepts the second one.
    constexpr auto refuseButton = "btn_jj", acceptButton = "btn_ty";
    for (const std::string answer : {refuseButton, acceptButton}) {
        other->gate->Send(Events::s_jionhc, std::string(guildName), int32_t{0});
        if (!UIopenManager::isOpen(guildWindow)) {
            waitFor(guildRequestIcon);
            seconds(.5);
            tap(guildRequestIcon);
        }
        waitFor(refuseFirstGuildApplicantButton);
        seconds(.3);
        picture("guild_applicant");
        tap("hanghui_sqliebiao/list_zt/item0/" + answer);
        seconds(.3);
        EXPECT_EQ(partner.record.familyId != 0, answer == acceptButton);
        if (!partner.record.familyId)
            UIopenManager::closeDialog(guildWindow);  // then an icon tells of the next request
    }

    // The player donates coins, with which the guild reaches the next level.
    tap(closeApplicantListButton);
    tap(donateButton);
    waitFor(donationWindow);
    type(donationInput, "400");  // in units of ten thousand coins
    picture("guild_gift");
    tap(confirmDonationButton);
    demo::Guild& guild = server->get<demo::Guilds>().of(hero);
    until("the guild has the money", [&] { return guild.money >= 4'000'000; });
    seconds(.3);
    EXPECT_EQ(myself().gift, hero.record.gift);
    tap(confirmDonationButton);  // the player hasn't enough coins for a second donation
    seconds(.3);
    EXPECT_EQ(guild.money, 4'000'000);
    tap(closeDonationButton);
    tap(raiseGuildButton);
    until("the guild has the next level", [&] { return *guild.lvl == 2 && myself().familyLvl == 2; });

    // The player makes the partner the leader, and leaves the guild.
    tap(secondGuildMember);
    waitFor(playerMenu);
    seconds(.3);
    picture("guild_posts");
    tap(fifthMenuEntry);
    confirm();
    until("the partner is the leader", [&] { return guild.leader == partner.record.id; });
    waitFor(leaveGuildButton);
    tap(leaveGuildButton);
    confirm();
    until("the player has left the guild", [] { return !myself().familyId; });
}

TEST_F(Social, TwoGuildsBecomeAlliesEnemiesAndAlliesAgain) {
    meet();
    demo::Role &hero = *server->accounts["hero"].gate->role, &partner = *server->accounts.findRole(other->id);
    hero.record.yb = partner.record.yb = 1000;  // ingots
    while (hero.record.lvl < 10) demo::gainExp(hero, 1000);
    SendEvent(Events::s_creathanghui, guildName, 0);  // founds a guild
    other->gate->Send(foundGuild, std::string(otherGuildName), int32_t{0});
    waitFor(newLeaderWindow);
    tap(closeNewLeaderButton);
    until("there are two guilds", [&] { return hero.record.familyId && partner.record.familyId; });

    // Each of the guilds asks the other one for an alliance. When one has accepted, they are allies.
    other->gate->Send(Events::s_tongmeng, hero.record.familyId);  // asks for an alliance
    seconds(.5);
    picture("guild_prompt");
    open(allianceWindow);
    waitFor(firstAllianceRequest);
    EXPECT_EQ(text(firstRequestLabel), otherGuildName);
    picture("guild_request");
    ConnectionManager::getConnection().Send(Events::s_tongmeng, partner.record.familyId);
    confirm();
    tap(acceptAllianceButton);
    waitForEnd(allianceRequests);
    other->gate->Send(answerAlliance, hero.record.familyId, int32_t{0});  // refuses the request of the player's guild
    seconds(.3);
    EXPECT_TRUE(Sides::isLeague(partner.record.familyId)) << "a refusal that comes later doesn't end the alliance";
    constexpr int32_t attackOtherGuilds = 3, cantAttackAllies = 101851;
    myself().fightState = attackOtherGuilds;
    EXPECT_EQ(whyNot(*ThingUtil::getThingById(partner.record.id)), cantAttackAllies);

    // A declaration of war makes them enemies for a day.
    open(guildWindow, 4);
    waitFor(secondGuild);
    picture("guild_allied");
    other->gate->Send(Events::s_xuanzhan, hero.record.familyId);  // declares a war
    until("the guilds are enemies", [&] { return Sides::isAttack(partner.record.familyId); });
    EXPECT_FALSE(Sides::isLeague(partner.record.familyId));
    until("the list of guilds shows the war", [&] { return text(secondGuildStateLabel).starts_with("已宣战"); });
    passDays(1);
    EXPECT_FALSE(Sides::isAttack(partner.record.familyId));
    EXPECT_TRUE(isShown(declareWarButton));

    // The player proposes another alliance, and the partner refuses it. Then the player can propose it again.
    tap(proposeAllianceButton);
    confirm();
    EXPECT_FALSE(isShown(proposeAllianceButton));
    other->gate->Send(answerAlliance, hero.record.familyId, int32_t{0});
    waitFor(proposeAllianceButton);

    // Only the leader of a guild sees the button to declare a war.
    constexpr int32_t member = 3, leader = 0;
    for (int32_t post : {member, leader}) {
        server->get<demo::Guilds>().of(hero).posts[hero.record.id] = post;
        hero.send(guildPostChanged, post);
        until("the button fits the player's post", [&] { return isShown(declareWarButton) == (post == leader); });
    }
    tap(guildPageButton);
    seconds(.5);
    picture("guild_info");

    // The guilds are allies again, until the one of the partner is dissolved.
    other->gate->Send(Events::s_tongmeng, hero.record.familyId);
    seconds(.5);
    int64_t ally = partner.record.familyId;
    ConnectionManager::getConnection().Send(answerAlliance, ally, int32_t{1});
    until("the guilds are allies again", [&] { return Sides::isLeague(ally); });
    other->gate->Send(Events::s_tongmeng, hero.record.familyId);
    seconds(.5);
    other->gate->Send(dissolveGuild, std::string());
    seconds(.5);
    EXPECT_FALSE(Sides::isLeague(ally));
    open(allianceWindow);
    waitForEnd(allianceRequests);  // no request is left
}

TEST_F(Social, AGuildsNewMemberBecomesADeputyAndIsExpelled) {
    meet();
    demo::Role &hero = *server->accounts["hero"].gate->role, &partner = *server->accounts.findRole(other->id);
    partner.record.yb = 1000;  // ingots
    while (hero.record.lvl < 10) demo::gainExp(hero, 1000);
    other->gate->Send(foundGuild, std::string(otherGuildName), int32_t{0});
    until("there is a guild", [&] { return partner.record.familyId; });
    SendEvent(Events::s_jionhc, otherGuildName, 0);  // asks to join the guild
    waitFor(messageWindow);
    picture("guild_welcome");
    confirm();
    waitFor(guildPage);
    until("the page shows the leader", [&] { return text(guildLeaderLabel) == partnerName; });
    other->gate->Send(Events::s_changedesc, std::string("今晚攻城"));  // changes the notice of the guild
    until("the page shows the leader's notice", [&] { return text(guildNoticeLabel) == "今晚攻城"; });

    // From the menu of the leader the player makes him a friend.
    tap(firstGuildMember);
    tap(secondMenuEntry);
    seconds(.2);
    other->gate->Send(Events::s_friendaddinfo, 0, int64_t{0});  // accepts the friend request
    until("the leader is the player's friend", [] { return !session<FriendDataControl>().getAllData()[0].empty(); });

    // The leader makes the player a deputy.
    auto& posts = server->get<demo::Guilds>().of(hero).posts;
    other->gate->Send(Events::s_fuhuizhang, hero.record.id, int32_t{1});  // makes this member a deputy
    until("the player is a deputy", [&] { return myself().familyState == demo::Guild::Deputy; });
    waitFor(firstGuildMember);
    closeNotices();  // the notice of a new skill
    tap(firstGuildMember);
    waitFor(playerMenu);
    seconds(.5);
    picture("guild_member");

    // The leader calls all members to an activity. The player refuses to come.
    constexpr int32_t activity = 17;
    other->gate->Send(summonGuild, activity);
    waitFor(messageWindow);
    picture("guild_summoned");
    tap(noButton);

    // A deputy can neither expel the leader nor add a player who hasn't asked.
    auto& stranger = server->accounts.createRole(server->accounts["third"], {"路人", 1, 2});
    SendEvent(Events::s_out_user, other->id);  // expels this member
    SendEvent(Events::s_tongyiadd, static_cast<int32_t>(stranger.record.id));
    seconds(.5);
    EXPECT_EQ(posts.size(), 2u);

    // The leader expels the player.
    other->gate->Send(Events::s_out_user, hero.record.id);
    waitFor(noGuildPage);
    EXPECT_EQ(myself().familyName, "");
}

TEST_F(Social, ARedPacketOfTheGuildBelongsToTheFirstWhoOpensIt) {
    constexpr int32_t ingots = 88;
    demo::Role& hero = enterAsGuildLeader();
    int64_t before = hero.get<demo::Bag>().count(ingot);
    SendEvent(Events::s_sendhongbao, 0, ingots, 1);  // gives a red packet to the guild
    waitFor(packetIcon);
    EXPECT_EQ(count(ingot), before - ingots);

    // The player opens his own packet.
    seconds(1);
    picture("guild_packet_waits");
    tap(packetIcon);
    waitFor(openPacketButton);
    seconds(.5);
    picture("guild_packet");
    tap(openPacketButton);
    waitFor(packetItem);
    seconds(.5);
    picture("guild_packet_opened");
    EXPECT_EQ(text(packetLabel), "恭喜抢到88元宝");  // "you have got 88 ingots"
    EXPECT_EQ(count(ingot), before);
    EXPECT_FALSE(isShown(packetIcon));
    tap(closeOpenedPacketButton);

    // The player gives another packet to the guild, but others have emptied it before he opens it.
    SendEvent(Events::s_sendhongbao, 0, ingots, 1);
    waitFor(packetIcon);
    server->get<demo::Guilds>().of(hero).packets.clear();
    tap(packetIcon);
    tap(openPacketButton);
    waitFor(packetLabel);
    EXPECT_EQ(text(packetLabel), "没有可以领取的红包");  // "no packet is left"
    waitForEnd(packetIcon);
    tap(closeEmptyPacketButton);

    // A new packet appears in the open window.
    open(packetWindow);
    SendEvent(Events::s_sendhongbao, 0, ingots, 1);
    waitFor(openPacketButton);
}

TEST_F(Social, TheGuildsDiceCanBeShakenOnceADayAfterHalfAnHourInTheGame) {
    demo::Role& role = enterAsGuildLeader();
    open(guildWindow);
    waitFor(guildPacketsTab);
    tap(guildPacketsTab);
    waitFor(shakeDiceButton);
    tap(shakeDiceButton);
    const int32_t& shakes = role.get<demo::GuildMembership>().shakes;

    // The player shakes the dice three times: at once, which is too early, after half an hour, and once more, which
    // doesn't count.
    constexpr int64_t halfAnHour = 1'900'000;  // in milliseconds, and a little more
    for (int expected : {0, 1, 1}) {
        SendEvent(Events::s_getYao);  // shakes the dice
        seconds(1);
        EXPECT_EQ(shakes, expected);
        if (!expected) server->advance(halfAnHour);
    }

    // On the next day the best player gets a letter with two rewards.
    passDays(1);
    until("the player has the letter", [&] {
        const auto& letters = role.get<demo::Mailbox>().letters;
        return !letters.empty() && letters.back().items.size() == 2;
    });
}

TEST_F(Social, MembersPutEquipmentIntoTheGuildsStoreTakeAndDestroyIt) {
    constexpr int32_t sword = 101100002, ring = 104000004;
    demo::Role& hero = enterGrown(20);
    makeGuild(hero);
    until("the player has a guild", [] { return myself().familyId; });
    auto& bag = hero.get<demo::Bag>();
    bag.give(sword);
    bag.give(ring);
    auto& store = server->get<demo::Guilds>().of(hero).store;
    auto slotOf = [](int32_t cid) { return "hanghui_cangku/" + std::to_string(cid); };
    auto tapItem = [&](int32_t cid) { tap(slotOf(cid)); };
    open(guildWindow, 2);
    waitFor(slotOf(sword));
    seconds(.5);
    for (int32_t item : {sword, ring}) {
        tapItem(item);
        choose(storeAction);
        confirm();
        seconds(.5);
    }
    picture("guild_store");
    EXPECT_EQ(store.size(), 2u);

    // While the player looks at the sword, somebody else takes it, and another item comes into its slot.
    hero.get<demo::GuildMembership>().give(100);  // points that the player pays with
    seconds(.5);
    tapItem(sword);
    auto [slot, thing] = *store.begin();
    ItemRecord other = *store.rbegin()->second;
    other.seq = slot;
    hero.send(itemStored, StoredItem{other});
    seconds(.5);
    choose(takeOutAction);
    seconds(.5);
    EXPECT_EQ(store.size(), 2u) << "the other item isn't taken";

    // The sword is there again, and the player takes it.
    hero.send(itemStored, StoredItem{*thing});
    seconds(.5);
    tapItem(sword);
    choose(takeOutAction);
    EXPECT_EQ(bag.count(sword), 1);

    // The button that destroys an item does nothing while no item is selected.
    tap(destroyButton);
    seconds(.2);
    EXPECT_FALSE(isShown(messageWindow));

    // The player is asked whether he destroys the ring. The question closes when the ring has disappeared meanwhile.
    tapItem(ring);
    for (Input::Kind finger : {Input::Press, Input::Release}) touch(finger, {40, 360});  // closes the tip
    tap(destroyButton);
    waitFor(messageWindow);
    SendEvent(Events::s_cuihuicangku, store.begin()->first, 1);  // destroys the item
    until("the ring is destroyed", [&] { return store.empty(); });
    until("the question is closed", [&] { return !isShown(messageWindow); });

    // The player destroys all items of some levels at once.
    tapItem(sword);
    choose(storeAction);
    confirm();
    seconds(.5);
    for (const char* part : {chooseLevelsButton, secondLevels, destroyManyButton}) {
        tap(part);
        seconds(.2);
    }
    confirm();
    until("the store is empty", [&] { return store.empty(); });

    // Buildings of the guild make its members stronger.
    hero.get<demo::GuildMembership>().give(100);
    int64_t life = myself().maxhp;
    SendEvent(Events::s_h_jianzhu_shengji, 1);  // raises a building of the guild
    until("the player has more life", [&] { return myself().maxhp > life; });
}

TEST_F(Social, TheRankingOfWingsListsOnlyPlayersWithWings) {
    constexpr int32_t wings = 103201400;
    meet();
    server->accounts.findRole(other->id)->get<demo::Bag>().wearNew(wings);
    open(rankingsWindow);
    waitFor(secondOfRanking);
    picture("rankings");
    tap(powerRankingTab);
    waitFor(secondOfRanking);
    seconds(1);
    picture("rankings_power");
    tap(wingsRankingTab);
    waitForEnd(secondOfRanking);
    waitFor(firstOfRanking);
    EXPECT_EQ(text(firstOfRankingLabel), partnerName);
    seconds(1);
    picture("rankings_wings");
}

}  // namespace
