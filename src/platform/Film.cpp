#include "platform/Film.h"

#include <theora/theoradec.h>

#include <algorithm>
#include <cstring>
#include <optional>

namespace {

constexpr int largest = 4096;

// A picture of three planes, of which those with the colour may be smaller.
void toRgba(const th_ycbcr_buffer& planes, const th_info& info, std::string& rgba) {
    int across = info.pixel_fmt != TH_PF_444, down = info.pixel_fmt == TH_PF_420;
    auto* to = reinterpret_cast<uint8_t*>(rgba.data());
    auto byte = [](int value) { return static_cast<uint8_t>(std::clamp(value >> 8, 0, 255)); };
    for (uint32_t y = info.pic_y; y < info.pic_y + info.pic_height; ++y) {
        const uint8_t* rows[3];
        for (int i = 0; i < 3; ++i) rows[i] = planes[i].data + ptrdiff_t(y >> (i ? down : 0)) * planes[i].stride;
        for (uint32_t x = info.pic_x; x < info.pic_x + info.pic_width; ++x, to += 4) {
            int light = 298 * (rows[0][x] - 16) + 128, blue = rows[1][x >> across] - 128,
                red = rows[2][x >> across] - 128;
            to[0] = byte(light + 409 * red);
            to[1] = byte(light - 100 * blue - 208 * red);
            to[2] = byte(light + 516 * blue);
            to[3] = 255;
        }
    }
}

}  // namespace

struct Film::Reader {
    std::string file;
    size_t read = 0;
    ogg_sync_state pages{};
    std::optional<ogg_stream_state> packets;  // those of the pictures
    th_info info{};
    th_comment comment{};
    th_setup_info* setup = nullptr;
    th_dec_ctx* decoder = nullptr;
    int64_t painted = -1;  // the number of the last picture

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

    bool nextPage(ogg_page& page) {
        while (ogg_sync_pageout(&pages, &page) != 1) {
            size_t part = std::min<size_t>(file.size() - read, 16384);
            if (!part) return false;
            std::memcpy(ogg_sync_buffer(&pages, static_cast<long>(part)), file.data() + read, part);
            ogg_sync_wrote(&pages, static_cast<long>(part));
            read += part;
        }
        return true;
    }
    bool next(ogg_packet& packet) {
        while (ogg_stream_packetout(&*packets, &packet) != 1) {
            ogg_page page;
            if (!nextPage(page)) return false;
            ogg_stream_pagein(&*packets, &page);  // which refuses those of others
        }
        return true;
    }

    // Each stream of the file begins with a page of its own, which tells what it is.
    bool findPictures() {
        for (ogg_page page; !packets && nextPage(page) && ogg_page_bos(&page);) {
            ogg_stream_state stream;
            ogg_packet first;
            ogg_stream_init(&stream, ogg_page_serialno(&page));
            ogg_stream_pagein(&stream, &page);
            if (ogg_stream_packetout(&stream, &first) == 1 && th_decode_headerin(&info, &comment, &setup, &first) > 0)
                packets = stream;
            else ogg_stream_clear(&stream);
        }
        return packets.has_value();
    }
    // The first picture follows right behind the heads.
    bool open() {
        if (!findPictures()) return false;
        ogg_packet packet;
        int heads = 1;
        while (heads > 0 && next(packet)) heads = th_decode_headerin(&info, &comment, &setup, &packet);
        if (heads || !info.fps_numerator || !info.fps_denominator) return false;
        if (!info.pic_width || !info.pic_height || std::max(info.frame_width, info.frame_height) > largest)
            return false;
        decoder = th_decode_alloc(&info, setup);
        return decoder && decode(packet);
    }
    bool decode(ogg_packet& packet) {
        ++painted;
        return th_decode_packetin(decoder, &packet, nullptr) >= 0;
    }
};

Film::Film(std::string file) : reader_(std::make_unique<Reader>(std::move(file))) {
    if (!reader_->open()) return;
    width = static_cast<int>(reader_->info.pic_width);
    height = static_cast<int>(reader_->info.pic_height);
}

Film::~Film() = default;

bool Film::paint(double seconds, std::string& rgba) {
    const th_info& info = reader_->info;
    if (!width) return false;
    auto wanted = static_cast<int64_t>(seconds * info.fps_numerator / info.fps_denominator);
    bool isNew = rgba.empty();
    for (ogg_packet packet; reader_->painted < wanted; isNew = true)
        if (!reader_->next(packet) || !reader_->decode(packet)) return false;
    if (!isNew) return true;
    th_ycbcr_buffer planes;
    if (th_decode_ycbcr_out(reader_->decoder, planes)) return false;
    rgba.resize(size_t(4) * width * height);
    toRgba(planes, info, rgba);
    return true;
}
