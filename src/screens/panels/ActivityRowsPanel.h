#pragma once
#include "base/value.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/Deal.h"
#include "screens/panels/ActivityPanel.h"
#include "velm/OfferRow.h"

class UILabel;

// The server's number for a row of an activity. It counts the rows of all days, so it isn't an index in the list that
// the player sees.
enum class RowNumber : int32_t {};

// A row of an activity, usually a goal with its reward, and the player's progress.
struct ShownRow {
    Value data;  // the row in the table
    RowNumber index{};
    int32_t state = 0;  // of XinHuoDong::State
    int32_t count = 0;  // how often the player has taken the reward
    int32_t hid = 0, ptype = 0;
    int32_t place = 0;  // the index among the rows of today

    bool isDue() const { return state == XinHuoDong::Claimable; }
    bool isDone() const { return state >= XinHuoDong::Taken; }
    int32_t limit() const;  // how often the reward can be taken; 0 for any number
    int32_t left() const { return std::max(0, limit() - count); }
    // Returns a text from the column "special_condition_desc", which may contain several texts separated by commas,
    // such as names or pictures. `place` is the index of the text. Returns an empty text when there is none at this
    // index.
    std::string part(size_t place) const;
    Order order() const { return {XinHuoDongGanS::sendDatas, hid, static_cast<int32_t>(index), ptype}; }
    void claim() const { order()(); }
    // The question before the player takes the reward for a price. If the state of the row has changed since it was
    // shown, there is none, and he is told so.
    Asking asking(const std::string& words, const Price& price) const;
    auto key() const { return index; }
    Value make() const;  // the record for scripts
};

// The rows of an activity for today. Empty while the activity isn't running.
std::vector<ShownRow> activityRows(int32_t hid, int32_t ptype);

// A page with rows, which is drawn again whenever the state of its activity has changed.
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

    const XinHuoDong* activity() const;  // null while it isn't running
    const Value& info() const;           // the row in the table "activity_info"
    // Writes the description and the duration of the activity into two labels. Returns its first row, or nothing while
    // it isn't running.
    std::optional<ShownRow> introduce(UILabel& about, UILabel& time, bool withClock = false) const;
    std::vector<ShownRow> rows() const { return activityRows(hid_, ptype_); }
    std::vector<ShownRow> rows(const XinHuoDongGanS::Rows& some) const;
    std::vector<ShownRow> mergeRows() const;  // the rows for merged servers, which depend on the number of merges
    std::vector<ShownRow> rowsByState() const { return byState(rows()); }
    // Sorts the rows: at first rewards that the player can take, then open goals, then rewards that he has taken.
    static std::vector<ShownRow> byState(std::vector<ShownRow> rows);

    int32_t hid_ = 0, ptype_ = 0;
};
