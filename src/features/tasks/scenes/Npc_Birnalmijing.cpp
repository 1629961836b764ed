#include "gamedata/events.h"
#include "gamedata/RouteTarget.h"
#include "npc_bndmjUI.h"
#include "screens/panels/NpcPage.h"
#include "screens/panels/UIopenManager.h"

namespace {

// Somebody on the island who knows the way to its three realms. The labels are called by where they lead.
class Npc_Birnalmijing : public npc_bndmjUI {
public:
    Npc_Birnalmijing() {
        for (size_t i = 0; i < lab_.size(); ++i) {
            lab_[i]->uirect = Rectangle{0, -24, img_1.width(), img_1.height()};
            click(*lab_[i], [this, i] { select(i); });
        }
        click(btn_xunlu, &Npc_Birnalmijing::go);
    }
    void startOver() override { select(0); }
    void dataSource(const Value&) override {}

private:
    void select(size_t realm) {
        for (size_t i = 0; i < img_.size(); ++i) img_[i]->visible(i == realm);
        chosen_ = lab_[realm]->name;
    }
    void go() {
        auto route = getAutoVobyTaskStr(chosen_);
        if (!route) return;
        SendEvent(Events::player_automove, *route);
        UIopenManager::closeDialog("renwu");
    }
    std::string chosen_;
};

const NpcPage<Npc_Birnalmijing> guide(442);

}  // namespace
