#include "features/dungeons/tower/FloorFailed.h"

#include "gamedata/Prompts.h"
#include "screens/widgets/TaskUtil.h"
#include "script/session.h"
#include "session/hud/NpcPkdaojishi.h"

namespace {

void follow(const std::string& link) {
    if (!TaskUtil::follow(link)) Prompts::exeStr(link);
}

}  // namespace

FloorFailed::FloorFailed(std::string_view document) : tongtianta_shibaiUI(document) {
    for (UIButton* link : {&link_zb, &link_bs, &link_qh, &link_sl}) click(*link, [link] { follow(link->name); });
    click(but_tuichu, &FloorFailed::end);
}

void FloorFailed::show() {
    popup();
    session<NpcPkdaojishi>().close();
    left_ = 15 + 1;
    tick();
    doLoop(1000, &FloorFailed::tick);
}

void FloorFailed::close(const std::string& type) {
    clearTimer(&FloorFailed::tick);
    tongtianta_shibaiUI::close(type);
}

void FloorFailed::tick() {
    if (--left_ <= 0) return end();
    wenzi.text(fillIn(countdown_, {std::to_string(left_)}));
}
