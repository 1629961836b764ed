#include "features/opsactivities/lottery/XinYunGouHaoLiJiLuView.h"

#include "screens/texts.h"
#include "yungouhaoli_jili_listUI.h"

namespace {

struct YunGouHaoLiListItem : yungouhaoli_jili_listUI {
    void dataSource(const std::string& line) { var_need.text(line); }
    void dataSource(const Value& record) override {  // in a list of a script
        dataSource(XinYunGouHaoLiJiLuView::lineOf(record.s("name"), record.s("str")));
    }
};

}  // namespace

std::string XinYunGouHaoLiJiLuView::lineOf(const std::string& name, const std::string& what) {
    constexpr int32_t record = 215439;
    return language(record, name, what);
}

void XinYunGouHaoLiJiLuView::setData(const std::string& title, const std::vector<std::string>& lines) {
    biaoti.text(title);
    list_jilu.array<YunGouHaoLiListItem>(lines);
    show();
}
