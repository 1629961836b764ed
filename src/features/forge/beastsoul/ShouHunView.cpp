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

// The beast souls (兽魂). The player eats the kernels of beasts, and each kind of kernel increases one of five
// attributes. An attribute has a limit, which rises with the player's rebirths. `attribute` is an index from 0 to 4.
struct BeastSoulControl : BaseControl {
    static constexpr int attributeCount = 5;
    // A kind of kernel, the attribute that it increases, and by how much.
    struct Kernel {
        int32_t cid, attribute, value;
        bool operator==(const Kernel&) const = default;
    };

    std::vector<Kernel> kernels;

    BeastSoulControl() {
        for (int32_t attribute = 0; attribute < attributeCount; ++attribute) {
            const Value &kinds = rowOf(attribute)["item_id"], &gains = rowOf(attribute)["rand_numbers"];
            for (int i = 0; i < static_cast<int>(kinds.size()); ++i)
                kernels.push_back({kinds[i].i(), attribute, gains[i].i()});
        }
        reply(Events::S_GetBeastSoulData, [this](const std::vector<int32_t>& values) {
            lianjinValue = values;
            sendState();
        });
        addEvent(Events::eqdata_update, &BeastSoulControl::sendState);
        // The answer doesn't contain the new attributes, so the client asks for them.
        reply(Events::S_UseBeastKernel, [this] { start(); });
    }
    void start() override { con.Send(Events::S_GetBeastSoulData); }
    void sendState() { SendEvent(Events::S_BeastSoulIsTrue, isLianJinGan()); }

    static const Value& rowOf(int32_t attribute) { return table("yuanshen")[attribute + 1]; }
    // The number that the attribute has among all attributes of the game.
    static int32_t idOf(int32_t attribute) { return getPart(rowOf(attribute)["shuxing_id"]); }
    // Where the attribute differs between the classes, `ids` is a list with an attack for each class. The two attacks
    // of a class have the numbers 2 * class and 2 * class + 1. Otherwise `ids` is a single number.
    static int32_t getPart(const Value& ids) {
        for (const Value& id : ids.items())
            if (id.i() / 2 == myself().faction) return id.i();
        return ids.size() ? ids[0].i() : ids.i();
    }
    static std::string nameOf(int32_t attribute) { return attributeName(idOf(attribute)); }
    // 0 means that there is no limit.
    static int32_t limitOf(int32_t attribute) { return rowOf(attribute)["max_shuxing"][myself().trangeLvl].i(); }

    int32_t valueOf(int32_t attribute) const {
        auto index = static_cast<size_t>(attribute);
        return index < lianjinValue.size() ? lianjinValue[index] : 0;
    }
    bool isFull(int32_t attribute) const {
        int32_t limit = limitOf(attribute);
        return limit && valueOf(attribute) >= limit;
    }
    bool canUse(const Kernel& kernel) const { return !isFull(kernel.attribute) && heldOf(kernel.cid) > 0; }
    bool isLianJinGan() const {
        return any(kernels, [this](const Kernel& kernel) { return canUse(kernel); });
    }

    std::vector<int32_t> lianjinValue;  // the values of the attributes
};

// The combat power that the player has from the kernels.
int32_t power() {
    constexpr size_t allAttributes = 40;
    std::vector<Value> values(allAttributes);  // by the number of the attribute
    for (int32_t attribute = 0; attribute < BeastSoulControl::attributeCount; ++attribute) {
        auto id = static_cast<size_t>(BeastSoulControl::idOf(attribute));
        values.at(id) = session<BeastSoulControl>().valueOf(attribute);
    }
    return ZhanDouLi::eqZhanli(values);
}
const PowerSource kernels(ZhanDouLi::Kernels, power);
const Controller<BeastSoulControl> beastSoulControl;
const RedDot canEat("zb_zhuzao", 1, [] { return session<BeastSoulControl>().isLianJinGan(); });

using Kernel = BeastSoulControl::Kernel;

struct ShouHunItem : shouhun_listUI {
    ShouHunItem() { kernelBox.mouseEnabled = false; }
    void dataSource(const Kernel& kernel) {
        kernelBox.show(kernel.cid);
        nameLabel.text(table("item")[kernel.cid].s("name"));
        countLabel.text("x" + std::to_string(heldOf(kernel.cid)));
        showTishi(*this, session<BeastSoulControl>().canUse(kernel), width() - 40, 5);
    }
};

const OfferRow<ShouHunItem> kernelRow([](const Value& row) {
    int32_t cid = row.i("cid");
    const Kernel* known = findIn(session<BeastSoulControl>().kernels, cid, &Kernel::cid);
    return known ? *known : Kernel{cid, 0, 0};
});

// The page in which the player eats kernels. It shows a list of all kinds, and a bar for each attribute.
class ShouHunView : public shouhunUI {
public:
    ShouHunView() {
        kernelList.scrollBar()->setTishiClip(arrowClip);
        kernelList.clickRest = true;
        kernelList.selectHandler(then(&ShouHunView::showValues));
        click(eatButton, [this] { eat(1); });
        click(eatAllButton, [this] {
            const Kernel* kernel = selected();
            if (kernel) eat(static_cast<int32_t>(heldOf(kernel->cid)));
        });
        redrawOn(Events::S_BeastSoulIsTrue, &ShouHunView::refresh);
        server_.reply(Events::S_UseBeastKernel, *this, &ShouHunView::celebrate);
    }
    void startOver() override { kernelList.selectedIndex(-1); }
    void dataSource(const Value&) override {
        SendEvent(Events::S_GetBeastSoulData);
        refresh();
    }

private:
    const Kernel* selected() const { return kernelList.selectedItem<Kernel>(); }

