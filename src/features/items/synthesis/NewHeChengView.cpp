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
struct Recipe {
    int32_t kind = 0, cid = 0;

    const Value& row() const { return HeChengGan::kind(kind)[cid]; }
    std::vector<Price> costs(int32_t count) const { return HeChengGan::costs(row(), count); }
};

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
    // Two kinds are of skills, which have a window of their own.
    static void made(Recipe recipe) {
        constexpr int32_t skills = 2503, otherSkills = 2504, firstOfSkills = 500;
        if (recipe.kind == skills) return SendEvent(Events::r_dhuihuan_jineng, recipe.kind);
        if (recipe.kind == otherSkills) return;
        if (table("item")[recipe.cid].i("part") >= firstOfSkills && UIopenManager::isOpen("tejie"))
            SendEvent(Events::achievement_info);
        SendEvent(s_baghecheng);
        SendEvent(Events::r_dhuihuan);
    }
};

// What goes in, and what comes out of it.
struct EqhechengItemView : zb_hecheng2UI {
    Recipe shown{};
    const Value& row() const { return shown.row(); }

    EqhechengItemView() { click(but_hc, &EqhechengItemView::ask); }
    // As scripts give it.
    void dataSource(const Value& recipe) override {
        dataSource(Recipe{recipe.i("typeId", recipe.i("key")), recipe.i("mid", recipe.i("id"))});
    }
    void dataSource(const Recipe& recipe) {
        shown = recipe;
        const Value &needs = row()["item_id"], &amounts = row()["amount"];
        auto& items = session<ItemDataManager>();
        need(img_wp1, lab_sl1, needs[0].i(), amounts[0].i(1), items.getRoleEquptNum(needs[0].i()));
        Price other = HeChengGan::second(row());
        need(img_wp2, lab_sl2, other.amount ? other.currency : 0, static_cast<int32_t>(other.amount),
             other.currency == needs[0].i() ? -amounts[0].i(1) : 0);
        showIf(img_wp2.visible(), lab_jia);
        img_wp3.show(shown.cid);
        lab_name.text(ColorUtil::nameOf(PropsVO(shown.cid)));
        but_hc.disabled(!HeChengGan::isHeChenBool(row()));
    }
    // Of the first one counts what he wears, too, and not what the other one takes of the same.
    static void need(Basebox& slot, Label& label, int32_t cid, int32_t amount, int64_t worn) {
        showIf(cid != 0, slot, label);
        if (!cid) return;
        slot.show(cid);
        bool isThing = Price(cid, amount).isThing();
        int64_t held = isThing ? std::max<int64_t>(heldOf(cid) + worn, 0) : MoneyUtil::haveMoenyNum(cid);
        const char* color = held >= amount ? Color::GREEN_S : Color::RED_S;
        auto text = [](int64_t number) { return MoneyUtil::getMoneyShowStr(static_cast<double>(number), 100000); };
        if (isThing) label.text(colored(color, text(held)) + "/" + text(amount));
        else label.text(colored(color, text(amount)));
    }

    void ask() {
        int32_t most = HeChengGan::most(row());
        if (most <= 1) return confirm(shown, 1);
        auto price = [](const Recipe& wanted, int32_t count) { return Deal{wanted.costs(count)}.price(); };
        session<PiLiangUserAlert>().showPane({confirm, shown}, img_wp3.data(), most, {price, shown});
    }
    static void confirm(const Recipe& wanted, int32_t count) {
        MessageAlert({making, wanted, count}, {.cancel = true, .id = Again::Synthesis});
    }
    static Asking making(const Recipe& wanted, int32_t count) {
        constexpr int32_t levelTooLowText = 215483;
        bool mayUse = reachLvl(wanted.row().i("tankuang_lvl"), Silently);
        return Deal{.costs = wanted.costs(count), .note = mayUse ? "" : language(levelTooLowText), .isEveryday = true}
            .asking("确定花费{0}合成" + Price(wanted.cid, count).text() + "吗？",
                    {Events::s_reghc, wanted.kind, wanted.cid, count});
    }
};

// The recipes of a kind that are for him.
struct NewHeCheng_1 : zb_hecheng1UI {
    void setData(int32_t kind) {
        std::vector<std::pair<int32_t, Recipe>> all;
        for (const Value::Field& recipe : HeChengGan::kind(kind).fields())
            if (!ItemUtil::isItemJopOrSex(recipe.key.i()) && reachLvl(recipe.value.i("level"), Silently))
                all.push_back({recipe.value.i("sort"), {kind, recipe.key.i()}});
        sortBy(all, [](const auto& entry) { return entry.first; });
        std::vector<Recipe> sorted;
        for (const auto& entry : all) sorted.push_back(entry.second);
        list_hecheng.array<EqhechengItemView>(sorted);
    }
};

