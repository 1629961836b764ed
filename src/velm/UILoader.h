#pragma once
#include "velm/Image.h"

// Shows a picture file by its address.
class UILoader : public Image {
public:
    // `done` takes whether it has come, each time that it was tried.
    void load(const std::string& url, Callback done = {});

private:
    void request();
    void loaded(const std::string& key, const std::shared_ptr<TextureSet>& texture);

    Callback done_;
    std::string wanted_;  // an earlier one may come later
};
