#include "features/dungeons/tower/FloorFailed.h"

#include "screens/widgets/TaskUtil.h"
#include "script/session.h"
#include "session/hud/NpcPkdaojishi.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

FloorFailed::FloorFailed(std::string_view document) : tongtianta_shibaiUI(document) {
    for (UIButton* link : {&link_zb, &link_bs, &link_qh, &link_sl})
        click(*link, [link] { TaskUtil::exeStr(link->name); });
    click(but_tuichu, &FloorFailed::end);
    left_.overHandler(then(&FloorFailed::end));
    addEvent(Events::minmapChangeid, [this](int32_t scene) {
        if (!MapUtil::isTower(scene)) close();
    });
}

void FloorFailed::show() {
    popup();
    session<NpcPkdaojishi>().close();
    left_.start(15);
}
