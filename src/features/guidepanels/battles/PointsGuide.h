#pragma once
#include "features/guidepanels/host/TaskGuidePlayerIntegralItem.h"
#include "gamedata/DateUtil.h"
#include "screens/widgets/Countdown.h"
#include "script/session.h"
#include "world/notices/events.h"

// Beside a battle for points: how long it lasts, what the player has gained, who is ahead, and the way out.
template <class Layout> class PointsGuide : public Layout {
public:
    PointsGuide() {
        this->click(this->but_tuichu, [] { SendEvent(Events::zhenying_exit, true); });
        this->addEvent(Events::s_shaluzhanchangtime, [this] {
            if (this->parent()) showPhase();
        });
        this->addEvent(Events::s_shanlulistdatas, [this](const std::vector<BattleRank>& ranks, int32_t place) {
            if (this->parent()) ranked(ranks, place);
        });
    }
    void dataSource(const Value&) override {
        const auto& battle = session<Battlefield>();
        ranked(battle.ranks, ownPlace(battle.ranks));
        this->lab_11.text(""), this->lab_jf1.text("");
        if (battle.left()) showPhase();
    }
    void removedFromStage() override { left_.stop(); }

protected:
    virtual void showPhase() {
        const auto& battle = session<Battlefield>();
        left_.start(battle.left());
        this->lab_jf1.text(std::to_string(battle.phase.jifen));
    }

private:
    void ranked(const std::vector<BattleRank>& ranks, int32_t place) {
        showRanking(this->list_boss, this->jfpm, this->lab_zjpaiming, ranks, place);
    }

    Countdown left_{this->lab_11, DateUtil::getPeriodTimes};
};
