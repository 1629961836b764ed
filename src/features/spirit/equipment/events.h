#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

#include <vector>

struct EquipVO;
struct SpiritChoice;

namespace Events {

inline constexpr EventOf<SpiritChoice> change_shengxing_cc{"change_shengxing_cc"};
inline constexpr EventOf<int32_t, int32_t> change_shengxing_sj_sx_cc{"change_shengxing_sj_sx_cc"};  // wanted, part
inline constexpr EventOf<> return_chuancheng_yuanshen{"return_chuancheng_yuanshen"};
inline constexpr EventOf<> return_shengji_yuanshen{"return_shengji_yuanshen"};
inline constexpr EventOf<> return_shengxing_yuanshen{"return_shengxing_yuanshen"};
inline constexpr EventOf<> s_expnum_yuanshen{"s_expnum_yuanshen"};
inline constexpr EventOf<int32_t, int32_t> send_yuanshen_chuang{"send_yuanshen_chuang"};
inline constexpr EventOf<int32_t> send_yuanshen_qianghua{"send_yuanshen_qianghua"};  // part
inline constexpr EventOf<int32_t, std::vector<OwnSlot>> send_yuanshen_shengji{"send_yuanshen_shengji"};
inline constexpr EventOf<std::vector<std::shared_ptr<EquipVO>>> shengji_yuanshen{"shengji_yuanshen"};
inline constexpr EventOf<int32_t> up_expnum_yuanshen{"up_expnum_yuanshen"};  // fed
inline constexpr EventOf<SpiritChoice> updata_yuansheng_chuangcheng{"updata_yuansheng_chuangcheng"};

// For scripts.
inline constexpr EventOf<> send_yuanshen_data{"send_yuanshen_data"};

}  // namespace Events
