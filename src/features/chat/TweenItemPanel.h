#pragma once
#include "screens/widgets/BaseBoxpanel.h"

class PagDianView;

// A grid of slots whose items can be dragged. In some screens a tap chooses one, and all can show whether
// they are better than what is worn.
class BaseItempanel : public BaseBoxpanel {
public:
    // `itemFrom` says where the slots stand: "beibao", "hcangku" and "jiaoyi" let choose.
    BaseItempanel(const std::string& itemFrom, int row, int col,
                  SlotLook look = {.offx = 7, .offy = 7, .showsEmpty = true});

    bool isSelse = true;  // whether any may be chosen
    void clearSelected();
    void isSelect(bool on) { frame_.visible(on); }  // for scripts: the frame around the chosen one
    void isShowJianTou(bool on);

protected:
    void tapped(Basebox& slot) override;

private:
    Image& frame_ = add<Image>();
};

// The same in pages, which a quick swipe turns. A dot for each page stands below.
class TweenItemPanel : public BaseItempanel {
public:
    // 0 pages: as many as the items need.
    TweenItemPanel(const std::string& itemFrom, int row, int col, int pages = 4,
                   SlotLook look = {.offx = 4, .offy = 4, .showsEmpty = true});

    // The items of all pages; the index is one over all of them.
    void setData(const std::vector<Item>& items) override;
    void additem(int index, const Item& item) override;
    const std::vector<Item>& getData() const { return all_; }

    int selectedButIndex() const { return page_; }
    void selectedButIndex(int page);
    int pages() const;
    // Hears the page after a swipe.
    void tweenHandler(Callback handler) { turned_ = std::move(handler); }
    double addButY = 0;       // moves the dots down, from the next items on
    int butJianJu = 15;       // between them
    double huaDongJuLi = 80;  // a swipe is longer than this

    void receive(const UIMouseEvent& event) override;

private:
    void follow(const UIMouseEvent& event);
    void endFollow() { following_ = false; }
    void showPages();
    int pageSize() const { return static_cast<int>(getitemArr().size()); }

    std::vector<Item> all_;
    PagDianView& dots_;
    const int fixedPages_;
    int page_ = 0;
    Callback turned_;
    double pressX_ = 0;
    bool following_ = false;
};
