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

struct SeasonAward {
    int32_t index;
    std::string showStr;  // the places
    Value award, numArr;
};
struct SaijiAwardList : saiji_jiangli_listUI {
    BaseBoxpanel& slots = addOver<BaseBoxpanel>(img_wp1, 6, 1, SlotLook{.offx = 12});
    void dataSource(const SeasonAward& row) {
        showIf(row.index < 3, clip_pm);
        showIf(row.index >= 3, lab_paiming);
        clip_pm.index(std::min(row.index, 2));
        lab_paiming.text(row.showStr);
        setAwaditem(slots, row.award, row.numArr);
    }
};

// What the season brings in the end, by division and place.
class SaiJiAwardShow : public saiji_jiangliUI {
public:
    SaiJiAwardShow() { tabs_.addBtnArr({&btn_jifen, &btn_hao, &btn_chou}); }
    void dataSource(const Value&) override { tabs_.setindex(0, true); }

private:
    // Things that are only shown have no count, and stand first.
    void select(int division) {
        const Value &season = SaiJiControl::getJsonData(), &awards = season["last_award"];
        std::vector<SeasonAward> all;
        for (int32_t i = 0; i < static_cast<int32_t>(awards["rank"].size()); ++i) {
            std::vector<Value> items, counts;
            for (const Value& item : season["show_item"][i][division].items()) {
                items.push_back(item);
                counts.push_back(1);
            }
            for (const Value& item : awards["award_item"][i].items()) items.push_back(item);
            for (const Value& count : awards["award_num"][i].items()) counts.push_back(count);
            all.push_back({i, places(awards["rank"][i][0].i(), awards["rank"][i][1].i()), items, counts});
        }
        list_cz.array<SaijiAwardList>(all);
    }
    static std::string places(int32_t first, int32_t last) {
        return std::to_string(first) + (last > first ? " - " + std::to_string(last) : "") + "名";
    }
    TabPane& tabs_ = add<TabPane>(then(&SaiJiAwardShow::select), false);
};

// The rules, in four chapters of a few pages that are pictures.
class SaiJiGuiZeView : public saijiguizeUI {
public:
    SaiJiGuiZeView() { tabs_.addBtnArr({&but_gz, &btn_rc, &btn_fl, &btn_js}); }
    void dataSource(const Value&) override { tabs_.setindex(0, true); }
    void startOver() override { pages_.setIndexTo(1); }

private:
    // A chapter that isn't counted has a single page.
    void select(int chapter) {
        constexpr int32_t counts = 180306;
        pages_.setMaxlen(toInt(toNumber(languageList(counts, static_cast<size_t>(chapter)))));
        pages_.setIndex(std::min(pages_.index(), pages_.maxIndex()));
    }
    void showPage(int page) {
        guize.skin("png.shengling." + std::to_string(std::max(tabs_.index(), 0)) + "_" + std::to_string(page + 1));
    }

    PageUIControl pages_{but_qd, btn_xiazhu, txt, 1, then(&SaiJiGuiZeView::showPage)};
    TabPane& tabs_ = add<TabPane>(then(&SaiJiGuiZeView::select), false);
};

const Registered<SaiJiAwardShow, SaiJiGuiZeView> saiJiAwardShow;
const OfferRow<SaijiAwardList, SeasonAward> awardRow;

}  // namespace
