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

// The text for a place in a ranking; 0 means that the player has none.
std::string placeOf(int32_t place) { return place ? std::to_string(place) : language(Texts::unranked); }

// The window at the end of the war for the dragon city. It shows the winning side, and two rewards of the player: one
// for the place of his side, and one for his own place.
class hdOver : public longcheng_jiesuanUI {
public:
    hdOver() {
        sideReward_.targetObj(0, width());
        ownReward_.targetObj(0, width());
        click(leaveButton, [] { session<WayOut>().take(); });
    }
    void setData(const ScoreRow& winner, int32_t placeOfSide, int32_t place) {
        constexpr int secondsToRead = 20;
        constexpr int32_t lastPlace = 999;  // for a player who isn't in the ranking
        if (winner.jifen) winnerLabel.fillIn(winner.name, winner.jifen, placeOfSide);
        else winnerLabel.text("战斗已经结束");
        scoreLabel.fillIn(session<Battlefield>().phase.jifen, placeOf(place));
        showReward(sideReward_, "zy", placeOfSide);
        showReward(ownReward_, "gr", place ? place : lastPlace);
        session<WayOut>().open(*this, secondsToRead, Events::zhenying_exit, secondsLabel);
    }

private:
    // Shows the reward for a place. The columns for the places of sides begin with "zy", those for players with "gr".
    static void showReward(BaseBoxpanel& grid, const std::string& columns, int32_t place) {
        const Value& terms = table("battle")[Map_LCZC];
        int row = MoreUtil::rankOf(terms[columns + "_rank"], place);
        setAwaditem(grid, terms[columns + "_item"][row], terms[columns + "_item_num"][row]);
    }

    BaseBoxpanel& sideReward_ = addOver<BaseBoxpanel>(sideRewardImage, 10, 1, SlotLook{.offx = 10});
    BaseBoxpanel& ownReward_ = addOver<BaseBoxpanel>(ownRewardImage, 10, 1, SlotLook{.offx = 10});
};

// The panel beside the war for the dragon city, in which eight sides fight. It shows the ranking of the sides or of the
// players, and which side holds the dragon pillar.
class LongChengRenWu : public renwuyindao_longchengUI {
public:
    LongChengRenWu() {
        click(switchButton, [this] { select(!showsPlayers_); });
        click(leaveButton, [] {
            if (MapUtil::here() == Map_LCZC) SendEvent(Events::zhenying_exit);  // leaves the battle
        });
        click(pillarButton, [this] {
            auto route = getAutoVobyTaskStr(pillarButton.name);
            if (route) SendEvent(Events::player_automove, *route);
        });
        // The state of the war, its ranking, and its end.
        addEvent(Events::longchengzhanchenginfo, &LongChengRenWu::showState);
        addEvent(Events::longchengzhanchenglist, &LongChengRenWu::keepRanking);
        addEvent(Events::longchengover, [this](int32_t place) {
            auto sides = rankedSides();  // empty if the player has only just entered the scene
            session<hdOver>().setData(sides.empty() ? ScoreRow{} : sides[0], placeOfOwnSide(), place);
        });
    }
    void dataSource(const Value&) override {
        showIf(false, holderLabel, pillarButton);
        showState();
        select(false);
    }
    void removedFromStage() override {
        players_.clear();
        pointsOfSides_.clear();
        countdown_.stop();
    }

private:
    static std::string getLCzyName(int32_t side) {
        constexpr int32_t nameOfFirstSide = 215486;
        return language(nameOfFirstSide + side - 1);
    }

    // Shows the time that is left, the player's points, and who holds the dragon pillar.
    void showState() {
        const Battlefield::Phase& phase = session<Battlefield>().phase;
        int32_t secondsLeft = session<Battlefield>().left();
        if (secondsLeft) {
            timeCaption.text(phase.type ? "准备时间：" : "活动时间：");
            countdown_.start(secondsLeft);
        } else {
            timeCaption.text("下次开战：");
            countdown_.stop();
            timeLabel.text(LongChengControl::openingText());
        }
        pointsLabel.text(std::to_string(phase.jifen));

        bool isDragonDead = phase.boosdied;  // before that nobody can take the pillar
        showIf(isDragonDead, holderLabel, pillarButton);
        if (phase.zhanling) holderLabel.fillIn(getLCzyName(phase.zhanling));
        else holderLabel.text("尚未占领");
    }
    void keepRanking(const std::vector<BattleRank>& players, int32_t ownPlace, const std::vector<int32_t>& points) {
        players_ = rowsOf(players);
        pointsOfSides_ = points;
        placeLabel.text(placeOf(ownPlace));
        showRanking();
    }
    // The sides in the order of their points.
    std::vector<ScoreRow> rankedSides() const {
        std::vector<ScoreRow> sides;
        for (int32_t points : pointsOfSides_) {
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
        auto ownSide = static_cast<size_t>(myself().getLongChengIndex() - 1);
        if (ownSide >= pointsOfSides_.size()) return 0;
        int32_t ownPoints = pointsOfSides_[ownSide];
        if (!ownPoints) return static_cast<int32_t>(pointsOfSides_.size());
        auto better = std::ranges::count_if(pointsOfSides_, [&](int32_t points) { return points > ownPoints; });
        return 1 + static_cast<int32_t>(better);
    }
    // Selects the ranking of the players or of the sides. The button then leads to the other one.
    void select(bool players) {
        showsPlayers_ = players;
        switchButton.label(players ? "领地积分" : "个人积分");
        nameCaption.text(players ? "姓名" : "阵营");
        showRanking();
    }
    void showRanking() {
        std::vector<ScoreRow> rows = showsPlayers_ ? players_ : rankedSides();
        emptyImage.visible(rows.empty());
        rankingList.array<TaskGuidePlayerIntegralItem>(rows);
    }

    std::vector<ScoreRow> players_;
    std::vector<int32_t> pointsOfSides_;
    bool showsPlayers_ = false;
    Countdown countdown_{timeLabel, DateUtil::getPeriodTimes};
};

const Registered<LongChengRenWu> longChengRenWu;

}  // namespace
