#include "base/number.h"
#include "base/text.h"
#include "features/goals/panels/events.h"
#include "gamedata/UserData.h"
#include "rongyaoshenzhuangUI.h"
#include "screens/panels/events.h"
#include "screens/panels/RewardPage.h"
#include "screens/widgets/ClipText.h"

namespace {

constexpr int32_t rebirths = 1000;  // levels above it count them

// Equipment of honour for whoever grows: the best of it floats above the goals.
class XinShengZhuangView : public rongyaoshenzhuangUI, public ActivityRowsPanel {
public:
    XinShengZhuangView() {
        addEvent(Events::up_rognyaozhuangbei_data, &XinShengZhuangView::redraw);
        addEvent(Events::return_xinhuodonglist, &XinShengZhuangView::redraw);
    }

private:
    // The title, and of some rows the level and the picture of their equipment.
    static std::vector<std::string> partsOf(const Value& row) {
        std::string all = row.s("special_condition_desc");
        auto parts = split(all, ',');
        return {parts.begin(), parts.end()};
    }
    void redraw() override {
        std::vector<RewardLine> lines;
        std::vector<std::string> featured;
        for (const ShownRow& row : rowsByState()) {
            int32_t needs = row.data.i("get_condition1");
            int32_t has = needs > rebirths ? myself().trangeLvl : myself().lvl;
            std::vector<std::string> parts = partsOf(row.data);
            std::string target = std::to_string(needs % rebirths);
            lines.push_back({row, fillIn(parts[0], {target}), std::to_string(has) + "/" + target});
            if (featured.empty() && parts.size() > 2) featured = parts;
        }
        if (!featured.empty()) show(toInt(toNumber(featured[1])), featured[2]);
        if (!lines.empty()) showRewards(list_sz, std::move(lines));
    }
    void show(int32_t level, const std::string& picture) {
        view_model.setSourcedata("effect", picture, true);
        level_.text(std::to_string(level % rebirths));
        showIf(level <= rebirths, lab_ji);
        showIf(level > rebirths, lab_zhuan);
    }

    ClipText& level_ = addOver<ClipText>(clip_shuzi);
};
const ActivityKind<XinShengZhuangView> xinShengZhuangView(73);

}  // namespace
