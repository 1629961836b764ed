#pragma once
#include "kaifu_dengjiUI.h"
#include "screens/panels/ActivityRowsPanel.h"

// Exchanges of an activity, one below the other.
class ExchangePage : public kaifu_dengjiUI, public ActivityRowsPanel {
public:
    ExchangePage();

protected:
    virtual std::vector<ShownRow> shownRows() const { return rows(); }
    void redraw() override;
};
