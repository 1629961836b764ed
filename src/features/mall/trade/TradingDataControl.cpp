#include "base/number.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "features/mall/trade/events.h"
#include "features/mall/trade/messages.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "jiaoyi_listUI.h"
#include "jiaoyiUI.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/whyDear.h"
#include "screens/widgets/events.h"
#include "screens/widgets/ListItemPanel.h"
#include "script/Offer.h"
#include "velm/List.h"
#include "velm/OfferRow.h"
#include "world/entities/SmallMaps.h"

namespace {

const Refusal trade(Never, {takeBackFromTrade});  // what lay there when the trade ended may be gone already

constexpr int farthest = 8;  // cells

// Asks others for a trade, and answers them.
struct TradingDataControl : BaseControl {
    TradePartner partner{}, asking{};
    int64_t question = 0;                    // the last one that was asked
    bool isAsked = false;                    // it stands there
    int32_t bagIndex = -1, bagItemNum = -1;  // what he has offered last, and how many, for scripts

    TradingDataControl() {
        addEvent(Events::addTradingItem, [this](const OwnSlot& item, int32_t count) {
            if (!item.find()) return;
            bagIndex = item.told;
            bagItemNum = count;
            session<ItemDataManager>().offering.push_back(item.told);
            con.Send(offerInTrade, SlotCount{item, count});
        });
        addEvent(Events::S_DueCancel_Trading, [] { UIopenManager::closeDialog("jiaoyi"); });
        addEvent(SmallMaps::minmapdelthing, [this](const std::string& id) {
            if (id == SmallMaps::idOf({AnKind::T_THING, partner.id})) SendEvent(Events::S_DueCancel_Trading);
        });
        reply(Events::s_jiaoyi, [](const TradePartner&) { alertLanguage(10232); });
        reply(tradeBegan, [this](const TradePartner& other) {
            if (!isAsked || other.id != asking.id) {
                asking = other;
                ask();
            }
        });
        reply(answerTrade, [this](const TradeAnswer& answer) {
            if (!answer.refused) begin(answer);
            else if (Dialog* window = isAsked ? shownMessageAlert() : nullptr) window->close();  // he is gone
        });
        reply(tradeAsked, [this](const TradeAnswer& answer) {
            if (answer.refused) alertLanguage(10229);
            else begin(answer);
        });
        refused(offerInTrade, [](int32_t, Asked<int32_t> seq, Asked<int32_t>) {
            auto& offering = session<ItemDataManager>().offering;
            if (auto refused = std::ranges::find(offering, seq.value); refused != offering.end())
                offering.erase(refused);
        });
        reply(tradeDone, [] {
            if (UIopenManager::isOpen("jiaoyi")) end(10230);
        });
        reply(tradeBroken, [] { end(10231); });
    }
    // Whatever closes the question but a yes is a no, for which the other one waits. A further question closes it as
    // well; a no would be the answer to that one. A yes ends the trade that runs.
    void ask() {
        if (!isAsked && !takeTurn(Turn::Question, then(&TradingDataControl::ask))) return;
        int64_t mine = ++question;
        auto trading = [](const std::string& name) -> Asking {
            auto agree = [] {
                UIopenManager::closeDialog("jiaoyi");
                Send(answerTrade, int32_t{0});
            };
            return {language(10228, Html(name).markup), agree};
        };
        MessageAlert({trading, asking.name}, {.ok = language(10066), .cancel = true});
        shownMessageAlert()->closeHandler(then([this, mine](const std::string& type) {
            if (mine != question) return;
            isAsked = false;
            if (type != "ok") con.Send(answerTrade, int32_t{1});
        }));
        isAsked = true;
    }
    void begin(const TradeAnswer& answer) {
        partner = answer.partner;
        // Both may have asked: then one yes is enough.
        if (asking.id == partner.id) {
            leaveTurn(then(&TradingDataControl::ask));
            if (std::exchange(isAsked, false)) {
                ++question;
                shownMessageAlert()->close();
            }
        }
        UIopenManager::Open({.type = "jiaoyi", .action = MenuParams::OPEN});
    }
    static void end(int32_t text) {
        if (Dialog* window = UIopenManager::getDiaog("jiaoyi")) window->close("nosend");
        alertLanguage(text);
    }
};

struct TradingItemView : jiaoyi_listUI {
    void dataSource(const std::shared_ptr<const PropsVO>& item) {
        img_wp.data(item);
        lab_name.text(item->name);
    }
};

// What both put in, and what is left in the bag. Whatever changes, both have to agree again.
struct TradingView : jiaoyiUI {
    using Offers = std::map<int32_t, ItemDataManager::Item>;  // by their slots
    BaseControl server_;
    Offers own, others;
    ListItemPanel& bag =
        grid.add<ListItemPanel>("jiaoyi", ListItemPanel::Look{.row = 5, .col = 5, .offx = 10, .offy = 10});

