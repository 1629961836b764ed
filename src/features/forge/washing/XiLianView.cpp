#include "features/forge/washing/events.h"
#include "features/forge/washing/XiLianMange.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "net/Exchange.h"
#include "screens/Deal.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/showPart.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "velm/ScrollBar.h"
#include "zb_xilian1_listUI.h"
#include "zb_xilian_list1UI.h"
#include "zb_xilian_listUI.h"
#include "zb_xilianUI.h"

namespace {

// A row of the two lists: the present attribute is in the left list, and the result of the last washing in the right
// one.
struct ListedRow {
    int32_t index = 0;
    WashRow row;
    int32_t maxnum = 0, ymaxnum = 0;  // the highest values that the two attributes can have
};

// The colour of a value shows how close it is to `maxValue`: there are five steps, and one for the highest value.
uint32_t colorOf(int32_t value, int32_t maxValue) {
    constexpr int32_t steps = 5;
    int32_t stepSize = (maxValue + steps - 1) / steps;
    return ColorUtil::getStrByColor(stepSize ? std::min(value / stepSize + 1, steps + 1) : 1);
}

// Fills a row of either list. A value of 0 leaves it empty.
template <class Row> void showAttribute(Row& row, int32_t kind, int32_t value, int32_t maxValue) {
    constexpr int32_t maxValueText = 215269;
    showIf(value != 0, row.backgroundImage);
    if (value) {
        row.nameLabel.text(XiLianMange::nameOf(kind));
        row.valueLabel.text(XiLianMange::valueOf(kind, value));
        row.valueLabel.color(colorOf(value, maxValue));
        row.maxValueLabel.text("(" + language(maxValueText, XiLianMange::valueOf(kind, maxValue)) + ")");
    } else {
        row.nameLabel.text("");
        row.valueLabel.text("");
        row.maxValueLabel.text("");
    }
}

// A present attribute. The player can lock it, so that washing doesn't change it.
struct XilianShuItem1 : zb_xilian_listUI {
    ListedRow listed{};
    XilianShuItem1() { click(washableCheckBox, &XilianShuItem1::lock); }
    void dataSource(const ListedRow& newRow) {
        listed = newRow;
        showAttribute(*this, listed.row.zsuo, listed.row.zzhi, listed.maxnum);
        showIf(listed.row.zzhi != 0, washableCheckBox);
        washableCheckBox.selected(!listed.row.jia);
    }
    // Locks or unlocks the attribute. This isn't possible while there is a result that the player hasn't taken yet.
    void lock() {
        constexpr int32_t takeResultFirst = 215197;
        if (listed.row.yzhi > 0) {
            washableCheckBox.selected(!listed.row.jia);
            return AlertCode(takeResultFirst);
        }
        SendEvent(Events::send_xilian_sou, listed.index, int32_t{!listed.row.jia});
    }
};

// A result of the last washing. An arrow shows whether it is better or worse than the present attribute of the same
// kind.
struct XilianShuitem2 : zb_xilian_list1UI {
    void dataSource(const ListedRow& listed) {
        const WashRow& row = listed.row;
        showAttribute(*this, row.ysuo, row.yzhi, listed.ymaxnum);
        bool isSameKind = row.yzhi && row.zzhi > 0 && row.ysuo == row.zsuo;
        showIf(isSameKind && row.yzhi > row.zzhi, betterLabel);
        showIf(isSameKind && row.yzhi < row.zzhi, worseLabel);
    }
};

// A row in the list of body parts.
struct XiLianPartListItem : zb_xilian1_listUI {
    void dataSource(int32_t part) {
        constexpr int32_t partNames = 10116;
        showPart(partClip, part);
        nameLabel.text(languageList(partNames, part));
    }
};

// The page of the forge in which the player washes the attributes of a part.
struct XiLianView : zb_xilianUI {
    // The price of a washing: some money, and `count` items of the kind `item`.
    struct Cost {
        int64_t money;
        int32_t currency, item;
        int64_t count;
    };
    XiLianMange& store = session<XiLianMange>();
    std::vector<int32_t> parts = XiLianMange::getPartArr();
    int selectedRow = 0;  // in the list of body parts

