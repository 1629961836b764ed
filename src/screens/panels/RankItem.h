#pragma once
#include "screens/panels/RankedPlace.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "tehui_chongzhipaiming_listUI.h"

// A row of a ranking, with the reward for this place. The index of the first place is 0.
class RankItem : public tehui_chongzhipaiming_listUI {
public:
    struct Row {
        RankedPlace place;
        int32_t index;
    };
    void dataSource(const Row& row);

private:
    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(awardsPlaceholder, 6, 1, SlotLook{.offx = 8});
};
