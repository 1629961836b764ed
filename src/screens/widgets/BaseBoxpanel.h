#pragma once
#include "screens/widgets/Basebox.h"
#include "velm/Box.h"

class ScrollBar;

// How the slots of a grid look.
struct SlotLook {
    int offx = 9, offy = 8;  // the gaps between the slots
    std::string skin = "png.comp.gezi_beibao1";
    bool showsEmpty = false;  // slots without an item are visible
    bool big = false;
    bool isShowColor = true;  // a coloured frame shows the quality of the item
    double itemw = 70;        // the width of a slot that isn't big
};

// A grid of slots with items, such as rewards or prizes. If there are more items than slots fit into the grid, the
// player can scroll, and half of the next slot is visible.
class BaseBoxpanel : public Box {
public:
    using Item = std::shared_ptr<const DragVO>;
    // The grid has `col` lines with `row` slots each.
    BaseBoxpanel(int row, int col, SlotLook look = {}) : BaseBoxpanel(row, col, std::move(look), nullptr) {}

    const std::vector<Basebox*>& getitemArr() const { return slots_; }

    virtual void setData(const std::vector<Item>& items);
    virtual void additem(int index, const Item& item);
    virtual void deleteitem(int index) { additem(index, nullptr); }
    void cleartItem() { setData({}); }
    // Centres the items between `x` and `x + width`, however many there are.
    void targetObj(double x, double width) {
        targetX_ = x;
        targetWidth_ = width;
    }
    // Centres the items over a part of the layout.
    void targetObj(const UIBase3D& place) {
        y(place.y());
        targetObj(place.x(), place.width());
    }

    // The handler is called with the Basebox* that the player has tapped. Locked slots take no taps.
    void setClickhander(Callback handler) { click_ = std::move(handler); }
    void isShowTips(bool on);
    void isLock(int index, bool locked = false);

    // The following functions are for scripts. changelen() changes the size of the grid: all slots are replaced, and
    // the handlers are removed.
    void changelen(int row, int col);
    bool autohide() const { return !look_.showsEmpty; }
    void autohide(bool on) { look_.showsEmpty = !on; }  // takes effect with the next setData()
    int getUserLen() const;                             // the number of slots with an item; skills don't count
    // The handler is called with the Basebox* that the player has tapped twice.
    void setDoubleClick(Callback handler);

protected:
    static constexpr int mostSlots = 10'000;
    using MakeSlot = std::shared_ptr<Basebox> (*)(const SlotLook& look);
    BaseBoxpanel(int row, int col, SlotLook look, MakeSlot makeSlot);

    virtual void tapped(Basebox& slot) { click_(&slot); }
    int row() const { return row_; }
    double itemWidth() const { return slots_.empty() ? 0 : slots_[0]->width(); }
    SlotLook look_;

private:
    Basebox* slot(int index) const;
    void addSlot();
    void addDoubleHandler(Basebox& slot);
    void setSlotCount(int slots);
    void addBar();
    void arrange();
    void centre(int items);
    bool isLine() const { return col_ == 1; }  // a single line is scrolled to the right, a grid with more lines down
    double stepX() const { return slots_[0]->width() + look_.offx; }
    double stepY() const { return slots_[0]->height() + look_.offy; }

    MakeSlot makeSlot_;
    std::vector<Basebox*> slots_;
    ScrollBar* bar_ = nullptr;
    Callback click_, double_;
    double targetX_ = 0, targetWidth_ = 0;
    double slotScale_ = 1;  // is smaller when the player can scroll, so that half of the next slot is visible
    int filled_ = 0;        // the number of items, if empty slots are hidden
    int row_, col_;
};
