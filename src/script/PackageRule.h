#pragma once
#include "script/shapes.h"

// Lets a package's script decide something before the game does. Calling the rule calls `method` of the script's class
// `className` and returns its result. The result is undefined if no package has such a class, or if the class hasn't
// got the method:
//   const PackageRule mayStrike("AnimalScript", "canAttack");
//   if (ScriptValue says = mayStrike(target, skill); says.truthy()) return says.number() == 1;
class PackageRule {
public:
    PackageRule(std::string className, std::string method)
        : className_(std::move(className)), method_(std::move(method)) {}
    template <class... A> ScriptValue operator()(const A&... args) const {
        return isThere() ? ask({toScript(args)...}) : ScriptValue();
    }

    // Whether a package has the script's class. False while its method runs: if the method asks the game the same
    // question, the game answers by itself instead of calling the method again.
    bool isThere() const;

private:
    ScriptValue ask(ScriptArgs args) const;

    const std::string className_, method_;
    mutable bool isAsked_ = false;  // whether the script's method is running
};
