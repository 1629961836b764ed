#include "screens/widgets/ShaiXuanView.h"

#include "gamedata/MoreUtil.h"
#include "hanghui_cangkulistUI.h"

namespace {

constexpr int rowsInView = 8;

// Texts for a role's own level, and for a transmigration level.
std::string levelText(int32_t level, int own, int transmigration) {
    if (level == -1) return language(115016);
    return level > 1000 ? language(transmigration, level % 1000) : language(own, level);
}

std::string rangeText(int32_t low, int32_t high) {
    if (low == -1) return language(115016);
    if (low == 0) return language(115015, high % 1000);
    if (high == 0) return language(1012532, low % 1000);
    std::string level = language(14004);
    return std::to_string(low % 1000) + level + " - " + std::to_string(high % 1000) + level;
}

struct itemListView : hanghui_cangkulistUI {
    void dataSource(const Filter& filter) {
        bool isJob = filter.kind == Filter::Job;
        lab_1.text(isJob ? filter.str() : "");
        btn_xuanzekuang.label(isJob ? "" : filter.str());
    }
};

}  // namespace

std::string Filter::str() const {
    switch (kind) {
        case Job: return value ? language(10071 + value) : "全部";
        case Item: {
            auto item = std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(value));
            return item ? item->name : "";
        }
        case Range: return rangeText(value, high);
        case Lowest: return levelText(value, 115017, 115018);
        case Highest: return levelText(value, 115014, 115015);
    }
    return "";
}

void ShaiXuanView::show(std::vector<Filter> filters) {
    list_xz.selectHandler(then(&ShaiXuanView::choose));
    list_xz.clickRest = true;
    list_xz.array<itemListView>(std::move(filters));
    list_xz.fit(rowsInView, {&bg, this});
}

void ShaiXuanView::array(std::vector<Filter> filters, const UIBase3D& button) {
    bool isLevel = !filters.empty() && filters.back().kind >= Filter::Lowest;
    if (isLevel) filters.push_back({filters.back().kind, -1});
    show(std::move(filters));
    setPosition(button.x(), button.y() - height());
}

void ShaiXuanView::cidArrau(std::vector<Filter> filters, const UIBase3D& button) {
    show(std::move(filters));
    setPosition(button.x() + button.width() + 50, button.y() + button.height() - height() + 20);
}

void ShaiXuanView::choose(int index) {
    if (auto* filter = list_xz.getItem<Filter>(index)) chosen_(*filter);
}
