#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/battles/opening.h"
#include "features/dungeons/team/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_pelmarbaozangUI.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "session/guide/TaskGuidePlayerIntegralItem.h"
#include "world/entities/Thing.h"
#include "world/entities/ThingSprite.h"
#include "world/leaving.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"

namespace {

// The panel that is shown during the battle of the camps, with the time that is left, the leading camp and the ranking
// of the players. This class also shows the treasure chest in the scene when a camp has won.
class PelMarZYView : public renwuyindao_pelmarbaozangUI {
public:
    PelMarZYView() {
        click(leaveButton, [] { SendEvent(Events::bigactivity_exit); });
        addEvent(Events::sangshiuptate, &PelMarZYView::upDate);
        follow(*this, secondsLeft).tell([this](int32_t seconds) {
            timeLeftLabel.fillIn(DateUtil::getPeriodTimes(seconds));
        });
    }
    void dataSource(const Value&) override {
        doFrameLoop(1, &PelMarZYView::setNpc);  // in each frame, because the chest can come into view at any time
        upDate();
    }
    void removedFromStage() override { clearTimer(&PelMarZYView::setNpc); }

    Here<bool> over;  // set by scripts, to show the chest

    static bool isWon() { return *session<KuaFuDataControl>().winState; }
    // Whether the treasure chest is visible: when a camp has won, or in the last part of the battle.
    bool getNpcState() const {
        int32_t secondsWithChest = campTerms().i("start_time") - campTerms().i("buff_time");
        bool isLastPart = MapUtil::here() == MAP_PELMAR_WAR && secondsLeft() < secondsWithChest;
        return *over || isWon() || isLastPart;
    }

private:
    static int32_t secondsLeft() { return session<KuaFuDataControl>().battle(MAP_PELMAR_WAR).toEnd(); }
    void setNpc() {
        int32_t chest = campTerms().i("box_id");
        bool isVisible = getNpcState();
        session<ThingSprite>().eachThing([&](Thing& thing) {
            if (thing.data().cid != chest) return;
            thing.setVisible(isVisible);
            thing.sprite.ShowName(isVisible);
        });
    }
    void upDate() {
        const auto& scores = *session<KuaFuDataControl>().sangShiData;
        noRankingImage.visible(scores.list.empty());
        rankingList.array<TaskGuidePlayerIntegralItem>(rowsOf(scores.list));
        ownPlaceLabel.text(std::to_string(scores.jifen ? scores.index : 0));
        ownPointsLabel.text(MoneyUtil::getMoneyShowStr(static_cast<double>(scores.jifen)));
        std::string leadingCamp = "无";
        if (scores.one > scores.two) leadingCamp = "朱雀";
        if (scores.one < scores.two) leadingCamp = "青龙";
        leadingCampLabel.fillIn(leadingCamp);
    }
};

const Registered<PelMarZYView> pelMarZYView;
const AtStake victory([] { return MapUtil::here() == MAP_PELMAR_WAR; },
                      [] { return PelMarZYView::isWon() ? "" : language(Texts::askToGiveUp); });
PelMarZYView& panel() { return session<PelMarZYView>(); }
const OfferAs chestForScripts[] = {
    {"PelMarZYView.getNpcState", &PelMarZYView::getNpcState},
    {"PelMarZYView.over", Told{[] { return panel().getNpcState(); }}},
    {"PelMarZYView.over=", [](bool isOver) { *panel().over = isOver; }},
    {"PelMarZYView.setNpc", [](bool isThere) { *panel().over |= isThere; }, false},
};

}  // namespace
