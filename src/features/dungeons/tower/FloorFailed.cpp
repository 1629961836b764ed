#include "features/dungeons/tower/FloorFailed.h"

#include "screens/widgets/TaskUtil.h"
#include "script/session.h"
#include "world/notices/WayOut.h"

FloorFailed::FloorFailed(Order leave, std::string_view document)
    : tongtianta_shibaiUI(document), leave_(std::move(leave)) {
    for (UIButton* link : {&link_zb, &link_bs, &link_qh, &link_sl})
        click(*link, [link] { TaskUtil::exeStr(link->name); });
    click(but_tuichu, [] { session<WayOut>().take(); });
}

void FloorFailed::show() { session<WayOut>().open(*this, 15, leave_, wenzi); }
