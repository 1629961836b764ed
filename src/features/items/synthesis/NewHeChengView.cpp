#include "features/items/synthesis/events.h"
#include "features/items/synthesis/HeChengGan.h"
#include "features/items/synthesis/messages.h"
#include "features/items/use/PiLiangUserAlert.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "net/ScriptRows.h"
#include "screens/Deal.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/addFoldMark.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "tejie_xin_hechengUI.h"
#include "velm/VBox.h"
#include "zb_hecheng1UI.h"
#include "zb_hecheng2UI.h"
#include "zb_hechengUI.h"

namespace {

const ScriptEvent<> s_baghecheng("s_baghecheng");
const ScriptEvent<> REFRESH_EQHECHENG_LIST("REFRESH_EQHECHENG_LIST");
// A recipe: its kind, and the id of the produced item.
struct Recipe {
    int32_t kind = 0, cid = 0;

    const Value& row() const { return HeChengGan::kind(kind)[cid]; }
    std::vector<Price> costs(int32_t count) const { return HeChengGan::costs(row(), count); }
};

// Sends the command for synthesizing an item.
struct NpcHechengControl : BaseControl {
    NpcHechengControl() {
        addEvent(Events::s_reghc, [this](int32_t kind, int32_t cid, std::optional<int32_t> count) {
            con.Send(makeItem, kind, cid, count.value_or(1));
        });
        reply(makeItem, [](Asked<int32_t> kind, Asked<int32_t> cid, Asked<int32_t>) {
            NewSoundControl::getInstance().playAudio("regok");
            made({kind, cid});
        });
    }
    // Tells the open windows that an item was produced. Recipes of two kinds produce skill books: for the first kind
    // there is a separate event, and for the second one there is none.
    static void made(Recipe recipe) {
        constexpr int32_t skillBooks = 2503, otherSkillBooks = 2504;
        constexpr int32_t firstPartOfRings = 500;
        if (recipe.kind == skillBooks) return SendEvent(Events::r_dhuihuan_jineng, recipe.kind);
        if (recipe.kind == otherSkillBooks) return;
        bool isSpecialRing = table("item")[recipe.cid].i("part") >= firstPartOfRings;
        if (isSpecialRing && UIopenManager::isOpen("tejie")) SendEvent(Events::achievement_info);
        SendEvent(s_baghecheng);
        SendEvent(Events::r_dhuihuan);
    }
};

// The row of a recipe: its two materials, the product, and the button that produces it.
struct EqhechengItemView : zb_hecheng2UI {
    Recipe shown{};
    const Value& row() const { return shown.row(); }

    EqhechengItemView() { click(synthesizeButton, &EqhechengItemView::ask); }
    // A script can give the recipe as a record.
    void dataSource(const Value& recipe) override {
        dataSource(Recipe{recipe.i("typeId", recipe.i("key")), recipe.i("mid", recipe.i("id"))});
    }
    // Shows the materials of a recipe, with the numbers that the player has, and the product.
    void dataSource(const Recipe& recipe) {
        shown = recipe;
        int32_t first = row()["item_id"][0].i(), firstAmount = row()["amount"][0].i(1);
        int64_t worn = session<ItemDataManager>().getRoleEquptNum(first);
        showMaterial(firstMaterialSlot, firstMaterialLabel, first, firstAmount, worn);

        // If both materials are the same item, those for the first material can't be used for the second one.
        Price second = HeChengGan::second(row());
        int64_t alreadyUsed = second.currency == first ? firstAmount : 0;
        showMaterial(secondMaterialSlot, secondMaterialLabel, second.amount ? second.currency : 0,
                     static_cast<int32_t>(second.amount), -alreadyUsed);
        showIf(secondMaterialSlot.visible(), plusLabel);

        productSlot.show(shown.cid);
        nameLabel.text(ColorUtil::nameOf(PropsVO(shown.cid)));
        synthesizeButton.disabled(!HeChengGan::canMake(row()));
    }
    // Shows a material with the number that the player has and the number that he needs: "3/5". For money only the
    // needed amount is shown. The items in his bag are counted, and `more` is added for those that he wears, or is
    // negative for those that are already needed as the other material. With `cid` = 0 the slot is hidden.
    static void showMaterial(Basebox& slot, Label& label, int32_t cid, int32_t amount, int64_t more) {
        showIf(cid != 0, slot, label);
        if (!cid) return;
        slot.show(cid);
        bool isThing = Price(cid, amount).isThing();
        int64_t held = isThing ? std::max<int64_t>(heldOf(cid) + more, 0) : MoneyUtil::haveMoenyNum(cid);
        const char* color = held >= amount ? Color::GREEN_S : Color::RED_S;
        auto text = [](int64_t number) { return MoneyUtil::getMoneyShowStr(static_cast<double>(number), 100000); };
        if (isThing) label.text(colored(color, text(held)) + "/" + text(amount));
        else label.text(colored(color, text(amount)));
    }

