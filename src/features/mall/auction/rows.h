#pragma once
#include "base/clock.h"
#include "features/mall/auction/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "screens/widgets/Basebox.h"
#include "velm/RowKey.h"

// An offer as a script passes it to the rows of the lists: `new PaiVo()`.
struct ScriptOffer {
    int32_t Moeny = 0, timer = 0;
    std::string name;
    int32_t yaoheTime = 0;
    std::shared_ptr<const PropsVO> provo;
    int32_t id = 0, moneytype = 0;
};

// The currency in which this kind of item is sold.
inline int32_t currencyOf(int32_t cid) {
    constexpr int32_t usual = 4;
    return table("item")[cid].i("type_money", usual);
}

// An offer in a list of the auction house, with the time when it ends.
struct Listed {
    PaiVo offer;
    std::shared_ptr<const PropsVO> item;  // null until the page with this row has come
    double ends = 0;                      // in milliseconds of CacheTimer

    Listed() = default;
    explicit Listed(const PaiVo& offer) : offer(offer), ends(CacheTimer::GetTimer() + offer.timer * 1000.0) {
        auto shown = offer.item.make();
        if (shown && shown->id < offerSlots) shown->id = 0;  // otherwise it would look like an item of the player
        item = shown;
    }
    Listed(const ScriptOffer& record)
        : offer{record.Moeny, record.timer, record.name, record.yaoheTime, {.seq = record.id}},
          item(record.provo),
          ends(CacheTimer::GetTimer() + record.timer * 1000.0) {
        if (item) {
            offer.item.cid = item->cid;
            offer.item.counts = static_cast<int32_t>(item->counts);
        }
    }
    ScriptOffer make() const {
        return {
            offer.Moeny, left(), offer.name, offer.yaoheTime, item, offer.item.seq, item ? currencyOf(item->cid) : 0};
    }
    RowKey key() const { return item ? RowKey({offer.item.seq, item->cid}) : RowKey(); }
    bool isOver() const { return ends <= CacheTimer::GetTimer(); }
    int32_t left() const { return static_cast<int32_t>(std::max(0.0, (ends - CacheTimer::GetTimer()) / 1000)); }
};

// The base class of the rows for the player's own offers in the auction and for the offers of other players. It shows
// the item, its price, and the time that is left.
template <class Layout> struct ListedRow : Layout {
    Listed shown;
    Basebox& slot = this->template add<Basebox>("");

    ListedRow() {
        slot.setSize(60, 60);
        slot.isShowTipsBut = false;  // the tip has no buttons, because the item isn't in a slot of the player
        slot.setPosition(this->itemImage.x(), this->itemImage.y());
        this->doLoop(1000, &ListedRow::tick);
    }
    void dataSource(const Listed& listed) {
        shown = listed;
        slot.data(listed.item);
        bool hasItem = listed.item != nullptr;
        showIf(hasItem, this->itemLabel, this->priceLabel, this->timeLabel, this->currencyClip);
        if (!hasItem) return;
        this->itemLabel.text(listed.item->name);
        this->priceLabel.text(std::to_string(listed.offer.Moeny));
        this->currencyClip.index(currencyOf(listed.item->cid) - 1);
        tick();
    }
    virtual void tick() { this->timeLabel.text(DateUtil::getPeriodTimes(shown.left())); }
};
