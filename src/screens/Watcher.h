#pragma once
#include "base/Tell.h"
#include "engine/core/Node3D.h"
#include "script/session.h"

#include <cstring>

// What follows from the state of the game is looked up, never told: a dot, a button of the bar, a task that the client
// makes. Whoever shows it says once what it follows from, and hears whenever the answer has become another one:
//   follow(*this, [] { return isVip(3); }).tell([this](bool on) { btn_vip.visible(on); });
// Everything is asked again four times a second, and in each frame a few. What belongs to a component is asked while
// that is on the stage, and at once when it comes there or says the same again, as a row of a list does with a new
// record.
class Watcher : public Owner {
public:
    Watcher();

    class Rule {
    public:
        Rule(Owner& owner, const Node3D* component) : owner(owner.then([] {})), component(component) {}
        virtual ~Rule() = default;
        virtual void look() = 0;
        virtual bool tellsSame(const Rule& other) const = 0;
        bool isSeen() const { return !component || component->scene(); }

        const Callback owner;           // alive as long as he is
        const Node3D* const component;  // whose answer it is, if that can be seen
        bool wasSeen = false;
    };
    void add(std::unique_ptr<Rule> rule);
    void look();
    bool lookAtNewcomer();  // one in each call, while many come at once; false when none is left

private:
    std::vector<std::unique_ptr<Rule>> rules_, replaced_;  // one may be replaced while it tells
    size_t turn_ = 0;
};

template <class Ask, class Tell> class Followed final : public Watcher::Rule {
    static_assert(std::is_trivially_copyable_v<Ask> && std::is_trivially_copyable_v<Tell>,
                  "capture `this` and plain values; texts and lists belong into members");

public:
    Followed(Owner& owner, const Node3D* component, Ask ask, Tell tell)
        : Rule(owner, component), ask_(ask), tell_(tell) {}

    void look() override {
        auto now = answer();
        if (told_ && *told_ == now) return;
        told_ = now;
        tell_(std::move(now));
    }
    bool tellsSame(const Rule& other) const override {
        auto* same = dynamic_cast<const Followed*>(&other);
        return same && isEqual(tell_, same->tell_);
    }

private:
    std::invoke_result_t<Ask> answer() const {
        OnlyLooks guard;
        return ask_();
    }
    template <class F> static bool isEqual(const F& one, const F& other) {
        static_assert(comparable<F>, "capture by value or pointer, and nothing that leaves padding");
        return std::is_empty_v<F> || !std::memcmp(&one, &other, sizeof one);
    }

    const Ask ask_;
    const Tell tell_;
    std::optional<std::invoke_result_t<Ask>> told_;
};

template <class Who, class Ask> struct Following {
    Who& owner;
    Ask ask;

    template <class Tell> void tell(Tell tell) const {
        const Node3D* component = nullptr;
        if constexpr (std::is_base_of_v<Node3D, Who>) component = &owner;
        session<Watcher>().add(std::make_unique<Followed<Ask, Tell>>(owner, component, ask, tell));
    }
};
template <class Who, class Ask> [[nodiscard]] Following<Who, Ask> follow(Who& owner, Ask ask) { return {owner, ask}; }
