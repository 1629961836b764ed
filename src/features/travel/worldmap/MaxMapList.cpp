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

struct MaxMapListNond : UIBase3D {
    static constexpr double wide = 120, folded = 38, line = 24;
    Button& title = add<Button>("png.worldmap.btn_didian");
    VBox& entries = add<VBox>();

    explicit MaxMapListNond(const std::string& name = {}) {
        title.stateNum(3), title.label(name), title.width(wide);
        entries.y(folded), entries.visible(false);
        setSize(wide, folded);
        click(title, [this] { fold(entries.visible()); });
    }
    void fold(bool isFolded) {
        title.selected(!isFolded), entries.visible(!isFolded);
        height(folded + (isFolded ? 0 : line * entries.numChildren()));
        if (parent()) static_cast<LayoutBox*>(parent())->refresh();
    }
    void setData(const Spots& spots) {
        entries.removeAllChild();
        for (const Spot& spot : spots) {
            auto& entry = entries.add<Button>("png.comp.btn_didiannei", spot.name);
            entry.stateNum(3), entry.setSize(wide, line);
            click(entry, [scene = spot.scid, thing = spot.cid] {
                if (auto route = RouteTarget{.scene = scene, .thing = thing}.route())
                    SendEvent(Events::player_automove, *route, true);
            });
        }
        fold(!entries.visible());
    }
};

struct MaxMapList : VBox {
    MaxMapListNond &monsters = add<MaxMapListNond>("怪物"), &npcs = add<MaxMapListNond>("NPC");

    MaxMapList() { monsters.x(8), npcs.x(8); }
    void setMonsterData(const Spots& spots) { monsters.setData(spots); }
    void SetNpcData(const Spots& spots) { npcs.setData(spots); }
};

const Registered<MaxMapList, MaxMapListNond> maxMapList;
const OfferMember members[] = {{"setMonsterData", &MaxMapList::setMonsterData},
                               {"SetNpcData", &MaxMapList::SetNpcData},
                               {"setData", &MaxMapListNond::setData}};

}  // namespace
