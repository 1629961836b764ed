#pragma once
#include "screens/widgets/BaseBoxpanel.h"

class PagDianView;

// A grid of slots whose items can be dragged. On some screens a tap selects an item. The slots can also show an arrow
// on equipment that is better than what the player wears.
class BaseItempanel : public BaseBoxpanel {
public:
    // `itemFrom` is the screen with the grid. The player can select items on the screens "beibao", "hcangku" and
    // "jiaoyi".
    BaseItempanel(const std::string& itemFrom, int row, int col,
                  SlotLook look = {.offx = 7, .offy = 7, .showsEmpty = true});

    bool isSelse = true;  // false turns off the selection on these screens as well
    void clearSelected();
    void isSelect(bool on) { frame_.visible(on); }  // for scripts: shows or hides the frame of the selected slot
    void isShowJianTou(bool on);

protected:
    void tapped(Basebox& slot) override;

private:
    void select(Basebox& slot);

    Image& frame_ = add<Image>();
};

// A grid with several pages. The player turns them with a quick swipe, and dots below the grid show the number of
// pages.
class TweenItemPanel : public BaseItempanel {
public:
    // With `pages` 0 there are as many pages as the items need.
    TweenItemPanel(const std::string& itemFrom, int row, int col, int pages = 4,
                   SlotLook look = {.offx = 4, .offy = 4, .showsEmpty = true});

    // setData() takes the items of all pages. The `index` of additem() counts the slots of all pages.
    void setData(const std::vector<Item>& items) override;
    void additem(int index, const Item& item) override;
    const std::vector<Item>& getData() const { return items_; }

    int selectedButIndex() const { return page_; }
    void selectedButIndex(int page);
    int pages() const;
    // The handler is called with the number of the new page after a swipe.
    void tweenHandler(Callback handler) { turned_ = std::move(handler); }
    double addButY = 0;       // moves the dots down; takes effect when the items are set again
    int butJianJu = 15;       // the gap between the dots
    double huaDongJuLi = 80;  // the least length of a swipe, in pixels

    void receive(const UIMouseEvent& event) override;

private:
    void turnIfSwiped(const UIMouseEvent& event);
    void endSwipe() { canSwipe_ = false; }
    void showPages();
    int pageSize() const { return static_cast<int>(getitemArr().size()); }

    std::vector<Item> items_;  // of all pages
    PagDianView& dots_;
    const int fixedPages_;
    int page_ = 0;
    Callback turned_;
    double pressX_ = 0;      // where the finger came down
    bool canSwipe_ = false;  // the finger came down only a moment ago
};
