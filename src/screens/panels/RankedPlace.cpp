#include "screens/panels/RankedPlace.h"

#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "tehui_chongzhipaiming_listUI.h"
#include "velm/List.h"

namespace {

struct Row {
    RankedPlace place;
    int32_t index;
};

class RankItem : public tehui_chongzhipaiming_listUI {
public:
    void dataSource(const Row& row) {
        constexpr int32_t medals = 3;
        setAwaditem(awards_, row.place.items, row.place.counts);
        showIf(row.index < medals, clip_huangguan), showIf(row.index >= medals, lab_mingci);
        clip_huangguan.index(std::min(row.index, medals - 1));
        lab_mingci.text(std::to_string(row.index + 1));
        lab_name.text(row.place.name.empty() ? language(Texts::unranked) : row.place.name);
    }

private:
    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(jiangli, 6, 1, SlotLook{.offx = 8});
};

}  // namespace

std::string placeText(int64_t place) { return place > 0 ? std::to_string(place) : language(Texts::unranked); }

void showPlaces(List& list, const std::vector<RankedPlace>& places) {
    std::vector<Row> rows;
    for (const RankedPlace& place : places) rows.push_back({place, static_cast<int32_t>(rows.size())});
    list.array<RankItem>(std::move(rows));
}
