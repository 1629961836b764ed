#include "features/forge/beastsoul/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "screens/panels/rules.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "shouhun_listUI.h"
#include "shouhunUI.h"
#include "velm/OfferRow.h"
#include "velm/ScrollBar.h"
#include "velm/Taps.h"

namespace {

// What kernels of beasts that a character has eaten have left in him. Each kind of them feeds one attribute, up to a
// limit that rises with his rebirths.
struct BeastSoulControl : BaseControl {
    static constexpr int attributes = 5;
    // What feeds an attribute, and by how much.
    struct Kernel {
        int32_t cid, attribute, value;
        bool operator==(const Kernel&) const = default;
    };

    std::vector<Kernel> kernels;

    BeastSoulControl() {
        for (int32_t attribute = 0; attribute < attributes; ++attribute) {
            const Value& row = rowOf(attribute);
            for (int i = 0; i < static_cast<int>(row["item_id"].size()); ++i)
                kernels.push_back({row["item_id"][i].i(), attribute, row["rand_numbers"][i].i()});
        }
        reply(Events::S_GetBeastSoulData, [this](const std::vector<int32_t>& values) {
            lianjinValue = values;
            tell();
        });
        addEvent(Events::eqdata_update, &BeastSoulControl::tell);
        reply(Events::S_UseBeastKernel, [this] { start(); });  // it doesn't say what they have become
    }
    void start() override { con.Send(Events::S_GetBeastSoulData); }
    void tell() { SendEvent(Events::S_BeastSoulIsTrue, isLianJinGan()); }

    static const Value& rowOf(int32_t attribute) { return table("yuanshen")[attribute + 1]; }
    static int32_t idOf(int32_t attribute) {  // among all attributes of the game
        return getPart(rowOf(attribute)["shuxing_id"]);
    }
    // A list names one for each class, whose own are the attributes from twice its number on.
    static int32_t getPart(const Value& ids) {
        for (const Value& id : ids.items())
            if (id.i() / 2 == myself().faction) return id.i();
        return ids.size() ? ids[0].i() : ids.i();
    }
    static std::string nameOf(int32_t attribute) { return attributeName(idOf(attribute)); }
    // 0 is none.
    static int32_t limitOf(int32_t attribute) { return rowOf(attribute)["max_shuxing"][myself().trangeLvl].i(); }

    int32_t valueOf(int32_t attribute) const {
        auto place = static_cast<size_t>(attribute);
        return place < lianjinValue.size() ? lianjinValue[place] : 0;
    }
    bool isFull(int32_t attribute) const {
        int32_t limit = limitOf(attribute);
        return limit && valueOf(attribute) >= limit;
    }
    bool canUse(const Kernel& kernel) const { return !isFull(kernel.attribute) && heldOf(kernel.cid) > 0; }
    bool isLianJinGan() const {
        return any(kernels, [this](const Kernel& kernel) { return canUse(kernel); });
    }

    std::vector<int32_t> lianjinValue;  // by attribute
};

int32_t power() {
    std::vector<Value> property(BeastSoulControl::attributes * 8);
    for (int32_t attribute = 0; attribute < BeastSoulControl::attributes; ++attribute)
        property.at(static_cast<size_t>(BeastSoulControl::idOf(attribute))) =
            session<BeastSoulControl>().valueOf(attribute);
    return ZhanDouLi::eqZhanli(property);
}
const PowerSource kernels(ZhanDouLi::Kernels, power);
const Controller<BeastSoulControl> beastSoulControl;
const RedDot canEat("zb_zhuzao", 1, [] { return session<BeastSoulControl>().isLianJinGan(); });

using Kernel = BeastSoulControl::Kernel;

struct ShouHunItem : shouhun_listUI {
    ShouHunItem() { item.mouseEnabled = false; }
    void dataSource(const Kernel& kernel) {
        item.show(kernel.cid);
        lab_name.text(table("item")[kernel.cid].s("name"));
        lab_num.text("x" + std::to_string(heldOf(kernel.cid)));
        showTishi(*this, session<BeastSoulControl>().canUse(kernel), width() - 40, 5);
    }
};

const OfferRow<ShouHunItem> kernelRow([](const Value& told) {
    const Kernel* known = findIn(session<BeastSoulControl>().kernels, told.i("cid"), &Kernel::cid);
    return known ? *known : Kernel{told.i("cid"), 0, 0};
});

// Feeds the character with kernels of beasts.
class ShouHunView : public shouhunUI {
public:
    ShouHunView() {
        vip_list.scrollBar()->setTishiClip(clip_la);
        vip_list.clickRest = true;
        vip_list.selectHandler(then(&ShouHunView::setSelectPro));
        click(but_fy, [this] { eat(1); });
        click(but_fy1, [this] {
            if (const Kernel* kernel = selected()) eat(static_cast<int32_t>(heldOf(kernel->cid)));
        });
        redrawOn(Events::S_BeastSoulIsTrue, &ShouHunView::refresh);
        server_.reply(Events::S_UseBeastKernel, *this, &ShouHunView::celebrate);
    }
    void startOver() override { vip_list.selectedIndex(-1); }
    void dataSource(const Value&) override {
        SendEvent(Events::S_GetBeastSoulData);
        refresh();
    }

private:
    const Kernel* selected() const { return vip_list.selectedItem<Kernel>(); }

