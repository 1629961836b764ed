/*
 * Couples the names of events and commands with the types that they carry; a command also has a
 * number and the type of its answer.
 */
#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

// Declared only so that the command types can name them. Code that reads an answer needs the
// definitions in messages.h.
struct ActivityRanking;
struct ActivityRecords;

namespace Events {

inline constexpr EventOf<int32_t, int32_t, bool> return_hdawarddata{"return_hdawarddata"};
// Takes no arguments: one answer brings the records grouped by activity.
inline constexpr CommandOf<std::vector<ActivityRecords>()> send_god_money_alljilu{"send_god_money_alljilu", 102613};
inline constexpr CommandOf<ActivityRanking(int32_t kind, int32_t id)> send_xinhdrankdata{"send_xinhdrankdata", 103505};
inline constexpr EventOf<> up_touziyuekadatas{"up_touziyuekadatas"};
inline constexpr EventOf<> up_yijiejilu_data{"up_yijiejilu_data"};

// For scripts.
inline constexpr EventOf<> up_shenzhuang_botton{"up_shenzhuang_botton"};
inline constexpr EventOf<> updata_choujiang_botton{"updata_choujiang_botton"};
inline constexpr EventOf<> updata_zhengfu_botton{"updata_zhengfu_botton"};
inline constexpr EventOf<> upshenqijihuo_data{"upshenqijihuo_data"};
inline constexpr EventOf<> upyoushangshenqi_zuling2{"upyoushangshenqi_zuling2"};
inline constexpr EventOf<> xinchangedaychong{"xinchangedaychong"};

}  // namespace Events
