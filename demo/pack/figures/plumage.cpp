// The wings that characters wear, for the world and for panels. They beat in as many frames as the body has.
#include "figures/clothes.h"
#include "figures/Model.h"
#include "figures/thumbnail.h"
#include "figures/Wings.h"
#include "Step.h"

#include <filesystem>
#include <numbers>

namespace {

struct Pair {
    const char* name;
    Wings wings;
};
const Pair pairs[] = {
    {"wings_green", {rgb(0xD8F0C0), rgb(0x3F7440), rgb(0xF4FFE4)}},
    {"wings_ice", {rgb(0xF4FBFF), rgb(0x4C86B8), rgb(0xFFFFFF), false, 1.06f}},
    {"wings_fire", {rgb(0xFFD060), rgb(0xA83212), rgb(0xFFF0A0), false, 1.12f}},
    {"wings_dark", {rgb(0x3A1A3E), rgb(0x4C2A62), rgb(0xA88AB8), true, 1.02f}},
    {"wings_light", {rgb(0xFFF8E8), rgb(0xE8BE5A), rgb(0xFFFFFF), false, 1.2f}},
};

struct Flight {
    const char* name;
    int frames;
    float low, high;  // how far the tips go
    float lean;
    bool falls = false;
};
const Flight flights[] = {
    {"idle", 12, -.35f, .1f, 0},     {"fight", 12, -.2f, .4f, 0}, {"run", 8, -.8f, .6f, 4},
    {"run_m", 16, -.8f, .6f, 4},     {"chong", 2, .6f, .9f, 6},   {"attack", 6, 0, .9f, 2},
    {"magic", 5, 0, .9f, 0},         {"hit", 2, -.9f, -.5f, -2},  {"vertigo", 2, -.9f, -.5f, 0},
    {"die", 6, -.9f, -.9f, 0, true},
};

// Ten steps between the lowest and the highest are enough, and are drawn once.
class Drawn {
public:
    Drawn(const Wings& wings, double scale) : wings_(wings), scale_(scale) {}
    const Sprite& at(int direction, const Flight& flight, int frame) {
        float t = static_cast<float>(frame) / static_cast<float>(flight.frames);
        float wave = flight.falls ? 0 : .5f - .5f * std::cos(t * 2 * std::numbers::pi_v<float>);
        Wings::Beat beat{std::round(std::lerp(flight.low, flight.high, wave) * 10) / 10, flight.falls ? t : 0,
                         flight.lean};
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

void write(const std::string& path, const Wings& wings, bool isPanel) {
    Drawn drawn(wings, 2.125 * (isPanel ? Model::closeUp : 1));
    ClipWriter writer;
    for (const Flight& flight : flights) {
        bool isShown = !isPanel || flight.name == std::string("idle") || flight.name == std::string("attack");
        if (!isShown) continue;
        Clip clip{.scale = isPanel ? Model::inPanels : Model::inWorld};
        for (int direction = isPanel ? 5 : 1; direction <= 5; ++direction)
            for (int frame = 0; frame < flight.frames; ++frame)
                clip.frames.push_back({&drawn.at(direction, flight, frame), isPanel ? 0 : direction - 1});
        writer.write(path + '/' + flight.name, clip);
    }
}

// In panels there is less room above the head.
Wings worn(Wings wings) {
    wings.size *= .55f;
    return wings;
}

// Wings and clothes as one picture: what lies over the other depends on the side from which one sees them.
Sprite joined(const Sprite& wings, const Sprite& body, int direction) {
    const Sprite &below = direction > 2 ? wings : body, &above = direction > 2 ? body : wings;
    int x = std::max(wings.x, body.x), y = std::max(wings.y, body.y);
    auto beyond = [](const Sprite& sprite, int Picture::*side, int foot) { return sprite.picture.*side - foot; };
    Picture all(x + std::max(beyond(wings, &Picture::width, wings.x), beyond(body, &Picture::width, body.x)),
                y + std::max(beyond(wings, &Picture::height, wings.y), beyond(body, &Picture::height, body.y)));
    for (const Sprite* sprite : {&below, &above}) all.lay(sprite->picture, x - sprite->x, y - sprite->y);
    return {std::move(all), x, y};
}

// Heroes share their wings, which are a part of their clothes.
void writeHero(const std::string& path, const Outfit& outfit, bool isWoman, const Wings& wings, bool isPanel) {
    Figure::Look look = dressed(outfit, isWoman);
    const Pose& pose = Pose::of(isWoman);
    if (isPanel) look.scale *= Model::closeUp;
    Figure body(look);
    Drawn drawn(wings, look.scale);
    std::map<std::pair<const Sprite*, const Sprite*>, Sprite> whole;
    ClipWriter writer;
    const auto& actions = isPanel ? pose.actions : Model::playerActions;
    for (const Action& action : actions) {
        const Flight& flight = *std::ranges::find(flights, std::string_view(action.name), &Flight::name);
        Clip clip{.scale = isPanel ? Model::inPanels * pose.size : Model::inWorld};
        for (int direction = isPanel ? 5 : 1; direction <= 5; ++direction)
            for (size_t frame = 0; frame < action.frames.size(); ++frame) {
                const Sprite &above = drawn.at(direction, flight, static_cast<int>(frame)),
                             &below = body.frame(action.flare, action.frames[frame],
                                                 isPanel ? pose.directions[0] + action.turned : direction + 1);
                auto known = whole.find({&above, &below});
                if (known == whole.end())
                    known = whole.emplace(std::pair(&above, &below), joined(above, below, direction)).first;
                clip.frames.push_back({&known->second, isPanel ? 0 : direction - 1});
            }
        writer.write(path + '/' + action.name, clip);
    }
}

// By the name of what they wear: "hero_fire_plate", with "_2" for women.
void makeHeroes(const std::string& out, const Value& items) {
    struct Look {
        std::string id, name;
        const Outfit* outfit;
        bool isWoman;
        const Wings* wings;
    };
    std::vector<Look> looks;
    for (const auto& [id, item] : items.fields())
        for (const Pair& pair : pairs)
            for (const Outfit& outfit : outfits)
                for (bool isWoman : {false, true}) {
                    std::string kind = std::string(pair.name).substr(6);
                    std::string name = "hero_" + kind + "_" + outfit.name + (isWoman ? "_2" : "");
                    if (item.s("jid") == name) looks.push_back({id.s(), name, &outfit, isWoman, &pair.wings});
                }
    eachTogether(looks, [&](const Look& look) {
        writeHero(out + "/assets/player/android/" + look.name, *look.outfit, look.isWoman, *look.wings, false);
        writeHero(out + "/assets/icon/neiguan/android/" + look.id, *look.outfit, look.isWoman, worn(*look.wings), true);
        Figure body(dressed(*look.outfit, look.isWoman));
        writeThumbnail(out, look.name, joined(look.wings->draw(5, {}, 2.125), body.frame("stance", 0, 6), 5).picture);
    });
}

// Panels ask for what a character wears by its name, and for what they offer by the item's id. That is in the middle of
// its circle.
void make(const std::string& out, const Value& items) {
    together(std::size(pairs), [&](size_t i) {
        const std::string panels = out + "/assets/icon/neiguan/android/";
        Wings alone = pairs[i].wings;
        alone.size = .72f;
        alone.shoulders = 15;
        write(out + "/assets/player/android/" + pairs[i].name, pairs[i].wings, false);
        write(panels + pairs[i].name, worn(pairs[i].wings), true);
        writeThumbnail(out, pairs[i].name, pairs[i].wings.draw(5, {}, 2).picture);
        std::string first;
        for (const auto& [id, item] : items.fields()) {
            if (item.s("jid") != pairs[i].name) continue;
            if (!first.empty()) std::filesystem::copy(first, panels + id.s());
            else {
                first = panels + id.s();
                write(first, alone, true);
            }
        }
    });
}

const Step heroes("heroes", {"demo/pack/figures", "demo/pack/art", Flare::root}, {"item", {"jid"}}, makeHeroes);
const Step step("wings", {"demo/pack/figures", "demo/pack/art"}, {"item", {"jid"}}, make);

}  // namespace
