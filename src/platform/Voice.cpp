#include "platform/Voice.h"

#include "base/bytes.h"

#include <speex/speex.h>

#include <vector>

namespace {

constexpr int frameTime = 20;  // milliseconds
constexpr int frameSize = voiceRate * frameTime / 1000;
constexpr std::string_view flvHead("FLV\1\4\0\0\0\11\0\0\0\0", 13);  // the header of a file that contains only sound
constexpr uint8_t audioTag = 8, speexSound = 0xB2;                   // the first byte of a tag, and of its data
constexpr size_t tagHead = 11;
// At most ten minutes are decoded. Other players send these files, and a damaged one could fill the memory.
constexpr size_t mostSamples = 600 * voiceRate;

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
        while (samples.size() < mostSamples && !speex_decode_int(state_, &bits_, sound))
            samples.insert(samples.end(), sound, sound + frameSize);
    }

    std::vector<int16_t> samples;

private:
    SpeexBits bits_;
    void* state_ = speex_decoder_init(speex_lib_get_mode(SPEEX_MODEID_WB));
};

// The file consists of tags. Each has a header with the size of its data, the data, and the size of the whole tag.
std::vector<int16_t> decodeSpeech(std::string_view file) {
    Decoder decoder;
    Reader in(file.substr(flvHead.size()));
    while (in.left()) {
        std::string_view tag = in.take(tagHead);
        std::string_view data = in.take(tag.size() < tagHead ? 0 : fromBigEndian(tag.substr(1, 3)));
        in.take(4);  // the size of the whole tag
        bool isSpeech = !data.empty() && tag[0] == audioTag && static_cast<uint8_t>(data[0]) == speexSound;
        if (isSpeech) decoder.add(data.substr(1));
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
    std::vector<int16_t> waiting;  // samples that don't fill a frame yet
};

VoiceWriter::VoiceWriter() : file(flvHead), coder_(std::make_unique<Coder>()) {}

VoiceWriter::~VoiceWriter() = default;

void VoiceWriter::add(std::span<const int16_t> samples) {
    auto& waiting = coder_->waiting;
    waiting.insert(waiting.end(), samples.begin(), samples.end());
    size_t done = 0;
    for (; waiting.size() - done >= frameSize; done += frameSize) addFrame(&waiting[done]);
    waiting.erase(waiting.begin(), waiting.begin() + static_cast<ptrdiff_t>(done));
}

// Compresses a frame, and appends it to the file as a tag.
void VoiceWriter::addFrame(int16_t* samples) {
    char frame[200];
    speex_bits_reset(&coder_->bits);
    speex_encode_int(coder_->state, samples, &coder_->bits);
    auto size = static_cast<size_t>(speex_bits_write(&coder_->bits, frame, sizeof frame));
    size_t dataSize = size + 1;  // with the byte speexSound
    size_t time = static_cast<size_t>(frames_) * frameTime;
    constexpr int stream = 0;  // always this number
    file += static_cast<char>(audioTag);
    file += bigEndian(dataSize, 3);
    file += bigEndian(time & 0xFFFFFF, 3) + bigEndian(time >> 24, 1);  // the highest byte of the time comes last
    file += bigEndian(stream, 3);
    file += static_cast<char>(speexSound);
    file.append(frame, size);
    file += bigEndian(tagHead + dataSize, 4);  // the size of the whole tag
    ++frames_;
}

bool isVoice(std::string_view file) { return file.size() >= flvHead.size() && file.starts_with("FLV"); }

// The struct is the header of a WAV file, byte by byte.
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
