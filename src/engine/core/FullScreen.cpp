/*
 * Places the plane's corners directly on the screen, without a camera, and hands their place to
 * the fragment shader.
 */
#include "engine/core/FullScreen.h"

FullScreen::FullScreen(std::string fragment)
    : program_(
          "in vec3 xyz;\n"
          "out vec2 place;\n"
          "void main() { place = xyz.xy; gl_Position = vec4(xyz, 1.0); }",
          std::move(fragment)) {
    setBlendModel("layer");
    drawFlat();
}
