#include "animations/GameClip2D.h"
#include "features/crossserver/duels/DuelControl.h"
#include "features/crossserver/duels/events.h"
#include "gamedata/serverOfRole.h"
#include "gamedata/UserData.h"
#include "kuafurongyao_1v1_diUI.h"
#include "kuafurongyao_1v1_ph_dclistUI.h"
#include "kuafurongyao_1v1_ph_dcUI.h"
#include "kuafurongyao_1v1_ph_jlUI.h"
#include "kuafurongyao_1v1_ph_listUI.h"
#include "kuafurongyao_1v1_ph_pmlistUI.h"
#include "kuafuronyao_1v1_phUI.h"
#include "screens/panels/RankedPlace.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "velm/OfferRow.h"

namespace {

// The number of the server to which a role belongs. It is the first part of the role's id.
std::string serverOf(int64_t role) { return std::to_string(serverOfRole(role)); }

struct PhItem : kuafurongyao_1v1_ph_listUI {
    void dataSource(const Numbered<BattleRanked>& ranked) {
        placeLabel.text(std::to_string(ranked.index));
        nameLabel.text(ranked.row.name);
        serverLabel.text(serverOf(ranked.row.id));
        pointsLabel.text(std::to_string(ranked.row.jifen));
        gradeLabel.text(DuelControl::getDwStrByjifen(ranked.row.jifen));
    }
};
// The ranking of the duellists of all servers.
class Pk1V1PaiHangView : public kuafuronyao_1v1_phUI {
public:
    Pk1V1PaiHangView() {
        ownServerLabel.text(serverOf(myself().id));
        addEvent(Events::return1v1list, &Pk1V1PaiHangView::setData);
    }
    void dataSource(const Value&) override {
        ownNameLabel.text(myself().nickname);
        rankingList.scrollTo(0);
        SendEvent(Events::S_1V1paihangList);
    }

private:
    void setData(const OwnPlace& own, const std::vector<BattleRanked>& rows) {
        showIf(rows.empty(), noRankingImage);
        rankingList.array<PhItem>(numbered(rows));
        ownPlaceLabel.text(placeText(own.index));
        ownPointsLabel.text(std::to_string(own.jifen));
        ownGradeLabel.text(DuelControl::getDwStrByjifen(own.jifen));
    }
};

// The rewards that a player of one grade gets for a victory, a draw and a defeat in a duel.
struct GradeAward {
    int32_t index;
    Value award, award_num;
};
struct Pk1v1AllItem : kuafurongyao_1v1_ph_dclistUI {
    BaseBoxpanel& slots = addOver<BaseBoxpanel>(rewardSlot, 3, 1, SlotLook{.offx = 110, .showsEmpty = true});
    void dataSource(const GradeAward& row) {
        gradeClip.index(row.index);
        gradeLabel.text(DuelControl::getStrByIndex(row.index));
        setAwaditem(slots, row.award, row.award_num);
    }
};
// The page with the rewards of a single duel.
class Pk1V1AllAwardView : public kuafurongyao_1v1_ph_dcUI {
public:
    Pk1V1AllAwardView() {
        std::vector<GradeAward> awards;
        for (const Value& grade : DuelControl::terms()["award"].items()) {
            std::vector<Value> items, counts;
            for (int result = 0; result < 3; ++result) {  // victory, draw, defeat
                items.push_back(grade["award_item"][result][0]);
                counts.push_back(grade["award_num"][result][0]);
            }
            awards.push_back({static_cast<int32_t>(awards.size()), items, counts});
        }
        rewardsList.array<Pk1v1AllItem>(awards);
    }
    void dataSource(const Value&) override {
        rewardsList.refresh();  // the player may have changed his class
        rewardsList.scrollTo(0);
    }
};

// A reward at the end of the season, either for a grade or for a place in the ranking. The best places also bring a
// title.
struct FinalAward {
    enum Type : int32_t { Grade = 1, Place };
    int32_t index;
    Type type;
    Value award, award_num;
    std::optional<std::string> desc;  // the places as text, such as 第4 - 10名
    std::optional<bool> showClip;     // true for a single place, which is shown as a medal
    std::optional<int32_t> title;     // 0 for none
};
struct Pk1v1Item : kuafurongyao_1v1_ph_pmlistUI {
    BaseBoxpanel& slots = addOver<BaseBoxpanel>(rewardSlot, 6, 1, SlotLook{.offx = 8});
    GameClip2D& badge = add<GameClip2D>();

