#pragma once
#include "features/crossserver/season/messages.h"
#include "saiji_xiazhuUI.h"
#include "screens/widgets/ShopNumControl.h"

class UILoader;

// A finalist: whoever likes him sends flowers, and whoever trusts him bets on him.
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
    ShopNumControl flowers_{btn_jiahao1, btn_jianhao1, text_money}, bet_{btn_jiahao, btn_jianhao, text_number};
};
