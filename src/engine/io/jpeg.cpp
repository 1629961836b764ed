#include "engine/io/jpeg.h"

#include <csetjmp>
#include <cstdio>  // the library's header doesn't include it

#include <jerror.h>
#include <jpeglib.h>

namespace {

// Handles errors of the JPEG library. On an error the library must not return, so this jumps back to the setjmp() in
// decode() or encode(). The jump skips destructors: everything that has to be freed must be declared outside these two
// functions.
struct Errors : jpeg_error_mgr {
    std::jmp_buf jump;
    char message[JMSG_LENGTH_MAX] = {};

    Errors() {
        jpeg_std_error(this);
        error_exit = [](j_common_ptr info) {
            auto* errors = static_cast<Errors*>(info->err);
            errors->format_message(info, errors->message);
            std::longjmp(errors->jump, 1);
        };
        // Warnings are ignored, except that the file ends too early: then a part of the picture is missing.
        emit_message = [](j_common_ptr info, int) {
            if (info->err->msg_code == JWRN_JPEG_EOF) info->err->error_exit(info);
        };
    }
};

struct Decoder {
    Errors errors;
    jpeg_decompress_struct info{};
    Decoder() {
        info.err = &errors;
        jpeg_create_decompress(&info);
    }
    ~Decoder() { jpeg_destroy_decompress(&info); }
};

struct Encoder {
    Errors errors;
    jpeg_compress_struct info{};
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    Encoder() {
        info.err = &errors;
        jpeg_create_compress(&info);
    }
    ~Encoder() {
        jpeg_destroy_compress(&info);
        std::free(bytes);
    }
};

// Returns false if the file is damaged or the picture too large.
bool decode(Decoder& decoder, std::string_view bytes, Pixels& picture) {
    if (setjmp(decoder.errors.jump)) return false;  // after an error the library jumps to this line
    jpeg_decompress_struct& info = decoder.info;
    jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&info, TRUE);
    if (info.image_width > largestSide || info.image_height > largestSide) return false;
    info.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&info);
    size_t rowSize = info.output_width * size_t{4};
    picture.width = static_cast<int>(info.output_width);
    picture.height = static_cast<int>(info.output_height);
    picture.bytes.resize(rowSize * info.output_height);
    while (info.output_scanline < info.output_height) {  // the library counts the rows that it has read
        auto* row = reinterpret_cast<JSAMPROW>(picture.bytes.data() + info.output_scanline * rowSize);
        jpeg_read_scanlines(&info, &row, 1);
    }
    return true;
}

// Returns false if the library reports an error, for example because the picture is too large for a JPEG.
bool encode(Encoder& encoder, const Pixels& picture, int quality) {
    if (setjmp(encoder.errors.jump)) return false;  // after an error the library jumps to this line
    jpeg_compress_struct& info = encoder.info;
    jpeg_mem_dest(&info, &encoder.bytes, &encoder.size);
    info.image_width = static_cast<unsigned>(picture.width);
    info.image_height = static_cast<unsigned>(picture.height);
    info.input_components = 4;
    info.in_color_space = JCS_EXT_RGBA;
    jpeg_set_defaults(&info);
    jpeg_set_quality(&info, quality, TRUE);
    jpeg_start_compress(&info, TRUE);
    size_t rowSize = info.image_width * size_t{4};
    while (info.next_scanline < info.image_height) {  // the library counts the rows that it has written
        auto* row = reinterpret_cast<JSAMPROW>(const_cast<char*>(picture.bytes.data() + info.next_scanline * rowSize));
        jpeg_write_scanlines(&info, &row, 1);
    }
    jpeg_finish_compress(&info);
    return true;
}

}  // namespace

std::optional<Pixels> decodeJpeg(std::string_view bytes, std::string& problem) {
    Decoder decoder;
    Pixels picture;
    if (decode(decoder, bytes, picture)) return picture;
    problem = decoder.errors.message[0] ? decoder.errors.message : "larger than any picture of ours";
    return {};
}

std::string encodeJpeg(const Pixels& picture, int quality) {
    if (picture.format != Pixels::RGBA) throw std::runtime_error("encodeJpeg: the picture isn't RGBA");
    Encoder encoder;
    if (!encode(encoder, picture, quality))
        throw std::runtime_error(std::string("encodeJpeg: ") + encoder.errors.message);
    return {reinterpret_cast<char*>(encoder.bytes), encoder.size};
}
