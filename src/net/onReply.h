#pragma once
#include "net/BaseControl.h"

// What a window does with an answer: it hears those to what was asked while it was shown.
//   onReply(*this, 501138, &EqShouCangView::draw);
template <class Window, class F> void onReply(Window& window, int32_t id, F f) {
    ConnectionManager::getConnection().addEventListener(id, MessageListener::to(window, f));
}
template <class Window, class F> void onRefused(Window& window, int32_t id, F f) {
    ConnectionManager::getConnection().addEventListener(id, MessageListener::toRefused(window, f));
}
