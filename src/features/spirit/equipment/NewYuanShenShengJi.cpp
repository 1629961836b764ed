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

constexpr size_t cells = 20;

struct Material {
    Piece data;
    bool isgou = false;  // ticked
};

struct Cailiao : yuanshen_shengji_geziUI {
    Cailiao() {
        item.showTips = false;
        btn_jiahao.mouseEnabled = false;
    }
    void dataSource(const Material& shown) {
        item.data(shown.data);
        showIf(!shown.data, gezi, btn_jiahao);
        showIf(shown.data != nullptr, item);
        showIf(shown.data && shown.isgou, gou);
    }
};

struct ShengJiOne : SpiritPlus<yuanshen_shengji_weiUI, NewYuanShenBag::SHENG_JI> {};

// Spirits are fed with others of their group, as far as their stars and the day allow.
struct ShengJiTwo : yuanshen_shengji_youUI {
    NewYuanShenGan& rules = session<NewYuanShenGan>();
    ProTextShow attributes;
    std::vector<Material> material{cells};
    int32_t part = 0, gain = 0, maxLevel = 0;
    Today<int32_t> today;

    ShengJiTwo() {
        attributes.setArr(lab_name, std::array{&lab_1, &lab_2, &lab_3}, std::array{&lab_4, &lab_5, &lab_6});
        attributes.setJianArr(xiajie);
        attributes.setImglabArr(test_bar);
        list_gezi.clickRest = true;
        list_gezi.selectHandler(then(&ShengJiTwo::tapped));
        click(view_yuanshen, [] { session<NewYuanShenBag>().showView(NewYuanShenBag::SHENG_JI); });
        click(btn_fr, &ShengJiTwo::chooseMaterial);
        click(btn_ts, &ShengJiTwo::rise);
        addEvent(Events::shengji_yuanshen,
                 [this](const Pieces& chosen) { place(chosen, [](const Piece&) { return true; }); });
        addEvent(Events::up_expnum_yuanshen, &ShengJiTwo::showToday);
        // What was fed goes, and the worn one changes, each with a message of its own.
        addEvent(Events::return_shengji_yuanshen, [this] {
            UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 260, 250);
            SendEvent(Events::s_expnum_yuanshen);
            doOnce(50, &ShengJiTwo::fill);
        });
        addEvent({Events::r_yuanbagdata, Events::r_yuanshengtujian}, [this] { doOnce(50, &ShengJiTwo::refresh); });
    }
    void dataSource(const Value& chosen) override { setBossData(chosen.i()); }
    void addedToStage() override {
        if (part) SendEvent(Events::s_expnum_yuanshen);  // he may have fed it with the last link, or yesterday
    }

    // What lies there stays as long as the player has it. What comes meanwhile isn't fed by itself.
    void refresh() {
        if (!part || !scene()) return;
        showWorn();
        Pieces carried = rules.carried();
        for (Material& cell : material) {
            int place = placeOf(keyOf(cell.data), carried);
            cell = place < 0 ? Material{} : Material{carried[static_cast<size_t>(place)], cell.isgou};
        }
        showMaterial();
    }
    void setBossData(int32_t chosen) {
        part = chosen;
        SendEvent(Events::s_expnum_yuanshen);
        showWorn();
        fill();
    }
    void showWorn() {
        view_yuanshen.dataSource(SpiritChoice{part});
        showLevel();
    }
    // What is dear to the player or better than the one that eats it he has to tick himself, and what he has left out
    // stays out.
    void fill() {
        Piece worn = rules.getPartEquip(part);
        std::vector<Material> before(cells);
        before.swap(material);
        place(food(), [&](const Piece& piece) {
            auto known = std::ranges::find(before, keyOf(piece), [](const Material& cell) { return keyOf(cell.data); });
            bool isPlain = whyDear(*piece).empty() && worn && piece->color <= worn->color;
            return isPlain && (known == before.end() || known->isgou);
        });
        list_gezi.scrollTo(0);
    }
    // Only what hasn't grown itself goes in by itself.
    Pieces food() const {
        Pieces all = rules.carried();
        const Spirits::Parts* group = rules.getItemPar(part);
        drop(all, [&](const Piece& piece) {
            return NewYuanShenGan::isGrown(*piece) || !group || !has(*group, piece->part);
        });
        return all;
    }
    template <class F> void place(const Pieces& pieces, F isTicked) {
        for (const Piece& piece : pieces) {
            auto free = std::ranges::find(material, nullptr, &Material::data);
            if (free == material.end()) break;
            *free = {piece, isTicked(piece)};
        }
        showMaterial();
    }
    void showMaterial() {
        gain = 0;
        rules.arrYuanData.clear();
        for (const Material& cell : material) {
            if (cell.data) rules.arrYuanData.push_back(cell.data);
            if (cell.isgou) gain += Spirits::levelRow(cell.data->part, cell.data->lucky).i("get_experice");
        }
        lab_exp.fillIn(gain);
        list_gezi.array<Cailiao>(material);
    }
    void showToday(int32_t fed) {
        *today = fed;
        int32_t most = NewYuanShenGan::dayLimit();
        lab_8.fillIn(std::min(fed, most), most);
    }

    void showLevel() {
        Piece worn = rules.getPartEquip(part);
        int32_t level = worn ? worn->lucky : 0, progress = worn ? worn->regnum : 0;
        const Value &row = Spirits::levelRow(part, std::max(level, 1)), &next = Spirits::levelRow(part, level + 1);
        attributes.setGrowth(row["property"], next["property"], myself().faction);
        int32_t needed = row.i("experice");
        Tween::to(jinengtiao, 0.2, {.value = needed ? std::min(1., double(progress) / needed) : 0});
        lab_jindu.text(std::to_string(progress) + "/" + std::to_string(needed));
        maxLevel = Spirits::starRow(worn ? worn->reglvl : 0).i("max_level", maxLevel);
        lab_dengji.fillIn(level, maxLevel);
    }

    void tapped(int index) {
        if (index < 0 || index >= std::ssize(material)) return;
        list_gezi.selectedIndex(-1);
        Material& cell = material[index];
        if (!cell.data) return chooseMaterial();
        cell.isgou = !cell.isgou;
        showMaterial();
    }
    void chooseMaterial() {
        auto& bag = session<NewYuanShenBag>();
        bag.showView(NewYuanShenBag::SHENG_JI2);
        bag.setButtonShow(part);
    }

    void rise() {
        Piece worn = rules.getPartEquip(part);
        int32_t left = NewYuanShenGan::dayLimit() - *today;
        if (!any(material, [](const Material& cell) { return cell.isgou; })) return alertLanguage(21467);
        if (!worn) return;
        if (worn->lucky >= maxLevel) return alertLanguage(21468);
        if (left <= 0) return alertLanguage(21469);
        std::vector<OwnSlot> food;
        for (const Material& cell : material)
            if (cell.isgou) food.push_back(*cell.data);
        MessageAlert({feeding, part, food, gain > left ? left : 0}, {.cancel = true});
    }
    // `most` is what is left of the day, when some of it would go to waste.
    static Asking feeding(int32_t part, const std::vector<OwnSlot>& food, int32_t most) {
        return Deal{.things = food, .note = most ? language(21470, most, most) : "", .namesAll = most > 0}.asking(
            "{0}喂掉后就没有了，确定吗？", {Events::send_yuanshen_shengji, part, food});
    }
};

struct NewYuanShenShengJi : SpiritPage<yuanshen_shengjiUI, NewYuanShenBag::SHENG_JI> {};

const Registered<NewYuanShenShengJi, ShengJiOne, ShengJiTwo> newYuanShenShengJi;
const OfferRow<Cailiao> materialRow([](const Value& told) {
    using Placed = std::optional<Piece>;
    return Material{fromScript<Placed>(fromValue(told["data"])).value_or(nullptr), told["isgou"].truthy()};
});
const OfferMember risesOnPage[] = {{"setBossData", setSpirit<NewYuanShenShengJi>},
                                   {"setBossData", setSpirit<ShengJiTwo>}};

}  // namespace
