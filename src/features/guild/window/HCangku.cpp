#include "base/number.h"
#include "combat/events.h"
#include "features/guild/events.h"
#include "features/guild/HanghuiNewControl.h"
#include "features/guild/messages.h"
#include "features/guild/window/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/UserData.h"
#include "hanghui_cangkutishiUI.h"
#include "hanghui_cangkuUI.h"
#include "net/ScriptRows.h"
#include "screens/widgets/ListItemPanel.h"
#include "world/replication/events.h"

namespace {

using Guild = HanghuiNewControl;
using Item = Hooks::Item;

constexpr size_t mostSlots = 360;

// From which level on members may take equipment out.
class HCangkuSheZhi : public hanghui_cangkutishiUI {
public:
    HCangkuSheZhi() {
        closeOther = false;
        addEvent(Events::membershipEnds, [this] { close(); });
        std::vector<std::string> texts;
        for (const Option& option : options) texts.push_back(option.text);
        list1.fill(texts);
        list1.choose(then(&HCangkuSheZhi::choose));
        click(combo_wp, [this] { list1.turn(); });
        click(but_1, [this] {
            const Hhvo& guild = session<UserData>().hcData;
            if (myself().familyState == Guild::Leader)
                SendEvent(Events::s_zidongfamily, guild.zidong == 0, options[chosen_].level);
        });
    }
    void startOver() override {
        for (int i = 0; i < static_cast<int>(std::size(options)); ++i)
            if (options[i].level == session<UserData>().hcData.cangkuLvl) choose(i);
    }

private:
    struct Option {
        const char* text;
        int32_t level;
    };
    static constexpr Option options[] = {{"无", 0},         {"1转以上", 1001}, {"3转以上", 1003}, {"5转以上", 1005},
                                         {"7转以上", 1007}, {"9转以上", 1009}, {"11转以上", 1011}};
    void choose(int index) {
        if (index < 0) return;
        chosen_ = index;
        combo_wp.label(options[index].text);
        showIf(false, list1);
    }

    int chosen_ = 0;
};

// What members give to the guild, and may take for what they have done for it.
class HCangku : public hanghui_cangkuUI {
public:
    HCangku() {
        bag_.showNeeds = store_.showNeeds = true;
        list1.fillFrom(215422);
        list1.choose(then(&HCangku::chooseBand));
        chooseBand(0);
        click(combo_wp, [this] { list1.turn(); });
        for (CheckBox* box : {&check_zs, &check_ds}) click(*box, &HCangku::showLater);
        click(but_cuihui, &HCangku::destroy);
        click(but_yijian, [this] { MessageAlert({destroyingBand, band_}); });
        click(but_warehouse, [this] { settings_->show(); });
        addEvent(Events::setCangkulist, &HCangku::ReturnData);
        addEvent(Events::addchangku, [this](const ItemDataManager::Item& item) {
            if (item) put(item->id, item);
        });
        addEvent(Events::delchangku, [this](int32_t seq) { put(seq, nullptr); });
        addEvent(Events::r_myfamilyinfo, &HCangku::showLater);  // with other points he may take other things
        addEvent(Events::r_bagListdata, &HCangku::showLater);
        addEvent(Events::updateproconts, &HCangku::showLater);
        addEvent(Events::s_familychange, &HCangku::showButtons);
    }
    void startOver() override { showIf(false, list1); }
    void addedToStage() override {
        session<ItemDataManager>().hanghuicangku = true;
        if (myself().familyId) server_.con.Send(openGuildStore);
        showButtons();
        showLater();
    }
    void removedFromStage() override { session<ItemDataManager>().hanghuicangku = false; }

private:
    void ReturnData(const std::vector<ItemDataManager::Item>& items, int32_t) {
        auto end = items.begin() + static_cast<ptrdiff_t>(std::min(items.size(), mostSlots));
        session<ItemDataManager>().setContainer(SequenceUtil::shcCangku, {items.begin(), end});
        showLater();
    }
    // 0 stands for all slots.
    void put(int32_t seq, const ItemDataManager::Item& item) {
        auto& store = session<ItemDataManager>();
        auto all = seq ? store.getContainer(SequenceUtil::shcCangku) : ItemDataManager::Items();
        size_t place = static_cast<size_t>(seq - SequenceUtil::shcCangku - 1);
        if (seq && place < mostSlots) {
            all.resize(std::max(all.size(), place + 1));
            all[place] = item;
        }
        store.setContainer(SequenceUtil::shcCangku, std::move(all));
        showLater();
    }
    void showButtons() { showIf(Guild::isLeading(), but_cuihui, but_yijian, but_warehouse); }

