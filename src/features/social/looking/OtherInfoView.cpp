#include "gamedata/EqConst.h"
#include "gamedata/ThingData.h"
#include "otherman_jueseUI.h"
#include "screens/widgets/TabPane.h"
#include "script/Screen.h"
#include "script/shapes.h"
#include "velm/anew.h"

namespace {

const Screen<UIBase3D> wingsPage("OtherWing"), mountPage("otherZuoQi");

// Another player, and what he wears.
struct OtherInfoView : otherman_jueseUI {
    std::shared_ptr<const UsData> shown;
    UIBase3D &wings, &mount;
    const double mountTab = btn_zuoqi.x();
    TabPane& tabs = add<TabPane>(then(&OtherInfoView::showPage), false);

    OtherInfoView() : wings(addPage(wingsPage)), mount(addPage(mountPage)) {
        closeOther = false;  // he looks at one after the other, and the answer may come late
        user_view.init(false, "otherinfo", true);
        tabs.addBtnArr({&but_juese, &btn_cb, &btn_zuoqi});
    }
    UIBase3D& addPage(const Screen<UIBase3D>& page) {
        auto view = page.fresh();
        view->setPosition(user_view.x(), user_view.y());
        addChild(view);
        return *view;
    }

    void opened() override {
        if (auto* seen = std::any_cast<std::shared_ptr<UsData>>(&tag)) shown = *seen;
        if (auto* given = std::any_cast<ScriptValue>(&tag)) shown = fromScript<std::shared_ptr<const UsData>>(*given);
        if (!shown || isShownAnew) return;
        auto current = std::ranges::find(shown->otherJop, shown->faction);
        user_view.setusdata(shown);
        user_view.funIndexChange(
            current == shown->otherJop.end() ? 0 : static_cast<int>(current - shown->otherJop.begin()));
        lab_name.text(shown->nickname);
        hhname.text(shown->familyName.empty() ? language(101160) : shown->familyName);
        wings.dataSource({});
        mount.dataSource({});
        showIf(shown->wornAt(EqConst::WING) != nullptr, btn_cb);
        showIf(shown->wornAt(EqConst::MOUNT) != nullptr, btn_zuoqi);
        btn_zuoqi.x(btn_cb.visible() ? mountTab : btn_cb.x());
        tabs.setindex(0, true);
    }
    void showPage(int page) {
        showIf(page == 0, user_view, hhname);
        showIf(page == 1, wings);
        showIf(page == 2, mount);
    }
};

const Registered<OtherInfoView> otherinfo("otherinfo", BesideTheWorld);

}  // namespace
