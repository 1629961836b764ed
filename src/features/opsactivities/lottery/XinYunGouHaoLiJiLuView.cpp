#include "features/opsactivities/lottery/XinYunGouHaoLiJiLuView.h"

#include "yungouhaoli_jili_listUI.h"

namespace {

struct YunGouHaoLiListItem : yungouhaoli_jili_listUI {
    void dataSource(const std::string& line) { var_need.text(line); }
};

}  // namespace

void XinYunGouHaoLiJiLuView::setData(const std::string& title, const std::vector<std::string>& lines) {
    biaoti.text(title);
    list_jilu.array<YunGouHaoLiListItem>(lines);
    show();
}
