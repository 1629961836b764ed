#include "features/mall/auction/rows.h"
#include "gamedata/FilterText.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "paimaihang_goumai_itemUI.h"
#include "paimaihang_goumaiUI.h"
#include "screens/widgets/events.h"
#include "screens/widgets/MobileSplitView.h"
#include "velm/VBox.h"

namespace {

constexpr int32_t sorts[] = {-6, 6, -3, 3};
constexpr int32_t parts[] = {1, 2, 3, 4, 6, 8, 9, 11};

std::vector<std::string> namesOf(int32_t text) {
    std::vector<std::string> all;
    for (size_t i = 0; !languageList(text, i).empty(); ++i) all.push_back(languageList(text, i));
    return all;
}

// Buys, and takes back what the player sells himself, wherever he taps.
struct PaimaiControl : BaseControl {
    AuctionQuery query{0, 0, sorts[0], 1, 0, 6};  // what he looks for

    PaimaiControl() {
        addEvent(Events::S_buyPro, [this](int32_t id, int32_t count, int32_t takesBack) {
            con.Send(102911, AuctionDeal{takesBack, id, count, query.TypeIndex, query.MinIndex});
        });
        reply(502911, [] { AlertCode(10037); });
    }
};

struct PaiMaiBuyList : ListedRow<paimaihang_goumai_itemUI> {
    PaiMaiBuyList() { click(but_shuaxin2, &PaiMaiBuyList::ask); }
    void ask() {
        if (!shown.item) return;
        auto& dialog = session<MobileSplitView>();
        dialog.setMaxNum(static_cast<int>(shown.item->counts));
        dialog.showData(shown.item, then(&PaiMaiBuyList::buy), static_cast<int>(shown.item->counts));
    }
    void buy(int count) {
        if (MoneyUtil::haveMoenyByType(1.0 * shown.offer.Moeny * count, currencyOf(shown.item->cid)))
            SendEvent(Events::S_buyPro, shown.offer.item.seq, count, 0);
    }
};

// Everybody's offers, a page at a time, by kind, name and price.
struct PaimaibuyView : paimaihang_goumaiUI {
    AuctionQuery& query = session<PaimaiControl>().query;
    std::vector<Listed> rows;
    int openKind = 0, sort = 0;
    VBox& kinds = add<VBox>();
    const std::string hint = name_input.text();
    Connection& con = ConnectionManager::getConnection();

    PaimaibuyView() {
        showIf(false, view_n1, view_n2, view_n3, btnbox);
        kinds.setPosition(14, 10), kinds.space(4);
        btn_dengji.label(languageList(215408, 0));
        click(btn_dengji, [this] {
            sort = (sort + 1) % 4, query.index = sorts[sort];
            btn_dengji.label(languageList(215408, static_cast<size_t>(sort)));
            ask();
        });
        check_gm.clickHandler(then([this] { query.lvlPai = check_gm.selected() ? myself().faction : 0, ask(); }));
        click(but_ss, &PaimaibuyView::search);
        listen(name_input, UIEvent::focusIn, [this] {
            if (name_input.text() == hint) name_input.text("");
        });
        listen(name_input, UIEvent::focusOut, [this] {
            if (name_input.text().empty()) name_input.text(hint);
        });
        list_goumai.setScrollHandler(then([this](int screens) { query.page = screens + 1, con.Send(102910, query); }));
        con.addEventListener(502910, MessageListener::to<Always>(*this, &PaimaibuyView::returnData));
        con.addEventListener(502914, MessageListener::to(*this, &PaimaibuyView::returnData));
        con.addEventListener(502911, MessageListener::to<Silent>(*this, &PaimaibuyView::ask));
    }
    void dataSource(const Value& wanted) override {
        choose(0);
        if (wanted.kind() != Value::Text) return;
        name_input.text(wanted.s());
        search();
    }

    void choose(int64_t kind) {
        openKind = openKind == kind ? 0 : static_cast<int>(kind);
        query.TypeIndex = openKind > 1 ? 1 : openKind == 1 ? 2 : 0;
        choosePart(0);
    }
    void choosePart(int64_t place) {
        query.MinIndex = openKind > 1 ? parts[place] : 0;
        showKinds();
        ask();
    }
    void showKinds() {
        kinds.removeAllChild();
        auto names = namesOf(215411);
        for (size_t i = 0; i < names.size(); ++i) {
            auto kind = static_cast<int64_t>(i);
            addButton(names[i], 230, kind == openKind, then([this, kind] { choose(kind); }));
            if (kind != openKind || kind < 2) continue;
            auto parts = namesOf(kind == 2 ? 215407 : 215409);
            for (size_t j = 0; j < std::min(parts.size(), std::size(::parts)); ++j) {
                auto place = static_cast<int64_t>(j);
                addButton(parts[j], 190, query.MinIndex == ::parts[j], then([this, place] { choosePart(place); }));
            }
        }
    }
    void addButton(const std::string& label, double width, bool isChosen, Callback tapped) {
        auto& button = kinds.add<Button>("png.comp.btn.btn_yeqian", label);
        button.labelSize(18), button.setSize(width, 38);
        button.selected(isChosen);
        button.clickHandler(std::move(tapped));
    }

    void ask() {
        query.page = 1;
        con.Send(102910, query);
    }
    void search() {
        std::string name = name_input.text();
        if (name.empty() || name == hint) return ask();
        int32_t job = query.TypeIndex > 1 ? 0 : query.lvlPai;
        con.Send(102914, AuctionSearch{FilterText::getFilterStr(name), query.index, query.page = 1, query.TypeIndex,
                                       job, query.PagLen});
    }
    // The rows of later pages are empty until they come.
    void returnData(const ListingPage<false>& page) {
        if (page.page <= 1) rows.clear();
        rows.resize(static_cast<size_t>(std::clamp(page.total, 0, 10000)));
        auto at = static_cast<size_t>(std::max(page.page - 1, 0) * query.PagLen);
        for (const auto& listing : page.listings)
            if (at < rows.size()) rows[at++] = Listed(listing);
        lab_wu.visible(rows.empty());
        list_goumai.array<PaiMaiBuyList>(rows);
        if (page.page <= 1) list_goumai.scrollTo(0);
    }
};

const Registered<PaimaibuyView> page;
const Controller<PaimaiControl> deals;

}  // namespace
