#include "features/chat/noticeText.h"

#include "base/text.h"
#include "gamedata/Definitions.h"
#include "screens/widgets/TaskUtil.h"

Html inColour(NoticeColour colour, const Html& text) {
    const Value& known = table("fight_sundry")[13][static_cast<int>(colour)];
    return known.isNull() ? text : colored(known.s(), text);
}

std::string centerGong(std::string text) {
    text = replaceAll(std::move(text), "@ti", "");
    if (size_t at = text.find("立即前往："); at != text.npos) return text.substr(0, at) + "</font>";
    auto panels = TaskUtil::getOpenVo(text);
    for (auto panel = panels.rbegin(); panel != panels.rend(); ++panel) text.erase(panel->at, panel->size);
    return text;
}
