#include "art/Picture.h"

namespace {

// What the pixels of one row or column are mixed from: so many in sequence, with a share each.
struct Kernel {
    int first = 0;
    std::vector<float> shares;
};

double lanczos(double x) {
    constexpr double lobes = 3, pi = 3.14159265358979323846;
    if (x == 0) return 1;
    if (std::abs(x) >= lobes) return 0;
    return lobes * std::sin(pi * x) * std::sin(pi * x / lobes) / (pi * pi * x * x);
}

std::vector<Kernel> kernels(int from, int to) {
    double step = static_cast<double>(from) / to, width = std::max(1., step);
    std::vector<Kernel> all(static_cast<size_t>(to));
    for (int i = 0; i < to; ++i) {
        double centre = (i + .5) * step - .5;
        int first = std::max(0, static_cast<int>(std::ceil(centre - 3 * width)));
        int last = std::min(from - 1, static_cast<int>(std::floor(centre + 3 * width)));
        Kernel& kernel = all[static_cast<size_t>(i)];
        kernel.first = first;
        double sum = 0;
        for (int k = first; k <= last; ++k) sum += lanczos((k - centre) / width);
        for (int k = first; k <= last; ++k)
            kernel.shares.push_back(static_cast<float>(lanczos((k - centre) / width) / sum));
    }
    return all;
}

// A kernel may overshoot: neither the alpha nor a colour above it can be drawn.
Colour bounded(Colour pixel) {
    float alpha = std::clamp(pixel[3], 0.f, 1.f);
    Colour none{}, most{alpha, alpha, alpha, alpha};
    pixel = pixel < none ? none : pixel;
    return pixel > most ? most : pixel;
}

// Rows become columns, so that two turns do both ways with the same loop.
Picture mixRows(const Picture& picture, const std::vector<Kernel>& kernels) {
    Picture mixed(picture.height, static_cast<int>(kernels.size()));
    for (int y = 0; y < picture.height; ++y) {
        const Colour* row = picture.row(y);
        for (int x = 0; x < mixed.height; ++x) {
            const Kernel& kernel = kernels[static_cast<size_t>(x)];
            const Colour* from = row + kernel.first;
            Colour sum{};
            for (float share : kernel.shares) sum += *from++ * share;
            mixed.row(x)[y] = sum;
        }
    }
    return mixed;
}

std::vector<Kernel> gauss(int size, float radius) {
    int reach = static_cast<int>(std::ceil(radius * 2.5f));
    std::vector<Kernel> all(static_cast<size_t>(size));
    for (int i = 0; i < size; ++i) {
        Kernel& kernel = all[static_cast<size_t>(i)];
        kernel.first = std::max(0, i - reach);
        float sum = 0;
        for (int k = kernel.first; k <= std::min(size - 1, i + reach); ++k)
            sum += kernel.shares.emplace_back(std::exp(static_cast<float>((k - i) * (i - k)) / (2 * radius * radius)));
        for (float& share : kernel.shares) share /= sum;
    }
    return all;
}

}  // namespace

Picture scaled(const Picture& picture, int width, int height) {
    if (!picture.width || !picture.height || width <= 0 || height <= 0) return Picture(width, height);
    Picture done = mixRows(mixRows(picture, kernels(picture.width, width)), kernels(picture.height, height));
    for (Colour& pixel : done.pixels) pixel = bounded(pixel);
    return done;
}

Picture scaled(const Picture& picture, double factor) {
    return scaled(picture, static_cast<int>(std::lround(picture.width * factor)),
                  static_cast<int>(std::lround(picture.height * factor)));
}

Picture blurred(const Picture& picture, float radius) {
    if (radius <= 0) return picture;
    return mixRows(mixRows(picture, gauss(picture.width, radius)), gauss(picture.height, radius));
}

Picture sharpened(const Picture& picture, float radius, float amount) {
    Picture soft = blurred(picture, radius), crisp = picture;
    for (size_t i = 0; i < crisp.pixels.size(); ++i) {
        Colour pixel = crisp.pixels[i], around = soft.pixels[i];
        if (around[3] <= 0) continue;
        Colour sharp = pixel + (pixel - around * (pixel[3] / around[3])) * amount;
        sharp[3] = pixel[3];
        crisp.pixels[i] = bounded(sharp);
    }
    return crisp;
}
