#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "liangongfangUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "world/replication/FlyControl.h"

namespace {

// Rooms full of monsters, for players of a VIP level each. Station and place lead to each of them.
struct LianGongFangView : liangongfangUI {
    LianGongFangView() {
        Clip* marks[] = {&clip_vip3, &clip_vip1, &clip_vip2};
        Button* buttons[] = {&btn_lgf1, &btn_lgf2, &btn_lgf3};
        auto rooms = table("liangong").fields();
        for (size_t i = 0; i < std::min(rooms.size(), std::size(buttons)); ++i) {
            const Value& room = rooms[i].value;
            int32_t station = room.i("npc_type"), place = static_cast<int32_t>(i);
            int32_t needed = table("post")[station]["type1_num"][place].i();
            auto& shown = addOver<BaseBoxpanel>(*itme[i], 3, 1, SlotLook{.offx = 3});
            shown.targetObj(buttons[i]->x(), buttons[i]->width());
            setAwaditem(shown, room["item_show"], {});
            showIf(needed > 0, *marks[i]);
            marks[i]->index(needed - 1);
            click(*buttons[i], [station, place, needed] {
                if (session<UserData>().vipNum() < needed) UIopenManager::Open({"quanli", 1, MenuParams::OPEN});
                else session<FlyControl>().chuansong(station, place);
            });
        }
    }
};

const Registered<LianGongFangView> lianGongFangView;

}  // namespace
