#include "figures/Figure.h"

#include "art/draw.h"

namespace {

constexpr Grade sunlight{.74f, 1.24f, 1.18f};  // untouched, the figures are too dark for the ground

// Stones that shine in pure green or blue would be the only such colours in the game.
Colour calmed(Colour pixel) {
    float high = std::max({pixel[0], pixel[1], pixel[2]}), low = std::min({pixel[0], pixel[1], pixel[2]});
    float light = (pixel[0] + pixel[1] + pixel[2]) / 3, grey = std::clamp((high - low) * 2 - 1, 0.f, .5f);
    return mix(pixel, Colour{light, light, light, pixel[3]}, grey);
}

// The part that shows something, with room for the shadow. Its edges lie in steps from the foot point, so that layers
// that are drawn apart fit each other when they are enlarged.
Box trimmed(const Picture& drawn, float shadow) {
    constexpr int step = 8, room = 2;
    Box shown = drawn.content();
    int middle = drawn.width / 2, side = static_cast<int>(shadow);
    auto before = [&](int edge) { return middle - (middle - edge + room + step - 1) / step * step; };
    auto after = [&](int edge) { return middle + (edge - middle + room + step - 1) / step * step; };
    int left = before(std::min(shown.x, middle - side)), right = after(std::max(shown.x + shown.width, middle + side));
    int top = before(std::min(shown.y, middle)), bottom = after(std::max(shown.y + shown.height, middle + side / 2));
    return {left, top, right - left, bottom - top};
}

}  // namespace

Figure::Figure(const Look& look) : look_(look) {
    for (const std::string& layer : look.layers) animations_.emplace_back(layer);
}

bool Figure::turns() const {
    const auto& actions = animations_.front().actions;
    return std::any_of(actions.begin()->second.begin(), actions.begin()->second.end(),
                       [](const auto& frame) { return frame.first.second == 5; });
}

const Sprite& Figure::frame(const std::string& action, int index, int direction) {
    std::string key = action + std::to_string(index) + '/' + std::to_string(direction);
    auto found = frames_.find(key);
    if (found == frames_.end()) found = frames_.emplace(key, draw(action, index, direction)).first;
    return found->second;
}

Sprite Figure::draw(const std::string& action, int index, int direction) const {
    int reach = 0;
    for (const Flare::Animation& layer : animations_) reach = std::max(reach, layer.reach());
    Picture drawn(reach * 2, reach * 2);
    for (const Flare::Animation& layer : animations_) layer.lay(drawn, action, index, direction);
    drawn.each([&](int, int y, Colour pixel) {
        auto inside = [&](int depth) { return std::clamp(static_cast<float>(depth) / 3, 0.f, 1.f); };
        return calmed(pixel) * std::min(inside(reach - y - look_.from), inside(look_.to - reach + y));
    });
    drawn = dyed(drawn, look_.tint);
    Box part = trimmed(drawn, look_.shadow);
    Picture large = sharpened(scaled(graded(drawn.cut(part), sunlight), look_.scale), 1.2f, .6f);
    int footX = static_cast<int>((reach - part.x) * look_.scale),
        footY = static_cast<int>((reach - part.y + look_.lift) * look_.scale);
    if (look_.shadow <= 0) return {std::move(large), footX, footY};
    float width = look_.shadow * static_cast<float>(look_.scale);
    Picture shadow(large.width, large.height);
    shadow.each([&](int x, int y, Colour) {
        float across = static_cast<float>(x - footX) / width, down = static_cast<float>(y - footY) / width * 2.1f;
        return rgb(0, .62f * std::clamp(1.35f - std::hypot(across, down) * 1.35f, 0.f, 1.f));
    });
    return {shadow.lay(large, 0, 0), footX, footY};
}
