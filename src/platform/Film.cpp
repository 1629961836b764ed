#include "platform/Film.h"

#include <theora/theoradec.h>

#include <algorithm>
#include <cstring>
#include <optional>

namespace {

constexpr int largestSide = 4096;  // larger films are refused

// Converts a picture from YCbCr to RGBA. A YCbCr picture has three planes: brightness, blueness and redness. The last
// two may have half the width, and also half the height.
void toRgba(const th_ycbcr_buffer& planes, const th_info& info, std::string& rgba) {
    bool hasHalfWidth = info.pixel_fmt != TH_PF_444, hasHalfHeight = info.pixel_fmt == TH_PF_420;
    auto* pixel = reinterpret_cast<uint8_t*>(rgba.data());
    auto toByte = [](int value) { return static_cast<uint8_t>(std::clamp(value >> 8, 0, 255)); };
    auto rowOf = [&](int plane, uint32_t y) { return planes[plane].data + ptrdiff_t(y) * planes[plane].stride; };
    for (uint32_t y = info.pic_y; y < info.pic_y + info.pic_height; ++y) {
        uint32_t colorY = hasHalfHeight ? y / 2 : y;
        const uint8_t* brightness = rowOf(0, y);
        const uint8_t* blueness = rowOf(1, colorY);
        const uint8_t* redness = rowOf(2, colorY);
        for (uint32_t x = info.pic_x; x < info.pic_x + info.pic_width; ++x) {
            uint32_t colorX = hasHalfWidth ? x / 2 : x;
            // The factors are those of the standard BT.601, times 256.
            int light = 298 * (brightness[x] - 16) + 128;
            int blue = blueness[colorX] - 128, red = redness[colorX] - 128;
            pixel[0] = toByte(light + 409 * red);
            pixel[1] = toByte(light - 100 * blue - 208 * red);
            pixel[2] = toByte(light + 516 * blue);
            pixel[3] = 255;
            pixel += 4;
        }
    }
}

}  // namespace

// An Ogg file consists of pages. Each page belongs to a stream, such as the pictures or the sound, and contains packets
// of that stream. The Reader takes the packets of the pictures out of the file and decodes them.
struct Film::Reader {
    std::string file;
    size_t read = 0;  // how many bytes of the file were passed to the library
    ogg_sync_state pages{};
    std::optional<ogg_stream_state> packets;  // the stream of the pictures
    th_info info{};
    th_comment comment{};
    th_setup_info* setup = nullptr;
    th_dec_ctx* decoder = nullptr;
    int64_t decoded = -1;  // the number of the picture that was decoded last, from 0

    explicit Reader(std::string bytes) : file(std::move(bytes)) {
        ogg_sync_init(&pages);
        th_info_init(&info);
        th_comment_init(&comment);
    }
    ~Reader() {
        th_decode_free(decoder);
        th_setup_free(setup);
        th_comment_clear(&comment);
        th_info_clear(&info);
        if (packets) ogg_stream_clear(&*packets);
        ogg_sync_clear(&pages);
    }

    // Returns false at the end of the file, as does nextPacket().
    bool nextPage(ogg_page& page) {
        constexpr size_t partSize = 16384;
        while (ogg_sync_pageout(&pages, &page) != 1) {
            size_t size = std::min(file.size() - read, partSize);
            if (size == 0) return false;
            std::memcpy(ogg_sync_buffer(&pages, static_cast<long>(size)), file.data() + read, size);
            ogg_sync_wrote(&pages, static_cast<long>(size));
            read += size;
        }
        return true;
    }
    bool nextPacket(ogg_packet& packet) {
        while (ogg_stream_packetout(&*packets, &packet) != 1) {
            ogg_page page;
            if (!nextPage(page)) return false;
            ogg_stream_pagein(&*packets, &page);  // ignores pages of other streams
        }
        return true;
    }

    // Finds the stream with the pictures. The file begins with the first page of each stream, and the packet on that
    // page tells what the stream contains.
    bool findPictures() {
        ogg_page page;
        while (!packets && nextPage(page)) {
            bool isFirstOfStream = ogg_page_bos(&page) != 0;
            if (!isFirstOfStream) return false;
            ogg_stream_state stream;
            ogg_packet packet;
            ogg_stream_init(&stream, ogg_page_serialno(&page));
            ogg_stream_pagein(&stream, &page);
            bool hasPictures =
                ogg_stream_packetout(&stream, &packet) == 1 && th_decode_headerin(&info, &comment, &setup, &packet) > 0;
            if (hasPictures) packets = stream;
            else ogg_stream_clear(&stream);
        }
        return packets.has_value();
    }
    // Reads the headers and decodes the first picture. Returns false if the film can't be shown.
    bool open() {
        if (!findPictures()) return false;
        ogg_packet packet;
        int result = 1;  // positive for a header, 0 for the first picture, negative for an error
        while (result > 0 && nextPacket(packet)) result = th_decode_headerin(&info, &comment, &setup, &packet);
        bool hasFrameRate = info.fps_numerator && info.fps_denominator;
        bool hasValidSize =
            info.pic_width && info.pic_height && std::max(info.frame_width, info.frame_height) <= largestSide;
        if (result != 0 || !hasFrameRate || !hasValidSize) return false;
        decoder = th_decode_alloc(&info, setup);
        return decoder && decode(packet);
    }
    // Decodes the next picture. Returns false if it is damaged.
    bool decode(ogg_packet& packet) {
        ++decoded;
        return th_decode_packetin(decoder, &packet, nullptr) >= 0;
    }
};

Film::Film(std::string file) : reader_(std::make_unique<Reader>(std::move(file))) {
    if (!reader_->open()) return;
    width = static_cast<int>(reader_->info.pic_width);
    height = static_cast<int>(reader_->info.pic_height);
}

Film::~Film() = default;

// Returns false when the film is over, or if it can't be decoded.
bool Film::paint(double seconds, std::string& rgba) {
    const th_info& info = reader_->info;
    bool canBeShown = width > 0;
    if (!canBeShown) return false;
    auto wanted = static_cast<int64_t>(seconds * info.fps_numerator / info.fps_denominator);  // number of the picture
    bool hasToPaint = rgba.empty() || reader_->decoded < wanted;  // otherwise `rgba` has this picture already
    // Each picture builds on the one before, so all pictures up to the wanted one have to be decoded.
    while (reader_->decoded < wanted) {
        ogg_packet packet;
        if (!reader_->nextPacket(packet) || !reader_->decode(packet)) return false;
    }
    if (!hasToPaint) return true;
    th_ycbcr_buffer planes;
    bool hasFailed = th_decode_ycbcr_out(reader_->decoder, planes) != 0;
    if (hasFailed) return false;
    rgba.resize(size_t(4) * width * height);
    toRgba(planes, info, rgba);
    return true;
}
