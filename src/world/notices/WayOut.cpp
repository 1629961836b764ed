#include "world/notices/WayOut.h"

#include "screens/panels/room.h"
#include "velm/Dialog.h"
#include "velm/UILabel.h"

WayOut::WayOut() {
    left_.overHandler(then(&WayOut::take));
    closesWithScene(*this);
}

void WayOut::open(Dialog& window, int seconds, Order way, UILabel* shown) {
    if (window_.lock().get() != &window) close();
    window_ = std::static_pointer_cast<Dialog>(window.self());
    label_ = shown, way_ = std::move(way);
    left_.start(seconds);
}

void WayOut::takeAnother(const Order& way) {
    close();
    way();
}

void WayOut::close() {
    left_.stop(), way_ = {};
    if (auto window = window_.lock(); window && window->isPopup()) window->close(over);
}

void WayOut::showLeft(int64_t seconds) {
    if (label_ && window_.lock()) label_->fillIn(seconds);
}
