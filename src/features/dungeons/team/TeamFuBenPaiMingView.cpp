#include "base/lists.h"
#include "features/dungeons/team/events.h"
#include "features/dungeons/team/TeamFuBenControl.h"
#include "features/dungeons/team/TeamFuBenListItem.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/MoreUtil.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "tuanduifuben_paiminglist1UI.h"
#include "tuanduifuben_paiminglistUI.h"
#include "tuanduifuben_paimingUI.h"
#include "velm/OfferRow.h"
#include "velm/Panel.h"

#include <functional>

namespace {

struct TeamFuBenPaiMingListItem2 : tuanduifuben_paiminglist1UI {
    void dataSource(const RankedMember& member) {
        lab_name.fillIn(member.name);
        zhiye.fillIn(MoreUtil::jobName(member.job));
        lab_gh.fillIn(MoneyUtil::getMoneyShowStr(static_cast<double>(member.jifen)));
    }
};

// A team with its place, its time and what that brings. A tap shows who was in it.
struct TeamRow {
    int32_t index, mapid, times;
};
struct TeamFuBenPaimingListItem : tuanduifuben_paiminglistUI {
    BaseBoxpanel& award = addOver<BaseBoxpanel>(item1, 3, 1, SlotLook{.offx = 3});

    void dataSource(const TeamRow& team) {
        int32_t place = team.index;
        showIf(place <= 3, clip_pm);
        showIf(place > 3, lab_pm);
        if (place <= 3) clip_pm.index(place - 1);
        lab_pm.text(std::to_string(place));
        lab_9.fillIn(DateUtil::getPeriodTimes(team.times));
        const Value& reward = table("kf_battle")[team.mapid]["last_award"];
        int tier = std::max(MoreUtil::rankOf(reward["rank"], place), 0);
        setAwaditem(award, reward["rank_item"][tier], reward["rank_num"][tier]);
    }
};

// The teams of a dungeon, the quickest first; one of them is unfolded.
class TeamListPanelScript : public Panel {
public:
    TeamListPanelScript() { vScrollBarSkin("1"); }
    void setInit(double width, double height) {
        this->width(width);
        this->height(height);
    }
    void setListInit(std::shared_ptr<List> members) {
        members_ = members;
        addChild(members_);
        arrange();
    }
    // Read anew, it stays where it is, and so does the team that is unfolded.
    void setPanelData(const TeamRanking& ranking) {
        for (const auto& row : std::vector(shown_)) row->removeSelf();
        shown_.clear();
        if (open_ >= 0) open_ = indexOf(ranking.rows, rows_[static_cast<size_t>(open_)], std::identity());
        rows_ = ranking.rows;
        for (int64_t i = 0; i < std::ssize(rows_); ++i) {
            auto row = make<TeamFuBenPaimingListItem>();
            row->dataSource({static_cast<int32_t>(i) + 1, ranking.mapid, rows_[static_cast<size_t>(i)].times});
            row->clickHandler(then([this, i] { toggle(i); }));
            addChild(row);
            shown_.push_back(row);
        }
        if (mapid_ != ranking.mapid) {
            mapid_ = ranking.mapid;
            scrollTo();
        }
        arrange();
    }

private:
    void toggle(int64_t row) {
        open_ = open_ == row ? -1 : row;
        arrange();
    }
    void arrange() {
        constexpr double gap = 4, memberHeight = 52;
        double y = 2;
        members_->visible(open_ >= 0);
        for (int64_t i = 0; i < std::ssize(shown_); ++i) {
            TeamFuBenPaimingListItem& row = *shown_[static_cast<size_t>(i)];
            row.setPosition(2, y);
            row.clip_jj.index(i == open_);
            y += row.height() + gap;
            if (i != open_) continue;
            const auto& team = rows_[static_cast<size_t>(i)].chenyuan;
            members_->setPosition(2, y);
            members_->height(memberHeight * static_cast<double>(team.size()));
            members_->array<TeamFuBenPaiMingListItem2>(team);
            y += members_->height() + gap;
        }
        refresh();
    }

    std::shared_ptr<List> members_ = make<List>();
    std::vector<RankedTeam> rows_;
    std::vector<std::shared_ptr<TeamFuBenPaimingListItem>> shown_;
    int64_t open_ = -1;
    int32_t mapid_ = 0;
};

class TeamFuBenPaiMingView : public tuanduifuben_paimingUI {
public:
    TeamFuBenPaiMingView() {
        teams_.setInit(btn_paiming1.width(), btn_paiming1.height());
        teams_.setListInit(std::static_pointer_cast<List>(list_wanjia.self()));
        list_boss.selectHandler(then(&TeamFuBenPaiMingView::select));
        addEvent(Events::r_teamfuben_paimingInfo,
                 [this](const OwnPlace& own, const std::vector<RankedTeam>& rows, int32_t dungeon) {
                     if (dungeon != shown_) return;
                     showIf(rows.empty(), zanwu);
                     teams_.setPanelData({dungeon, rows, own});
                 });
    }
    void startOver() override { shown_ = 0; }
    void dataSource(const Value&) override {
        list_boss.array<TeamFuBenListItem>(session<TeamFuBenControl>().FubenList());
        list_boss.keep();
    }

private:
    void select(int) {
        auto* id = list_boss.selectedItem<int32_t>();
        if (!id) return;
        if (shown_ != *id) {
            shown_ = *id;
            showIf(false, zanwu);
            teams_.setPanelData({*id, {}, {}});
        }
        session<TeamFuBenControl>().sendFubenPaiMing(*id);
    }

    TeamListPanelScript& teams_ = addOver<TeamListPanelScript>(btn_paiming1);
    int32_t shown_ = 0;  // the dungeon whose teams these are
};

const Registered<TeamFuBenPaiMingView, TeamListPanelScript> teamFuBenPaiMingView;

// For scripts, whose rows know their dungeon.
struct ToldTeam {
    int32_t mapid, times;
    std::vector<RankedMember> chenyuan;
};
const OfferRow<TeamFuBenPaimingListItem> teamRow;
const OfferRow<TeamFuBenPaiMingListItem2> memberRow;
const OfferRow<TeamFuBenListItem> dungeonRow;
const Offer<&TeamListPanelScript::setInit, &TeamListPanelScript::setListInit> teamPanel;
const OfferMember teamRows[] = {{"setPanelData",
                                 [](TeamListPanelScript& panel, const std::vector<ToldTeam>& rows) {
                                     TeamRanking ranking;
                                     for (const ToldTeam& row : rows) {
                                         ranking.mapid = row.mapid;
                                         ranking.rows.push_back({row.times, row.chenyuan});
                                     }
                                     panel.setPanelData(ranking);
                                 }},
                                {"clearP", [](TeamListPanelScript& panel) { panel.setPanelData({}); }}};

}  // namespace
