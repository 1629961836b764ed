/*
 * Counts frames in a loop that starts with the constructor, and turns the engine's counters into
 * lines of text. Each frame count() updates the rate and, if the object is in a scene, asks
 * corner() or panel() for pairs of label and value, depending on the form. The joined text is
 * written only if it changed, and then the ground is fitted to it. Both builders read
 * Instance3D::current without a check, so an engine has to exist before the statistics are shown.
 */
#include "app/developers/Stats.h"

#include "base/clock.h"
#include "base/number.h"
#include "config/Config.h"
#include "config/DeviceLevel.h"
#include "engine/core/GpuBuffer.h"
#include "engine/core/Instance3D.h"
#include "engine/text/TextField.h"
#include "platform/DeviceUtils.h"
#include "velm/DragManager.h"
#include "velm/Image.h"
#include "velm/StageObj.h"
#include "velm/UIMouseMgr.h"

#include <GLES3/gl3.h>

namespace {

// The first word of a description of the GPU.
std::string firstWord(GLenum name) {
    const GLubyte* given = glGetString(name);  // null while there is no graphics context
    std::string text = given ? reinterpret_cast<const char*>(given) : "null";
    // Without a space find() returns npos, and substr() then gives the whole text.
    return text.substr(0, text.find(' '));
}

// The fold runs from left to right and puts the separator before each number but the first, so
// join(",", 1280, 720) gives "1280,720". With a single number the separator is never used, which
// is why some calls pass an empty one.
template <class... Number> std::string join(const char* between, Number... numbers) {
    std::string all;
    ((all += (all.empty() ? "" : between) + numberText(double(numbers))), ...);
    return all;
}

// Doubles the font size on displays with a high resolution, so that the text stays readable.
int fontSize(int usual) { return DeviceUtils::getScreenDots() > 200 ? 2 * usual : usual; }

std::string flag(bool on) { return on ? "true" : "false"; }

}  // namespace

// Members are initialised in the order of their declaration in the header, so the ground is added
// before the text. Reordering them there would reorder the children too.
Stats::Stats(Form form)
    : form_(form),
      ground_(add<Image>(form == Corner ? "testui" : "1")),
      lines_(add<TextField>("", "", fontSize(form == Corner ? 15 : 12), form == Corner ? 0xFFFFFF : 0)) {
    if (form == Corner) {
        ground_.color(0x80000000);
        ground_.alpha(0.5);
    } else ground_.alpha(0.7);
    lines_.autoSize("left");
    mouseEnabled = mouseChildren = form == Panel;
    listen(*this, UIEvent::mouseDown,
           [this](const UIMouseEvent& event) { DragManager::doDrag(event.touchPointID, *this); });
    listen(*this, UIEvent::dragComplete, &Stats::keepWithin);
    doFrameLoop(1, &Stats::count);
}

// Moves the statistics back into the screen after they were dragged over its edge.
void Stats::keepWithin() {
    UIPoint origin = parent() == nullptr ? UIPoint{} : UIPoint{parent()->x(), parent()->y()};
    // Positions are relative to the parent, but the limits belong to the stage. With the parent at
    // 300, a stage width of 1000 and a width of 200, x is kept from -300 to 500, which is 0 to 800
    // on the stage. The maximum with 0 keeps the upper limit from falling below the lower one,
    // which std::clamp forbids.
    x(std::clamp(x(), -origin.x, std::max(StageObj::startWidth - width(), 0.) - origin.x));
    y(std::clamp(y(), -origin.y, std::max(StageObj::startHeight - height(), 0.) - origin.y));
}

