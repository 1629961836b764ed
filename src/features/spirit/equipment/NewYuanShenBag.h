#pragma once
#include "features/spirit/equipment/NewYuanShenGan.h"
#include "yuanshen_beibaoUI.h"

struct ListItem;
class ListItemPanel;

// The window with the player's spirits (元神). Pages that need a spirit open it, so that he chooses one:
//   session<NewYuanShenBag>().showView(NewYuanShenBag::RaiseLevel);
class NewYuanShenBag : public yuanshen_beibaoUI {
public:
    // The purpose for which the window is opened. Scripts use the same numbers.
    enum Mode {
        AllSpirits,       // to look at all spirits, and to wear the best ones with one tap
        RaiseLevel,       // to choose a worn spirit whose level is raised
        AddStar,          // to choose a worn spirit that gets a star
        InheritFrom = 5,  // to choose the spirit that hands its levels and stars on to another
        InheritTo,        // to choose the spirit that receives them
        Replace,          // to look at the spirits for one part
        UseUp,            // to choose spirits that are used up to raise the level of another
    };

    NewYuanShenBag();
    // `part` is only used for Replace.
    void showView(Mode mode = AllSpirits, int32_t part = 0);
    // Shows only the spirits for the group of parts to which `part` belongs.
    void showGroupOf(int32_t part);

private:
    using Piece = NewYuanShenGan::Piece;
    using Pieces = NewYuanShenGan::Pieces;

    bool isChoosing() const { return mode_ != AllSpirits && mode_ != Replace; }
    Pieces listing() const;
    void keepForInheritance(Pieces& pieces) const;
    void fill();     // lists the spirits again, with none of them chosen
    void refresh();  // lists the spirits again after a change; the chosen ones stay chosen
    void setGroup(int row);
    void setQuality(int row);
    void itemClick(ListItem* cell);
    Pieces chosen() const;
    void confirm();
    void wearBest();

    const std::string allGroups_ = groupButton.label(), allQualities_ = qualityButton.label();
    ListItemPanel& panel_;
    Mode mode_ = AllSpirits;
    int32_t part_ = 0;
    int32_t group_ = 0, quality_ = 0;  // the filters; 0 for all spirits. At most one of them is set
};
