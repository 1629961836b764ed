#include "figures/Figure.h"

#include "art/draw.h"

namespace {

constexpr Grade sunlight{.74f, 1.24f, 1.18f};  // the original colours are too dark for the ground of the scenes

// Makes a strong colour greyer, and red less so than others. Some figures have stones in a pure green or blue that no
// other picture of the game uses.
Colour withoutGlaringColour(Colour pixel) {
    float highest = std::max({pixel[0], pixel[1], pixel[2]}), lowest = std::min({pixel[0], pixel[1], pixel[2]});
    float grey = (pixel[0] + pixel[1] + pixel[2]) / 3;
    bool isRed = pixel[0] >= highest;
    float shareOfGrey = std::clamp((highest - lowest) * 3 - 1.2f, 0.f, isRed ? .5f : .7f);
    return mix(pixel, Colour{grey, grey, grey, pixel[3]}, shareOfGrey);
}

// The colour at a point between four pixels (bilinear interpolation).
Colour colourAt(const Picture& picture, float x, float y) {
    x = std::clamp(x, 0.f, static_cast<float>(picture.width) - 1.01f);
    y = std::clamp(y, 0.f, static_cast<float>(picture.height) - 1.01f);
    int left = static_cast<int>(x), top = static_cast<int>(y);
    const Colour *upperRow = picture.row(top) + left, *lowerRow = picture.row(top + 1) + left;
    float shareX = x - static_cast<float>(left), shareY = y - static_cast<float>(top);
    return mix(mix(upperRow[0], upperRow[1], shareX), mix(lowerRow[0], lowerRow[1], shareX), shareY);
}

// A picture of the edges: each pixel is as bright as the colour changes there.
Picture edgesOf(const Picture& picture) {
    Picture edges(picture.width, picture.height);
    for (int y = 1; y < picture.height - 1; ++y)
        for (int x = 1; x < picture.width - 1; ++x) {
            Colour changeX = picture.row(y)[x + 1] - picture.row(y)[x - 1];
            Colour changeY = picture.row(y + 1)[x] - picture.row(y - 1)[x];
            Colour squares = changeX * changeX + changeY * changeY;
            float change = std::min(std::sqrt(squares[0] + squares[1] + squares[2] + squares[3]), 1.f);
            edges.row(y)[x] = Colour{change, change, change, 1};
        }
    return edges;
}

// The visible part of a figure, with room for a shadow of this half width. The feet are in the middle of `figure`. The
// distances from the feet to the edges are multiples of 8, so that layers that are drawn and enlarged separately, such
// as a weapon and a body, still fit each other.
Box trimmed(const Picture& figure, float shadow) {
    constexpr int step = 8, margin = 2;
    Box visible = figure.visibleBox();
    int middle = figure.width / 2, side = static_cast<int>(shadow);
    auto roundedDown = [&](int edge) { return middle - (middle - edge + margin + step - 1) / step * step; };
    auto roundedUp = [&](int edge) { return middle + (edge - middle + margin + step - 1) / step * step; };
    int left = roundedDown(std::min(visible.x, middle - side));
    int right = roundedUp(std::max(visible.x + visible.width, middle + side));
    int top = roundedDown(std::min(visible.y, middle));
    int bottom = roundedUp(std::max(visible.y + visible.height, middle + side / 2));
    return {left, top, right - left, bottom - top};
}

}  // namespace

Picture enlarged(const Picture& picture, double scale) {
    constexpr double largestSimpleScale = 2.2;
    Picture large = scaled(picture, scale);
    if (scale < largestSimpleScale) return sharpened(large, 1.2f, .6f);
    // After a stronger enlargement, edges have become wide gradients. They become narrow again when each pixel near an
    // edge takes the colour that lies a little further away from the edge.
    auto pixelSize = static_cast<float>(scale);
    float distance = .22f * pixelSize * pixelSize * pixelSize;
    Picture edges = blurred(edgesOf(large), pixelSize / 2), result(large.width, large.height);
    for (int y = 1; y < large.height - 1; ++y)
        for (int x = 1; x < large.width - 1; ++x) {
            float towardsEdgeX = edges.row(y)[x + 1][0] - edges.row(y)[x - 1][0];
            float towardsEdgeY = edges.row(y + 1)[x][0] - edges.row(y - 1)[x][0];
            result.row(y)[x] = colourAt(large, static_cast<float>(x) - towardsEdgeX * distance,
                                        static_cast<float>(y) - towardsEdgeY * distance);
        }
    return sharpened(result, pixelSize / 2, .6f);
}

Figure::Figure(const Look& look) : look_(look) {
    for (const std::string& layer : look.layers) animations_.emplace_back(layer);
}

bool Figure::turns() const {
    const Flare::Animation::Action& frames = animations_.front().actions.begin()->second;
    return std::any_of(frames.begin(), frames.end(), [](const auto& frame) {
        auto [index, direction] = frame.first;
        return direction == Facing::DownRight;
    });
}

const Sprite& Figure::frame(const std::string& action, int index, int direction) {
    std::string key = action + std::to_string(index) + '/' + std::to_string(direction);
    auto found = frames_.find(key);
    if (found == frames_.end()) found = frames_.emplace(key, draw(action, index, direction)).first;
    return found->second;
}

// The layers on top of each other, in their original size, with the feet in the middle of the picture.
Picture Figure::drawLayers(const std::string& action, int index, int direction) const {
    int reach = 0;
    for (const Flare::Animation& layer : animations_) reach = std::max(reach, layer.reach());
    Picture figure(reach * 2, reach * 2);
    for (const Flare::Animation& layer : animations_) layer.drawOn(figure, action, index, direction);
    figure.mapPixels([&](int, int y, Colour pixel) {
        // Fades out within three pixels at both ends of the part that the look selects.
        auto visibility = [&](int depth) { return std::clamp(static_cast<float>(depth) / 3, 0.f, 1.f); };
        int height = reach - y;
        return withoutGlaringColour(pixel) * std::min(visibility(height - look_.from), visibility(look_.to - height));
    });
    return dyed(figure, look_.tint);
}

Sprite Figure::draw(const std::string& action, int index, int direction) const {
    Picture figure = drawLayers(action, index, direction);
    Box part = trimmed(figure, look_.shadow);
    Picture large = enlarged(colourGraded(figure.cropped(part), sunlight), look_.scale);
    int middle = figure.width / 2;
    int footX = static_cast<int>((middle - part.x - look_.aside) * look_.scale);
    int footY = static_cast<int>((middle - part.y + look_.lift) * look_.scale);
    if (look_.shadow <= 0) return {std::move(large), footX, footY};
    // A soft oval shadow on the ground around the feet.
    float shadowWidth = look_.shadow * static_cast<float>(look_.scale);
    Picture shadow(large.width, large.height);
    shadow.mapPixels([&](int x, int y, Colour) {
        float offsetX = static_cast<float>(x - footX) / shadowWidth;
        float offsetY = static_cast<float>(y - footY) / shadowWidth * 2.1f;
        return rgb(0, .62f * std::clamp(1.35f - std::hypot(offsetX, offsetY) * 1.35f, 0.f, 1.f));
    });
    return {shadow.draw(large, 0, 0), footX, footY};
}
