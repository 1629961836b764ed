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

struct Choice {
    int32_t item = 0, num = 0, index = 0;
};
struct XuanZeJiangLiListItem : xuanzejiangli_listUI {
    XuanZeJiangLiListItem() {
        item1.showTips = false;  // a tap selects
        xuanzeqd.name = "selectBox";
    }
    void dataSource(const Choice& choice) {
        item1.show(choice.item, choice.num);
        lab_buwei2.text(table("item")[choice.item].s("name"));
    }
};

// A box out of which one takes what one likes best. Several boxes can be opened for the same.
struct XuanZeJiangLiView : xuanzejiangliUI {
    PropsVO box;
    ShopNumControl number{btn_jia, btn_jian, lab_bangding};

    XuanZeJiangLiView() {
        number.emptied = 1;
        list.renderHandler(then([this](UIBase3D*, int) { callLater(&XuanZeJiangLiView::showArrows); }));
        click(zuojiantou, [this] { list.scrollTo(0); });
        click(youjiantou, [this] { list.scrollTo(list.length() - 1); });
        click(btn_zuidashuliang, [this] { number.setNum(number.MaxNum); });
        click(btn_lq, [this] {
            constexpr int32_t choosesFirst = 215209;
            auto* chosen = list.selectedItem<Choice>();
            if (!chosen) return alertLanguage(choosesFirst);
            SendEvent(Events::s_xuanzejiangli, ChosenReward{box, chosen->index, number.getNum()});
        });
        addEvent(Events::eqdata_update, &XuanZeJiangLiView::recount);
        server_.reply(Events::s_xuanzejiangli, *this, &XuanZeJiangLiView::taken);
        server_.unknown(Events::s_xuanzejiangli, *this, [this](const Asked<ChosenReward>& reward) { taken(reward); });
    }
    void show() override {
        closeOther = false;  // the bag stays open beside it
        xuanzejiangliUI::show();
        if (auto* given = std::any_cast<PropsVO>(&tag)) {
            box = *given;
            offer();
        }
        if (auto* asked = std::any_cast<ScriptValue>(&tag)) {
            Value given = toValue(*asked);
            box = PropsVO(given.i("cid"), given.i("bid"));
            offer();
        }
    }
    // He may have opened another box since, or want something else out of this one as well.
    void taken(const Asked<ChosenReward>& reward) {
        auto* chosen = list.selectedItem<Choice>();
        if (chosen && chosen->index == reward->index && usualSlot(reward->seq.told) == box.id) close("ok");
    }
    void offer() {
        number.setNum(1);
        recount();
        constexpr int32_t byFirstClass = 2;
        const Value &prop = table("prop")[box.cid], &effect = prop["effect"];
        int32_t job = prop.i("panduanzhiye") == byFirstClass ? session<UserData>().getBaseFun() : myself().faction;
        std::vector<Choice> choices;
        for (int32_t i = 0; i < static_cast<int32_t>(effect["value"].size()); ++i)
            if (int32_t cid = effect["value"][i].i(); isFor(table("item")[cid], job))
                choices.push_back({cid, effect["interval"][i].i(1), i});
        list.array<XuanZeJiangLiListItem>(std::move(choices));
        list.selectedIndex(-1);  // he chooses himself
    }
    // Some may have been opened meanwhile, or sold, or lie elsewhere.
    void recount() {
        const auto& items = session<ItemDataManager>();
        auto now = items.getVobyseq(box.id);
        if (!now || now->cid != box.cid) now = items.getVoByCid(box.cid);
        if (!now) return close("ok");
        box = *now;
        number.MaxNum = std::max(1, static_cast<int32_t>(now->counts));
        number.setNum(std::min(number.getNum(), number.MaxNum));
    }
    // There is more than what is seen.
    void showArrows() {
        showIf(list.startIndex() > 0, zuojiantou);
        showIf(list.startIndex() + list.repeatX() < list.length(), youjiantou);
    }

    BaseControl server_;
};

const Registered<XuanZeJiangLiView> xuanZeJiangLiView("xuanzejiangli");

const ScriptRecord chosen({"s_xuanzejiangli"}, {"bid", "index", "num"});
const OfferRow<XuanZeJiangLiListItem> choiceRow;

}  // namespace
