#include "features/tooltips/MobileSplitView.h"

#include "gamedata/DragVO.h"

MobileSplitView::MobileSplitView() {
    closeOther = false;
    click(lab_queding, [this] { close(), ok_(count_.getNum()); });
}

void MobileSplitView::showData(const std::shared_ptr<const DragVO>& item, CountOrder ok, int count) {
    ok_ = std::move(ok);
    auto* props = dynamic_cast<const PropsVO*>(item.get());
    lab_wpname.text(props ? props->name : "");
    img_wp.show(item->cid);
    count_.setNum(count);
    popup();
}
