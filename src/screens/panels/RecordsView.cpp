/*
 * Fills the list with one row per line, or shows `wujilu` if there are none.
 */
#include "screens/panels/RecordsView.h"

#include "jilu_listUI.h"

namespace {

struct RecordLine : jilu_listUI {
    void dataSource(const std::string& line) { var_need.text(line); }
};

}  // namespace

void RecordsView::setData(const std::vector<std::string>& lines) {
    list.array<RecordLine>(lines);
    showIf(lines.empty(), wujilu);
    show();
}
