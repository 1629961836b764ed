#include "base/number.h"
#include "features/crossserver/season/SaiJiControl.h"
#include "saiji_jiangli_listUI.h"
#include "saiji_jiangliUI.h"
#include "saijiguizeUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/PageUIControl.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "velm/OfferRow.h"

namespace {

// The reward for some places at the end of the season.
struct SeasonAward {
    int32_t index;
    std::string showStr;  // the places as text, such as 4 - 10名
    Value award, numArr;  // the items and their counts
};
struct SaijiAwardList : saiji_jiangli_listUI {
    BaseBoxpanel& slots = addOver<BaseBoxpanel>(rewardSlot, 6, 1, SlotLook{.offx = 12});
    void dataSource(const SeasonAward& row) {
        constexpr int32_t medals = 3;
        bool hasMedal = row.index < medals;
        showIf(hasMedal, medalClip);
        showIf(!hasMedal, placesLabel);
        medalClip.index(std::min(row.index, medals - 1));
        placesLabel.text(row.showStr);
        setAwaditem(slots, row.award, row.numArr);
    }
};

// The rewards at the end of the season, for each division and place.
class SaiJiAwardShow : public saiji_jiangliUI {
public:
    SaiJiAwardShow() { tabs_.addBtnArr({&firstDivisionTab, &secondDivisionTab, &thirdDivisionTab}); }
    void dataSource(const Value&) override { tabs_.setindex(0, true); }

private:
    // Lists the rewards of a division by places. Each reward begins with items that differ between the divisions. The
    // table has no counts for these items, so each of them gets the count 1.
    void select(int division) {
        const Value& season = SaiJiControl::getJsonData();
        const Value& awards = season["last_award"];
        std::vector<SeasonAward> rows;
        for (int32_t i = 0; i < static_cast<int32_t>(awards["rank"].size()); ++i) {
            std::vector<Value> items, counts;
            for (const Value& item : season["show_item"][i][division].items()) {
                items.push_back(item);
                counts.push_back(1);
            }
            for (const Value& item : awards["award_item"][i].items()) items.push_back(item);
            for (const Value& count : awards["award_num"][i].items()) counts.push_back(count);
            const Value& places = awards["rank"][i];
            rows.push_back({i, placesText(places[0].i(), places[1].i()), items, counts});
        }
        rewardsList.array<SaijiAwardList>(rows);
    }
    static std::string placesText(int32_t first, int32_t last) {
        std::string text = std::to_string(first);
        if (last > first) text += " - " + std::to_string(last);
        return text + "名";
    }
    TabPane& tabs_ = add<TabPane>(then(&SaiJiAwardShow::select), false);
};

// The rules of the season, in four chapters. Each page is a picture.
class SaiJiGuiZeView : public saijiguizeUI {
public:
    SaiJiGuiZeView() { tabs_.addBtnArr({&formatTab, &scheduleTab, &rewardsTab, &betsTab}); }
    void dataSource(const Value&) override { tabs_.setindex(0, true); }
    void startOver() override { pages_.setIndexTo(1); }

private:
    // The number of pages in each chapter stands in a text. A chapter without a number has a single page.
    void select(int chapter) {
        constexpr int32_t pageCounts = 180306;
        pages_.setMaxlen(toInt(toNumber(languageList(pageCounts, static_cast<size_t>(chapter)))));
        pages_.setIndex(std::min(pages_.index(), pages_.maxIndex()));
    }
    void showPage(int page) {
        std::string chapter = std::to_string(std::max(tabs_.index(), 0));
        pageImage.skin("png.shengling." + chapter + "_" + std::to_string(page + 1));
    }

    PageUIControl pages_{previousButton, nextButton, pageLabel, 1, then(&SaiJiGuiZeView::showPage)};
    TabPane& tabs_ = add<TabPane>(then(&SaiJiGuiZeView::select), false);
};

const Registered<SaiJiAwardShow, SaiJiGuiZeView> saiJiAwardShow;
const OfferRow<SaijiAwardList, SeasonAward> awardRow;

}  // namespace
