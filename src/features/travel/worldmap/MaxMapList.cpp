// The places of a scene in groups that fold. The game's own map has one list for all; these are for a package's.
#include "gamedata/events.h"
#include "gamedata/RouteTarget.h"
#include "script/Offer.h"
#include "velm/Button.h"
#include "velm/VBox.h"

namespace {

struct Spot {
    std::string name;
    int32_t scid = 0, cid = 0;
};
using Spots = std::vector<Spot>;

struct MaxMapListNond : VBox {
    static constexpr double wide = 120, high = 36, line = 24;
    Button& title = add<Button>("png.worldmap.btn_didian");
    std::shared_ptr<VBox> entries = make<VBox>();

    explicit MaxMapListNond(const std::string& name = {}) {
        title.stateNum(3);
        title.label(name);
        title.setSize(wide, high);
        space(2);
        click(title, [this] {
            title.selected(!entries->parent());
            if (entries->parent()) entries->removeSelf();
            else addChild(entries);
        });
    }
    void setData(const Spots& spots) {
        entries->removeAllChild();
        for (const Spot& spot : spots) {
            auto& entry = entries->add<Button>("png.comp.btn_didiannei", spot.name);
            entry.stateNum(3);
            entry.setSize(wide, line);
            click(entry, [scene = spot.scid, thing = spot.cid] {
                if (auto route = RouteTarget{.scene = scene, .thing = thing}.route())
                    SendEvent(Events::player_automove, *route);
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
