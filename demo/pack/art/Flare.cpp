#include "art/Flare.h"

#include "base/files.h"
#include "base/number.h"
#include "base/text.h"

#include <mutex>

namespace {

constexpr const char* folders[] = {"/empyrean_campaign/", "/fantasycore/", "/default/"};

// Appends the lines of a settings file to `lines`. An INCLUDE is replaced by the lines of the included file.
void parse(std::string_view text, std::vector<Flare::Line>& lines) {
    constexpr std::string_view include = "INCLUDE ";
    std::string section = lines.empty() ? "" : lines.back().section;
    for (std::string_view line : split(text, '\n')) {
        line = trim(line);
        bool isIgnored = line.empty() || line.starts_with('#') || line == "APPEND";
        if (isIgnored) continue;
        size_t equals = line.find('=');
        if (line.starts_with('[')) {
            section = line.substr(1, line.find(']') - 1);
        } else if (line.starts_with(include)) {
            std::string includedPath(line.substr(include.size()));
            for (Flare::Line& included : Flare::read(includedPath)) lines.push_back(std::move(included));
        } else if (equals == line.npos) {
            lines.push_back({section, "", std::string(line)});
        } else {
            lines.push_back({section, std::string(line.substr(0, equals)), std::string(line.substr(equals + 1))});
        }
    }
}

// Makes pixels of the figure's shadow transparent. They are the only ones that are pure black and half transparent.
Colour withoutShadow(Colour pixel) {
    bool isShadow = pixel[0] + pixel[1] + pixel[2] == 0 && pixel[3] < .78f;
    return isShadow ? Colour{} : pixel;
}

// Adds the frames of an action whose image is a regular grid: each row holds a direction, and the action's frames begin
// in column `firstColumn`. x and y of `cell` are the place of the feet in each cell.
void addGrid(Flare::Animation::Action& action, int firstColumn, int frameCount, Box cell, int rows) {
    for (int row = 0; row < rows; ++row)
        for (int i = 0; i < frameCount; ++i) {
            Box part{(firstColumn + i) * cell.width, row * cell.height, cell.width, cell.height};
            action[{i, row}] = {part, cell.x, cell.y};
        }
}

}  // namespace

std::string Flare::find(const std::string& path) {
    for (const char* folder : folders)
        if (std::string file = root + folder + path; fileExists(file)) return file;
    throw std::runtime_error("Flare: expected " + path + " in " + root + "; is the package flare-game installed?");
}

// Calls `read` for each path only once, also when several threads ask for the same file.
template <class T, T (*read)(const std::string&)> static const T& readOnce(const std::string& path) {
    struct Entry {
        std::once_flag once;
        T content;
    };
    static std::mutex mutex;
    static std::map<std::string, Entry> entries;
    std::unique_lock lock(mutex);
    Entry& entry = entries[path];
    lock.unlock();
    std::call_once(entry.once, [&] { entry.content = read(Flare::find(path)); });
    return entry.content;
}

const Picture& Flare::picture(const std::string& path) { return readOnce<Picture, readPicture>(path); }
const Pixels& Flare::sheet(const std::string& path) { return readOnce<Pixels, readPixels>(path); }

Picture Flare::icon(int number) {
    constexpr const char* sheets[] = {"icons", "icons_empyrean", "icons_crafting"};
    constexpr int iconsPerSheet = 256, columns = 8, side = 32;
    const Picture& sheet = picture("images/icons/" + std::string(sheets[number / iconsPerSheet]) + ".png");
    int cell = number % iconsPerSheet;
    return sheet.cropped({cell % columns * side, cell / columns * side, side, side});
}

std::vector<int> Flare::Line::numbers() const {
    std::vector<int> all;
    for (std::string_view part : split(value, ',')) all.push_back(toInt(toNumber(part)));
    return all;
}

// Combines the files of this name in all folders.
std::vector<Flare::Line> Flare::read(const std::string& path) {
    find(path);
    std::vector<Line> lines;
    // From the lowest folder to the uppermost: a file replaces the lines of the lower folders, or adds to them when it
    // begins with APPEND.
    for (size_t i = std::size(folders); i-- > 0;) {
        auto text = readFile(root + folders[i] + path);
        if (!text) continue;
        if (!text->starts_with("APPEND")) lines.clear();
        parse(*text, lines);
    }
    return lines;
}

// Reads the settings file of an animation. It either lists each frame with its place in the image, or describes a
// regular grid of frames.
Flare::Animation::Animation(const std::string& path) {
    Box cell;  // of the actions whose frames lie in a grid; x and y are the place of the feet
    struct Grid {
        int firstColumn = 0, frameCount = 0;
    };
    std::map<std::string, Grid> grids;
    for (const Line& line : read("animations/" + path + ".txt")) {
        std::vector<int> n = line.numbers();
        if (line.key == "image") {
            image = &sheet(line.value);
        } else if (line.key == "render_size") {
            cell.width = n.at(0);
            cell.height = n.at(1);
        } else if (line.key == "render_offset") {
            cell.x = n.at(0);
            cell.y = n.at(1);
        } else if (line.key == "frame") {  // index, direction, x, y, width, height, footX, footY
            actions[line.section][{n.at(0), n.at(1)}] = {{n.at(2), n.at(3), n.at(4), n.at(5)}, n.at(6), n.at(7)};
        } else if (line.key == "position") {
            grids[line.section].firstColumn = n.at(0);
        } else if (line.key == "frames") {
            grids[line.section].frameCount = n.at(0);
        }
    }
    if (!image) throw std::runtime_error("Flare: expected a picture in " + path);
    for (auto& [name, grid] : grids) {
        bool isGrid = cell.height && !actions.contains(name);
        if (isGrid) addGrid(actions[name], grid.firstColumn, grid.frameCount, cell, image->height / cell.height);
    }
}

// A missing action draws nothing.
void Flare::Animation::drawOn(Picture& picture, const std::string& action, int index, int direction) const {
    auto found = actions.find(action);
    if (found == actions.end()) return;
    const Action& frames = found->second;
    int lastIndex = frames.rbegin()->first.first;
    index = std::min(index, lastIndex);  // a layer with fewer frames than the others stays in its last frame
    auto frame = frames.find({index, direction});
    if (frame == frames.end()) frame = frames.find({index, 0});
    if (frame == frames.end()) return;
    const auto& [part, footX, footY] = frame->second;
    Picture figure(*image, part);
    for (Colour& pixel : figure.pixels) pixel = withoutShadow(pixel);
    picture.draw(figure, picture.width / 2 - footX, picture.height / 2 - footY);
}

int Flare::Animation::reach() const {
    int most = 0;
    for (const auto& [name, action] : actions)
        for (const auto& [key, frame] : action)
            most = std::max(
                {most, frame.footX, frame.footY, frame.part.width - frame.footX, frame.part.height - frame.footY});
    return most;
}
