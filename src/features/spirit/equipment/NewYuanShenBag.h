#pragma once
#include "features/spirit/equipment/NewYuanShenGan.h"
#include "yuanshen_beibaoUI.h"

struct ListItem;
class ListItemPanel;

// The spirits that the player has. Pages that work on some let him choose them here: session<NewYuanShenBag>()
// .showView(NewYuanShenBag::SHENG_JI).
class NewYuanShenBag : public yuanshen_beibaoUI {
public:
    enum Mode {
        YUAN_KA,             // all, and the best are worn with one tap
        SHENG_JI,            // a worn one for a level,
        SHENG_XING,          // or for a star
        CHUANG_CHENG_1 = 5,  // scripts know these by their numbers
        CHUANG_CHENG_2,      // the source and the target of an inheritance
        TiHuan,              // what could be worn in a part
        SHENG_JI2,           // what is fed to another
    };

    NewYuanShenBag();
    void showView(Mode mode = YUAN_KA, int32_t part = 0);
    // Only the group of the part, for feeding it.
    void setButtonShow(int32_t part);

private:
    using Piece = NewYuanShenGan::Piece;
    using Pieces = NewYuanShenGan::Pieces;

    bool isChoosing() const { return mode_ != YUAN_KA && mode_ != TiHuan; }
    Pieces listing() const;
    void fill();     // with something else to choose from
    void refresh();  // with what the player has now
    void setGroup(int row);
    void setQuality(int row);
    void itemClick(ListItem* cell);
    Pieces chosen() const;
    void confirm();
    void wearBest();

    const std::string allGroups_ = text_zh.label(), allQualities_ = text_pz.label();
    ListItemPanel& panel_;
    Mode mode_ = YUAN_KA;
    int32_t part_ = 0, group_ = 0, quality_ = 0;  // 0: all. Only one of the filters works at a time
};
