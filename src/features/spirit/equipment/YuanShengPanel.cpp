#include "features/spirit/equipment/events.h"
#include "features/spirit/equipment/NewYuanShenBag.h"
#include "features/spirit/equipment/YuanShenGuaiListItem.h"
#include "fuli_anniuUI.h"
#include "gamedata/events.h"
#include "gamedata/Prompts.h"
#include "screens/widgets/AddTishi.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "velm/Dialog.h"
#include "velm/OfferRow.h"
#include "yuanshen_guaiwuUI.h"
#include "yuanshen_yuanshenUI.h"

namespace {

constexpr const char* resource = "tujian";

const Screen<Dialog> details("NewYuanShenXiangQing"), resonance("NewYuanShengGongMing");

void open(const Screen<Dialog>& dialog, int index, Spirits::Resonance kind = Spirits::OfLevels) {
    Dialog& window = dialog.shared();
    window.index = index;
    window.tag = kind;
    window.show();
}

struct DottedCard : YuanShenGuaiListItem {
    void dataSource(const SpiritChoice& choice) {
        YuanShenGuaiListItem::dataSource(choice);
        followTishi(*this, width() - 28, -2, [this] { return isDue(); });
    }
    bool isDue() const {
        const auto& rules = session<NewYuanShenGan>();
        return piece && (rules.sligeGan(part) || rules.isEquipUp(*piece) || rules.isNumb(*piece));
    }
};

// The cards of a group.
struct NewYuanShenGuaiWu : yuanshen_guaiwuUI {
    NewYuanShenGan& rules = session<NewYuanShenGan>();
    size_t group = 0;

    NewYuanShenGuaiWu() {
        list_xz.clickRest = true;
        list_xz.selectHandler(then(&NewYuanShenGuaiWu::ListSelectClick));
        addEvent({Events::r_yuanbagdata, Events::upyuanshen_xing}, [this] { list_xz.refresh(); });
    }
    void dataSource(const Value& chosen) override {
        group = static_cast<size_t>(chosen.i());
        std::vector<SpiritChoice> cards;
        if (group < rules.getPartArr().size())
            for (int32_t part : rules.getPartArr()[group]) cards.push_back({part});
        list_xz.array<DottedCard>(cards);
    }
    void ListSelectClick(int index) {
        const auto* choice = list_xz.getItem<SpiritChoice>(index);
        if (!choice) return;
        int32_t part = choice->part;
        list_xz.selectedIndex(-1);
        if (rules.getPartEquip(part)) open(details, part);
        else SendEvent(Events::showtujing);
    }
};

struct zuoList : fuli_anniuUI {
    zuoList() { xuanzhong.name = "selectBox"; }
    void dataSource(size_t group) {
        lab_name.text(NewYuanShenGan::groupName(group));
        followTishi(*this, width() - 24, 0, [group] { return session<NewYuanShenGan>().showZuoLisGan(group); });
    }
};

// All spirits by their groups, and what the worn ones give together.
struct YuanShengPanel : yuanshen_yuanshenUI {
    YuanShengPanel() {
        btnbox.clickRest = true;
        btnbox.selectHandler(then(&YuanShengPanel::select));
        click(btn_beibao, [] { session<NewYuanShenBag>().showView(); });
        click(btn_dj, [this] { showResonance(Spirits::OfLevels); });
        click(btn_pz, [this] { showResonance(Spirits::OfQualities); });
        click(btn_zsx, [] {
            session<NewYuanShenBag>().close();
            SendEvent(Events::showyuanshen_pro);
        });
        click(btn_tujing, [] { SendEvent(Events::showtujing); });
        addEvent(Events::showyuanshen_pro, [this] { showSum(!view_sx.visible()); });
        addEvent(Events::showtujing, [] { Prompts::showKuaiJie(resource); });
        followTishi(btn_beibao, btn_beibao.width() - 22, -6, [] { return session<NewYuanShenGan>().isChuanDai(); });
    }
    void startOver() override {
        btnbox.selectedIndex(-1);
        showSum(false);
    }
    void addedToStage() override {
        bool hasSum = view_sx.visible();
        std::vector<size_t> groups;
        while (groups.size() < session<NewYuanShenGan>().getPartArr().size()) groups.push_back(groups.size());
        btnbox.array<zuoList>(groups);
        btnbox.keep();
        if (hasSum) showSum(true);
    }
    void select(int group) {
        if (group < 0) return;
        view_ys.dataSource(Value(group));
        showSum(false);
    }
    void showResonance(Spirits::Resonance kind) {
        session<NewYuanShenBag>().close();
        open(resonance, btnbox.selectedIndex(), kind);
    }
    void showSum(bool on) {
        showIf(on, view_sx);
        showIf(!on, view_ys);
        if (on) view_sx.dataSource({});
    }
};

const Registered<YuanShengPanel, NewYuanShenGuaiWu> yuanShengPanel;
const OfferRow<zuoList> groupRow([](const Value& told) { return static_cast<size_t>(told.i("index")); });
const OfferMember showsGroup("ChangeType",
                             [](NewYuanShenGuaiWu& cards, int32_t group) { cards.dataSource(Value(group)); });

}  // namespace
