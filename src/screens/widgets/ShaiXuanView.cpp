/*
 * Writes the text of a filter and shows a menu of such filters for scripts. Both array() and
 * cidArrau() turn the script's list into rows, let show() add the texts and fill the list, and
 * then place the menu at its button. A tap hands the chosen record back to the script's handler.
 * The placement must follow show(), because it uses the height of the filled menu.
 */
#include "screens/widgets/ShaiXuanView.h"

#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "hanghui_cangkulistUI.h"
#include "script/Offer.h"

namespace {

constexpr int rowsInView = 8;

constexpr int32_t transmigrations = 1000;  // levels above this number are transmigration levels

// Writes a level, which is a level of the role or a transmigration level. The other parameters are the ids of the texts
// for these two kinds.
std::string levelText(int32_t level, int ownText, int transmigrationText) {
    // Level 1000 still counts as a level of the role, while 1003 is written as transmigration
    // level 3.
    return level > transmigrations ? language(transmigrationText, level % transmigrations) : language(ownText, level);
}

std::string rangeText(int32_t low, int32_t high) {
    constexpr int32_t allLevels = 115016, upTo = 115015, from = 1012532, transmigration = 14004;
    // The marks for an open range are tested first: -1 stands for all levels, a 0 for a missing
    // limit. With both limits given, 1002 and 1005 become 2 and 5, each followed by the unit.
    if (low == -1) return language(allLevels);
    if (low == 0) return language(upTo, high % transmigrations);
    if (high == 0) return language(from, low % transmigrations);
    std::string unit = language(transmigration);
    return std::to_string(low % transmigrations) + unit + " - " + std::to_string(high % transmigrations) + unit;
}

struct itemListView : hanghui_cangkulistUI {
    void dataSource(const Value& filter) override {
        // One of the two texts is always emptied, so that a row never shows both.
        bool isJob = !filter["job"].isNull();
        lab_1.text(isJob ? filterText(filter) : "");
        btn_xuanzekuang.label(isJob ? "" : filterText(filter));
    }
};

std::vector<Value> rowsOf(const Value& filters) { return {filters.items().begin(), filters.items().end()}; }

const OfferAs atButton(
    "ShaiXuanView.new", [](UIBase3D* button) -> std::shared_ptr<Owner> { return make<ShaiXuanView>(button); }, nullptr);
const Offer<&ShaiXuanView::clickHan, &ShaiXuanView::array, &ShaiXuanView::cidArrau> members;
// Scripts may also assign to these functions: filters.array = all
const bool areSet = [] {
    // Initializing the constant runs this code at program start, which enters the functions.
    auto set = [](std::string_view name, auto f) { ScriptOffers::enter(name, f, ScriptOffers::Written); };
    set("clickHan", ScriptOffers::onEach(&ShaiXuanView::clickHan));
    set("array", ScriptOffers::onEach(&ShaiXuanView::array));
    set("cidArrau", ScriptOffers::onEach(&ShaiXuanView::cidArrau));
    return true;
}();

}  // namespace

std::string filterText(const Value& filter) {
    const Value &job = filter["job"], &level = filter["lvl"], &isDown = filter["isDown"];
    // Class 0 is a real choice, so the field is tested for null and not for zero. Class 2 takes
    // text 10073.
    if (!job.isNull()) return job.i() ? language(10071 + job.i()) : "全部";
    if (int32_t cid = filter.i("cid")) return table("item")[cid].s("name");
    if (!filter["qujian"].isNull()) return rangeText(level[0].i(), level[1].i());
    // This comes before the test of `isDown`, because the entry for all levels carries that field
    // too.
    if (level.i() == -1) return language(115016);
    if (isDown.isNull()) return level.s();
    return isDown.b() ? levelText(level.i(), 115014, 115015) : levelText(level.i(), 115017, 115018);
}

ShaiXuanView::ShaiXuanView(UIBase3D* button)
    : button_(button ? std::static_pointer_cast<UIBase3D>(button->self()) : nullptr) {
    choiceList.selectHandler(then([this](int index) {
        if (auto* filter = choiceList.getItem<Value>(index)) chosen_(toScript(*filter));
    }));
    choiceList.clickRest = true;
}

void ShaiXuanView::show(std::vector<Value> filters) {
    for (Value& filter : filters) filter.set("str", filterText(filter));  // the script's handler reads the text
    choiceList.array<itemListView>(std::move(filters));
    choiceList.fit(rowsInView, {&groundImage, this});
}

void ShaiXuanView::array(const Value& filters) {
    std::vector<Value> all = rowsOf(filters);
    // The last filter decides whether the list is about levels. The added entry copies its
    // `isDown`, so the handler can still tell which limit the player has cleared.
    if (const Value& isDown = filters[static_cast<int>(all.size()) - 1]["isDown"]; !isDown.isNull())
        all.push_back(Value::object({{"lvl", -1}, {"isDown", isDown}}));
    show(std::move(all));
    // The lower edge of the menu touches the upper edge of the button.
    if (button_) setPosition(button_->x(), button_->y() - height());
}

void ShaiXuanView::cidArrau(const Value& filters) {
    show(rowsOf(filters));
    // The menu ends 20 below the button's lower edge: with a button at 400 of height 40 and a menu
    // of height 200, y is 260 and the menu reaches 460.
    if (button_) setPosition(button_->x() + button_->width() + 50, button_->y() + button_->height() - height() + 20);
}
