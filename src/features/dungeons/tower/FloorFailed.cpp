#include "features/dungeons/tower/FloorFailed.h"

#include "base/text.h"
#include "gamedata/Definitions.h"
#include "gamedata/Prompts.h"
#include "screens/panels/SystemOpen.h"
#include "script/session.h"
#include "session/hud/NpcPkdaojishi.h"

namespace {

// "open,KEY,TAB", or what a text of a task leads to.
void follow(const std::string& link) {
    auto parts = split(link, ',');
    if (parts[0] != "open" || parts.size() < 2) return Prompts::exeStr(link);
    std::string key(parts[1]);
    int tab = parts.size() > 2 ? std::atoi(std::string(parts[2]).c_str()) : 0;
    if (reachLvl(table("system_open")[key]["open_realm"][tab].i(), true)) GongnengIsOpen::OpenModler(key, tab);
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
