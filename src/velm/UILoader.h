#pragma once
#include "velm/Image.h"

// Shows a picture file by its address.
class UILoader : public Image {
public:
    void load(const std::string& url);
};
