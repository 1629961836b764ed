#include "art/Picture.h"

namespace {

// How one pixel of a resized or blurred row is mixed: from consecutive pixels of the old row, beginning with `first`.
// `shares` says how much each of them counts; together they are 1.
struct Kernel {
    int first = 0;
    std::vector<float> shares;
};

// The Lanczos filter for resizing pictures: the share of a pixel at the distance `x`.
double lanczos(double x) {
    constexpr double lobes = 3, pi = 3.14159265358979323846;
    if (x == 0) return 1;
    if (std::abs(x) >= lobes) return 0;
    return lobes * std::sin(pi * x) * std::sin(pi * x / lobes) / (pi * pi * x * x);
}

// The kernels for resizing a row from `oldSize` to `newSize` pixels, one for each new pixel.
std::vector<Kernel> lanczosKernels(int oldSize, int newSize) {
    double step = static_cast<double>(oldSize) / newSize, width = std::max(1., step);
    std::vector<Kernel> kernels(static_cast<size_t>(newSize));
    for (int i = 0; i < newSize; ++i) {
        double centre = (i + .5) * step - .5;
        int first = std::max(0, static_cast<int>(std::ceil(centre - 3 * width)));
        int last = std::min(oldSize - 1, static_cast<int>(std::floor(centre + 3 * width)));
        Kernel& kernel = kernels[static_cast<size_t>(i)];
        kernel.first = first;
        double sum = 0;
        for (int k = first; k <= last; ++k) sum += lanczos((k - centre) / width);
        for (int k = first; k <= last; ++k)
            kernel.shares.push_back(static_cast<float>(lanczos((k - centre) / width) / sum));
    }
    return kernels;
}

// Limits the alpha to 0..1, and each colour to the alpha. Resizing can yield values beyond both.
Colour bounded(Colour pixel) {
    float alpha = std::clamp(pixel[3], 0.f, 1.f);
    Colour lowest{}, highest{alpha, alpha, alpha, alpha};
    pixel = pixel < lowest ? lowest : pixel;
    return pixel > highest ? highest : pixel;
}

// Applies the kernels to each row, and writes the result as a column. Called twice, it handles rows and columns, and
// the picture has its old orientation again.
Picture mixRows(const Picture& picture, const std::vector<Kernel>& kernels) {
    Picture mixed(picture.height, static_cast<int>(kernels.size()));
    for (int y = 0; y < picture.height; ++y) {
        const Colour* row = picture.row(y);
        for (int x = 0; x < mixed.height; ++x) {
            const Kernel& kernel = kernels[static_cast<size_t>(x)];
            const Colour* source = row + kernel.first;
            Colour sum{};
            for (float share : kernel.shares) {
                sum += *source * share;
                ++source;
            }
            mixed.row(x)[y] = sum;
        }
    }
    return mixed;
}

// The kernels for a Gaussian blur of a row with `size` pixels.
std::vector<Kernel> gaussKernels(int size, float radius) {
    int reach = static_cast<int>(std::ceil(radius * 2.5f));
    std::vector<Kernel> kernels(static_cast<size_t>(size));
    for (int i = 0; i < size; ++i) {
        Kernel& kernel = kernels[static_cast<size_t>(i)];
        kernel.first = std::max(0, i - reach);
        int last = std::min(size - 1, i + reach);
        float sum = 0;
        for (int k = kernel.first; k <= last; ++k) {
            float share = std::exp(static_cast<float>((k - i) * (i - k)) / (2 * radius * radius));
            kernel.shares.push_back(share);
            sum += share;
        }
        for (float& share : kernel.shares) share /= sum;
    }
    return kernels;
}

}  // namespace

Picture scaled(const Picture& picture, int width, int height) {
    bool isEmpty = !picture.width || !picture.height || width <= 0 || height <= 0;
    if (isEmpty) return Picture(width, height);
    Picture resizedRows = mixRows(picture, lanczosKernels(picture.width, width));
    Picture resized = mixRows(resizedRows, lanczosKernels(picture.height, height));
    for (Colour& pixel : resized.pixels) pixel = bounded(pixel);
    return resized;
}

Picture scaled(const Picture& picture, double factor) {
    return scaled(picture, static_cast<int>(std::lround(picture.width * factor)),
                  static_cast<int>(std::lround(picture.height * factor)));
}

Picture blurred(const Picture& picture, float radius) {
    if (radius <= 0) return picture;
    Picture blurredRows = mixRows(picture, gaussKernels(picture.width, radius));
    return mixRows(blurredRows, gaussKernels(picture.height, radius));
}

Picture sharpened(const Picture& picture, float radius, float amount) {
    Picture soft = blurred(picture, radius), crisp = picture;
    for (size_t i = 0; i < crisp.pixels.size(); ++i) {
        Colour pixel = crisp.pixels[i], average = soft.pixels[i];
        if (average[3] <= 0) continue;
        // Increases the difference between the pixel and its neighbourhood. The alpha stays.
        Colour sharp = pixel + (pixel - average * (pixel[3] / average[3])) * amount;
        sharp[3] = pixel[3];
        crisp.pixels[i] = bounded(sharp);
    }
    return crisp;
}
