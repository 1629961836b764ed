#include "features/tooltips/MobileSplitView.h"

#include "features/guild/window/events.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "gamedata/DragVO.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"

MobileSplitView::MobileSplitView() {
    closeOther = false;
    click(okButton, [this] {
        close();
        ok_(count_.getNum());
    });
}

void MobileSplitView::showData(const std::shared_ptr<const DragVO>& item, CountOrder ok, int count) {
    ok_ = std::move(ok);
    auto* props = dynamic_cast<const PropsVO*>(item.get());
    nameLabel.text(props ? props->name : "");
    itemSlot.show(item->cid);
    count_.setNum(count);
    popup();
}

// For scripts: the window in which the player chooses how many items he moves into the guild's warehouse or out of it.
namespace {

void setMaxNum(int n) { session<MobileSplitView>().setMaxNum(n); }
// Lets the player choose the number. `type` is 1 if he moves items into the guild's warehouse. Otherwise he takes them
// out of it.
void showData(const std::shared_ptr<PropsVO>& item, int32_t type) {
    constexpr int32_t gives = 1, putIn = 1016230, takeOut = 1016232;
    if (!item) return;
    auto most = static_cast<int>(item->counts);
    bool takesOut = type != gives;
    if (takesOut) {  // he pays with the points that he has earned in the guild; an item without a price stays there
        int32_t price = item->juanxian;
        most = price ? std::min(session<UserData>().hcData.gongxian / price, most) : 0;
    }
    auto move = [](const OwnSlot& slot, int32_t type, int32_t count) {
        auto item = slot.find();
        if (!item) return;
        auto part = std::make_shared<PropsVO>(item->cid, item->id);
        part->counts = count;
        SendEvent(Events::s_chaicangku, part, type);
    };
    auto& dialog = session<MobileSplitView>();
    dialog.showData(item, {move, OwnSlot(*item), type}, most);
    dialog.nameLabel.text(language(takesOut ? takeOut : putIn, item->name));
}
const OfferAs guildStore[] = {{"HanghuiTiquView.setMaxNum", setMaxNum}, {"HanghuiTiquView.showData", showData}};
const OfferAs anyStack[] = {
    {"MobileSplitView.setMaxNum", setMaxNum},
    {"MobileSplitView.showData",
     [](std::shared_ptr<const PropsVO> item, Callback chosen, int count) {
         auto tell = [](const Callback& chosen, int32_t count) { chosen(count); };
         if (item) session<MobileSplitView>().showData(item, {tell, chosen}, count);
     },
     nullptr, 1},
    {"ChaifenView.setMaxNum", [](int held) { setMaxNum(held - 1); }},
    {"ChaifenView.showData",
     [](std::shared_ptr<PropsVO> item) {
         auto split = [](const OwnSlot& stack, int32_t count) {
             SendEvent(Events::s_chaifen, SlotCount{stack, count});
         };
         session<MobileSplitView>().showData(item, {split, OwnSlot(*item)}, 1);
     }},
};

}  // namespace
