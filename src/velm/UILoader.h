#pragma once
#include "velm/Image.h"

// Shows a picture file by its address.
class UILoader : public Image {
public:
    // `done` takes whether it has come.
    void load(const std::string& url, Callback done = {});

private:
    Callback done_;
    std::string wanted_;  // an earlier one may come later
};
