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

class WangzuozhengbaItemView : public tolchengwangzuo_listUI {
public:
    WangzuozhengbaItemView() {
        click(btn_yici, [this] { SendEvent(Events::RECEIVE_WANGZUO_AWARD, num_); });
    }
    void dataSource(const Value& told) override {  // a script's list, which counts from 0
        tolchengwangzuo_listUI::dataSource(told);
        dataSource(Numbered<ThroneGrade>{told.i("index") + 1, {told.i("num"), told.i("state")}});
    }
    void dataSource(const Numbered<ThroneGrade>& grade) {
        num_ = grade.row.num;
        const Value& terms = grades()[num_];
        clip_dj.index(grade.index - 1);
        lab_name.fillIn(num_);
        btn_yici.label(grade.row.state == ThroneGrade::Taken ? "已领取" : "会长领取");
        btn_yici.disabled(grade.row.state != ThroneGrade::Claimable);
        title_.setSourcedata(AnCategory::NEIGUAN, terms.s("chenghao"), true);
        std::vector<Value> items, counts;  // the whole guild has them: only what is for the other gender is left out
        for (int64_t i = 0; i < std::ssize(terms["award_item"].items()); ++i) {
            const Value& item = terms["award_item"][i];
            if (!ItemUtil::isEqupetSex(PropsVO(item.i()))) {
                items.push_back(item);
                counts.push_back(terms["award_num"][i]);
            }
        }
        setAwaditem(award_, items, counts, false);
    }

private:
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item1, 4, 1, SlotLook{.offx = 16});
    GameClip2D& title_ = chenghao.add<GameClip2D>();
    int32_t num_ = 0;
};

// What the leader of a guild gets for holding the castle again and again.
class WangzuozhengbaView : public tolchengwangzuoUI {
public:
    WangzuozhengbaView() { server_.reply(askThrone, *this, &WangzuozhengbaView::setListData); }
    void dataSource(const Value&) override { session<WangchengGan>().start(); }

private:
    // A guild that has won nothing yet sees all that there is to win.
    void setListData(const ThroneRecord& throne) {
        count_.text(std::to_string(throne.count));
        std::vector<ThroneGrade> shown = throne.grades;
        drop(shown, [](const ThroneGrade& grade) { return grades()[grade.num].isNull(); });
        if (throne.grades.empty())
            for (const Value::Field& row : grades().fields()) shown.push_back({row.key.i(), ThroneGrade::NotYet});
        list_wz.array<WangzuozhengbaItemView>(numbered(shown));
    }

    ClipText& count_ = addOver<ClipText>(clip_dj, "png.comp.num.clip_shuzi", 1, 11);
    BaseControl server_;
};

const Registered<WangzuozhengbaView> wangzuozhengbaView;

// For scripts.
const ScriptCommand throneEvent("WANGZUO_INFO", askThrone);

}  // namespace
