#include "platform/Sound.h"
#include "base/owner.h"
#include "base/tasks.h"
#include "clone.h"
#include "config/Setting.h"
#include "features/chat/ChatVoice.h"
#include "folders.h"
#include "platform/Http.h"
#include "platform/Microphone.h"
#include "platform/Music.h"
#include "platform/SoundCard.h"
#include "platform/StreamPlayer.h"
#include "screens/NewSoundControl.h"
#include "WebServer.h"

#include <chrono>
#include <cmath>

namespace {

// Counts how many sounds have reported their end.
struct Listener : Owner {
    int ends = 0;
    void end() { ++ends; }
};

// A tone of `pitch` hertz as samples of 16 bits, `rate` per second.
std::string toneOf(double pitch, double seconds, int rate) {
    std::string bytes;
    for (int i = 0; i < seconds * rate; ++i) {
        auto sample = static_cast<int16_t>(12000 * std::sin(i * pitch * 2 * M_PI / rate));
        bytes.append(reinterpret_cast<const char*>(&sample), 2);
    }
    return bytes;
}

// Sound without hardware: what the game plays is written into a file, and the microphone reads a tone of 300 Hz.
struct Ears : OwnFolders {
    Listener listener;
    const std::string driver = getenv("SDL_AUDIODRIVER") ? getenv("SDL_AUDIODRIVER") : "dummy";

    Ears() {
        writeFile(root + "/said", toneOf(300, 5, 16000));
        setenv("SDL_DISKAUDIOFILEIN", (root + "/said").c_str(), 1);
        setenv("SDL_DISKAUDIOFILE", (root + "/heard").c_str(), 1);
        use("disk");
    }
    ~Ears() override { use(driver); }

    static void use(const std::string& driver) {
        SoundCard::close();
        setenv("SDL_AUDIODRIVER", driver.c_str(), 1);
    }
    // Waits until so many sounds have ended, or `longest` milliseconds. Returns how many milliseconds have passed.
    int wait(int ends, int longest = 3000) {
        auto began = std::chrono::steady_clock::now();
        auto passed = [&] {
            return static_cast<int>((std::chrono::steady_clock::now() - began) / std::chrono::milliseconds(1));
        };
        for (; listener.ends < ends && passed() < longest; usleep(2000)) {
            Http::poll();
            Sound::poll();
            Music::poll();
            Microphone::poll();
        }
        return passed();
    }

