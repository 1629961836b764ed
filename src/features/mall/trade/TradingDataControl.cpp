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

// When a trade ends, the client takes all offered items back. The server may have returned them already, so a refusal
// isn't shown.
const Refusal trade(Never, {takeBackFromTrade});

// Sends requests for trades, and asks the player when another player wants to trade with him.
struct TradingDataControl : BaseControl {
    TradePartner partner{};        // the player with whom a trade is running
    TradePartner asking{};         // the other player who wants to trade
    bool isQuestionShown = false;  // the window that asks whether the player wants to trade with `asking`
    // Grows when such a question is shown or cancelled. Each question keeps the number that it had at first. If the
    // number has grown when the question closes, questionClosed() sends no answer, because the question is out of date.
    int64_t questionCount = 0;
    int32_t bagIndex = -1, bagItemNum = -1;  // the slot and the count of the last offered item, for scripts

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
            bool isPartner = id == SmallMaps::idOf({AnKind::T_THING, partner.id});
            if (isPartner) SendEvent(Events::S_DueCancel_Trading);
        });
        reply(Events::s_jiaoyi, [](const TradePartner&) { alertLanguage(requestSent); });
        // Another player wants to trade. If he repeats his request, the question is already shown.
        reply(tradeRequested, [this](const TradePartner& other) {
            if (isQuestionShown && other.id == asking.id) return;
            asking = other;
            ask();
        });
        // The answer to the player's "yes" or "no". If the trade is refused although the question is still shown, the
        // other player has left.
        reply(answerTrade, [this](const TradeAnswer& answer) {
            if (!answer.refused) return begin(answer);
            Dialog* window = isQuestionShown ? shownMessageAlert() : nullptr;
            if (window) window->close();
        });
        // The other player has answered a request of the player.
        reply(tradeAnswered, [this](const TradeAnswer& answer) {
            if (answer.refused) alertLanguage(requestRefused);
            else begin(answer);
        });
        refused(offerInTrade, [](int32_t, Asked<int32_t> seq, Asked<int32_t>) {
            auto& offering = session<ItemDataManager>().offering;
            auto refusedItem = std::ranges::find(offering, seq.value);
            if (refusedItem != offering.end()) offering.erase(refusedItem);
        });
        reply(tradeCancelled, [] {
            if (UIopenManager::isOpen("jiaoyi")) end(isCancelled);
        });
        reply(tradeCompleted, [] { end(isCompleted); });
    }
    // Asks the player whether he wants to trade with `asking`. If the window of another feature is asking him
    // something, takeTurn() calls this function again later. An earlier question about a trade is replaced.
    void ask() {
        constexpr int32_t agreeLabel = 10066;
        if (!isQuestionShown && !takeTurn(Turn::Question, then(&TradingDataControl::ask))) return;
        ++questionCount;
        int64_t number = questionCount;
        MessageAlert({trading, asking.name}, {.ok = language(agreeLabel), .cancel = true});
        shownMessageAlert()->closeHandler(
            then([this, number](const std::string& type) { questionClosed(number, type); }));
        isQuestionShown = true;
    }
    // Refuses the trade if the player has closed the question in any way except with "yes", because the other player
    // waits for an answer. If a new question has replaced this one, nothing is sent: the server would take it for the
    // answer to the new question.
    void questionClosed(int64_t number, const std::string& type) {
        constexpr int32_t refuses = 1;
        bool wasReplaced = number != questionCount;
        if (wasReplaced) return;
        isQuestionShown = false;
        if (type != "ok") con.Send(answerTrade, int32_t{refuses});
    }
    // The text of the question, and what happens with "yes": a trade that is already running ends, and the new one
    // begins.
    static Asking trading(const std::string& name) {
        constexpr int32_t askToTrade = 10228, accepts = 0;
        auto agree = [] {
            UIopenManager::closeDialog("jiaoyi");
            Send(answerTrade, int32_t{accepts});
        };
        return {language(askToTrade, Html(name).markup), agree};
    }
    // Opens the window of the trade. If both players had asked each other, the question of the partner isn't needed any
    // more.
    void begin(const TradeAnswer& answer) {
        partner = answer.partner;
        if (asking.id == partner.id) cancelQuestion();
        UIopenManager::Open({.type = "jiaoyi", .action = MenuParams::OPEN});
    }
    // Closes the question, or removes it from the queue, without an answer to the other player.
    void cancelQuestion() {
        leaveTurn(then(&TradingDataControl::ask));
        if (!isQuestionShown) return;
        isQuestionShown = false;
        ++questionCount;  // so that questionClosed() sends no answer
        shownMessageAlert()->close();
    }
    // Closes the window when the server has ended the trade, and tells the player the reason.
    static void end(int32_t text) {
        if (Dialog* window = UIopenManager::getDiaog("jiaoyi")) window->close("nosend");
        alertLanguage(text);
    }

    static constexpr int32_t requestRefused = 10229, isCancelled = 10230, isCompleted = 10231, requestSent = 10232;
};

