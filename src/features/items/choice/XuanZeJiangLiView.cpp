#include "features/items/choice/events.h"
#include "features/items/choice/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/events.h"
#include "gamedata/isFor.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "net/Connection.h"
#include "screens/alerts/alerts.h"
#include "screens/widgets/ShopNumControl.h"
#include "script/ScriptEvents.h"
#include "velm/OfferRow.h"
#include "xuanzejiangli_listUI.h"
#include "xuanzejiangliUI.h"

namespace {

// An item that the player can choose, with its index in the list of the box.
struct Choice {
    int32_t item = 0, num = 0, index = 0;
};
struct XuanZeJiangLiListItem : xuanzejiangli_listUI {
    XuanZeJiangLiListItem() {
        itemSlot.showTips = false;  // because a tap selects the item
        selectionImage.name = "selectBox";
    }
    void dataSource(const Choice& choice) {
        itemSlot.show(choice.item, choice.num);
        nameLabel.text(table("item")[choice.item].s("name"));
    }
};

// The window for a box from which the player takes one item of his choice. He can open several boxes of a stack at
// once, and gets the same item from each.
struct XuanZeJiangLiView : xuanzejiangliUI {
    PropsVO box;
    ShopNumControl number{moreButton, lessButton, countInput};

    XuanZeJiangLiView() {
        number.emptied = 1;  // the number if the player leaves the input empty
        rewardList.renderHandler(then([this](UIBase3D*, int) { callLater(&XuanZeJiangLiView::showArrows); }));
        click(leftArrowButton, [this] { rewardList.scrollTo(0); });
        click(rightArrowButton, [this] { rewardList.scrollTo(rewardList.length() - 1); });
        click(mostButton, [this] { number.setNum(number.MaxNum); });
        click(claimButton, &XuanZeJiangLiView::claim);
        addEvent(Events::eqdata_update, &XuanZeJiangLiView::recount);
        // If the connection is lost before the answer, the window closes as well, because the player may already have
        // got the reward.
        server_.reply(Events::s_xuanzejiangli, *this, &XuanZeJiangLiView::taken);
        server_.unknown(Events::s_xuanzejiangli, *this, [this](const Asked<ChosenReward>& reward) { taken(reward); });
    }
    // `tag` contains the box that the player opens: the game passes it as an item, and scripts as a record.
    void show() override {
        closeOther = false;  // the bag stays open beside it
        xuanzejiangliUI::show();
        if (auto* given = std::any_cast<PropsVO>(&tag)) {
            box = *given;
            showChoices();
        }
        if (auto* given = std::any_cast<ScriptValue>(&tag)) {
            Value record = toValue(*given);
            box = PropsVO(record.i("cid"), record.i("bid"));
            showChoices();
        }
    }
    void claim() {
        constexpr int32_t chooseFirst = 215209;
        auto* chosen = rewardList.selectedItem<Choice>();
        if (!chosen) alertLanguage(chooseFirst);
        else SendEvent(Events::s_xuanzejiangli, ChosenReward{box, chosen->index, number.getNum()});
    }
    // Closes the window when the server has given the reward. It stays open if the player has opened another box or
    // chosen another item in the meantime.
    void taken(const Asked<ChosenReward>& reward) {
        auto* chosen = rewardList.selectedItem<Choice>();
        bool isForThisBox = usualSlot(reward->seq.told) == box.id;
        if (chosen && chosen->index == reward->index && isForThisBox) close("ok");
    }
    // Fills the list with the items of the box that are for the player's class. The column "panduanzhiye" says whether
    // his first class or his present one counts.
    void showChoices() {
        constexpr int32_t forFirstClass = 2;
        number.setNum(1);
        recount();
        const Value &prop = table("prop")[box.cid], &effect = prop["effect"];
        const Value &items = effect["value"], &counts = effect["interval"];
        bool isForFirstClass = prop.i("panduanzhiye") == forFirstClass;
        int32_t job = isForFirstClass ? session<UserData>().getBaseFun() : myself().faction;
        std::vector<Choice> choices;
        for (int32_t i = 0; i < static_cast<int32_t>(items.size()); ++i) {
            int32_t cid = items[i].i();
            int32_t count = counts[i].i(1);
            if (isFor(table("item")[cid], job)) choices.push_back({cid, count, i});
        }
        rewardList.array<XuanZeJiangLiListItem>(std::move(choices));
        rewardList.selectedIndex(-1);
    }
    // Updates the number of boxes after a change of the bag. If the box doesn't lie in its slot any more, the window
    // shows another box of the same kind. If the player has none, it closes.
    void recount() {
        const auto& items = session<ItemDataManager>();
        auto present = items.getVobyseq(box.id);
        if (!present || present->cid != box.cid) present = items.getVoByCid(box.cid);
        if (!present) return close("ok");
        box = *present;
        number.MaxNum = std::max(1, static_cast<int32_t>(present->counts));
        number.setNum(std::min(number.getNum(), number.MaxNum));
    }
    // Shows an arrow on each side to which the list can be scrolled.
    void showArrows() {
        showIf(rewardList.startIndex() > 0, leftArrowButton);
        showIf(rewardList.startIndex() + rewardList.repeatX() < rewardList.length(), rightArrowButton);
    }

    BaseControl server_;
};

const Registered<XuanZeJiangLiView> xuanZeJiangLiView("xuanzejiangli");

const ScriptRecord chosen({"s_xuanzejiangli"}, {"bid", "index", "num"});
const OfferRow<XuanZeJiangLiListItem> choiceRow;

}  // namespace
