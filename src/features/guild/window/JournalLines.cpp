#include "features/guild/window/JournalLines.h"

#include "base/HtmlUtil.h"
#include "gamedata/DateUtil.h"
#include "hanghui_itemjiluUI.h"

void JournalLines::show(const std::vector<GuildLine>& lines) {
    removeAllChild();
    for (const GuildLine& line : lines) {
        auto& row = add<hanghui_itemjiluUI>();
        Label& label = row.lab_1;
        label.width(lineWidth_);
        std::string time = DateUtil::getTimeFormat3(int64_t{line.time} * 1000);
        label.text(colored("#B8A085", time) + Html::of("&nbsp;" + line.desc));
        label.height(label.textHeight());
        row.setSize(lineWidth_, label.height());
    }
}
