#include "base/lists.h"
#include "features/character/holyspirit/ShengLingControl.h"
#include "features/tooltips/messages.h"
#include "features/tooltips/suits.h"
#include "features/tooltips/TipRows.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/panels/room.h"
#include "screens/Watcher.h"
#include "screens/widgets/attributes.h"
#include "script/Offer.h"
#include "shenzhuangtaoUI.h"
#include "tishi_shenghzuangtaoUI.h"
#include "tishi_taozhuangtao1UI.h"

#include <deque>

namespace {

const Refusal setNews(Silent, {setCompleted});

enum Type : int32_t { DivineSet = 1, AwakenedSet, SpiritSet };

struct TaoZhuangActivatedProItem : shenzhuangtaoUI {
    void dataSource(const Attribute& one) { wenzi2.text(attributeName(one.part) + "：" + one.value); }
    void dataSource(const Value& told) override { wenzi2.text(told.s("name") + told.s("value")); }  // a script's list
};

// What a set brings that has just become whole.
struct TaoZhuangActivated : tishi_shenghzuangtaoUI {
    TipRows& skills = pan_sx.addChild<TipRows>();

    TaoZhuangActivated() {
        click(but_guanbi, [this] { close(); });
        list_shenzhuangtao.selectEnable = false;
        taozhuangming.text("");
    }
    void setData(int32_t type, int32_t value) {
        if (type == DivineSet) fill(table("suit")[value][0], "taozhuangname", "skill_lvl");
        if (type == AwakenedSet) fill(table("qiling")["taozhuang"][value], "name", "skill_level");
    }
    void fill(const Value& row, const char* name, const char* levels) {
        std::string set = row.s(name);
        taozhuangming.text(Html("已成功激活") + colored("#FF0000", set) + (set.ends_with("套装") ? "" : "装备套装"));
        int32_t job = myself().faction;
        auto attributes = getNeedProArr(row["property"], job);
        list_shenzhuangtao.array<TaoZhuangActivatedProItem>(attributes);
        showIf(attributes.empty(), zanwushuxing);
        for (const Suit::Skill& skill : skillsOf(row, levels)) skills.addSkill(skill.id, skill.level);
        if (!skills.numChildren()) leaveOutSkills();
    }
    void leaveOutSkills() {
        double less = but_guanbi.y() - jinengdi.y();
        jinengdi.removeSelf();
        but_guanbi.y(but_guanbi.y() - less);
        for (UIBase3D* part : std::initializer_list<UIBase3D*>{this, &di}) part->height(part->height() - less);
    }
};

// All places have reached a level of holy spirits, and what the next one will bring.
struct ShengLingTaoZhuangActivated : tishi_taozhuangtao1UI {
    TipRows &skills = pan_sx.addChild<TipRows>(), &nextSkills = pan_sx1.addChild<TipRows>();

    ShengLingTaoZhuangActivated() {
        click(but_guanbi, [this] { close(); });
    }
    static const Value& thresholds() { return ShengLingControl::rowOf(1)["taozhuang_lvl"]; }

    void refreshView(int32_t level) {
        const Value& steps = thresholds();
        auto next = std::ranges::find_if(steps.items(), [=](const Value& step) { return step.i() > level; });
        bool isTop = next == steps.items().end();
        wenzi1.text(colored("#DCD9C3", "已成功激活") + colored("#FF0000", "圣灵" + std::to_string(level)) +
                    colored("#DCD9C3", "装备套装"));
        showSkills(skills, level);
        showIf(isTop, zuida);
        showIf(!isTop, wenzi2);
        if (isTop) return;
        wenzi2.text(colored("#DCD9C3", "部位圣灵等级同时达到") + colored("#FF0000", next->s()) +
                    colored("#DCD9C3", "激活"));
        showSkills(nextSkills, next->i());
    }
    static void showSkills(TipRows& rows, int32_t level) {
        for (const Suit::Skill& skill : skillsOf(ShengLingControl::rowOf(level), "skill_lvl"))
            rows.addText(Html::of(skillText(skill.id, skill.level)));
    }
};

// One after the other, and never over a fight. What another window or a fight puts away comes again, as long as he
// still wears the set.
struct SetNotices : BaseControl {
    struct Notice {
        std::shared_ptr<Dialog> dialog;
        int32_t suit;  // none of those that go by the levels of places
        bool isOver() const {
            if (!suit) return false;
            for (size_t set = 0; set < session<UserData>().funArr.size(); ++set)
                if (auto worn = suitOf(suit, myself(), myself().gender, set); worn && worn->over) return false;
            return true;
        }
    };
    std::deque<Notice> waiting;  // the first one may be shown

    SetNotices() {
        follow(*this, [] { return isInFight(); }).tell([this](bool on) {
            if (on && !waiting.empty() && waiting.front().dialog->isPopup()) waiting.front().dialog->close("other");
        });
        reply(setCompleted, *this, &SetNotices::tell);
    }
    void tell(int32_t type, int32_t value) {
        int32_t suit = type == DivineSet ? value : 0;
        if (suit && any(waiting, [=](const Notice& notice) { return notice.suit == suit; })) return;
        if (type != SpiritSet) add<TaoZhuangActivated>(suit)->setData(type, value);
        else if (value >= ShengLingTaoZhuangActivated::thresholds()[0].i())
            add<ShengLingTaoZhuangActivated>()->refreshView(value);
        next();
    }
    template <class Set> std::shared_ptr<Set> add(int32_t suit = 0) {
        auto notice = make<Set>();
        notice->closeOther = false;
        notice->closeHandler(then(&SetNotices::closed));
        waiting.push_back({notice, suit});
        return notice;
    }
    void next() {
        if (waiting.empty() || waiting.front().dialog->isPopup()) return;
        if (!takeTurn(Turn::News, then(&SetNotices::next), waiting.front().dialog.get(), !isInFight())) return;
        if (!waiting.front().isOver()) return waiting.front().dialog->show();
        waiting.pop_front();
        next();
    }
    void closed(const std::string& type) {
        if (type != "other") waiting.pop_front();
        next();
    }
};

const Controller<SetNotices> setNotices;
const OfferAs setNoticesByHand[] = {
    {"TaoZhuangActivated.setData", &SetNotices::tell},
    {"ShengLingTaoZhuangActivated.refreshView", [](int32_t level) { session<SetNotices>().tell(SpiritSet, level); }},
};

}  // namespace
