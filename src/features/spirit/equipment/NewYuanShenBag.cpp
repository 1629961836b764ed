#include "features/spirit/equipment/NewYuanShenBag.h"

#include "features/items/bag/events.h"
#include "features/spirit/equipment/events.h"
#include "gamedata/events.h"
#include "screens/texts.h"
#include "screens/widgets/addFoldMark.h"
#include "screens/widgets/ListItemPanel.h"
#include "script/Offer.h"

namespace {

constexpr int highestQuality = 5;

// The label of a row in the menu with the qualities. Row 0 is "all qualities", row 1 the highest quality, and the last
// row the lowest one.
std::string nameOfQuality(int row) {
    constexpr int32_t qualityNames = 21455;
    return languageList(qualityNames, row);
}
int rowOfQuality(int quality) { return highestQuality + 1 - quality; }

}  // namespace

NewYuanShenBag::NewYuanShenBag()
    : panel_(gridBox.add<ListItemPanel>(
          "beibao", ListItemPanel::Look{.row = 7, .col = 25, .offx = 10, .offy = 10, .listY = 3.3})) {
    closeOther = false;
    panel_.showJiantou = false;
    panel_.setClickhander(then(&NewYuanShenBag::itemClick));
    // The first row of the menu is "all groups". Below it the groups stand in reverse order, from the last group to the
    // first one. setGroup() turns a row into the number of its group again.
    std::vector<std::string> groups{"全部组合"}, qualities;
    for (size_t group = session<NewYuanShenGan>().groups().size(); group > 0; --group)
        groups.push_back(NewYuanShenGan::groupName(group - 1));
    for (int row = 0; row <= highestQuality; ++row) qualities.push_back(nameOfQuality(row));
    groupMenu.fill(groups);
    qualityMenu.fill(qualities);
    addFoldMark(groupButton, true);
    addFoldMark(qualityButton, true);
    groupMenu.choose(then(&NewYuanShenBag::setGroup));
    qualityMenu.choose(then(&NewYuanShenBag::setQuality));
    // Each button opens or closes its own menu, and closes the other one.
    click(groupButton, [this] {
        groupMenu.turn();
        qualityMenu.visible(false);
    });
    click(qualityButton, [this] {
        qualityMenu.turn();
        groupMenu.visible(false);
    });
    click(okButton, &NewYuanShenBag::confirm);
    redrawOn(Events::r_yuanshengtujian, &NewYuanShenBag::refresh);
    redrawOn(Events::r_yuanbagdata, &NewYuanShenBag::refresh);
}

// Opens the window in a mode, or changes the mode if the window is already open. With AllSpirits the button below the
// list puts on the best spirits, and with Replace there is no button. In all other modes it confirms the player's
// choice.
void NewYuanShenBag::showView(Mode mode, int32_t part) {
    constexpr int32_t wearAll = 215340;
    mode_ = mode;
    part_ = part;
    group_ = quality_ = 0;
    if (!isPopup()) show();
    showIf(true, groupButton);
    showIf(false, fixedGroupButton, groupMenu, qualityMenu);
    okButton.visible(mode != Replace);
    okButton.label(language(mode == AllSpirits ? wearAll : Texts::ok));
    panel_.showTips = !isChoosing();
    fill();
}

// Shows only the spirits for the group of parts to which `part` belongs. The button that opens the menu of groups is
// replaced by a fixed one with the name of this group, so that the player can't choose another group.
void NewYuanShenBag::showGroupOf(int32_t part) {
    group_ = std::max(session<NewYuanShenGan>().groupNumber(part), 1);
    showIf(false, groupButton);
    showIf(true, fixedGroupButton);
    fixedGroupButton.label(NewYuanShenGan::groupName(static_cast<size_t>(group_ - 1)));
    fill();
}

// Returns the spirits from which the player can choose in the present mode. The filters for the group and the quality
// are applied later.
NewYuanShenBag::Pieces NewYuanShenBag::listing() const {
    const auto& rules = session<NewYuanShenGan>();
    Pieces worn = rules.worn(), pieces = rules.carried();
    if (mode_ == RaiseLevel || mode_ == AddStar) return worn;
    if (mode_ == Replace) {
        drop(pieces, [this](const Piece& piece) { return piece->part != part_; });
        return pieces;
    }
    if (mode_ == UseUp) {  // without those that the player has already chosen
        drop(pieces, [&](const Piece& piece) {
            return any(rules.chosenMaterial, [&](const Piece& chosen) { return chosen->id == piece->id; });
        });
        return pieces;
    }
    pieces.insert(pieces.begin(), worn.begin(), worn.end());
    if (mode_ == InheritFrom || mode_ == InheritTo) keepForInheritance(pieces);
    return pieces;
}

// Removes the spirits that the player can't choose for the inheritance. The source must have a level or stars to hand
// on, and the target must be new. If the player has already chosen one of the two, the other must be for the same part.
void NewYuanShenBag::keepForInheritance(Pieces& pieces) const {
    const auto& [source, target] = session<NewYuanShenGan>().inheritance;
    bool isForSource = mode_ == InheritFrom;
    const Piece& chosenBefore = isForSource ? target : source;
    drop(pieces, [&](const Piece& piece) {
        bool isForOtherPart = chosenBefore && chosenBefore->part != piece->part;
        return isForOtherPart || NewYuanShenGan::isGrown(*piece) != isForSource;
    });
}

void NewYuanShenBag::fill() {
    panel_.untick();
    refresh();
}

