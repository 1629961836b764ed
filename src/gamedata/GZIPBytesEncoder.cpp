#include "gamedata/GZIPBytesEncoder.h"

#include "base/bytes.h"
#include "base/compress.h"
#include "base/CRC32.h"

namespace {

constexpr std::string_view firstBytes = "\x2B\xFF\x0A";
constexpr uint8_t quick = 4, linux = 3;  // values of Head::packing and Head::system
// The flags in the head of a record. They tell which optional parts stand between the head and the compressed bytes. A
// record with one of the flags in Unknown can't be read.
enum Flags : uint8_t { Unknown = 0x07, Comment = 0x08, Name = 0x10, Extra = 0x20, HeadCheck = 0x40 };

struct Head {
    uint8_t flags = 0;
    uint32_t time = 0;
    uint8_t packing = 0, system = 0;
};
struct Tail {
    uint32_t check = 0, size = 0;
};

void skipText(Reader& reader) {
    while (reader.left() && reader.get<char>()) {}
}

}  // namespace

std::string GZIPBytesEncoder::compressToByteArray(std::string_view bytes, int64_t milliseconds) {
    Writer writer;
    writer.bytes = firstBytes;
    writer.put(Head{0, static_cast<uint32_t>(milliseconds), quick, linux});
    writer.bytes += deflate(bytes, Deflate::Raw);
    writer.put(Tail{CRC32(bytes), static_cast<uint32_t>(bytes.size())});
    return std::move(writer.bytes);
}

std::optional<std::string> GZIPBytesEncoder::uncompressToByteArray(std::string_view bytes) {
    Reader reader(bytes);
    if (reader.take(firstBytes.size()) != firstBytes) return {};
    Head head = reader.get<Head>();
    if (head.flags & Unknown) return {};
    if (head.flags & Extra) reader.get<std::string>();
    if (head.flags & Name) skipText(reader);
    if (head.flags & Comment) skipText(reader);
    if (head.flags & HeadCheck) reader.get<uint16_t>();
    if (reader.left() < sizeof(Tail)) return {};
    return inflate(reader.take(reader.left() - sizeof(Tail)), Deflate::Raw);
}
