#include "screens/panels/RankedPlace.h"

#include "screens/panels/RankItem.h"
#include "screens/texts.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/List.h"
#include "velm/OfferRow.h"

void RankItem::dataSource(const Row& row) {
    constexpr int32_t medals = 3;
    setAwaditem(awards_, row.place.items, row.place.counts);
    showIf(row.index < medals, medalClip);
    showIf(row.index >= medals, placeLabel);
    medalClip.index(std::min(row.index, medals - 1));
    placeLabel.text(std::to_string(row.index + 1));
    nameLabel.text(row.place.name.empty() ? language(Texts::unranked) : row.place.name);
}

namespace {

// The record of a place in a ranking, as scripts write it. If the player's amount `money` is below the minimum `mondi`,
// the place is shown without his name.
struct GivenPlace {
    Value data;
    int32_t index = 0;
    std::string rname;
    double money = 0, mondi = 0;

    operator RankItem::Row() const {
        return {{data["award_items"], data["award_num"], money < mondi ? "" : rname}, index};
    }
};
const OfferRow<RankItem, GivenPlace> rankRow;

}  // namespace

std::string placeText(int64_t place) { return place > 0 ? std::to_string(place) : language(Texts::unranked); }

void showPlaces(List& list, const std::vector<RankedPlace>& places) {
    std::vector<RankItem::Row> rows;
    for (const RankedPlace& place : places) rows.push_back({place, static_cast<int32_t>(rows.size())});
    list.array<RankItem>(std::move(rows));
}
