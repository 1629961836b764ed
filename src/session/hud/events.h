#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <string>

class Value;

namespace Events {

inline constexpr EventOf<bool> channa_updata{"channa_updata"};
inline constexpr EventOf<int32_t> guanzhutishi{"guanzhutishi"};                   // type
inline constexpr EventOf<bool> mobile_renwu_visible{"mobile_renwu_visible"};      // on
inline constexpr EventOf<bool> mobile_zhukong_visible{"mobile_zhukong_visible"};  // on
inline constexpr EventOf<bool> MobileJingJianMoShi{"MobileJingJianMoShi"};        // on
inline constexpr EventOf<> player_money_update{"player_money_update"};
inline constexpr EventOf<bool> playerexpchange{"playerexpchange"};  // isLevel
inline constexpr EventOf<> r_paodianchongzhi{"r_paodianchongzhi"};
inline constexpr EventOf<bool, int32_t, int32_t, int32_t> role_vipup{"role_vipup"};  // on, vip, done, needed
inline constexpr EventOf<> s_fistchongzhitequan{"s_fistchongzhitequan"};
inline constexpr EventOf<bool> s_liaotianshow{"s_liaotianshow"};  // on
inline constexpr EventOf<> s_liaotianshow_bool{"s_liaotianshow_bool"};
inline constexpr EventOf<std::string> sendsevergonggao{"sendsevergonggao"};                     // text
inline constexpr EventOf<std::optional<int32_t>> showred_tujianredbag{"showred_tujianredbag"};  // waiting
inline constexpr EventOf<int32_t> update_huodongtishi{"update_huodongtishi"};                   // notice
inline constexpr EventOf<Value, bool> update_meirihuodong{"update_meirihuodong"};               // row, on

// For scripts.
inline constexpr EventOf<> baozangxian{"baozangxian"};
inline constexpr EventOf<> bianqiantishi_gan{"bianqiantishi_gan"};
inline constexpr EventOf<std::string, std::string> changebuttonskin{"changebuttonskin"};  // name, skin
inline constexpr EventOf<> chongzhi_supershowboo{"chongzhi_supershowboo"};
inline constexpr EventOf<> huishoutishi{"huishoutishi"};
// A dungeon that wants a clear screen has begun or is over; nothing when GlobalVar.isIntoFuBen says so already.
inline constexpr EventOf<std::optional<bool>> MobileIntoFuBenJingJian{"MobileIntoFuBenJingJian"};
inline constexpr EventOf<std::string> removeyoushangbut{"removeyoushangbut"};  // name
inline constexpr EventOf<bool> return_email_gantanhao{"return_email_gantanhao"};
inline constexpr EventOf<> return_shengxing_gantanhao{"return_shengxing_gantanhao"};
inline constexpr EventOf<bool> s_qianghuaistrue{"s_qianghuaistrue"};
inline constexpr EventOf<> send_vip_libaoTi{"send_vip_libaoTi"};
inline constexpr EventOf<> showShenBingGan{"showShenBingGan"};
inline constexpr EventOf<int32_t, std::string> showyoushangbut{"showyoushangbut"};  // type, name
inline constexpr EventOf<> up_tolvek_state{"up_tolvek_state"};
inline constexpr EventOf<> up_zhuansheng_lvls{"up_zhuansheng_lvls"};
inline constexpr EventOf<> update_shijiebosssstime{"update_shijiebosssstime"};
inline constexpr EventOf<bool> updateChengjiuTishi{"updateChengjiuTishi"};
inline constexpr EventOf<> upmezhukong_redpoint{"upmezhukong_redpoint"};
inline constexpr EventOf<> upqiling_gantanhaotishi{"upqiling_gantanhaotishi"};
inline constexpr EventOf<> upqianghua_gan{"upqianghua_gan"};
inline constexpr EventOf<> uphero_chibangboo{"uphero_chibangboo"};
inline constexpr EventOf<> upshenshi_gan{"upshenshi_gan"};
inline constexpr EventOf<> upzhaunsehng_redpoint{"upzhaunsehng_redpoint"};
inline constexpr EventOf<bool> upzuoqi_showtishigan{"upzuoqi_showtishigan"};

}  // namespace Events
