/*
 * Keeps a page number and writes it with the page count into the label. A tap on a button goes
 * through turn(), which ignores a step beyond either end, to setIndex(). That rewrites the label
 * before it calls the handler.
 */
#include "screens/widgets/PageUIControl.h"

#include "velm/UIButton.h"

// A page holds at least one entry, because setData() divides by `item_len_`.
PageUIControl::PageUIControl(UIButton& left, UIButton& right, UILabel& label, int item_len, Callback handler)
    : left_(left), right_(right), label_(label), item_len_(std::max(item_len, 1)), handler_(std::move(handler)) {
    label.mouseEnabled = false;
    label.align("center");
    left.clickHandler(then([this] { turn(-1); }));
    right.clickHandler(then([this] { turn(1); }));
}

void PageUIControl::setMaxlen(int pages) {
    maxIndex_ = std::max(pages, 1);
    write();
}

void PageUIControl::setIndex(int page) {
    setIndexTo(page);
    handler_(page - 1);
}

void PageUIControl::setIndexTo(int page) {
    index_ = page;
    write();
}

void PageUIControl::turn(int pages) {
    int page = index_ + pages;
    if (page >= 1 && page <= maxIndex_) setIndex(page);
}

void PageUIControl::write() { label_.text(std::to_string(index_) + "/" + std::to_string(maxIndex_)); }

void PageUIControl::setVis(bool on) { showIf(on, left_, right_, label_); }
