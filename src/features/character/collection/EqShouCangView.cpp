#include "features/character/collection/ShouCangDataControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/TaskUtil.h"
#include "screens/widgets/UIeffadd.h"
#include "session/hud/events.h"
#include "shoucang_anniuUI.h"
#include "shoucangUI.h"
#include "velm/List.h"

namespace {

struct Shown {
    int32_t id;
    bool isWaiting;
};

struct shouCangItem : shoucang_anniuUI {
    void dataSource(const Shown& shown) {
        lab_name.text(ShouCangDataControl::rowsOf(shown.id)[0].s("name"));
        showTishi(*this, shown.isWaiting, 150, 4);
    }
    using shoucang_anniuUI::dataSource;
};

struct EqShouCangView : shoucangUI {
    ShouCangDataControl& control = session<ShouCangDataControl>();
    TabPane& classes = add<TabPane>(then([this](int) { refresh(); }), false);
    std::vector<int32_t> ids;
    size_t place = 0;

    EqShouCangView() {
        classes.addBtnArr({&but_juese, &btn_chenghao, &btn_tianfu});
        for (const Value::Field& row : table("collection").fields()) ids.push_back(row.key.i());
        user_zb.init(false, "shoucang");
        user_zb.selectClickHandler(then(&EqShouCangView::select));
        btnbox.selectHandler(then([this](int) { draw(); }));
        click(btn_jihuo, &EqShouCangView::ask);
        click(lab_dm1, [this] { Prompts::exeStr(control.rowsOf(id())[0].s("jump")); });
        redrawOn(Events::shoucangtishi, &EqShouCangView::refresh);
    }
    int32_t id() const { return ids[static_cast<size_t>(std::max(btnbox.selectedIndex(), 0))]; }
    int32_t job() const {
        const auto& owned = session<UserData>().funArr;
        auto tab = static_cast<size_t>(std::max(classes.index(), 0));
        return tab < owned.size() ? owned[tab] : myself().faction;
    }

    void show() override {
        shoucangUI::show();
        const auto& owned = session<UserData>().funArr;
        for (size_t i = 0; i < 3; ++i) {
            UIButton& button = *classes.getBut(static_cast<int>(i));
            button.visible(owned.size() > 1 && i < owned.size());
            if (i < owned.size()) button.label(MoreUtil::jobName(owned[i]));
        }
        classes.setindex(0, true);
    }
    void refresh() {
        std::vector<Shown> all;
        for (int32_t id : ids) all.push_back({id, control.canGive(id, job())});
        int chosen = std::max(btnbox.selectedIndex(), 0);
        btnbox.array<shouCangItem>(std::move(all));
        btnbox.selectedIndex(chosen);
        draw();
    }
    void draw() {
        auto look = std::make_shared<UsData>();
        look->gender = myself().gender, look->faction = job();
        look->eqvoarr.resize(std::end(ShouCangDataControl::parts)[-1]);
        for (size_t i = 0; i < std::size(control.parts); ++i)
            if (int32_t piece = control.pieceOf(id(), i, job()))
                look->eqvoarr[static_cast<size_t>(control.parts[i] - 1)] =
                    std::dynamic_pointer_cast<EquipVO>(MoreUtil::getVobycid(std::to_string(piece)));
        renwu.setData(look.get());
        user_zb.usdata(look);
        const Value& rows = control.rowsOf(id());
        lab_name.text(rows[0].s("name"));
        lab_dm1.label(TaskUtil::getStrName(rows[0].s("jump")));
        showTiers(rows);
        size_t first = std::size(control.parts);
        for (size_t i = 0; i < std::size(control.parts); ++i) {
            Itembox& box = *user_zb.getitemBox(control.parts[i]);
            box.gray(!control.isCollected(id(), control.parts[i], job()));
            bool canGive = control.canGive(id(), i, job());
            showTishi(box, canGive, 44, 2);
            if (canGive && first == std::size(control.parts)) first = i;
        }
        user_zb.selectItem(*user_zb.getitemBox(control.parts[first % std::size(control.parts)]));
    }
    void showTiers(const Value& rows) {
        int32_t have = control.countOf(id(), job());
        for (size_t i = 0; i < lab_shuxing.size(); ++i) {
            const Value& row = rows[static_cast<int>(i)];
            auto all = getNeedProArr(row["property"], job());
            lab_shuxing[i]->text(
                all.empty() ? "" : row.s("amount") + "件 " + attributeName(all[0].part) + ":" + all[0].value);
            lab_shuxing[i]->color(have >= row.i("amount") ? 0x55E714 : 0x9A9080);
        }
        lab_num.text(std::to_string(have) + "/" + std::to_string(std::size(control.parts)));
    }

    void select(Basebox* slot) {
        auto at = std::ranges::find(control.parts, slot->index);
        if (at == std::end(control.parts)) return;
        place = static_cast<size_t>(at - control.parts);
        bool isCollected = control.isCollected(id(), *at, job());
        showIf(!isCollected, btn_jihuo), showIf(isCollected, yijihuo);
    }
    void ask() {
        auto mine = session<ItemDataManager>().getBagItemVoByCid(control.pieceOf(id(), place, job()));
        if (!mine) return AlertCode(215362);
        auto* equip = dynamic_cast<const EquipVO*>(mine.get());
        bool isForged = equip && !ItemUtil::isCanHuiByXilian(*equip);
        MyAlert(isForged ? language(215206) : language(215363, mine->name), then([this] {
                    control.s_jihuo(id(), control.parts[place], job());
                    UIeffadd::playOnceEff(UIeffadd::JIHUO, *this, 430, 320);
                }));
    }
};

const Registered<EqShouCangView> shoucang("shoucang");

}  // namespace
