#include "features/guild/window/JournalLines.h"

#include "base/HtmlUtil.h"
#include "gamedata/DateUtil.h"
#include "velm/UILabel.h"

void JournalLines::show(const std::vector<GuildLine>& lines) {
    removeAllChild();
    for (const GuildLine& line : lines) {
        auto& label = add<UILabel>();
        label.isHtml(true), label.wordWrap(true);
        label.size(20), label.color(0xE5E1C3), label.width(lineWidth_);
        std::string time = DateUtil::getTimeFormat3(int64_t{line.time} * 1000);
        label.text(colored("#B8A085", time) + Html::of("&nbsp;" + line.desc));
        label.height(label.textHeight());
    }
}
