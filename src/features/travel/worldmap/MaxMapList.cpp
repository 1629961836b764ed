// Two lists of places that can be folded: one for monsters and one for NPCs. Only downloaded scripts show them.
#include "gamedata/events.h"
#include "gamedata/RouteTarget.h"
#include "script/Offer.h"
#include "velm/Button.h"
#include "velm/VBox.h"

namespace {

// A place in the list. Scripts know these names: the scene, and the id of the monster or NPC.
struct Spot {
    std::string name;
    int32_t scid = 0, cid = 0;
};
using Spots = std::vector<Spot>;

// A list with a title. A tap on the title folds or unfolds it.
struct MaxMapListNond : VBox {
    static constexpr double buttonWidth = 120, titleHeight = 36, entryHeight = 24;
    Button& title = add<Button>("png.worldmap.btn_didian");
    std::shared_ptr<VBox> entries = make<VBox>();

    explicit MaxMapListNond(const std::string& name = {}) {
        title.stateNum(3);
        title.label(name);
        title.setSize(buttonWidth, titleHeight);
        space(2);
        click(title, [this] {
            bool isFolded = !entries->parent();
            title.selected(isFolded);
            if (isFolded) addChild(entries);
            else entries->removeSelf();
        });
    }
    void setData(const Spots& spots) {
        entries->removeAllChild();
        for (const Spot& spot : spots) {
            auto& entry = entries->add<Button>("png.comp.btn_didiannei", spot.name);
            entry.stateNum(3);
            entry.setSize(buttonWidth, entryHeight);
            click(entry, [scene = spot.scid, thing = spot.cid] {
                auto route = RouteTarget{.scene = scene, .thing = thing}.route();
                if (route) SendEvent(Events::player_automove, *route);
            });
        }
    }
};

struct MaxMapList : VBox {
    MaxMapListNond &monsters = add<MaxMapListNond>("怪物"), &npcs = add<MaxMapListNond>("NPC");

    MaxMapList() {
        monsters.x(8);
        npcs.x(8);
        space(2);
    }
    void setMonsterData(const Spots& spots) { monsters.setData(spots); }
    void SetNpcData(const Spots& spots) { npcs.setData(spots); }
};

const Registered<MaxMapList, MaxMapListNond> maxMapList;
const OfferAs group(
    "MaxMapListNond.new", [](std::string title) -> std::shared_ptr<Node3D> { return make<MaxMapListNond>(title); }, "");
const Offer<&MaxMapList::setMonsterData, &MaxMapList::SetNpcData, &MaxMapListNond::setData> members;

}  // namespace
