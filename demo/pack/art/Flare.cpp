#include "art/Flare.h"

#include "base/files.h"
#include "base/number.h"
#include "base/text.h"

#include <mutex>

namespace {

constexpr const char* folders[] = {"/empyrean_campaign/", "/fantasycore/", "/default/"};

void readLines(const std::string& path, std::string& section, std::vector<Flare::Line>& lines) {
    std::string text = readFile(Flare::find(path)).value_or("");
    for (std::string_view line : split(text, '\n')) {
        line = trim(line);
        size_t equals = line.find('=');
        if (line.starts_with('[')) section = line.substr(1, line.find(']') - 1);
        else if (line.starts_with("INCLUDE ")) readLines(std::string(line.substr(8)), section, lines);
        else if (!line.starts_with('#') && equals != line.npos)
            lines.push_back({section, std::string(line.substr(0, equals)), std::string(line.substr(equals + 1))});
        else if (!line.empty() && !line.starts_with('#')) lines.push_back({section, "", std::string(line)});
    }
}

}  // namespace

std::string Flare::find(const std::string& path) {
    for (const char* folder : folders)
        if (std::string file = root + folder + path; fileExists(file)) return file;
    throw std::runtime_error("Flare: expected " + path + " in " + root + "; is the package flare-game installed?");
}

const Picture& Flare::picture(const std::string& path) {
    struct Entry {
        std::once_flag once;
        Picture picture;
    };
    static std::mutex mutex;
    static std::map<std::string, Entry> pictures;
    std::unique_lock lock(mutex);
    Entry& entry = pictures[path];
    lock.unlock();
    std::call_once(entry.once, [&] { entry.picture = readPicture(find(path)); });
    return entry.picture;
}

Picture Flare::icon(int n) { return picture("images/icons/icons.png").cut({n % 8 * 32, n / 8 * 32, 32, 32}); }

std::vector<int> Flare::Line::numbers() const {
    std::vector<int> all;
    for (std::string_view part : split(value, ',')) all.push_back(toInt(toNumber(part)));
    return all;
}

std::vector<Flare::Line> Flare::read(const std::string& path) {
    std::string section;
    std::vector<Line> lines;
    readLines(path, section, lines);
    return lines;
}
