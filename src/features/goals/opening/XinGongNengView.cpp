#include "features/goals/opening/Previews.h"
#include "gamedata/DateUtil.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "kaiqi_youUI.h"
#include "kaiqixingongneng_listUI.h"
#include "kaiqixingongnengUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/TaskUtil.h"
#include "session/events.h"
#include "velm/UILoader.h"
#include "world/entities/events.h"
#include "world/replication/events.h"

namespace {

// A picture of the icons in the place that the layout has for it.
UILoader& loaderFor(UIBase3D& view, Image& place) {
    auto& loader = view.add<UILoader>();
    loader.mouseEnabled = false;
    loader.setPosition(place.x(), place.y());
    loader.setSize(place.width(), place.height());
    place.removeSelf();
    return loader;
}
void load(UILoader& picture, const Value& row) { picture.load(UrlManager::getKqiQiImg(row.s("img3"))); }

std::string levelText(const Value& row) {
    int32_t level = row.i("show_level");
    return std::to_string(level % 1000) + (level > 1000 ? "转" : "级");
}

struct xgnlistItem : kaiqixingongneng_listUI {
    UILoader& picture = loaderFor(*this, img_tb);
    void dataSource(const Value& row) override {
        load(picture, row);
        lab_gj.text(levelText(row));
        picture.gray(Previews::isLocked(row));
    }
};

// What has opened and what will, with a way there.
struct XinGongNengView : kaiqixingongnengUI {
    UILoader& picture = loaderFor(*this, biaoti);
    Countdown untilOpen{lab_time, DateUtil::getPeriodTimes};
    Value shown;

    XinGongNengView() {
        list_gn.selectHandler(then(&XinGongNengView::select));
        untilOpen.overHandler(then([this] { select(list_gn.selectedIndex()); }));
        click(but_jixu, [this] {
            close({});
            if (!Previews::isLocked(shown)) TaskUtil::exeStr(shown.s("open"));
        });
    }
    void show() override {
        kaiqixingongnengUI::show();
        list_gn.array<xgnlistItem>(Previews::all());
        int next = Previews::next(), last = static_cast<int>(Previews::all().size()) - 1;
        list_gn.selectedIndex(next < 0 ? last : next);
        list_gn.scrollToIndex(std::max(0, list_gn.selectedIndex() - 3));
    }
    void select(int index) {
        if (index < 0 || index >= list_gn.length()) return;
        shown = Previews::all()[static_cast<size_t>(index)];
        load(picture, shown);
        lab_name.text(shown.s("name"));
        lab_1.text(shown.s("desc"));
        int64_t left = Previews::secondsLeft(shown);
        showIf(left, lab_time);
        left ? untilOpen.start(left) : untilOpen.stop();
        but_jixu.label(!Previews::isLocked(shown) ? "前往" : left ? "尚未开启" : levelText(shown) + "开启");
    }
};
const Registered<XinGongNengView> preview("kaiqixingongneng");

// The next feature, under the name of the map. It goes when all are open.
struct KaiQiYouView : kaiqi_youUI {
    UILoader& picture = loaderFor(*this, img_tb);

    KaiQiYouView() {
        click(btn_di, [] { UIopenManager::Open({"kaiqixingongneng"}); });
        addEvent(Events::playerlvlup, &KaiQiYouView::upDateView);
        addEvent(Events::renturnchangetranlvl, &KaiQiYouView::upDateView);
        addEvent(Events::upyoushangbtn, &KaiQiYouView::upDateView);
        upDateView();
    }
    void upDateView() {
        int next = Previews::next();
        for (const auto& part : children()) part->visible(next >= 0);
        if (next < 0) return;
        const Value& row = Previews::all()[static_cast<size_t>(next)];
        load(picture, row);
        lab_mc.text(row.s("name"));
        int days = Previews::daysLeft(row), level = row.i("show_level");
        if (days) lab_dj.text(std::to_string(days) + "天后开启");
        else if (level > 1000) lab_dj.text(levelText(row) + "开启");
        else lab_dj.text("再升" + std::to_string(level - myself().lvl) + "级开启");
    }
};
const Registered<KaiQiYouView> widget;

}  // namespace
