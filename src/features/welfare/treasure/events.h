/*
 * Names the signals that pass between the windows of the treasure hunt, its control and scripts.
 * An EventOf has just a name and the types of its arguments, while a CommandOf also carries a
 * message number and can go to the server, with its answer as the return type.
 */
#pragma once
#include "base/event.h"

#include <cstdint>
#include <memory>
#include <vector>

// Declarations are enough to name these types in the signatures below; code that reads an answer
// also needs messages.h.
struct MiBaoVo;
struct PropsVO;
struct TreasureWon;

namespace Events {

inline constexpr EventOf<> baozangplayeff{"baozangplayeff"};
inline constexpr EventOf<std::vector<std::shared_ptr<PropsVO>>, int32_t> baozanglistData{"baozanglistData"};
inline constexpr EventOf<> baozangnewbie{"baozangnewbie"};
// The server stops sending the finds of other players.
inline constexpr CommandOf<void()> closebaozang{"closebaozang", 102602};
inline constexpr EventOf<> jifenchange{"jifenchange"};
inline constexpr EventOf<int32_t, int32_t> s_baozangduihuan{"s_baozangduihuan"};  // the item and its page
inline constexpr EventOf<int32_t> s_choujiang{"s_choujiang"};                     // the number of draws
// Sent when BaozangGan starts and again whenever the window opens.
inline constexpr CommandOf<MiBaoVo()> send_baozangmibao_info{"send_baozangmibao_info", 102606};
inline constexpr CommandOf<TreasureWon()> send_mibaoaward_info{"send_mibaoaward_info", 102614};
inline constexpr CommandOf<void(int32_t count)> send_mibaoxunaward_info{"send_mibaoxunaward_info", 102609};
inline constexpr EventOf<> upmibao_btnsdatas_info{"upmibao_btnsdatas_info"};

// For scripts.
inline constexpr EventOf<> send_mibaojilus{"send_mibaojilus"};
inline constexpr EventOf<> mibaoduihuan_boo{"mibaoduihuan_boo"};
inline constexpr EventOf<> s_baozangduihuangan{"s_baozangduihuangan"};
inline constexpr EventOf<> up_mibaogantanhao{"up_mibaogantanhao"};

}  // namespace Events
