#pragma once
#include "gamedata/DateUtil.h"
#include "session/guide/TaskGuidePlayerIntegralItem.h"
#include "world/notices/events.h"

// Beside a battle for points: how long it lasts, what the player has gained, who is ahead, and the way out. Nothing is
// known of it until the server has told.
template <class Layout> class PointsGuide : public Layout {
public:
    PointsGuide() {
        this->click(this->but_tuichu, [] { SendEvent(Events::zhenying_exit); });
        follow(*this, [] {
            return isTold() ? DateUtil::getPeriodTimes(session<Battlefield>().left()) : "";
        }).tell([this](const std::string& left) { this->lab_11.text(left); });
        follow(*this, [] {
            return isTold() ? std::to_string(session<Battlefield>().phase.jifen) : "";
        }).tell([this](const std::string& points) { this->lab_jf1.text(points); });
        followRanking(*this, this->list_boss, this->jfpm, this->lab_zjpaiming);
    }

protected:
    static bool isTold() { return session<Battlefield>().isTold(); }
};
