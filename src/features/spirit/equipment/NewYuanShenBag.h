#pragma once
#include "features/spirit/equipment/NewYuanShenGan.h"
#include "yuanshen_beibaoUI.h"

struct ListItem;
class ListItemPanel;

// The window with the player's spirits (元神). Pages that need a spirit open it, so that he chooses one:
//   session<NewYuanShenBag>().showView(NewYuanShenBag::SHENG_JI);
class NewYuanShenBag : public yuanshen_beibaoUI {
public:
    // What the window is opened for. Scripts use the same numbers.
    enum Mode {
        YUAN_KA,             // to look at all spirits, and to wear the best ones with one tap
        SHENG_JI,            // to choose a worn spirit whose level is raised
        SHENG_XING,          // to choose a worn spirit that gets a star
        CHUANG_CHENG_1 = 5,  // to choose the spirit that hands its levels and stars on to another
        CHUANG_CHENG_2,      // to choose the spirit that receives them
        TiHuan,              // to look at the spirits for one part
        SHENG_JI2,           // to choose spirits that are used up to raise the level of another
    };

    NewYuanShenBag();
    // `part` is only used for TiHuan.
    void showView(Mode mode = YUAN_KA, int32_t part = 0);
    // Shows only the spirits that belong to the same group as this part.
    void setButtonShow(int32_t part);

private:
    using Piece = NewYuanShenGan::Piece;
    using Pieces = NewYuanShenGan::Pieces;

    bool isChoosing() const { return mode_ != YUAN_KA && mode_ != TiHuan; }
    Pieces listing() const;
    void fill();     // lists the spirits again, with none of them chosen
    void refresh();  // lists them again after a change; the chosen ones stay chosen
    void setGroup(int row);
    void setQuality(int row);
    void itemClick(ListItem* cell);
    Pieces chosen() const;
    void confirm();
    void wearBest();

    const std::string allGroups_ = groupButton.label(), allQualities_ = qualityButton.label();
    ListItemPanel& panel_;
    Mode mode_ = YUAN_KA;
    int32_t part_ = 0;
    int32_t group_ = 0, quality_ = 0;  // the filters; 0 for all spirits. At most one of them is set
};
