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

constexpr int unseen = 300, patience = 10000;  // milliseconds: what is answered sooner shows nothing
constexpr int period = 50;

// A window below a veil, until its content has come.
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

// An answer that hasn't come never looks like one: a button takes no second tap until the server has answered the
// first, and what was asked because of that, nor one that still belongs to the first. It shows that it waits, as does a
// page whose content is on its way.
class Awaited : public Owner {
public:
    void asked(int32_t answer) {
        auto [who, isButton] = asker();
        // A window that has closed with the tap is about something else when it comes back.
        if (!who || (isButton && !who->scene())) return;
        Wait* wait = nullptr;
        for (Wait& one : waits_)
            if (one.who.lock() == who) wait = &one;
        if (!wait) wait = &waits_.emplace_back(Wait{who, isButton});
        if (wait->isOver) {
            wait->isOver = false;
            wait->since = CacheTimer::time;
            wait->answers.clear();
            if (auto* button = wait->button()) Taps::hold(*button);
        }
        wait->hasClosed &= !who->scene();
        wait->answers.push_back(answer);
        doLoop(period, &Awaited::watch);
    }
    std::shared_ptr<Node3D> waitsFor(int32_t answer) {
        Wait* wait = first(answer);
        return wait ? wait->who.lock() : nullptr;
    }
    void came(int32_t answer) {
        Wait* wait = first(answer);
        if (!wait) return;
        wait->answers.erase(std::ranges::find(wait->answers, answer));
        if (wait->answers.empty() && !wait->isOver && wait->age() > momentToSee) {
            wait->since = CacheTimer::time;
            Taps::waited();
        }
        watch();
    }
    void lost() {
        for (Wait& wait : std::exchange(waits_, {})) wait.end(false);
    }

private:
    struct Wait {
        std::weak_ptr<Node3D> who;
        bool isButton;
        bool isOver = true;      // it has taken so long that nobody is kept waiting
        bool hasClosed = false;  // a window, which shows something else when it comes back
        double since = 0;
        std::vector<int32_t> answers{};
        std::shared_ptr<UIBase3D> sign{};

        double age() const { return CacheTimer::time - since; }
        UIButton* button() const { return isButton ? dynamic_cast<UIButton*>(who.lock().get()) : nullptr; }
        bool isForgotten() const { return isButton && !(button() && Taps::isHeld(*button())); }
        bool isSeen() const { return who.lock() && who.lock()->scene(); }
        bool isAnswered() const {
            bool isDoubleTap = button() && !button()->quick() && age() < momentToSee;
            return answers.empty() && (isOver || !isDoubleTap);
        }
        // Quick taps count now, unless he has seen that it waits.
        void end(bool isAnswered = true) {
            isOver = true;
            isAnswered &= !sign;
            if (sign) std::exchange(sign, nullptr)->removeSelf();
            if (button()) isAnswered ? Taps::free(*button()) : Taps::forget(*button());
        }
        // Some buttons are switched off until the answer comes.
        void giveUp() {
            if (!ServerConfig::serverErr) Log::warn("the server never answered with", answers.front());
            end();
            if (button()) button()->disabled(false);
        }
        void show() {
            auto shown = std::dynamic_pointer_cast<UIBase3D>(who.lock());
            if (!shown || !isSeen()) return;
            sign = isButton ? circleOn(*shown) : veilOver(*shown);
            shown->addChild(sign);
        }
    };

    Wait* first(int32_t answer) {
        auto wait = std::ranges::find_if(waits_, [&](const Wait& one) { return has(one.answers, answer); });
        return wait == waits_.end() ? nullptr : &*wait;
    }
    // The button, or else the window in which something was tapped.
    static std::pair<std::shared_ptr<Node3D>, bool> asker() {
        std::shared_ptr<Node3D> from = Asker::current.lock();
        for (Node3D* node = from.get(); node; node = node->parent()) {
            auto* button = dynamic_cast<UIButton*>(node);
            if ((button && !button->toggle()) || dynamic_cast<Dialog*>(node)) return {node->self(), button};
        }
        return {};
    }
    void watch() {
        for (Wait& wait : waits_) {
            if (wait.isAnswered() || wait.isForgotten()) wait.end();
            if (wait.isOver || wait.answers.empty()) continue;
            wait.hasClosed |= !wait.isButton && wait.age() >= period && !wait.isSeen();
            if (wait.age() > patience || (wait.isButton && ServerConfig::serverErr)) wait.giveUp();
            else if (wait.age() > unseen && !wait.sign && !wait.hasClosed) wait.show();
        }
        drop(waits_, [](const Wait& wait) { return wait.who.expired() || wait.isAnswered(); });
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
