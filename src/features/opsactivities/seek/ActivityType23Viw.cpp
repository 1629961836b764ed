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
#include "screens/widgets/Color.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "xunzhao_listUI.h"
#include "xunzhaobaozangUI.h"

Value SeekState::make() const {
    auto numbers = [](const std::vector<BoardNumber>& all, const char* name) {
        Value list = Value::list();
        for (const BoardNumber& one : all) list.push(Value::object({{"index", one.index}, {name, one.value}}));
        return list;
    };
    Value tabs = Value::list();
    for (const std::vector<OpenCell>& board : boards) {
        Value places, prizes;
        for (const OpenCell& cell : board) {
            Value items = Value::list();
            for (const FoundItem& item : cell.items)
                items.push(Value::object({{"itemId", item.itemId}, {"itemNum", item.itemNum}}));
            places.push(cell.index);
            prizes.push(items);
        }
        tabs.push(board.empty() ? Value::object() : Value::object({{"index", places}, {"itemrr", prizes}}));
    }
    return Value::object({{"dangwei", dangwei},
                          {"tabdic", tabs},
                          {"dajian", numbers(dajian, "itemId")},
                          {"chongzhi", numbers(chongzhi, "cznum")}});
}

namespace {

const Refusal seeks(Silent, {askSeeking});

enum { noKeys = -1405, noneLeft = 10024, askToOpen = 215199, askToRefresh, askToReset, boardNames = 215204, untouched };

struct SeekControl : BaseControl {
    SeekState BaoZangObj;

    SeekControl() {
        reply(askSeeking, BaoZangObj, Events::updata_xunzhao);
        reply(Events::send_xunzhao_award, [this] { start(); });
    }
    void start() override { con.Send(askSeeking); }
    const Value& row(int32_t board) const { return table("back_baozang")[BaoZangObj.dangwei][board]; }
    const std::vector<OpenCell>& cells(int32_t board) const {
        static const std::vector<OpenCell> none;
        auto place = static_cast<size_t>(board);
        return place < BaoZangObj.boards.size() ? BaoZangObj.boards[place] : none;
    }
    static int32_t valueOf(const std::vector<BoardNumber>& numbers, int32_t board) {
        return fieldOf(numbers, board, &BoardNumber::index, &BoardNumber::value);
    }
    // Each cell costs more than the one before.
    int32_t price(int32_t board) const {
        size_t open = cells(board).size(), last = row(board)["sub_num"].size();
        return last ? row(board)["sub_num"][static_cast<int64_t>(std::min(open, last - 1))].i() : 0;
    }
    int32_t resetsLeft(int32_t board) const {
        const auto& resets = BaoZangObj.chongzhi;
        int32_t used = board < std::ssize(resets) ? resets[static_cast<size_t>(board)].value : 0;
        return std::max(0, row(board).i("resetting_num") - used);
    }
};
SeekControl& seek() { return session<SeekControl>(); }
const Controller<SeekControl> seekControl;

bool isGrand(int32_t board, int32_t cid) {
    return any(seek().row(board)["big_item"].items(), [=](const Value& item) { return item.i() == cid; });
}

struct Covered {
    int32_t index = 0, itemId = 0, itemNum = 0;  // 0 while it is covered
    bool isBig = false;
};
Covered cellOf(int32_t board, int32_t index) {
    const OpenCell* open = findIn(seek().cells(board), index, &OpenCell::index);
    if (!open || open->items.empty()) return {index};
    const FoundItem& found = open->items[0];
    return {index, found.itemId, found.itemNum, isGrand(board, found.itemId)};
}
struct ActivityType23ListItem : xunzhao_listUI {
    int32_t index = 0;

    ActivityType23ListItem() {
        click(clip_pinjie, [this] { SendEvent(Events::send_choseitem_xunzhao, index); });
    }
    void dataSource(const Covered& cell) {
        index = cell.index;
        showIf(!cell.itemId, clip_pinjie);
        showIf(cell.itemId, item_0);
        showIf(cell.isBig, dj);
        if (cell.itemId) item_0.show(cell.itemId, cell.itemNum);
    }
};

// Boards of covered cells: keys open them, and under one lies the grand prize.
struct ActivityType23Viw : ActivityPage<xunzhaobaozangUI> {
    static constexpr int32_t size = 20;
    int32_t board = 0;
    TabPane& tabs = add<TabPane>(then([this](int tab) {
                                     if (tab >= 0) {
                                         board = tab;
                                         setShowItem();
                                     }
                                 }),
                                 false);