    // Lets the player choose how many items he produces, if he has the materials for more than one.
    void ask() {
        int32_t most = HeChengGan::most(row());
        if (most <= 1) return confirm(shown, 1);
        auto price = [](const Recipe& wanted, int32_t count) { return Deal{wanted.costs(count)}.price(); };
        session<PiLiangUserAlert>().showPane({confirm, shown}, productSlot.data(), most, {price, shown});
    }
    static void confirm(const Recipe& wanted, int32_t count) {
        MessageAlert({making, wanted, count}, {.cancel = true, .id = Again::Synthesis});
    }
    // The question before items are produced. It warns the player if his level is too low to use them.
    static Asking making(const Recipe& wanted, int32_t count) {
        constexpr int32_t cantUseProduct = 215483;
        int32_t levelOfProduct = wanted.row().i("tankuang_lvl");
        std::string warning = reachLvl(levelOfProduct, Silently) ? "" : language(cantUseProduct);
        return Deal{.costs = wanted.costs(count), .note = warning, .isEveryday = true}.asking(
            "确定花费{0}合成" + Price(wanted.cid, count).text() + "吗？",
            {Events::s_reghc, wanted.kind, wanted.cid, count});
    }
};

// The list with the recipes of a kind. It only has those that are for the player's class and level.
struct NewHeCheng_1 : zb_hecheng1UI {
    void setData(int32_t kind) {
        std::vector<std::pair<int32_t, Recipe>> recipesWithOrder;
        for (const Value::Field& recipe : HeChengGan::kind(kind).fields())
            if (!ItemUtil::isItemJopOrSex(recipe.key.i()) && reachLvl(recipe.value.i("level"), Silently))
                recipesWithOrder.push_back({recipe.value.i("sort"), {kind, recipe.key.i()}});
        sortBy(recipesWithOrder, [](const auto& entry) { return entry.first; });
        std::vector<Recipe> recipes;
        for (const auto& [order, recipe] : recipesWithOrder) recipes.push_back(recipe);
        recipeList.array<EqhechengItemView>(recipes);
    }
};

// A page for synthesizing items. On the left are the categories: a tapped one unfolds and shows its kinds. On the right
// are the recipes of the chosen kind.
template <HeChengGan::Screen screen> struct HeChengPage : zb_hechengUI {
    static constexpr int32_t openFirst = -1;
    std::vector<HeChengGan::Category> categories = HeChengGan::categoriesOf(screen);
    NewHeCheng_1& recipes = part("view1");
    VBox& column = categoryPanel.addChild<VBox>();
    int32_t openId = 0;      // the unfolded category; 0 for none, `openFirst` until the page is shown
    int32_t chosenKind = 0;  // 0 for none

    HeChengPage() {
        column.space(6);
        column.align("center");
        addEvent({Events::r_dhuihuan, Events::r_dhuihuan_baoshi, Events::eqdata_update},
                 [this] { doOnce(200, &HeChengPage::showRecipes); });
        addEvent(REFRESH_EQHECHENG_LIST, &HeChengPage::showRecipes);
    }
    void startOver() override { openId = openFirst; }
    // Called when the page is shown. The first time it unfolds the first category.
    void dataSource(const Value&) override {
        if (openId == openFirst && !categories.empty()) toggleCategory(categories[0].id);
        else show();
    }

    // Whether the player has reached the level for a category: that of the first recipe in its first kind. If his level
    // is too low, he is told so.
    static bool checkCategory(int32_t firstKind) {
        for (const Value::Field& recipe : HeChengGan::kind(firstKind).fields())
            if (recipe.value.i("sort") == 1) return HeChengGan::hasLevel(recipe.value, Aloud);
        return true;
    }
    // Whether the player has reached the level for at least one recipe of a kind. If his level is too low, he is told
    // so.
    static bool checkKind(int32_t kind) {
        const Value* easiest = nullptr;
        for (const Value::Field& recipe : HeChengGan::kind(kind).fields())
            if (!easiest || recipe.value.i("level") < easiest->i("level")) easiest = &recipe.value;
        return easiest && HeChengGan::hasLevel(*easiest, Aloud);
    }

    // Unfolds a category and chooses its first kind, or folds it up again.
    void toggleCategory(int64_t id) {
        int32_t firstKind = std::ranges::find(categories, id, &HeChengGan::Category::id)->kinds[0];
        if (checkCategory(firstKind)) {
            openId = openId == id ? 0 : static_cast<int32_t>(id);
            if (openId) chosenKind = checkKind(firstKind) ? firstKind : 0;
        }
        show();
    }
    void choose(int64_t kind) {
        if (checkKind(static_cast<int32_t>(kind))) chosenKind = static_cast<int32_t>(kind);
        show();  // also if the kind wasn't chosen, because the tapped button has marked itself as selected
    }

    void show() {
        column.removeAllChild();
        for (const HeChengGan::Category& category : categories) {
            addCategory(category);
            if (category.id != openId) continue;
            for (int32_t kind : category.kinds) addKind(kind);
        }
        showRecipes();
    }
    void addCategory(const HeChengGan::Category& category) {
        int64_t id = category.id;
        Button& header = addButton("png.comp.btn.btn_tongyong", category.name, 210);
        click(header, [this, id] { toggleCategory(id); });
        addFoldMark(header, category.id == openId);
        followTishi(header, 184, 0, [kinds = &category.kinds] { return any(*kinds, HeChengGan::canMakeKind); });
    }
    void addKind(int32_t kind) {
        int64_t id = kind;
        Button& button = addButton("png.comp.btn.btn_yeqian", HeChengGan::nameOf(kind), 190);
        button.selected(kind == chosenKind);
        click(button, [this, id] { choose(id); });
        followTishi(button, 164, 0, [kind] { return HeChengGan::canMakeKind(kind); });
    }
    Button& addButton(const char* skin, const std::string& label, double width) {
        auto& button = column.add<Button>(skin, label);
        button.labelSize(20);
        button.setSize(width, 46);
        return button;
    }
    void showRecipes() { recipes.setData(chosenKind); }
};

// The page for special rings (特戒). Only scripts open it and fill the list of rings. Each ring has its own recipes.
struct TejieHechengView : tejie_xin_hechengUI {
    TejieHechengView() {
        ringList.selectHandler(then([this](int) { upDateList(); }));
        upDateList();
    }
    void upDateList() {
        constexpr int32_t kindOfFirstRing = 1001;
        int32_t kind = kindOfFirstRing + std::max(ringList.selectedIndex(), 0);
        std::vector<Recipe> recipes;
        for (const Value::Field& recipe : HeChengGan::kind(kind).fields()) recipes.push_back({kind, recipe.key.i()});
        recipeList.array<EqhechengItemView>(recipes);
    }
};

struct NewHeChengView : HeChengPage<HeChengGan::Bag> {};
struct SzHeChengView : HeChengPage<HeChengGan::Outfits> {};

const Controller<NpcHechengControl> control;
const Registered<NewHeChengView, SzHeChengView, TejieHechengView, NewHeCheng_1> newHeChengView;
const OfferMember forScripts[] = {
    {"setData", &NewHeCheng_1::setData},
    {"upDateList", &TejieHechengView::upDateList},
    {"getTishi", [](EqhechengItemView& row) { return !row.synthesizeButton.disabled(); }},
};
const OfferAs catalogue[] = {
    {"HeChengGan.HeButtonXiao", HeChengGan::canMakeKind},
    {"HeChengGan.showGan", [] { return HeChengGan::canMakeAny(); }},
    {"HeChengGan.showHeTishi", [] { return HeChengGan::canMakeAny(); }},
    {"ItemDataManager.isShowHechengTishi", [] { return HeChengGan::canMakeAny(); }},
    {"HeChengGan.SZ_showheTishi", [] { return HeChengGan::canMakeAny(HeChengGan::Outfits); }},
    {"HeChengGan.byTypeGetAward",
     [](int32_t id) {
         return any(HeChengGan::categoriesOf(HeChengGan::Bag), [id](const HeChengGan::Category& category) {
             return category.id == id && any(category.kinds, HeChengGan::canMakeKind);
         });
     }},
    {"HeChengGan.getCHdalei",
     [] {
         auto categories = HeChengGan::categoriesOf(HeChengGan::Bag);
         const auto& ofOutfits = HeChengGan::categoriesOf(HeChengGan::Outfits);
         categories.insert(categories.end(), ofOutfits.begin(), ofOutfits.end());
         return categories;
     }},
    {"HeChengGan.baghechenrr", Told{[] { return HeChengGan::categoriesOf(HeChengGan::Bag); }}},
    {"HeChengGan.SZ_hechenrr", Told{[] { return HeChengGan::categoriesOf(HeChengGan::Outfits); }}},
    {"HeChengGan.isHeChenBool", [](Value recipe, int32_t id) { return id && HeChengGan::canMake(recipe); }},
};
const ScriptNews<bool> canMake("s_hechengIsTrue", Events::eqdata_update,
                               [] { return std::optional(HeChengGan::canMakeAny()); });
const RedDot outfits("rongzhuang", 4, [] { return HeChengGan::canMakeAny(HeChengGan::Outfits); });

}  // namespace
