#include "chiyanmohe_listUI.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Period.h"
#include "gamedata/timeLeft.h"
#include "huodong_moheUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/ActivityTime.h"
#include "screens/texts.h"
#include "screens/widgets/Countdown.h"

namespace {

struct Milestone {
    int32_t needs, has, cid;
    double count;
};
struct BoxMilestone : chiyanmohe_listUI {
    void dataSource(const Milestone& shown) {
        std::string needs = std::to_string(shown.needs);
        bool isReached = shown.has >= shown.needs;
        item1.show(shown.cid, shown.count);
        item1.gray(isReached);
        lab_nums.text("累计" + needs + "次");
        lab_jd.text(std::to_string(shown.has) + "/" + needs);
        showIf(isReached, gou);
        showIf(!isReached, lab_jd);
    }
};

// Boxes for ingots, one or five at a time. Whoever opens many gets more.
class XinChiYanMoheView : public huodong_moheUI, public ActivityRowsPanel {
public:
    XinChiYanMoheView() {
        click(but_gm, [this] { buy(0); });
        click(but_gm5, [this] { buy(1); });
    }
    void clears() override { left_.stop(); }

private:
    void redraw() override {
        lab_hdsj.text(activityTime(hid_, true));
        left_.start(secondsOfRound());
        std::vector<ShownRow> all = rows();
        if (all.size() < 2) return;
        lab_yuanbao.text(all[0].data["consume_num"][0].s());
        lab_yuanbao5.text(all[1].data["consume_num"][0].s());
        const Value& box = all[0].data;
        img_item.show(box["award_items"][0].i(), box["award_num"][0].d());
        lab_name.text(nameOf(box));
        lab_dq.text(std::to_string(all[0].count));
        std::vector<Milestone> milestones;
        for (int i = 0; i < static_cast<int>(box["get_condition1"].size()); ++i)
            milestones.push_back({box["get_condition1"][i].i(), all[0].count, box["get_condition1_num"][i].i(),
                                  box["special_condition"][i].d()});
        list_chiyanmohe.array<BoxMilestone>(std::move(milestones));
    }
    static std::string nameOf(const Value& box) { return table("item")[box["award_items"][0].i()].s("name"); }
    // Rounds are as long as the activity, and follow each other from the server's first day on.
    int64_t secondsOfRound() const {
        int32_t last = info().i("time_end"), length = last ? std::max(1, last - info().i("time_begin") + 1) : 7;
        return DateUtil::shenyutimeNums(Period::dayOf(DateUtil::kfDayNum() + 1, length), length);
    }
    void buy(int32_t row) {
        std::vector<ShownRow> all = rows();
        if (all.size() < 2) return;
        MoneyTishi({buying, all[row], nameOf(all[0].data), row ? 5 : 1});
    }
    static Asking buying(const ShownRow& box, const std::string& name, int32_t count) {
        return box.asking(language(Texts::askToBuy, Deal::sum, count, name),
                          {box.data["consume_item"][0].i(), box.data["consume_num"][0].i()});
    }

    Countdown left_{lab_daojishi, [](int64_t seconds) { return timeLeft(seconds); }};
};

const ActivityKind<XinChiYanMoheView> xinChiYanMoheView(65);

}  // namespace
