#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

struct BattleRank;
struct OwnTitle;
struct PieceCount;
struct PlatformVip;
struct ScenePlace;
struct TowerState;
struct TreasureCounts;
struct TreasurePoints;
struct VipStates;

namespace Events {

inline constexpr EventOf<int32_t, int32_t> baoxiangpos{"baoxiangpos"};  // a treasure chest has appeared on this cell
inline constexpr CommandOf<void()> bigactivity_exit{"bigactivity_exit", 100134};
inline constexpr EventOf<std::string> deleteChatByName{"deleteChatByName"};  // removes all chat messages of this player
inline constexpr EventOf<int32_t, int32_t, int32_t> GETCHESTITEM{"GETCHESTITEM"};
inline constexpr EventOf<int32_t> jihuozuoqi{"jihuozuoqi"};  // the player has got this mount
inline constexpr EventOf<int32_t, std::optional<int32_t>> longcheng_zhanling{"longcheng_zhanling"};
// The battle for the guild city is over. The number is the player's place in the ranking.
inline constexpr EventOf<int32_t> longchengover{"longchengover"};
// The ranking of that battle has changed: the players, the player's own place, and the points of the sides.
inline constexpr EventOf<std::vector<BattleRank>, int32_t, std::vector<int32_t>> longchengzhanchenglist{
    "longchengzhanchenglist"};
inline constexpr CommandOf<void(int32_t)> playerselectfun{"playerselectfun", 102702};
inline constexpr EventOf<int32_t> playerzhuanzhi{"playerzhuanzhi"};  // the player wants to change to this class
inline constexpr CommandOf<int32_t()> REQ_DABAO_INFO{"REQ_DABAO_INFO", 100198};
// Asks how often the player has opened chests of this kind today. The answer raises UPDATE_OPEN_TIME.
inline constexpr EventOf<std::optional<int32_t>> REQ_OPEN_TIEM{"REQ_OPEN_TIEM"};
inline constexpr EventOf<> return_hero_zhaohuan{"return_hero_zhaohuan"};
inline constexpr CommandOf<void(int32_t, int32_t)> s_addtitle{"s_addtitle", 100204};
inline constexpr CommandOf<std::vector<OwnTitle>()> s_alltitle{"s_alltitle", 100203};
inline constexpr CommandOf<void(std::string)> s_changname{"s_changname", 100254};
inline constexpr CommandOf<void()> s_gongxun{"s_gongxun", 100678};
inline constexpr CommandOf<void()> s_hero_tran{"s_hero_tran", 100618};
inline constexpr CommandOf<void(int32_t)> s_qilinginfo{"s_qilinginfo", 101104};
inline constexpr CommandOf<int32_t(int32_t)> S_receiveBenyuan{"S_receiveBenyuan", 103204};
inline constexpr CommandOf<TreasureCounts()> s_tabaojifen{"s_tabaojifen", 102604};
inline constexpr EventOf<> s_tongtiangeng{"s_tongtiangeng"};
inline constexpr CommandOf<void(int32_t)> s_tongtianjoin{"s_tongtianjoin", 103109};
// The player climbs to the next floor of the tower. The number is the floor that he has cleared.
inline constexpr EventOf<int32_t> s_tongtiannext{"s_tongtiannext"};
inline constexpr EventOf<> s_tongtiantadatas{"s_tongtiantadatas"};
inline constexpr CommandOf<void()> s_tongtiantuichu{"s_tongtiantuichu", 103110};
inline constexpr CommandOf<TowerState()> s_tongtianxinxi{"s_tongtianxinxi", 103108};
inline constexpr CommandOf<VipStates()> s_vipdata{"s_vipdata", 103202};
inline constexpr EventOf<> s_xitong{"s_xitong"};
inline constexpr EventOf<> s_zhengyingtimes{"s_zhengyingtimes"};
inline constexpr EventOf<std::vector<OwnTitle>> TitleChange{"TitleChange"};
inline constexpr EventOf<> tongtianok{"tongtianok"};
inline constexpr EventOf<> updataZuoShangZhanDouLi{"updataZuoShangZhanDouLi"};
// How often the player has opened a chest today, and what he has won.
inline constexpr EventOf<int32_t, std::vector<int32_t>> UPDATE_OPEN_TIME{"UPDATE_OPEN_TIME"};
inline constexpr CommandOf<void()> upLvlShield{"upLvlShield", 101120};
inline constexpr EventOf<> upPlayerfun{"upPlayerfun"};
inline constexpr EventOf<> upzhangdouli_num{"upzhangdouli_num"};
// The seconds until the treasure chest comes back. Three windows have an event of their own for it; the third one is
// below. Without a value the second event only means that the window shall be drawn again.
inline constexpr EventOf<int32_t> XIULUOBAOZANG_UPDATE{"XIULUOBAOZANG_UPDATE"};
inline constexpr EventOf<std::optional<int32_t>> XIULUOBAOZANG_UPDATE2{"XIULUOBAOZANG_UPDATE2"};
inline constexpr EventOf<> zhenying_exit{"zhenying_exit"};
inline constexpr CommandOf<void(int32_t)> zhenying_join{"zhenying_join", 102204};

// For scripts: the game raises or hears the events below, and the other end is a script.
inline constexpr EventOf<std::vector<int32_t>> mofengtask{"mofengtask"};
// The player's treasures have changed: the points of each treasure, and the pieces that he has of it.
inline constexpr EventOf<std::vector<TreasurePoints>, std::vector<PieceCount>> r_zhenbaoxinxi{"r_zhenbaoxinxi"};
inline constexpr EventOf<> s_diaoxiang{"s_diaoxiang"};
inline constexpr CommandOf<void()> s_hero_heti{"s_hero_heti", 100804};
inline constexpr EventOf<int32_t, int32_t, int32_t> r_zhuizong{"r_zhuizong"};  // where another player is: scene, x, y
inline constexpr CommandOf<void(int32_t index)> s_tongtianjihuo{"s_tongtianjihuo", 103113};
inline constexpr EventOf<> s_tongtiankejihuo{"s_tongtiankejihuo"};
inline constexpr EventOf<> s_tongtianstart{"s_tongtianstart"};
inline constexpr CommandOf<std::vector<int32_t>()> S_TransToSevenFloor{"S_TransToSevenFloor", 102214};
inline constexpr CommandOf<ScenePlace(int64_t role)> s_zhuizong{"s_zhuizong", 100209};
inline constexpr EventOf<PlatformVip> squillodata{"squillodata"};
inline constexpr EventOf<> UPDATE_TANBAOLING_RECEIVE_STATE{"UPDATE_TANBAOLING_RECEIVE_STATE"};
inline constexpr EventOf<int32_t> XIULUOBAOZANG_UPDATE3{"XIULUOBAOZANG_UPDATE3"};
inline constexpr EventOf<> qunmo_boshu{"qunmo_boshu"};
inline constexpr EventOf<> qunmobosshp{"qunmobosshp"};
inline constexpr EventOf<> s_kuafudatatimes{"s_kuafudatatimes"};
inline constexpr EventOf<std::vector<BattleRank>, int32_t> s_kuafulist_datas{"s_kuafulist_datas"};
inline constexpr EventOf<> s_pkingdatatimes{"s_pkingdatatimes"};
inline constexpr EventOf<> s_shaluzhanchangtime{"s_shaluzhanchangtime"};
// The ranking of a battle has changed: the players, and the player's own place. Each battle has its own event, and
// BattleNotices.cpp chooses it by the scene.
inline constexpr EventOf<std::vector<BattleRank>, int32_t> s_shanlulistdatas{"s_shanlulistdatas"};
inline constexpr EventOf<std::vector<BattleRank>, int32_t> s_shijiebosslistdata{"s_shijiebosslistdata"};
inline constexpr EventOf<> s_shijiebossuptime{"s_shijiebossuptime"};
inline constexpr EventOf<> s_shuiyuzhenfengtime{"s_shuiyuzhenfengtime"};
inline constexpr EventOf<std::vector<BattleRank>, int32_t> s_zhenyinglistdatas{"s_zhenyinglistdatas"};
inline constexpr EventOf<> up_lcgongxianinfo{"up_lcgongxianinfo"};

}  // namespace Events
