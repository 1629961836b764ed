#include "config/GlobalConfig.h"
#include "features/guidepanels/battles/messages.h"
#include "features/guidepanels/battles/PointsGuide.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_qunmolaixiUI.h"
#include "screens/Deal.h"
#include "screens/panels/room.h"
#include "script/Offer.h"
#include "xiaoxi_guwuUI.h"

namespace {

const Value& terms() { return table("battle")[Map_QUNMO]; }

// Strength for this one fight can be bought a few times.
class Inspire : public xiaoxi_guwuUI {
public:
    Inspire() {
        closesWithScene(*this);
        yb2.text(terms()["buff_money"][1].s());
        click(btn_qw, [this] { agree(Price(terms()["buff_money"]).text(), {buying}); });
        click(btn_qx, [this] { close(); });
        server_.reply(inspireFighters, [this](int32_t bought) { yb3.fillIn(terms().i("buff_count") - bought); });
    }
    void open() {
        popup();
        ask(Ask);
    }

private:
    enum Wish : int32_t { Ask, Buy };
    void ask(Wish wish) { server_.con.Send(inspireFighters, wish); }
    static Asking buying() {
        bool isInVain = session<Battlefield>().phase.unrewarded;
        return Deal{.costs = {terms()["buff_money"]}, .note = isInVain ? "这场战斗没有奖励，仍然要鼓舞吗？花费" : ""}
            .asking(Deal::sum, [] {
                session<Inspire>().ask(Buy);
                session<Inspire>().close();
            });
    }

    BaseControl server_;
};

// Beside the raid of the demons: which wave it is, how their lord fares, and who has done most.
class QunMoLaiXiView : public PointsGuide<renwuyindao_qunmolaixiUI> {
public:
    QunMoLaiXiView() {
        constexpr int32_t preparation = 215447;
        click(but_guwu, [] { session<Inspire>().open(); });
        follow(*this, [] { return isEarly(); }).tell([this](bool on) {
            on ? lab_djs.text(language(preparation)) : lab_djs.fillIn();
        });
        follow(*this, [] { return std::pair(battle().waves.bo, untilNext()); }).tell([this](const auto&) {
            showWave();
        });
        follow(*this, [] { return battle().bossHp; }).tell([this](int32_t life) {
            hpbar.value(static_cast<double>(life) / std::max(lordsLife(), 1));
            lab_shenshu.text(std::to_string(life) + "/" + std::to_string(lordsLife()));
        });
    }
    void dataSource(const Value&) override { getTimeObj(); }
    static const Battlefield::Waves& getTimeObj() {
        if (!battle().waves.time) begin();
        return battle().waves;
    }

private:
    static Battlefield& battle() { return session<Battlefield>(); }
    static int32_t lordsLife() { return table("robot")[terms().i("flag_id")]["property"][0].i(); }

    static bool isEarly() { return isTold() && battle().phase.type; }
    // The first one comes when the preparation ends.
    static int32_t untilNext() { return isEarly() ? battle().left() : GlobalConfig::daojishi(battle().waves.time); }

    // Until the server tells of the first wave.
    static void begin() {
        constexpr int32_t waves = 20, preparation = 120;
        int32_t told = battle().left();
        bool isEarly = battle().phase.type || !told;
        battle().bossHp = lordsLife();
        int32_t wait = !isEarly ? terms().i("inv_time") : told ? told : preparation;
        battle().waves = {1, waves, GlobalConfig::secondsAfter(wait)};
    }
    void showWave() {
        constexpr int32_t lastWaveText = 215445;
        const Battlefield::Waves& waves = battle().waves;
        lab_bs.fillIn(waves.bo);
        if (waves.bo >= waves.maxbo) lab_sj.text(language(lastWaveText));
        else lab_sj.fillIn(DateUtil::getShowTime(std::max(untilNext(), 0)));
    }
};

const Registered<QunMoLaiXiView> qunMoLaiXiView;
const OfferAs wavesForScripts("QunMoLaiXiView.getTimeObj", &QunMoLaiXiView::getTimeObj);

}  // namespace
