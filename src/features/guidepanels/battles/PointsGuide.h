#pragma once
#include "gamedata/DateUtil.h"
#include "session/guide/TaskGuidePlayerIntegralItem.h"
#include "world/notices/events.h"

// The panel at the left edge of the screen during a battle for points. It shows the time that is left, the player's
// points, the ranking, and the button to leave. The labels are empty until the server has sent the state of the battle.
template <class Layout> class PointsGuide : public Layout {
public:
    PointsGuide() {
        this->click(this->leaveButton, [] { SendEvent(Events::zhenying_exit); });
        follow(*this, timeText).tell([this](const std::string& time) { this->timeLabel.text(time); });
        follow(*this, pointsText).tell([this](const std::string& points) { this->pointsLabel.text(points); });
        followRanking(*this, this->rankingList, this->noRankingImage, this->ownPlaceLabel);
    }

protected:
    static bool isTold() { return session<Battlefield>().isTold(); }

private:
    static std::string timeText() { return isTold() ? DateUtil::getPeriodTimes(session<Battlefield>().left()) : ""; }
    static std::string pointsText() { return isTold() ? std::to_string(session<Battlefield>().phase.jifen) : ""; }
};
