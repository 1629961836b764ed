#pragma once
#include "velm/UILabel.h"
#include "velm/UILoader.h"

// A picture of the screens that are there before the game's own pictures are. A dark area with a text stands in for it
// until it has come, or for good: whoever has no connection must still be able to read and to choose.
class ImageLoader : public UILoader {
public:
    // The name of a file below "assets/loading/".
    ImageLoader(const std::string& key, double width, double height, std::string_view text = {});
    void skin(std::string_view skin) override;

private:
    UILabel* text_ = nullptr;
};
