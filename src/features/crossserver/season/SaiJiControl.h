#pragma once
#include "config/GlobalConfig.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/season/messages.h"
#include "features/crossserver/season/SeasonCalendar.h"
#include "features/dungeons/team/messages.h"
#include "gamedata/Scenes.h"
#include "script/session.h"

// The season, a monthly contest between players of all servers, see SeasonCalendar. This class sends the player's
// commands, and keeps his coins of the season, with which he can bet and buy.
class SaiJiControl : public BaseControl {
public:
    SaiJiControl();

    static SeasonCalendar now() { return SeasonCalendar(GlobalConfig::serverTime()); }
    static const Value& getJsonData() { return SeasonCalendar::terms(); }
    static KuaFuDataControl::Battle& getDataObj() { return session<KuaFuDataControl>().kuafuDic[Map_Saiji]; }
    static std::string divisionName(int32_t division);

    void s_baoMing(int32_t division) { con.Send(signUpForSeason, Map_Saiji, division); }
    void s_enterMap() { con.Send(enterSeasonCamp); }
    void s_paihang(int32_t division) { con.Send(askBattleRanking, RankingOf{Map_Saiji, division}); }
    void s_diyipaihang() { con.Send(listChampions); }
    void s_taskList() { con.Send(listSeasonTasks); }
    void s_duizhenTu() { con.Send(askBracket); }
    void s_juesai() { con.Send(listFinalists); }
    void s_sendhua(int64_t id, int32_t flowers) { con.Send(giveSeasonFlowers, id, flowers); }
    void s_xiazhu(int64_t id, int32_t amount) { con.Send(betOnSeason, id, amount); }
    void s_xiazhuJulu() { con.Send(listBets); }
    // Buys in the season's shop. With 0 as the item it only asks what the player has bought.
    void buyShop(int32_t item, int32_t count) { con.Send(useSeasonShop, item, count); }

    int32_t money = 0;                   // the player's coins of the season
    std::map<int32_t, int32_t> shopdic;  // how many of each item the player has bought

private:
    void finalistsCame(const std::vector<Finalist>& finalists);

    std::map<int64_t, int32_t> flowers_;  // how many flowers each finalist has got, by the id of his role
};

inline SaiJiControl& season() { return session<SaiJiControl>(); }