// Kinds of things in a column that unfolds, and the recipes of the chosen one.
template <HeChengGan::Screen screen> struct HeChengPage : zb_hechengUI {
    std::vector<HeChengGan::Category> categories = HeChengGan::getCHdalei(screen);
    NewHeCheng_1& recipes = part("view1");
    VBox& column = lei.addChild<VBox>();
    int32_t openId = 0, chosen = 0;  // 0: none, -1: the first one

    HeChengPage() {
        column.space(6);
        column.align("center");
        addEvent({Events::r_dhuihuan, Events::r_dhuihuan_baoshi, Events::eqdata_update},
                 [this] { doOnce(200, &HeChengPage::showRecipes); });
        addEvent(REFRESH_EQHECHENG_LIST, &HeChengPage::showRecipes);
    }
    void startOver() override { openId = -1; }
    void dataSource(const Value&) override { openId < 0 && !categories.empty() ? open(categories[0].id) : show(); }

    // A group opens with the first recipe of its first kind, when it has one.
    static bool checkGroup(int32_t firstKind) {
        for (const Value::Field& recipe : HeChengGan::kind(firstKind).fields())
            if (recipe.value.i("sort") == 1) return HeChengGan::hasLevel(recipe.value, Aloud);
        return true;
    }
    // A kind opens with its easiest recipe.
    static bool checkKind(int32_t kind) {
        const Value* easiest = nullptr;
        for (const Value::Field& recipe : HeChengGan::kind(kind).fields())
            if (!easiest || recipe.value.i("level") < easiest->i("level")) easiest = &recipe.value;
        return easiest && HeChengGan::hasLevel(*easiest, Aloud);
    }

    void open(int64_t id) {
        int32_t first = std::ranges::find(categories, id, &HeChengGan::Category::id)->kinds[0];
        if (checkGroup(first)) {
            openId = openId == id ? 0 : static_cast<int32_t>(id);
            if (openId) chosen = checkKind(first) ? first : 0;
        }
        show();
    }
    void choose(int64_t kind) {
        if (checkKind(static_cast<int32_t>(kind))) chosen = static_cast<int32_t>(kind);
        show();  // the tapped button lights up by itself
    }

    void show() {
        column.removeAllChild();
        for (const HeChengGan::Category& category : categories) {
            int64_t id = category.id;
            Button& header = addButton("png.comp.btn.btn_tongyong", category.name, 210);
            click(header, [this, id] { open(id); });
            addFoldMark(header, category.id == openId);
            followTishi(header, 184, 0, [all = &category.kinds] { return any(*all, HeChengGan::HeButtonXiao); });
            for (int32_t kind : category.kinds) {
                if (category.id != openId) continue;
                int64_t which = kind;
                Button& button = addButton("png.comp.btn.btn_yeqian", HeChengGan::nameOf(kind), 190);
                button.selected(kind == chosen);
                click(button, [this, which] { choose(which); });
                followTishi(button, 164, 0, [kind] { return HeChengGan::HeButtonXiao(kind); });
            }
        }
        showRecipes();
    }
    Button& addButton(const char* skin, const std::string& label, double width) {
        auto& button = column.add<Button>(skin, label);
        button.labelSize(20);
        button.setSize(width, 46);
        return button;
    }
    void showRecipes() { recipes.setData(chosen); }
};

// Only scripts show it, and fill its left list: each ring there has recipes of its own.
struct TejieHechengView : tejie_xin_hechengUI {
    TejieHechengView() {
        vip_list.selectHandler(then([this](int) { upDateList(); }));
        upDateList();
    }
    void upDateList() {
        constexpr int32_t ofFirst = 1001;
        int32_t kind = ofFirst + std::max(vip_list.selectedIndex(), 0);
        std::vector<Recipe> recipes;
        for (const Value::Field& recipe : HeChengGan::kind(kind).fields()) recipes.push_back({kind, recipe.key.i()});
        list_hecheng.array<EqhechengItemView>(recipes);
    }
};

struct NewHeChengView : HeChengPage<HeChengGan::Bag> {};
struct SzHeChengView : HeChengPage<HeChengGan::Outfits> {};

const Controller<NpcHechengControl> control;
const Registered<NewHeChengView, SzHeChengView, TejieHechengView, NewHeCheng_1> newHeChengView;
const OfferMember forScripts[] = {
    {"setData", &NewHeCheng_1::setData},
    {"upDateList", &TejieHechengView::upDateList},
    {"getTishi", [](EqhechengItemView& row) { return !row.but_hc.disabled(); }},
};
const Offer<&HeChengGan::HeButtonXiao> kinds;
const OfferAs catalogue[] = {
    {"HeChengGan.showGan", [] { return HeChengGan::showGan(); }},
    {"HeChengGan.showHeTishi", [] { return HeChengGan::showGan(); }},
    {"ItemDataManager.isShowHechengTishi", [] { return HeChengGan::showGan(); }},
    {"HeChengGan.SZ_showheTishi", [] { return HeChengGan::showGan(HeChengGan::Outfits); }},
    {"HeChengGan.byTypeGetAward",
     [](int32_t id) {
         return any(HeChengGan::getCHdalei(HeChengGan::Bag), [id](const HeChengGan::Category& category) {
             return category.id == id && any(category.kinds, HeChengGan::HeButtonXiao);
         });
     }},
    {"HeChengGan.getCHdalei",
     [] {
         auto all = HeChengGan::getCHdalei(HeChengGan::Bag), more = HeChengGan::getCHdalei(HeChengGan::Outfits);
         all.insert(all.end(), more.begin(), more.end());
         return all;
     }},
    {"HeChengGan.baghechenrr", Told{[] { return HeChengGan::getCHdalei(HeChengGan::Bag); }}},
    {"HeChengGan.SZ_hechenrr", Told{[] { return HeChengGan::getCHdalei(HeChengGan::Outfits); }}},
    {"HeChengGan.isHeChenBool", [](Value recipe, int32_t id) { return id && HeChengGan::isHeChenBool(recipe); }},
};
const ScriptNews<bool> canMake("s_hechengIsTrue", Events::eqdata_update,
                               [] { return std::optional(HeChengGan::showGan()); });
const RedDot outfits("rongzhuang", 4, [] { return HeChengGan::showGan(HeChengGan::Outfits); });

}  // namespace