    // The sound that came out of the speaker, without the silence.
    struct Heard {
        double seconds = 0, pitch = 0, loudness = 0;
    };
    // Measures the recorded sound: the pitch from how often the samples change their sign.
    Heard heard() const {
        SoundCard::close();
        std::string bytes = readFile(root + "/heard").value_or("");
        std::vector<int16_t> loud;
        for (size_t i = 0; i + 4 <= bytes.size(); i += 4) {
            int16_t left;
            std::memcpy(&left, &bytes[i], 2);
            if (std::abs(left) > 200) loud.push_back(left);
        }
        Heard heard;
        for (size_t i = 1; i < loud.size(); ++i) heard.pitch += (loud[i] > 0) != (loud[i - 1] > 0);
        for (int16_t sample : loud) heard.loudness = std::max<double>(heard.loudness, sample);
        heard.seconds = static_cast<double>(loud.size()) / 44100;
        heard.pitch /= 2 * heard.seconds;
        return heard;
    }
};

const std::string tone = readFile(inSources("tests/samples/tone.mp3")).value_or("");  // half a second of 440 Hz

// A sound reports its end after half a second, a stopped one never does.
TEST_F(Ears, HearSoundsToTheirEnd) {
    Sound sound(tone);
    sound.play(0.5, listener.then(&Listener::end));
    int stopped = Sound(tone).play(0.5, listener.then(&Listener::end));
    Sound::stop(stopped);
    EXPECT_GT(wait(1), 400);
    wait(2, 100);
    EXPECT_EQ(listener.ends, 1);
    Heard tone = heard();
    EXPECT_NEAR(tone.pitch, 440, 10);
    EXPECT_NEAR(tone.seconds, 0.5, 0.05);
    EXPECT_NEAR(tone.loudness, 16384 / 2, 1000);
}

// The music begins at 200 milliseconds, so 300 of its 500 are heard. Stopped music doesn't report its end.
TEST_F(Ears, HearMusicFromAnyPlace) {
    EXPECT_FALSE(Music::play(std::make_shared<std::string>("no music"), 1));
    EXPECT_TRUE(Music::play(std::make_shared<std::string>(tone), 1, 200, listener.then(&Listener::end)));
    EXPECT_GE(Music::position(), 200);
    EXPECT_GT(wait(1), 200);
    EXPECT_EQ(Music::position(), 0);
    Music::play(std::make_shared<std::string>(tone), 1, 0, listener.then(&Listener::end));
    Music::stop();
    wait(2, 100);
    EXPECT_EQ(listener.ends, 1);
    EXPECT_NEAR(heard().seconds, 0.3, 0.1);
}

// Records the microphone and plays the recording from a web server, as the voice chat does.
TEST_F(Ears, HearWhatTheMicrophoneRecorded) {
    EXPECT_TRUE(Microphone::start());
    double spoken = wait(1, 700) / 1000.0;
    Recording said = Microphone::stop();
    EXPECT_NEAR(said.seconds, spoken, 0.2);
    EXPECT_EQ(Microphone::stop().seconds, 0) << "there is no recording any more";

    WebServer store([&](const std::string& request) {
        return request.starts_with("GET /voice") ? WebServer::reply(said.file) : WebServer::reply("", "404 Not Found");
    });
    StreamPlayer player, missing;
    missing.play(store.address("/gone"), listener.then(&Listener::end));
    wait(1);
    player.play(store.address("/voice.flv"), listener.then(&Listener::end));
    wait(2);
    EXPECT_EQ(listener.ends, 2);
    Heard voice = heard();
    EXPECT_NEAR(voice.pitch, 300, 15);
    EXPECT_NEAR(voice.seconds, said.seconds, 0.1);
}

// NewSoundControl plays the game's music and sounds, unless they are turned off. Each sound reports its end, also one
// that can't be played.
TEST_F(Ears, HearWhatTheGamePlays) {
    std::string file = Folders::package + "/tone.mp3";
    writeFile(file, tone);
    auto& game = NewSoundControl::getInstance();
    // A sound is first read and then decoded, each in the background.
    auto settle = [] {
        for (int i = 0; i < 2; ++i) {
            Task::settle();
            Task::poll();
        }
    };
    auto isMusic = [&](int milliseconds) {
        settle();
        wait(100, milliseconds);
        return Music::position() > 0;
    };
    game.playMusic(file);
    EXPECT_TRUE(isMusic(100));
    game.setSoundOpen(false);
    EXPECT_FALSE(isMusic(1));
    game.playSound(file, listener.then(&Listener::end));
    game.setSoundOpen(true);
    EXPECT_TRUE(isMusic(100));
    // Voice messages interrupt the music. It must go on afterwards, also if its volume was 0 at that time.
    int32_t volume = std::exchange(Setting::musicVolume, 0);
    auto voice = make<ChatVoice>();
    voice->toggle("http://localhost:1/voice.flv");
    voice.reset();
    buryDead();
    Setting::musicVolume = volume;
    game.changeMusicVal();
    EXPECT_TRUE(isMusic(100));
    game.playMusic(Folders::package + "/missing.mp3");
    EXPECT_FALSE(isMusic(1));

    game.playSound(file, listener.then(&Listener::end));
    game.playSound(file);  // without a callback
    settle();
    EXPECT_GT(wait(1), 400);
    EXPECT_EQ(listener.ends, 1) << "the sound that was requested while sounds were off isn't played later";
    game.playSound(Folders::package + "/gone.mp3", listener.then(&Listener::end));
    settle();
    EXPECT_EQ(listener.ends, 2) << "a missing file reports its end at once";
    game.closeAll();
    game.playSound(file, listener.then(&Listener::end));
    game.closeAll();
    settle();
    wait(3);
    EXPECT_EQ(listener.ends, 3) << "closeAll() ends only the sounds that were requested before it";
}

TEST_F(Ears, HearNothingWithoutASoundCardAndTheGameGoesOn) {
    use("alsa");
    EXPECT_NE(Sound(tone).play(1, listener.then(&Listener::end)), 0);
    EXPECT_GT(wait(1), 400);
    EXPECT_FALSE(Microphone::start());
}

}  // namespace
