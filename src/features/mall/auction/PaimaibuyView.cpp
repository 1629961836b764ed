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

// The numbers by which the server knows the rows of `orderComboBox`: price up, price down, time up, time down.
constexpr int32_t orders[] = {-6, 6, -3, 3};
// The player can filter equipment by its part. These are the numbers of the parts, in the order in which the text
// `partNames` lists their names.
constexpr int32_t parts[] = {1, 2, 3, 4, 6, 8, 9, 11};

// Some texts are lists, such as the names of all categories. Returns all entries of such a list. languageList() returns
// a single entry, and an empty string behind the last one.
std::vector<std::string> entriesOf(int32_t text) {
    std::vector<std::string> entries;
    for (size_t i = 0; !languageList(text, i).empty(); ++i) entries.push_back(languageList(text, i));
    return entries;
}

// Sends the commands of the auction house.
struct PaimaiControl : BaseControl {
    // The category, the order and so on that the player has chosen.
    AuctionQuery query{.index = orders[0], .page = 1, .PagLen = 6};

    PaimaiControl() {
        // A script requests all offers, or those with a certain name. While the auction house is open, its page handles
        // the same events and sends the requests.
        addEvent(Events::s_paimaiAll, [this] {
            if (!isShown()) con.Send(browseAuction, query);
        });
        addEvent(Events::s_paimaibyname, [this](const std::string& name) {
            if (!isShown()) con.Send(searchAuction, searchFor(name));
        });
        // Requests the first 100 of the player's own offers.
        addEvent(Events::s_paimaimy, [this] {
            constexpr int32_t unused = 0, firstPage = 1, rowsOnPage = 100;
            con.Send(listOwnOffers, int32_t{unused}, int32_t{firstPage}, int32_t{rowsOnPage});
        });
        // Offers an item of the player, buys an item, or takes an offered item back.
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
    // The request for all offers with this name, in the category and the order that the player has chosen. Potions are
    // for all classes, so for them the class isn't sent.
    AuctionSearch searchFor(const std::string& name) const {
        constexpr int32_t firstPage = 1, anyClass = 0;
        int32_t job = query.TypeIndex >= PotionCategory ? anyClass : query.lvlPai;
        return {name, query.index, firstPage, query.TypeIndex, job, query.PagLen};
    }
    static bool isShown() { return UIopenManager::isOpen("paimaihang"); }
};

// Opens the window of the mall, in which the player chooses how many items he buys.
void askToBuy(const Listed& listed) {
    if (!listed.item) return;
    ShopVo offer;
    offer.cid = listed.offer.item.cid;
    offer.money = listed.offer.Moeny;
    offer.MoneyType = currencyOf(listed.item->cid);
    offer.conts = offer.cnt = static_cast<int32_t>(listed.item->counts);
    auto buy = [](int32_t id, int32_t count) { SendEvent(Events::S_buyPro, id, count, int32_t{AuctionDeal::Buys}); };
    Hooks::buyFrom(offer, {buy, listed.offer.item.seq});
}

// The row of an offer that the player can buy.
struct PaiMaiBuyList : ListedRow<paimaihang_goumai_itemUI> {
    PaiMaiBuyList() {
        click(buyButton, [this] { askToBuy(shown); });
    }
    void dataSource(const Listed& listed) {
        ListedRow::dataSource(listed);
        showIf(listed.item != nullptr, pinButton);
    }
};

// The request for the list: either for a category, or for a name.
struct Wanted : std::variant<AuctionQuery, AuctionSearch> {
    using variant::variant;
    void turn(int page, int rows) {
        std::visit([&](auto& query) { query.turn(page, rows); }, static_cast<variant&>(*this));
    }
    void send() const {
        auto& con = session<PaimaiControl>().con;
        if (auto* category = std::get_if<AuctionQuery>(this)) con.Send(browseAuction, *category);
        else con.Send(searchAuction, std::get<AuctionSearch>(*this));
    }
};

// The page with the offers of all players. On the left the player chooses a category. He can also search for a name.
struct PaimaibuyView : paimaihang_goumaiUI {
    enum Category { AllItems, Potions, Equipment };  // the table may name more of them, which unfold like Equipment
    AuctionQuery& query = session<PaimaiControl>().query;
    BaseControl server_;
    PagedList<PaiMaiBuyList, Listed, Wanted> offers{offerList, then([](const Wanted& wanted) { wanted.send(); })};
    int openCategory = AllItems;
    Panel& column = add<Panel>();
    VBox& categories = column.addChild<VBox>();
    const std::string hint = nameInput.text();
    std::string linkedName;    // the name for which the page was opened, for example by a link in the chat
    std::string searchedName;  // the name for which the list was requested; "" for a category

