#pragma once
#include "script/shapes.h"

// A record that scripts can change for the game, as in `GlobalVar.tongguan.guaiwu--`. Each time a script writes a
// field, `keep` is called with the whole changed record and stores it in the game.
//   {"GlobalVar.tongguan", Told{[] { return kept(state(), [](const TowerState& state) { ... }); }}}
template <class T> class KeptRecord : public ScriptMap {
public:
    using Keep = void (*)(const T& record);
    KeptRecord(const T& record, Keep keep) : keep_(keep) {
        ScriptValue all = toScript(record);
        for (const std::string& name : all.object()->keys()) ScriptMap::set(name, all.get(name));
    }
    void set(const std::string& name, const ScriptValue& value) override {
        ScriptMap::set(name, value);
        keep_(fromScript<T>(shared_from_this()));
    }

private:
    const Keep keep_;
};
template <class T> ScriptValue kept(const T& record, std::type_identity_t<typename KeptRecord<T>::Keep> keep) {
    return std::make_shared<KeptRecord<T>>(record, keep);
}
