#pragma once
#include "velm/List.h"

// A list of nested records, such as a directory tree, with indented rows. Each record is an object. Its field
// "isDirectory" says that it can contain others, and "isOpen" that these are visible.
class Tree : public Box, public IRender {
public:
    Tree();
    void itemRender(MakeCell makeCell) override { list.itemRender(std::move(makeCell)); }

    // Sets the records. A parent stands before its children, which have its index in `records` as "nodeParent".
    void array(std::vector<Value> records);
    // Sets the records from an XML document: one for each element below the root, with the element's attributes as
    // fields.
    void xml(const std::string& text);
    std::vector<Value> source() const;  // all records, also those in closed directories
    // Opens or closes a directory. `row` is its index among the visible rows.
    void open(int row, bool on);

    void scrollBarSkin(std::string_view skin) { list.vScrollBarSkin(skin); }
    void spaceBottom(int gap) { list.spaceY(gap); }
    // The indent per level.
    double spaceLeft() const { return spaceLeft_; }
    void spaceLeft(double indent) {
        spaceLeft_ = indent;
        refresh();
    }
    bool keepOpenStatus = true;  // array() leaves directories open or closed that were there before

    List& list = add<List>();  // shows the visible records, as Value

protected:
    void resized() override {
        Box::resized();
        list.setSize(width(), height());
    }

private:
    struct Row {
        Value record;
        int parent;  // the parent's index in source_; -1: none
    };
    void refresh();
    // The parameter `row` of the following functions is an index in source_.
    bool isOpen(int row) const;
    bool isVisible(int row) const;
    std::string path(int row) const;
    int depth(int row) const;

    std::vector<Row> source_;
    std::vector<int> visible_;  // indices of the visible records in source_
    double spaceLeft_ = 10;
};
