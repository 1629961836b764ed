#pragma once
#include "base/owner.h"

class UIButton;
class UILabel;

// Turns two buttons and a label into a pager: a page number between two arrows. Pages count from 1.
class PageUIControl : public Owner {
public:
    // The handler hears the page, from 0.
    PageUIControl(UIButton& left, UIButton& right, UILabel& label, int item_len, Callback handler);

    // So many entries, or so many pages.
    void setData(int entries) { setMaxlen((entries + item_len_ - 1) / item_len_); }
    void setMaxlen(int pages);
    void setIndex(int page);    // shows it
    void setIndexTo(int page);  // and this only says that it is shown
    int index() const { return index_; }
    int maxIndex() const { return maxIndex_; }

    // What stands on this page.
    template <class T> std::vector<T> getcurrArr(const std::vector<T>& all) const {
        auto from = std::min(all.size(), static_cast<size_t>(getFirst()));
        return {all.begin() + from, all.begin() + std::min(all.size(), from + item_len_)};
    }
    // The place on this page of an entry.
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
