#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ThingData.h"
#include "otherman_jueseUI.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/User_eq.h"
#include "script/registry.h"

namespace {

constexpr int mountPart = 52;

// Another player, and what he wears.
struct OtherInfoView : otherman_jueseUI {
    std::shared_ptr<UsData> shown;
    UIBase3D *wings, *mount;  // views of other features, when they are there
    TabPane& tabs = add<TabPane>(then(&OtherInfoView::showPage), false);

    OtherInfoView() : wings(viewOf("OtherWing")), mount(viewOf("otherZuoQi")) {
        user_view.init(false, "otherinfo", true);
        tabs.addBtnArr({&but_juese, &btn_cb, &btn_zuoqi});
    }
    UIBase3D* viewOf(std::string_view name) {
        auto view = findClass(name) ? std::dynamic_pointer_cast<UIBase3D>(runScript(name)) : nullptr;
        if (!view) return nullptr;
        view->setPosition(user_view.x(), user_view.y());
        addChild(view);
        return view.get();
    }

    void show() override {
        otherman_jueseUI::show();
        if (auto* seen = std::any_cast<std::shared_ptr<UsData>>(&tag)) shown = *seen;
        if (!shown) return;
        auto current = std::ranges::find(shown->otherJop, shown->faction);
        user_view.setusdata(shown);
        user_view.funIndexChange(
            current == shown->otherJop.end() ? 0 : static_cast<int>(current - shown->otherJop.begin()));
        hhname.text(shown->familyName.empty() ? language(101160) : shown->familyName);
        for (UIBase3D* view : {wings, mount})
            if (view) view->dataSource({});
        showIf(wings && wears(EqConst::WING), btn_cb);
        showIf(mount && wears(mountPart), btn_zuoqi);
        tabs.setindex(0, true);
    }
    bool wears(int part) const {
        return static_cast<size_t>(part) <= shown->eqvoarr.size() && shown->eqvoarr[static_cast<size_t>(part) - 1];
    }
    void showPage(int page) {
        showIf(page == 0, user_view, hhname);
        for (auto [view, place] : {std::pair(wings, 1), {mount, 2}})
            if (view) view->visible(page == place);
    }
};

const Registered<OtherInfoView> otherinfo("otherinfo");

}  // namespace
