#pragma once
#include "kaifu_dengjiUI.h"
#include "screens/panels/ActivityRowsPanel.h"

// A reward of an activity with its texts, as a row of a list.
struct RewardLine {
    ShownRow row;
    std::string title;
    std::string progress;    // shown until the player can take the reward
    std::string panel = {};  // where the player can work for the reward; until he has it, the button opens this panel
    auto key() const { return row.key(); }
};

void showRewards(List& list, std::vector<RewardLine> lines);

// A page that writes the texts for its rewards.
struct TellsRewards {
    virtual ~TellsRewards() = default;
    virtual RewardLine lineOf(const ShownRow& row) const = 0;
};

// The page of an activity with a list of goals and their rewards.
class RewardPage : public kaifu_dengjiUI, public ActivityRowsPanel, public TellsRewards {
public:
    RewardPage();

protected:
    virtual std::vector<ShownRow> shownRows() const { return rowsByState(); }
    void redraw() override;
};
