// Makes the animations of all wings: those that characters wear, and those of the heroes who fight for the player.
#include "figures/clothes.h"
#include "figures/Model.h"
#include "figures/thumbnail.h"
#include "figures/Wings.h"
#include "Step.h"

#include <filesystem>
#include <numbers>

namespace {

struct Pair {
    const char* name;  // of the item's model
    Wings wings;
};
const Pair pairs[] = {
    {"wings_green", {rgb(0xD8F0C0), rgb(0x3F7440), rgb(0xF4FFE4)}},
    {"wings_ice", {rgb(0xF4FBFF), rgb(0x4C86B8), rgb(0xFFFFFF), false, 1.06f}},
    {"wings_fire", {rgb(0xFFD060), rgb(0xA83212), rgb(0xFFF0A0), false, 1.12f}},
    {"wings_dark", {rgb(0x3A1A3E), rgb(0x4C2A62), rgb(0xA88AB8), true, 1.02f}},
    {"wings_light", {rgb(0xFFF8E8), rgb(0xE8BE5A), rgb(0xFFFFFF), false, 1.2f}},
};

// How the wings move in an action of the figure that wears them. Both have the same number of frames.
struct Flight {
    const char* name;  // of the action
    int frames;
    float low, high;     // the lowest and highest position of the tips, from -1 to 1
    float lean;          // how far the figure leans forwards
    bool falls = false;  // the figure falls to the ground
};
const Flight flights[] = {
    {"idle", 12, -.35f, .1f, 0},     {"fight", 12, -.2f, .4f, 0}, {"run", 8, -.8f, .6f, 4},
    {"run_m", 16, -.8f, .6f, 4},     {"chong", 2, .6f, .9f, 6},   {"attack", 6, 0, .9f, 2},
    {"magic", 5, 0, .9f, 0},         {"hit", 2, -.9f, -.5f, -2},  {"vertigo", 2, -.9f, -.5f, 0},
    {"die", 6, -.9f, -.9f, 0, true},
};

// The pictures of a pair of wings. The position of the tips is rounded to tenths, and each position is drawn only once.
class WingFrames {
public:
    WingFrames(const Wings& wings, double scale) : wings_(wings), scale_(scale) {}
    const Sprite& at(int direction, const Flight& flight, int frame) {
        float time = static_cast<float>(frame) / static_cast<float>(flight.frames);
        // The wings move from the lowest position to the highest and back, but stay low when the figure falls.
        float rise = flight.falls ? 0 : .5f - .5f * std::cos(time * 2 * std::numbers::pi_v<float>);
        float lift = std::round(std::lerp(flight.low, flight.high, rise) * 10) / 10;
        Wings::Beat beat{lift, flight.falls ? time : 0, flight.lean};
        auto key = std::tuple(direction, beat.lift, beat.drop, beat.lean);
        auto known = sprites_.find(key);
        if (known == sprites_.end()) known = sprites_.emplace(key, wings_.draw(direction, beat, scale_)).first;
        return known->second;
    }

private:
    const Wings& wings_;
    double scale_;
    std::map<std::tuple<int, float, float, float>, Sprite> sprites_;
};

// Directions of the client: from up over the right side to down. Windows show wings only from one direction.
constexpr int up = 1, down = 5;
int firstDirection(bool isForWindow) { return isForWindow ? down : up; }

// Writes the animations of wings alone, as the client draws them behind a figure.
void write(const std::string& path, const Wings& wings, bool isForWindow) {
    constexpr double figureScale = 2.125;
    WingFrames frames(wings, figureScale * (isForWindow ? Model::closeUp : 1));
    ClipWriter writer;
    for (const Flight& flight : flights) {
        const std::string action = flight.name;
        bool isShown = !isForWindow || action == "idle" || action == "attack";
        if (!isShown) continue;
        Clip clip{.scale = isForWindow ? Model::inPanels : Model::inWorld};
        int first = firstDirection(isForWindow);
        for (int direction = first; direction <= down; ++direction)
            for (int frame = 0; frame < flight.frames; ++frame)
                clip.frames.push_back({&frames.at(direction, flight, frame), direction - first});
        writer.write(path + '/' + action, clip);
    }
}

// Windows have less room above the head of a figure, so its wings are smaller there.
Wings smallerForWindow(Wings wings) {
    wings.size *= .55f;
    return wings;
}

// Draws a body and its wings as one picture. The wings are in front when the figure looks up, away from the player.
Sprite joined(const Sprite& wings, const Sprite& body, int direction) {
    constexpr int upRight = 2;
    bool areWingsInFront = direction <= upRight;
    const Sprite &back = areWingsInFront ? body : wings, &front = areWingsInFront ? wings : body;
    // The feet of both sprites lie on the same point. The picture reaches as far from there as the larger of the two.
    int x = std::max(wings.x, body.x), y = std::max(wings.y, body.y);
    int right = std::max(wings.picture.width - wings.x, body.picture.width - body.x);
    int bottom = std::max(wings.picture.height - wings.y, body.picture.height - body.y);
    Picture both(x + right, y + bottom);
    both.draw(back.picture, x - back.x, y - back.y);
    both.draw(front.picture, x - front.x, y - front.y);
    return {std::move(both), x, y};
}

// A hero with his wings. They are a part of his clothes, so both are drawn as one picture.
class WingedHero {
public:
    WingedHero(const Figure::Look& look, const Wings& wings) : body_(look), wings_(wings, look.scale) {}
    // `direction` is that of the client, `bodyDirection` that of the body's animation.
    const Sprite& at(const Action& action, size_t frame, int direction, int bodyDirection) {
        const Flight& flight = *std::ranges::find(flights, std::string_view(action.name), &Flight::name);
        const Sprite& wings = wings_.at(direction, flight, static_cast<int>(frame));
        const Sprite& body = body_.frame(action.flare, action.frames[frame], bodyDirection);
        auto known = joined_.find({&wings, &body});
        if (known == joined_.end())
            known = joined_.emplace(std::pair(&wings, &body), joined(wings, body, direction)).first;
        return known->second;
    }

private:
    Figure body_;
    WingFrames wings_;
    std::map<std::pair<const Sprite*, const Sprite*>, Sprite> joined_;
};

// Writes the animations of a hero with clothes and wings: for windows only from the front, for the world from five
// directions.
void writeHero(const std::string& path, const Outfit& outfit, bool isWoman, const Wings& wings, bool isForWindow) {
    Figure::Look look = dressed(outfit, isWoman);
    const Pose& pose = Pose::of(isWoman);
    if (isForWindow) look.scale *= Model::closeUp;
    WingedHero hero(look, wings);
    ClipWriter writer;
    int first = firstDirection(isForWindow);
    for (const Action& action : isForWindow ? pose.actions : Model::playerActions) {
        Clip clip{.scale = isForWindow ? Model::inPanels * pose.size : Model::inWorld};
        for (int direction = first; direction <= down; ++direction) {
            int bodyDirection = isForWindow ? pose.directions[0] + action.turned : direction + 1;
            for (size_t frame = 0; frame < action.frames.size(); ++frame)
                clip.frames.push_back({&hero.at(action, frame, direction, bodyDirection), direction - first});
        }
        writer.write(path + '/' + action.name, clip);
    }
}

struct HeroClothes {
    std::string item, model;  // the item's id and the name of its model
    const Outfit* outfit;
    bool isWoman;
    const Wings* wings;
};

// Finds the clothes of heroes among the items. Their models have names such as "hero_fire_plate": the kind of the
// wings, the outfit, and "_2" for women.
std::vector<HeroClothes> findHeroClothes(const Value& items) {
    constexpr size_t prefix = std::string_view("wings_").size();
    std::vector<HeroClothes> found;
    for (const auto& [id, item] : items.fields())
        for (const Pair& pair : pairs)
            for (const Outfit& outfit : outfits)
                for (bool isWoman : {false, true}) {
                    std::string kind = std::string(pair.name).substr(prefix);
                    std::string model = "hero_" + kind + "_" + outfit.name + (isWoman ? "_2" : "");
                    if (item.s("jid") == model) found.push_back({id.s(), model, &outfit, isWoman, &pair.wings});
                }
    return found;
}

void makeHeroes(const std::string& out, const Value& items) {
    std::vector<HeroClothes> allClothes = findHeroClothes(items);
    forEachInParallel(allClothes, [&](const HeroClothes& clothes) {
        const auto& [item, model, outfit, isWoman, wings] = clothes;
        writeHero(out + "/assets/player/android/" + model, *outfit, isWoman, *wings, false);
        writeHero(out + "/assets/icon/neiguan/android/" + item, *outfit, isWoman, smallerForWindow(*wings), true);
        Figure body(dressed(*outfit, isWoman));
        const Sprite& standing = body.frame("stance", 0, Facing::Down);
        writeThumbnail(out, model, joined(wings->draw(down, {}, 2.125), standing, down).picture);
    });
}

// Writes the wings as windows show them for an item: alone, in the middle of a circle. These windows ask for the item's
// id. All items with the same wings get a copy of the same files.
void writeForItems(const std::string& folder, const Pair& pair, const Value& items) {
    Wings alone = pair.wings;
    alone.size = .72f;
    alone.shoulders = 15;
    std::string firstItem;
    for (const auto& [id, item] : items.fields()) {
        if (item.s("jid") != pair.name) continue;
        if (firstItem.empty()) {
            firstItem = folder + id.s();
            write(firstItem, alone, true);
        } else {
            std::filesystem::copy(firstItem, folder + id.s());
        }
    }
}

void make(const std::string& out, const Value& items) {
    runInParallel(std::size(pairs), [&](size_t i) {
        const auto& [name, wings] = pairs[i];
        const std::string windows = out + "/assets/icon/neiguan/android/";
        write(out + "/assets/player/android/" + name, wings, false);
        write(windows + name, smallerForWindow(wings), true);
        writeThumbnail(out, name, wings.draw(down, {}, 2).picture);
        writeForItems(windows, pairs[i], items);
    });
}

const Step heroes("heroes", {"demo/pack/figures", "demo/pack/art", Flare::root}, {"item", {"jid"}}, makeHeroes);
const Step step("wings", {"demo/pack/figures", "demo/pack/art"}, {"item", {"jid"}}, make);

}  // namespace
