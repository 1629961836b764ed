#include "gamedata/events.h"
#include "gamedata/RouteTarget.h"
#include "npc_bndmjUI.h"
#include "screens/panels/NpcPage.h"
#include "screens/panels/UIopenManager.h"

namespace {

// The page of an NPC on the island who leads the player to one of its three realms. In the layout the name of each
// label is the place to which the player is led: "(scene,NPC,0,0)", with the NPC at the door of the realm.
class Npc_Birnalmijing : public npc_bndmjUI {
public:
    Npc_Birnalmijing() {
        for (size_t i = 0; i < realmLabel.size(); ++i) {
            // The player can tap the whole picture behind the label.
            realmLabel[i]->uirect = Rectangle{0, -24, selectionImage1.width(), selectionImage1.height()};
            click(*realmLabel[i], [this, i] { select(i); });
        }
        click(goButton, &Npc_Birnalmijing::go);
    }
    void startOver() override { select(0); }
    void dataSource(const Value&) override {}

private:
    void select(size_t realm) {
        for (size_t i = 0; i < selectionImage.size(); ++i) selectionImage[i]->visible(i == realm);
        selectedPlace_ = realmLabel[realm]->name;
    }
    void go() {
        auto route = getAutoVobyTaskStr(selectedPlace_);
        if (!route) return;
        SendEvent(Events::player_automove, *route);
        UIopenManager::closeDialog("renwu");
    }
    std::string selectedPlace_;
};

const NpcPage<Npc_Birnalmijing> guide(442);

}  // namespace
