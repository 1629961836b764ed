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

struct PaiMingList : tongtianta_paiming_listUI {
    void dataSource(const Value& told) override {
        tongtianta_paiming_listUI::dataSource(told);
        dataSource(Ranked{.index = told.i("index"), .name = told.s("name"), .value = told.i("value")});
    }
    void dataSource(const Ranked& row) {
        bool isKnown = row.index > 0, hasMedal = isKnown && row.index < 4;
        showIf(hasMedal, clip_paihangbang);
        showIf(isKnown && !hasMedal, lab_num);
        if (hasMedal) clip_paihangbang.index(row.index - 1);
        lab_num.text(std::to_string(row.index));
        lab_name.text(row.name);
        lab_manname.text(isKnown ? floorText(row.value) : "");
    }
};

// Who has climbed how high, page by page.
class TongTianPaiming : public tongtianta_paimingUI {
public:
    TongTianPaiming() {
        click(but_guanbi, [this] { removeSelf(); });
        addEvent(Events::tongtiantalist, [this](const std::vector<Ranked>& rows, int32_t total,
                                                const RankingRequest& asked) { climbers_.came(asked, rows, total); });
        addEvent(Events::tongtiantamyvo, [this](const OwnRank& own) {
            lab_name.text(placeText(own.index));
            lab_manname.text(floorText(own.value));
        });
    }
    void addedToStage() override {
        climbers_.begin({rankingType});
        SendEvent(Events::s_myindex, rankingType, 0);
    }

private:
    PagedList<PaiMingList, Ranked, RankingRequest> climbers_{
        list, then([](const RankingRequest& query) { SendEvent(Events::s_paihanglist, query); })};
};

const Registered<TongTianPaiming> tongTianPaiming;

}  // namespace
