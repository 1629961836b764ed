#include "features/bosses/drops/events.h"
#include "features/bosses/hub/events.h"
#include "features/bosses/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "screens/hooks.h"
#include "screens/widgets/PageUIControl.h"
#include "script/Offer.h"
#include "yongzhezhilu_diaoluo_listUI.h"
#include "yongzhezhilu_diaoluoUI.h"

namespace {

std::string lineOf(const RareDrop& drop) {
    Html item = href("[" + table("item")[drop._itemId].s("name") + "]", "pro," + std::to_string(drop._itemId));
    return fillIn(table("language_client")[703].s("str"),
                  {DateUtil::getTimeFormat2(drop._timer * int64_t{1000}), Html(drop._roleName).markup,
                   table("scene")[drop._mapId].s("name"), table("robot")[drop._mostId].s("name"), item.markup});
}

// A tap anywhere on the line shows the item that it names.
struct JipinListItem : yongzhezhilu_diaoluo_listUI {
    int32_t item = 0;
    JipinListItem() {
        click(*this, [this] {
            if (item) Hooks::showTips(MoreUtil::getVobycid(item), false, {});
        });
    }
    void dataSource(const RareDrop& drop) { tell(lineOf(drop)); }
    void dataSource(const Value& told) override {  // a script's line
        yongzhezhilu_diaoluo_listUI::dataSource(told);
        tell(told.s("str"));
    }
    void tell(const std::string& line) {
        constexpr std::string_view link = "event:pro,";
        size_t at = line.rfind(link);
        item = at == line.npos ? 0 : std::atoi(line.c_str() + at + link.size());
        lab_zhiwei.text(line);
    }
};

// What is seldom found at bosses, and who found it.
class JipinView : public yongzhezhilu_diaoluoUI {
public:
    JipinView() {
        addEvent(Events::r_jipindiaoluo, [this](const std::vector<RareDrop>& drops) {
            all_ = drops;
            sortBy(all_, [](const RareDrop& drop) { return -drop._timer; });
            pages_.setData(static_cast<int>(all_.size()));
            pages_.setIndex(std::min(pages_.index(), pages_.maxIndex()));
        });
    }
    void startOver() override { pages_.setIndex(1); }
    void addedToStage() override { SendEvent(Events::s_jipindiaoluo); }

private:
    std::vector<RareDrop> all_;
    PageUIControl pages_{but_left, but_right, lab_yeshu, 10,
                         then([this](int) { list_chengyuan.array<JipinListItem>(pages_.getcurrArr(all_)); })};
};

const Registered<JipinView> jipinView;
const OfferMember checkSeverStr("checkSeverStr", [](JipinView&, const RareDrop& drop) { return lineOf(drop); });

}  // namespace
