#pragma once
#include "base/owner.h"

class UIButton;
class UILabel;

// Lets the player turn the pages of a list with two buttons. A label between them shows the number of the page. The
// first page has the number 1.
class PageUIControl : public Owner {
public:
    // `item_len` is the number of entries on a page. The handler is called with the index of the new page, which is 0
    // for the first one.
    PageUIControl(UIButton& left, UIButton& right, UILabel& label, int item_len, Callback handler);

    // Set the length of the list, as a number of entries or of pages.
    void setData(int entries) { setMaxlen((entries + item_len_ - 1) / item_len_); }
    void setMaxlen(int pages);
    void setIndex(int page);    // turns to a page and calls the handler
    void setIndexTo(int page);  // only changes the number in the label
    int index() const { return index_; }
    int maxIndex() const { return maxIndex_; }

    // The entries of the present page.
    template <class T> std::vector<T> getcurrArr(const std::vector<T>& all) const {
        auto from = std::min(all.size(), static_cast<size_t>(getFirst()));
        return {all.begin() + from, all.begin() + std::min(all.size(), from + item_len_)};
    }
    // Converts the index of an entry in the whole list into its index on the present page.
    int getIndexToindex(int entry) const { return entry - getFirst(); }
    void setVis(bool on);

private:
    int getFirst() const { return item_len_ * (index_ - 1); }
    void turn(int pages);
    void write();

    UIButton &left_, &right_;
    UILabel& label_;
    const int item_len_;
    Callback handler_;
    int index_ = 1, maxIndex_ = 1;
};
