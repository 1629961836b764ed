// Replaces the functions that give pixels and vertices to the graphics driver, so that nothing is drawn. Without a
// screen the driver never frees the constants of its draws, which would look like a leak of the game.
#include <GLES3/gl3.h>

extern "C" {
void glTexStorage2D(GLenum, GLsizei, GLenum, GLsizei, GLsizei) {}
void glTexSubImage2D(GLenum, GLint, GLint, GLint, GLsizei, GLsizei, GLenum, GLenum, const void*) {}
void glCompressedTexSubImage2D(GLenum, GLint, GLint, GLint, GLsizei, GLsizei, GLenum, GLsizei, const void*) {}
void glBufferData(GLenum, GLsizeiptr, const void*, GLenum) {}
}
