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

// Beside the battle of two camps: how it stands. When one has won, the chest appears, and when a script says so.
class PelMarZYView : public renwuyindao_pelmarbaozangUI {
public:
    PelMarZYView() {
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit); });
        addEvent(Events::sangshiuptate, &PelMarZYView::upDate);
        follow(*this, left).tell([this](int32_t left) { lab_time1.fillIn(DateUtil::getPeriodTimes(left)); });
    }
    void dataSource(const Value&) override {
        doFrameLoop(1, &PelMarZYView::setNpc);  // whenever the chest comes into view
        upDate();
    }
    void removedFromStage() override { clearTimer(&PelMarZYView::setNpc); }

    Here<bool> over;

    static bool isWon() { return *session<KuaFuDataControl>().winState; }
    bool getNpcState() const {
        int32_t forChest = campTerms().i("start_time") - campTerms().i("buff_time");
        return *over || isWon() || (MapUtil::here() == MAP_PELMAR_WAR && left() < forChest);
    }

private:
    static int32_t left() { return session<KuaFuDataControl>().battle(MAP_PELMAR_WAR).toEnd(); }
    void setNpc() {
        int32_t chest = campTerms().i("box_id");
        bool isThere = getNpcState();
        session<ThingSprite>().eachThing([&](Thing& thing) {
            if (thing.data().cid == chest) {
                thing.setVisible(isThere);
                thing.sprite.ShowName(isThere);
            }
        });
    }
    void upDate() {
        constexpr const char* names[] = {"无", "朱雀", "青龙"};
        const auto& scores = *session<KuaFuDataControl>().sangShiData;
        gongchengpm.visible(scores.list.empty());
        list_xz.array<TaskGuidePlayerIntegralItem>(rowsOf(scores.list));
        lab_zjpaiming.text(std::to_string(scores.jifen ? scores.index : 0));
        lab_jf6.text(MoneyUtil::getMoneyShowStr(static_cast<double>(scores.jifen)));
        fact_name.fillIn(names[scores.one == scores.two ? 0 : scores.one > scores.two ? 1 : 2]);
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
