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

// Two buildings raise what the player's class attacks with; the others are numbered as their attributes.
int32_t attributeOf(int32_t building) {
    if (building == 3 || building == 4) return 2 * myself().faction + building - 3;
    return building - 1;
}

std::string nameOf(int32_t building) {
    if (building == 3 || building == 4) return language(101228 + building);
    return languageList(1012482, static_cast<size_t>(building - 1));
}

std::vector<int32_t> kejiListrr() {
    std::vector<int32_t> all;
    for (const Value::Field& building : table("league_build").fields()) all.push_back(building.key.i());
    return all;
}
// By its place in the table.
int iconOf(int32_t building) {
    return indexOf(table("league_build").fields(), building, [](const auto& row) { return row.key.i(); });
}

std::string valueAt(int32_t building, int32_t level) {
    if (level <= 0) return "0";
    return table("league_build")[building][level - 1]["property"][attributeOf(building)][myself().faction - 1].s();
}

struct BuildingRow {
    int32_t id, lvl, index;
};
std::vector<BuildingRow> setListdata(const std::vector<GuildBuilding>& levels) {
    std::vector<BuildingRow> all;
    for (int32_t id : kejiListrr())
        all.push_back({id, fieldOf(levels, id, &GuildBuilding::id, &GuildBuilding::lvl), iconOf(id)});
    return all;
}

struct HangHuiJianZhuNewList : hanghui_kejilistUI {
    void dataSource(const BuildingRow& building) {
        clip_name.text(nameOf(building.id));
        lab_lv.text("lv：" + std::to_string(building.lvl));
        lab_shuxing.text(valueAt(building.id, building.lvl));
        clip_qiu.index(building.index);
        followTishi(*this, 0, 0, [id = building.id] { return session<HanghuiNewControl>().canRaise(id); });
    }
};

// Buildings that make all members stronger who give for them.
class HangHuiJianZhuNew : public hanghui_kejiUI {
public:
    HangHuiJianZhuNew() {
        list_chengjiu.selectHandler(then(&HangHuiJianZhuNew::showBuilding));
        click(btn_sj, &HangHuiJianZhuNew::raise);
        addEvent(Events::r_h_tuteng, &HangHuiJianZhuNew::refresh);
    }
    void addedToStage() override {
        SendEvent(Events::s_h_tuteng);
        refresh();
    }

private:
    void refresh() {
        if (!parent()) return;
        list_chengjiu.array<HangHuiJianZhuNewList>(setListdata(session<HanghuiNewControl>().buildings));
        list_chengjiu.keep();
    }
    int32_t chosen() const {
        const auto* building = list_chengjiu.selectedItem<BuildingRow>();
        return building ? building->id : 0;
    }
    void showBuilding() {
        int32_t building = chosen(), level = session<HanghuiNewControl>().levelOf(building);
        const Value& next = table("league_build")[building][level];
        clip_name.text(nameOf(building));
        clip_name1.text(nameOf(building));
        clip_qiu.index(iconOf(building));
        lab_lvhh.text(std::to_string(level) + language(Texts::level));
        lab_ts.text(valueAt(building, level));
        lab_lvhh1.text(next.isNull() ? "Max" : std::to_string(level + 1) + language(Texts::level));
        lab_ts1.text(valueAt(building, next.isNull() ? level : level + 1));
        showIf(!next.isNull(), di11, lab_xiaohao, lab_xh, di22, lab_yongyou, lab_jx, btn_sj);
        ObjFilterUtil::showEffect(btn_sj, session<HanghuiNewControl>().canRaise(building));
        int32_t points = session<UserData>().hcData.gongxian;
        lab_xh.text(next.s("gongxian"));
        lab_jx.text(std::to_string(points));
        lab_jx.color(points >= next.i("gongxian") ? Color::GREEN : Color::RED);
    }
    void raise() {
        const Hhvo& guild = session<UserData>().hcData;
        const Value& next = table("league_build")[chosen()][session<HanghuiNewControl>().levelOf(chosen())];
        if (next.isNull()) AlertCode(Texts::topLevel);
        else if (guild.lvl < next.i("level")) AlertCode(guildTooLow);
        else if (guild.gongxian < next.i("gongxian")) AlertCode(Texts::tooFewPoints);
        else SendEvent(Events::s_h_jianzhu_shengji, chosen());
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
