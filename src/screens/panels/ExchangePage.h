#pragma once
#include "kaifu_dengjiUI.h"
#include "screens/panels/ActivityRowsPanel.h"

// The page of an activity in which the player can exchange items. Each row is an exchange.
class ExchangePage : public kaifu_dengjiUI, public ActivityRowsPanel {
public:
    ExchangePage();

protected:
    virtual std::vector<ShownRow> shownRows() const { return rows(); }
    void redraw() override;
};
