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

constexpr int32_t ingots = 1;

struct Shown {
    int32_t index = 0;
    WashRow row;
    int32_t maxnum = 0, ymaxnum = 0;  // what each of the two attributes can reach there
};

// Both columns look alike.
template <class Row> void showAttribute(Row& row, int32_t kind, int32_t value, int32_t most) {
    showIf(value != 0, row.di);
    if (!value) {
        row.lab_name.text("");
        row.lab_shuzhi.text("");
        return row.lab_max.text("");
    }
    int32_t step = (most + 4) / 5;
    row.lab_name.text(XiLianMange::nameOf(kind));
    row.lab_shuzhi.text(XiLianMange::valueOf(kind, value));
    row.lab_shuzhi.color(ColorUtil::getStrByColor(step ? std::min(value / step + 1, 6) : 1));
    row.lab_max.text("(" + language(215269, XiLianMange::valueOf(kind, most)) + ")");
}

struct XilianShuItem1 : zb_xilian_listUI {
    Shown shown{};
    XilianShuItem1() { click(btn_zhenlv, &XilianShuItem1::lock); }
    void dataSource(const Shown& now) {
        shown = now;
        showAttribute(*this, shown.row.zsuo, shown.row.zzhi, shown.maxnum);
        showIf(shown.row.zzhi != 0, btn_zhenlv);
        btn_zhenlv.selected(!shown.row.jia);
    }
    // Not while there is a result that waits to be taken.
    void lock() {
        if (shown.row.yzhi > 0) {
            btn_zhenlv.selected(!shown.row.jia);
            return AlertCode(215197);
        }
        SendEvent(Events::send_xilian_sou, shown.index, int32_t{!shown.row.jia});
    }
};

struct XilianShuitem2 : zb_xilian_list1UI {
    void dataSource(const Shown& now) {
        const WashRow& row = now.row;
        showAttribute(*this, row.ysuo, row.yzhi, now.ymaxnum);
        bool isSame = row.yzhi && row.zzhi > 0 && row.ysuo == row.zsuo;
        showIf(isSame && row.yzhi > row.zzhi, tisheng);
        showIf(isSame && row.yzhi < row.zzhi, xiajiang);
    }
};

struct XiLianPartListItem : zb_xilian1_listUI {
    void dataSource(int32_t part) {
        showPart(but_0, part);
        lab_name.text(languageList(10116, part));
    }
};

struct XiLianView : zb_xilianUI {
    struct Cost {
        int64_t money;
        int32_t type, item;
        int64_t count;
    };
    XiLianMange& store = session<XiLianMange>();
    std::vector<int32_t> parts = XiLianMange::getPartArr();
    int chosen = 0;

    XiLianView() {
        list_shuxing.selectEnable = list_shuxing1.selectEnable = false;
        list_shuxing.setScrollHandler(then([this] { keepBeside(list_shuxing1, list_shuxing); }));
        list_shuxing1.setScrollHandler(then([this] { keepBeside(list_shuxing, list_shuxing1); }));
        list_xilianbuwei.scrollBar()->setTishiClip(clip_la);
        list_xilianbuwei.selectHandler(then([this](int place) {
            if (place >= 0) {
                chosen = place;
                returnShu();
            }
        }));
        click(but_zdqianghua, &XiLianView::wash);
        click(but_qianghua, &XiLianView::replace);
        addEvent(Events::send_xilian_sou, &XiLianView::suoshuxing);
        addEvent({Events::XiLiang_updatainfo, Events::eqdata_update}, &XiLianView::returnShu);
    }
    using Owner::addEvent;
    void dataSource(const Value&) override {
        list_xilianbuwei.array<XiLianPartListItem>(parts);
        list_xilianbuwei.choose(chosen);
    }

    // What was and what would be stand side by side, also when there is more than fits.
    static void keepBeside(List& list, const List& scrolled) {
        double value = scrolled.scrollBar()->value();
        if (ScrollBar* bar = list.scrollBar(); bar && bar->value() != value) bar->value(value);
    }
    int32_t part() const { return parts[chosen]; }
    std::vector<WashRow> rows() const { return parts.empty() ? std::vector<WashRow>() : rowsOf(part()); }
    static std::vector<WashRow> rowsOf(int32_t part) {
        auto* known = session<XiLianMange>().getPartPropose(part);
        return known ? *known : std::vector<WashRow>();
    }
    void returnShu() {
        std::vector<Shown> shown;
        for (const WashRow& row : rows())
            shown.push_back({static_cast<int32_t>(shown.size()), row, XiLianMange::maximum(part(), row.zsuo),
                             XiLianMange::maximum(part(), row.ysuo)});
        list_shuxing.array<XilianShuItem1>(shown);
        list_shuxing1.array<XilianShuitem2>(shown);
        showIf(shown.empty() || !shown[0].row.zzhi, zanwu1);
        showIf(shown.empty() || !shown[0].row.yzhi, zanwu2);
        showLabels();
    }
    void suoshuxing(int32_t index, int32_t lock) {
        auto* known = store.getPartPropose(part());
        if (!known || index < 0 || index >= static_cast<int32_t>(known->size())) return;
        (*known)[index].jia = lock;
        returnShu();
    }

