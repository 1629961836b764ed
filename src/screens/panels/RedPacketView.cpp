#include "screens/panels/RedPacketView.h"

RedPacketView::RedPacketView(const std::string& title) {
    closeOther = false;
    lab_hongbao.text(title);
    click(btn_c, &RedPacketView::open);
    click(btn_qianwang, &RedPacketView::next);
}

void RedPacketView::showOpened(int32_t cid, int32_t count, const std::string& text) {
    look(false, true);
    item.show(cid, count);
    lab_name.text(text);
}

void RedPacketView::showEmpty(const std::string& text) {
    look(false, false);
    lab_name.text(text);
}

void RedPacketView::look(bool isClosed, bool hasPrize) {
    showIf(isClosed, btn_c, clip_hb, img_hongbao);
    showIf(!isClosed, btn_qianwang, lab_name);
    showIf(hasPrize, item, gongxi);
}
