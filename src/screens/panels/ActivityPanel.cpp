#include "screens/panels/ActivityPanel.h"

#include "base/Log.h"
#include "gamedata/Definitions.h"
#include "gamedata/XinHuoDongGanS.h"
#include "script/Extension.h"
#include "script/Offer.h"
#include "script/session.h"
#include "velm/List.h"
#include "velm/Panel.h"

namespace {

// Pages that are written in a script aren't ActivityPanels. The activity that each of them shows is stored here.
struct PagesOfScripts : Owner {
    std::map<const UIBase3D*, int32_t> shownActivity;
};
int32_t& shownBy(UIBase3D& page) {
    auto* panel = dynamic_cast<ActivityPanel*>(&page);
    return panel ? panel->shownActivity : session<PagesOfScripts>().shownActivity[&page];
}

}  // namespace

UIBase3D* ActivityPanel::of(int32_t hid) { return ofKind(table("activity_info")[hid].i("ui_type")); }

UIBase3D* ActivityPanel::ofKind(int32_t kind) {
    const std::string_view* type = ActivityKinds::find(kind);
    auto* page = type ? dynamic_cast<UIBase3D*>(session().getInstanceScript(*type)) : nullptr;
    if (page) page->name = *type;  // scripts find out by the name which page is shown
    return page;
}

// Shows the page of the activity `hid` in a window, in place of the page `before`. Each step is done twice: by the C++
// class of the page, and by the script that may extend it (Extension::goOn).
UIBase3D* ActivityPanel::change(UIBase3D* before, UIBase3D& place, int32_t hid, int32_t ptype) {
    UIBase3D* page = of(hid);
    bool isInThisWindow = before && before->parent() == &place;  // another window may be showing the page by now
    bool showsActivityAlready = before == page && showing(hid);
    if (isInThisWindow && !showsActivityAlready) {
        if (auto* panel = dynamic_cast<ActivityPanel*>(before)) panel->clears();
        Extension::goOn(*before, "clears");
        before->removeSelf();
    }
    if (!page) return nullptr;
    page->setPosition(0, 0);
    place.addChild(*page);
    bool hasShownOther = shownBy(*page) != hid;  // activities of the same kind share a page
    if (hasShownOther) {
        shownBy(*page) = hid;
        toTop(*page);
    }
    if (auto* panel = dynamic_cast<ActivityPanel*>(page)) panel->setDate(hid, ptype);
    Extension::goOn(*page, "setDate", {hid, ptype});
    return page;
}

UIBase3D* ActivityPanel::showing(int32_t hid) {
    UIBase3D* page = of(hid);
    return page && shownBy(*page) == hid ? page : nullptr;
}

void toTop(const UIBase3D& page) {
    for (const auto& child : page.children()) {
        auto* part = dynamic_cast<UIBase3D*>(child.get());
        if (auto* list = dynamic_cast<List*>(part)) list->scrollTo(0);
        else if (auto* panel = dynamic_cast<Panel*>(part)) panel->scrollTo();
        else if (part) toTop(*part);
    }
}

// For scripts, whose windows show the same pages.
static const OfferAs pages[] = {
    {"XinHuodongMoblue.getMobluView",
     [](int32_t panelType, int32_t hid) -> UIBase3D* {
         if (!session<XinHuoDongGanS>().getHDArr(panelType).empty()) return ActivityPanel::of(hid);
         Log::alert("类型：" + std::to_string(panelType) + " 活动面板出错");
         return nullptr;
     }},
    {"XinHuodongMoblue.getMByType", &ActivityPanel::ofKind},
    {"XinHuodongMoblue.getTypeName",
     [](int32_t kind) {
         const std::string_view* page = ActivityKinds::find(kind);
         return std::string(page ? *page : "");
     }},
};
static const Offer<&ActivityPanel::setDate, &ActivityPanel::clears> deeds;
static const OfferMember answered("returnAward", &ActivityPanel::returnAward, false);
// Scripts know returnAward() under another name for each page.
static const bool areTold = [] {
    for (const char* name : {"reshuaLists", "UpItemDates", "updates", "UpShouLieDate", "upChenghaos", "upRankDates",
                             "UpInfo", "UpyijieJilu", "upSufferData", "awardData"})
        OfferMember(name, [](ActivityPanel& page) { page.returnAward(page.shownActivity, 0, false); });
    return true;
}();
