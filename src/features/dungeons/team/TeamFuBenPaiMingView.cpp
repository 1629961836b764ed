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

// A member of a team in the ranking, with his damage.
struct TeamFuBenPaiMingListItem2 : tuanduifuben_paiminglist1UI {
    void dataSource(const RankedMember& member) {
        nameLabel.fillIn(member.name);
        classLabel.fillIn(MoreUtil::jobName(member.job));
        damageLabel.fillIn(MoneyUtil::getMoneyShowStr(static_cast<double>(member.jifen)));
    }
};

// A team in the ranking, with its time and its reward. A tap shows or hides its members.
struct TeamRow {
    int32_t index, mapid, times;
};
struct TeamFuBenPaimingListItem : tuanduifuben_paiminglistUI {
    BaseBoxpanel& award = addOver<BaseBoxpanel>(rewardSlot, 3, 1, SlotLook{.offx = 3});

    // Shows a team's place, time and reward. The first three places have a medal instead of a number.
    void dataSource(const TeamRow& team) {
        constexpr int32_t medals = 3;
        int32_t place = team.index;
        bool hasMedal = place <= medals;
        showIf(hasMedal, medalClip);
        showIf(!hasMedal, placeLabel);
        if (hasMedal) medalClip.index(place - 1);
        placeLabel.text(std::to_string(place));
        timeLabel.fillIn(DateUtil::getPeriodTimes(team.times));
        const Value& reward = table("kf_battle")[team.mapid]["last_award"];
        int awardRow = std::max(MoreUtil::rankOf(reward["rank"], place), 0);
        setAwaditem(award, reward["rank_item"][awardRow], reward["rank_num"][awardRow]);
    }
};

// The ranking of the teams of a dungeon, the fastest first. Below one of them the list of its members can be open.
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
    // Shows another ranking. If it is a new version of the same ranking, the list keeps its position, and the team
    // whose members are shown stays open.
    void setPanelData(const TeamRanking& ranking) {
        for (const auto& row : std::vector(rows_)) row->removeSelf();
        rows_.clear();
        if (openTeam_ >= 0) openTeam_ = indexOf(ranking.rows, teams_[static_cast<size_t>(openTeam_)], std::identity());
        teams_ = ranking.rows;
        for (int64_t i = 0; i < std::ssize(teams_); ++i) {
            auto row = make<TeamFuBenPaimingListItem>();
            row->dataSource({static_cast<int32_t>(i) + 1, ranking.mapid, teams_[static_cast<size_t>(i)].times});
            row->clickHandler(then([this, i] { toggle(i); }));
            addChild(row);
            rows_.push_back(row);
        }
        if (mapid_ != ranking.mapid) {
            mapid_ = ranking.mapid;
            scrollTo();
        }
        arrange();
    }

private:
    void toggle(int64_t team) {
        openTeam_ = openTeam_ == team ? -1 : team;
        arrange();
    }
    // Places the teams one below the other, and the members below the open team.
    void arrange() {
        constexpr double gap = 4, margin = 2, memberHeight = 52;
        double y = margin;
        members_->visible(openTeam_ >= 0);
        for (int64_t i = 0; i < std::ssize(rows_); ++i) {
            TeamFuBenPaimingListItem& row = *rows_[static_cast<size_t>(i)];
            bool isOpen = i == openTeam_;
            row.setPosition(margin, y);
            row.foldClip.index(isOpen);
            y += row.height() + gap;
            if (!isOpen) continue;
            const auto& members = teams_[static_cast<size_t>(i)].chenyuan;
            members_->setPosition(margin, y);
            members_->height(memberHeight * static_cast<double>(members.size()));
            members_->array<TeamFuBenPaiMingListItem2>(members);
            y += members_->height() + gap;
        }
        refresh();
    }

    std::shared_ptr<List> members_ = make<List>();
    std::vector<RankedTeam> teams_;
    std::vector<std::shared_ptr<TeamFuBenPaimingListItem>> rows_;  // a row for each team
    int64_t openTeam_ = -1;                                        // the team whose members are shown; -1 for none
    int32_t mapid_ = 0;
};

// The page with the rankings of all team dungeons.
class TeamFuBenPaiMingView : public tuanduifuben_paimingUI {
public:
    TeamFuBenPaiMingView() {
        teams_.setInit(teamsImage.width(), teamsImage.height());
        teams_.setListInit(std::static_pointer_cast<List>(membersList.self()));
        dungeonsList.selectHandler(then(&TeamFuBenPaiMingView::select));
        addEvent(Events::r_teamfuben_paimingInfo,
                 [this](const OwnPlace& own, const std::vector<RankedTeam>& rows, int32_t dungeon) {
                     if (dungeon != shownDungeon_) return;
                     showIf(rows.empty(), noRankingImage);
                     teams_.setPanelData({dungeon, rows, own});
                 });
    }
    void startOver() override { shownDungeon_ = 0; }
    void dataSource(const Value&) override {
        dungeonsList.array<TeamFuBenListItem>(session<TeamFuBenControl>().FubenList());
        dungeonsList.keep();
    }

private:
    void select(int) {
        auto* dungeon = dungeonsList.selectedItem<int32_t>();
        if (!dungeon) return;
        if (shownDungeon_ != *dungeon) {
            shownDungeon_ = *dungeon;
            showIf(false, noRankingImage);
            teams_.setPanelData({*dungeon, {}, {}});
        }
        session<TeamFuBenControl>().sendFubenPaiMing(*dungeon);
    }

    TeamListPanelScript& teams_ = addOver<TeamListPanelScript>(teamsImage);
    int32_t shownDungeon_ = 0;
};

const Registered<TeamFuBenPaiMingView, TeamListPanelScript> teamFuBenPaiMingView;

// For scripts, in whose rankings each team has the number of its dungeon.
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
