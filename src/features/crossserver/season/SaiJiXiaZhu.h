#pragma once
#include "features/crossserver/season/messages.h"
#include "saiji_xiazhuUI.h"
#include "screens/widgets/ShopNumControl.h"

class UILoader;

// The page of a finalist. The player can send him flowers, and bet on his victory.
class SaiJiXiaZhu : public saiji_xiazhuUI {
public:
    SaiJiXiaZhu();
    using saiji_xiazhuUI::dataSource;
    void dataSource(const PlayerCard& finalist);
    void removedFromStage() override { finalist_ = {}; }

private:
    void showFlowers();
    void sendFlowers();
    void bet();

    PlayerCard finalist_;
    UILoader& buff_;
    ShopNumControl flowers_{moreFlowersButton, fewerFlowersButton, flowersInput},
        bet_{higherBetButton, lowerBetButton, betInput};
};
