#include "base/lists.h"
#include "features/dungeons/FubenDataControl.h"
#include "features/dungeons/ruins/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/rowIds.h"
#include "net/BaseControl.h"
#include "net/ScriptRows.h"
#include "screens/panels/rules.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/Itembox.h"
#include "screens/widgets/Needed.h"
#include "script/Offer.h"
#include "session/hud/events.h"
#include "teskelxuemai_listUI.h"
#include "teskelxuemaiUI.h"
#include "velm/OfferRow.h"

#include <map>

namespace {

const Value& levelRow(int32_t level) { return table("xuemai")[level]; }

// The ruins, and the player's bloodline. He raises the bloodline with items that the bosses of the ruins drop.
class TesKelYiJiControls : public BaseControl {
public:
    TesKelYiJiControls() {
        // Stores how often the player has finished each part of the ruins today.
        reply(Events::send_teskelyijifuben_info, [](const std::vector<DungeonCount>& runs) {
            for (const DungeonCount& run : runs)
                session<FubenDataControl>().keep({.id = run.id, .completenum = run.completenum});
            SendEvent(Events::updata_teskelyijifuben_info);
        });
        // Passes on the server's list of items that players have found in the ruins.
        reply(Events::send_teskelyiji_jiluinfo,
              [](const std::vector<RuinsFind>& finds) { SendEvent(Events::updata_teskelyiji_jiluinfo, finds); });
        // The level of the player's bloodline: the client has asked for it, or the player has raised it.
        reply(Events::send_teskelxueji_lvl, *this, &TesKelYiJiControls::levelCame);
        reply(Events::send_teskelxueji_shengji, *this, &TesKelYiJiControls::levelCame);

        // Reads the skills, and at which levels of the bloodline each of them is unlocked and raised.
        for (int32_t level : rowIds(table("xuemai"))) {
            int32_t skill = levelRow(level).i("skill_id");
            if (skill <= 0) continue;
            if (!has(skillId, skill)) skillId.push_back(skill);
            skillDic[skill].push_back(level);
        }
    }
    void start() override { con.Send(Events::send_teskelyijifuben_info); }

    int32_t xuemailvl = 0;                             // the level of the bloodline
    std::vector<int32_t> skillId;                      // the skills that it brings, in the order of their levels
    std::map<int32_t, std::vector<int32_t>> skillDic;  // the levels of the bloodline at which each skill becomes better

    // Whether the player has the items for the next level.
    bool xuemaiBoo() const {
        const Value& next = levelRow(xuemailvl + 1);
        return !next.isNull() && heldOf(next.i("item_id")) >= next.i("item_num");
    }

private:
    void levelCame(int32_t level) {
        xuemailvl = level;
        SendEvent(Events::updata_teskelxue_level, level);
    }
};

struct TeskelXuejiProListItem : teskelxuemai_listUI {
    void dataSource(const Attribute& attribute) {
        nameLabel.text(attributeName(attribute.part) + ":");
        valueLabel.text(attribute.value);
    }
};

// The page of the bloodline: the attributes of the present and the next level, the price, and four skills.
class TesKelXueMaiView : public teskelxuemaiUI {
public:
    TesKelXueMaiView() {
        number_.align("center");
        number_.clipWidth(86);
        for (size_t i = 0; i < std::size(skills_); ++i) {
            addSlot(skills_[i]);
            showIf(i < control().skillId.size(), *skills_[i].slot);
        }
        click(raiseButton, [] { SendEvent(Events::send_teskelxueji_shengji); });
        addEvent(Events::updata_teskelxue_level, &TesKelXueMaiView::showLevel);
        addEvent(Events::updateproconts, [this](int32_t) { showLevel(control().xuemailvl); });
        addEvent(Events::player_money_update, [this] { showLevel(control().xuemailvl); });
    }
    void dataSource(const Value&) override { showLevel(control().xuemailvl); }

private:
    static TesKelYiJiControls& control() { return session<TesKelYiJiControls>(); }

    void showLevel(int32_t level) {
        const Value& next = levelRow(level + 1);
        bool isTop = next.isNull();
        number_.text(std::to_string(level));
        showAttributes(attributesList, levelRow(level));
        showAttributes(nextAttributesList, next);
        showIf(isTop, topLevelImage);
        showIf(!isTop, arrowImage, nextLevelCaption, raiseButton, countLabel, costCaption, itemLabel, costImage);
        if (!isTop) showCost(next);
        for (size_t i = 0; i < std::min(control().skillId.size(), std::size(skills_)); ++i)
            showSkill(skills_[i], control().skillId[i], level);
    }
    static void showAttributes(List& list, const Value& row) {
        constexpr int everyClass = 0;
        list.array<TeskelXuejiProListItem>(getNeedProArr(row["property"], everyClass));
    }
    void showCost(const Value& next) {
        Needed needed(next);
        itemLabel.text(needed.name());
        raiseButton.disabled(!needed.show(countLabel));
    }

