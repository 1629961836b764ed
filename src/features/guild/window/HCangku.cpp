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
// Texts of the game. The first two are lists for the menu of levels: the names of its entries, and the level with which
// each of them ends.
constexpr int32_t levelRanges = 215422, levelLimits = 215423, askToDestroyItem = 100528, askToDestroyRange = 1016249,
                  askToDestroyAll = 215424;

// The window in which the leader sets from which level on members may take equipment out of the store.
class HCangkuSheZhi : public hanghui_cangkutishiUI {
public:
    HCangkuSheZhi() {
        closeOther = false;
        addEvent(Events::membershipEnds, [this] { close(); });
        std::vector<std::string> texts;
        for (const Option& option : options) texts.push_back(option.text);
        levelMenu.fill(texts);
        levelMenu.choose(then(&HCangkuSheZhi::choose));
        click(levelButton, [this] { levelMenu.turn(); });
        click(okButton, &HCangkuSheZhi::save);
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
        levelButton.label(options[index].text);
        showIf(false, levelMenu);
    }
    // Sends the chosen level to the server. The same command has the setting whether applicants are accepted
    // automatically, which stays as it is.
    void save() {
        bool isOpen = session<UserData>().hcData.zidong == 0;
        if (myself().familyState == Guild::Leader) SendEvent(Events::s_zidongfamily, isOpen, options[chosen_].level);
    }

    int chosen_ = 0;
};

// The page with the store of the guild (行会仓库). Members put equipment from their bags into it, for which they get
// contribution points. With these points they can take other equipment out.
class HCangku : public hanghui_cangkuUI {
public:
    HCangku() {
        bag_.showNeeds = store_.showNeeds = true;
        levelsMenu.fillFrom(levelRanges);
        levelsMenu.choose(then(&HCangku::chooseRange));
        chooseRange(0);
        click(levelsButton, [this] { levelsMenu.turn(); });
        for (CheckBox* box : {&ownClassCheck, &affordableCheck}) click(*box, &HCangku::showLater);
        click(destroyButton, &HCangku::destroySelected);
        click(destroyManyButton, [this] { MessageAlert({askToDestroy, range_}); });
        click(settingsButton, [this] { settings_->show(); });
        listenForChanges();
    }
    void startOver() override { showIf(false, levelsMenu); }
    void addedToStage() override {
        session<ItemDataManager>().hanghuicangku = true;
        if (myself().familyId) server_.con.Send(openGuildStore);
        showButtons();
        showLater();
    }
    void removedFromStage() override { session<ItemDataManager>().hanghuicangku = false; }

private:
    void listenForChanges() {
        // The content of the store: all items, a new one, and one that is gone.
        addEvent(Events::setCangkulist, &HCangku::keepItems);
        addEvent(Events::addchangku, [this](const ItemDataManager::Item& item) {
            if (item) setSlot(item->id, item);
        });
        addEvent(Events::delchangku, [this](int32_t seq) { setSlot(seq, nullptr); });
        // The player's contribution points, his bag, and his post in the guild.
        addEvent(Events::r_myfamilyinfo, &HCangku::showLater);
        addEvent(Events::r_bagListdata, &HCangku::showLater);
        addEvent(Events::updateproconts, &HCangku::showLater);
        addEvent(Events::s_familychange, &HCangku::showButtons);
    }
    void keepItems(const std::vector<ItemDataManager::Item>& items, int32_t) {
        auto shownItems = items;
        shownItems.resize(std::min(items.size(), mostSlots));
        session<ItemDataManager>().setContainer(SequenceUtil::shcCangku, std::move(shownItems));
        showLater();
    }
    // Puts an item into a slot of the store, or empties the slot if `item` is null. Slot 0 empties the whole store.
    void setSlot(int32_t seq, const ItemDataManager::Item& item) {
        auto& containers = session<ItemDataManager>();
        ItemDataManager::Items stored;
        if (seq) {
            stored = containers.getContainer(SequenceUtil::shcCangku);
            size_t index = static_cast<size_t>(seq - SequenceUtil::shcCangku - 1);
            if (index < mostSlots) {
                stored.resize(std::max(stored.size(), index + 1));
                stored[index] = item;
            }
        }
        containers.setContainer(SequenceUtil::shcCangku, std::move(stored));
        showLater();
    }
    void showButtons() { showIf(Guild::isLeading(), destroyButton, destroyManyButton, settingsButton); }

