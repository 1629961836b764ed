/*
 * Binds a script function to its first arguments and offers the result as an object that can
 * itself be called. "Handler.new" makes the object, and call() joins the stored arguments with new
 * ones; "execute" and "executeWith" end in that same call. Scripts can replace the method and the
 * arguments later, and release() empties both.
 */
#include "script/Offer.h"

namespace {

// A function together with its first arguments, which scripts create with "new Handler(method, args)". A call adds
// further arguments behind them.
struct Handler : ScriptObject {
    Handler(ScriptValue method, ScriptArgs args) : method(std::move(method)), args(std::move(args)) {}
    bool isFunction() const override { return true; }
    ScriptValue call(const ScriptValue&, ScriptArgs& more) override {
        // Works on a copy, so that calls don't add up: with 1, 2 stored, a call with 3 passes 1,
        // 2, 3, and the next call starts from 1, 2 again.
        ScriptArgs all = args;
        all.insert(all.end(), more.begin(), more.end());
        return method.object() ? method.object()->call({}, all) : ScriptValue();
    }
    ScriptValue get(const std::string& name) override {
        if (name == "method") return method;
        if (name == "args") return std::make_shared<ScriptList>(args);
        if (name == "execute") return shared_from_this();
        if (name == "executeWith") return executeWith();
        return {};
    }
    // A function that takes a list of further arguments: handler.executeWith([cid, count]).
    ScriptValue executeWith() {
        // The function holds the handler, so it works even when the script keeps nothing else.
        // Without a list, the method gets the stored arguments alone.
        return scriptFunction([self = shared_from_this()](const ScriptValue&, ScriptArgs& given) {
            auto* list = given.empty() ? nullptr : dynamic_cast<ScriptList*>(given[0].object());
            ScriptArgs more = list ? list->items : ScriptArgs();
            return self->call({}, more);
        });
    }
    void set(const std::string& name, const ScriptValue& value) override {
        // A value that isn't a list clears the stored arguments.
        ScriptList* list = shapes::listOf(value);
        if (name == "method") method = value;
        else if (name == "args") args = list ? list->items : ScriptArgs();
        else ScriptObject::set(name, value);
    }
    std::shared_ptr<Owner> behind() override { return method.object() ? method.object()->behind() : nullptr; }
    void release() override {
        method = {};
        freeValues(args);
    }

    ScriptValue method;
    ScriptArgs args;
};
const OfferAs handlers("Handler.new", [](ScriptValue method, std::optional<ScriptValue> args) -> ScriptValue {
    auto* list = args ? dynamic_cast<ScriptList*>(args->object()) : nullptr;
    return std::make_shared<Handler>(method, list ? list->items : ScriptArgs());
});

}  // namespace
