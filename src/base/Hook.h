#pragma once
#include <source_location>
#include <string>
#include <utility>
#include <vector>

// A function that is declared in one folder and implemented in another, which the first one must not include. The
// folder that calls the function declares a Hook, and the other one implements it with an Answer:
//   static inline Hook<bool(const std::string& name)> isInBlacklist{"isInBlacklist"};
//   const Answer blacklist(Hooks::isInBlacklist, [](const std::string& name) { return ...; });
//
// AnyHook is the part of a hook that doesn't depend on its signature.
class AnyHook {
public:
    explicit AnyHook(const char* name) : name(name) { all().push_back(this); }
    AnyHook(const AnyHook&) = delete;
    AnyHook& operator=(const AnyHook&) = delete;

    virtual bool isAnswered() const = 0;
    static std::vector<const AnyHook*>& all();

    const std::string name;

protected:
    ~AnyHook() = default;
    void missAnswer() const;
    void enter(const std::source_location& at);

private:
    std::string answeredAt_;
};

template <class Signature> class Hook;
template <class Result, class... Arguments> class Hook<Result(Arguments...)> final : public AnyHook {
public:
    using Ask = Result (*)(Arguments...);
    using AnyHook::AnyHook;

    // Calls the implementation. Without one it logs a warning and returns an empty result.
    Result operator()(Arguments... arguments) const {
        if (ask_) return ask_(std::forward<Arguments>(arguments)...);
        missAnswer();
        return Result();
    }
    bool isAnswered() const override { return ask_; }
    void answer(Ask ask, const std::source_location& at) {
        enter(at);
        ask_ = ask;
    }
    // For tests: replaces the implementation and returns the previous one.
    Ask exchange(Ask other) { return std::exchange(ask_, other); }

private:
    Ask ask_ = nullptr;
};

// The implementation of a hook. A second one for the same hook ends the game at its start, with an error that names
// both places.
struct Answer {
    template <class Signature> Answer(Hook<Signature>& hook, typename Hook<Signature>::Ask ask,
                                      std::source_location at = std::source_location::current()) {
        hook.answer(ask, at);
    }
};
