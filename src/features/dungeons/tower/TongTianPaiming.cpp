#include "features/dungeons/tower/events.h"
#include "features/social/rankings/events.h"
#include "features/social/rankings/messages.h"
#include "screens/panels/RankedPlace.h"
#include "screens/widgets/PagedList.h"
#include "tongtianta_paiming_listUI.h"
#include "tongtianta_paimingUI.h"

namespace {

constexpr int rankingType = 5;

std::string floorText(int32_t floor) { return "第" + std::to_string(floor) + "层"; }

// A player in the ranking of the tower. The first three have a medal instead of a number.
struct PaiMingList : tongtianta_paiming_listUI {
    // Fills the row from a record that a script has put into its list.
    void dataSource(const Value& record) override {
        tongtianta_paiming_listUI::dataSource(record);
        dataSource(Ranked{.index = record.i("index"), .name = record.s("name"), .value = record.i("value")});
    }
    void dataSource(const Ranked& row) {
        constexpr int32_t medals = 3;
        bool hasArrived = row.index > 0;  // until the server has sent the row it is empty
        bool hasMedal = hasArrived && row.index <= medals;
        showIf(hasMedal, medalClip);
        showIf(hasArrived && !hasMedal, placeLabel);
        if (hasMedal) medalClip.index(row.index - 1);
        placeLabel.text(std::to_string(row.index));
        nameLabel.text(row.name);
        floorLabel.text(hasArrived ? floorText(row.value) : "");
    }
};

// The page with the ranking of the tower, and with the player's own place.
class TongTianPaiming : public tongtianta_paimingUI {
public:
    TongTianPaiming() {
        click(closeButton, [this] { removeSelf(); });
        addEvent(Events::tongtiantalist, [this](const std::vector<Ranked>& rows, int32_t total,
                                                const RankingRequest& asked) { climbers_.came(asked, rows, total); });
        addEvent(Events::tongtiantamyvo, [this](const OwnRank& own) {
            ownPlaceLabel.text(placeText(own.index));
            ownFloorLabel.text(floorText(own.value));
        });
    }
    void addedToStage() override {
        climbers_.begin({rankingType});
        SendEvent(Events::s_myindex, rankingType, 0);
    }

private:
    PagedList<PaiMingList, Ranked, RankingRequest> climbers_{
        rankingList, then([](const RankingRequest& query) { SendEvent(Events::s_paihanglist, query); })};
};

const Registered<TongTianPaiming> tongTianPaiming;

}  // namespace