// A row with an offered item.
struct TradingItemView : jiaoyi_listUI {
    void dataSource(const std::shared_ptr<const PropsVO>& item) {
        itemSlot.data(item);
        nameLabel.text(item->name);
    }
};

// The window in which two players trade. It shows the items and the ingots that each of them offers, and the player's
// bag. When an offer changes, both players have to agree again.
struct TradingView : jiaoyiUI {
    using Offers = std::map<int32_t, ItemDataManager::Item>;  // offered items by their slots in the trade
    BaseControl server_;
    Offers ownOffers, partnerOffers;
    ListItemPanel& bag =
        bagBox.add<ListItemPanel>("jiaoyi", ListItemPanel::Look{.row = 5, .col = 5, .offx = 10, .offy = 10});

    TradingView() {
        showIf(false, ownReadyLabel, partnerReadyLabel);
        // The player or his partner has offered an item, or has taken one back.
        addEvent(Events::add_trading_item, [this](const ItemUpdateVO& change) { put(ownOffers, change); });
        addEvent(Events::delete_trading_item, [this](const ItemUpdateVO& change) { take(ownOffers, change); });
        addEvent(Events::other_add_trading_item, [this](const ItemUpdateVO& change) { put(partnerOffers, change); });
        addEvent(Events::other_delete_trading_item,
                 [this](const ItemUpdateVO& change) { take(partnerOffers, change); });
        addEvent(Events::refresh_bag, [this] { bag.refresh(); });
        redrawOn(Events::eqdata_update, &TradingView::redraw);
        // Shows a label for the player who is the first to agree to the trade. When the other one agrees as well, the
        // trade is over, so that he needs no label.
        server_.reply(Events::tradingMsg, *this, [this] { showIf(!partnerReadyLabel.visible(), ownReadyLabel); });
        server_.reply(tradeLocked, *this, [this] { showIf(!ownReadyLabel.visible(), partnerReadyLabel); });
        server_.reply(newTradeMoney, *this,
                      [this](const TradeMoney& money) { partnerIngotsLabel.text(std::to_string(money.ingots)); });
        click(agreeButton, [this] {
            bool isEmpty = ownOffers.empty() && partnerOffers.empty() && !ingots() && !theirIngots();
            if (isEmpty) return Alert("双方都还没有放入物品");
            MessageAlert([] { return session<TradingView>().agreeing(); }, {.cancel = true});
        });
        // The player can offer ingots, but not more than he has. They are offered when he has typed the number.
        listen(ingotsInput, UIEvent::change, [this] {
            if (ingots() > myself().yb) ingotsInput.text(std::to_string(myself().yb));
        });
        listen(ingotsInput, UIEvent::focusOut,
               [this] { SendEvent(Events::add_Trading_money, 0, static_cast<int32_t>(ingots())); });
    }
    int64_t ingots() const { return static_cast<int64_t>(toNumber(ingotsInput.text())); }
    int64_t theirIngots() const { return static_cast<int64_t>(toNumber(partnerIngotsLabel.text())); }
    // Shows the window for the trade with the partner. The function is also called during a trade, when a new day
    // begins and the open windows are shown again.
    void show() override {
        constexpr int farthestPartner = 8;  // cells; when he is farther away, the trade ends
        const TradePartner& partner = session<TradingDataControl>().partner;
        ownLabel.text(myself().nickname);
        partnerLabel.text(partner.name);
        ownedIngotsLabel.text(std::to_string(myself().yb));
        session<ItemDataManager>().jiaoyi = true;
        redraw();
        jiaoyiUI::show();
        UIopenManager::addDisclose(partner.id, "jiaoyi", farthestPartner);
    }
    // Closes the window, which ends the trade. `type` is empty if the game has closed the window, because the partner
    // has left or the connection was lost. It is "nosend" if the server has already ended the trade. Otherwise the
    // client takes back the offered items and tells the server that the trade is cancelled.
    void close(const std::string& type) override {
        if (!isPopup()) return;
        if (type.empty()) Alert("交易已中断");
        session<ItemDataManager>().jiaoyi = false;
        session<ItemDataManager>().tradeEnded();
        session<TradingDataControl>().partner = {};
        SendEvent(Events::clear_bag_item_the_gray);
        jiaoyiUI::close(type);
        showIf(false, ownReadyLabel, partnerReadyLabel);
        partnerOffers.clear();
        ingotsInput.text("");
        partnerIngotsLabel.text("");
        Offers offered = std::exchange(ownOffers, {});
        if (type == "nosend") return;
        for (const auto& [seq, item] : offered) SendEvent(Events::deleteTradingItem, seq);
        SendEvent(Events::Cancel_Trading);
    }

