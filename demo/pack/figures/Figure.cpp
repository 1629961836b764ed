#include "figures/Figure.h"

#include "art/draw.h"

namespace {

constexpr Grade sunlight{.74f, 1.24f, 1.18f};  // untouched, the figures are too dark for the ground

// Stones that shine in pure green or blue would be the only such colours in the game.
Colour calmed(Colour pixel) {
    float high = std::max({pixel[0], pixel[1], pixel[2]}), low = std::min({pixel[0], pixel[1], pixel[2]});
    float light = (pixel[0] + pixel[1] + pixel[2]) / 3, most = pixel[0] < high ? .7f : .5f;
    return mix(pixel, Colour{light, light, light, pixel[3]}, std::clamp((high - low) * 3 - 1.2f, 0.f, most));
}

// Between four pixels.
Colour colourAt(const Picture& picture, float x, float y) {
    x = std::clamp(x, 0.f, static_cast<float>(picture.width) - 1.01f);
    y = std::clamp(y, 0.f, static_cast<float>(picture.height) - 1.01f);
    int left = static_cast<int>(x), top = static_cast<int>(y);
    const Colour *upper = picture.row(top) + left, *lower = picture.row(top + 1) + left;
    float right = x - static_cast<float>(left), down = y - static_cast<float>(top);
    return mix(mix(upper[0], upper[1], right), mix(lower[0], lower[1], right), down);
}

// How much the colour changes at each place.
Picture edgesOf(const Picture& picture) {
    Picture edges(picture.width, picture.height);
    for (int y = 1; y < picture.height - 1; ++y)
        for (int x = 1; x < picture.width - 1; ++x) {
            Colour across = picture.row(y)[x + 1] - picture.row(y)[x - 1];
            Colour down = picture.row(y + 1)[x] - picture.row(y - 1)[x], sum = across * across + down * down;
            float change = std::min(std::sqrt(sum[0] + sum[1] + sum[2] + sum[3]), 1.f);
            edges.row(y)[x] = Colour{change, change, change, 1};
        }
    return edges;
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

Picture enlarged(const Picture& picture, double scale) {
    constexpr double slopesShow = 2.2;
    Picture large = scaled(picture, scale);
    if (scale < slopesShow) return sharpened(large, 1.2f, .6f);
    auto pixel = static_cast<float>(scale);
    float reach = .22f * pixel * pixel * pixel;
    Picture edges = blurred(edgesOf(large), pixel / 2), narrow(large.width, large.height);
    for (int y = 1; y < large.height - 1; ++y)
        for (int x = 1; x < large.width - 1; ++x) {
            float across = edges.row(y)[x + 1][0] - edges.row(y)[x - 1][0];
            float down = edges.row(y + 1)[x][0] - edges.row(y - 1)[x][0];
            narrow.row(y)[x] =
                colourAt(large, static_cast<float>(x) - across * reach, static_cast<float>(y) - down * reach);
        }
    return sharpened(narrow, pixel / 2, .6f);
}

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
    Picture large = enlarged(graded(drawn.cut(part), sunlight), look_.scale);
    int footX = static_cast<int>((reach - part.x - look_.aside) * look_.scale),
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
