/*
 * Fills the record window with one row per line of text. C++ callers pass finished lines, while
 * script records get theirs from lineOf().
 */
#include "features/opsactivities/lottery/XinYunGouHaoLiJiLuView.h"

#include "screens/texts.h"
#include "yungouhaoli_jili_listUI.h"

namespace {

struct YunGouHaoLiListItem : yungouhaoli_jili_listUI {
    void dataSource(const std::string& line) { recordLabel.text(line); }
    void dataSource(const Value& record) override {  // called when a script's list has this record
        dataSource(XinYunGouHaoLiJiLuView::lineOf(record.s("name"), record.s("str")));
    }
};

}  // namespace

// The order of the arguments matters: `name` fills the text's first place, `what` the second.
std::string XinYunGouHaoLiJiLuView::lineOf(const std::string& name, const std::string& what) {
    constexpr int32_t recordText = 215439;
    return language(recordText, name, what);
}

// The rows show `lines` unchanged, so callers format them first.
void XinYunGouHaoLiJiLuView::setData(const std::string& title, const std::vector<std::string>& lines) {
    titleLabel.text(title);
    recordList.array<YunGouHaoLiListItem>(lines);
    show();
}
