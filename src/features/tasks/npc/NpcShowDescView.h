#pragma once
#include "engine/sprites/Image3D.h"
#include "npc_tongdiUI.h"
#include "screens/panels/NpcPage.h"
#include "screens/widgets/BaseBoxpanel.h"

// The frame around the page of an NPC who guards an entrance. It shows what awaits the player behind it, and which
// rewards he can win there. The table "npc_show" has a row for each such NPC. If the entrance leads to one place, the
// window shows a picture of its boss. If there are several places, the left half belongs to the list of them.
class NpcShowDescView : public npc_tongdiUI {
public:
    // The row of an NPC in "npc_show". It is null for NPCs without this frame.
    static const Value& rowOf(int32_t npc);
    // Takes the player through the entrance. At some entrances he pays with an item for a single fight against a boss.
    // There he is also led to this boss.
    static void travel(const NpcTag& npc);

    NpcShowDescView();
    void setData(const NpcTag& npc);
    void dataSource(const Value& npc) override { setData({npc.i("type"), npc.i("npcid")}); }
    // An entrance can lead to several places. Shows the rewards and the boss of the place with this index.
    void upDateIndex(int index);

private:
    void showTitle(const std::string& picture, double middle);
    void showDescription(const Value& row);
    void showBoss(const Value& row, int index);
    void enter();

    const double fullHeight_ = height();
    const std::string usualButtonText_ = enterButton.label();
    NpcTag npc_{};
    Image3D& title_ = add<Image3D>(0, 0, 1, -1);
    BaseBoxpanel& rewards_ = add<BaseBoxpanel>(6, 1, SlotLook{.offx = 10});
};
