// Nobody looks, so the driver gets neither pixels nor vertices, and draws nothing: what it would forget to free isn't
// the game's. (Without a screen it keeps the constants of every draw.)
#include <GLES3/gl3.h>

extern "C" {
void glTexStorage2D(GLenum, GLsizei, GLenum, GLsizei, GLsizei) {}
void glTexSubImage2D(GLenum, GLint, GLint, GLint, GLsizei, GLsizei, GLenum, GLenum, const void*) {}
void glCompressedTexSubImage2D(GLenum, GLint, GLint, GLint, GLsizei, GLsizei, GLenum, GLsizei, const void*) {}
void glBufferData(GLenum, GLsizeiptr, const void*, GLenum) {}
}
