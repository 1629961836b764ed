#include "script/PackageRule.h"

#include "base/report.h"
#include "script/Script.h"
#include "script/session.h"

bool PackageRule::isThere() const { return !isAsked_ && hasSession() && Script::hasScript(className_); }

ScriptValue PackageRule::ask(ScriptArgs args) const {
    ScriptValue said;
    isAsked_ = true;
    guarded(className_ + "." + method_, [&] {
        ScriptValue one = toScript(session().getInstanceScript(className_)), method = one.get(method_);
        if (method.object()) said = method.object()->call(one, args);
    });
    isAsked_ = false;
    return said;
}
