#pragma once
#include "velm/List.h"

// Records within records, as a list with indents. A record is an object; "isOpen" says whether those below it are seen.
class Tree : public Box, public IRender {
public:
    Tree();
    void itemRender(MakeCell makeCell) override { list.itemRender(std::move(makeCell)); }

    // Each record stands behind the one in which it lies, and has its place among them as "nodeParent".
    void array(std::vector<Value> records);
    // One record for each element below the outermost one, with its attributes as fields.
    void xml(const std::string& text);
    std::vector<Value> source() const;  // all records, also those that aren't seen
    // Opens or closes a directory that is shown.
    void open(int row, bool on);

    void scrollBarSkin(std::string_view skin) { list.vScrollBarSkin(skin); }
    void spaceBottom(int gap) { list.spaceY(gap); }
    double spaceLeft() const { return spaceLeft_; }
    void spaceLeft(double indent) {
        spaceLeft_ = indent;
        refresh();
    }                            // a level
    bool keepOpenStatus = true;  // what was open or closed before new records came stays so

    List& list = add<List>();  // its records are the Values that are seen

protected:
    void resized() override {
        Box::resized();
        list.setSize(width(), height());
    }

private:
    struct Row {
        Value record;
        int parent;  // index, or -1
    };
    void refresh();
    bool isOpen(int row) const;
    bool isSeen(int row) const;
    std::string path(int row) const;
    int depth(int row) const;

    std::vector<Row> source_;
    std::vector<int> seen_;
    double spaceLeft_ = 10;
};
