#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <string>

class Value;

namespace Events {

inline constexpr EventOf<bool> channa_updata{"channa_updata"};   // opens or closes the list of chat channels
inline constexpr EventOf<int32_t> guanzhutishi{"guanzhutishi"};  // removes a prompt above the globe, by its number
inline constexpr EventOf<bool> mobile_renwu_visible{"mobile_renwu_visible"};      // shows or hides the list of tasks
inline constexpr EventOf<bool> mobile_zhukong_visible{"mobile_zhukong_visible"};  // the same for the lower panel
inline constexpr EventOf<bool> MobileJingJianMoShi{"MobileJingJianMoShi"};  // begins or ends the clear-screen mode
inline constexpr EventOf<> player_money_update{"player_money_update"};
inline constexpr EventOf<bool> playerexpchange{"playerexpchange"};  // true if the player has reached a new level
inline constexpr EventOf<> r_paodianchongzhi{"r_paodianchongzhi"};  // the scene has given the player experience
// Whether there is a next VIP level, that level, the bosses that the player has killed for it, and how many it needs.
inline constexpr EventOf<bool, int32_t, int32_t, int32_t> role_vipup{"role_vipup"};
inline constexpr EventOf<> s_fistchongzhitequan{"s_fistchongzhitequan"};
inline constexpr EventOf<bool> s_liaotianshow{"s_liaotianshow"};             // shows or hides the chat
inline constexpr EventOf<> s_liaotianshow_bool{"s_liaotianshow_bool"};       // opens the window of the chat
inline constexpr EventOf<std::string> sendsevergonggao{"sendsevergonggao"};  // a text for the announcements
// How many red packets of the codex (图鉴) wait for the player.
inline constexpr EventOf<std::optional<int32_t>> showred_tujianredbag{"showred_tujianredbag"};
inline constexpr EventOf<int32_t> update_huodongtishi{"update_huodongtishi"};      // the number of a server's notice
inline constexpr EventOf<Value, bool> update_meirihuodong{"update_meirihuodong"};  // an activity begins or ends

// For scripts: the game itself sends these events, but only scripts listen to them.
inline constexpr EventOf<> baozangxian{"baozangxian"};
inline constexpr EventOf<> bianqiantishi_gan{"bianqiantishi_gan"};
inline constexpr EventOf<std::string, std::string> changebuttonskin{"changebuttonskin"};  // the button and its picture
inline constexpr EventOf<> chongzhi_supershowboo{"chongzhi_supershowboo"};
inline constexpr EventOf<> huishoutishi{"huishoutishi"};
// A dungeon begins or ends that hides most of the main screen. Without a value the present mode is applied again.
inline constexpr EventOf<std::optional<bool>> MobileIntoFuBenJingJian{"MobileIntoFuBenJingJian"};
inline constexpr EventOf<std::string> removeyoushangbut{"removeyoushangbut"};  // the name of an activity's button
inline constexpr EventOf<bool> return_email_gantanhao{"return_email_gantanhao"};
inline constexpr EventOf<> return_shengxing_gantanhao{"return_shengxing_gantanhao"};
inline constexpr EventOf<bool> s_qianghuaistrue{"s_qianghuaistrue"};
inline constexpr EventOf<> send_vip_libaoTi{"send_vip_libaoTi"};
inline constexpr EventOf<> showShenBingGan{"showShenBingGan"};
inline constexpr EventOf<int32_t, std::string> showyoushangbut{"showyoushangbut"};  // the row and the button's name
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