    // The question before the player agrees. It names what he gives and what he gets. If he gives nothing, he isn't
    // asked.
    Asking agreeing() const {
        if (!isPopup()) return {};  // the trade was cancelled while the question was shown
        std::string given = withReason(ownItems()), received;
        auto add = [](std::string& list, const std::string& entry) { list += (list.empty() ? "" : "、") + entry; };
        for (const auto& [seq, item] : partnerOffers) add(received, item->name + "x" + std::to_string(item->counts));
        if (ingots()) add(given, Price(MoneyUtil::Yuanbao, ingots()).text());
        if (theirIngots()) add(received, Price(MoneyUtil::Yuanbao, theirIngots()).text());
        std::string text;
        if (!given.empty() && received.empty()) text = fillIn("对方没有放入物品，确定送出{0}吗？", {given});
        if (!given.empty() && !received.empty()) text = fillIn("确定用{0}换对方的{1}吗？", {given, received});
        return {text, {Events::tradingMsg}};
    }
    // The player's offered items with their counts. The items themselves are taken from the bag, because only these
    // have all properties.
    Several ownItems() const {
        const auto& store = session<ItemDataManager>();
        Several items;
        for (const auto& [seq, item] : ownOffers) {
            auto inBag = store.getVobyseq(store.offeredFrom(seq));
            bool isThere = inBag && inBag->cid == item->cid;
            items.push_back({isThere ? inBag : item, item->counts});
        }
        return items;
    }

    // Updates the offers of one player when he has offered an item, or has taken one back.
    void put(Offers& side, const ItemUpdateVO& change) {
        side[change.seq] = change.vo;
        changed();
    }
    void take(Offers& side, const ItemUpdateVO& change) {
        side.erase(change.seq);
        changed();
    }
    // After a change of the offers both players have to agree again.
    void changed() {
        showIf(false, ownReadyLabel, partnerReadyLabel);
        redraw();
    }
    void redraw() {
        auto fill = [](List& list, const Offers& side) {
            std::vector<ItemDataManager::Item> items;
            for (const auto& [seq, item] : side) items.push_back(item);
            list.array<TradingItemView>(items);
        };
        fill(ownList, ownOffers);
        fill(partnerList, partnerOffers);
        bag.setData(itemsInBag());
    }
    // The content of the bag. If the player offers only a part of a stack, the rest is shown.
    std::vector<Hooks::Item> itemsInBag() const {
        const auto& store = session<ItemDataManager>();
        std::vector<Hooks::Item> items(store.itemarr().begin(), store.itemarr().end());
        for (const auto& [seq, offered] : ownOffers)
            for (Hooks::Item& item : items) {
                bool isSameStack = item && item->id == store.offeredFrom(seq);
                if (isSameStack && item->counts > offered->counts) item = reduced(*item, offered->counts);
            }
        return items;
    }
    static Hooks::Item reduced(const DragVO& stack, int64_t offered) {
        auto rest = std::make_shared<PropsVO>(static_cast<const PropsVO&>(stack));
        rest->counts -= offered;
        return rest;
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
