#include "base/text.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "screens/panels/rules.h"
#include "screens/widgets/TaskUtil.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "xinneirong_listUI.h"
#include "xinneirongUI.h"

namespace {

// New content of the game: its picture, a line about it, and a link that leads there. Scripts know these names.
struct NewContent {
    std::string img, desc, strs;
};

// The new content of today, from the table "new_title". Each row is shown for some days after the opening of the
// server, or after its merging with another one. A column can have several texts, separated by "|".
std::vector<NewContent> ListdataArr() {
    constexpr int32_t daysSinceMerge = 2;
    std::vector<NewContent> contents;
    for (const Value::Field& field : table("new_title").fields()) {
        const Value &row = field.value, &days = row["time"];
        int32_t today = row.i("type") == daysSinceMerge ? DateUtil::hfDayNum() : DateUtil::kfDayNum() + 1;
        int32_t firstDay = days[0].i(), lastDay = days[1].i();
        if (today < firstDay || today > lastDay) continue;
        // The names of the columns are misleading: "desc" has the pictures and "path" the descriptions.
        std::string pictureColumn = row.s("desc"), textColumn = row.s("path"), linkColumn = row.s("tiaozhuan");
        auto pictures = split(pictureColumn, '|'), texts = split(textColumn, '|'), links = split(linkColumn, '|');
        auto partAt = [](const auto& parts, size_t i) { return i < parts.size() ? std::string(parts[i]) : ""; };
        for (size_t i = 0; i < pictures.size(); ++i)
            contents.push_back({std::string(pictures[i]), partAt(texts, i), partAt(links, i)});
    }
    return contents;
}

struct ZongLanItem : xinneirong_listUI {
    std::string link;
    ZongLanItem() {
        click(goThereButton, [this] { TaskUtil::exeStr(link); });
    }
    void dataSource(const NewContent& content) {
        pictureImage.skin(content.img);
        descriptionLabel.text(content.desc);
        link = content.strs;
    }
};

// The window that lists the new content of today.
struct GongNengZongLanView : xinneirongUI {
    void opened() override { contentList.array<ZongLanItem>(ListdataArr()); }
};
const Registered<GongNengZongLanView> gongnengzonglan("gongnengzonglan");
const Running button("gongnengzonglan", [] { return !ListdataArr().empty(); });
const OfferRow<ZongLanItem, NewContent> contentRow;
const Offer<ListdataArr> newContent("ZongLanMassege");  // for scripts

}  // namespace
