#pragma once
#include "base/clock.h"
#include "features/mall/auction/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "screens/widgets/Basebox.h"
#include "velm/RowKey.h"

// An offer as scripts have it, who read the messages by themselves: new PaiVo().
struct ToldOffer {
    int32_t Moeny = 0, timer = 0;
    std::string name;
    int32_t yaoheTime = 0;
    std::shared_ptr<const PropsVO> provo;
    int32_t id = 0, moneytype = 0;
};

inline int32_t currencyOf(int32_t cid) { return table("item")[cid].i("type_money", 4); }

// What a row of the auction house shows, until its time is over.
struct Listed {
    PaiVo offer;
    std::shared_ptr<const PropsVO> item;  // nothing in a row whose page hasn't come yet
    double ends = 0;                      // by the frame clock

    Listed() = default;
    explicit Listed(const PaiVo& offer) : offer(offer), ends(CacheTimer::GetTimer() + offer.timer * 1000.0) {
        auto shown = offer.item.make();
        if (shown && shown->id < offerSlots) shown->id = 0;  // or it would pass for what he has there himself
        item = shown;
    }
    Listed(const ToldOffer& told)
        : offer{told.Moeny, told.timer, told.name, told.yaoheTime, {.seq = told.id}},
          item(told.provo),
          ends(CacheTimer::GetTimer() + told.timer * 1000.0) {
        if (item) {
            offer.item.cid = item->cid;
            offer.item.counts = static_cast<int32_t>(item->counts);
        }
    }
    ToldOffer make() const {
        return {
            offer.Moeny, left(), offer.name, offer.yaoheTime, item, offer.item.seq, item ? currencyOf(item->cid) : 0};
    }
    RowKey key() const { return item ? RowKey({offer.item.seq, item->cid}) : RowKey(); }
    bool isOver() const { return ends <= CacheTimer::GetTimer(); }
    int32_t left() const { return static_cast<int32_t>(std::max(0.0, (ends - CacheTimer::GetTimer()) / 1000)); }
};

// The parts that both kinds of rows have.
template <class Layout> struct ListedRow : Layout {
    Listed shown;
    Basebox& slot = this->template add<Basebox>("");

    ListedRow() {
        slot.setSize(60, 60);
        slot.isShowTipsBut = false;  // its number is the listing's, and stands for no slot of the player
        slot.setPosition(this->img_wp.x(), this->img_wp.y());
        this->doLoop(1000, &ListedRow::tick);
    }
    void dataSource(const Listed& listed) {
        shown = listed;
        slot.data(listed.item);
        bool isThere = listed.item != nullptr;
        showIf(isThere, this->lab_wpname, this->lab_yuanbao, this->time, this->clip_qianbi1);
        if (!isThere) return;
        this->lab_wpname.text(listed.item->name);
        this->lab_yuanbao.text(std::to_string(listed.offer.Moeny));
        this->clip_qianbi1.index(currencyOf(listed.item->cid) - 1);
        tick();
    }
    virtual void tick() { this->time.text(DateUtil::getPeriodTimes(shown.left())); }
};
