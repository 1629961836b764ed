#pragma once
#include "screens/widgets/Basebox.h"
#include "velm/Box.h"

class ScrollBar;

// How the slots of a grid look.
struct SlotLook {
    int offx = 9, offy = 8;  // between them
    std::string skin = "png.comp.gezi_beibao1";
    bool showsEmpty = false;  // those without an item as well
    bool big = false;
    bool isShowColor = true;
    double itemw = 70;  // of slots that aren't big
};

// A grid of slots, line by line: rewards, prizes, small inventories. It has a slot for each item. Where they need more
// room than it has, they can be dragged, and half of the next one tells so.
class BaseBoxpanel : public Box {
public:
    using Item = std::shared_ptr<const DragVO>;
    // `row` slots in a line, and `col` lines.
    BaseBoxpanel(int row, int col, SlotLook look = {}) : BaseBoxpanel(row, col, std::move(look), nullptr) {}

    const std::vector<Basebox*>& getitemArr() const { return slots_; }

    virtual void setData(const std::vector<Item>& items);
    virtual void additem(int index, const Item& item);
    virtual void deleteitem(int index) { additem(index, nullptr); }
    void cleartItem() { setData({}); }
    // The slots that hold something stand in the middle of this stretch.
    void targetObj(double x, double width) {
        targetX_ = x;
        targetWidth_ = width;
    }
    // The same over a part of the layout.
    void targetObj(const UIBase3D& place) {
        y(place.y());
        targetObj(place.x(), place.width());
    }

    // Hears the Basebox* that was tapped. Locked ones are out of reach.
    void setClickhander(Callback handler) { click_ = std::move(handler); }
    void isShowTips(bool on);
    void isLock(int index, bool locked = false);

    // Nothing of ours calls these. Another shape: its slots are new, and nobody hears them yet.
    void changelen(int row, int col);
    bool autohide() const { return !look_.showsEmpty; }
    void autohide(bool on) { look_.showsEmpty = !on; }  // from the next items on
    int getUserLen() const;                             // slots with an item, and not with a skill
    // Hears the Basebox* that was tapped twice.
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
    void hearTwice(Basebox& slot);
    void makeRoom(int slots);
    void addBar();
    void arrange();
    bool isLine() const { return col_ == 1; }
    double stepX() const { return slots_[0]->width() + look_.offx; }
    double stepY() const { return slots_[0]->height() + look_.offy; }

    MakeSlot makeSlot_;
    std::vector<Basebox*> slots_;
    ScrollBar* bar_ = nullptr;
    Callback click_, double_;
    double targetX_ = 0, targetWidth_ = 0, shrunk_ = 1;
    int filled_ = 0;  // where empty ones are hidden
    int row_, col_;
};
