/*
 * Calls the script's method on the session's one instance of the class.
 */
#include "script/PackageRule.h"

#include "base/report.h"
#include "script/Script.h"
#include "script/session.h"

bool PackageRule::isThere() const { return !isAsked_ && hasSession() && Script::hasScript(className_); }

ScriptValue PackageRule::ask(ScriptArgs args) const {
    ScriptValue answer;
    // Set before the instance is fetched, because creating it can already run script code that
    // asks this rule.
    isAsked_ = true;
    guarded(className_ + "." + method_, [&] {
        ScriptValue instance = toScript(session().getInstanceScript(className_));
        ScriptValue method = instance.get(method_);
        if (method.object()) answer = method.object()->call(instance, args);
    });
    isAsked_ = false;
    return answer;
}
