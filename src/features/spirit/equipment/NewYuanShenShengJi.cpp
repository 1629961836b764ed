#include "features/spirit/equipment/events.h"
#include "features/spirit/equipment/SpiritPage.h"
#include "gamedata/events.h"
#include "gamedata/Today.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/whyDear.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "velm/Tween.h"
#include "yuanshen_shengji_geziUI.h"
#include "yuanshen_shengji_weiUI.h"
#include "yuanshen_shengji_youUI.h"
#include "yuanshen_shengjiUI.h"

namespace {

using Piece = NewYuanShenGan::Piece;
using Pieces = NewYuanShenGan::Pieces;

constexpr size_t cellCount = 20;

// A cell for a spirit that can be used up to raise the level of another.
struct Material {
    Piece data;          // null for an empty cell
    bool isgou = false;  // the player has ticked it
};

struct Cailiao : yuanshen_shengji_geziUI {
    Cailiao() {
        itemSlot.showTips = false;
        addButton.mouseEnabled = false;
    }
    void dataSource(const Material& shown) {
        itemSlot.data(shown.data);
        showIf(!shown.data, slotImage, addButton);
        showIf(shown.data != nullptr, itemSlot);
        showIf(shown.data && shown.isgou, tickImage);
    }
};

struct ShengJiOne : SpiritPlus<yuanshen_shengji_weiUI, NewYuanShenBag::RaiseLevel> {};

// The page on which the level of a worn spirit is raised. The player uses up other spirits of its group. The stars
// limit its level, and there is a limit for the experience of each day.
struct ShengJiTwo : yuanshen_shengji_youUI {
    NewYuanShenGan& rules = session<NewYuanShenGan>();
    ProTextShow attributes;
    std::vector<Material> material{cellCount};
    int32_t part = 0;      // the part of the spirit
    int32_t gain = 0;      // the experience that the ticked spirits would bring
    int32_t maxLevel = 0;  // the highest level with its present stars
    Today<int32_t> today;  // the experience that all spirits have got today

    ShengJiTwo() {
        // The components of the rows with attributes: the labels, the arrows and the backgrounds.
        attributes.setArr(attributeLabel, presentValueLabel, nextValueLabel);
        attributes.setJianArr(arrowImage);
        attributes.setImglabArr(rowImage);
        materialList.clickRest = true;  // a second tap on a cell also calls tapped()
        materialList.selectHandler(then(&ShengJiTwo::tapped));
        click(spiritView, [] { session<NewYuanShenBag>().showView(NewYuanShenBag::RaiseLevel); });
        click(chooseButton, &ShengJiTwo::chooseMaterial);
        click(raiseButton, &ShengJiTwo::rise);
        // The player has chosen spirits in the bag. They are put into free cells, and all of them are ticked.
        addEvent(Events::shengji_yuanshen, [this](const Pieces& chosen) {
            auto tickAll = [](const Piece&) { return true; };
            place(chosen, tickAll);
        });
        addEvent(Events::up_expnum_yuanshen, &ShengJiTwo::showToday);
        // The server reports the used spirits and the changed one in separate messages, so the page waits for both.
        addEvent(Events::return_shengji_yuanshen, [this] {
            UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 260, 250);
            SendEvent(Events::s_expnum_yuanshen);
            doOnce(50, &ShengJiTwo::fill);
        });
        // The worn spirits or those in the bag have changed.
        addEvent({Events::r_yuanbagdata, Events::r_yuanshengtujian}, [this] { doOnce(50, &ShengJiTwo::refresh); });
    }
    void dataSource(const Value& part) override { showSpirit(part.i()); }
    // Asks the server how much experience the spirits have got today, because that may have changed while the page
    // wasn't shown.
    void addedToStage() override {
        if (part) SendEvent(Events::s_expnum_yuanshen);
    }