    XiLianView() {
        presentList.selectEnable = resultList.selectEnable = false;
        presentList.setScrollHandler(then([this] { scrollLike(resultList, presentList); }));
        resultList.setScrollHandler(then([this] { scrollLike(presentList, resultList); }));
        partList.scrollBar()->setTishiClip(arrowClip);
        partList.selectHandler(then([this](int row) {
            if (row < 0) return;
            selectedRow = row;
            returnShu();
        }));
        click(washButton, &XiLianView::wash);
        click(replaceButton, &XiLianView::replace);
        addEvent(Events::send_xilian_sou, &XiLianView::suoshuxing);
        addEvent({Events::XiLiang_updatainfo, Events::eqdata_update}, &XiLianView::returnShu);
    }
    using Owner::addEvent;
    void dataSource(const Value&) override {
        partList.array<XiLianPartListItem>(parts);
        partList.choose(selectedRow);
    }

    // Scrolls `list` to the same position as `scrolledList`, so that the two values of a row stay side by side.
    static void scrollLike(List& list, const List& scrolledList) {
        double position = scrolledList.scrollBar()->value();
        ScrollBar* bar = list.scrollBar();
        if (bar && bar->value() != position) bar->value(position);
    }
    int32_t part() const { return parts[selectedRow]; }
    std::vector<WashRow> rows() const { return parts.empty() ? std::vector<WashRow>() : rowsOf(part()); }
    static std::vector<WashRow> rowsOf(int32_t part) {
        auto* rows = session<XiLianMange>().getPartPropose(part);
        return rows ? *rows : std::vector<WashRow>();
    }
    void returnShu() {
        std::vector<ListedRow> listed;
        for (const WashRow& row : rows())
            listed.push_back({static_cast<int32_t>(listed.size()), row, XiLianMange::maximum(part(), row.zsuo),
                              XiLianMange::maximum(part(), row.ysuo)});
        presentList.array<XilianShuItem1>(listed);
        resultList.array<XilianShuitem2>(listed);
        showIf(listed.empty() || !listed[0].row.zzhi, notWashedLabel);
        showIf(listed.empty() || !listed[0].row.yzhi, noResultLabel);
        showLabels();
    }
    void suoshuxing(int32_t index, int32_t lock) {
        auto* rows = store.getPartPropose(part());
        if (!rows || index < 0 || index >= static_cast<int32_t>(rows->size())) return;
        (*rows)[index].jia = lock;
        returnShu();
    }

    // The price of washing a part. It rises with the number of locked attributes.
    static Cost costOf(int32_t part) {
        const Value& row = XiLianMange::getSingData(part);
        auto lockCount = std::ranges::count_if(rowsOf(part), [](const WashRow& row) { return row.jia > 0; });
        int64_t money = lockCount ? row["lock_money"][lockCount - 1].i() : row.i("money");
        int64_t itemCount = lockCount ? row["lock_num"][lockCount - 1].i() : row.i("item_num");
        return {money, row.i("money_type"), row.i("item_id"), itemCount};
    }
    static void showAmount(Label& label, int64_t held, int64_t needed) {
        constexpr int shortenedFrom = 10000;
        std::string heldText = MoneyUtil::getMoneyShowStr(static_cast<double>(held), shortenedFrom);
        label.text(heldText + "/" + std::to_string(needed));
        label.color(held >= needed ? Color::GREEN : Color::RED);
    }
    void showLabels() {
        constexpr int32_t possibleAttributes = 215267;
        if (parts.empty()) return;
        Cost price = costOf(part());
        showPart(partClip, part());
        moneyIcon.skin(MoneyUtil::showMoneyIcon(price.currency));
        showAmount(moneyLabel, MoneyUtil::haveMoenyNum(price.currency), price.money);
        showAmount(materialLabel, heldOf(price.item), price.count);
        kindsLabel.text(language(possibleAttributes, namesOfKinds()));
    }
    // The names of all attributes that the part can get. Unique ones are marked with 唯一, and rare ones are yellow.
    std::string namesOfKinds() const {
        const Value& row = XiLianMange::getSingData(part());
        auto isIn = [&](const char* list, int32_t kind) {
            return any(row[list].items(), [=](const Value& listed) { return listed.i() == kind; });
        };
        std::string names;
        for (const Value& kind : row["index"].items()) {
            std::string name = XiLianMange::nameOf(kind.i());
            if (isIn("weiyi", kind.i())) name += "(唯一)";
            if (isIn("jipinid", kind.i())) name = colored("#ffc800", name).markup;
            names += (names.empty() ? "" : ",") + name;
        }
        return names + " ";
    }

