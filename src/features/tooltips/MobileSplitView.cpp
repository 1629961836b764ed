#include "features/tooltips/MobileSplitView.h"

#include "features/guild/window/events.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "gamedata/DragVO.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"

MobileSplitView::MobileSplitView() {
    closeOther = false;
    click(lab_queding, [this] {
        close();
        ok_(count_.getNum());
    });
}

void MobileSplitView::showData(const std::shared_ptr<const DragVO>& item, CountOrder ok, int count) {
    ok_ = std::move(ok);
    auto* props = dynamic_cast<const PropsVO*>(item.get());
    lab_wpname.text(props ? props->name : "");
    img_wp.show(item->cid);
    count_.setNum(count);
    popup();
}

// For scripts: how many of a stack go into the guild's store, or out of it.
namespace {

void setMaxNum(int n) { session<MobileSplitView>().setMaxNum(n); }
void showData(const std::shared_ptr<PropsVO>& item, int32_t type) {
    constexpr int32_t gives = 1, giving = 1016230, taking = 1016232;
    if (!item) return;
    auto most = static_cast<int>(item->counts);
    if (type != gives) most = item->juanxian ? std::min(session<UserData>().hcData.gongxian / item->juanxian, most) : 0;
    auto move = [](const OwnSlot& asked, int32_t type, int32_t count) {
        auto item = asked.find();
        if (!item) return;
        auto part = std::make_shared<PropsVO>(item->cid, item->id);
        part->counts = count;
        SendEvent(Events::s_chaicangku, part, type);
    };
    auto& dialog = session<MobileSplitView>();
    dialog.showData(item, {move, OwnSlot(*item), type}, most);
    dialog.lab_wpname.text(language(type == gives ? giving : taking, item->name));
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
         auto split = [](const OwnSlot& pile, int32_t count) { SendEvent(Events::s_chaifen, SlotCount{pile, count}); };
         session<MobileSplitView>().showData(item, {split, OwnSlot(*item)}, 1);
     }},
};

}  // namespace
