/*
 * Keeps a small panel of rendering figures up to date. A callback in the frame loop measures the
 * frame rate and, while the panel is in a scene, tracks the peak of memory, builds the whole text
 * anew and fits the background to it.
 */
#include "app/Stats.h"

#include "base/clock.h"
#include "base/number.h"
#include "config/Config.h"
#include "config/DeviceLevel.h"
#include "engine/core/GpuBuffer.h"
#include "engine/core/Instance3D.h"
#include "engine/text/TextField.h"
#include "platform/DeviceUtils.h"
#include "velm/Image.h"

#include <GLES3/gl3.h>
namespace {

std::string firstWord(GLenum name) {
    std::string text = reinterpret_cast<const char*>(glGetString(name));
    return text.substr(0, text.find(' '));
}

// The separator goes before each number but the first, for which the text is still empty.
template <class... Number> std::string join(const char* between, Number... numbers) {
    std::string all;
    ((all += (all.empty() ? "" : between) + numberText(double(numbers))), ...);
    return all;
}

}  // namespace

Stats::Stats() : ground_(add<Image>("testui")), lines_(add<TextField>("", "", 15, 0xFFFFFF)) {
    ground_.color(0x80000000);
    ground_.alpha(0.5);
    lines_.autoSize("left");
    mouseEnabled = mouseChildren = false;
    doFrameLoop(1, &Stats::count);
}

void Stats::count() {
    if (CacheTimer::time - 1000 > lastTime) {
        // The frame that starts an interval is counted too, so one is subtracted. With frames 20
        // ms apart, those from 0 to 1000 ms make 51, and the one at 1020 ms sets the rate to 50.
        // On the first call the counter is 0, and max() prevents -1.
        fps = std::max(0, fpsCounter - 1);
        fpsCounter = 0;
        lastTime = CacheTimer::time;
    }
    ++fpsCounter;
    // Unlike the frame count, the peak of memory covers only the time spent in a scene.
    if (!scene()) return;
    maxMem = std::max(maxMem, static_cast<int>(DeviceUtils::getMemUsed() >> 20));
    std::string text = describe();
    if (text == lines_.text()) return;
    lines_.text(text);
    // Measured after the new text is set, because the size follows from it.
    ground_.width(lines_.getTextWidth() + 2);
    ground_.height(lines_.getTextHeight() + 2);
}

std::string Stats::describe() const {
    const Instance3D& engine = *Instance3D::current;
    auto listed = [&](int pass) { return engine.doTransform.passNodess[pass].nodes().size(); };
    const std::pair<const char*, std::string> lines[] = {
        {"num : ", join(" / ", engine.drawCounter, listed(0), listed(1), engine.doTransform.dtcounter)},
        {"tri : ", join("", engine.drawTriangleCounter)},
        {"dri : ", firstWord(GL_RENDERER)},
        {"tex : ", join("", engine.textures.size())},
        {"vbf : ", join("", engine.bufferCounter[GpuBuffer::Vertices])},
        {"ibf : ", join("", engine.bufferCounter[GpuBuffer::Indices])},
        {"wh : ", join(",", engine.width, engine.height)},
        {"rtt : ",
         (engine.isMapRtt ? "true_" : "false_") + join("_", engine.newMapRttW, engine.newMapRttH, engine.mapRttScale)},
        {"lev : ", std::to_string(DeviceLevel::level()) + (DeviceLevel::level() < 2 ? "低端" : "高端")},
        {"fps : ", join(" / ", fps, Config::GAME_FPS)},
        {"mem : ", join(" / ", DeviceUtils::getMemUsed() >> 20, maxMem)},
    };
    std::string text;
    for (auto& [label, values] : lines) text += (text.empty() ? "" : "\n") + (label + values);
    return text;
}
