#include "pictures.h"

#include <dlfcn.h>
#include <GLES3/gl3.h>

namespace {

// Returns the graphics driver's own function of this name, which the functions below replace.
template <class F> F* driverFunction(F*, const char* name) { return reinterpret_cast<F*>(dlsym(RTLD_NEXT, name)); }

}  // namespace

// The tests call the following functions instead of the graphics driver's own functions for drawing. They draw only
// while `isSeen` is set, because most frames of a test are never looked at. This saves more time than a smaller screen
// would, because the driver doesn't even prepare the drawing.
extern "C" {
void glClear(GLbitfield parts) {
    static const auto clear = driverFunction(glClear, "glClear");
    if (isSeen) clear(parts);
}
void glDrawElements(GLenum mode, GLsizei count, GLenum type, const void* indices) {
    static const auto draw = driverFunction(glDrawElements, "glDrawElements");
    if (isSeen) draw(mode, count, type, indices);
}
void glDrawArraysInstanced(GLenum mode, GLint first, GLsizei count, GLsizei instances) {
    static const auto draw = driverFunction(glDrawArraysInstanced, "glDrawArraysInstanced");
    if (isSeen) draw(mode, first, count, instances);
}
}

#ifdef __SANITIZE_ADDRESS__
// Keeps the graphics driver loaded until the process ends. The driver never frees some of its memory. If it were
// unloaded before the leak check, the check would report this memory without the names of the functions that allocated
// it.
extern "C" int dlclose(void*) { return 0; }
// Options for the address sanitizer. Without this one the leak check crashes, because the sanitizer looks for the
// thread-local data of the driver's threads in the wrong place.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
#endif