    Pk1v1Item() { badge.setPosition(760, 45); }
    // Shows a reward, and on its left side who gets it: the players of a grade, the player of a single place with a
    // medal, or the players of a range of places, which is written as text.
    void dataSource(const FinalAward& row) {
        bool isGrade = row.type != FinalAward::Place;
        bool isSinglePlace = !isGrade && row.showClip.value_or(false);
        bool hasMedal = isSinglePlace && row.index < placeClip.totalFrame();
        showIf(isGrade, gradeClip, gradeLabel);
        showIf(hasMedal, crownClip, placeClip);
        showIf(!isGrade && !hasMedal, placeLabel);
        if (isGrade) {
            gradeClip.index(row.index);
            gradeLabel.text(DuelControl::getStrByIndex(row.index));
        } else placeClip.index(row.index);
        if (hasMedal) crownClip.index(row.index);
        placeLabel.text(row.desc.value_or(""));

        setAwaditem(slots, row.award, row.award_num);
        int32_t title = row.title.value_or(0);
        badge.visible(title);
        if (title) badge.setSourcedata("neiguan", std::to_string(title), true);
    }
};
// The page with the rewards at the end of the season: above those for grades, below those for places.
class Pk1V1AwardView : public kuafurongyao_1v1_ph_jlUI {
public:
    Pk1V1AwardView() {
        gradesList.array<Pk1v1Item>(awardsOfGrades());
        placesList.array<Pk1v1Item>(awardsOfPlaces());
    }
    void dataSource(const Value&) override {
        for (List* list : {&gradesList, &placesList}) {
            list->refresh();
            list->scrollTo(0);
        }
    }

private:
    static std::vector<FinalAward> awardsOfGrades() {
        std::vector<FinalAward> awards;
        for (const Value& grade : DuelControl::terms()["award"].items()) {
            auto index = static_cast<int32_t>(awards.size());
            awards.push_back({index, FinalAward::Grade, grade["last_item"], grade["last_num"], {}, {}, {}});
        }
        return awards;
    }
    static std::vector<FinalAward> awardsOfPlaces() {
        std::vector<FinalAward> awards;
        const Value& table = DuelControl::terms()["last_award"];
        for (int32_t i = 0; i < static_cast<int32_t>(table["rank"].size()); ++i) {
            const Value &first = table["rank"][i][0], &last = table["rank"][i][1];
            std::string places = "第" + first.s() + " - " + last.s() + "名";
            int32_t title = DuelControl::terms()["showchenghao"][i].i();
            awards.push_back(
                {i, FinalAward::Place, table["award_item"][i], table["award_num"][i], places, first == last, title});
        }
        return awards;
    }
};

// The pages with the ranking of the duellists and with the rewards.
class KuaFuAwardView : public kuafurongyao_1v1_diUI {
public:
    KuaFuAwardView() {
        tabs_.setPosition(10, 60);
        tabs_.additem<Pk1V1PaiHangView>(rankingTab);
        tabs_.additem<Pk1V1AllAwardView>(duelRewardsTab);
        tabs_.additem<Pk1V1AwardView>(seasonRewardsTab);
    }
    void dataSource(const Value&) override { tabs_.setindex(0, true); }

private:
    TabPane& tabs_ = add<TabPane>(Callback(), false);
};

const Registered<KuaFuAwardView> kuaFuAwardView;
const OfferRow<PhItem, Numbered<BattleRanked>> placeRow;
const OfferRow<Pk1v1AllItem, GradeAward> gradeRow;
const OfferRow<Pk1v1Item, FinalAward> finalRow;

}  // namespace
