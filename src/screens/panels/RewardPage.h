#pragma once
#include "kaifu_dengjiUI.h"
#include "screens/panels/ActivityRowsPanel.h"

// What a row of rewards says besides them.
struct RewardLine {
    ShownRow row;
    std::string title;
    std::string progress;    // while it can't be taken
    std::string panel = {};  // where one goes for it; then the button is there from the start
    auto key() const { return row.key(); }
};

void showRewards(List& list, std::vector<RewardLine> lines);

// What a page says of its rows.
struct TellsRewards {
    virtual ~TellsRewards() = default;
    virtual RewardLine lineOf(const ShownRow& row) const = 0;
};

// Goals, one below the other, with what each of them brings.
class RewardPage : public kaifu_dengjiUI, public ActivityRowsPanel, public TellsRewards {
public:
    RewardPage();

protected:
    virtual std::vector<ShownRow> shownRows() const { return rowsByState(); }
    void redraw() override;
};
