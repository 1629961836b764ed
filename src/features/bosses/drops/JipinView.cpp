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

// Says who has got which item from which boss. The item is a link.
std::string lineOf(const RareDrop& drop) {
    constexpr int32_t lineText = 703;
    Html item = href("[" + table("item")[drop._itemId].s("name") + "]", "pro," + std::to_string(drop._itemId));
    std::string time = DateUtil::getTimeFormat2(drop._timer * int64_t{1000});
    std::string scene = table("scene")[drop._mapId].s("name"), boss = table("robot")[drop._mostId].s("name");
    return fillIn(table("language_client")[lineText].s("str"),
                  {time, Html(drop._roleName).markup, scene, boss, item.markup});
}

// A line about a rare item. A tap anywhere on it shows the item.
struct JipinListItem : yongzhezhilu_diaoluo_listUI {
    int32_t item = 0;
    JipinListItem() {
        click(*this, [this] {
            if (item) Hooks::showTips(MoreUtil::getVobycid(item), false, {});
        });
    }
    void dataSource(const RareDrop& drop) { show(lineOf(drop)); }
    // Fills the row from a record that a script has put into its list.
    void dataSource(const Value& record) override {
        yongzhezhilu_diaoluo_listUI::dataSource(record);
        show(record.s("str"));
    }
    // The id of the item is read from the link in the line.
    void show(const std::string& line) {
        constexpr std::string_view linkToItem = "event:pro,";
        size_t link = line.rfind(linkToItem);
        item = link == line.npos ? 0 : std::atoi(line.c_str() + link + linkToItem.size());
        dropLabel.text(line);
    }
};

// The page with the rare items that players have got from bosses, the newest first.
class JipinView : public yongzhezhilu_diaoluoUI {
public:
    JipinView() {
        addEvent(Events::r_jipindiaoluo, [this](const std::vector<RareDrop>& drops) {
            drops_ = drops;
            sortBy(drops_, [](const RareDrop& drop) { return -drop._timer; });
            pages_.setData(static_cast<int>(drops_.size()));
            pages_.setIndex(std::min(pages_.index(), pages_.maxIndex()));
        });
    }
    void startOver() override { pages_.setIndex(1); }
    void addedToStage() override { SendEvent(Events::s_jipindiaoluo); }

private:
    std::vector<RareDrop> drops_;
    PageUIControl pages_{previousButton, nextButton, pageLabel, 10,
                         then([this](int) { dropsList.array<JipinListItem>(pages_.getcurrArr(drops_)); })};
};

const Registered<JipinView> jipinView;
const OfferMember checkSeverStr("checkSeverStr", [](JipinView&, const RareDrop& drop) { return lineOf(drop); });

}  // namespace
