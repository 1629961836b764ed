#include "fuli_anniuUI.h"
#include "fuliUI.h"
#include "gamedata/Definitions.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/panels/MenuParams.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"
#include "session/session.h"

namespace {

using All = XinHuoDongGanS;

struct XinHuoDongAnNiu : fuli_anniuUI {
    void dataSource(const int32_t& hid) {
        lab_name.text(table("activity_info")[hid].s("name"));
        showTishi(*this, session<All>().sateByHid(hid), width() - 24, 0);
    }
};

// The window of the activities: on the left those that run, and beside them the page of the one that is chosen.
class XinHuodongView : public fuliUI {
public:
    XinHuodongView();
    void show() override;
    void close(const std::string& type) override;

private:
    int32_t panelType() const { return types_[std::clamp(tabs_.index(), 0, 2)]; }
    int tabOf(int32_t hid) const;
    void showList();
    void select(int index);
    void awarded(int32_t hid, int32_t row, bool claimed);
    void redraw();

    static constexpr int32_t types_[] = {All::Welfare, All::Opening, All::Competition};
    All& all_ = session<All>();
    UIBase3D* shown_ = nullptr;  // the page of an activity; the session keeps it
    TabPane& tabs_ = add<TabPane>(then([this](int tab) {
        if (tab >= 0) showList();
    }));
};

XinHuodongView::XinHuodongView() {
    tabs_.addBtnArr({&btn_fl, &btn_kf, &btn_jj});
    btnbox.selectHandler(then(&XinHuodongView::select));
    addEvent("return_xinhuodonglist", &XinHuodongView::redraw);
    addEvent("return_hdawarddata", &XinHuodongView::awarded);
}

// One asks for a tab by its number, or for an activity by its id.
void XinHuodongView::show() {
    fuliUI::show();
    auto* wanted = std::any_cast<ActivityTag>(&tag);
    int32_t hid = wanted ? wanted->hid : index > 100 ? index : 0;
    int tab = hid ? tabOf(hid) : index;
    tabs_.setindex(tab == 2 && all_.ActByTypeOver(All::Competition) ? 0 : tab, true);
    redraw();
    for (int i = 0; hid && i < btnbox.length(); ++i)
        if (*btnbox.getItem<int32_t>(i) == hid) btnbox.selectedIndex(i);
}

int XinHuodongView::tabOf(int32_t hid) const {
    for (int tab = 0; tab < 3; ++tab)
        if (has(all_.getHDArr(types_[tab]), hid)) return tab;
    return 0;
}

void XinHuodongView::showList() {
    std::vector<int32_t> running;
    for (int32_t hid : all_.getHDArr(panelType()))
        if (all_.ActivityHave(hid) && !all_.isActivityOver(hid)) running.push_back(hid);
    bool isEmpty = running.empty();
    btnbox.array<XinHuoDongAnNiu>(std::move(running));
    btnbox.selectedIndex(-1);
    showIf(isEmpty, zanwu);
    if (isEmpty && shown_) shown_->removeSelf(), shown_ = nullptr;
    if (!isEmpty) btnbox.selectedIndex(0);
}

void XinHuodongView::select(int index) {
    if (auto* hid = btnbox.getItem<int32_t>(index)) shown_ = ActivityPanel::change(shown_, page, *hid, panelType());
}

void XinHuodongView::awarded(int32_t hid, int32_t row, bool claimed) {
    if (auto* panel = dynamic_cast<ActivityPanel*>(shown_)) panel->returnAward(hid, row, claimed);
    redraw();
}

void XinHuodongView::redraw() {
    if (!btnbox.length() && isPopup()) showList();  // it was opened before the list had come
    btnbox.refresh();
    UIButton* buttons[] = {&btn_fl, &btn_kf, &btn_jj};
    for (int i = 0; i < 3; ++i) showTishi(*buttons[i], all_.hasDot(types_[i]), buttons[i]->width() - 26, 2);
    showIf(!all_.ActByTypeOver(All::Competition), btn_jj);
}

void XinHuodongView::close(const std::string& type) {
    fuliUI::close(type);
    tabs_.setindex(-1);
    if (auto* panel = dynamic_cast<ActivityPanel*>(shown_)) panel->clears();
    if (!all_.allGan()) SendEvent("youshangshowgantan", std::string("fuli"), false);
}

const Registered<XinHuodongView> fuli("fuli");

}  // namespace
