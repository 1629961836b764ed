#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "liangongfangUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "world/replication/FlyControl.h"

namespace {

// Rooms full of monsters, for players of a VIP level each. They are places of one station.
class LianGongFangView : public liangongfangUI {
public:
    LianGongFangView() {
        Clip* marks[] = {&clip_vip3, &clip_vip1, &clip_vip2};
        Button* buttons[] = {&btn_lgf1, &btn_lgf2, &btn_lgf3};
        auto rooms = table("liangong").fields();
        for (int64_t i = 0; i < std::min(std::ssize(rooms), std::ssize(buttons)); ++i) {
            const Value& room = rooms[static_cast<size_t>(i)].value;
            station_ = room.i("npc_type");
            UIBase3D& place = *itme[static_cast<size_t>(i)];
            auto& shown = addOver<BaseBoxpanel>(place, 3, 1, SlotLook{.offx = 3});
            shown.targetObj(buttons[i]->x(), buttons[i]->width());
            setAwaditem(shown, room["item_show"], {});
            showIf(needed(i) > 0, *marks[i]);
            marks[i]->index(needed(i) - 1);
            click(*buttons[i], [this, i] { enter(i); });
        }
    }

private:
    int32_t needed(int64_t room) const { return table("post")[station_]["type1_num"][room].i(); }
    void enter(int64_t room) {
        if (session<UserData>().vipNum() < needed(room)) UIopenManager::Open({"quanli", 1, MenuParams::OPEN});
        else session<FlyControl>().chuansong(station_, static_cast<int>(room));
        UIopenManager::closeDialog("TongTianTa");
    }
    int32_t station_ = 0;
};

const Registered<LianGongFangView> lianGongFangView;

}  // namespace