    // Selects the first kernel that the player can eat. A kernel that he has tapped stays selected: otherwise the next
    // tap on the button would eat a kernel of another kind.
    void refresh() {
        const auto& kernels = control_.kernels;
        auto canUse = [this](const Kernel& kernel) { return control_.canUse(kernel); };
        int row = kernelList.selectedIndex();
        bool isUsable = selected() && canUse(*selected());
        if (!kernelList.isTapped() && !isUsable) {
            auto firstUsable = std::ranges::find_if(kernels, canUse);
            row = firstUsable == kernels.end() ? 0 : static_cast<int>(firstUsable - kernels.begin());
        }
        kernelList.array<ShouHunItem>(kernels);
        Taps::moveOn(kernelList, row);
        for (int32_t attribute = 0; attribute < BeastSoulControl::attributeCount; ++attribute) showBar(attribute);
    }
    // The bar of an attribute fills up from below, and is full at the limit.
    void showBar(int32_t attribute) {
        shouhun_list2UI& bar = *barView[attribute];
        int32_t limit = BeastSoulControl::limitOf(attribute), value = control_.valueOf(attribute);
        double share = limit ? std::min(1., static_cast<double>(value) / limit) : 0;
        double filledHeight = std::floor(bar.height() * share);
        bar.attributeLabel.text(BeastSoulControl::nameOf(attribute));
        bar.filledImage.visible(filledHeight > 0);
        bar.filledImage.scrollRect({0, bar.height() - filledHeight, bar.width(), filledHeight});
    }
    // Shows the attributes. For the one that the selected kernel increases, the new value is shown in green.
    void showValues(int) {
        const Kernel* kernel = selected();
        if (!kernel) return;
        for (int32_t attribute = 0; attribute < BeastSoulControl::attributeCount; ++attribute) {
            auto i = static_cast<size_t>(attribute);
            int32_t limit = BeastSoulControl::limitOf(attribute), value = control_.valueOf(attribute);
            bool isIncreased = attribute == kernel->attribute && limit && value < limit;
            if (isIncreased) valueLabel[i]->text(colored("#55E714", std::to_string(value + kernel->value)));
            else valueLabel[i]->text(std::to_string(value));
            presentLabel[i]->fillIn(value);
            limitLabel[i]->fillIn(limit);
            showIf(isIncreased, *presentLabel[i], *limitLabel[i]);
        }
        nameLabel.text(table("item")[kernel->cid].s("name"));
    }

    void celebrate(Asked<int32_t> eatenCid, Asked<int32_t>) {
        for (const Kernel& kernel : control_.kernels) {
            if (kernel.cid != eatenCid) continue;
            UIBase3D& bar = *barView[kernel.attribute];
            UIeffadd::playOnceEff(UIeffadd::SHENGJI, bar, bar.width() / 2, bar.height() / 2);
        }
    }

    // Eats kernels of the selected kind. If their attribute has reached its limit, the player is told so.
    void eat(int32_t count) {
        constexpr int32_t isHighest = 215250, fullUntilRebirth = 215355;
        const Kernel* kernel = selected();
        if (!kernel) return;
        if (control_.isFull(kernel->attribute)) {
            const Value& limitsByRebirths = BeastSoulControl::rowOf(kernel->attribute)["max_shuxing"];
            bool isLastLimit = myself().trangeLvl >= static_cast<int32_t>(limitsByRebirths.size()) - 1;
            return alertLanguage(isLastLimit ? isHighest : fullUntilRebirth);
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
const Offer<&BeastSoulControl::lianjinValue> attributeValues("GlobalVar");

// For scripts: a kernel. `part` is the number that the attribute has among all attributes of the game.
struct Entry {
    int32_t cid, part, value;
};
const OfferAs kernelRules[] = {
    {"BeastSoulControl.reqGetBeastSoulData", [] { SendEvent(Events::S_GetBeastSoulData); }},
    {"BeastSoulControl.reqUseBeastKernel",
     [](int32_t cid, int32_t count) { SendEvent(Events::S_UseBeastKernel, cid, count); }, 1},
    {"ItemDataManager.getShouHunArr",
     [] {
         std::vector<Entry> entries;
         for (const auto& [cid, attribute, value] : session<BeastSoulControl>().kernels)
             entries.push_back({cid, BeastSoulControl::idOf(attribute), value});
         return entries;
     }},
    {"ItemDataManager.getMaxValue",
     [](int32_t id) {
         const auto& control = session<BeastSoulControl>();
         for (int32_t attribute = 0; attribute < BeastSoulControl::attributeCount; ++attribute)
             if (BeastSoulControl::idOf(attribute) == id) return control.isFull(attribute);
         return false;
     }},
    {"ItemDataManager.getPart", &BeastSoulControl::getPart},
};

}  // namespace
