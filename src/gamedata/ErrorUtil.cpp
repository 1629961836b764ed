#include "gamedata/ErrorUtil.h"

#include "base/Log.h"

#include <set>

namespace {

std::string unescape(std::string_view text) {
    std::string plain = replaceAll(std::string(text), "\\n", "\n");
    return replaceAll(replaceAll(std::move(plain), "\\r", "\r"), "\\t", "\t");
}

}  // namespace

std::string language(std::string_view id) {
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
    std::string file = decodeText(bytes);
    std::unordered_map<std::string, std::string_view> ids;  // by their texts
    for (std::string_view line : split(file, '\n'))
        for (std::string_view part : split(line, '\r')) {
            size_t equals = part.find('=');
            if (equals == part.npos) continue;
            std::string_view id = trim(part.substr(0, equals));
            std::string text = unescape(trim(part.substr(equals + 1)));
            auto [known, isNew] = ids.try_emplace(text, id);
            if (!isNew)
                Log::log("语言包重复,请清理 id:" + std::string(known->second), std::string(id) + " value:" + text);
            langs.set(id, std::move(text));
        }
    isLoaded |= !ids.empty();
    return !ids.empty();
}
