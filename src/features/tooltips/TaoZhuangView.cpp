#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/UserData.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/ProView.h"
#include "screens/widgets/User_eq.h"
#include "taozhuangUI.h"
#include "tips_equip_bqUI.h"
#include "velm/Panel.h"
#include "velm/VBox.h"

namespace {

constexpr int bloodRate = 32, innerRate = 33;  // numbers of attributes

// Sets of any equipment that is good enough: which parts count, by the type of the set.
struct Parts {
    int32_t first, last, except;
    int32_t title;
};
constexpr Parts sets[] = {{}, {1, 11, 10, 215368}, {20, 30, 24, 102801}, {41, 50, 0, 215437}, {0, 0, 0, 21459}};
constexpr int stones = 4;  // those that are set into the places of equipment

struct Level {
    int32_t level;
    const Value* row;
    int32_t needed;
    std::string name;
};
std::vector<Level> levelsOf(int type) {
    std::vector<Level> all;
    if (type == stones)
        for (const Value::Field& level : table("xinshi")["shuxing"].fields())
            for (const Value& row : level.value.items())
                all.push_back({level.key.i(), &row, row.i("num"), language(21460, level.key.s())});
    for (const Value::Field& row : table("level_suit").fields())
        if (row.value.i("type") == type) all.push_back({row.key.i(), &row.value, row.value.i("count"), row.value.s("name")});
    sortBy(all, [](const Level& level) { return level.level; });
    return all;
}

int32_t countOf(const UsData& player, int type, int32_t level) {
    if (type == stones)
        return static_cast<int32_t>(std::ranges::count_if(
            player.baoshiPart, [&](const auto& stone) { return stone && stone->equip_lvl >= level; }));
    return static_cast<int32_t>(std::ranges::count_if(player.eqvoarr, [&](const auto& worn) {
        return worn && worn->part >= sets[type].first && worn->part <= sets[type].last &&
               worn->part != sets[type].except && table("item")[worn->cid].i("suit_lvl", worn->uselvl) >= level;
    }));
}

Value bonusOf(const Value& row, int32_t job) {
    Value property = getproperArrByFac(row["property"], job);
    std::vector<Value> all(property.items().begin(), property.items().end());
    all.resize(std::max<size_t>(all.size(), innerRate + 1));
    if (row.i("blood_rate")) all[bloodRate] = row["blood_rate"];
    if (row.i("neigong_rate")) all[innerRate] = row["neigong_rate"];
    return all;
}

// All steps of a set: those that he has reached are lit.
struct TaoZhuangView : taozhuangUI {
    VBox& rows = pan_sx.add<VBox>();

    TaoZhuangView() { closeOther = false; }
    void showText(const UsData& player, int type) {
        lab_title.text(language(sets[type].title));
        rows.removeAllChild();
        int32_t step = 0;
        for (const Level& level : levelsOf(type)) {
            int32_t have = countOf(player, type, level.level), needed = level.needed;
            auto& title = rows.add<tips_equip_bqUI>();
            title.lab_name.text(level.name + " (" + std::to_string(have) + "/" + std::to_string(needed) +
                                ")");
            title.lab_name.color(have >= needed ? ColorUtil::getStrByColor(std::min(++step, 5)) : 0x808080);
            for (const Attribute& attribute : getNeedProArr(bonusOf(*level.row, player.faction), player.faction)) {
                auto& line = rows.add<ProView>();
                line.dataSource(ProView::Line{attributeName(attribute.part) + ":", attribute.value});
                line.setTextType(have >= needed);
            }
        }
        pan_sx.scrollTo();
        pan_sx.refresh();
        show();
    }
};

const Registered<TaoZhuangView> entered;
const bool hooked = (
    User_eq::showSet = [](const UsData& player, int type) { session<TaoZhuangView>().showText(player, type); }, true);

}  // namespace
