#include "config/GlobalConfig.h"
#include "features/mall/auction/events.h"
#include "features/mall/auction/messages.h"
#include "features/mall/auction/rows.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "paimaihang_huojia_itemUI.h"
#include "paimaihang_huojiaUI.h"
#include "screens/Watcher.h"
#include "screens/widgets/events.h"
#include "velm/OfferRow.h"

namespace {

const Refusal shelf(Never, {listOwnOffers});

// How long one waits before he cries out something again, and how good it must be.
int32_t cryPause() { return table("fight_sundry")[16][0].i(300); }
int32_t cryColor() { return table("fight_sundry")[16][1].i(4); }

struct PaiMaiCellList : ListedRow<paimaihang_huojia_itemUI> {
    const std::string label = btn_yh.label();
    double cryAgain = 0;  // by the frame clock

    PaiMaiCellList() {
        click(btn_xj, [this] { SendEvent(Events::S_buyPro, shown.offer.item.seq, shown.offer.item.counts, 1); });
        click(btn_yh, [this] {
            cryAgain = CacheTimer::GetTimer() + cryPause() * 1000.0;
            Send(cryOutOffer, shown.offer.item.cid);
            tick();
        });
    }
    void dataSource(const Listed& listed) {
        cryAgain = CacheTimer::GetTimer() + GlobalConfig::daojishi(listed.offer.yaoheTime) * 1000.0;
        ListedRow::dataSource(listed);
    }
    void tick() override {
        ListedRow::tick();
        auto wait = static_cast<int32_t>((cryAgain - CacheTimer::GetTimer()) / 1000);
        btn_yh.label(wait > 0 ? DateUtil::getPeriodTimes4(wait) : label);
        btn_yh.disabled(wait > 0 || !shown.item || shown.item->color < cryColor());
    }
};

// What the player sells himself.
struct NewPaimaihangHuoJiaView : paimaihang_huojiaUI {
    BaseControl server_;

    NewPaimaihangHuoJiaView() {
        server_.reply(listOwnOffers, *this, &NewPaimaihangHuoJiaView::returnData);
        server_.reply(buyFromAuction, *this, &NewPaimaihangHuoJiaView::sendList);
        server_.refused(buyFromAuction, *this, [this] { sendList(); });
        auto earned = [] { return std::pair(myself().gift, MoneyUtil::haveMoenyNum(MoneyUtil::Yuanbao)); };
        follow(*this, earned).tell([this](const auto&) { ask(); });  // somebody may have bought it
        follow(*this, [this] { return std::ranges::count_if(offers_, &Listed::isOver); }).tell([this](auto over) {
            if (over) ask();
        });
    }
    void dataSource(const Value&) override { ask(); }
    void ask() { doOnce(50, &NewPaimaihangHuoJiaView::sendList); }  // once for all that has changed
    void sendList() { SendEvent(Events::s_paimaimy); }
    void returnData(const ListingPage<true>& page) {
        offers_.clear();
        for (const auto& listing : page.listings) offers_.emplace_back(listing);
        lab_wu.visible(offers_.empty());
        list_goumai.array<PaiMaiCellList>(offers_);
    }

private:
    std::vector<Listed> offers_;
};

const Registered<NewPaimaihangHuoJiaView> newPaimaihangHuoJiaView;
const OfferRow<PaiMaiCellList, ToldOffer> ownRow;

}  // namespace
