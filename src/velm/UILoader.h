#pragma once
#include "velm/Image.h"

// Downloads a picture file and shows it.
class UILoader : public Image {
public:
    // Shows the picture with this address. `done` gets true when it is loaded. It gets false when the download has
    // failed, and is called again after each further attempt.
    void load(const std::string& url, Callback done = {});

private:
    void request();
    void loaded(const std::string& key, const std::shared_ptr<TextureSet>& texture);

    Callback done_;
    std::string wanted_;  // the address of the last load(); pictures that were requested before are ignored
};
