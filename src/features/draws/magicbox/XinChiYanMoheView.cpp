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

// A prize for opening a certain number of boxes.
struct Milestone {
    int32_t neededBoxes, openedBoxes, cid;
    double count;
};
struct BoxMilestone : chiyanmohe_listUI {
    void dataSource(const Milestone& milestone) {
        std::string needed = std::to_string(milestone.neededBoxes);
        bool isReached = milestone.openedBoxes >= milestone.neededBoxes;
        prizeSlot.show(milestone.cid, milestone.count);
        prizeSlot.gray(isReached);
        goalLabel.text("累计" + needed + "次");
        progressLabel.text(std::to_string(milestone.openedBoxes) + "/" + needed);
        showIf(isReached, reachedImage);
        showIf(!isReached, progressLabel);
    }
};

// The page of the magic box (魔盒). The player buys one box or five boxes for ingots, and gets further prizes for
// opening many of them.
class XinChiYanMoheView : public huodong_moheUI, public ActivityRowsPanel {
public:
    XinChiYanMoheView() {
        click(buyOneButton, [this] { buy(One); });
        click(buyFiveButton, [this] { buy(Five); });
    }
    void clears() override { timeLeft_.stop(); }

private:
    enum Offer { One, Five };  // the rows of the activity

    // Shows the box, its two prices, and how many boxes the player has opened.
    void redraw() override {
        periodLabel.text(activityTime(hid_, true));
        timeLeft_.start(secondsOfRound());
        std::vector<ShownRow> offers = rows();
        if (offers.size() < 2) return;
        onePriceLabel.text(offers[One].data["consume_num"][0].s());
        fivePriceLabel.text(offers[Five].data["consume_num"][0].s());
        const Value& box = offers[One].data;
        boxSlot.show(box["award_items"][0].i(), box["award_num"][0].d());
        boxNameLabel.text(nameOf(box));
        openedLabel.text(std::to_string(offers[One].count));
        showMilestones(box, offers[One].count);
    }
    void showMilestones(const Value& box, int32_t openedBoxes) {
        const Value &goals = box["get_condition1"], &prizes = box["get_condition1_num"],
                    &counts = box["special_condition"];
        std::vector<Milestone> milestones;
        for (int i = 0; i < static_cast<int>(goals.size()); ++i)
            milestones.push_back({goals[i].i(), openedBoxes, prizes[i].i(), counts[i].d()});
        milestoneList.array<BoxMilestone>(std::move(milestones));
    }
    static std::string nameOf(const Value& box) { return table("item")[box["award_items"][0].i()].s("name"); }
    // The seconds until the present round ends. The rounds follow each other from the server's first day on, and are as
    // long as the activity, or a week if it never ends.
    int64_t secondsOfRound() const {
        int32_t firstDay = info().i("time_begin"), lastDay = info().i("time_end");
        int32_t days = lastDay ? std::max(1, lastDay - firstDay + 1) : 7;
        return DateUtil::shenyutimeNums(Period::dayOf(DateUtil::kfDayNum() + 1, days), days);
    }
    void buy(Offer offer) {
        std::vector<ShownRow> offers = rows();
        if (offers.size() < 2) return;
        MoneyTishi({buying, offers[offer], nameOf(offers[One].data), offer == Five ? 5 : 1});
    }
    static Asking buying(const ShownRow& offer, const std::string& name, int32_t count) {
        return offer.asking(language(Texts::askToBuy, Deal::sum, count, name),
                            {offer.data["consume_item"][0].i(), offer.data["consume_num"][0].i()});
    }

    Countdown timeLeft_{timeLeftLabel, [](int64_t seconds) { return timeLeft(seconds); }};
};

const ActivityKind<XinChiYanMoheView> xinChiYanMoheView(65);

}  // namespace