    PaimaibuyView() {
        // The headers of the layout only mark the place for the column with the categories.
        showIf(false, firstHeaderView, secondHeaderView, thirdHeaderView, categoryList);
        column.setPosition(firstHeaderView.x(), firstHeaderView.y());
        column.setSize(252, 428);
        column.vScrollBarSkin("1");
        categories.space(4);
        orderComboBox.labels(language(orderNames));
        orderComboBox.selectedIndex(0);
        // Scripts can send this event, too. Then the row is selected first, which sends the event again.
        orderComboBox.selectHandler(then([](int row) { SendEvent(Events::s_paimailvlpai, row); }));
        addEvent(Events::s_paimailvlpai, [this](int32_t row) {
            if (orderComboBox.selectedIndex() != row) return orderComboBox.selectedIndex(row);
            query.index = orders[std::clamp(row, 0, 3)];
            ask();
        });
        addEvent(Events::s_paimaiAll, &PaimaibuyView::ask);
        addEvent(Events::s_paimaibyname, &PaimaibuyView::search);
        ownClassCheckBox.clickHandler(then(&PaimaibuyView::ask));
        click(searchButton, &PaimaibuyView::find);
        // The input shows a hint until the player types a name.
        listen(nameInput, UIEvent::focusIn, [this] { nameInput.text(""); });
        listen(nameInput, UIEvent::focusOut, [this] {
            if (nameInput.text().empty()) nameInput.text(hint);
        });
        // The answers of the server. After a purchase, or a refused one, the list is requested again.
        server_.reply(browseAuction, *this, &PaimaibuyView::came<AuctionQuery>);
        server_.reply(searchAuction, *this, &PaimaibuyView::came<AuctionSearch>);
        server_.refused(searchAuction, *this, [this](int32_t, const Asked<AuctionSearch>& asked) { came({}, asked); });
        server_.reply(buyFromAuction, *this, [this] { offers.again(); });
        server_.refused(buyFromAuction, *this, [this] { offers.again(); });  // somebody else may have bought it
    }
    // `wanted` can be the name of an item, for which the page then searches.
    void dataSource(const Value& wanted) override {
        if (wanted.kind() == Value::Text) {
            searchedName = wanted.s();
            linkedName = searchedName;
            nameInput.text(linkedName);
        }
        showCategories();
        if (searchedName.empty()) ask();
        else search(searchedName);
    }
    void startOver() override {
        bool isTyped = nameInput.text() != linkedName;
        if (!isTyped) nameInput.text(hint);
        linkedName.clear();
        searchedName.clear();
        openCategory = AllItems;
        query.TypeIndex = query.MinIndex = 0;
    }

    // Called when the player taps a category. An unfolded category is folded up again, and then all items are listed.
    void choose(int64_t category) {
        bool isUnfolded = category >= Equipment && category == openCategory;
        openCategory = isUnfolded ? AllItems : static_cast<int>(category);
        query.TypeIndex = EquipmentCategory;
        if (openCategory == AllItems) query.TypeIndex = AnyCategory;
        if (openCategory == Potions) query.TypeIndex = PotionCategory;
        choosePart(0);
    }
    // Chooses a part of the equipment, by its index in `parts`.
    void choosePart(int64_t index) {
        query.MinIndex = openCategory >= Equipment ? parts[index] : 0;
        showCategories();
        ask();
    }
    void showCategories() {
        categories.removeAllChild();
        auto names = entriesOf(categoryNames);
        for (size_t i = 0; i < names.size(); ++i) {
            auto category = static_cast<int64_t>(i);
            bool isOpen = category == openCategory;
            auto& button = addButton(categories, names[i], 230, isOpen, then([this, category] { choose(category); }));
            if (category < Equipment) continue;
            addFoldMark(button, isOpen);
            if (isOpen) showParts(entriesOf(category == Equipment ? partNames : gradeNames));
        }
    }
    // Adds the buttons for the parts of the equipment, two in each row.
    void showParts(const std::vector<std::string>& names) {
        HBox* row = nullptr;
        for (size_t i = 0; i < std::min(names.size(), std::size(parts)); ++i) {
            if (i % 2 == 0) {
                row = &categories.add<HBox>();
                row->space(categories.space());
            }
            auto index = static_cast<int64_t>(i);
            bool isChosen = query.MinIndex == parts[i];
            addButton(*row, names[i], 113, isChosen, then([this, index] { choosePart(index); }));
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

    // Searches for the name that the player has typed. If he hasn't typed any, the offers of the category are listed.
    void find() {
        std::string name = nameInput.text();
        if (name.empty() || name == hint) ask();
        else search(FilterText::getFilterStr(name));
    }
    int32_t chosenClass() const { return ownClassCheckBox.selected() ? myself().faction : 0; }  // 0 for all classes
    void ask() {
        searchedName.clear();
        query.lvlPai = chosenClass();
        offers.begin(query);
    }
    void search(const std::string& name) {
        searchedName = name;
        query.lvlPai = chosenClass();
        offers.begin(session<PaimaiControl>().searchFor(name));
    }
    // Shows a page of the list, unless the player has requested another list in the meantime.
    template <class Query> void came(const ListingPage<false>& page, const Asked<Query>& asked) {
        bool isShown = offers.came(asked.value, {page.listings.begin(), page.listings.end()}, page.total);
        if (isShown) nothingImage.visible(!page.total);
    }

    static constexpr int32_t categoryNames = 215411, partNames = 215407, gradeNames = 215409, orderNames = 215408;
};

const Registered<PaimaibuyView> page;
const OfferRecord<ScriptOffer> newOffer("PaiVo");
const OfferAs asks("PaiMaiBuyQueRen.ShowB", [](ScriptOffer offer) { askToBuy(offer); });
const OfferRow<PaiMaiBuyList, ScriptOffer> othersRow;
const Controller<PaimaiControl> deals;

}  // namespace
