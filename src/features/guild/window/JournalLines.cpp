/*
 * Rebuilds the journal's rows on every call, giving each row the measured height of its text.
 */
#include "features/guild/window/JournalLines.h"

#include "base/HtmlUtil.h"
#include "gamedata/DateUtil.h"
#include "hanghui_itemjiluUI.h"
#include "velm/OfferRow.h"

namespace {

struct HjiluItem : hanghui_itemjiluUI {
    double lineWidth = 610;

    void dataSource(const GuildLine& line) {
        lineLabel.width(lineWidth);
        // Widened before multiplying, because present-day seconds times 1000 exceed 32 bits.
        std::string time = DateUtil::getTimeFormat3(int64_t{line.time} * 1000);
        lineLabel.text(colored("#B8A085", time) + Html::of("&nbsp;" + line.desc));
        // Measured only after width and text are set, since it depends on both.
        lineLabel.height(lineLabel.textHeight());
        setSize(lineWidth, lineLabel.height());
    }
};

const OfferRow<HjiluItem, GuildLine> lineRow;

}  // namespace

void JournalLines::show(const std::vector<GuildLine>& lines) {
    removeAllChild();
    for (const GuildLine& line : lines) {
        auto row = makeObject<HjiluItem>();
        // Must precede dataSource, which would otherwise lay the row out 610 wide.
        row->lineWidth = lineWidth_;
        row->dataSource(line);
        addChild(row);
    }
}
