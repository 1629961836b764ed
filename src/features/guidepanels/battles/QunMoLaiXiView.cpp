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

// The row with the rules for the invasion of the demons (群魔来袭).
const Value& rules() { return table("battle")[Map_QUNMO]; }

// The window in which the player buys more strength for the battle against the demons. He can buy it several times.
class Inspire : public xiaoxi_guwuUI {
public:
    Inspire() {
        closesWithScene(*this);
        priceLabel.text(rules()["buff_money"][1].s());
        click(buyButton, [this] { agree(Price(rules()["buff_money"]).text(), {buying}); });
        click(cancelButton, [this] { close(); });
        server_.reply(inspireFighters,
                      [this](int32_t bought) { timesLeftLabel.fillIn(rules().i("buff_count") - bought); });
    }
    void open() {
        popup();
        send(AskCount);
    }

private:
    enum Request : int32_t { AskCount, Buy };
    void send(Request request) { server_.con.Send(inspireFighters, request); }
    static Asking buying() {
        bool hasNoReward = session<Battlefield>().phase.unrewarded;
        Deal deal{.costs = {rules()["buff_money"]}, .note = hasNoReward ? "这场战斗没有奖励，仍然要鼓舞吗？花费" : ""};
        return deal.asking(Deal::sum, [] {
            session<Inspire>().send(Buy);
            session<Inspire>().close();
        });
    }

    BaseControl server_;
};

// The panel at the left edge of the screen during the invasion of the demons (群魔来袭). Besides the ranking it shows
// the present wave and the life of the boss.
class QunMoLaiXiView : public PointsGuide<renwuyindao_qunmolaixiUI> {
public:
    // Keeps the present wave of demons and the life of their boss up to date.
    QunMoLaiXiView() {
        click(inspireButton, [] { session<Inspire>().open(); });
        // Before the battle the label says "preparation". Then it shows the text of the layout again.
        follow(*this, [] { return isPreparing(); }).tell([this](bool isBeforeBattle) {
            constexpr int32_t preparation = 215447;
            if (isBeforeBattle) phaseLabel.text(language(preparation));
            else phaseLabel.fillIn();
        });
        // Another wave has come, or another second has passed.
        follow(*this, [] { return std::pair(battle().waves.bo, secondsToNext()); }).tell([this](const auto&) {
            showWave();
        });
        follow(*this, [] { return battle().bossHp; }).tell([this](int32_t life) {
            bossLifeBar.value(static_cast<double>(life) / std::max(fullLife(), 1));
            bossLifeLabel.text(std::to_string(life) + "/" + std::to_string(fullLife()));
        });
    }
    void dataSource(const Value&) override { getTimeObj(); }
    static const Battlefield::Waves& getTimeObj() {
        if (!battle().waves.time) begin();
        return battle().waves;
    }

private:
    static Battlefield& battle() { return session<Battlefield>(); }
    static int32_t fullLife() { return table("robot")[rules().i("flag_id")]["property"][0].i(); }

    static bool isPreparing() { return isTold() && battle().phase.type; }
    // The seconds until the next wave. The first wave comes when the preparation ends.
    static int32_t secondsToNext() {
        return isPreparing() ? battle().left() : GlobalConfig::daojishi(battle().waves.time);
    }

    // Sets the life of the boss, the number of waves and the time of the first wave to their usual values. They are
    // used until the server has sent the real ones.
    static void begin() {
        constexpr int32_t usualWaves = 20, usualPreparation = 120;
        int32_t secondsLeft = battle().left();
        bool isBeforeBattle = battle().phase.type || !secondsLeft;
        int32_t toNext = rules().i("inv_time");
        if (isBeforeBattle) toNext = secondsLeft ? secondsLeft : usualPreparation;
        battle().bossHp = fullLife();
        battle().waves = {1, usualWaves, GlobalConfig::secondsAfter(toNext)};
    }
    void showWave() {
        constexpr int32_t lastWave = 215445;
        const Battlefield::Waves& waves = battle().waves;
        waveLabel.fillIn(waves.bo);
        if (waves.bo >= waves.maxbo) nextWaveLabel.text(language(lastWave));
        else nextWaveLabel.fillIn(DateUtil::getShowTime(std::max(secondsToNext(), 0)));
    }
};

const Registered<QunMoLaiXiView> qunMoLaiXiView;
const OfferAs wavesForScripts("QunMoLaiXiView.getTimeObj", &QunMoLaiXiView::getTimeObj);

}  // namespace
