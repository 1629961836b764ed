/*
 * Shows a text with an OK button, one window at a time: a new call closes the previous window
 * before it opens its own.
 */
#include "backtishiUI.h"
#include "screens/alerts/writeMiddle.h"
#include "velm/ObjFilterUtil.h"

namespace {

struct Notice : backtishiUI {
    Order ok, closed;

    Notice(const std::string& text, Order ok, Order closed, const std::string& label, bool glows)
        : ok(std::move(ok)), closed(std::move(closed)) {
        closeOther = false;
        writeMiddle(textLabel, text);
        if (!label.empty()) okButton.label(label);
        ObjFilterUtil::showEffect(okButton, glows);
        click(okButton, [this] {
            // Goes past the override below. The order needs `this->`, because plain `ok` would
            // mean the constructor's parameter, which has been moved from.
            backtishiUI::close();
            this->ok();
        });
    }
    // The type "close" runs `closed`, if there is one, in place of closing the window. Other
    // types, such as the empty one that a new notice passes, close it without that order.
    void close(const std::string& type) override {
        if (type == "close" && closed) closed();
        else backtishiUI::close(type);
    }
};

std::weak_ptr<Notice> notice;

}  // namespace

void HuiMangestAlert(const std::string& text, Order ok, Order closed, const std::string& label, bool glows) {
    if (auto previous = notice.lock()) previous->close({});
    auto window = make<Notice>(text, std::move(ok), std::move(closed), label, glows);
    notice = window;
    window->show();
}

Dialog* shownHuiMangestAlert() {
    auto window = notice.lock();
    return window && window->isPopup() ? window.get() : nullptr;
}