    // The server often sends many changes at once, so the page is redrawn a moment after the last one.
    void showLater() { doOnce(50, &HCangku::showItems); }
    // Shows the player's contribution points, the equipment in his bag that he can give, and the items of the store
    // that pass his filters, with the highest level first.
    void showItems() {
        contributionLabel.text(std::to_string(session<UserData>().hcData.gongxian));
        std::vector<Item> giveable, stored;
        for (const auto& item : session<ItemDataManager>().itemarr()) {
            auto* equip = dynamic_cast<const EquipVO*>(item.get());
            bool canBeGiven = equip && !equip->bind && equip->juanxian;
            if (canBeGiven) giveable.push_back(item);
        }
        for (const auto& item : session<ItemDataManager>().getContainer(SequenceUtil::shcCangku))
            if (item && passesFilters(*item)) stored.push_back(item);
        sortBy(stored, [](const Item& item) { return -static_cast<const PropsVO&>(*item).uselvl; });
        bag_.setData(giveable);
        store_.setData(stored);
    }
    // Whether the player wants to see this item of the store: by its level, and by the two boxes that he can tick.
    bool passesFilters(const PropsVO& item) const {
        auto [from, to] = levelsOf(range_);
        if (item.uselvl < from || item.uselvl >= to) return false;
        if (ownClassCheck.selected() && item.job != myself().faction) return false;
        return !affordableCheck.selected() ||
               table("item")[item.cid].i("buy_exp") <= session<UserData>().hcData.gongxian;
    }
    // The first level of an entry in the menu, and the level behind its last one. Entry 0 stands for all levels.
    static std::pair<int32_t, int32_t> levelsOf(int range) {
        auto limit = [](int index) { return toInt(toNumber(languageList(levelLimits, static_cast<size_t>(index)))); };
        if (range == 0) return {0, 99999};
        return {limit(range - 1), limit(range)};
    }
    void chooseRange(int range) {
        if (range < 0) return;
        range_ = range;
        levelsButton.label(languageList(levelRanges, static_cast<size_t>(range)));
        showIf(false, levelsMenu);
        showLater();
    }

    void destroySelected() {
        auto item = std::dynamic_pointer_cast<const PropsVO>(store_.selected());
        if (!item) return;
        auto asking = [](const OwnSlot& slot) -> Asking {
            auto item = slot.find();
            if (!item) return {};
            return {language(askToDestroyItem, item->name),
                    {Events::s_cuihuicangku, item->id, static_cast<int32_t>(item->counts)}};
        };
        MessageAlert({asking, OwnSlot(*item)});
    }
    // The question before all stored items of an entry in the menu are destroyed. It contains the number of these
    // items, because other members may add some while the player reads it.
    static Asking askToDestroy(int range) {
        bool isAll = range == 0;
        std::optional<std::vector<int32_t>> levels;
        if (!isAll) levels = allLevelsOf(range);
        auto isMeant = [&](const auto& item) {
            return item && (isAll || has(*levels, table("item")[item->cid].i("lvl")));
        };
        auto count = std::ranges::count_if(session<ItemDataManager>().getContainer(SequenceUtil::shcCangku), isMeant);
        if (!count) {
            Alert("没有可以摧毁的物品");
            return Asking();
        }
        std::string nameOfRange = languageList(levelRanges, static_cast<size_t>(range));
        std::string question = isAll ? language(askToDestroyAll) : language(askToDestroyRange, nameOfRange, "");
        return {question + "（共" + std::to_string(count) + "件）", {Events::s_cuihuicangku, 0, 0, levels}};
    }
    static std::vector<int32_t> allLevelsOf(int range) {
        auto [from, to] = levelsOf(range);
        std::vector<int32_t> levels;
        for (int32_t level = std::max(from, 1); level < to; ++level) levels.push_back(level);
        return levels;
    }

    int range_ = 0;  // the selected entry in the menu of levels
    const std::shared_ptr<HCangkuSheZhi> settings_ = makeObject<HCangkuSheZhi>();
    const ListItemPanel::Look look_{.row = 5, .col = 72, .offx = 10, .offy = 10, .listY = 4.5};
    ListItemPanel& bag_ = addOver<ListItemPanel>(bagBox, "hbag", look_);
    ListItemPanel& store_ = addOver<ListItemPanel>(storeBox, "hcangku", look_);
    BaseControl server_;
};

const Registered<HCangku> hCangku;

// For scripts.
const OnScript<> contentsEvent("s_h_shop", [] { Send(openGuildStore); });

}  // namespace
