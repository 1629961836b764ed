#pragma once
#include "screens/hooks.h"
#include "velm/List.h"
#include "velm/StageObj.h"

class ListItemPanel;

// The data of a slot in a ListItemPanel. It exists even if the slot isn't scrolled into view.
struct ListItem {
    Hooks::Item data;
    bool select = false;  // the slot is ticked
    int index = 0;

    // Facts about the item that are shown as marks. They take some time to compute, so they are computed only when the
    // slot comes into view, and then stored in `asked`.
    struct Known {
        Better better = Better::None;
        bool isTishi = false;                      // a red dot recommends using the item
        bool isShouCang = false, isDaZao = false;  // the player needs it for his collection, or for the forge
    };
    const Known& known(const ListItemPanel& panel);
    std::optional<Known> asked;
};

// A scrolling grid of items: the bag, a warehouse, or a list in which the player chooses items from his bag.
class ListItemPanel : public Box {
public:
    struct Look {
        int row, col;            // the slots in a line, and the least number of lines
        int offx = 7, offy = 7;  // the gaps between the slots
        double listY = 5.4;      // the lines in view; the fraction shows the player that he can scroll
        std::string skin = "png.comp.gezi_beibao1";
    };
    // `itemFrom` is the screen to which the panel belongs. It decides which buttons the tip of an item has. In the bag
    // ("beibao") a double tap uses an item, and red dots mark items that the player should use.
    ListItemPanel(std::string itemFrom, Look look);

    // Shows these items, one in each slot. Items that were selected or ticked stay so, even if they have moved to
    // another slot.
    void setData(const std::vector<Hooks::Item>& items);
    void additem(int index, const Hooks::Item& item);
    void deleteitem(int index) { additem(index, nullptr); }
    int getSize() const;  // the number of slots with an item

    // Callers that change the data of a slot have to call refresh(). They also call it when something else has changed
    // the marks of the items, such as new equipment of the player.
    std::vector<ListItem>& getDataArr() { return items_; }
    ListItem* getItemData(int index);
    void refresh();
    void itemrefresh(int index);
    void untick();                 // removes all ticks
    Hooks::Item selected() const;  // the item with the frame, or null
    void clearSelected() { list_.selectedIndex(-1); }
    void setScrollHandler(Callback handler) { list_.setScrollHandler(std::move(handler)); }
    void reveal(int index) { list_.reveal(index); }

    // The handler is called with the ListItem* that the player has tapped.
    void setClickhander(Callback handler) { click_ = std::move(handler); }

    // The component of a slot, or null while it isn't in view.
    UIBase3D* getCell(int index);
    // The position of a slot in the panel. Only scripts call this.
    std::optional<UIPoint> getCellPoint(int index);
    // Plays the effect for an item that is recycled.
    void showEff(int index);

    void addedToStage() override;  // scrolls to the top

    // Sets the following options in the way that is usual for the screen `itemFrom`. It is for panels of scripts.
    void showAsThere();

    const std::string itemFrom;
    const Look look;
    bool showTips = true, showJiantou = true;
    bool showNeeds = false;  // marks items for the collection and for the forge
    bool isFramed = true;    // the tapped slot gets a frame; not for panels in which the player ticks several slots

private:
    void tapped(int index);

    List& list_ = add<List>();
    std::vector<ListItem> items_;
    Callback click_;
};
