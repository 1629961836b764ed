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

// The kinds of sets in the message `setCompleted`.
enum Type : int32_t { DivineSet = 1, AwakenedSet, SpiritSet };

struct TaoZhuangActivatedProItem : shenzhuangtaoUI {
    void dataSource(const Attribute& attribute) {
        attributeLabel.text(attributeName(attribute.part) + "：" + attribute.value);
    }
    void dataSource(const Value& record) override { attributeLabel.text(record.s("name") + record.s("value")); }
};

// The window that shows the bonus of a set when the player has completed it.
struct TaoZhuangActivated : tishi_shenghzuangtaoUI {
    TipRows& skills = skillPanel.addChild<TipRows>();

    TaoZhuangActivated() {
        click(closeButton, [this] { close(); });
        attributeList.selectEnable = false;
        titleLabel.text("");
    }
    void setData(int32_t type, int32_t value) {
        if (type == DivineSet) fill(table("suit")[value][0], "taozhuangname", "skill_lvl");
        if (type == AwakenedSet) fill(table("qiling")["taozhuang"][value], "name", "skill_level");
    }
    // Shows the set in this row of a table. `name` is the column with the name of the set, and `levels` the column with
    // the levels of its skills.
    void fill(const Value& row, const char* name, const char* levels) {
        std::string set = row.s(name);
        titleLabel.text(Html("已成功激活") + colored("#FF0000", set) + (set.ends_with("套装") ? "" : "装备套装"));
        auto attributes = getNeedProArr(row["property"], myself().faction);
        attributeList.array<TaoZhuangActivatedProItem>(attributes);
        showIf(attributes.empty(), noAttributesLabel);
        for (const Suit::Skill& skill : skillsOf(row, levels)) skills.addSkill(skill.id, skill.level);
        if (!skills.numChildren()) removeSkills();
    }
    // Makes the window smaller, because the set brings no skills.
    void removeSkills() {
        double roomForSkills = closeButton.y() - skillsBackgroundImage.y();
        skillsBackgroundImage.removeSelf();
        closeButton.y(closeButton.y() - roomForSkills);
        for (UIBase3D* part : std::initializer_list<UIBase3D*>{this, &backgroundImage})
            part->height(part->height() - roomForSkills);
    }
};

// The window that opens when the holy spirits of all parts have reached a level with a bonus. It also shows the bonus
// of the next such level.
struct ShengLingTaoZhuangActivated : tishi_taozhuangtao1UI {
    TipRows &skills = skillPanel.addChild<TipRows>(), &nextSkills = nextSkillPanel.addChild<TipRows>();

    ShengLingTaoZhuangActivated() {
        click(closeButton, [this] { close(); });
    }
    static const Value& thresholds() { return ShengLingControl::rowOf(1)["taozhuang_lvl"]; }

    // Shows the bonus of the reached level and that of the next one.
    void showBonuses(int32_t level) {
        const Value& levels = thresholds();
        auto next = std::ranges::find_if(levels.items(), [=](const Value& other) { return other.i() > level; });
        bool isTop = next == levels.items().end();
        titleLabel.text(colored("#DCD9C3", "已成功激活") + colored("#FF0000", "圣灵" + std::to_string(level)) +
                        colored("#DCD9C3", "装备套装"));
        showSkills(skills, level);
        showIf(isTop, highestImage);
        showIf(!isTop, nextTitleLabel);
        if (isTop) return;
        nextTitleLabel.text(colored("#DCD9C3", "部位圣灵等级同时达到") + colored("#FF0000", next->s()) +
                            colored("#DCD9C3", "激活"));
        showSkills(nextSkills, next->i());
    }
    static void showSkills(TipRows& rows, int32_t level) {
        for (const Suit::Skill& skill : skillsOf(ShengLingControl::rowOf(level), "skill_lvl"))
            rows.addText(Html::of(skillText(skill.id, skill.level)));
    }
};

// Opens a window for each set that the player has completed, one after the other, and never during a fight. When a
// fight begins or another window opens, the shown one is closed. It opens again later if the player still wears the
// set.
struct SetNotices : BaseControl {
    struct Notice {
        std::shared_ptr<Dialog> dialog;
        int32_t suit;  // the id of the set; 0 for sets that aren't made of certain pieces
        // Whether the player has taken the set off again.
        bool isOutdated() const {
            if (!suit) return false;
            for (size_t set = 0; set < session<UserData>().funArr.size(); ++set) {
                auto worn = suitOf(suit, myself(), myself().gender, set);
                if (worn && worn->over) return false;
            }
            return true;
        }
    };
    std::deque<Notice> waiting;  // the first one may already be shown

    SetNotices() {
        follow(*this, [] { return isInFight(); }).tell([this](bool hasBegun) {
            if (!hasBegun || waiting.empty()) return;
            if (waiting.front().dialog->isPopup()) waiting.front().dialog->close("other");
        });
        reply(setCompleted, *this, &SetNotices::tell);
    }
    // Called when the player has completed a set. `value` is the id of the set, or the level of the holy spirits.
    void tell(int32_t type, int32_t value) {
        int32_t suit = type == DivineSet ? value : 0;
        if (suit && any(waiting, [=](const Notice& notice) { return notice.suit == suit; })) return;
        if (type != SpiritSet) add<TaoZhuangActivated>(suit)->setData(type, value);
        else if (value >= ShengLingTaoZhuangActivated::thresholds()[0].i())
            add<ShengLingTaoZhuangActivated>()->showBonuses(value);
        next();
    }
    // Creates a window and puts it at the end of the queue.
    template <class Set> std::shared_ptr<Set> add(int32_t suit = 0) {
        auto notice = make<Set>();
        notice->closeOther = false;
        notice->closeHandler(then(&SetNotices::closed));
        waiting.push_back({notice, suit});
        return notice;
    }
    // Opens the first window of the queue. If the player is fighting or busy, takeTurn() calls this function again
    // later.
    void next() {
        if (waiting.empty() || waiting.front().dialog->isPopup()) return;
        if (!takeTurn(Turn::News, then(&SetNotices::next), waiting.front().dialog.get(), !isInFight())) return;
        if (!waiting.front().isOutdated()) return waiting.front().dialog->show();
        waiting.pop_front();
        next();
    }
    // With the type "other" the window was closed by the game, so it will be shown again.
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
