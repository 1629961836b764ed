#include "features/crossserver/battles/KuaFuTiShiView.h"

#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "kuafu_3v3_pipei1UI.h"
#include "kuafu_3v3_pipei2UI.h"
#include "kuafu_3V3_pipeiUI.h"
#include "screens/widgets/Countdown.h"
#include "script/Offer.h"
#include "world/map/MapUtil.h"

namespace {

// Stays beside the other windows for some seconds. What must be seen isn't put away by anything else that the player
// does.
template <class Layout, bool mustBeSeen = true> class Hint : public Layout {
public:
    static constexpr const char* itself = "closeview";

    Hint() {
        left_.overHandler(this->then([this] {
            close(itself);
            over();
        }));
    }
    void open(int seconds) {
        if (this->isPopup()) return;
        this->closeOther = false;
        this->show();
        left_.start(seconds);
    }
    void close(const std::string& type = {}) override {
        if (mustBeSeen && type != itself) return;
        left_.stop();
        Layout::close(type);
    }

protected:
    virtual void count(int64_t seconds) = 0;
    virtual void over() {}

private:
    Countdown left_{this->then(&Hint::count)};
};

struct HintOne : Hint<kuafu_3V3_pipeiUI, false> {
    int32_t battlegroundID = 0;

    HintOne() {
        click(but_1, [this] {
            SendEvent(Events::MobileKuaFuMate, battlegroundID, 0);
            close();
        });
    }
    void set(int32_t battleground) {
        battlegroundID = battleground;
        wenzi.text(language(20093, language(battleground == Map_SangShi ? 20096 : 20095)));
    }
    void count(int64_t seconds) override { time1.text(DateUtil::getPeriodTimes4(seconds)); }
};
struct HintTwo : Hint<kuafu_3v3_pipei1UI> {
    HintTwo() {
        click(but_1, [this] {
            SendEvent(Events::S_MateChengGongQuXiao);
            close(itself);
        });
    }
    void count(int64_t seconds) override { time1.text(std::to_string(seconds)); }
};
struct HintThree : Hint<kuafu_3v3_pipei2UI> {
    int32_t battlegroundID = 0;

    void count(int64_t seconds) override { clip_sangshinum.index(static_cast<int>(seconds)); }
    void over() override {
        if (MapUtil::getScenceType() != 1) return;  // he has gone elsewhere meanwhile, and may have paid for it
        if (MapUtil::isDuplicate(battlegroundID)) SendEvent(Events::s_jinrufuben, battlegroundID);
        else SendEvent(Events::MobileKuaFuIntoBattleground, battlegroundID);
    }
};

void setBattlegroundID(KuaFuTiShiView::Prompt prompt, int32_t battleground) {
    if (prompt == KuaFuTiShiView::Waiting) session<HintOne>().set(battleground);
    if (prompt == KuaFuTiShiView::Found) session<HintThree>().battlegroundID = battleground;
}
void open(KuaFuTiShiView::Prompt prompt) {
    constexpr int seconds = 9;
    if (prompt != KuaFuTiShiView::Waiting) session<HintOne>().close();
    switch (prompt) {
        case KuaFuTiShiView::Waiting: return session<HintOne>().open(seconds);
        case KuaFuTiShiView::Left: return session<HintTwo>().open(seconds + 1);
        case KuaFuTiShiView::Found: return session<HintThree>().open(seconds);
    }
}

// For scripts, which name the battleground before they show one.
const Offer<setBattlegroundID, &KuaFuTiShiView::close> prompts("KuaFuTiShiView");
const OfferAs showPrompt(
    "KuaFuTiShiView.show", [](bool, ScriptValue, KuaFuTiShiView::Prompt prompt) { open(prompt); }, true, nullptr, 0);
const OfferAs isPrompted("KuaFuTiShiView.isPopup", Told{[] {
                             return session<HintOne>().isPopup() || session<HintTwo>().isPopup() ||
                                    session<HintThree>().isPopup();
                         }});

}  // namespace

void KuaFuTiShiView::show(Prompt prompt, int32_t battleground) {
    setBattlegroundID(prompt, battleground);
    open(prompt);
}

bool KuaFuTiShiView::isFound(int32_t battleground) {
    return session<HintThree>().isPopup() && session<HintThree>().battlegroundID == battleground;
}

void KuaFuTiShiView::close() {
    session<HintOne>().close();
    session<HintThree>().close(HintThree::itself);
}
