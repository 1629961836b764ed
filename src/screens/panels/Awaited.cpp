#include "base/clock.h"
#include "base/lists.h"
#include "base/Log.h"
#include "config/ServerConfig.h"
#include "gamedata/ItemDataManager.h"
#include "net/Exchange.h"
#include "screens/widgets/WaitingCircle.h"
#include "script/session.h"
#include "velm/Asker.h"
#include "velm/Dialog.h"
#include "velm/Taps.h"
#include "velm/UIButton.h"

namespace {

constexpr int signDelay = 300;   // milliseconds until the player is shown that the game waits for an answer
constexpr int patience = 10000;  // milliseconds until the game stops waiting
constexpr int period = 50;

// A dark veil with a waiting circle, for a window whose data hasn't arrived yet.
std::shared_ptr<UIBase3D> veilOver(const UIBase3D& window) {
    auto veil = make<Box>();
    veil->mouseEnabled = veil->mouseChildren = false;
    auto& shade = veil->add<Image>("1");
    shade.color(0);
    shade.alpha(.5);
    shade.setSize(window.width(), window.height());
    veil->add<WaitingCircle>().setPosition(window.width() / 2, window.height() / 2);
    return veil;
}

std::shared_ptr<UIBase3D> circleOn(const UIBase3D& button) {
    auto circle = make<WaitingCircle>();
    circle->scale(std::min(1.0, button.height() / circle->height()));
    circle->setPosition(button.width() / 2, button.height() / 2);
    return circle;
}

// Keeps the player from acting while the server hasn't answered his last tap. The tapped button takes no second tap
// until all answers have arrived that were requested because of the first. If that takes long, the button shows a
// waiting circle. A window that has requested its data when it opened gets a veil in the same way.
class Awaited : public Owner {
public:
    // Called when the client has sent a request because of a tap. `answer` is the number of the message with which the
    // server will answer. Until then the tapped button, or the window of the tap, waits.
    void asked(int32_t answer) {
        auto [component, isButton] = tappedComponent();
        if (!component) return;
        // A button that has disappeared with its window needn't wait: it will be for something else when it comes back.
        bool hasDisappeared = !component->scene();
        if (isButton && hasDisappeared) return;
        Wait* wait = nullptr;
        for (Wait& known : waits_)
            if (known.component.lock() == component) wait = &known;
        if (!wait) wait = &waits_.emplace_back(Wait{component, isButton});
        if (wait->isOver) wait->begin();
        if (!hasDisappeared) wait->hasClosed = false;  // the window was closed, and is open again
        wait->answers.push_back(answer);
        doLoop(period, &Awaited::watch);
    }
    // The component that waits for this answer, or null.
    std::shared_ptr<Node3D> waitsFor(int32_t answer) {
        Wait* wait = first(answer);
        return wait ? wait->component.lock() : nullptr;
    }
    void came(int32_t answer) {
        Wait* wait = first(answer);
        if (!wait) return;
        wait->answers.erase(std::ranges::find(wait->answers, answer));
        bool isLate = wait->answers.empty() && !wait->isOver && wait->age() > momentToSee;
        if (isLate) {  // the player may be tapping again right now, so the button is held a moment longer
            wait->since = CacheTimer::time;
            Taps::waited();
        }
        watch();
    }
    // Called when the connection is lost. No answer will come any more, so all components can be used again.
    void lost() {
        for (Wait& wait : std::exchange(waits_, {})) wait.end(false);
    }

private:
    // A button or a window that waits for answers.
    struct Wait {
        std::weak_ptr<Node3D> component;
        bool isButton;
        bool isOver = true;      // the component can be used again, even if answers are still missing
        bool hasClosed = false;  // a window was closed meanwhile, and gets no veil when it is opened again
        double since = 0;
        std::vector<int32_t> answers{};    // that are missing
        std::shared_ptr<UIBase3D> sign{};  // the circle or veil, if it is shown

