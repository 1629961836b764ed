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

// The player can announce an offer in the chat (吆喝). announcePause() is the time in seconds before he can do it
// again, and announcedQuality() the lowest quality of such an item.
const Value& announceRules() {
    constexpr int32_t row = 16;
    return table("fight_sundry")[row];
}
int32_t announcePause() { return announceRules()[0].i(300); }
int32_t announcedQuality() { return announceRules()[1].i(4); }

// The row of an own offer, with buttons to announce it and to take it back.
struct PaiMaiCellList : ListedRow<paimaihang_huojia_itemUI> {
    const std::string usualLabel = announceButton.label();
    double pauseEnds = 0;  // when the player can announce the offer again, in milliseconds of CacheTimer

    PaiMaiCellList() {
        click(takeBackButton, [this] {
            const ItemRecord& item = shown.offer.item;
            SendEvent(Events::S_buyPro, item.seq, item.counts, int32_t{AuctionDeal::TakesBack});
        });
        click(announceButton, [this] {
            pauseEnds = CacheTimer::GetTimer() + announcePause() * 1000.0;
            Send(cryOutOffer, shown.offer.item.cid);
            tick();
        });
    }
    void dataSource(const Listed& listed) {
        pauseEnds = CacheTimer::GetTimer() + GlobalConfig::daojishi(listed.offer.yaoheTime) * 1000.0;
        ListedRow::dataSource(listed);
    }
    void tick() override {
        ListedRow::tick();
        auto secondsLeft = static_cast<int32_t>((pauseEnds - CacheTimer::GetTimer()) / 1000);
        bool isPause = secondsLeft > 0;
        announceButton.label(isPause ? DateUtil::getPeriodTimes4(secondsLeft) : usualLabel);
        announceButton.disabled(isPause || !shown.item || shown.item->color < announcedQuality());
    }
};

// The page with the player's own offers (货架).
struct NewPaimaihangHuoJiaView : paimaihang_huojiaUI {
    BaseControl server_;

    NewPaimaihangHuoJiaView() {
        server_.reply(listOwnOffers, *this, &NewPaimaihangHuoJiaView::listCame);
        server_.reply(buyFromAuction, *this, &NewPaimaihangHuoJiaView::sendList);
        server_.refused(buyFromAuction, *this, [this] { sendList(); });
        // The list is requested again when the player's money changes, because somebody may have bought one of his
        // items, and when the time of an offer is over, because the server then removes it.
        auto money = [] { return std::pair(myself().gift, MoneyUtil::haveMoenyNum(MoneyUtil::Yuanbao)); };
        follow(*this, money).tell([this](const auto&) { ask(); });
        auto countEnded = [this] { return std::ranges::count_if(offers_, &Listed::isOver); };
        follow(*this, countEnded).tell([this](auto count) {
            if (count) ask();
        });
    }
    void dataSource(const Value&) override { ask(); }
    void ask() { doOnce(50, &NewPaimaihangHuoJiaView::sendList); }  // only one request for several changes
    void sendList() { SendEvent(Events::s_paimaimy); }
    void listCame(const ListingPage<true>& page) {
        offers_.clear();
        for (const auto& listing : page.listings) offers_.emplace_back(listing);
        nothingImage.visible(offers_.empty());
        offerList.array<PaiMaiCellList>(offers_);
    }

private:
    std::vector<Listed> offers_;
};

const Registered<NewPaimaihangHuoJiaView> newPaimaihangHuoJiaView;
const OfferRow<PaiMaiCellList, ScriptOffer> ownRow;

}  // namespace
