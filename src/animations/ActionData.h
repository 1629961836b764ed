#pragma once
#include "base/listeners.h"
#include "base/owner.h"
#include "engine/core/Rectangle.h"

#include <string>
#include <vector>

class TextureSet;
class Value;

// The animation of one model in one action, such as a wolf that runs: a texture with all frames, and how they are
// played. It contains the frames for all directions into which the model can look. All clips that show it share the
// same object.
class ActionData : public Owner {
public:
    struct Point {
        double x = 0, y = 0;
    };
    ActionData(const std::string& category, const std::string& name, int action);

    // Starts to load the file. Further calls do nothing. Files with a smaller `index` are loaded first.
    void load(int index = -1);
    // Calls `callback` when the frames can be drawn: at once if the texture is loaded, or else when it is.
    void whenReady(const Callback& callback);
    bool ready() const { return ready_; }

    // The frames for one direction. `flipped` frames are mirrored when they are drawn.
    struct Slice {
        int first = 0, count = 0;
        bool flipped = false;
    };
    Slice slice(int direction) const;

    const std::string category, name;
    const int action;           // an AnConst::Action; negative: a single picture without animation
    const std::string keyName;  // the key of the texture

    std::vector<Rectangle> rectVo;  // the rectangle of each frame in the texture
    std::vector<Point> pointVo;  // the upper left corner of each frame, relative to the middle of the uncropped picture
    Point sizePoint{2, 2};       // the size of the texture
    int itmelen = 0;             // the number of frames for each direction
    bool needS = false;          // for directions to the left the frames for those to the right are mirrored
    bool oneDir = false;         // all directions have the same frames
    double delayTime = 0;        // how long a frame is shown, in milliseconds
    double defScale = 1;         // the scale in which the frames are drawn
    const char* blend = "layer2";  // the name of the blend mode

    double usedTime;  // when AnmationdataManger last found that the animation was in use

private:
    void open(const Value& file);
    void loadAgain();
    bool isPicture() const { return action < 0; }
    void setDirections(int directions, bool isOldFormat);
    void setFrameTime(int directions, bool isOldFormat);
    int getitemLen(int frames) const;
    void loadTexture(bool isAtf);
    void decode(const Value& texture);
    void setReady(const std::shared_ptr<TextureSet>& texture);

    Listeners waiting_;    // the callbacks of whenReady()
    bool loaded_ = false;  // load() was called
    bool ready_ = false;
    int index_ = -1;
};
