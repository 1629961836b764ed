#pragma once
#include <source_location>
#include <string>
#include <utility>
#include <vector>

// A question to folders that its own may not use. It stands where it is asked, and whoever knows the answer enters it
// in his own file:
//   static inline Hook<bool(const std::string& name)> isInBlacklist{"isInBlacklist"};
//   const Answer blacklist(Hooks::isInBlacklist, [](const std::string& name) { return ...; });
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

    // Nothing, and a warning, when nobody answers.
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
    // For tests: returns the usual one.
    Ask exchange(Ask other) { return std::exchange(ask_, other); }

private:
    Ask ask_ = nullptr;
};

// There is one for each hook; a second one ends the game at its start.
struct Answer {
    template <class Signature> Answer(Hook<Signature>& hook, typename Hook<Signature>::Ask ask,
                                      std::source_location at = std::source_location::current()) {
        hook.answer(ask, at);
    }
};
