/*
 * Asks the player before an order is carried out, unless the tick box in the window is set.
 */
#include "screens/texts.h"
#include "script/session.h"
#include "tehui_backtishiUI.h"

namespace {

// It is one for the whole session, and so is its tick.
struct MoneyTishiView : tehui_backtishiUI {
    Order action;

    MoneyTishiView() {
        closeOther = false;
        click(but_1, [this] {
            close("ok");
            action();
        });
    }
    void alertText(const std::string& text, Order ok, const std::string& label) {
        // The tick isn't tied to a text: while it is set, any order passed here runs at once, and
        // the stored `action` stays as it was.
        if (check_gm.selected()) return ok();
        wenzi.text(text);
        but_1.label(label);
        action = std::move(ok);
        popup();
    }
};

}  // namespace

void MoneyTishi(const std::string& text, Order ok, const std::string& label) {
    session<MoneyTishiView>().alertText(text, std::move(ok), label.empty() ? language(Texts::ok) : label);
}
