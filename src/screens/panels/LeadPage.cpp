#include "screens/panels/LeadPage.h"

#include "animations/GameClip2D.h"
#include "screens/panels/ActivityTime.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"

LeadPage::LeadPage(const std::string& category, const std::string& name)
    : awards_(add<BaseBoxpanel>(5, 1, SlotLook{.big = true})) {
    awards_.y(jiangli.y());
    awards_.targetObj(jiangli.x(), jiangli.width());
    auto& picture = add<GameClip2D>();
    constexpr double belowMiddle = 90;
    bool standsOnFeet = category == "neiguan";
    picture.setPosition(view_model.x(), view_model.y() - (standsOnFeet ? 0 : belowMiddle));
    picture.scale(standsOnFeet ? .7 : 1);
    picture.setSourcedata(category, name, true);
    click(btn_ck, [this] { go(); });
}

// What it brings comes by letter, or is found there.
void LeadPage::redraw() {
    lab_deng.text(info().s("name"));
    tiaojian.text(info().s("activity_desc"));
    time.text(activityTime(hid_));
    const auto& all = session<XinHuoDongGanS>();
    auto rows = all.isOpenOrHefu(hid_) ? all.mergeRows(hid_) : all.getOtherHDArr(hid_);
    Value first = rows.empty() ? Value() : rows[0].row;
    awards_.cleartItem();
    setAwaditem(awards_, first["award_items"], first["award_num"]);
}
