/*
 * Shows a price beside what the player has of that currency, and runs an order after a yes. One
 * window serves the whole session, so a new call overwrites the amount, currency and order of the
 * previous one.
 */
#include "screens/alerts/KaiqiQueRenKuang.h"

#include "gamedata/MoneyUtil.h"
#include "kaiqiquerenUI.h"
#include "screens/panels/room.h"
#include "script/session.h"

namespace {

class PriceView : public kaiqiquerenUI {
public:
    PriceView() {
        closeOther = false;
        closesWithScene(*this);
        click(btn_queren, [this] {
            // Checked at the tap, as the player's money may have changed since the window opened.
            // If it doesn't suffice, the window stays open and the order waits for another tap.
            if (!MoneyUtil::haveMoenyByType(amount_, currency_)) return;
            close("ok");
            action_();
        });
    }
    void alertText(double amount, int32_t currency, Order ok) {
        amount_ = amount, currency_ = currency, action_ = std::move(ok);
        for (Clip* icon : clip_) icon->index(MoneyUtil::MoneyIconIndex(currency));
        danjia.text(MoneyUtil::getMoneyShowStr(amount));
        zongjia.text(MoneyUtil::getMoneyShowStr(static_cast<double>(MoneyUtil::haveMoenyNum(currency))));
        popup();
    }

private:
    double amount_ = 0;
    int32_t currency_ = 0;
    Order action_;
};

}  // namespace

void KaiqiQueRenKuang(double amount, int32_t currency, Order ok) {
    session<PriceView>().alertText(amount, currency, std::move(ok));
}
