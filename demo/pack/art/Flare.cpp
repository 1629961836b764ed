#include "art/Flare.h"

#include "base/files.h"
#include "base/number.h"
#include "base/text.h"

#include <mutex>

namespace {

constexpr const char* folders[] = {"/empyrean_campaign/", "/fantasycore/", "/default/"};

void parse(std::string_view text, std::vector<Flare::Line>& lines) {
    std::string section = lines.empty() ? "" : lines.back().section;
    for (std::string_view line : split(text, '\n')) {
        line = trim(line);
        size_t equals = line.find('=');
        if (line.empty() || line.starts_with('#') || line == "APPEND") continue;
        if (line.starts_with('[')) section = line.substr(1, line.find(']') - 1);
        else if (line.starts_with("INCLUDE ")) {
            for (Flare::Line& included : Flare::read(std::string(line.substr(8)))) lines.push_back(std::move(included));
        } else if (equals == line.npos) lines.push_back({section, "", std::string(line)});
        else lines.push_back({section, std::string(line.substr(0, equals)), std::string(line.substr(equals + 1))});
    }
}

// The shadows are pure black and thin; the edges of the figures never are.
Colour withoutShadow(Colour pixel) {
    bool isShadow = pixel[0] + pixel[1] + pixel[2] == 0 && pixel[3] < .78f;
    return isShadow ? Colour{} : pixel;
}

// Frames in a regular grid, a row for each direction.
void addGrid(Flare::Animation::Action& action, int column, int count, Box cell, int rows) {
    for (int row = 0; row < rows; ++row)
        for (int i = 0; i < count; ++i)
            action[{i, row}] = {
                {(column + i) * cell.width, row * cell.height, cell.width, cell.height}, cell.x, cell.y};
}

}  // namespace

std::string Flare::find(const std::string& path) {
    for (const char* folder : folders)
        if (std::string file = root + folder + path; fileExists(file)) return file;
    throw std::runtime_error("Flare: expected " + path + " in " + root + "; is the package flare-game installed?");
}

template <class T, T (*read)(const std::string&)> static const T& readOnce(const std::string& path) {
    struct Entry {
        std::once_flag once;
        T content;
    };
    static std::mutex mutex;
    static std::map<std::string, Entry> all;
    std::unique_lock lock(mutex);
    Entry& entry = all[path];
    lock.unlock();
    std::call_once(entry.once, [&] { entry.content = read(Flare::find(path)); });
    return entry.content;
}

const Picture& Flare::picture(const std::string& path) { return readOnce<Picture, readPicture>(path); }
const Pixels& Flare::sheet(const std::string& path) { return readOnce<Pixels, readPixels>(path); }

Picture Flare::icon(int n) {
    constexpr const char* sheets[] = {"icons", "icons_empyrean", "icons_crafting"};
    constexpr int perSheet = 256;
    const Picture& sheet = picture("images/icons/" + std::string(sheets[n / perSheet]) + ".png");
    n %= perSheet;
    return sheet.cut({n % 8 * 32, n / 8 * 32, 32, 32});
}

std::vector<int> Flare::Line::numbers() const {
    std::vector<int> all;
    for (std::string_view part : split(value, ',')) all.push_back(toInt(toNumber(part)));
    return all;
}

std::vector<Flare::Line> Flare::read(const std::string& path) {
    find(path);
    std::vector<Line> lines;
    for (size_t i = std::size(folders); i-- > 0;) {  // a file takes the place of those below it, or adds to them
        auto text = readFile(root + folders[i] + path);
        if (!text) continue;
        if (!text->starts_with("APPEND")) lines.clear();
        parse(*text, lines);
    }
    return lines;
}

Flare::Animation::Animation(const std::string& path) {
    Box cell;
    std::map<std::string, std::map<std::string, int>> grids;
    for (const Line& line : read("animations/" + path + ".txt")) {
        std::vector<int> n = line.numbers();
        if (line.key == "image") image = &sheet(line.value);
        else if (line.key == "render_size") {
            cell.width = n.at(0);
            cell.height = n.at(1);
        } else if (line.key == "render_offset") {
            cell.x = n.at(0);
            cell.y = n.at(1);
        } else if (line.key == "frame")
            actions[line.section][{n.at(0), n.at(1)}] = {{n.at(2), n.at(3), n.at(4), n.at(5)}, n.at(6), n.at(7)};
        else if (line.key == "position" || line.key == "frames") grids[line.section][line.key] = n.at(0);
    }
    if (!image) throw std::runtime_error("Flare: expected a picture in " + path);
    for (auto& [name, grid] : grids)
        if (cell.height && !actions.contains(name))
            addGrid(actions[name], grid["position"], grid["frames"], cell, image->height / cell.height);
}

void Flare::Animation::lay(Picture& on, const std::string& action, int index, int direction) const {
    auto found = actions.find(action);
    if (found == actions.end()) return;
    index = std::min(index, found->second.rbegin()->first.first);  // some have fewer frames, and stay in the last one
    auto frame = found->second.find({index, direction});
    if (frame == found->second.end()) frame = found->second.find({index, 0});
    if (frame == found->second.end()) return;
    const auto& [part, footX, footY] = frame->second;
    Picture cut(*image, part);
    for (Colour& pixel : cut.pixels) pixel = withoutShadow(pixel);
    on.lay(cut, on.width / 2 - footX, on.height / 2 - footY);
}

int Flare::Animation::reach() const {
    int most = 0;
    for (const auto& [name, action] : actions)
        for (const auto& [key, frame] : action)
            most = std::max(
                {most, frame.footX, frame.footY, frame.part.width - frame.footX, frame.part.height - frame.footY});
    return most;
}
