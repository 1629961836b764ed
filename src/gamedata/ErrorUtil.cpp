#include "gamedata/ErrorUtil.h"

#include "base/Log.h"
#include "gamedata/reading.h"

#include <set>

namespace {

std::string unescape(std::string_view text) {
    std::string plain = replaceAll(std::string(text), "\\n", "\n");
    return replaceAll(replaceAll(std::move(plain), "\\r", "\r"), "\\t", "\t");
}

}  // namespace

std::string language(std::string_view id) {
    makeChanges();
    std::string_view text = ErrorUtil::langs[id].view();
    return std::string(text.empty() ? id : text);
}

std::string language(int32_t id) {
    static std::set<int32_t> missing;
    std::string key = std::to_string(id), text = language(key);
    if (text == key && ErrorUtil::isLoaded && missing.insert(id).second) Log::warn("there is no text", id);
    return text;
}

std::string languageList(int32_t id, size_t index) {
    std::string list = language(id);
    auto entries = split(list, ',');
    return index < entries.size() ? std::string(entries[index]) : "";
}

bool ErrorUtil::init(const std::string& bytes) {
    auto texts = readTexts(bytes);
    if (texts) addTexts(*texts);
    return texts.has_value();
}

std::optional<Texts> readTexts(std::string_view bytes) {
    std::string file = decodeText(bytes);
    Texts all;
    std::unordered_map<std::string, std::string_view> ids;  // by their texts
    for (std::string_view line : split(file, '\n'))
        for (std::string_view part : split(line, '\r')) {
            size_t equals = part.find('=');
            if (equals == part.npos) continue;
            std::string_view id = trim(part.substr(0, equals));
            std::string text = unescape(trim(part.substr(equals + 1)));
            auto [known, isNew] = ids.try_emplace(text, id);
            if (!isNew)
                all.doubled.push_back("id:" + std::string(known->second) + "," + std::string(id) + " value:" + text);
            all.byId.set(id, std::move(text));
        }
    return ids.empty() ? std::nullopt : std::optional(std::move(all));
}

void addTexts(const Texts& texts) {
    for (const std::string& line : texts.doubled) Log::log("语言包重复,请清理 " + line);
    Value& all = ErrorUtil::langs;
    if (all.isNull()) all = texts.byId;
    else
        for (const Value::Field& text : texts.byId.fields()) all.set(text.name(), text.value);
    ErrorUtil::isLoaded = true;
}
