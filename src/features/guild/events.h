/*
 * Declares the guild's events and commands as typed constants, so a sender and its handlers need
 * to share only this header. An EventOf carries just its argument types. A CommandOf adds a number
 * and a function signature: the parameters go out, and the return type comes back in the answer.
 * Both kinds are raised with SendEvent, as relations.cpp does with s_tongmeng, whose answer
 * GuildRelations then handles through reply().
 */
#pragma once
#include "base/event.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// Code that reads the fields of these types must include messages.h, which defines all of them but
// RedPacketSent.
struct ExpPacketState;
struct GuildApplicant;
struct GuildBuildings;
struct GuildLine;
struct GuildPacket;
struct GuildShaker;
struct GuildShakes;
struct RedPacketSent;

namespace Events {

inline constexpr EventOf<> membersChanged{"membersChanged"};
// The player has joined or left a guild. Windows that belong to the guild close.
inline constexpr EventOf<> membershipEnds{"membershipEnds"};
// The red packets from which the player can still take a share.
inline constexpr EventOf<std::vector<GuildPacket>> r_getHongbaojilu{"r_getHongbaojilu"};
// The player's points and rolls in the dice game, and the ranking of the members.
inline constexpr EventOf<int32_t, int32_t, std::vector<GuildShaker>> r_getYaoList{"r_getYaoList"};
inline constexpr EventOf<GuildBuildings> r_h_tuteng{"r_h_tuteng"};
inline constexpr EventOf<> r_myfamilyinfo{"r_myfamilyinfo"};
// Raised once GuildRelations has replaced both lists of requests. The window of requests then
// redraws, and closes if none is left.
inline constexpr EventOf<> returnTongmengQingqiu{"returnTongmengQingqiu"};
inline constexpr EventOf<> s_cangkujilu{"s_cangkujilu"};
inline constexpr CommandOf<void(std::string text)> s_changedesc{"s_changedesc", 100560};
inline constexpr EventOf<std::string, int32_t> s_creathanghui{"s_creathanghui"};  // as for foundGuild
inline constexpr EventOf<> s_delfamily{"s_delfamily"};
inline constexpr CommandOf<void()> s_exitfamily{"s_exitfamily", 100568};
inline constexpr EventOf<RedPacketSent> s_gengxinhongbao{"s_gengxinhongbao"};
inline constexpr CommandOf<void(int32_t)> s_getHongbao{"s_getHongbao", 100630};
inline constexpr CommandOf<std::vector<GuildPacket>()> s_getHongbaojilu{"s_getHongbaojilu", 100634};
inline constexpr CommandOf<std::array<int32_t, 4>()> s_getYao{"s_getYao", 100750};
// GuildShakes holds the rolls before the points, the reverse of r_getYaoList. Both are int32_t, so
// the compiler won't notice a swap.
inline constexpr CommandOf<GuildShakes()> s_getYaoList{"s_getYaoList", 100751};
inline constexpr CommandOf<int32_t(int32_t)> s_h_jianzhu_shengji{"s_h_jianzhu_shengji", 101105};
inline constexpr CommandOf<std::vector<GuildApplicant>()> s_h_sqlist{"s_h_sqlist", 100564};
inline constexpr EventOf<> s_h_tuteng{"s_h_tuteng"};
inline constexpr EventOf<int32_t> s_hanghuizhaoji{"s_hanghuizhaoji"};  // the id of the activity
inline constexpr CommandOf<void()> s_hclvlup{"s_hclvlup", 100562};
inline constexpr CommandOf<std::vector<GuildLine>(int32_t)> s_hjulu{"s_hjulu", 100594};
inline constexpr CommandOf<void(std::string name, int32_t kind)> s_jionhc{"s_jionhc", 100552};
inline constexpr CommandOf<void(int32_t)> s_juanxianmoney{"s_juanxianmoney", 100586};
inline constexpr CommandOf<void(int32_t)> s_jujueadd{"s_jujueadd", 100565};
inline constexpr EventOf<> s_myfamilyinfo{"s_myfamilyinfo"};
inline constexpr CommandOf<void(int32_t, int32_t, int32_t)> s_sendhongbao{"s_sendhongbao", 100629};
// After the answer GuildRelations records the request under the current server time, replacing an
// earlier one to the same guild.
inline constexpr CommandOf<void(int64_t guild)> s_tongmeng{"s_tongmeng", 100524};
inline constexpr CommandOf<void(int32_t)> s_tongyiadd{"s_tongyiadd", 100569};
inline constexpr EventOf<> u_jionhnaghui{"u_jionhnaghui"};
// GuildRelations doesn't handle this answer. It adds a war when warChanged brings state 1, or from
// the list of enemies.
inline constexpr CommandOf<void(int64_t)> s_xuanzhan{"s_xuanzhan", 100535};
// Both settings travel together, so a sender that changes one must pass the other's current value.
// `isOpen` is the opposite of GuildRecord::zidong: with zidong 1 and the choice "3转以上", the
// store's settings send false and 1003.
inline constexpr EventOf<bool, int32_t> s_zidongfamily{"s_zidongfamily"};  // isOpen, level

// For scripts.
inline constexpr EventOf<> r_jinghongbao{"r_jinghongbao"};
inline constexpr EventOf<std::vector<GuildPacket>> r_getHongbaojilu1{"r_getHongbaojilu1"};  // as r_getHongbaojilu
// Sent when the state in ExpPacketState is 0, with `first`, `second` and `third` in that order.
// Any other state raises r_jinghongbao instead.
inline constexpr EventOf<std::vector<int32_t>> r_sendjinghongbao{"r_sendjinghongbao"};

}  // namespace Events
