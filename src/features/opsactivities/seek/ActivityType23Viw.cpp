#include "features/opsactivities/seek/events.h"
#include "features/opsactivities/seek/messages.h"
#include "features/opsactivities/seek/PrizePreview.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "net/ScriptRows.h"
#include "screens/Deal.h"
#include "screens/hooks.h"
#include "screens/texts.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "xunzhao_listUI.h"
#include "xunzhaobaozangUI.h"

// A list of records with a board's index and its value, which scripts know by `name`.
static Value boardRecords(const std::vector<BoardNumber>& numbers, const char* name) {
    Value records = Value::list();
    for (const BoardNumber& number : numbers)
        records.push(Value::object({{"index", number.index}, {name, number.value}}));
    return records;
}

// The names of the fields are those that scripts use.
Value SeekState::make() const {
    Value boardList = Value::list();
    for (const std::vector<OpenCell>& board : boards) {
        Value indices, prizes;
        for (const OpenCell& cell : board) {
            Value items = Value::list();
            for (const FoundItem& item : cell.items)
                items.push(Value::object({{"itemId", item.itemId}, {"itemNum", item.itemNum}}));
            indices.push(cell.index);
            prizes.push(items);
        }
        boardList.push(board.empty() ? Value::object() : Value::object({{"index", indices}, {"itemrr", prizes}}));
    }
    return Value::object({{"dangwei", dangwei},
                          {"tabdic", boardList},
                          {"dajian", boardRecords(dajian, "itemId")},
                          {"chongzhi", boardRecords(chongzhi, "cznum")}});
}

namespace {

const Refusal seeks(Silent, {askSeeking});

enum : int32_t { askToOpen = 215199, askToRefresh, askToReset, boardNames = 215204, nothingOpenYet };

// Keeps the state of the boards.
struct SeekControl : BaseControl {
    SeekState BaoZangObj;

    SeekControl() {
        reply(askSeeking, BaoZangObj, Events::updata_xunzhao);
        reply(Events::send_xunzhao_award, [this] { start(); });
    }
    void start() override { con.Send(askSeeking); }
    // The row of a board, with its prizes and prices.
    const Value& row(int32_t board) const { return table("back_baozang")[BaoZangObj.dangwei][board]; }
    const std::vector<OpenCell>& openCells(int32_t board) const {
        static const std::vector<OpenCell> none;
        auto index = static_cast<size_t>(board);
        return index < BaoZangObj.boards.size() ? BaoZangObj.boards[index] : none;
    }
    // The item id of the board's grand prize, or 0.
    int32_t grandPrize(int32_t board) const {
        return fieldOf(BaoZangObj.dajian, board, &BoardNumber::index, &BoardNumber::value);
    }
    // The number of keys for the next cell. It rises with each open cell, up to the last price of the table.
    int32_t price(int32_t board) const {
        const Value& prices = row(board)["sub_num"];
        if (!prices.size()) return 0;
        size_t next = std::min(openCells(board).size(), prices.size() - 1);
        return prices[static_cast<int64_t>(next)].i();
    }
    int32_t resetsLeft(int32_t board) const {
        const auto& resets = BaoZangObj.chongzhi;
        int32_t used = board < std::ssize(resets) ? resets[static_cast<size_t>(board)].value : 0;
        return std::max(0, row(board).i("resetting_num") - used);
    }
};
SeekControl& seek() { return session<SeekControl>(); }
const Controller<SeekControl> seekControl;

// Whether an item is one of the grand prizes that the board can have.
bool isGrandPrize(int32_t board, int32_t cid) {
    return any(seek().row(board)["big_item"].items(), [=](const Value& item) { return item.i() == cid; });
}

// A cell of a board. The item is 0 while the cell is covered.
struct BoardCell {
    int32_t index = 0, itemId = 0, itemNum = 0;
    bool isGrandPrize = false;
};
BoardCell cellOf(int32_t board, int32_t index) {
    const OpenCell* open = findIn(seek().openCells(board), index, &OpenCell::index);
    if (!open || open->items.empty()) return {index};
    const FoundItem& found = open->items[0];
    return {index, found.itemId, found.itemNum, isGrandPrize(board, found.itemId)};
}
struct ActivityType23ListItem : xunzhao_listUI {
    int32_t index = 0;

    ActivityType23ListItem() {
        click(coverButton, [this] { SendEvent(Events::send_choseitem_xunzhao, index); });
    }
    void dataSource(const BoardCell& cell) {
        index = cell.index;
        showIf(!cell.itemId, coverButton);
        showIf(cell.itemId, prizeSlot);
        showIf(cell.isGrandPrize, grandPrizeImage);
        if (cell.itemId) prizeSlot.show(cell.itemId, cell.itemNum);
    }
};

// The page with four boards of covered cells. The player opens cells with keys, and one cell has the grand prize.
struct ActivityType23Viw : ActivityPage<xunzhaobaozangUI> {
    static constexpr int32_t cellCount = 20;
    int32_t board = 0;
    TabPane& tabs = add<TabPane>(then(&ActivityType23Viw::selectBoard), false);

