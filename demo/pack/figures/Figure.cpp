#include "figures/Figure.h"

#include "art/draw.h"

namespace {

constexpr Grade sunlight{.74f, 1.24f, 1.18f};  // untouched, the figures are too dark for the ground

// Even borders around the foot point, so that layers that are drawn apart fit each other when they are enlarged.
Picture trimmed(const Picture& drawn) {
    Box shown = drawn.content();
    int middle = drawn.width / 2;
    int half = std::max(
        {middle - shown.x, shown.x + shown.width - middle, middle - shown.y, shown.y + shown.height - middle, 1});
    half = (half + 2 + 7) / 8 * 8;
    return drawn.cut({middle - half, middle - half, half * 2, half * 2});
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

const Picture& Figure::frame(const std::string& action, int index, int direction) {
    std::string key = action + std::to_string(index) + '/' + std::to_string(direction);
    auto found = frames_.find(key);
    if (found == frames_.end()) found = frames_.emplace(key, draw(action, index, direction)).first;
    return found->second;
}

Picture Figure::draw(const std::string& action, int index, int direction) const {
    int reach = 0;
    for (const Flare::Animation& layer : animations_) reach = std::max(reach, layer.reach());
    Picture drawn(reach * 2, reach * 2);
    for (const Flare::Animation& layer : animations_) layer.lay(drawn, action, index, direction);
    Picture large = sharpened(scaled(graded(trimmed(drawn), sunlight), look_.scale), 1.2f, .6f);
    if (look_.shadow <= 0) return large;
    auto middle = static_cast<float>(large.width) / 2, width = look_.shadow * static_cast<float>(look_.scale);
    return Picture(large.width, large.height)
        .each([&](int x, int y, Colour) {
            float across = (static_cast<float>(x) + .5f - middle) / width,
                  down = (static_cast<float>(y) + .5f - middle) / width * 2.1f;
            return rgb(0, .62f * std::clamp(1.35f - std::hypot(across, down) * 1.35f, 0.f, 1.f));
        })
        .lay(large, 0, 0);
}
