#include "features/mall/auction/events.h"
#include "features/mall/auction/messages.h"
#include "features/mall/auction/rows.h"
#include "gamedata/FilterText.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"
#include "net/Asked.h"
#include "paimaihang_goumai_itemUI.h"
#include "paimaihang_goumaiUI.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/addFoldMark.h"
#include "screens/widgets/events.h"
#include "screens/widgets/PagedList.h"
#include "script/Offer.h"
#include "velm/HBox.h"
#include "velm/OfferRow.h"
#include "velm/Panel.h"
#include "velm/VBox.h"

#include <variant>

namespace {

const Refusal offers(Never, {browseAuction});

constexpr int32_t sorts[] = {-6, 6, -3, 3};
constexpr int32_t parts[] = {1, 2, 3, 4, 6, 8, 9, 11};

std::vector<std::string> namesOf(int32_t text) {
    std::vector<std::string> all;
    for (size_t i = 0; !languageList(text, i).empty(); ++i) all.push_back(languageList(text, i));
    return all;
}

// The auction house's talk with the server.
struct PaimaiControl : BaseControl {
    AuctionQuery query{0, 0, sorts[0], 1, 0, 6};  // what he looks for

    PaimaiControl() {
        addEvent(Events::s_paimaiAll, [this] {
            if (!isShown()) con.Send(browseAuction, query);
        });
        addEvent(Events::s_paimaibyname, [this](const std::string& name) {
            if (!isShown()) con.Send(searchAuction, searchFor(name));
        });
        addEvent(Events::s_paimaimy, [this] { con.Send(listOwnOffers, int32_t{0}, int32_t{1}, int32_t{100}); });
        addEvent(Events::s_sellPro, [this](const OwnSlot& item, int32_t cid, int32_t price, int32_t count) {
            con.Send(offerInAuction, AuctionOffer{cid, item.of(count), price, count});
        });
        addEvent(Events::S_buyPro, [this](int32_t id, int32_t count, int32_t takesBack) {
            con.Send(buyFromAuction, AuctionDeal{takesBack, id, count, query.TypeIndex, query.MinIndex});
        });
        reply(buyFromAuction, [](const Asked<AuctionDeal>& deal) {
            if (!deal.value.takesBack) AlertCode(Texts::purchased);
        });
    }
    AuctionSearch searchFor(const std::string& name) const {
        return {name, query.index, 1, query.TypeIndex, query.TypeIndex > 1 ? 0 : query.lvlPai, query.PagLen};
    }
    static bool isShown() { return UIopenManager::isOpen("paimaihang"); }  // then the list itself asks
};

// As the mall asks: how many, and for how much.
void askToBuy(const Listed& listed) {
    if (!listed.item) return;
    ShopVo offer;
    offer.cid = listed.offer.item.cid;
    offer.money = listed.offer.Moeny;
    offer.MoneyType = currencyOf(listed.item->cid);
    offer.conts = offer.cnt = static_cast<int32_t>(listed.item->counts);
    auto buy = [](int32_t id, int32_t count) { SendEvent(Events::S_buyPro, id, count, 0); };
    Hooks::buyFrom(offer, {buy, listed.offer.item.seq});
}

struct PaiMaiBuyList : ListedRow<paimaihang_goumai_itemUI> {
    PaiMaiBuyList() {
        click(but_shuaxin2, [this] { askToBuy(shown); });
    }
    void dataSource(const Listed& listed) {
        ListedRow::dataSource(listed);
        showIf(listed.item != nullptr, but_goumai);
    }
};

// All offers of a kind, or those of a name.
struct Wanted : std::variant<AuctionQuery, AuctionSearch> {
    using variant::variant;
    void turn(int page, int rows) {
        std::visit([&](auto& query) { query.turn(page, rows); }, static_cast<variant&>(*this));
    }
    void send() const {
        auto& con = session<PaimaiControl>().con;
        if (auto* all = std::get_if<AuctionQuery>(this)) con.Send(browseAuction, *all);
        else con.Send(searchAuction, std::get<AuctionSearch>(*this));
    }
};

// Everybody's offers, by kind, name and price.
struct PaimaibuyView : paimaihang_goumaiUI {
    AuctionQuery& query = session<PaimaiControl>().query;
    BaseControl server_;
    PagedList<PaiMaiBuyList, Listed, Wanted> offers{list_goumai, then([](const Wanted& wanted) { wanted.send(); })};
    int openKind = 0;
    Panel& column = add<Panel>();
    VBox& kinds = column.addChild<VBox>();
    const std::string hint = name_input.text();
    std::string ledTo, sought;  // the names that a link in the chat was for, and that the list is for

