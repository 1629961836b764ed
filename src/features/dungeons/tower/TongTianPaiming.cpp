#include "features/dungeons/tower/events.h"
#include "features/social/rankings/events.h"
#include "features/social/rankings/messages.h"
#include "gamedata/ErrorUtil.h"
#include "screens/screen.h"
#include "tongtianta_paiming_listUI.h"
#include "tongtianta_paimingUI.h"

namespace {

constexpr int rankingType = 5, pageLength = 8, unranked = 10138;

std::string floorText(int32_t floor) { return "第" + std::to_string(floor) + "层"; }

struct PaiMingList : tongtianta_paiming_listUI {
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
        list.setScrollHandler(then([this](int page) { ask(page + 1); }));
        click(but_guanbi, [this] { removeSelf(); });
        addEvent(Events::tongtiantalist, &TongTianPaiming::setData);
        addEvent(Events::tongtiantamyvo, [this](const OwnRank& own) {
            lab_name.text(own.index > 0 ? std::to_string(own.index) : language(unranked));
            lab_manname.text(floorText(own.value));
        });
    }
    void addedToStage() override {
        tongtianta_paimingUI::addedToStage();
        list.scrollIndex = 0;
        list.scrollTo(0);
        ask(1);
    }

private:
    void ask(int page) {
        page_ = page;
        SendEvent(Events::s_paihanglist, rankingType, 0, (page - 1) * pageLength + 1, page * pageLength);
        SendEvent(Events::s_myindex, rankingType, 0);
    }
    void setData(const std::vector<Ranked>& rows, int32_t total) {
        all_.resize(static_cast<size_t>(std::clamp(total, 0, 1000)));
        auto first = static_cast<size_t>((page_ - 1) * pageLength);
        if (total > 0 && first >= all_.size()) return;
        for (size_t i = 0; i < std::min<size_t>(rows.size(), pageLength) && first + i < all_.size(); ++i)
            all_[first + i] = rows[i];
        list.array<PaiMingList>(all_);
    }

    std::vector<Ranked> all_;
    int page_ = 1;
};

const Registered<TongTianPaiming> tongTianPaiming;

}  // namespace
