#pragma once
#include "screens/widgets/attributes.h"

class UIBase3D;
class UILabel;

// Writes attributes into the labels of a layout, a row for each: the name, what it is now and what it becomes.
class ProTextShow {
public:
    // Columns of the layout, from the top: show.setArr(lab_n, lab_v, lab_x). Those that it lacks stay out.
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

    // The attributes of a class, 0 for those of all. What only the `following` ones have stands among them as 0.
    void setRegText(const Value& vector, int job = 0, bool filter = true, const std::vector<Attribute>& following = {},
                    bool hero = false);
    void setNext(const Value& vector, int job = 0, bool filter = true);
    // What a level gives, and beside it what the next one does; at the top there is none, and it says so.
    void setGrowth(const Value& now, const Value& next, int job, const std::string& top = "Max");
    // So many rows of the column say this, and the others nothing; 0 stands for as many as were filled last.
    void clearNext(const std::string& text = {}, int count = 0) { write(&Row::next, text, count); }

    // Nothing of ours calls these. Rewards: the names of items, and how many.
    void setAwardText(const std::vector<std::string>& ids, const std::vector<std::string>& counts);
    // Only the rows that have an attribute change. The second one also writes the names.
    void setProt(const Value& vector, int job, bool filter = true);
    void setProtName(const Value& vector, int job, bool filter = true, bool ranges = true);
    // These attributes, whether there is anything of them or not.
    void setProtNameValu(const std::vector<Attribute>& all, const std::vector<int>& parts);
    void clearName(const std::string& text = {}, int count = 3);
    void clearReg(const std::string& text = {}, int count = 0) { write(&Row::reg, text, count); }
    // Shows the rows up to this one, and empties the others.
    void clearNextAll(int last);
    void setLableVisible(bool on);  // those with something in them

    int regLen = 0;   // attributes that there were
    int haveLen = 0;  // rows that show one

private:
    struct Cell {
        UILabel* label = nullptr;
        int size = 0;  // of its font, in the layout
        Cell& operator=(UILabel* shown);
        void write(const std::string& text) const;
    };
    struct Row {
        Cell name, reg, next;
        UIBase3D *arrow = nullptr, *ground = nullptr;
        int part = -1;  // the attribute that it shows
        void fill(const std::string& name, const std::string& value, int part = -1);
        void show(bool on) const;
    };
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
