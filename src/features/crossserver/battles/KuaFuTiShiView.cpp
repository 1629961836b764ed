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

// A small window with a countdown, which is shown beside the other windows. At the end of the countdown it closes and
// calls over(). With `mustBeSeen` it stays open until then, even when another window opens.
template <class Layout, bool mustBeSeen = true> class CountdownWindow : public Layout {
public:
    static constexpr const char* byItself = "closeview";  // the type with which the window closes itself

    CountdownWindow() {
        countdown_.overHandler(this->then([this] {
            close(byItself);
            over();
        }));
    }
    void open(int seconds) {
        if (this->isPopup()) return;
        this->closeOther = false;
        this->show();
        countdown_.start(seconds);
    }
    void close(const std::string& type = {}) override {
        if (mustBeSeen && type != byItself) return;
        countdown_.stop();
        Layout::close(type);
    }

protected:
    virtual void count(int64_t seconds) = 0;  // shows the seconds that are left
    virtual void over() {}

private:
    Countdown countdown_{this->then(&CountdownWindow::count)};
};

// The player waits for a match, and can cancel that.
struct WaitingWindow : CountdownWindow<kuafu_3V3_pipeiUI, false> {
    int32_t battlegroundID = 0;

    WaitingWindow() {
        click(cancelButton, [this] {
            SendEvent(Events::MobileKuaFuMate, battlegroundID, 0);
            close();
        });
    }
    void set(int32_t battleground) {
        constexpr int32_t searchingText = 20093, siegeName = 20096, duelName = 20095;
        battlegroundID = battleground;
        searchingLabel.text(language(searchingText, language(battleground == Map_SangShi ? siegeName : duelName)));
    }
    void count(int64_t seconds) override { secondsLabel.text(DateUtil::getPeriodTimes4(seconds)); }
};
// The player has left a battleground.
struct LeftWindow : CountdownWindow<kuafu_3v3_pipei1UI> {
    LeftWindow() {
        click(okButton, [this] {
            SendEvent(Events::S_MateChengGongQuXiao);
            close(byItself);
        });
    }
    void count(int64_t seconds) override { secondsLabel.text(std::to_string(seconds)); }
};
// A match was found. At the end of the countdown the player is taken there.
struct FoundWindow : CountdownWindow<kuafu_3v3_pipei2UI> {
    int32_t battlegroundID = 0;

    void count(int64_t seconds) override { secondsClip.index(static_cast<int>(seconds)); }
    void over() override {
        // The player has entered a dungeon meanwhile, and may have paid for it.
        bool isInOpenWorld = MapUtil::getScenceType() == 1;
        if (!isInOpenWorld) return;
        if (MapUtil::isDuplicate(battlegroundID)) SendEvent(Events::s_jinrufuben, battlegroundID);
        else SendEvent(Events::MobileKuaFuIntoBattleground, battlegroundID);
    }
};

void setBattlegroundID(KuaFuTiShiView::Prompt prompt, int32_t battleground) {
    if (prompt == KuaFuTiShiView::Waiting) session<WaitingWindow>().set(battleground);
    if (prompt == KuaFuTiShiView::Found) session<FoundWindow>().battlegroundID = battleground;
}
void open(KuaFuTiShiView::Prompt prompt) {
    constexpr int seconds = 9;
    if (prompt != KuaFuTiShiView::Waiting) session<WaitingWindow>().close();
    switch (prompt) {
        case KuaFuTiShiView::Waiting: return session<WaitingWindow>().open(seconds);
        case KuaFuTiShiView::Left: return session<LeftWindow>().open(seconds + 1);
        case KuaFuTiShiView::Found: return session<FoundWindow>().open(seconds);
    }
}

// For scripts, which first say for which battleground a window is, and then open it.
const Offer<setBattlegroundID, &KuaFuTiShiView::close> prompts("KuaFuTiShiView");
const OfferAs showPrompt(
    "KuaFuTiShiView.show", [](bool, ScriptValue, KuaFuTiShiView::Prompt prompt) { open(prompt); }, true, nullptr, 0);
const OfferAs isPrompted("KuaFuTiShiView.isPopup", Told{[] {
                             return session<WaitingWindow>().isPopup() || session<LeftWindow>().isPopup() ||
                                    session<FoundWindow>().isPopup();
                         }});

}  // namespace

void KuaFuTiShiView::show(Prompt prompt, int32_t battleground) {
    setBattlegroundID(prompt, battleground);
    open(prompt);
}

bool KuaFuTiShiView::isFound(int32_t battleground) {
    return session<FoundWindow>().isPopup() && session<FoundWindow>().battlegroundID == battleground;
}

void KuaFuTiShiView::close() {
    session<WaitingWindow>().close();
    session<FoundWindow>().close(FoundWindow::byItself);
}
