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
    // The player can hide the buttons for the pages, and show them again.
    folding_.addBtnArr({&unfoldButton, &foldButton});
    pages_.addBtnArr({&wornButton, &soulButton, &honourButton, &divineButton, &treasuresButton});
}

// Makes the slots for the equipment. `isOwn` means that they show the player's own equipment and follow its changes.
// `from` is the window to which the slots belong, such as "juese" for the one with the player's role.
void User_eq::init(bool isOwn, const std::string& from, bool withSets) {
    equipmentView.init(isOwn, from);
    bool showsPlusSigns = from == "juese";  // on empty slots; they lead to places where the player gets equipment
    if (showsPlusSigns) equipmentView.setVisJia(true);
    treasuresView.init(isOwn, from);
    initSetButtons(withSets);
    refresh();
    if (!isOwn) return;
    addEvent(Events::add_bodyitem, &User_eq::addvo);
    addEvent(Events::delete_bodyitem, &User_eq::addvo);
    addEvent({Events::r_shizhuang, Events::up_qiling_level_myself}, [this] { doOnce(50, &User_eq::showFigure); });
}

// Each set of equipment has a button, which explains the bonus for wearing several of its pieces.
void User_eq::initSetButtons(bool areVisible) {
    const std::pair<UIBase3D*, LevelSuits::Kind> sets[] = {
        {&wornSetButton, LevelSuits::Worn},         {&divineSetButton, LevelSuits::Divine},
        {&honourSetButton, LevelSuits::Honour},     {&stonesSetButton, LevelSuits::Stones},
        {&enhancedSetButton, LevelSuits::Enhanced}, {&starsSetButton, LevelSuits::Stars},
        {&awakenedSetButton, LevelSuits::Awakened},
    };
    for (const auto& [button, kind] : sets) {
        button->visible(areVisible);
        click(*button, [this, kind = int64_t{kind}] {
            if (equipmentView.usdata()) showSet(*equipmentView.usdata(), static_cast<LevelSuits::Kind>(kind));
        });
    }
    click(suppressionButton, [this] {
        if (equipmentView.usdata()) showSuppression(*equipmentView.usdata());
    });
}

void User_eq::setusdata(std::shared_ptr<const UsData> shown) {
    equipmentView.usdata(std::move(shown));
    refresh();
}

void User_eq::funIndexChange(int set) {
    equipmentView.funIndex(set);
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
    for (int part : User_bw::parts) treasuresView.show(part, equipmentView.wornAt(part));
    treasuresView.selectFirst();
    showFigure();
    folding_.setindex(0, true);
    pages_.setindex(0, true);
}

void User_eq::addvo(int part) {
    equipmentView.addvo(part);
    treasuresView.show(part, equipmentView.wornAt(part));
    doFrameOnce(1, &User_eq::showFigure);
}

void User_eq::showFigure() {
    const UsData* player = equipmentView.usdata();
    if (!player) return figureViewer.setData(nullptr);
    UsData dressed = equipmentView.dressed();
    figureViewer.setData(&dressed);
    std::string aura = table("qiling")["taozhuang"][player->qilinglvl].s("ngeffect_name");
    figureViewer.showFz(!aura.empty(), aura);
    auraClip.setSourcedata("effect", player->zhenbao ? "szng_buff" + std::to_string(player->zhenbao) : "", true);
}

void User_eq::showPage(int page) {
    if (!SystemOpen::PageOpen("zhuangbei", page, Aloud)) return pages_.setselected(page_);
    page_ = page;
    showIf(page == treasurePage, treasuresView);
    showIf(page != treasurePage, equipmentView);
    if (page != treasurePage) equipmentView.upDateType(page);
    titleImage.skin("png.juese.juese_xia.text" + std::to_string(page + 1));
}

static const Registered<User_eq> equipmentRow;
static const Offer<&User_eq::setusdata, &User_eq::funIndexChange> equipmentMembers;
static const OfferMember equipmentForScripts[] = {
    {"init", &User_eq::init, false, "", false},
    {"showTips",
     [](User_eq& page, int32_t kind) {
         bool isSet = kind == LevelSuits::Worn || kind == LevelSuits::Honour;
         if (isSet && page.equipmentView.usdata())
             User_eq::showSet(*page.equipmentView.usdata(), static_cast<LevelSuits::Kind>(kind));
     }},
    {"changFacInd",
     [](User_eq& page, int set, std::shared_ptr<const UsData> player) {
         page.funIndexChange(set);
         page.setusdata(player);
     }},
};
