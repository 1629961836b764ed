#pragma once
#include "script/shapes.h"

// What a package's own class says to a question before the game answers it. It is undefined when no package brings that
// class, or when it hasn't got the method:
//   const PackageRule mayStrike("AnimalScript", "canAttack");
//   if (ScriptValue says = mayStrike(target, skill); says.truthy()) return says.number() == 1;
class PackageRule {
public:
    PackageRule(std::string className, std::string method)
        : className_(std::move(className)), method_(std::move(method)) {}
    template <class... A> ScriptValue operator()(const A&... args) const {
        return isThere() ? ask({toScript(args)...}) : ScriptValue();
    }

    // Whether a package brings that class.
    bool isThere() const;

private:
    ScriptValue ask(ScriptArgs args) const;

    const std::string className_, method_;
    mutable bool isAsked_ = false;  // it may ask the game in turn, which answers that itself
};
