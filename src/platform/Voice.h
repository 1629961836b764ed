#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

constexpr int voiceRate = 16000;  // samples per second; a voice has only one channel

// Writes a voice message as an FLV file. The voice is compressed with Speex in frames of 20 ms.
class VoiceWriter {
public:
    VoiceWriter();
    ~VoiceWriter();

    void add(std::span<const int16_t> samples);
    double seconds() const { return frames_ * 0.02; }

    std::string file;  // the content of the file so far

private:
    void addFrame(int16_t* samples);

    struct Coder;
    std::unique_ptr<Coder> coder_;
    int frames_ = 0;
};

// Whether this is the content of such a file.
bool isVoice(std::string_view file);
// Converts a voice message into the content of a WAV file. Damaged parts are left out.
std::string voiceToWav(std::string_view file);
