#include "pictures.h"

#include <dlfcn.h>
#include <GLES3/gl3.h>

namespace {

// The driver's own function of that name.
template <class F> F* driver(F*, const char* name) { return reinterpret_cast<F*>(dlsym(RTLD_NEXT, name)); }

}  // namespace

// Were only the pixels left out, the driver would still prepare each draw.
extern "C" {
void glClear(GLbitfield parts) {
    static const auto clear = driver(glClear, "glClear");
    if (isSeen) clear(parts);
}
void glDrawElements(GLenum mode, GLsizei count, GLenum type, const void* indices) {
    static const auto draw = driver(glDrawElements, "glDrawElements");
    if (isSeen) draw(mode, count, type, indices);
}
void glDrawArraysInstanced(GLenum mode, GLint first, GLsizei count, GLsizei instances) {
    static const auto draw = driver(glDrawArraysInstanced, "glDrawArraysInstanced");
    if (isSeen) draw(mode, first, count, instances);
}
}

// The graphics driver keeps what it made until the process ends. Were it unloaded before the leak check, this would be
// reported, and nobody could tell where it came from.
#ifdef __SANITIZE_ADDRESS__
extern "C" int dlclose(void*) { return 0; }
// Where the driver's threads keep their data is guessed wrongly, and the leak check would crash on it.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
#endif
