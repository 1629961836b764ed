#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

constexpr int voiceRate = 16000;  // samples a second, of one channel

// A voice as a file: frames of 20 ms, one after the other in an FLV.
class VoiceWriter {
public:
    VoiceWriter();
    ~VoiceWriter();

    void add(std::span<const int16_t> samples);
    double seconds() const { return frames_ * 0.02; }

    std::string file;

private:
    struct Coder;
    std::unique_ptr<Coder> coder_;
    int frames_ = 0;
};

bool isVoice(std::string_view file);
// As the bytes of a WAV file, as far as the voice can be read.
std::string voiceToWav(std::string_view file);
