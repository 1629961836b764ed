#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

#include <optional>
#include <vector>

struct EquipVO;
struct SpiritChoice;

namespace Events {

// Chooses a spirit for an inheritance (传承), in which one spirit hands its level and its stars on to another.
inline constexpr EventOf<SpiritChoice> change_shengxing_cc{"change_shengxing_cc"};
// Shows a spirit on a page of the window. The values are the number of the page, the spirit, and for the page of the
// inheritance whether the spirit is chosen for it.
inline constexpr EventOf<int32_t, SpiritChoice, std::optional<bool>> change_shengxing_sj_sx_cc{
    "change_shengxing_sj_sx_cc"};
inline constexpr EventOf<> return_chuancheng_yuanshen{"return_chuancheng_yuanshen"};
inline constexpr EventOf<> return_shengji_yuanshen{"return_shengji_yuanshen"};
inline constexpr EventOf<> return_shengxing_yuanshen{"return_shengxing_yuanshen"};
// Asks the server how much experience the spirits have got today.
inline constexpr CommandOf<int32_t()> s_expnum_yuanshen{"s_expnum_yuanshen", 101132};
inline constexpr CommandOf<void(int32_t, int32_t)> send_yuanshen_chuang{"send_yuanshen_chuang", 101135};
// Tries to give a worn spirit another star. The values are its part, and a number that the server ignores.
inline constexpr EventOf<int32_t, std::optional<int32_t>> send_yuanshen_qianghua{"send_yuanshen_qianghua"};
inline constexpr CommandOf<void(int32_t, std::vector<OwnSlot>)> send_yuanshen_shengji{"send_yuanshen_shengji", 101134};
inline constexpr EventOf<std::vector<std::shared_ptr<EquipVO>>> shengji_yuanshen{"shengji_yuanshen"};
inline constexpr EventOf<int32_t> up_expnum_yuanshen{"up_expnum_yuanshen"};  // the experience that was got today
// The player has chosen a spirit for an inheritance in the bag. The second value is the NewYuanShenBag::Mode in which
// the bag was opened.
inline constexpr EventOf<SpiritChoice, int32_t> updata_yuansheng_chuangcheng{"updata_yuansheng_chuangcheng"};

inline constexpr EventOf<> showtujing{"showtujing"};              // shows where the player gets spirits
inline constexpr EventOf<> showyuanshen_pro{"showyuanshen_pro"};  // shows or hides the sum of all attributes

// For scripts.
inline constexpr EventOf<int32_t> changeyuanshentap{"changeyuanshentap"};  // tab
inline constexpr EventOf<> send_yuanshen_data{"send_yuanshen_data"};

}  // namespace Events