    // The parts of the page that show a skill.
    struct SkillParts {
        UILabel &place, &name, &lvl, &next;
        Itembox* slot = nullptr;
    };
    // Adds a slot for the skill, a little larger than the label that marks its place.
    void addSlot(SkillParts& parts) {
        parts.slot = &add<Itembox>("");
        parts.slot->setPosition(parts.place.x() - 10, parts.place.y() - 8);
        parts.slot->width(parts.place.width());
        parts.slot->height(parts.place.height());
        parts.slot->isSkill = true;
        parts.slot->itemFrom = "hero";
    }
    // Shows a skill, its level, and at which level of the bloodline it is unlocked or raised next.
    static void showSkill(SkillParts& parts, int32_t skill, int32_t bloodlineLevel) {
        // The levels of the bloodline at which the skill is unlocked or raised.
        const std::vector<int32_t>& steps = control().skillDic.at(skill);
        auto nextStep = std::ranges::upper_bound(steps, bloodlineLevel);
        bool isUnlocked = nextStep != steps.begin(), isTop = nextStep == steps.end();
        int32_t skillLevel = isUnlocked ? levelRow(*std::prev(nextStep)).i("skill_lvl") : 1;
        auto shownSkill = std::make_shared<SkillVO>(skill);
        shownSkill->lvl = skillLevel;
        parts.slot->data(shownSkill);
        parts.name.text(table("skill")[skill].s("name"));
        parts.next.text("");
        if (!isUnlocked) return parts.lvl.text(std::to_string(steps.front()) + "级血脉解锁");
        parts.lvl.text("LV" + std::to_string(skillLevel) + (isTop ? "(已满级)" : ""));
        if (isTop) return;
        std::string nextSkillLevel = levelRow(*nextStep).s("skill_lvl");
        parts.next.text("(" + std::to_string(*nextStep) + "级血脉升至LV" + nextSkillLevel + ")");
    }

    ClipText& number_ = addOver<ClipText>(levelClip);
    SkillParts skills_[4] = {{firstSkillSlot, firstNameLabel, firstLevelLabel, firstNextLabel},
                             {secondSkillSlot, secondNameLabel, secondLevelLabel, secondNextLabel},
                             {thirdSkillSlot, thirdNameLabel, thirdLevelLabel, thirdNextLabel},
                             {fourthSkillSlot, fourthNameLabel, fourthLevelLabel, fourthNextLabel}};
};

const Refusal bloodlines(Silent, {Events::send_teskelxueji_lvl, Events::send_teskelxueji_shengji});
const Controller<TesKelYiJiControls> tesKelYiJiControls;
const RedDot bloodline("teskelyiji", 1, [] { return session<TesKelYiJiControls>().xuemaiBoo(); });
const Registered<TesKelXueMaiView> tesKelXueMaiView;

// For scripts.
const OfferRow<TeskelXuejiProListItem> attributeRow;
const ScriptNews<> raised("updata_teskelxue_tishi", {Incoming(Events::send_teskelxueji_shengji)});
const Offer<&TesKelYiJiControls::xuemaiBoo, &TesKelYiJiControls::xuemailvl, &TesKelYiJiControls::skillId> bloodlineOf;
const OfferAs requests[] = {{"TesKelYiJiControls.sendFuBenYiji", [] { SendEvent(Events::send_teskelyijifuben_info); }},
                            {"TesKelYiJiControls.sendTeskelXueLvl", [] { SendEvent(Events::send_teskelxueji_lvl); }}};
const OfferAs steps[] = {
    {"TesKelYiJiControls.skillDic", Told{[] {
         auto levelsOfSkill = std::make_shared<ScriptMap>();
         for (const auto& [skill, levels] : session<TesKelYiJiControls>().skillDic)
             levelsOfSkill->set(std::to_string(skill), toScript(levels));
         return ScriptValue(levelsOfSkill);
     }}},
    {"TesKelYiJiControls.teskelmapId", &teskelmapId},
};

}  // namespace