        double age() const { return CacheTimer::time - since; }
        UIButton* button() const { return isButton ? dynamic_cast<UIButton*>(component.lock().get()) : nullptr; }
        bool isReleased() const { return isButton && !(button() && Taps::isHeld(*button())); }
        bool isSeen() const { return component.lock() && component.lock()->scene(); }
        // Even with a quick answer the button is held for a moment, so that a double tap counts only once.
        bool isAnswered() const {
            bool mayBeDoubleTap = button() && !button()->quick() && age() < momentToSee;
            return answers.empty() && (isOver || !mayBeDoubleTap);
        }
        void begin() {
            isOver = false;
            since = CacheTimer::time;
            answers.clear();
            if (button()) Taps::hold(*button());
        }
        // Taps that were counted on a quick button are carried out now. After an error, or if the player has seen the
        // waiting circle, they are dropped.
        void end(bool isAnswered = true) {
            isOver = true;
            bool carriesOutTaps = isAnswered && !sign;
            if (sign) std::exchange(sign, nullptr)->removeSelf();
            if (!button()) return;
            if (carriesOutTaps) Taps::free(*button());
            else Taps::forget(*button());
        }
        // Stops waiting. Some features disable a button until the answer comes, so it is enabled again.
        void giveUp() {
            if (!ServerConfig::serverErr) Log::warn("the server never answered with", answers.front());
            end();
            if (button()) button()->disabled(false);
        }
        void showSign() {
            auto shown = std::dynamic_pointer_cast<UIBase3D>(component.lock());
            if (!shown || !isSeen()) return;
            sign = isButton ? circleOn(*shown) : veilOver(*shown);
            shown->addChild(sign);
        }
    };

    // The first component that waits for this answer, or null.
    Wait* first(int32_t answer) {
        auto wait = std::ranges::find_if(waits_, [&](const Wait& known) { return has(known.answers, answer); });
        return wait == waits_.end() ? nullptr : &*wait;
    }
    // The button that the player has tapped, or the window in which he has tapped something else. The second value is
    // true for a button.
    static std::pair<std::shared_ptr<Node3D>, bool> tappedComponent() {
        std::shared_ptr<Node3D> tapped = Asker::current.lock();
        for (Node3D* node = tapped.get(); node; node = node->parent()) {
            auto* button = dynamic_cast<UIButton*>(node);
            bool isPushButton = button && !button->toggle();
            if (isPushButton || dynamic_cast<Dialog*>(node)) return {node->self(), button};
        }
        return {};
    }
    // Called every 50 milliseconds while something waits. Releases the components whose answers have come, and shows a
    // waiting circle on the others if it takes long.
    void watch() {
        for (Wait& wait : waits_) {
            if (wait.isAnswered() || wait.isReleased()) wait.end();
            if (wait.isOver || wait.answers.empty()) continue;
            bool isClosedWindow = !wait.isButton && !wait.isSeen() && wait.age() >= period;
            if (isClosedWindow) wait.hasClosed = true;
            bool hasLostConnection = wait.isButton && ServerConfig::serverErr;  // the player can then tap again
            bool needsSign = wait.age() > signDelay && !wait.sign && !wait.hasClosed;
            if (hasLostConnection || wait.age() > patience) wait.giveUp();
            else if (needsSign) wait.showSign();
        }
        drop(waits_, [](const Wait& wait) { return wait.component.expired() || wait.isAnswered(); });
        if (std::ranges::all_of(waits_, &Wait::isOver)) clearTimer(&Awaited::watch);
    }

    std::vector<Wait> waits_;
};

const Controller<Awaited> awaitedRow;
const Answer asks(Exchange::asked, [](int32_t answer) {
    if (!hasSession()) return;
    session<ItemDataManager>().ordered(answer);
    if (!Asker::current.expired()) session<Awaited>().asked(answer);
});
std::shared_ptr<Node3D> waitsFor(int32_t answer) {
    auto* awaited = hasSession() ? session().find<Awaited>() : nullptr;
    return awaited ? awaited->waitsFor(answer) : nullptr;
}
const Answer waits(Exchange::waits, waitsFor);
const Answer isAwaited(Exchange::isAwaited, [](int32_t answer) { return waitsFor(answer) != nullptr; });
const Answer hears(Exchange::came, [](int32_t answer) {
    if (!hasSession()) return;
    session<ItemDataManager>().answered(answer);
    if (auto* awaited = session().find<Awaited>()) awaited->came(answer);
});
const Answer ends(Exchange::lost, [] { session<Awaited>().lost(); });

}  // namespace
