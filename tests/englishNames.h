/*
 * Gives tests readable names for commands that the program declares under Events, without
 * declaring any command itself. Each name is a reference, so sending through it uses the very same
 * object, with the same type and arguments, as sending through the Events name. The references are
 * bound at compile time and are inline, so many test files can include this header and still share
 * one definition of each. Renaming or removing a command in one of the included headers stops this
 * file from compiling until its line here is adapted.
 */
#pragma once
#include "combat/events.h"
#include "combat/skills/events.h"
#include "features/activities/frame/events.h"
#include "features/character/holyspirit/events.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/castle/events.h"
#include "features/crossserver/duels/events.h"
#include "features/dungeons/defence/events.h"
#include "features/dungeons/events.h"
#include "features/dungeons/team/events.h"
#include "features/forge/insurance/events.h"
#include "features/goals/road/events.h"
#include "features/guild/events.h"
#include "features/guild/window/events.h"
#include "features/mall/trade/events.h"
#include "features/opsactivities/lottery/events.h"
#include "features/opsactivities/seek/events.h"
#include "features/social/friends/events.h"
#include "features/social/team/events.h"
#include "features/tasks/bounty/events.h"
#include "features/tasks/daily/events.h"
#include "features/tasks/escort/events.h"
#include "features/tasks/tracker/events.h"
#include "features/welfare/treasure/events.h"
#include "gamedata/events.h"
#include "screens/widgets/events.h"
#include "session/events.h"

// English names for commands to the server whose own names are Chinese. Scripts of packages use the Chinese ones.
namespace orders {

// Tasks.
inline constexpr auto& buyDailyTask = Events::s_buyRichangnum;
// The prefix `s_` is no sure sign of a command: this one has none, and others below begin with
// `S_` or `send_`.
inline constexpr auto& finishDailyTask = Events::yijianwancheng;  // for a price
inline constexpr auto& finishLoopTask = Events::S_get_Loop;       // for a price
inline constexpr auto& claimLoopBonus = Events::lingquloop;
inline constexpr auto& askBounties = Events::s_xuanshang;
inline constexpr auto& refreshBounties = Events::upforgeequiplvlshua;
// The right side must repeat the declared spelling letter by letter. A test in floors.cpp demands
// that an event's C++ name equals its text for scripts, so a new spelling has to change both, and
// the scripts that use it.
inline constexpr auto& acceptTask = Events::s_accpet;
inline constexpr auto& giveUpTask = Events::S_quitPrestigeTask;
inline constexpr auto& claimEscortAgain = Events::s_awarddart;  // the reward for a cart, once more for a price
inline constexpr auto& claimRoadReward = Events::send_zhengfu_award;

// Guilds and teams.
inline constexpr auto& joinGuild = Events::s_jionhc;
inline constexpr auto& leaveGuild = Events::s_exitfamily;
inline constexpr auto& handGuildOver = Events::s_zhuangrang;
inline constexpr auto& putIntoGuildStore = Events::s_juanxian;
inline constexpr auto& sendRedPacket = Events::s_sendhongbao;
inline constexpr auto& openRedPacket = Events::s_getHongbao;
inline constexpr auto& askDiceRanking = Events::s_getYaoList;
inline constexpr auto& createTeam = Events::creat_team_data;
inline constexpr auto& applyForTeam = Events::s_shenq_team;
inline constexpr auto& acceptForTeam = Events::tong_team;
inline constexpr auto& disbandTeam = Events::s_destroy_team;
inline constexpr auto& addFriends = Events::s_addfriend;
inline constexpr auto& listFriendRequests = Events::s_friendsend;

// Battles and dungeons.
inline constexpr auto& enterBattle = Events::into_Battlefield;
inline constexpr auto& enterFoundBattle = Events::MobileKuaFuIntoBattleground;  // after `matchFound`
inline constexpr auto& revive = Events::player_fuhuo;
inline constexpr auto& signUpForSiege = Events::applytolvekgongcheng;
inline constexpr auto& claimThroneReward = Events::RECEIVE_WANGZUO_AWARD;
inline constexpr auto& askDuelTasks = Events::S_1v1Task;
inline constexpr auto& claimDuelTask = Events::S_lvlAward;
// Upper and lower case count here: this name has `1V1`, while that of `askDuelTasks` has `1v1`.
inline constexpr auto& buyInHonourShop = Events::S_1V1BuyShop;
inline constexpr auto& sweepDungeon = Events::s_saodang;  // its rewards without a fight
inline constexpr auto& enterTeamDungeonAlone = Events::teamfuben_baomingSingleGoto;
inline constexpr auto& claimDefenceReward = Events::s_awadFengMo;

// Items and activities.
inline constexpr auto& insure = Events::s_toubao;
inline constexpr auto& setInfusedStone = Events::s_zhulingxq;
inline constexpr auto& askToTrade = Events::s_jiaoyi;
inline constexpr auto& agreeToTrade = Events::tradingMsg;
inline constexpr auto& buyLotteryShare = Events::send_yunhaoli_award;
// The ending `_award` doesn't tell what a command does: `claimRoadReward` and `buyLotteryShare`
// stand for names with the same ending.
inline constexpr auto& seek = Events::send_xunzhao_award;
inline constexpr auto& askTreasures = Events::send_baozangmibao_info;
inline constexpr auto& turnTreasureWheel = Events::send_mibaoaward_info;
// This name differs from the one for `turnTreasureWheel` only by the letters `xun`. If both
// commands take the same arguments, the compiler can't notice when they are swapped.
inline constexpr auto& claimMilestone =
    Events::send_mibaoxunaward_info;  // a reward for so many points of the treasure hunt
inline constexpr auto& askSecretBooks = Events::send_mijineng_infos;
inline constexpr auto& askActivityRanking = Events::send_xinhdrankdata;

}  // namespace orders