    ActivityType23Viw() {
        tabs.addBtnArr({&boardButton1, &boardButton2, &boardButton3, &boardButton4});
        for (size_t i = 0; i < boardButton.size(); ++i) boardButton[i]->label(languageList(boardNames, i));
        addEvent(Events::send_choseitem_xunzhao, &ActivityType23Viw::listSelectClick);
        addEvent(Events::updata_xunzhao, &ActivityType23Viw::setShowItem);
        click(refreshButton, [this] { MessageAlert({refreshing, board}, {.cancel = true, .id = Again::GrandPrize}); });
        click(resetButton, [this] { MessageAlert({resetting, board}, {.cancel = true, .id = Again::Reset}); });
        click(previewButton, [this] { session<ActivityType23YuLanView>().SetDatas(row()); });
        click(getKeysButton, &ActivityType23Viw::offerKeys);
    }
    void addedToStage() override { seek().start(); }
    void redraw() override {
        activityHead.show(activity);
        if (tabs.index() < 0) tabs.setindex(0);
        setShowItem();
    }

    void selectBoard(int tab) {
        if (tab < 0) return;
        board = tab;
        setShowItem();
    }
    const Value& row() const { return seek().row(board); }
    // Shows the cells of the selected board, its grand prize, and the keys that the next cell costs.
    void setShowItem() {
        std::vector<BoardCell> cells;
        if (!row().isNull())
            for (int32_t i = 0; i < cellCount; ++i) cells.push_back(cellOf(board, i));
        int32_t grandPrize = seek().grandPrize(board);
        bool isFound = grandPrize && findIn(cells, grandPrize, &BoardCell::itemId);
        cellList.array<ActivityType23ListItem>(std::move(cells));
        if (grandPrize) grandPrizeSlot.show(grandPrize);
        else grandPrizeSlot.clear();
        grandPrizeSlot.itemSelect(isFound);
        refreshButton.disabled(isFound);
        resetsLabel.fillIn(seek().resetsLeft(board));
        keysLabel.fillIn(heldOf(row().i("sub_item")), seek().price(board));
        showRefreshTokens();
    }
    // The items that the player needs for another grand prize.
    void showRefreshTokens() {
        int32_t token = row().i("bigitem"), needed = row().i("bigitem_num");
        int64_t held = heldOf(token);
        refreshTokensLabel.text(table("item")[token].s("name") + " " + share(held, needed));
        refreshTokensLabel.color(held >= needed ? Color::GREEN : Color::RED);
    }

    // Keys for the first two boards are sold in the shop. For the third board a window shows several ways to get keys.
    // Keys for the last board can't be bought.
    void offerKeys() {
        constexpr int32_t thirdBoard = 2;
        int32_t key = row().i("sub_item");
        if (board == thirdBoard) return Prompts::showKuaiJie("velkbaozang");
        auto offer = board < thirdBoard ? Hooks::getShopVo(key) : nullptr;
        if (offer) Hooks::buy(*offer);
        else if (heldOf(key) < seek().price(board)) AlertCode(Texts::itemIsMissing);
    }
    void listSelectClick(int32_t cell) { MessageAlert({opening, board, cell}, {.cancel = true, .id = Again::Cell}); }

    // The questions before the player opens a cell, gets another grand prize, or resets the board.
    static Asking opening(int32_t board, int32_t cell) {
        return payingItems(askToOpen, seek().row(board).i("sub_item"), seek().price(board), {board, cell});
    }
    static Asking refreshing(int32_t board) {
        const Value& row = seek().row(board);
        return payingItems(askToRefresh, row.i("bigitem"), row.i("bigitem_num"), {.board = board, .refresh = true});
    }
    static Asking resetting(int32_t board) {
        if (seek().openCells(board).empty()) {
            alertLanguage(nothingOpenYet);
            return Asking();
        }
        if (!seek().resetsLeft(board)) {
            alertLanguage(Texts::noneLeft);
            return Asking();
        }
        std::string name = languageList(boardNames, static_cast<size_t>(board));
        return {language(askToReset, name), {Events::send_xunzhao_award, SeekAction{.board = board, .reset = true}}};
    }
    // `item` is 0 as long as the server hasn't sent the state, and then there is no question.
    static Asking payingItems(int32_t question, int32_t item, int32_t count, const SeekAction& action) {
        if (!item) return {};
        if (heldOf(item) < count) {
            AlertCode(Texts::itemIsMissing);
            return Asking();
        }
        return paying({item, count}, language(question), {Events::send_xunzhao_award, action});
    }
};

const ActivityTab<ActivityType23Viw> activityType23Viw(ActivityVO::Seek);

// For scripts.
const OfferRow<ActivityType23ListItem> cellRow([](const Value& record) {
    return cellOf(record.i("tabindex"), record.i("index"));
});
const ScriptRecord tappedCell({"send_choseitem_xunzhao"}, {"index"});
const ScriptCommand seekingEvent("send_xunzhao_info", askSeeking);
const Offer<&SeekControl::BaoZangObj> seekOnBlackboard("GlobalVar");

}  // namespace
