#include "animations/GameClip2D.h"
#include "features/crossserver/duels/DuelControl.h"
#include "features/crossserver/duels/events.h"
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

std::string serverOf(int64_t role) { return std::to_string(role / 100000); }

struct PhItem : kuafurongyao_1v1_ph_listUI {
    void dataSource(const Numbered<BattleRanked>& ranked) {
        lab_pm.text(std::to_string(ranked.index));
        lab_name.text(ranked.row.name);
        lab_qf.text(serverOf(ranked.row.id));
        lab_jf.text(std::to_string(ranked.row.jifen));
        lab_dw.text(DuelControl::getDwStrByjifen(ranked.row.jifen));
    }
};
class Pk1V1PaiHangView : public kuafuronyao_1v1_phUI {
public:
    Pk1V1PaiHangView() {
        lab_qf.text(serverOf(myself().id));
        addEvent(Events::return1v1list, &Pk1V1PaiHangView::setData);
    }
    void dataSource(const Value&) override {
        lab_name.text(myself().nickname);
        Flist.scrollTo(0);
        SendEvent(Events::S_1V1paihangList);
    }

private:
    void setData(const OwnPlace& own, const std::vector<BattleRanked>& rows) {
        showIf(rows.empty(), img_pm);
        Flist.array<PhItem>(numbered(rows));
        lab_pm.text(placeText(own.index));
        lab_jf.text(std::to_string(own.jifen));
        lab_dw.text(DuelControl::getDwStrByjifen(own.jifen));
    }
};

// What a win, a draw and a defeat bring in a grade.
struct GradeAward {
    int32_t index;
    Value award, award_num;
};
struct Pk1v1AllItem : kuafurongyao_1v1_ph_dclistUI {
    BaseBoxpanel& slots = addOver<BaseBoxpanel>(img_wp1, 3, 1, SlotLook{.offx = 110, .showsEmpty = true});
    void dataSource(const GradeAward& row) {
        clip_dw.index(row.index);
        lab_dw.text(DuelControl::getStrByIndex(row.index));
        setAwaditem(slots, row.award, row.award_num);
    }
};
class Pk1V1AllAwardView : public kuafurongyao_1v1_ph_dcUI {
public:
    Pk1V1AllAwardView() {
        std::vector<GradeAward> all;
        for (const Value& grade : DuelControl::terms()["award"].items()) {
            std::vector<Value> items, counts;
            for (int i = 0; i < 3; ++i) {
                items.push_back(grade["award_item"][i][0]);
                counts.push_back(grade["award_num"][i][0]);
            }
            all.push_back({static_cast<int32_t>(all.size()), items, counts});
        }
        list_cz.array<Pk1v1AllItem>(all);
    }
    void dataSource(const Value&) override {
        list_cz.refresh();  // the player may have changed his class
        list_cz.scrollTo(0);
    }
};

// What a season brings in the end: by the grade, or by the place with a title for the best.
struct FinalAward {
    enum Type : int32_t { Grade = 1, Place };
    int32_t index;
    Type type;
    Value award, award_num;
    std::optional<std::string> desc;  // of the places
    std::optional<bool> showClip;     // it is a single one
    std::optional<int32_t> title;
};
struct Pk1v1Item : kuafurongyao_1v1_ph_pmlistUI {
    BaseBoxpanel& slots = addOver<BaseBoxpanel>(img_wp1, 6, 1, SlotLook{.offx = 8});
    GameClip2D& badge = add<GameClip2D>();

    Pk1v1Item() { badge.setPosition(760, 45); }
    void dataSource(const FinalAward& row) {
        bool isPlace = row.type == FinalAward::Place;
        bool hasMedal = isPlace && row.showClip.value_or(false) && row.index < clip_qianwu.totalFrame();
        int32_t title = row.title.value_or(0);
        setAwaditem(slots, row.award, row.award_num);
        showIf(!isPlace, clip_dw, lab_dw);
        if (!isPlace) lab_dw.text(DuelControl::getStrByIndex(row.index));
        showIf(hasMedal, clip_hg, clip_qianwu);
        showIf(isPlace && !hasMedal, lab_pm);
        (isPlace ? clip_qianwu : clip_dw).index(row.index);
        if (hasMedal) clip_hg.index(row.index);
        lab_pm.text(row.desc.value_or(""));
        badge.visible(title);
        if (title) badge.setSourcedata("neiguan", std::to_string(title), true);
    }
};
class Pk1V1AwardView : public kuafurongyao_1v1_ph_jlUI {
public:
    Pk1V1AwardView() {
        std::vector<FinalAward> grades, places;
        for (const Value& grade : DuelControl::terms()["award"].items())
            grades.push_back({static_cast<int32_t>(grades.size()),
                              FinalAward::Grade,
                              grade["last_item"],
                              grade["last_num"],
                              {},
                              {},
                              {}});
        const Value& last = DuelControl::terms()["last_award"];
        for (int32_t i = 0; i < static_cast<int32_t>(last["rank"].size()); ++i) {
            const Value& rank = last["rank"][i];
            places.push_back({i, FinalAward::Place, last["award_item"][i], last["award_num"][i],
                              "第" + rank[0].s() + " - " + rank[1].s() + "名", rank[0] == rank[1],
                              DuelControl::terms()["showchenghao"][i].i()});
        }
        list_cz.array<Pk1v1Item>(grades);
        list_pm.array<Pk1v1Item>(places);
    }
    void dataSource(const Value&) override {
        for (List* list : {&list_cz, &list_pm}) {
            list->refresh();
            list->scrollTo(0);
        }
    }
};

class KuaFuAwardView : public kuafurongyao_1v1_diUI {
public:
    KuaFuAwardView() {
        tabs_.setPosition(10, 60);
        tabs_.additem<Pk1V1PaiHangView>(btn_jifen);
        tabs_.additem<Pk1V1AllAwardView>(btn_hao);
        tabs_.additem<Pk1V1AwardView>(btn_chou);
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