    // Changes come in bursts.
    void showLater() { doOnce(50, &HCangku::showItems); }
    void showItems() {
        lab_juanxianzhi.text(std::to_string(session<UserData>().hcData.gongxian));
        std::vector<Item> own, stored;
        for (const auto& item : session<ItemDataManager>().itemarr()) {
            auto* equip = dynamic_cast<const EquipVO*>(item.get());
            if (equip && !equip->bind && equip->juanxian) own.push_back(item);
        }
        for (const auto& item : session<ItemDataManager>().getContainer(SequenceUtil::shcCangku))
            if (item && isWanted(*item)) stored.push_back(item);
        sortBy(stored, [](const Item& item) { return -static_cast<const PropsVO&>(*item).uselvl; });
        bag_.setData(own);
        store_.setData(stored);
    }
    bool isWanted(const PropsVO& item) const {
        auto [from, to] = boundsOf(band_);
        return item.uselvl >= from && item.uselvl < to && (!check_zs.selected() || item.job == myself().faction) &&
               (!check_ds.selected() || table("item")[item.cid].i("buy_exp") <= session<UserData>().hcData.gongxian);
    }
    // Of the levels of a band, from the first to behind the last.
    static std::pair<int32_t, int32_t> boundsOf(int band) {
        auto bound = [](int band) { return toInt(toNumber(languageList(215423, static_cast<size_t>(band)))); };
        return band ? std::pair(bound(band - 1), bound(band)) : std::pair(0, 99999);
    }
    void chooseBand(int band) {
        if (band < 0) return;
        band_ = band;
        combo_wp.label(languageList(215422, static_cast<size_t>(band)));
        showIf(false, list1);
        showLater();
    }

    void destroy() {
        auto item = std::dynamic_pointer_cast<const PropsVO>(store_.selected());
        if (!item) return;
        auto destroying = [](const OwnSlot& asked) -> Asking {
            auto item = asked.find();
            if (!item) return {};
            return {language(100528, item->name),
                    {Events::s_cuihuicangku, item->id, static_cast<int32_t>(item->counts)}};
        };
        MessageAlert({destroying, OwnSlot(*item)});
    }
    static Asking destroyingBand(int band) {
        std::vector<int32_t> levels;
        auto [from, to] = boundsOf(band);
        for (int32_t level = std::max(from, 1); band && level < to; ++level) levels.push_back(level);
        // Members put more in while he reads, so it says how many there are.
        auto count = std::ranges::count_if(
            session<ItemDataManager>().getContainer(SequenceUtil::shcCangku),
            [&](const auto& item) { return item && (!band || has(levels, table("item")[item->cid].i("lvl"))); });
        if (!count) {
            Alert("没有可以摧毁的物品");
            return Asking();
        }
        std::string question =
            band ? language(1016249, languageList(215422, static_cast<size_t>(band)), "") : language(215424);
        return {question + "（共" + std::to_string(count) + "件）",
                {Events::s_cuihuicangku, 0, 0, band ? std::optional(levels) : std::nullopt}};
    }

    int band_ = 0;
    const std::shared_ptr<HCangkuSheZhi> settings_ = makeObject<HCangkuSheZhi>();
    const ListItemPanel::Look look_{.row = 5, .col = 72, .offx = 10, .offy = 10, .listY = 4.5};
    ListItemPanel& bag_ = addOver<ListItemPanel>(vie_bag, "hbag", look_);
    ListItemPanel& store_ = addOver<ListItemPanel>(vie_cangku, "hcangku", look_);
    BaseControl server_;
};

const Registered<HCangku> hCangku;

// For scripts.
const OnScript<> contentsEvent("s_h_shop", [] { Send(openGuildStore); });

}  // namespace
