#include "features/guild/city/LongChengControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "longcheng_jiesuanUI.h"
#include "renwuyindao_longchengUI.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"
#include "session/guide/TaskGuidePlayerIntegralItem.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/WayOut.h"

namespace {

std::string placeOf(int32_t place) { return place ? std::to_string(place) : language(Texts::unranked); }

// Which side has won, and what his own one's place and his points bring him.
class hdOver : public longcheng_jiesuanUI {
public:
    hdOver() {
        ofSide_.targetObj(0, width());
        own_.targetObj(0, width());
        click(btn_zidong, [] { session<WayOut>().take(); });
    }
    void setData(const ScoreRow& winner, int32_t placeOfSide, int32_t place) {
        constexpr int toRead = 20;
        constexpr int32_t notRanked = 999;
        const Value& terms = table("battle")[Map_LCZC];
        auto award = [&](BaseBoxpanel& grid, const std::string& of, int32_t place) {
            int row = MoreUtil::rankOf(terms[of + "_rank"], place);
            setAwaditem(grid, terms[of + "_item"][row], terms[of + "_item_num"][row]);
        };
        winner.jifen ? lab_9.fillIn(winner.name, winner.jifen, placeOfSide) : lab_9.text("战斗已经结束");
        lab_10.fillIn(session<Battlefield>().phase.jifen, placeOf(place));
        award(ofSide_, "zy", placeOfSide);
        award(own_, "gr", place ? place : notRanked);
        session<WayOut>().open(*this, toRead, Events::zhenying_exit, lab_11);
    }

private:
    BaseBoxpanel& ofSide_ = addOver<BaseBoxpanel>(item1, 10, 1, SlotLook{.offx = 10});
    BaseBoxpanel& own_ = addOver<BaseBoxpanel>(item2, 10, 1, SlotLook{.offx = 10});
};

// Beside the war for the dragon city, which eight sides fight: how they stand, and who holds the pearl.
class LongChengRenWu : public renwuyindao_longchengUI {
public:
    LongChengRenWu() {
        click(but_tuichu, [this] { select(!showsPlayers_); });
        click(but_tuichu2, [] {
            if (MapUtil::here() == Map_LCZC) SendEvent(Events::zhenying_exit);
        });
        click(but_longzhu, [this] {
            if (auto route = getAutoVobyTaskStr(but_longzhu.name)) SendEvent(Events::player_automove, *route);
        });
        addEvent(Events::longchengzhanchenginfo, &LongChengRenWu::showState);
        addEvent(Events::longchengzhanchenglist, &LongChengRenWu::ranked);
        addEvent(Events::longchengover, [this](int32_t place) {
            auto sides = ranking();  // none for who has just come
            session<hdOver>().setData(sides.empty() ? ScoreRow{} : sides[0], placeOfOwnSide(), place);
        });
    }
    void dataSource(const Value&) override {
        showIf(false, lab_yizl, but_longzhu);
        showState();
        select(false);
    }
    void removedFromStage() override {
        players_.clear();
        points_.clear();
        left_.stop();
    }

private:
    static std::string getLCzyName(int32_t side) {
        constexpr int32_t first = 215486;
        return language(first + side - 1);
    }

    void showState() {
        const Battlefield::Phase& phase = session<Battlefield>().phase;
        bool isOn = session<Battlefield>().left();
        hdsj.text(!isOn ? "下次开战：" : phase.type ? "准备时间：" : "活动时间：");
        if (isOn) left_.start(session<Battlefield>().left());
        else {
            left_.stop();
            lab_11.text(LongChengControl::openingText());
        }
        lab_jf6.text(std::to_string(phase.jifen));
        showIf(phase.boosdied, lab_yizl, but_longzhu);
        phase.zhanling ? lab_yizl.fillIn(getLCzyName(phase.zhanling)) : lab_yizl.text("尚未占领");
    }
    void ranked(const std::vector<BattleRank>& players, int32_t place, const std::vector<int32_t>& points) {
        players_ = rowsOf(players);
        points_ = points;
        lab_zjpaiming.text(placeOf(place));
        upDateList();
    }
    // Of the sides, the best first.
    std::vector<ScoreRow> ranking() const {
        std::vector<ScoreRow> sides;
        for (int32_t points : points_) {
            auto side = static_cast<int32_t>(sides.size()) + 1;
            sides.push_back({0, getLCzyName(side), points});
        }
        std::ranges::stable_sort(sides, std::greater(), &ScoreRow::jifen);
        for (size_t i = 0; i < sides.size(); ++i) sides[i].num = static_cast<int32_t>(i);
        return sides;
    }
    // Sides with equal points share a place. Sides without points take the last one. Returns 0 while the points aren't
    // known.
    int32_t placeOfOwnSide() const {
        auto own = static_cast<size_t>(myself().getLongChengIndex() - 1);
        if (own >= points_.size()) return 0;
        if (!points_[own]) return static_cast<int32_t>(points_.size());
        return 1 +
               static_cast<int32_t>(std::ranges::count_if(points_, [&](int32_t one) { return one > points_[own]; }));
    }
    void select(bool players) {
        showsPlayers_ = players;
        but_tuichu.label(players ? "领地积分" : "个人积分");
        var_2.text(players ? "姓名" : "阵营");
        upDateList();
    }
    void upDateList() {
        std::vector<ScoreRow> rows = showsPlayers_ ? players_ : ranking();
        gongchengpm.visible(rows.empty());
        list_xz.array<TaskGuidePlayerIntegralItem>(rows);
    }

    std::vector<ScoreRow> players_;
    std::vector<int32_t> points_;  // of the sides
    bool showsPlayers_ = false;
    Countdown left_{lab_11, DateUtil::getPeriodTimes};
};

const Registered<LongChengRenWu> longChengRenWu;

}  // namespace
