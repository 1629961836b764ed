#include "features/guild/events.h"
#include "features/guild/HanghuiNewControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "hanghui_kejilistUI.h"
#include "hanghui_kejiUI.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"

namespace {

constexpr int32_t guildTooLow = -2639;
// Names of attributes. The first text has those of all attributes; the others belong to the two buildings for attacks.
constexpr int32_t attributeNames = 1012482, lowestAttackName = 101231, highestAttackName = 101232;

// Most buildings raise the attribute with their own number. Two buildings raise the lowest and the highest attack of
// the player's class, which is a different attribute for each class.
enum Building : int32_t { LowestAttack = 3, HighestAttack = 4 };

bool isForAttack(int32_t building) { return building == LowestAttack || building == HighestAttack; }

// The index of the attribute in the column `property` of the table of buildings.
int32_t attributeOf(int32_t building) {
    if (isForAttack(building)) return 2 * myself().faction + (building - LowestAttack);
    return building - 1;
}

std::string nameOf(int32_t building) {
    if (isForAttack(building)) return language(building == LowestAttack ? lowestAttackName : highestAttackName);
    return languageList(attributeNames, static_cast<size_t>(building - 1));
}

// The ids of all buildings.
std::vector<int32_t> kejiListrr() {
    std::vector<int32_t> ids;
    for (const Value::Field& building : table("league_build").fields()) ids.push_back(building.key.i());
    return ids;
}
// The index of the icon for a building. The icons have the same order as the rows of the table.
int iconOf(int32_t building) {
    return indexOf(table("league_build").fields(), building, [](const auto& row) { return row.key.i(); });
}

// How much the building adds to its attribute at this level.
std::string valueAt(int32_t building, int32_t level) {
    if (level <= 0) return "0";
    const Value& valuesByClass = table("league_build")[building][level - 1]["property"][attributeOf(building)];
    return valuesByClass[myself().faction - 1].s();
}

struct BuildingRow {
    int32_t id, lvl;
    int32_t index;  // of its icon
};
// Makes the rows of the list from the levels to which the player has raised his buildings.
std::vector<BuildingRow> setListdata(const std::vector<GuildBuilding>& levels) {
    std::vector<BuildingRow> rows;
    for (int32_t id : kejiListrr())
        rows.push_back({id, fieldOf(levels, id, &GuildBuilding::id, &GuildBuilding::lvl), iconOf(id)});
    return rows;
}

struct HangHuiJianZhuNewList : hanghui_kejilistUI {
    void dataSource(const BuildingRow& building) {
        nameLabel.text(nameOf(building.id));
        levelLabel.text("lv：" + std::to_string(building.lvl));
        valueLabel.text(valueAt(building.id, building.lvl));
        buildingIcon.index(building.index);
        followTishi(*this, 0, 0, [id = building.id] { return session<HanghuiNewControl>().canRaise(id); });
    }
};

// The page with the buildings of the guild (行会建筑). A member raises them with his contribution points, and they
// raise the attributes of his character.
class HangHuiJianZhuNew : public hanghui_kejiUI {
public:
    HangHuiJianZhuNew() {
        buildingList.selectHandler(then(&HangHuiJianZhuNew::showBuilding));
        click(raiseButton, &HangHuiJianZhuNew::raise);
        addEvent(Events::r_h_tuteng, &HangHuiJianZhuNew::refresh);
    }
    void addedToStage() override {
        SendEvent(Events::s_h_tuteng);
        refresh();
    }

private:
    void refresh() {
        if (!parent()) return;
        buildingList.array<HangHuiJianZhuNewList>(setListdata(session<HanghuiNewControl>().buildings));
        buildingList.keep();
    }
    int32_t selectedBuilding() const {
        const auto* building = buildingList.selectedItem<BuildingRow>();
        return building ? building->id : 0;
    }
    // Shows the selected building at its present level and at the next one, and the price of the next level.
    void showBuilding() {
        int32_t building = selectedBuilding(), level = session<HanghuiNewControl>().levelOf(building);
        const Value& next = table("league_build")[building][level];
        bool isAtTop = next.isNull();

        buildingIcon.index(iconOf(building));
        nameLabel.text(nameOf(building));
        levelLabel.text(std::to_string(level) + language(Texts::level));
        valueLabel.text(valueAt(building, level));
        nextNameLabel.text(nameOf(building));
        nextLevelLabel.text(isAtTop ? "Max" : std::to_string(level + 1) + language(Texts::level));
        nextValueLabel.text(valueAt(building, isAtTop ? level : level + 1));

        int32_t contribution = session<UserData>().hcData.gongxian, price = next.i("gongxian");
        priceLabel.text(next.s("gongxian"));
        contributionLabel.text(std::to_string(contribution));
        contributionLabel.color(contribution >= price ? Color::GREEN : Color::RED);
        showIf(!isAtTop, priceBackground, priceCaption, priceLabel, contributionBackground, contributionCaption,
               contributionLabel, raiseButton);
        ObjFilterUtil::showEffect(raiseButton, session<HanghuiNewControl>().canRaise(building));
    }
    void raise() {
        const Hhvo& guild = session<UserData>().hcData;
        int32_t building = selectedBuilding();
        const Value& next = table("league_build")[building][session<HanghuiNewControl>().levelOf(building)];
        if (next.isNull()) AlertCode(Texts::topLevel);
        else if (guild.lvl < next.i("level")) AlertCode(guildTooLow);
        else if (guild.gongxian < next.i("gongxian")) AlertCode(Texts::tooFewPoints);
        else SendEvent(Events::s_h_jianzhu_shengji, building);
    }
};

const Registered<HangHuiJianZhuNew> hangHuiJianZhuNew;

// For scripts.
const OfferRow<HangHuiJianZhuNewList> buildingRow;
const OfferAs buildingRows[] = {
    {"XinHanhuiKeji.kejiListrr", Told{kejiListrr}},
    {"XinHanhuiKeji.ListData", Told{[] { return setListdata(session<HanghuiNewControl>().buildings); }}},
    {"XinHanhuiKeji.setListdata", setListdata},
    {"XinHanhuiKeji.getData", [](int32_t id, int32_t level) { return table("league_build")[id][level]; }},
    {"XinHanhuiKeji.getArrdata", [](int32_t place) { return table("league_build")[place + 1]; }},
};

}  // namespace
