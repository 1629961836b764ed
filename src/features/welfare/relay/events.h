/*
 * Lets scripts hear answers of the server: a control takes the reply to a command and sends its
 * content on as a separate event. Some events run the other way, as requests from scripts that are
 * answered with another event.
 */
#pragma once
#include "base/event.h"

#include <cstdint>
#include <string>
#include <vector>

struct LevelAward;
struct KindAward;

namespace Events {

inline constexpr CommandOf<void(LevelAward)> sendlvlaward{"sendlvlaward", 100640};

// For scripts.
inline constexpr EventOf<int32_t> sendawardgiftdata{"sendawardgiftdata"};  // the number of the list of rewards
inline constexpr EventOf<int32_t, int32_t> r_chongbai_num{"r_chongbai_num"};
inline constexpr EventOf<> r_chongbai_other{"r_chongbai_other"};
inline constexpr EventOf<std::vector<int32_t>> r_up_timebuynum{"r_up_timebuynum"};
// Sent for `isType` 3; 2 leads to returnsolvane and 1 to returnvmq, while other values are
// dropped.
inline constexpr EventOf<KindAward> returncobrell{"returncobrell"};
inline constexpr EventOf<KindAward> returnsolvane{"returnsolvane"};
inline constexpr EventOf<KindAward> returnvmq{"returnvmq"};
inline constexpr EventOf<> s_jierihuodong{"s_jierihuodong"};
inline constexpr EventOf<> s_kaifumubiao{"s_kaifumubiao"};
// Answered by sendawardgiftdata with 3000 if isHeOrOpen() holds, else with 10999 while openday()
// is below 7, else by removeyoushangbut.
inline constexpr EventOf<> s_kaifumubiaodata{"s_kaifumubiaodata"};
inline constexpr CommandOf<std::vector<std::string>()> s_newbossname{"s_newbossname", 101824};
inline constexpr EventOf<> s_yuanbaoformedata{"s_yuanbaoformedata"};
inline constexpr CommandOf<void(std::string code)> sendjihuomadata{"sendjihuomadata", 101903};
inline constexpr CommandOf<void(KindAward)> sendsolvaneaward{"sendsolvaneaward", 100202};
inline constexpr CommandOf<std::vector<int32_t>()> up_timebuynum{"up_timebuynum", 100648};
// Also sent in reply to updataWingTishi, even if nothing has changed.
inline constexpr EventOf<bool> upchibangdata{"upchibangdata"};
inline constexpr EventOf<> updataWingTishi{"updataWingTishi"};
inline constexpr EventOf<std::vector<std::string>> updata_newbossname{"updata_newbossname"};
inline constexpr EventOf<bool> upjieri_buttonshow{"upjieri_buttonshow"};
inline constexpr EventOf<> youshanglevelup{"youshanglevelup"};

}  // namespace Events
