#pragma once
#include "base/order.h"
#include "base/value.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityPanel.h"

class UILabel;

// A row of an activity, with how far the player is.
struct ShownRow {
    Value data;
    int32_t index = 0, state = 0, count = 0;  // among all rows; its XinHuoDong::State; how often it was taken
    int32_t hid = 0, ptype = 0;

    bool isDue() const { return state == XinHuoDong::Claimable; }
    bool isDone() const { return state >= XinHuoDong::Taken; }
    int32_t limit() const;  // 0: none
    int32_t left() const { return std::max(0, limit() - count); }
    Order order() const { return {XinHuoDongGanS::sendDatas, hid, index, ptype}; }
    void claim() const { order()(); }
    auto key() const { return index; }
};

// A page that is drawn anew whenever its activity has changed.
class ActivityRowsPanel : public ActivityPanel {
public:
    void setDate(int32_t hid, int32_t ptype) override { hid_ = hid, ptype_ = ptype, redraw(); }
    void returnAward(int32_t, int32_t, bool) override { redraw(); }

protected:
    virtual void redraw() = 0;

    const XinHuoDong* activity() const;  // nothing when it doesn't run
    const Value& info() const;           // of the table "activity_info"
    // Tells what it is about and how long it lasts. Its first row, or nothing while it doesn't run.
    std::optional<ShownRow> introduce(UILabel& about, UILabel& time, bool withClock = false) const;
    std::vector<ShownRow> rows() const;
    std::vector<ShownRow> rows(const XinHuoDongGanS::Rows& some) const;
    std::vector<ShownRow> mergeRows() const;  // for a server that was merged so often
    std::vector<ShownRow> rowsByState() const { return byState(rows()); }
    // What can be taken stands first, and what is done last.
    static std::vector<ShownRow> byState(std::vector<ShownRow> rows);
    Order order(int32_t row) const { return {XinHuoDongGanS::sendDatas, hid_, row, ptype_}; }
    void claim(int32_t row) const { order(row)(); }

    int32_t hid_ = 0, ptype_ = 0;
};
