#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/battles/opening.h"
#include "features/crossserver/camps/events.h"
#include "pelmarbaozangUI.h"
#include "screens/Deal.h"
#include "screens/panels/room.h"
#include "screens/widgets/events.h"
#include "screens/widgets/RunningLight.h"

namespace {

const Value& openings() { return campTerms()["box_award"]; }

// The treasure chest of the winning camp in the battle of the camps. The player can open it several times, and the
// price rises each time. It contains eight prizes, and each of them can be drawn once.
class PelMarBaoXiang : public pelmarbaozangUI {
public:
    // Fills the slots with the eight prizes, and connects the running light that draws one of them.
    PelMarBaoXiang() {
        closesWithScene(*this);
        for (size_t i = 0; i < prizeSlot.size(); ++i) {
            auto prize = static_cast<int64_t>(i);
            prizeSlot[i]->setItem(prizeAt(prize), openings()[0]["item_num"][prize].i());
            light_.addCell(*prizeSlot[i]);
        }
        click(openButton, &PelMarBaoXiang::open);
        // The player has agreed to pay. The running light sends the order `draw` and stops at the prize.
        addEvent(Events::drawAgreed, [this](const Order& draw) { light_.start(draw); });
        light_.stepHandler(then([this](int cell) { drawnPrizeSlot.show(prizeAt(cell)); }));
        light_.stopHandler(then(&PelMarBaoXiang::markDrawn));
        // The server has sent which prizes the player has drawn.
        addEvent(Events::pelmarbaodata, &PelMarBaoXiang::upDate);
    }
    void opened() override {
        drawnPrizeSlot.clear();
        chest().openBaoXiang(KuaFuDataControl::Ask);
    }
    void close(const std::string& type = {}) override {
        light_.cancel(false);
        pelmarbaozangUI::close(type);
    }

private:
    static KuaFuDataControl& chest() { return session<KuaFuDataControl>(); }
    // The row with the price of the next opening.
    static const Value& cost() { return openings()[static_cast<int64_t>(chest().baoxiangData.arr.size())]; }
    static int32_t prizeAt(int64_t cell) { return openings()[0]["item"][cell].i(); }

    void open() {
        if (!light_.isRunning()) MyAlert(askToOpen);
    }
    static Asking askToOpen() {
        constexpr int32_t openForMoneyText = 215503;
        Order draw = [] { chest().openBaoXiang(KuaFuDataControl::Open); };
        return paying({cost().i("money_type"), cost().i("use_money")}, language(openForMoneyText),
                      {Events::drawAgreed, draw});
    }
    void markDrawn(int cell) {
        if (cell != RunningLight::none) prizeSlot[static_cast<size_t>(cell)]->receiveAward();
    }
    // Shows which prizes the player has drawn, and the price of the next opening. The prize that was drawn just now is
    // marked later, when the running light stops at it.
    void upDate() {
        const ChestRecord& record = chest().baoxiangData;
        int cellOfNewPrize = RunningLight::none;
        for (size_t i = 0; i < prizeSlot.size(); ++i) {
            int32_t prize = prizeAt(static_cast<int64_t>(i));
            bool isNew = prize == record.itemid && light_.isRunning();
            if (isNew) cellOfNewPrize = static_cast<int>(i);
            else prizeSlot[i]->receiveAward(has(record.arr, prize));
        }
        light_.won(cellOfNewPrize);
        auto openingsLeft = static_cast<int32_t>(openings().size() - record.arr.size());
        openingsLeftLabel.fillIn(openingsLeft);
        openButton.disabled(openingsLeft <= 0);
        if (openingsLeft <= 0) return;  // there is no further price
        moneyIcon.index(std::max(cost().i("money_type") - 1, 0));
        priceLabel.text(std::to_string(cost().i("use_money")));
    }

    RunningLight light_{highlightImage, {.fast = 50, .slow = 90, .least = 40, .ask = 5}, openCampChest};
};

const Registered<PelMarBaoXiang, ShenmiBaoxiangItem> pelMarBaoXiang("pelmarbaoxiang");

}  // namespace