    // Updates the page after a change. The spirits in the cells stay there as long as the player has them. New ones
    // aren't added, because he could use them up by mistake.
    void refresh() {
        if (!part || !scene()) return;
        showWorn();
        Pieces carried = rules.carried();
        for (Material& cell : material) {
            int index = placeOf(keyOf(cell.data), carried);
            cell = index < 0 ? Material{} : Material{carried[static_cast<size_t>(index)], cell.isgou};
        }
        showMaterial();
    }
    void showSpirit(int32_t chosen) {
        part = chosen;
        SendEvent(Events::s_expnum_yuanshen);
        showWorn();
        fill();
    }
    void showWorn() {
        spiritView.dataSource(SpiritChoice{part});
        showLevel();
    }
    // Fills the cells with spirits that the player can use up. Most of them are ticked from the start. Not ticked are
    // valuable ones, those with a higher quality than the worn spirit, and those that the player has unticked before.
    void fill() {
        Piece worn = rules.wornOn(part);
        std::vector<Material> before = std::exchange(material, std::vector<Material>(cellCount));
        place(usableSpirits(), [&](const Piece& piece) {
            auto known = std::ranges::find(before, keyOf(piece), [](const Material& cell) { return keyOf(cell.data); });
            bool wasUnticked = known != before.end() && !known->isgou;
            bool isPlain = whyDear(*piece).empty() && worn && piece->color <= worn->color;
            return isPlain && !wasUnticked;
        });
        materialList.scrollTo(0);
    }
    // The spirits in the bag that are for the same group of parts as the worn one, and that are new, so that no level
    // and no star would be lost. The player can put others into the cells himself.
    Pieces usableSpirits() const {
        Pieces pieces = rules.carried();
        const Spirits::Parts* group = rules.groupOf(part);
        drop(pieces, [&](const Piece& piece) {
            return NewYuanShenGan::isGrown(*piece) || !group || !has(*group, piece->part);
        });
        return pieces;
    }
    // Puts spirits into free cells. `isTicked` is called for each spirit and returns whether it is ticked.
    template <class F> void place(const Pieces& pieces, F isTicked) {
        for (const Piece& piece : pieces) {
            auto free = std::ranges::find(material, nullptr, &Material::data);
            if (free == material.end()) break;
            *free = {piece, isTicked(piece)};
        }
        showMaterial();
    }
    // Shows the cells, and the experience that the ticked spirits would bring.
    void showMaterial() {
        gain = 0;
        rules.chosenMaterial.clear();
        for (const Material& cell : material) {
            if (cell.data) rules.chosenMaterial.push_back(cell.data);
            if (cell.isgou) gain += Spirits::levelRow(cell.data->part, cell.data->lucky).i("get_experice");
        }
        gainLabel.fillIn(gain);
        materialList.array<Cailiao>(material);
    }
    void showToday(int32_t experience) {
        *today = experience;
        int32_t most = NewYuanShenGan::dayLimit();
        todayLabel.fillIn(std::min(experience, most), most);
    }

    // Shows the level of the worn spirit, its experience, and its attributes now and at the next level.
    void showLevel() {
        Piece worn = rules.wornOn(part);
        int32_t level = worn ? worn->lucky : 0, experience = worn ? worn->regnum : 0;
        const Value &row = Spirits::levelRow(part, std::max(level, 1)), &next = Spirits::levelRow(part, level + 1);
        attributes.setGrowth(row["property"], next["property"], myself().faction);
        int32_t needed = row.i("experice");
        Tween::to(experienceBar, 0.2, {.value = needed ? std::min(1., double(experience) / needed) : 0});
        experienceLabel.text(std::to_string(experience) + "/" + std::to_string(needed));
        maxLevel = Spirits::starRow(worn ? worn->reglvl : 0).i("max_level", maxLevel);
        levelLabel.fillIn(level, maxLevel);
    }

    // A tap on a cell ticks or unticks its spirit. For an empty cell the bag opens.
    void tapped(int index) {
        if (index < 0 || index >= std::ssize(material)) return;
        materialList.selectedIndex(-1);
        Material& cell = material[index];
        if (!cell.data) return chooseMaterial();
        cell.isgou = !cell.isgou;
        showMaterial();
    }
    void chooseMaterial() {
        auto& bag = session<NewYuanShenBag>();
        bag.showView(NewYuanShenBag::UseUp);
        bag.showGroupOf(part);
    }

    // Raises the level of the worn spirit. The ticked spirits are used up for that, so the player is asked before.
    void rise() {
        constexpr int32_t nothingTicked = 21467, starNeeded = 21468, noMoreToday = 21469;
        Piece worn = rules.wornOn(part);
        int32_t leftToday = NewYuanShenGan::dayLimit() - *today;
        std::vector<OwnSlot> used;
        for (const Material& cell : material)
            if (cell.isgou) used.push_back(*cell.data);  // the player has ticked this spirit
        if (used.empty()) return alertLanguage(nothingTicked);
        if (!worn) return;
        int32_t level = worn->lucky;
        if (level >= maxLevel) return alertLanguage(starNeeded);
        if (leftToday <= 0) return alertLanguage(noMoreToday);
        int32_t limit = gain > leftToday ? leftToday : 0;
        MessageAlert({raising, part, used, limit}, {.cancel = true});
    }
    // The question before spirits are used up. If they bring more experience than the spirit may still get today,
    // `limit` is the amount that it may get, and the player is warned that the rest is lost. With `limit` = 0 nothing
    // is lost.
    static Asking raising(int32_t part, const std::vector<OwnSlot>& used, int32_t limit) {
        constexpr int32_t restIsLost = 21470;
        Deal deal{.things = used, .note = limit ? language(restIsLost, limit, limit) : "", .namesAll = limit > 0};
        return deal.asking("{0}喂掉后就没有了，确定吗？", {Events::send_yuanshen_shengji, part, used});
    }
};

struct NewYuanShenShengJi : SpiritPage<yuanshen_shengjiUI, NewYuanShenBag::RaiseLevel> {};

const Registered<NewYuanShenShengJi, ShengJiOne, ShengJiTwo> newYuanShenShengJi;
const OfferRow<Cailiao> materialRow([](const Value& record) {
    using Placed = std::optional<Piece>;
    return Material{fromScript<Placed>(fromValue(record["data"])).value_or(nullptr), record["isgou"].truthy()};
});
const OfferMember risesOnPage[] = {{"setBossData", setSpirit<NewYuanShenShengJi>},
                                   {"setBossData", setSpirit<ShengJiTwo>}};

}  // namespace
