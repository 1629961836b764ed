#include "screens/widgets/User_eq.h"

#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/UserData.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/events.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"

namespace {

constexpr int treasurePage = 4;

}  // namespace

User_eq::User_eq()
    : folding_(add<TabPane>(then(&User_eq::foldPages), false)), pages_(add<TabPane>(then(&User_eq::showPage), false)) {
    folding_.addBtnArr({&unfoldButton, &foldButton});
    pages_.addBtnArr({&wornButton, &soulButton, &honourButton, &divineButton, &treasuresButton});
}

void User_eq::init(bool self, const std::string& from, bool withSets) {
    user_zb.init(self, from);
    if (from == "juese") user_zb.setVisJia(true);
    user_bw.init(self, from);
    const std::pair<UIBase3D*, LevelSuits::Kind> sets[] = {
        {&wornSetButton, LevelSuits::Worn},         {&divineSetButton, LevelSuits::Divine},
        {&honourSetButton, LevelSuits::Honour},     {&stonesSetButton, LevelSuits::Stones},
        {&enhancedSetButton, LevelSuits::Enhanced}, {&starsSetButton, LevelSuits::Stars},
        {&awakenedSetButton, LevelSuits::Awakened},
    };
    for (const auto& [button, kind] : sets) {
        button->visible(withSets);
        click(*button, [this, kind = int64_t{kind}] {
            if (user_zb.usdata()) showSet(*user_zb.usdata(), static_cast<LevelSuits::Kind>(kind));
        });
    }
    click(suppressionButton, [this] {
        if (user_zb.usdata()) showSuppression(*user_zb.usdata());
    });
    refresh();
    if (!self) return;
    addEvent(Events::add_bodyitem, &User_eq::addvo);
    addEvent(Events::delete_bodyitem, &User_eq::addvo);
    addEvent({Events::r_shizhuang, Events::up_qiling_level_myself}, [this] { doOnce(50, &User_eq::showFigure); });
}

void User_eq::setusdata(std::shared_ptr<const UsData> shown) {
    user_zb.usdata(std::move(shown));
    refresh();
}

void User_eq::funIndexChange(int set) {
    user_zb.funIndex(set);
    refresh();
}

// Shows or hides the buttons for the pages. They are visible while the first of the two tabs is selected.
void User_eq::foldPages(int tab) {
    bool isUnfolded = tab == 0;
    showIf(isUnfolded, pagesGroundImage, wornButton, soulButton, honourButton, divineButton, treasuresButton);
}

void User_eq::setPage(int page) { pages_.setindex(page, true); }

void User_eq::refresh() {
    suppressionButton.visible(wornSetButton.visible() && SystemOpen::PageOpen("juese", 6, Silently));
    for (int part : User_bw::parts) user_bw.show(part, user_zb.wornAt(part));
    user_bw.selectFirst();
    showFigure();
    folding_.setindex(0, true);
    pages_.setindex(0, true);
}

void User_eq::addvo(int part) {
    user_zb.addvo(part);
    user_bw.show(part, user_zb.wornAt(part));
    doFrameOnce(1, &User_eq::showFigure);
}

void User_eq::showFigure() {
    const UsData* player = user_zb.usdata();
    if (!player) return figureViewer.setData(nullptr);
    UsData dressed = user_zb.dressed();
    figureViewer.setData(&dressed);
    std::string aura = table("qiling")["taozhuang"][player->qilinglvl].s("ngeffect_name");
    figureViewer.showFz(!aura.empty(), aura);
    auraClip.setSourcedata("effect", player->zhenbao ? "szng_buff" + std::to_string(player->zhenbao) : "", true);
}

void User_eq::showPage(int page) {
    if (!SystemOpen::PageOpen("zhuangbei", page, Aloud)) return pages_.setselected(page_);
    page_ = page;
    showIf(page == treasurePage, user_bw);
    showIf(page != treasurePage, user_zb);
    if (page != treasurePage) user_zb.upDateType(page);
    titleImage.skin("png.juese.juese_xia.text" + std::to_string(page + 1));
}

static const Registered<User_eq> equipmentRow;
static const Offer<&User_eq::setusdata, &User_eq::funIndexChange> equipmentMembers;
static const OfferMember equipmentForScripts[] = {
    {"init", &User_eq::init, false, "", false},
    {"showTips",
     [](User_eq& page, int32_t kind) {
         bool isSet = kind == LevelSuits::Worn || kind == LevelSuits::Honour;
         if (isSet && page.user_zb.usdata())
             User_eq::showSet(*page.user_zb.usdata(), static_cast<LevelSuits::Kind>(kind));
     }},
    {"changFacInd",
     [](User_eq& page, int set, std::shared_ptr<const UsData> player) {
         page.funIndexChange(set);
         page.setusdata(player);
     }},
};