    PaimaibuyView() {
        showIf(false, view_n1, view_n2, view_n3, btnbox);
        column.setPosition(view_n1.x(), view_n1.y());
        column.setSize(252, 428);
        column.vScrollBarSkin("1");
        kinds.space(4);
        btn_dengji.labels(language(215408));
        btn_dengji.selectedIndex(0);
        btn_dengji.selectHandler(then([](int sort) { SendEvent(Events::s_paimailvlpai, sort); }));
        addEvent(Events::s_paimailvlpai, [this](int32_t sort) {
            if (btn_dengji.selectedIndex() != sort) return btn_dengji.selectedIndex(sort);
            query.index = sorts[std::clamp(sort, 0, 3)];
            ask();
        });
        addEvent(Events::s_paimaiAll, &PaimaibuyView::ask);
        addEvent(Events::s_paimaibyname, &PaimaibuyView::search);
        check_gm.clickHandler(then(&PaimaibuyView::ask));
        click(but_ss, &PaimaibuyView::find);
        listen(name_input, UIEvent::focusIn, [this] { name_input.text(""); });
        listen(name_input, UIEvent::focusOut, [this] {
            if (name_input.text().empty()) name_input.text(hint);
        });
        server_.reply(browseAuction, *this, &PaimaibuyView::came<AuctionQuery>);
        server_.reply(searchAuction, *this, &PaimaibuyView::came<AuctionSearch>);
        server_.refused(searchAuction, *this, [this](int32_t, const Asked<AuctionSearch>& asked) { came({}, asked); });
        server_.reply(buyFromAuction, *this, [this] { offers.again(); });
        server_.refused(buyFromAuction, *this, [this] { offers.again(); });  // somebody was faster
    }
    void dataSource(const Value& wanted) override {
        if (wanted.kind() == Value::Text) {
            sought = wanted.s();
            ledTo = sought;
            name_input.text(ledTo);
        }
        showKinds();
        sought.empty() ? ask() : search(sought);
    }
    void startOver() override {
        if (name_input.text() == ledTo) name_input.text(hint);  // he didn't type it himself
        ledTo.clear();
        sought.clear();
        openKind = query.TypeIndex = query.MinIndex = 0;
    }

    void choose(int64_t kind) {
        openKind = openKind == kind && kind > 1 ? 0 : static_cast<int>(kind);  // the first two have nothing to fold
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
            auto& button = addButton(kinds, names[i], 230, kind == openKind, then([this, kind] { choose(kind); }));
            if (kind < 2) continue;
            addFoldMark(button, kind == openKind);
            if (kind != openKind) continue;
            auto parts = namesOf(kind == 2 ? 215407 : 215409);
            HBox* pair = nullptr;
            for (size_t j = 0; j < std::min(parts.size(), std::size(::parts)); ++j) {
                if (j % 2 == 0) {
                    pair = &kinds.add<HBox>();
                    pair->space(kinds.space());
                }
                auto place = static_cast<int64_t>(j);
                addButton(*pair, parts[j], 113, query.MinIndex == ::parts[j],
                          then([this, place] { choosePart(place); }));
            }
        }
    }
    static Button& addButton(LayoutBox& box, const std::string& label, double width, bool isChosen, Callback tapped) {
        auto& button = box.add<Button>("png.comp.btn.btn_yeqian", label);
        button.labelSize(18);
        button.setSize(width, 48);
        button.selected(isChosen);
        button.clickHandler(std::move(tapped));
        return button;
    }

    // By the name that stands in the field, if there is one.
    void find() {
        std::string name = name_input.text();
        name.empty() || name == hint ? ask() : search(FilterText::getFilterStr(name));
    }
    int32_t ownClass() const { return check_gm.selected() ? myself().faction : 0; }  // 0 is any
    void ask() {
        sought.clear();
        query.lvlPai = ownClass();
        offers.begin(query);
    }
    void search(const std::string& name) {
        sought = name;
        query.lvlPai = ownClass();
        offers.begin(session<PaimaiControl>().searchFor(name));
    }
    template <class Query> void came(const ListingPage<false>& page, const Asked<Query>& asked) {
        if (offers.came(asked.value, {page.listings.begin(), page.listings.end()}, page.total))
            lab_wu.visible(!page.total);
    }
};

const Registered<PaimaibuyView> page;
const OfferRecord<ToldOffer> newOffer("PaiVo");
const OfferAs asks("PaiMaiBuyQueRen.ShowB", [](ToldOffer offer) { askToBuy(offer); });
const OfferRow<PaiMaiBuyList, ToldOffer> othersRow;
const Controller<PaimaiControl> deals;

}  // namespace
