#include "platform/Voice.h"

#include "base/bytes.h"

#include <speex/speex.h>

#include <vector>

namespace {

constexpr int frameSize = voiceRate / 50;
constexpr std::string_view flvHead("FLV\1\4\0\0\0\11\0\0\0\0", 13);  // sound only
constexpr uint8_t audioTag = 8, speexSound = 0xB2;
constexpr size_t tagHead = 11, longest = 600 * voiceRate;  // others send the files: ten minutes are enough

class Decoder {
public:
    Decoder() { speex_bits_init(&bits_); }
    ~Decoder() {
        speex_bits_destroy(&bits_);
        speex_decoder_destroy(state_);
    }

    void add(std::string_view frame) {
        std::vector<char> bytes(frame.begin(), frame.end());
        speex_bits_read_from(&bits_, bytes.data(), static_cast<int>(bytes.size()));
        int16_t sound[frameSize];
        while (samples.size() < longest && !speex_decode_int(state_, &bits_, sound))
            samples.insert(samples.end(), sound, sound + frameSize);
    }

    std::vector<int16_t> samples;

private:
    SpeexBits bits_;
    void* state_ = speex_decoder_init(speex_lib_get_mode(SPEEX_MODEID_WB));
};

std::vector<int16_t> decodeSpeech(std::string_view file) {
    Decoder decoder;
    Reader in(file.substr(flvHead.size()));
    while (in.left()) {
        std::string_view tag = in.take(tagHead);
        std::string_view data = in.take(tag.size() < tagHead ? 0 : fromBigEndian(tag.substr(1, 3)));
        in.take(4);  // the tag's size once more
        if (!data.empty() && tag[0] == audioTag && static_cast<uint8_t>(data[0]) == speexSound)
            decoder.add(data.substr(1));
    }
    return std::move(decoder.samples);
}

}  // namespace

struct VoiceWriter::Coder {
    Coder() {
        speex_bits_init(&bits);
        int quality = 8;
        speex_encoder_ctl(state, SPEEX_SET_QUALITY, &quality);
    }
    ~Coder() {
        speex_bits_destroy(&bits);
        speex_encoder_destroy(state);
    }

    SpeexBits bits;
    void* state = speex_encoder_init(speex_lib_get_mode(SPEEX_MODEID_WB));
    std::vector<int16_t> waiting;  // less than a frame
};

VoiceWriter::VoiceWriter() : file(flvHead), coder_(std::make_unique<Coder>()) {}

VoiceWriter::~VoiceWriter() = default;

void VoiceWriter::add(std::span<const int16_t> samples) {
    auto& waiting = coder_->waiting;
    waiting.insert(waiting.end(), samples.begin(), samples.end());
    size_t done = 0;
    for (; waiting.size() - done >= frameSize; done += frameSize, ++frames_) {
        char bytes[200];
        speex_bits_reset(&coder_->bits);
        speex_encode_int(coder_->state, &waiting[done], &coder_->bits);
        auto size = static_cast<size_t>(speex_bits_write(&coder_->bits, bytes, sizeof bytes)) + 1;
        size_t time = static_cast<size_t>(frames_) * 20;
        file += static_cast<char>(audioTag);
        file += bigEndian(size, 3) + bigEndian(time & 0xFFFFFF, 3) + bigEndian(time >> 24, 1) + bigEndian(0, 3);
        file += static_cast<char>(speexSound);
        file.append(bytes, size - 1) += bigEndian(tagHead + size, 4);
    }
    waiting.erase(waiting.begin(), waiting.begin() + static_cast<ptrdiff_t>(done));
}

bool isVoice(std::string_view file) { return file.size() >= flvHead.size() && file.starts_with("FLV"); }

std::string voiceToWav(std::string_view file) {
    std::vector<int16_t> samples = decodeSpeech(file);
    auto size = static_cast<uint32_t>(samples.size() * sizeof samples[0]);
    struct {
        char riff[4] = {'R', 'I', 'F', 'F'};
        uint32_t rest;
        char form[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
        uint32_t formSize = 16;
        uint16_t plain = 1, channels = 1;
        uint32_t rate = voiceRate, bytesEachSecond = voiceRate * 2;
        uint16_t bytesEachSample = 2, bits = 16;
        char data[4] = {'d', 'a', 't', 'a'};
        uint32_t size;
    } wav{.rest = size + 36, .size = size};
    std::string bytes(reinterpret_cast<const char*>(&wav), sizeof wav);
    return bytes.append(reinterpret_cast<const char*>(samples.data()), size);
}
