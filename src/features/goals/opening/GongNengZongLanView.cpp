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

struct NewContent {
    std::string img, desc, strs;  // its picture, a line about it, and the way there
};

// What the game has more of today. A row may have several, side by side in its columns.
std::vector<NewContent> ListdataArr() {
    constexpr int32_t sinceMerge = 2;
    std::vector<NewContent> all;
    for (const Value::Field& field : table("new_title").fields()) {
        const Value& row = field.value;
        int32_t day = row.i("type") == sinceMerge ? DateUtil::hfDayNum() : DateUtil::kfDayNum() + 1;
        if (day < row["time"][0].i() || day > row["time"][1].i()) continue;
        std::string columns[] = {row.s("desc"), row.s("path"), row.s("tiaozhuan")};
        auto pictures = split(columns[0], '|'), lines = split(columns[1], '|'), ways = split(columns[2], '|');
        auto part = [](const auto& parts, size_t i) { return i < parts.size() ? std::string(parts[i]) : ""; };
        for (size_t i = 0; i < pictures.size(); ++i)
            all.push_back({std::string(pictures[i]), part(lines, i), part(ways, i)});
    }
    return all;
}

struct ZongLanItem : xinneirong_listUI {
    std::string way;
    ZongLanItem() {
        click(but_qw, [this] { TaskUtil::exeStr(way); });
    }
    void dataSource(const NewContent& shown) {
        img_nr.skin(shown.img);
        lab_nr.text(shown.desc);
        way = shown.strs;
    }
};

struct GongNengZongLanView : xinneirongUI {
    void opened() override { list_nr.array<ZongLanItem>(ListdataArr()); }
};
const Registered<GongNengZongLanView> gongnengzonglan("gongnengzonglan");
const Running button("gongnengzonglan", [] { return !ListdataArr().empty(); });
const OfferRow<ZongLanItem, NewContent> contentRow;
const Offer<ListdataArr> newContent("ZongLanMassege");  // for scripts

}  // namespace
