#pragma once
#include "screens/widgets/attributes.h"

class UIBase3D;
class UILabel;

// Writes attributes into the labels of a layout. Each row has labels for the name, the present value and the value
// after the next upgrade.
class ProTextShow {
public:
    // Sets the labels of each column, from the top: show.setArr(lab_n, lab_v, lab_x).
    template <class Names, class Values> void setArr(const Names& names, const Values& values) {
        rows_.clear();
        column(names, &Row::name);
        column(values, &Row::reg);
        haveLen = static_cast<int>(rows_.size());
    }
    template <class Names, class Values, class Next>
    void setArr(const Names& names, const Values& values, const Next& next) {
        setArr(names, values);
        column(next, &Row::next);
    }
    template <class Arrows> void setJianArr(const Arrows& arrows) { column(arrows, &Row::arrow); }
    template <class Grounds> void setImglabArr(const Grounds& grounds) { column(grounds, &Row::ground); }

    // Writes the attributes for one class of players; `job` 0 is for all classes. Attributes that only appear in
    // `following`, after the next upgrade, get a row with the value 0.
    void setRegText(const Value& vector, int job = 0, bool filter = true, const std::vector<Attribute>& following = {},
                    bool hero = false);
    void setNext(const Value& vector, int job = 0, bool filter = true);
    // Writes the attributes of a level and those of the next one. At the highest level, where `next` is null, the text
    // `top` stands in place of the next values.
    void setGrowth(const Value& now, const Value& next, int job, const std::string& top = "Max");
    // Writes the same text into the first `count` rows of the column for the next values, and empties the others. 0
    // stands for the rows that have an attribute.
    void clearNext(const std::string& text = {}, int count = 0) { write(&Row::next, text, count); }

    // The following functions are only called by scripts. setAwardText() writes the names and the counts of items.
    void setAwardText(const std::vector<std::string>& ids, const std::vector<std::string>& counts);
    // setProt writes only the values, and setProtName also the names. If there are fewer attributes than rows, the
    // remaining rows stay as they are.
    void setProt(const Value& vector, int job, bool filter = true);
    void setProtName(const Value& vector, int job, bool filter = true, bool ranges = true);
    // Writes the attributes in `parts`, even if their value is 0.
    void setProtNameValu(const std::vector<Attribute>& all, const std::vector<int>& parts);
    void clearName(const std::string& text = {}, int count = 3);
    void clearReg(const std::string& text = {}, int count = 0) { write(&Row::reg, text, count); }
    // Empties all rows after the one with the index `last`.
    void clearNextAll(int last);
    void setLableVisible(bool on);  // changes only rows with a value

    int regLen = 0;   // the number of attributes, even if there are fewer rows
    int haveLen = 0;  // the number of rows with an attribute

private:
    struct Cell {
        UILabel* label = nullptr;
        int size = 0;  // the font size in the layout
        Cell& operator=(UILabel* shown);
        void write(const std::string& text) const;
    };
    struct Row {
        Cell name, reg, next;
        UIBase3D *arrow = nullptr, *ground = nullptr;
        int part = -1;  // the number of the attribute in this row
        void fill(const std::string& name, const std::string& value, int part = -1);
        void show(bool on) const;
    };
    // Enters the components of a column, for example all labels for names, into the rows.
    template <class Column, class Part> void column(const Column& parts, Part Row::*place) {
        size_t i = 0;
        for (const auto& part : parts) {
            if (i == rows_.size()) rows_.emplace_back();
            rows_[i++].*place = part;
        }
    }
    void write(Cell Row::*place, const std::string& text, int count) const;

    std::vector<Row> rows_;
};
