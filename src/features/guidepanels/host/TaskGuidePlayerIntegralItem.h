#pragma once
#include "renwuyindao_gongchenglistUI.h"

// A place in the rankings that guide panels show: of a player, a guild or a camp.
struct ScoreRow {
    int32_t num;  // from 0
    std::string name;
    int64_t jifen;
};
struct TaskGuidePlayerIntegralItem : renwuyindao_gongchenglistUI {
    void dataSource(const ScoreRow& row) {
        lab_paiming.text(std::to_string(row.num + 1));
        lab_name.text(row.name);
        lab_jf.text(std::to_string(row.jifen));
    }
};
