#include "features/dungeons/ruins/events.h"
#include "features/dungeons/ruins/TesKelYiJiControls.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/Itembox.h"
#include "screens/widgets/Needed.h"
#include "teskelxuemai_listUI.h"
#include "teskelxuemaiUI.h"

namespace {

struct TeskelXuejiProListItem : teskelxuemai_listUI {
    void dataSource(const Attribute& attribute) {
        lab_name4.text(attributeName(attribute.part) + ":");
        lab_name5.text(attribute.value);
    }
};

const Value& levelRow(int32_t level) { return table("xuemai")[level]; }

// Each level makes the player stronger, and some bring a skill further.
class TesKelXueMaiView : public teskelxuemaiUI {
public:
    TesKelXueMaiView() {
        number_.align("center"), number_.clipWidth(86);
        for (size_t i = 0; i < std::size(places_); ++i) {
            places_[i].slot = &add<Itembox>("");
            places_[i].slot->setPosition(places_[i].at.x() - 10, places_[i].at.y() - 8);
            places_[i].slot->width(places_[i].at.width()), places_[i].slot->height(places_[i].at.height());
            places_[i].slot->isSkill = true, places_[i].slot->itemFrom = "hero";
            showIf(i < control().skillId.size(), *places_[i].slot);
        }
        click(but_qianghua, [] { SendEvent(Events::send_teskelxueji_shengji); });
        addEvent(Events::updata_teskelxue_level, &TesKelXueMaiView::showLevel);
        addEvent(Events::updateproconts, [this](int32_t) { showLevel(control().xuemailvl); });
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
        showIf(!isTop, but_qianghua, lab_yuanbao, xiaohao, yuanbao, tiaodi);
        if (!isTop) showCost(next);
        for (size_t i = 0; i < std::min(control().skillId.size(), std::size(places_)); ++i)
            showSkill(places_[i], control().skillId[i], level);
    }
    static void showAttributes(List& list, const Value& row) {
        constexpr int everyClass = 0;
        list.array<TeskelXuejiProListItem>(getNeedProArr(getproperArrByFac(row["property"]), everyClass));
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

const Registered<TesKelXueMaiView> tesKelXueMaiView;

}  // namespace
