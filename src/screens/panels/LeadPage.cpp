#include "screens/panels/LeadPage.h"

#include "screens/panels/ActivityTime.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/UIeffadd.h"
#include "script/session.h"

LeadPage::LeadPage(const std::string& category, const std::string& name)
    : awards_(add<BaseBoxpanel>(5, 1, SlotLook{.big = true})) {
    awards_.y(awardsPlaceholder.y());
    awards_.targetObj(awardsPlaceholder.x(), awardsPlaceholder.width());
    if (category == "neiguan") modelView.show(name);
    else UIeffadd::addClipEffect(0, 0, name, &modelView, category);
    click(goButton, [this] { go(); });
}

// Describes the activity and shows its rewards. There is no button that claims them, because the player gets the
// rewards during the activity or by mail.
void LeadPage::redraw() {
    nameLabel.text(info().s("name"));
    aboutLabel.text(info().s("activity_desc"));
    timeLabel.text(activityTime(hid_));
    const auto& all = session<XinHuoDongGanS>();
    auto rows = all.isOpenOrHefu(hid_) ? all.mergeRows(hid_) : all.getOtherHDArr(hid_);
    Value first = rows.empty() ? Value() : rows[0].row;
    awards_.cleartItem();
    setAwaditem(awards_, first["award_items"], first["award_num"]);
}
