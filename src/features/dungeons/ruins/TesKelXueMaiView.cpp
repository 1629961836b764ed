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

// The ruins and their bosses, and the bloodline that what they drop makes stronger.
class TesKelYiJiControls : public BaseControl {
public:
    TesKelYiJiControls() {
        reply(Events::send_teskelyijifuben_info, [](const std::vector<DungeonCount>& runs) {
            for (auto [id, completenum] : runs)
                session<FubenDataControl>().keep({.id = id, .completenum = completenum});
            SendEvent(Events::updata_teskelyijifuben_info);
        });
        reply(Events::send_teskelyiji_jiluinfo,
              [](const std::vector<RuinsFind>& finds) { SendEvent(Events::updata_teskelyiji_jiluinfo, finds); });
        reply(Events::send_teskelxueji_lvl, *this, &TesKelYiJiControls::levelCame);
        reply(Events::send_teskelxueji_shengji, *this, &TesKelYiJiControls::levelCame);

        for (int32_t level : rowIds(table("xuemai"))) {
            int32_t skill = levelRow(level).i("skill_id");
            if (skill <= 0) continue;
            if (!has(skillId, skill)) skillId.push_back(skill);
            skillDic[skill].push_back(level);
        }
    }
    void start() override { con.Send(Events::send_teskelyijifuben_info); }

    int32_t xuemailvl = 0;
    std::vector<int32_t> skillId;                      // as one meets them on the way up
    std::map<int32_t, std::vector<int32_t>> skillDic;  // the levels of the bloodline that make each stronger

    // The next level can be paid.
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
        lab_name4.text(attributeName(attribute.part) + ":");
        lab_name5.text(attribute.value);
    }
};

// Each level makes the player stronger, and some bring a skill further.
class TesKelXueMaiView : public teskelxuemaiUI {
public:
    TesKelXueMaiView() {
        number_.align("center");
        number_.clipWidth(86);
        for (size_t i = 0; i < std::size(places_); ++i) {
            places_[i].slot = &add<Itembox>("");
            places_[i].slot->setPosition(places_[i].at.x() - 10, places_[i].at.y() - 8);
            places_[i].slot->width(places_[i].at.width());
            places_[i].slot->height(places_[i].at.height());
            places_[i].slot->isSkill = true;
            places_[i].slot->itemFrom = "hero";
            showIf(i < control().skillId.size(), *places_[i].slot);
        }
        click(but_qianghua, [] { SendEvent(Events::send_teskelxueji_shengji); });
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
        showAttributes(list_shuxing1, levelRow(level));
        showAttributes(list_shuxing2, next);
        showIf(isTop, yimanji);
        showIf(!isTop, jiantou, lab_xiayiji, but_qianghua, lab_yuanbao, xiaohao, yuanbao, tiaodi);
        if (!isTop) showCost(next);
        for (size_t i = 0; i < std::min(control().skillId.size(), std::size(places_)); ++i)
            showSkill(places_[i], control().skillId[i], level);
    }
    static void showAttributes(List& list, const Value& row) {
        constexpr int everyClass = 0;
        list.array<TeskelXuejiProListItem>(getNeedProArr(row["property"], everyClass));
    }
    void showCost(const Value& next) {
        Needed needed(next);
        yuanbao.text(needed.name());
        but_qianghua.disabled(!needed.show(lab_yuanbao));
    }

    struct Place {
        UILabel &at, &name, &lvl, &next;
        Itembox* slot = nullptr;
    };
    // The bloodline's levels that name the skill are its steps.
    static void showSkill(Place& place, int32_t skill, int32_t level) {
        const std::vector<int32_t>& steps = control().skillDic.at(skill);
        auto after = std::ranges::upper_bound(steps, level);
        bool isKnown = after != steps.begin();
        int32_t lvl = isKnown ? levelRow(after[-1]).i("skill_lvl") : 1;
        place.name.text(table("skill")[skill].s("name"));
        auto shown = std::make_shared<SkillVO>(skill);
        shown->lvl = lvl;
        place.slot->data(shown);
        place.next.text("");
        if (!isKnown) return place.lvl.text(std::to_string(steps.front()) + "级血脉解锁");
        place.lvl.text("LV" + std::to_string(lvl) + (after == steps.end() ? "(已满级)" : ""));
        if (after != steps.end())
            place.next.text("(" + std::to_string(*after) + "级血脉升至LV" + levelRow(*after).s("skill_lvl") + ")");
    }

    ClipText& number_ = addOver<ClipText>(xuemai_lvl);
    Place places_[4] = {{lab_texiao2, jinengname1, lvl_1, jinengsj1},
                        {lab_texiao3, jinengname2, lvl_2, jinengsj2},
                        {lab_texiao4, jinengname3, lvl_3, jinengsj3},
                        {lab_texiao5, jinengname4, lvl_4, jinengsj4}};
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
         auto all = std::make_shared<ScriptMap>();
         for (const auto& [skill, levels] : session<TesKelYiJiControls>().skillDic)
             all->set(std::to_string(skill), toScript(levels));
         return ScriptValue(all);
     }}},
    {"TesKelYiJiControls.teskelmapId", &teskelmapId},
};

}  // namespace
