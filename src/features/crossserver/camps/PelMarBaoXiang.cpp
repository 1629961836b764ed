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

// The chest that the winners of a battle of camps may open some times, each time for more.
class PelMarBaoXiang : public pelmarbaozangUI {
public:
    PelMarBaoXiang() {
        closesWithScene(*this);
        for (size_t i = 0; i < view_.size(); ++i) {
            auto place = static_cast<int64_t>(i);
            view_[i]->setItem(openings()[0]["item"][place].i(), openings()[0]["item_num"][place].i());
            light_.addCell(*view_[i]);
        }
        addEvent(Events::drawAgreed, [this](const Order& draw) { light_.start(draw); });
        light_.stepHandler(then([this](int cell) { item1.show(openings()[0]["item"][cell].i()); }));
        light_.stopHandler(then([this](int cell) {
            if (cell < 0) return;
            view_[static_cast<size_t>(cell)]->receiveAward();
        }));
        click(but_kaiqi, &PelMarBaoXiang::open);
        addEvent(Events::pelmarbaodata, &PelMarBaoXiang::upDate);
    }
    void opened() override {
        item1.clear();
        chest().openBaoXiang(KuaFuDataControl::Ask);
    }
    void close(const std::string& type = {}) override {
        light_.cancel(false);
        pelmarbaozangUI::close(type);
    }

private:
    static KuaFuDataControl& chest() { return session<KuaFuDataControl>(); }
    static const Value& cost() { return openings()[static_cast<int64_t>(chest().baoxiangData.arr.size())]; }

    void open() {
        if (!light_.isRunning()) MyAlert(opening);
    }
    static Asking opening() {
        constexpr int32_t sure = 215503;
        Order draw = [] { chest().openBaoXiang(KuaFuDataControl::Open); };
        return paying({cost().i("money_type"), cost().i("use_money")}, language(sure), {Events::drawAgreed, draw});
    }
    // What was drawn just now is marked when the light reaches it.
    void upDate() {
        const ChestRecord& record = chest().baoxiangData;
        int won = RunningLight::none;
        for (size_t i = 0; i < view_.size(); ++i) {
            int32_t item = openings()[0]["item"][static_cast<int64_t>(i)].i();
            if (item == record.itemid && light_.isRunning()) won = static_cast<int>(i);
            else view_[i]->receiveAward(has(record.arr, item));
        }
        light_.won(won);
        auto left = static_cast<int32_t>(openings().size() - record.arr.size());
        lab_xhby.fillIn(left);
        but_kaiqi.disabled(left <= 0);
        if (left <= 0) return;
        yb_icon.index(std::max(cost().i("money_type") - 1, 0));
        yb_lab.text(std::to_string(cost().i("use_money")));
    }

    RunningLight light_{xuanzhong, {.fast = 50, .slow = 90, .least = 40, .ask = 5}, openCampChest};
};

const Registered<PelMarBaoXiang, ShenmiBaoxiangItem> pelMarBaoXiang("pelmarbaoxiang");

}  // namespace
