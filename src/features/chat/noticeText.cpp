/*
 * Colours the parts of notices by a table row, and strips arrow marks and links from finished
 * texts.
 */
#include "features/chat/noticeText.h"

#include "base/text.h"
#include "gamedata/Definitions.h"
#include "screens/widgets/TaskUtil.h"

Html inColour(NoticeColour colour, const Html& text) {
    constexpr int noticeColours = 13;  // the row that lists them
    const Value& code = table("fight_sundry")[noticeColours][static_cast<int>(colour)];
    return code.isNull() ? text : colored(code.s(), text);
}

std::string centerGong(std::string text) {
    text = replaceAll(std::move(text), "@ti", "");
    size_t invitation = text.find("立即前往：");  // "go there now:", followed by a link
    // The cut also drops the end of the markup, so the font tag is closed again.
    if (invitation != text.npos) return text.substr(0, invitation) + "</font>";
    auto links = TaskUtil::getOpenVo(text);
    // Erasing from the last link backwards keeps the positions of the earlier ones valid.
    for (auto link = links.rbegin(); link != links.rend(); ++link) text.erase(link->at, link->size);
    return text;
}
