/*
 * Fills the tips of plain items, prizes, gems and skills. Each fill() casts item_ without a check,
 * so a panel must only get an item of the type it expects. Rows appear in the order in which
 * fill() adds them. Plain items and gems take their buttons from TipsButView, which looks at the
 * place of the item and the open windows, while prizes and skills add no actions of their own. The
 * panels are registered at the end.
 */
#include "base/lists.h"
#include "features/tooltips/TipPanel.h"
#include "features/tooltips/TipsButView.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemUses.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhuLingData.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/TaskUtil.h"
#include "script/Offer.h"
#include "velm/Button.h"
#include "velm/HBox.h"

namespace {

constexpr int32_t withoutUse[] = {250300050, 250500051};  // these items have no button for using them
const OfferAs ofTip("TipsButView.teshuCanId", Told{[] { return std::vector(withoutUse, std::end(withoutUse)); }});

// The tip of an item that isn't equipment, a gem or a skill.
struct TipsPropsNewView : TipPanel {
    const PropsVO& props() const { return static_cast<const PropsVO&>(*item_); }

    void fill() override {
        head(props(), props().name);
        if (!props().des.empty())
            rows_.addText(session<ZhuLingData>().getZhuLingShowText(props().id) + Html::of(props().des));
        showTimeLeft(props());
        if (ItemUses::isBottle(props().cid)) showContent();
        showWays();
        showLooks(props());
    }
    std::vector<TipsButView::Action> actions() const override {
        if (props().conform == "paihangbang") return {};
        using Tip = TipsButView;
        // Use and Wear run the same code in TipsButView and differ in the label. Because gear of
        // the mount gets Wear, erasing Use below can't remove its button.
        auto actions = Tip::actions(item_, EqConst::isMajuType(props().type) ? Tip::Wear : Tip::Use);
        // Only Use goes. A stack of 5 in the bag with no store open still has Split, for example.
        if (has(withoutUse, props().cid)) std::erase(actions, Tip::Use);
        return actions;
    }

    // Shows how full a bottle is.
    void showContent() {
        constexpr int32_t content = 215412;
        auto amount = [](double number) { return MoneyUtil::getMoneyShowStr(number); };
        // For a bottle, item_copper is the capacity, not a yield in gold as in the tip of
        // equipment.
        rows_.addText(language(content) +
                      colored("#42cf1c", amount(props().exp_qiu) + "/" + amount(props().item_copper)));
    }
    // Adds buttons that lead to the places where the player can get the item.
    void showWays() {
        const Value &names = props().jump_name, &links = props().jump_list;
        // The name and the link of a way share an index. With lists of different lengths the pairs
        // would be wrong, so not even the title appears.
        if (!names.size() || names.size() != links.size()) return;
        rows_.addTitle("获取途径");
        auto& row = rows_.add<HBox>();
        row.space(8);
        constexpr size_t mostButtons = 4;
        constexpr double usualWidth = 106, narrowWidth = 79;
        size_t count = std::min<size_t>(names.size(), mostButtons);
        for (size_t i = 0; i < count; ++i) {
            auto& button = row.add<Button>("png.comp.btn.btn_tongyong", names.items()[i].s());
            button.labelSize(18);
            // Four narrow buttons take 4 * 79 + 3 * 8 = 340, about as much as three usual ones
            // with 3 * 106 + 2 * 8 = 334. Of six ways, only the first four get a button.
            button.setSize(count == mostButtons ? narrowWidth : usualWidth, 42);
            button.name = links.items()[i].s();
            // The handler reads the link from the button's name at the click, so the name must
            // stay unchanged.
            click(button, [clicked = &button] { TaskUtil::exeStr(clicked->name); });
        }
    }
};

// The tip of a prize: only its name and its description.
struct TipsItemShowView : TipPanel {
    void fill() override {
        const auto& prize = static_cast<const PropsVO&>(*item_);
        title(prize, prize.name);
        rows_.addText(Html::of(prize.des));
    }
};

// The tip of a gem.
struct TipsGem : TipPanel {
    const GemVO& gem() const { return static_cast<const GemVO&>(*item_); }

    void fill() override {
        head(gem(), gem().name + (gem().reglvl ? "+" + std::to_string(gem().reglvl) : ""));
        typeLabel.text("宝石");
        for (const Attribute& attribute : getNeedProArr(gem().property, 0))
            rows_.addLine({attributeName(attribute.part) + ":", attribute.value});
        if (!gem().des.empty()) rows_.addText(Html::of(gem().des));
    }
    std::vector<TipsButView::Action> actions() const override { return TipsButView::actions(item_); }
};

struct TipsSkillNewList : TipRows {
    void setTexts(const std::string& title, const std::string& text) {
        // Without this, a second call would add its texts below the old ones.
        removeAllChild();
        addTitle(title);
        addText(Html::of(text));
    }
};

// The tip of a skill.
struct TipsSkillNewView : TipPanel {
    void fill() override {
        auto& skill = static_cast<const SkillVO&>(*item_);
        nameLabel.text(skill.name);
        typeLabel.text("技能");
        // Levels count from 1 but the entries from 0: level 3 reads entry 2. Level 0 reads entry 0
        // too, like level 1.
        const Value& level = table("skill_prop")[skill.cid][std::max(skill.lvl, 1) - 1];
        auto show = [&](const char* title, const std::string& text) {
            // The tables also write "None" or "无" for a missing text, which would otherwise give a
            // section without content.
            if (!text.empty() && text != "None" && text != "无") rows_.add<TipsSkillNewList>().setTexts(title, text);
        };
        show("当前属性", level.s("desc", skill.desc()));
        show("附加效果", level.s("desc1"));
    }
};

const Registered<TipsPropsNewView, TipsItemShowView, TipsGem, TipsSkillNewView, TipsSkillNewList> tipsPropsNewView;
const Offer<&TipsSkillNewList::setTexts> ofSkills;  // for scripts

}  // namespace
