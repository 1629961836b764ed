#pragma once
#include "base/value.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/Deal.h"
#include "screens/panels/ActivityPanel.h"
#include "velm/OfferRow.h"

class UILabel;

// By which the server knows a row: among those of all days. It is no place in a list.
enum class RowNumber : int32_t {};

// A row of an activity, with how far the player is.
struct ShownRow {
    Value data;
    RowNumber index{};
    int32_t state = 0, count = 0;  // its XinHuoDong::State; how often it was taken
    int32_t hid = 0, ptype = 0;
    int32_t place = 0;  // among those of today

    bool isDue() const { return state == XinHuoDong::Claimable; }
    bool isDone() const { return state >= XinHuoDong::Taken; }
    int32_t limit() const;  // 0: none
    int32_t left() const { return std::max(0, limit() - count); }
    // Some say several things in one text: pictures, names, models. Nothing where one has fewer.
    std::string part(size_t place) const;
    Order order() const { return {XinHuoDongGanS::sendDatas, hid, static_cast<int32_t>(index), ptype}; }
    void claim() const { order()(); }
    // To take it for a price, as long as nothing has become of it since it was shown.
    Asking asking(const std::string& words, const Price& price) const;
    auto key() const { return index; }
    Value make() const;  // as scripts know it
};

// Those of today; none while it doesn't run.
std::vector<ShownRow> activityRows(int32_t hid, int32_t ptype);

// A page that is drawn anew whenever its activity has changed.
class ActivityRowsPanel : public ActivityPanel {
public:
    void setDate(int32_t hid, int32_t ptype) override {
        hid_ = hid;
        ptype_ = ptype;
        redraw();
    }
    void returnAward(int32_t, int32_t, bool) override { redraw(); }

protected:
    virtual void redraw() = 0;

    const XinHuoDong* activity() const;  // nothing when it doesn't run
    const Value& info() const;           // of the table "activity_info"
    // Tells what it is about and how long it lasts. Its first row, or nothing while it doesn't run.
    std::optional<ShownRow> introduce(UILabel& about, UILabel& time, bool withClock = false) const;
    std::vector<ShownRow> rows() const { return activityRows(hid_, ptype_); }
    std::vector<ShownRow> rows(const XinHuoDongGanS::Rows& some) const;
    std::vector<ShownRow> mergeRows() const;  // for a server that was merged so often
    std::vector<ShownRow> rowsByState() const { return byState(rows()); }
    // What can be taken stands first, and what is done last.
    static std::vector<ShownRow> byState(std::vector<ShownRow> rows);

    int32_t hid_ = 0, ptype_ = 0;
};