    TradingView() {
        showIf(false, suoding1, suoding2);
        addEvent(Events::add_trading_item, [this](const ItemUpdateVO& change) { put(own, change); });
        addEvent(Events::delete_trading_item, [this](const ItemUpdateVO& change) { take(own, change); });
        addEvent(Events::other_add_trading_item, [this](const ItemUpdateVO& change) { put(others, change); });
        addEvent(Events::other_delete_trading_item, [this](const ItemUpdateVO& change) { take(others, change); });
        addEvent(Events::refresh_bag, [this] { bag.refresh(); });
        redrawOn(Events::eqdata_update, &TradingView::redraw);
        server_.reply(Events::tradingMsg, *this, [this] { showIf(!suoding2.visible(), suoding1); });
        server_.reply(tradeLocked, *this, [this] { showIf(!suoding1.visible(), suoding2); });
        server_.reply(newTradeMoney, *this,
                      [this](const TradeMoney& money) { lab_jinbi.text(std::to_string(money.ingots)); });
        click(but_jiaoyi, [this] {
            bool isAnything = !own.empty() || !others.empty() || ingots() || theirIngots();
            if (!isAnything) return Alert("双方都还没有放入物品");
            MessageAlert([] { return session<TradingView>().agreeing(); }, {.cancel = true});
        });
        listen(text_jinbi, UIEvent::change, [this] {
            if (ingots() > myself().yb) text_jinbi.text(std::to_string(myself().yb));
        });
        listen(text_jinbi, UIEvent::focusOut,
               [this] { SendEvent(Events::add_Trading_money, 0, static_cast<int32_t>(ingots())); });
    }
    int64_t ingots() const { return static_cast<int64_t>(toNumber(text_jinbi.text())); }
    int64_t theirIngots() const { return static_cast<int64_t>(toNumber(lab_jinbi.text())); }
    // Also in the middle of a trade, when another day begins.
    void show() override {
        const TradePartner& partner = session<TradingDataControl>().partner;
        lab_myname.text(myself().nickname);
        lab_hename.text(partner.name);
        yb_lab.text(std::to_string(myself().yb));
        session<ItemDataManager>().jiaoyi = true;
        redraw();
        jiaoyiUI::show();
        UIopenManager::addDisclose(partner.id, "jiaoyi", farthest);
    }
    void close(const std::string& type) override {
        if (!isPopup()) return;
        if (type.empty()) Alert("交易已中断");  // not by him: one of them has gone, or his line was cut
        session<ItemDataManager>().jiaoyi = false;
        session<ItemDataManager>().tradeEnded();
        session<TradingDataControl>().partner = {};
        SendEvent(Events::clear_bag_item_the_gray);
        jiaoyiUI::close(type);
        showIf(false, suoding1, suoding2);
        others.clear();
        text_jinbi.text("");
        lab_jinbi.text("");
        Offers offered = std::exchange(own, {});
        if (type == "nosend") return;
        for (const auto& [seq, item] : offered) SendEvent(Events::deleteTradingItem, seq);
        SendEvent(Events::Cancel_Trading);
    }

    // He may only want to say that he is ready. Whoever gives something reads both sides.
    Asking agreeing() const {
        const auto& store = session<ItemDataManager>();
        Several mine;
        auto add = [](std::string& all, const std::string& one) { all += (all.empty() ? "" : "、") + one; };
        for (const auto& [seq, item] : own) {
            auto before = store.getVobyseq(store.offeredFrom(seq));  // among his own things
            mine.push_back({before && before->cid == item->cid ? before : item, item->counts});
        }
        std::string given = withReason(mine), got;
        for (const auto& [seq, item] : others) add(got, item->name + "x" + std::to_string(item->counts));
        if (ingots()) add(given, Price(MoneyUtil::Yuanbao, ingots()).text());
        if (theirIngots()) add(got, Price(MoneyUtil::Yuanbao, theirIngots()).text());
        if (!isPopup()) return {};  // the other one has broken it off
        std::string text = given.empty() ? ""
                           : got.empty() ? fillIn("对方没有放入物品，确定送出{0}吗？", {given})
                                         : fillIn("确定用{0}换对方的{1}吗？", {given, got});
        return {text, {Events::tradingMsg}};
    }

    void put(Offers& side, const ItemUpdateVO& change) {
        side[change.seq] = change.vo;
        changed();
    }
    void take(Offers& side, const ItemUpdateVO& change) {
        side.erase(change.seq);
        changed();
    }
    void changed() {
        showIf(false, suoding1, suoding2);
        redraw();
    }
    void redraw() {
        auto fill = [](List& list, const Offers& side) {
            std::vector<ItemDataManager::Item> all;
            for (const auto& [seq, item] : side) all.push_back(item);
            list.array<TradingItemView>(all);
        };
        fill(list2, own);
        fill(list1, others);
        const auto& items = session<ItemDataManager>().itemarr();
        std::vector<Hooks::Item> left(items.begin(), items.end());
        for (const auto& [seq, item] : own)
            for (Hooks::Item& there : left)
                if (there && there->id == session<ItemDataManager>().offeredFrom(seq) && there->counts > item->counts)
                    there = less(*there, item->counts);
        bag.setData(left);
    }
    static Hooks::Item less(const DragVO& stack, int64_t offered) {
        auto left = std::make_shared<PropsVO>(static_cast<const PropsVO&>(stack));
        left->counts -= offered;
        return left;
    }
};

const Controller<TradingDataControl> tradingDataControl;
const Registered<TradingView> jiaoyi("jiaoyi");
const OfferRow<TradingItemView, std::shared_ptr<const PropsVO>> offeredRow;
const OfferAs forScripts[] = {
    {"TradingDataControl.dataSource", Told{[] {
         const TradePartner& partner = session<TradingDataControl>().partner;
         return Value::object({{"otherID", partner.id}, {"otherName", partner.name}});
     }}},
    {"GameStatic.bagIndex", Told{[] { return session<TradingDataControl>().bagIndex; }}},
    {"GameStatic.bagItemNum", Told{[] { return session<TradingDataControl>().bagItemNum; }}},
};

}  // namespace
