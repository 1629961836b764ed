#include "gamedata/ErrorUtil.h"

#include "base/Log.h"
#include "gamedata/reading.h"

#include <set>

namespace {

// Replaces "\n", "\r" and "\t" in a line of the file by the characters for which they stand.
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
    static std::set<int32_t> reported;
    std::string key = std::to_string(id);
    std::string text = language(key);
    bool isMissing = text == key && ErrorUtil::isLoaded;
    if (isMissing && reported.insert(id).second) Log::warn("there is no text", id);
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

// Reads a text from each line of the form "id=text". Texts that the file contains under two ids are listed in
// `doubled`, so that the developers can remove one of them.
std::optional<Texts> readTexts(std::string_view bytes) {
    std::string file = replaceAll(decodeText(bytes), "\r", "\n");
    Texts texts;
    std::unordered_map<std::string, std::string_view> idsByText;
    for (std::string_view line : split(file, '\n')) {
        size_t equals = line.find('=');
        if (equals == line.npos) continue;
        std::string_view id = trim(line.substr(0, equals));
        std::string text = unescape(trim(line.substr(equals + 1)));
        auto [first, isNew] = idsByText.try_emplace(text, id);
        if (!isNew)
            texts.doubled.push_back("id:" + std::string(first->second) + "," + std::string(id) + " value:" + text);
        texts.byId.set(id, std::move(text));
    }
    return idsByText.empty() ? std::nullopt : std::optional(std::move(texts));
}

void addTexts(const Texts& texts) {
    for (const std::string& line : texts.doubled) Log::log("语言包重复,请清理 " + line);
    Value& known = ErrorUtil::langs;
    if (known.isNull()) known = texts.byId;
    else
        for (const Value::Field& text : texts.byId.fields()) known.set(text.name(), text.value);
    ErrorUtil::isLoaded = true;
}