// Called in each frame. Updates the frame rate once a second, and the other numbers in each frame that shows them.
void Stats::count() {
    if (CacheTimer::time - 1000 > lastTime) {
        // The frame that resets the counter is itself counted below, hence the minus one. With a
        // frame every 20 ms and a reset at 0, the counter is 51 after the frame at 1000, and the
        // frame at 1020 sets the rate to 50. The very first call comes here with a counter of 0,
        // so the result is limited to 0.
        fps = std::max(0, fpsCounter - 1);
        fpsCounter = 0;
        lastTime = CacheTimer::time;
    }
    ++fpsCounter;
    // Has to follow the counting, or the rate would be wrong when the statistics appear. The
    // memory peak below therefore covers only frames in which they were in a scene.
    if (!scene()) return;
    maxMem = std::max(maxMem, static_cast<int>(DeviceUtils::getMemUsed() >> 20));
    std::string text;
    for (auto& [label, values] : form_ == Corner ? corner() : panel()) {
        if (!text.empty()) text += "\n";
        text += label + values;
    }
    if (text == lines_.text()) return;
    lines_.text(text);
    // The size is measured from the new text, so the text has to be set first.
    ground_.width(lines_.getTextWidth() + 2);
    ground_.height(lines_.getTextHeight() + 2);
    if (form_ == Panel) uirect = Rectangle{0, 0, ground_.width(), ground_.height()};
}

// Lines for which the engine has no number show a fixed value.
Stats::Lines Stats::corner() const {
    const Instance3D& engine = *Instance3D::current;
    auto listed = [&](int pass) { return engine.doTransform.passNodess[pass].nodes().size(); };
    std::string size = join(",", engine.width, engine.height);
    int dots = DeviceUtils::getScreenDots();
    // For 1280 by 720, "wh" reads "1280,720" and "rwh" reads "0,0,1280,720". A square picture
    // counts as landscape, and levels from 2 upwards as the high class.
    return {
        {"num : ", join(" / ", engine.drawCounter, listed(0), listed(1), engine.doTransform.dtcounter)},
        {"tri : ", join("", engine.drawTriangleCounter)},
        {"dri : ", firstWord(GL_RENDERER)},
        {"tex : ", join("", engine.textures.size())},
        {"vbf : ", join("", engine.bufferCounter[GpuBuffer::Vertices])},
        {"ibf : ", join("", engine.bufferCounter[GpuBuffer::Indices])},
        {"enc : ", flag(false)},  // whether errors of the GPU are checked
        {"ani : ", "0"},
        {"wh : ", size},
        {"awh : ", flag(true)},
        {"fwh : ", size},
        {"rwh : ", "0,0," + size},
        {"swh : ", join(",", dots, dots)},
        {"rtt : ",
         (engine.isMapRtt ? "true_" : "false_") + join("_", engine.newMapRttW, engine.newMapRttH, engine.mapRttScale)},
        {"ori : ", engine.width < engine.height ? "portrait" : "landscape"},
        {"lev : ", std::to_string(DeviceLevel::level()) + (DeviceLevel::level() < 2 ? "低端" : "高端")},
        {"fps : ", join(" / ", fps, Config::GAME_FPS)},
        {"mem : ", join(" / ", DeviceUtils::getMemUsed() >> 20, maxMem)},
    };
}

Stats::Lines Stats::panel() const {
    const Instance3D& engine = *Instance3D::current;
    // Gives text rather than a number, unlike its namesake in corner(), because the first line
    // mixes two separators, as in "120 / 80/40".
    auto listed = [&](int pass) { return std::to_string(engine.doTransform.passNodess[pass].nodes().size()); };
    return {
        {"num0 : ", join("", engine.drawCounter) + " / " + listed(0) + "/" + listed(1)},
        {"tri : ", join("", engine.drawTriangleCounter)},
        {"dri : ", firstWord(GL_RENDERER)},
        {"tex : ", join("", engine.textures.size())},
        {"vbf : ", join("", engine.bufferCounter[GpuBuffer::Vertices])},
        {"ibf : ", join("", engine.bufferCounter[GpuBuffer::Indices])},
        {"enc : ", flag(false)},
        {"ani : ", "0"},
        {"fps : ", join(" / ", fps, Config::GAME_FPS)},
        {"mem : ", join(" / ", DeviceUtils::getMemUsed() >> 20, maxMem)},
        {"squ : ", "HIGH"},
    };
}
