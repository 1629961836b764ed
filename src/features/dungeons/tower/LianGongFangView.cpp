#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "liangongfangUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "world/replication/FlyControl.h"

namespace {

// The page with three training rooms full of monsters. For each of them the player needs a certain VIP level.
struct LianGongFangView : liangongfangUI {
    // Shows the items and the needed VIP level of each room, and connects its button.
    LianGongFangView() {
        Clip* vipClips[] = {&firstVipClip, &secondVipClip, &thirdVipClip};
        Button* buttons[] = {&firstButton, &secondButton, &thirdButton};
        auto rooms = table("liangong").fields();
        for (size_t i = 0; i < std::min(rooms.size(), std::size(buttons)); ++i) {
            const Value& room = rooms[i].value;
            auto& reward = addOver<BaseBoxpanel>(*rewardSlot[i], 3, 1, SlotLook{.offx = 3});
            reward.targetObj(buttons[i]->x(), buttons[i]->width());
            setAwaditem(reward, room["item_show"], {});

            // A single station leads to all rooms. `place` is the place of this room in the station's list.
            int32_t station = room.i("npc_type"), place = static_cast<int32_t>(i);
            int32_t vipLevel = table("post")[station]["type1_num"][place].i();
            showIf(vipLevel > 0, *vipClips[i]);
            vipClips[i]->index(vipLevel - 1);
            // Takes the player into the room. If his VIP level is too low, the window with the privileges is opened.
            click(*buttons[i], [station, place, vipLevel] {
                bool isAllowed = session<UserData>().vipNum() >= vipLevel;
                if (isAllowed) session<FlyControl>().chuansong(station, place);
                else UIopenManager::Open({"quanli", 1, MenuParams::OPEN});
            });
        }
    }
};

const Registered<LianGongFangView> lianGongFangView;

}  // namespace
