#include "features/bosses/drops/events.h"
#include "features/bosses/hub/events.h"
#include "features/bosses/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "screens/hooks.h"
#include "yongzhezhilu_diaoluo_listUI.h"
#include "yongzhezhilu_diaoluoUI.h"

namespace {

constexpr int MaxNum = 10;  // lines of a page

struct JipinListItem : yongzhezhilu_diaoluo_listUI {
    RareDrop drop{};
    JipinListItem() {
        click(*this, [this] { Hooks::showTips(MoreUtil::getVobycid(drop.itemId), false, {}); });
    }
    void dataSource(const RareDrop& shown) {
        drop = shown;
        Html item = colored("#FF0000", "[" + table("item")[drop.itemId].s("name") + "]");
        lab_zhiwei.text(
            fillIn(table("language_client")[703].s("str"),
                   {DateUtil::getTimeFormat2(drop.timer * int64_t{1000}), Html(drop.roleName).markup,
                    table("scene")[drop.mapId].s("name"), table("robot")[drop.mostId].s("name"), item.markup}));
    }
};

// What is seldom found at bosses, and who found it.
class JipinView : public yongzhezhilu_diaoluoUI {
public:
    JipinView() {
        click(but_left, [this] { showPage(papeIndex_ - 1); });
        click(but_right, [this] { showPage(papeIndex_ + 1); });
        addEvent(Events::r_jipindiaoluo, [this](const std::vector<RareDrop>& drops) {
            all_ = drops;
            sortBy(all_, [](const RareDrop& drop) { return -drop.timer; });
            showPage(1);
        });
    }
    void addedToStage() override { SendEvent(Events::s_jipindiaoluo); }

private:
    void showPage(int page) {
        int pages = std::max((static_cast<int>(all_.size()) + MaxNum - 1) / MaxNum, 1);
        if (page < 1 || page > pages) return;
        papeIndex_ = page;
        lab_yeshu.text(std::to_string(page) + "/" + std::to_string(pages));
        auto first = all_.begin() + (page - 1) * MaxNum;
        list_chengyuan.array<JipinListItem>(
            std::vector(first, first + std::min<std::ptrdiff_t>(all_.end() - first, MaxNum)));
    }

    std::vector<RareDrop> all_;
    int papeIndex_ = 1;
};

const Registered<JipinView> jipinView;

}  // namespace
