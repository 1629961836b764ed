#include "features/bosses/activities/XinbossQMItem.h"
#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "kaifu_xiyou_listUI.h"
#include "kaifu_xiyouUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/OfferRow.h"

namespace {

// What the text of a row holds, between commas. The rest says where the player goes.
enum Field : size_t { Group, Picture, Caption, Text, Link };

std::string fieldOf(const ShownRow& row, Field field) {
    std::string text = row.data.s("special_condition_desc");
    auto fields = split(text, ',');
    return field < fields.size() ? std::string(fields[field]) : "";
}

struct Goal {
    ShownRow row;
    int place;  // among those of its group
};

class XinXiYouBossListItem : public kaifu_xiyou_listUI {
public:
    XinXiYouBossListItem() { click(btn_qw, &XinXiYouBossListItem::go); }
    void dataSource(const Goal& goal) {
        row_ = goal.row;
        int32_t needed = row_.data.i("get_condition1_num"), done = std::min(row_.count, needed);
        lab_1.text(fillIn(fieldOf(row_, Text), {std::to_string(needed)}));
        showShare(lab_2, done, needed);
        quanmin_xiyou1.skin(fieldOf(row_, Picture));
        zu1.skin("png.xiyou." + fieldOf(row_, Caption));
        clip_dj.index(goal.place);
        showIf(row_.state != XinHuoDong::Taken, btn_qw);
        showIf(row_.state == XinHuoDong::Taken, yilingqu);
        btn_qw.label(row_.isDue() ? language(Texts::claim) : go_);
        setAwaditem(awards_, row_.data["award_items"], row_.data["award_num"]);
    }

private:
    void go() {
        if (row_.isDue()) return row_.claim();
        const std::string text = row_.data.s("special_condition_desc");
        auto fields = split(text, ',');
        if (fields.size() > Link) session<BossTiaoZhanMangeS>().openYongZhe(std::span(fields).subspan(Link));
    }

    const std::string go_ = btn_qw.label();
    ShownRow row_;
    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(item1, 5, 1, SlotLook{.offx = 3});
};

// Goals with bosses of all kinds, in groups.
class XinXiYouBossView : public kaifu_xiyouUI, public ActivityRowsPanel {
public:
    XinXiYouBossView() {
        btnbox.selectHandler(then([this](int tab) {
            if (tab >= 0 && tab < std::ssize(groups_)) {
                tab_ = tab;
                showGroup();
            }
        }));
    }

private:
    void redraw() override {
        auto all = rows();
        if (all.empty()) return;
        std::map<int32_t, std::vector<ShownRow>> groups;
        for (const ShownRow& row : all)
            if (int32_t group = row.data.i("special_condition"); group > 0) groups[group].push_back(row);
        groups_.clear();
        std::vector<BossPage> tabs;
        for (auto& [number, group] : groups) {
            tabs.push_back({fieldOf(group.back(), Group), any(group, std::mem_fn(&ShownRow::isDue)), false});
            groups_.push_back(std::move(group));
        }
        btnbox.array<XinbossQMItem>(std::move(tabs));
        btnbox.choose(tab_);
    }
    void showGroup() {
        std::vector<Goal> goals;
        for (const ShownRow& row : groups_[static_cast<size_t>(tab_)])
            goals.push_back({row, static_cast<int>(goals.size())});
        int left = indexOf(goals, false, [](const Goal& goal) { return goal.row.isDone(); });
        list_xz.array<XinXiYouBossListItem>(std::move(goals));
        list_xz.scrollTo(std::max(left, 0));
    }

    std::vector<std::vector<ShownRow>> groups_;
    int tab_ = 0;
};

const ActivityKind<XinXiYouBossView> xinXiYouBossView(69);
// For scripts.
const OfferRow<XinXiYouBossListItem> goalRow([](const Value& told) {
    auto number = static_cast<RowNumber>(told["data"].i("index"));
    return Goal{{told["data"], number, told.i("state"), told.i("numd"), told.i("hid"), told.i("ptype")},
                told.i("index")};
});

}  // namespace