    // Whether the result of the last washing has an attribute that is better than the present one.
    bool hasBetterResult() const {
        return any(rows(), [](const WashRow& row) {
            bool canCompare = row.ysuo == row.zsuo || !row.zzhi;
            return canCompare && row.yzhi > row.zzhi;
        });
    }
    // Washes the part. This discards the last result, so the player is asked first if he wants to take a better one.
    // Where washing costs ingots, he is only asked about the price.
    void wash() {
        constexpr int32_t askToTakeBetterResult = 215279, take = 215190, washAgain = 215191;
        if (parts.empty()) return;
        bool costsIngots = costOf(part()).currency == MoneyUtil::Yuanbao;
        if (!hasBetterResult() || costsIngots) return MyAlert({askToWash, part()});
        Order washAnyway{[](int32_t part) { MyAlert({askToWash, part}); }, part()};
        MyAlert(askToTakeBetterResult, {Events::send_xiliantihuan, WashTaken{part()}},
                {.ok = language(take), .no = language(washAgain), .refused = washAnyway});
    }
    // The question before a washing. If the player has too little material, he is shown where he can get more instead.
    static Asking askToWash(int32_t part) {
        constexpr int32_t question = 215271;
        Cost price = costOf(part);
        if (heldOf(price.item) < price.count) {
            Prompts::showKuaiJie("xilian");
            return Asking();
        }
        WashWanted request{part, {}};
        for (const WashRow& row : rowsOf(part)) request.locks.push_back(row.jia);
        std::string items = Price(price.item, price.count).text();
        Deal deal{.costs = {{price.currency, price.money}}, .isEveryday = true};
        return deal.asking(language(question, Deal::sum, items), {Events::send_xilian, request});
    }
    void replace() {
        constexpr int32_t noResult = 215280;
        // While the client waits for a new result, the player can't take one that he hasn't seen yet.
        if (Exchange::isAwaited(wire::answerTo(Events::send_xilian))) return;
        if (Exchange::isAwaited(wire::answerTo(listWashedParts))) return;
        auto results = rows();
        if (results.empty() || !results[0].yzhi) return AlertCode(noResult);
        SendEvent(Events::send_xiliantihuan, WashTaken{part()});
    }
};

const Registered<XiLianView> xiLianView;

// For scripts.
const Offer<&XiLianView::suoshuxing> locks;
ListedRow listedFrom(const Value& row) {
    return {row.i("index"),
            {row.i("zsuo"), row.i("zzhi"), row.i("ysuo"), row.i("yzhi"), row.i("jia")},
            row.i("maxnum"),
            row.i("ymaxnum")};
}
const OfferRow<XilianShuItem1> presentRow(listedFrom);
const OfferRow<XilianShuitem2> resultRow(listedFrom);
const OfferRow<XiLianPartListItem> partRow([](const Value& row) { return row.i("part"); });

}  // namespace