    ActivityType23Viw() {
        tabs.addBtnArr({&btn_bx1, &btn_bx2, &btn_bx3, &btn_bx4});
        for (size_t i = 0; i < btn_bx.size(); ++i) btn_bx[i]->label(languageList(boardNames, i));
        addEvent(Events::send_choseitem_xunzhao, &ActivityType23Viw::listSelectClick);
        addEvent(Events::updata_xunzhao, &ActivityType23Viw::setShowItem);
        click(btn_sx, &ActivityType23Viw::refresh);
        click(btn_cz, &ActivityType23Viw::reset);
        click(btn_yulan, [this] { session<ActivityType23YuLanView>().SetDatas(row()); });
        click(btn_gm, &ActivityType23Viw::offerKeys);
    }
    void addedToStage() override { seek().start(); }
    void redraw() override {
        tou.show(activity);
        if (tabs.index() < 0) tabs.setindex(0);
        setShowItem();
    }

    const Value& row() const { return seek().row(board); }
    int32_t price() const { return seek().price(board); }
    int32_t big() const { return SeekControl::valueOf(seek().BaoZangObj.dajian, board); }
    void setShowItem() {
        std::vector<Covered> cells;
        for (int32_t i = 0; i < size && !row().isNull(); ++i) cells.push_back(cellOf(board, i));
        bool isFound = any(cells, [this](const Covered& cell) { return cell.itemId && cell.itemId == big(); });
        list_gezi.array<ActivityType23ListItem>(std::move(cells));
        if (big()) item_1.show(big());
        else item_1.clear();
        item_1.itemSelect(isFound);
        btn_sx.disabled(isFound);
        lab_1.fillIn(seek().resetsLeft(board));
        lab_2.fillIn(heldOf(row().i("sub_item")), price());
        lab_6.text(nameOf("bigitem") + " " + share(heldOf(row().i("bigitem")), row().i("bigitem_num")));
        lab_6.color(heldOf(row().i("bigitem")) >= row().i("bigitem_num") ? Color::GREEN : Color::RED);
    }
    std::string nameOf(const char* column) const { return table("item")[row().i(column)].s("name"); }

    // Those of the third board come on several ways, and those of the last one aren't sold.
    void offerKeys() {
        constexpr int32_t third = 2;
        if (board == third) return Prompts::showKuaiJie("velkbaozang");
        auto sold = board < third ? Hooks::getShopVo(row().i("sub_item")) : nullptr;
        if (sold) Hooks::buy(*sold);
        else if (heldOf(row().i("sub_item")) < price()) AlertCode(noKeys);
    }
    void listSelectClick(int32_t cell) { MessageAlert({opening, board, cell}, {.cancel = true, .id = Again::Cell}); }
    void refresh() { MessageAlert({refreshing, board}, {.cancel = true, .id = Again::GrandPrize}); }
    void reset() { MessageAlert({resetting, board}, {.cancel = true, .id = Again::Reset}); }

    static Asking opening(int32_t board, int32_t cell) {
        return forKeys(askToOpen, seek().row(board).i("sub_item"), seek().price(board), {board, cell});
    }
    static Asking refreshing(int32_t board) {
        const Value& row = seek().row(board);
        return forKeys(askToRefresh, row.i("bigitem"), row.i("bigitem_num"), {board, 0, false, true});
    }
    static Asking resetting(int32_t board) {
        if (seek().cells(board).empty()) {
            alertLanguage(untouched);
            return Asking();
        }
        if (!seek().resetsLeft(board)) {
            alertLanguage(noneLeft);
            return Asking();
        }
        std::string name = languageList(boardNames, static_cast<size_t>(board));
        return {language(askToReset, name), {Events::send_xunzhao_award, SeekAction{board, 0, true}}};
    }
    static Asking forKeys(int32_t question, int32_t key, int32_t count, const SeekAction& action) {
        if (!key) return {};  // the server hasn't told of it yet
        if (heldOf(key) < count) {
            AlertCode(noKeys);
            return Asking();
        }
        return paying({key, count}, language(question), {Events::send_xunzhao_award, action});
    }
};

const ActivityTab<ActivityType23Viw> activityType23Viw(ActivityVO::Seek);

// For scripts.
const OfferRow<ActivityType23ListItem> cellRow([](const Value& told) {
    return cellOf(told.i("tabindex"), told.i("index"));
});
const ScriptRecord tappedCell({"send_choseitem_xunzhao"}, {"index"});
const ScriptCommand seekingEvent("send_xunzhao_info", askSeeking);
const Offer<&SeekControl::BaoZangObj> seekOnBlackboard("GlobalVar");

}  // namespace