void NewYuanShenBag::refresh() {
    Pieces shown = listing();
    const auto& rules = session<NewYuanShenGan>();
    if (group_) drop(shown, [&](const Piece& piece) { return rules.groupNumber(piece->part) != group_; });
    if (quality_) drop(shown, [this](const Piece& piece) { return piece->color != quality_; });
    groupButton.label(group_ ? NewYuanShenGan::groupName(static_cast<size_t>(group_ - 1)) : allGroups_);
    qualityButton.label(quality_ ? nameOfQuality(rowOfQuality(quality_)) : allQualities_);
    panel_.setData({shown.begin(), shown.end()});
}

// Called when the player taps a row of the menu with the groups. Row 0 stands for all groups. The rows below it have
// the groups in reverse order, so row 1 is the last group.
void NewYuanShenBag::setGroup(int row) {
    if (row < 0) return;
    groupMenu.visible(false);
    quality_ = 0;
    auto groupCount = static_cast<int32_t>(session<NewYuanShenGan>().groups().size());
    group_ = row ? groupCount + 1 - row : 0;
    fill();
}
void NewYuanShenBag::setQuality(int row) {
    if (row < 0) return;
    qualityMenu.visible(false);
    group_ = 0;
    quality_ = row ? rowOfQuality(row) : 0;
    fill();
}

// Called when the player taps a spirit. For an inheritance the spirit is chosen and the window closes. In the other
// modes it gets a tick, and the player confirms his choice with a button.
void NewYuanShenBag::itemClick(ListItem* cell) {
    if (!isChoosing() || !cell->data) return;
    bool isForInheritance = mode_ == InheritFrom || mode_ == InheritTo;
    if (isForInheritance) {
        auto piece = std::static_pointer_cast<EquipVO>(std::const_pointer_cast<DragVO>(cell->data));
        bool isEntered = session<NewYuanShenGan>().enterInheritance(piece, true);
        if (!isEntered) return;
        SendEvent(Events::updata_yuansheng_chuangcheng, SpiritChoice{piece->part, piece}, static_cast<int32_t>(mode_));
        return close();
    }
    bool canChooseSeveral = mode_ == UseUp;
    bool isSelected = !canChooseSeveral || !cell->select;
    if (!canChooseSeveral) panel_.untick();
    cell->select = isSelected;
    panel_.refresh();
}

NewYuanShenBag::Pieces NewYuanShenBag::chosen() const {
    Pieces pieces;
    for (const ListItem& cell : panel_.getDataArr())
        if (cell.select && cell.data)
            pieces.push_back(std::static_pointer_cast<EquipVO>(std::const_pointer_cast<DragVO>(cell.data)));
    return pieces;
}

// Called when the player taps the button. Passes the ticked spirits on to the page for which the window was opened.
void NewYuanShenBag::confirm() {
    Pieces pieces = chosen();
    Mode mode = mode_;
    close();
    if (mode == AllSpirits) return wearBest();
    if (pieces.empty()) return;
    if (mode == UseUp) SendEvent(Events::shengji_yuanshen, pieces);
    else SendEvent(Events::change_shengxing_sj_sx_cc, static_cast<int32_t>(mode), SpiritChoice{pieces[0]->part});
}

// Puts on the best spirit for each part, if it is better than the worn one.
void NewYuanShenBag::wearBest() {
    constexpr int32_t nothingBetter = 215341;
    const auto& rules = session<NewYuanShenGan>();
    Pieces bestInBag = rules.bestCarried();  // one for each part
    bool hasBetter = false;
    for (const Piece& piece : bestInBag) {
        Piece worn = rules.wornOn(piece->part);
        // The level (`lucky`) decides, and for equal levels the quality (`color`).
        bool isBetter = !worn || std::pair(piece->lucky, piece->color) > std::pair(worn->lucky, worn->color);
        if (!isBetter) continue;
        SendEvent(Events::s_addequip, piece);
        hasBetter = true;
    }
    if (!hasBetter) alertLanguage(nothingBetter);
}

namespace {

const OfferMember showsGroupInBag("setButtonShow", &NewYuanShenBag::showGroupOf);
const OfferAs opensBag[] = {
    {"NewYuanShenBag.YUAN_KA", NewYuanShenBag::AllSpirits},
    {"NewYuanShenBag.SHENG_JI", NewYuanShenBag::RaiseLevel},
    {"NewYuanShenBag.SHENG_XING", NewYuanShenBag::AddStar},
    {"NewYuanShenBag.CHUANG_CHENG_1", NewYuanShenBag::InheritFrom},
    {"NewYuanShenBag.CHUANG_CHENG_2", NewYuanShenBag::InheritTo},
    {"NewYuanShenBag.TiHuan", NewYuanShenBag::Replace},
    {"NewYuanShenBag.SHENG_JI2", NewYuanShenBag::UseUp},
    {"NewYuanShenBag.setButtonShow", &NewYuanShenBag::showGroupOf},
    {"NewYuanShenBag.SouIndNum", Told{[] { return 1000; }}},
    {"NewYuanShenBag.showView",
     [](NewYuanShenBag::Mode mode, int32_t part) { session<NewYuanShenBag>().showView(mode, part); },
     NewYuanShenBag::AllSpirits, 0},
    {"NewYuanShenBag.closeView", [] { session<NewYuanShenBag>().close(); }},
    {"NewYuanShenBag.getXianDataArr", Told{[] { return session<NewYuanShenGan>().worn(); }}},
    {"NewYuanShenBag.getBagData",
     [] {
         auto pieces = session<NewYuanShenGan>().worn(), carried = session<NewYuanShenGan>().carried();
         pieces.insert(pieces.end(), carried.begin(), carried.end());
         return pieces;
     }},
};

}  // namespace
