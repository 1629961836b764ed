#pragma once
#include "base/listeners.h"
#include "base/owner.h"
#include "engine/core/Rectangle.h"

#include <string>
#include <vector>

class TextureSet;
class Value;

// One model in one action: where its frames lie in a texture, and how they play. All clips that show it share it.
class ActionData : public Owner {
public:
    struct Point {
        double x = 0, y = 0;
    };
    ActionData(const std::string& category, const std::string& name, int action);

    // Fetches it, once. The smallest index comes first.
    void load(int index = -1);
    // Calls when there is something to draw: at once, or when the texture has come.
    void whenReady(const Callback& callback);
    bool ready() const { return ready_; }

    // The frames of one direction.
    struct Slice {
        int first = 0, count = 0;
        bool flipped = false;
    };
    Slice slice(int direction) const;

    const std::string category, name;
    const int action;           // a negative one stands for a still picture
    const std::string keyName;  // of the texture

    std::vector<Rectangle> rectVo;  // each frame in the texture
    std::vector<Point> pointVo;     // its upper left corner, seen from the middle of the whole picture
    Point sizePoint{2, 2};          // of the texture
    int itmelen = 0;                // frames of a direction
    bool needS = false;             // the directions to the left are those to the right, flipped
    bool oneDir = false;
    double delayTime = 0;  // milliseconds a frame
    double defScale = 1;
    const char* blend = "layer2";  // the name of its blending

    double usedTime;  // when somebody was seen to hold it

private:
    void open(const Value& file);
    void setDirections(int directions, bool isList);
    int getitemLen(int frames) const;
    void loadTexture(bool isAtf);
    void decode(const Value& texture);
    void setReady(const std::shared_ptr<TextureSet>& texture);

    Listeners waiting_;
    bool loaded_ = false, ready_ = false;
    int index_ = -1;
};
