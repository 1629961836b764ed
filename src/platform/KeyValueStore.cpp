#include "platform/KeyValueStore.h"

#include "base/files.h"
#include "base/Log.h"
#include "platform/Folders.h"

namespace {

std::string fileOf(const std::string& name) { return Folders::storage + "/settings/" + name + ".json"; }

}  // namespace

Value KeyValueStore::get(const std::string& name) {
    std::optional<std::string> text = readFile(fileOf(name));
    if (!text) return {};
    std::optional<Value> fields = parseJson(*text);
    if (!fields) Log::warn("not JSON, so its settings start anew:", fileOf(name));
    return fields.value_or(Value());
}

bool KeyValueStore::set(const std::string& name, const Value& fields) {
    if (get(name) == fields) return true;  // writing takes much longer than reading
    if (writeFile(fileOf(name), toJson(fields))) return true;
    Log::warn("couldn't be written:", fileOf(name));
    return false;
}
