/*
 * Uploads six pictures as the sides of a cube map and binds it to texture slots.
 */
#include "engine/core/CubeTexture.h"

#include <GLES3/gl3.h>

// Throws an error if a side isn't a square, or not as large as the others.
CubeTexture::CubeTexture(const std::array<Pixels, 6>& sides) {
    texture_.make(glGenTextures);
    bind(0);
    // No mipmaps are uploaded, and the default filter for shrinking needs them; without this the
    // texture would be incomplete.
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_CUBE_MAP, filter, GL_LINEAR);
    // Rows follow each other without padding; an alignment of 8 would expect some after rows of an
    // odd width.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    GLenum side = GL_TEXTURE_CUBE_MAP_POSITIVE_X;  // the constants of the other sides follow it
    for (const Pixels& picture : sides) {
        bool isEqualSquare = picture.width == sides[0].width && picture.height == picture.width;
        bool hasAllPixels = picture.format == Pixels::RGBA &&
                            picture.bytes.size() == Pixels::size(Pixels::RGBA, picture.width, picture.height);
        if (!isEqualSquare || !hasAllPixels) throw std::invalid_argument("the sides of a cube are equal");
        glTexImage2D(side, 0, GL_RGBA8, picture.width, picture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     picture.bytes.data());
        ++side;
    }
}

CubeTexture::~CubeTexture() {
    if (uint32_t texture = texture_.take()) glDeleteTextures(1, &texture);
}

void CubeTexture::bind(int slot) const {
    // The active slot is restored at the end, so that the caller's later texture calls reach the
    // slot it had chosen.
    GLint active = 0;
    glGetIntegerv(GL_ACTIVE_TEXTURE, &active);
    glActiveTexture(GL_TEXTURE0 + slot);
    glBindTexture(GL_TEXTURE_CUBE_MAP, texture_.get());
    glActiveTexture(active);
}
