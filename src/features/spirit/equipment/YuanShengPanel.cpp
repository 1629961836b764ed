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

constexpr const char* waysToGetSpirits = "tujian";

const Screen<Dialog> details("NewYuanShenXiangQing"), resonance("NewYuanShengGongMing");

// Opens the dialog about a worn spirit or the one about a resonance. `index` is the part of the spirit, or the group
// whose resonance is shown. `kind` is only for the resonance.
void open(const Screen<Dialog>& dialog, int index, Spirits::Resonance kind = Spirits::OfLevels) {
    Dialog& window = dialog.shared();
    window.index = index;
    window.tag = kind;
    window.show();
}

// The card of a worn spirit. It has a red dot if the player can exchange the spirit for a better one or improve it.
struct DottedCard : YuanShenGuaiListItem {
    void dataSource(const SpiritChoice& choice) {
        YuanShenGuaiListItem::dataSource(choice);
        followTishi(*this, width() - 28, -2, [this] { return canImprove(); });
    }
    bool canImprove() const {
        const auto& rules = session<NewYuanShenGan>();
        return piece && (rules.hasBetterFor(part) || rules.canRaiseLevel(*piece) || rules.canAddStar(*piece));
    }
};

// The cards of the spirits that belong to a group.
struct NewYuanShenGuaiWu : yuanshen_guaiwuUI {
    NewYuanShenGan& rules = session<NewYuanShenGan>();
    size_t group = 0;

    NewYuanShenGuaiWu() {
        cardList.clickRest = true;
        cardList.selectHandler(then(&NewYuanShenGuaiWu::openSpirit));
        addEvent({Events::r_yuanbagdata, Events::upyuanshen_xing}, [this] { cardList.refresh(); });
    }
    void dataSource(const Value& newGroup) override {
        group = static_cast<size_t>(newGroup.i());
        std::vector<SpiritChoice> cards;
        if (group < rules.groups().size())
            for (int32_t part : rules.groups()[group]) cards.push_back({part});
        cardList.array<DottedCard>(cards);
    }
    // Opens the window about a worn spirit. For an empty part it shows where the player gets spirits.
    void openSpirit(int index) {
        const auto* choice = cardList.getItem<SpiritChoice>(index);
        if (!choice) return;
        int32_t part = choice->part;
        cardList.selectedIndex(-1);
        if (rules.wornOn(part)) open(details, part);
        else SendEvent(Events::showtujing);
    }
};

// The button of a group.
struct zuoList : fuli_anniuUI {
    zuoList() { xuanzhong.name = "selectBox"; }
    void dataSource(size_t group) {
        lab_name.text(NewYuanShenGan::groupName(group));
        followTishi(*this, width() - 24, 0, [group] { return session<NewYuanShenGan>().canImproveGroup(group); });
    }
};

// The page with all spirits by their groups. It can also show the sum of the attributes of all worn spirits.
struct YuanShengPanel : yuanshen_yuanshenUI {
    YuanShengPanel() {
        groupList.clickRest = true;  // a tap on the selected group shows its cards again
        groupList.selectHandler(then(&YuanShengPanel::select));
        click(bagButton, [] { session<NewYuanShenBag>().showView(); });
        click(levelResonanceButton, [this] { showResonance(Spirits::OfLevels); });
        click(qualityResonanceButton, [this] { showResonance(Spirits::OfQualities); });
        click(sumButton, [] {
            session<NewYuanShenBag>().close();
            SendEvent(Events::showyuanshen_pro);
        });
        click(sourcesButton, [] { SendEvent(Events::showtujing); });
        // Shows or hides the sum of all attributes, and shows where the player gets spirits. Scripts send these events,
        // too.
        addEvent(Events::showyuanshen_pro, [this] { showSum(!sumView.visible()); });
        addEvent(Events::showtujing, [] { Prompts::showKuaiJie(waysToGetSpirits); });
        followTishi(bagButton, bagButton.width() - 22, -6, [] { return session<NewYuanShenGan>().hasBetter(); });
    }
    void startOver() override {
        groupList.selectedIndex(-1);
        showSum(false);
    }
    // Fills the list of groups. If the sum was shown, it is shown again afterwards, because filling the list selects a
    // group.
    void addedToStage() override {
        bool wasSumShown = sumView.visible();
        std::vector<size_t> groups;
        for (size_t group = 0; group < session<NewYuanShenGan>().groups().size(); ++group) groups.push_back(group);
        groupList.array<zuoList>(groups);
        groupList.keep();
        if (wasSumShown) showSum(true);
    }
    void select(int group) {
        if (group < 0) return;
        cardsView.dataSource(Value(group));
        showSum(false);
    }
    void showResonance(Spirits::Resonance kind) {
        session<NewYuanShenBag>().close();
        open(resonance, groupList.selectedIndex(), kind);
    }
    void showSum(bool isShown) {
        showIf(isShown, sumView);
        showIf(!isShown, cardsView);
        if (isShown) sumView.dataSource({});
    }
};

const Registered<YuanShengPanel, NewYuanShenGuaiWu> yuanShengPanel;
const OfferRow<zuoList> groupRow([](const Value& record) { return static_cast<size_t>(record.i("index")); });
const OfferMember showsGroup("ChangeType",
                             [](NewYuanShenGuaiWu& cards, int32_t group) { cards.dataSource(Value(group)); });

}  // namespace
