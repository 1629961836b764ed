#pragma once
#include "engine/sprites/Image3D.h"
#include "npc_tongdiUI.h"
#include "screens/panels/NpcPage.h"
#include "screens/widgets/BaseBoxpanel.h"

// What surrounds the page of an NPC whom the table "npc_show" names: what awaits the player there, and what he can win.
// A place with one goal fills the window with its picture; one with several leaves the left half to their list.
class NpcShowDescView : public npc_tongdiUI {
public:
    static const Value& rowOf(int32_t npc);
    // Through the station of his number. A chance for a boss leads on to the one whom his page shows.
    static void travel(const NpcTag& npc);

    NpcShowDescView();
    void setData(const NpcTag& npc);
    void dataSource(const Value& npc) override { setData({npc.i("type"), npc.i("npcid")}); }
    // The rewards of one place among several.
    void upDateIndex(int index);

private:
    void showWords(const Value& row);
    void enter();

    const double whole_ = height();
    const std::string enters_ = btn_jinru.label();
    NpcTag npc_{};
    Image3D& title_ = add<Image3D>(0, 0, 1, -1);
    BaseBoxpanel& award_ = add<BaseBoxpanel>(6, 1, SlotLook{.offx = 10});
};