    // The more is locked, the dearer.
    static Cost costOf(int32_t part) {
        const Value& row = XiLianMange::getSingData(part);
        auto locked = std::ranges::count_if(rowsOf(part), [](const WashRow& one) { return one.jia > 0; });
        int64_t money = locked ? row["lock_money"][locked - 1].i() : row.i("money");
        int64_t count = locked ? row["lock_num"][locked - 1].i() : row.i("item_num");
        return {money, row.i("money_type"), row.i("item_id"), count};
    }
    static void showAmount(Label& label, int64_t has, int64_t needs) {
        label.text(MoneyUtil::getMoneyShowStr(static_cast<double>(has), 10000) + "/" + std::to_string(needs));
        label.color(has >= needs ? Color::GREEN : Color::RED);
    }
    void showLabels() {
        if (parts.empty()) return;
        Cost price = costOf(part());
        showPart(but_0, part());
        img_money.skin(MoneyUtil::showMoneyIcon(price.type));
        showAmount(lab_yuanbao, MoneyUtil::haveMoenyNum(price.type), price.money);
        showAmount(lab_xls, heldOf(price.item), price.count);
        lab_xilian.text(language(215267, kinds()));
    }
    std::string kinds() const {
        const Value& row = XiLianMange::getSingData(part());
        auto isOne = [&](const char* list, const Value& kind) {
            return any(row[list].items(), [&](const Value& one) { return one.i() == kind.i(); });
        };
        std::string all;
        for (const Value& kind : row["index"].items()) {
            std::string name = XiLianMange::nameOf(kind.i()) + (isOne("weiyi", kind) ? "(唯一)" : "");
            all += (all.empty() ? "" : ",") + (isOne("jipinid", kind) ? colored("#ffc800", name).markup : name);
        }
        return all + " ";
    }

    void wash() {
        if (parts.empty()) return;
        bool isBetter = any(  // anything is better than nothing
            rows(), [](const WashRow& row) { return (row.ysuo == row.zsuo || !row.zzhi) && row.yzhi > row.zzhi; });
        if (!isBetter || costOf(part()).type == ingots) return MyAlert({washing, part()});
        MyAlert(215279, {Events::send_xiliantihuan, WashTaken{part()}},
                {.ok = language(215190),
                 .no = language(215191),
                 .refused = {[](int32_t part) {
                                 MyAlert({washing, part});
                             },
                             part()}});
    }
    static Asking washing(int32_t part) {
        Cost price = costOf(part);
        if (heldOf(price.item) < price.count) {
            Prompts::showKuaiJie("xilian");
            return Asking();
        }
        WashWanted wanted{part, {}};
        for (const WashRow& row : rowsOf(part)) wanted.locks.push_back(row.jia);
        std::string item = Price(price.item, price.count).text();
        return Deal{.costs = {{price.type, price.money}}, .isEveryday = true}.asking(language(215271, Deal::sum, item),
                                                                                     {Events::send_xilian, wanted});
    }
    void replace() {
        // The player would take numbers that he hasn't seen yet.
        if (Exchange::isAwaited(wire::answerTo(Events::send_xilian))) return;
        if (Exchange::isAwaited(wire::answerTo(listWashedParts))) return;
        auto all = rows();
        if (all.empty() || !all[0].yzhi) return AlertCode(215280);
        SendEvent(Events::send_xiliantihuan, WashTaken{part()});
    }
};

const Registered<XiLianView> xiLianView;

// For scripts.
const Offer<&XiLianView::suoshuxing> locks;
Shown shownFrom(const Value& told) {
    return {told.i("index"),
            {told.i("zsuo"), told.i("zzhi"), told.i("ysuo"), told.i("yzhi"), told.i("jia")},
            told.i("maxnum"),
            told.i("ymaxnum")};
}
const OfferRow<XilianShuItem1> presentRow(shownFrom);
const OfferRow<XilianShuitem2> resultRow(shownFrom);
const OfferRow<XiLianPartListItem> partRow([](const Value& told) { return told.i("part"); });

}  // namespace
