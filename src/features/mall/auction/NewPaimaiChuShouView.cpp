#include "base/number.h"
#include "features/mall/auction/events.h"
#include "features/mall/auction/messages.h"
#include "features/mall/auction/rows.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "net/Asked.h"
#include "net/Connection.h"
#include "paimaihang_chushou1UI.h"
#include "screens/Watcher.h"
#include "screens/whyDear.h"
#include "screens/widgets/Itembox.h"
#include "screens/widgets/ListItemPanel.h"
#include "screens/widgets/ShopNumControl.h"
#include "screens/widgets/ToolFlyUtlis.h"

namespace {

// Puts something of the bag up for sale, at a price within its limits.
struct NewPaimaiChuShouView : paimaihang_chushou1UI {
    std::shared_ptr<const PropsVO> chosen;
    int32_t order = 0;  // of the bag, when he chose it
    Itembox& slot = add<Itembox>("");
    ListItemPanel& panel =
        add<ListItemPanel>("paimaihang", ListItemPanel::Look{.row = 6, .col = 20, .offx = 10, .offy = 10});
    ShopNumControl count{btn_jiahao, btn_jianhao, text_number};
    BaseControl server_;
    const std::string hint = lab_wpname.text();

    NewPaimaiChuShouView() {
        slot.setPosition(img_wp.x(), img_wp.y());
        slot.isShowTipsBut = false;
        panel.setPosition(540, 56);
        panel.showTips = false;
        panel.setClickhander(then([this](ListItem* cell) {
            if (!cell->data) return;
            UIBase3D* from = panel.getCell(cell->index);
            if (auto* box = dynamic_cast<Basebox*>(from->getChildByName(std::to_string(cell->data->cid)))) fly(*box);
            choose(std::dynamic_pointer_cast<const PropsVO>(cell->data));
        }));
        follow(*this, [this] { return int64_t{price()} * count.getNum(); }).tell([this](int64_t total) {
            lab_zj.text(std::to_string(total));
        });
        listen(text_money, UIEvent::focusIn, [this] { text_money.text(""); });
        listen(text_money, UIEvent::focusOut, [this] { setPrice(price()); });
        click(but_chongzhi, [this] { choose(nullptr); });
        click(but_chushou, &NewPaimaiChuShouView::ask);
        server_.reply(offerInAuction, *this, &NewPaimaiChuShouView::sold);
        server_.unknown(offerInAuction, *this, [this](const Asked<AuctionOffer>& offer) { sold(offer); });
        redrawOn(Events::fubenfubendata, &NewPaimaiChuShouView::list);
    }
    void fly(const Basebox& from) const {
        ToolFlyUtlis::flyImgBuySkin(from.icon(), StageObj::toUI(from.devicePlace(0, 0)),
                                    StageObj::toUI(slot.devicePlace(0, 0)));
    }
    void startOver() override { choose(nullptr); }
    void dataSource(const Value& seq) override {
        list();
        if (seq.i()) choose(session<ItemDataManager>().getVobyseq(seq.i()));
    }
    // He may have chosen another one since.
    void sold(const Asked<AuctionOffer>& offer) {
        if (chosen && chosen->id == offer->seq.told) choose(nullptr);
    }
    void list() {
        std::vector<Hooks::Item> all;
        for (const auto& item : session<ItemDataManager>().itemarr())
            if (item && !item->bind && item->price) all.push_back(item);
        panel.setData(all);
        // Where it lay another one of its kind may lie by now.
        bool isSorted = order != session<ItemDataManager>().order;
        if (chosen && (isSorted || placeOf(keyOf(chosen), all) < 0)) choose(nullptr);
    }

    int32_t price() const { return toInt(toNumber(text_money.text())); }
    // The highest one when he names none.
    void setPrice(int32_t wanted) {
        if (!chosen) return text_money.text("0");
        const Value& limits = table("item")[chosen->cid]["price"];
        int32_t highest = limits[0].i(), lowest = std::min(limits[1].i(1), highest);
        text_money.text(std::to_string(std::clamp(wanted ? wanted : highest, lowest, highest)));
        lab_shangxian.text(std::to_string(lowest) + " - " + std::to_string(highest));
    }
    void choose(std::shared_ptr<const PropsVO> item) {
        chosen = std::move(item);
        order = session<ItemDataManager>().order;
        slot.data(chosen);
        if (!chosen) panel.clearSelected();
        but_chushou.disabled(!chosen);
        showIf(chosen != nullptr, clip_qianbi1, clip_qianbi2, clip_qianbi3);
        lab_wpname.text(chosen ? chosen->name : hint);
        lab_shangxian.text("0");
        if (chosen)
            for (Clip* clip : {&clip_qianbi1, &clip_qianbi2, &clip_qianbi3}) clip->index(currencyOf(chosen->cid) - 1);
        setPrice(0);
        count.MaxNum = chosen ? static_cast<int>(chosen->counts) : 1;
        count.setNum(count.MaxNum);
    }

    void ask() {
        setPrice(price());
        if (price() <= 0) return alertLanguage(101252);
        MyAlert({selling, OwnSlot(*chosen), price(), count.getNum()});
    }
    // Of potions he may have drunk some meanwhile.
    static Asking selling(const OwnSlot& asked, int32_t price, int32_t count) {
        auto item = asked.find();
        if (!item) return {};
        count = static_cast<int32_t>(std::min<int64_t>(count, item->counts));
        return {language(215306, Price(currencyOf(item->cid), price).text(), withReason(*item), count),
                {Events::s_sellPro, asked, item->cid, price, count}};
    }
};

const Registered<NewPaimaiChuShouView> newPaimaiChuShouView;

}  // namespace
