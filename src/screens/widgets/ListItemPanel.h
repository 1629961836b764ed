#pragma once
#include "screens/hooks.h"
#include "velm/List.h"
#include "velm/StageObj.h"

class ListItemPanel;

// A cell of a list of items, whether it is in view or not.
struct ListItem {
    Hooks::Item data;
    bool select = false;  // ticked
    int index = 0;

    // What the game knows of the item, as far as its panel shows it; asked when it is seen first.
    struct Known {
        Better better = Better::None;
        bool isTishi = false;                      // it can be used now
        bool isShouCang = false, isDaZao = false;  // a collection or the forge needs it
    };
    const Known& known(const ListItemPanel& panel);
    std::optional<Known> asked;
};

// The scrolling grid of bags, warehouses and of whatever takes items out of the bag.
class ListItemPanel : public Box {
public:
    struct Look {
        int row, col;  // cells in a line, and lines at least
        int offx = 7, offy = 7;
        double listY = 5.4;  // lines in view; a part of one tells that there is more
        std::string skin = "png.comp.gezi_beibao1";
    };
    // `itemFrom` is the screen in which it stands, for the buttons of tips. In the bag ("beibao") a second tap uses an
    // item, and a dot tells what can be used.
    ListItemPanel(std::string itemFrom, Look look);

    // The first cells show these, and the others nothing. What was tapped or ticked stays so, wherever it lies now.
    void setData(const std::vector<Hooks::Item>& items);
    void additem(int index, const Hooks::Item& item);
    void deleteitem(int index) { additem(index, nullptr); }
    int getSize() const;  // cells with something in them

    // Who changes one calls refresh(), and so does who knows that the game thinks otherwise of them by now.
    std::vector<ListItem>& getDataArr() { return items_; }
    ListItem* getItemData(int index);
    void refresh();
    void itemrefresh(int index);
    void untick();                 // all of them
    Hooks::Item selected() const;  // the one with the frame
    void clearSelected() { list_.selectedIndex(-1); }
    void setScrollHandler(Callback handler) { list_.setScrollHandler(std::move(handler)); }
    void reveal(int index) { list_.reveal(index); }

    // Hears the ListItem* that was tapped.
    void setClickhander(Callback handler) { click_ = std::move(handler); }

    // Nothing while it isn't in view.
    UIBase3D* getCell(int index);
    // Nothing of ours calls it: where that cell is seen in the panel.
    std::optional<UIPoint> getCellPoint(int index);
    // The burst over an item that is recycled.
    void showEff(int index);

    void addedToStage() override;  // begins at the top

    // Shows what the screen in which it stands does, for who knows no more of it than its name.
    void showAsThere();

    const std::string itemFrom;
    const Look look;
    bool showTips = true, showJiantou = true;
    bool showNeeds = false;  // marks what a collection or the forge needs
    bool isFramed = true;    // the one that was tapped; not so where many are ticked

private:
    void tapped(int index);

    List& list_ = add<List>();
    std::vector<ListItem> items_;
    Callback click_;
};
