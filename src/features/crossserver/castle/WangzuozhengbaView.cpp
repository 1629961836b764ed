#include "animations/GameClip2D.h"
#include "features/crossserver/castle/events.h"
#include "features/crossserver/castle/messages.h"
#include "features/crossserver/castle/TolVeK.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/ItemUtil.h"
#include "net/ScriptRows.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/setAwaditem.h"
#include "tolchengwangzuo_listUI.h"
#include "tolchengwangzuoUI.h"

namespace {

const Value& grades() { return table("league_battle_award"); }

// A row for one reward of the throne: how many sieges the guild has to win for it, and what it brings.
class WangzuozhengbaItemView : public tolchengwangzuo_listUI {
public:
    WangzuozhengbaItemView() {
        click(claimButton, [this] { SendEvent(Events::RECEIVE_WANGZUO_AWARD, num_); });
    }
    // Fills the row from a record that a script has put into its list. There the index begins with 0.
    void dataSource(const Value& row) override {
        tolchengwangzuo_listUI::dataSource(row);
        dataSource(Numbered<ThroneGrade>{row.i("index") + 1, {row.i("num"), row.i("state")}});
    }
    void dataSource(const Numbered<ThroneGrade>& grade) {
        num_ = grade.row.num;
        const Value& terms = grades()[num_];
        gradeClip.index(grade.index - 1);
        victoriesLabel.fillIn(num_);
        claimButton.label(grade.row.state == ThroneGrade::Taken ? "已领取" : "会长领取");
        claimButton.disabled(grade.row.state != ThroneGrade::Claimable);
        title_.setSourcedata(AnCategory::NEIGUAN, terms.s("chenghao"), true);
        showReward(terms["award_item"], terms["award_num"]);
    }

private:
    // Shows the items for all classes, because the whole guild gets them. Only those for the other gender are left out.
    void showReward(const Value& items, const Value& counts) {
        std::vector<Value> shownItems, shownCounts;
        for (int64_t i = 0; i < std::ssize(items.items()); ++i) {
            bool isForOtherGender = ItemUtil::isEqupetSex(PropsVO(items[i].i()));
            if (isForOtherGender) continue;
            shownItems.push_back(items[i]);
            shownCounts.push_back(counts[i]);
        }
        setAwaditem(award_, shownItems, shownCounts, false);
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 4, 1, SlotLook{.offx = 16});
    GameClip2D& title_ = titleBox.add<GameClip2D>();
    int32_t num_ = 0;  // how many sieges have to be won for this reward
};

// The page with the rewards of the throne. Only the leader of the guild can claim them.
class WangzuozhengbaView : public tolchengwangzuoUI {
public:
    WangzuozhengbaView() { server_.reply(askThrone, *this, &WangzuozhengbaView::setListData); }
    void dataSource(const Value&) override { session<WangchengGan>().start(); }

private:
    // Shows the rewards that the server has sent. For a guild that hasn't won a siege yet it sends none, and all
    // rewards of the table are shown.
    void setListData(const ThroneRecord& throne) {
        count_.text(std::to_string(throne.count));
        std::vector<ThroneGrade> shownGrades = throne.grades;
        drop(shownGrades, [](const ThroneGrade& grade) { return grades()[grade.num].isNull(); });
        if (throne.grades.empty())
            for (const Value::Field& row : grades().fields()) shownGrades.push_back({row.key.i(), ThroneGrade::NotYet});
        gradesList.array<WangzuozhengbaItemView>(numbered(shownGrades));
    }

    ClipText& count_ = addOver<ClipText>(victoriesClip, "png.comp.num.clip_shuzi", 1, 11);
    BaseControl server_;
};

const Registered<WangzuozhengbaView> wangzuozhengbaView;

// For scripts.
const ScriptCommand throneEvent("WANGZUO_INFO", askThrone);

}  // namespace
