#pragma once
#include "base/Tell.h"
#include "engine/core/Node3D.h"
#include "script/session.h"

#include <cstring>

// Calls a function whenever a value that depends on the state of the game has changed. Nobody has to report the
// changes, because the Watcher computes the value again and again. Red dots, buttons and labels are kept up to date in
// this way:
//   follow(*this, [] { return isVip(3); }).tell([this](bool on) { btn_vip.visible(on); });
// The first function is the rule, the second one gets its result. All rules are evaluated four times a second, a few of
// them in each frame. The rule of a component is evaluated only while the component is on the stage, and at once when
// it comes there. When the same component calls follow() again with the same second function, as a row of a list does
// for each new record, the new rule replaces the old one and is evaluated at once.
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

        const Callback owner;           // alive as long as the owner
        const Node3D* const component;  // the owner if it is a component, or null
        bool wasSeen = false;           // the component was on the stage in the last frame
    };
    void add(std::unique_ptr<Rule> rule);
    void look();
    // Evaluates one rule whose component has come onto the stage since the last frame. Returns false when there is
    // none.
    bool lookAtNewcomer();

private:
    std::vector<std::unique_ptr<Rule>> rules_;
    std::vector<std::unique_ptr<Rule>>
        replaced_;     // deleted in the next frame, as one may be running when it is replaced
    size_t turn_ = 0;  // of the frames that it takes to evaluate all rules, the present one
};

// A rule and the function that gets its result. `tell_` is called when the result differs from the last one.
template <class Ask, class Tell> class Followed final : public Watcher::Rule {
    static_assert(std::is_trivially_copyable_v<Ask> && std::is_trivially_copyable_v<Tell>,
                  "capture `this` and plain values; texts and lists belong into members");

public:
    Followed(Owner& owner, const Node3D* component, Ask ask, Tell tell)
        : Rule(owner, component), ask_(ask), tell_(tell) {}

    void look() override {
        auto result = evaluate();
        if (lastResult_ && *lastResult_ == result) return;
        lastResult_ = result;
        tell_(std::move(result));
    }
    bool tellsSame(const Rule& other) const override {
        auto* same = dynamic_cast<const Followed*>(&other);
        return same && isEqual(tell_, same->tell_);
    }

private:
    std::invoke_result_t<Ask> evaluate() const {
        OnlyLooks guard;
        return ask_();
    }
    template <class F> static bool isEqual(const F& one, const F& other) {
        static_assert(comparable<F>, "capture by value or pointer, and nothing that leaves padding");
        return std::is_empty_v<F> || !std::memcmp(&one, &other, sizeof one);
    }

    const Ask ask_;
    const Tell tell_;
    std::optional<std::invoke_result_t<Ask>> lastResult_;
};

// The result of follow(): its tell() adds the rule to the Watcher.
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
