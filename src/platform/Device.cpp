#include "platform/Device.h"

#include "platform/ChannelSdk.h"
#include "platform/Http.h"
#include "platform/Microphone.h"
#include "platform/Music.h"
#include "platform/Sound.h"

void Device::poll() {
    Http::poll();
    Sound::poll();
    Music::poll();
    Microphone::poll();
    ChannelSdk::poll();
}