    // What can be used is chosen, until the player chooses himself: the next tap would eat another kind.
    void refresh() {
        const auto& kernels = session<BeastSoulControl>().kernels;
        auto canUse = [this](const Kernel& kernel) { return control_.canUse(kernel); };
        auto first = std::ranges::find_if(kernels, canUse);
        int chosen = vip_list.selectedIndex();
        if (!vip_list.isTapped() && (!selected() || !canUse(*selected())))
            chosen = first == kernels.end() ? 0 : static_cast<int>(first - kernels.begin());
        vip_list.array<ShouHunItem>(kernels);
        Taps::moveOn(vip_list, chosen);
        for (int32_t i = 0; i < BeastSoulControl::attributes; ++i) showBar(i);
    }
    void showBar(int32_t attribute) {
        shouhun_list2UI& bar = *view_sx[attribute];
        int32_t limit = BeastSoulControl::limitOf(attribute), value = control_.valueOf(attribute);
        double full = bar.height(), share = limit ? std::min(1., static_cast<double>(value) / limit) : 0;
        double filled = std::floor(full * share);
        bar.lab_sx.text(BeastSoulControl::nameOf(attribute));
        bar.zhuzao.visible(filled > 0);
        bar.zhuzao.scrollRect({0, full - filled, bar.width(), filled});
    }
    void setSelectPro(int) {
        const Kernel* kernel = selected();
        if (!kernel) return;
        for (int32_t i = 0; i < BeastSoulControl::attributes; ++i) {
            auto place = static_cast<size_t>(i);
            int32_t limit = BeastSoulControl::limitOf(i), value = control_.valueOf(i);
            bool grows = i == kernel->attribute && limit && value < limit;
            lab_s[place]->text(grows ? colored("#55E714", std::to_string(value + kernel->value))
                                     : Html(std::to_string(value)));
            lab_jp[place]->fillIn(value);
            lab_b[place]->fillIn(limit);
            showIf(grows, *lab_jp[place], *lab_b[place]);
        }
        item2.text(table("item")[kernel->cid].s("name"));
    }

    void celebrate(Asked<int32_t> eaten, Asked<int32_t>) {
        for (const Kernel& kernel : session<BeastSoulControl>().kernels) {
            UIBase3D& column = *view_sx[kernel.attribute];
            if (kernel.cid == eaten)
                UIeffadd::playOnceEff(UIeffadd::SHENGJI, column, column.width() / 2, column.height() / 2);
        }
    }

    void eat(int32_t count) {
        constexpr int32_t noMore = 215250, notBeforeRebirth = 215355;
        const Kernel* kernel = selected();
        if (!kernel) return;
        if (control_.isFull(kernel->attribute)) {
            auto last = static_cast<int32_t>(BeastSoulControl::rowOf(kernel->attribute)["max_shuxing"].size()) - 1;
            return alertLanguage(myself().trangeLvl >= last ? noMore : notBeforeRebirth);
        }
        if (!heldOf(kernel->cid)) {
            Prompts::showKuaiJie("shouhun");
            return AlertCode(Texts::itemIsMissing);
        }
        SendEvent(Events::S_UseBeastKernel, kernel->cid, count);
    }

    BeastSoulControl& control_ = session<BeastSoulControl>();
    BaseControl server_;
};

const Registered<ShouHunView> shouHunView;
const Offer<&BeastSoulControl::lianjinValue> onBlackboard("GlobalVar");

// For scripts, which know an attribute by its number among all of them.
struct Entry {
    int32_t cid, part, value;
};
const OfferAs kernelRules[] = {
    {"BeastSoulControl.reqGetBeastSoulData", [] { SendEvent(Events::S_GetBeastSoulData); }},
    {"BeastSoulControl.reqUseBeastKernel",
     [](int32_t cid, int32_t count) { SendEvent(Events::S_UseBeastKernel, cid, count); }, 1},
    {"ItemDataManager.getShouHunArr",
     [] {
         std::vector<Entry> all;
         for (const auto& [cid, attribute, value] : session<BeastSoulControl>().kernels)
             all.push_back({cid, BeastSoulControl::idOf(attribute), value});
         return all;
     }},
    {"ItemDataManager.getMaxValue",
     [](int32_t id) {
         const auto& control = session<BeastSoulControl>();
         for (int32_t attribute = 0; attribute < BeastSoulControl::attributes; ++attribute)
             if (BeastSoulControl::idOf(attribute) == id) return control.isFull(attribute);
         return false;
     }},
    {"ItemDataManager.getPart", &BeastSoulControl::getPart},
};

}  // namespace
