#include "tests/playtest/card.h"
#include <GLES3/gl3.h>
#include <algorithm>
#include <ctime>
#include <dlfcn.h>
#include <unordered_map>

double ThreadTime() {
    timespec t;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
    return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}

namespace {
std::unordered_map<GLuint, int64_t> sizes;                // in bytes, of each texture
GLuint bound = 0;

void Take(GLenum format, int width, int height) {
    const int64_t size = int64_t(width) * height * (format == GL_R8 ? 1 : format == GL_RGBA16F ? 8 : 4);
    sizes[bound] += size;
    Card::pictures += size;
    Card::mostPictures = std::max(Card::mostPictures, Card::pictures);
}
void Free(GLuint texture) {
    auto known = sizes.extract(texture);
    if (known) Card::pictures -= known.mapped();
}
}

struct Timed {
    ~Timed() { Card::time += ThreadTime() - start; }
    double start = ThreadTime();
};

// These replace the library's functions and call them.
#define STAND_BEFORE(NAME, PARAMETERS, ARGUMENTS, FIRST) extern "C" void NAME PARAMETERS { \
    static auto real = reinterpret_cast<decltype(&NAME)>(dlsym(RTLD_NEXT, #NAME)); \
    FIRST; \
    real ARGUMENTS; }
STAND_BEFORE(glDrawElements, (GLenum mode, GLsizei count, GLenum type, const void* indices), (mode, count, type, indices), Card::drawCalls++; if (!Card::rasterise) return)
STAND_BEFORE(glDrawArrays, (GLenum mode, GLint first, GLsizei count), (mode, first, count), Card::drawCalls++; if (!Card::rasterise) return)
STAND_BEFORE(glClear, (GLbitfield mask), (mask), if (!Card::rasterise) return)
STAND_BEFORE(glBindTexture, (GLenum kind, GLuint texture), (kind, texture), bound = texture)
STAND_BEFORE(glTexStorage2D, (GLenum kind, GLsizei levels, GLenum format, GLsizei width, GLsizei height), (kind, levels, format, width, height),
             for (int i = 0; i < levels; i++) Take(format, width >> i, height >> i); Timed timed)
STAND_BEFORE(glTexImage2D, (GLenum kind, GLint level, GLint format, GLsizei width, GLsizei height, GLint border, GLenum parts, GLenum type, const void* pixels),
             (kind, level, format, width, height, border, parts, type, pixels), Take(GLenum(format), width, height); Timed timed)
STAND_BEFORE(glDeleteTextures, (GLsizei count, const GLuint* textures), (count, textures), std::for_each_n(textures, count, Free); Timed timed)
STAND_BEFORE(glTexSubImage2D, (GLenum kind, GLint level, GLint x, GLint y, GLsizei width, GLsizei height, GLenum parts, GLenum type, const void* pixels),
             (kind, level, x, y, width, height, parts, type, pixels), Timed timed)
STAND_BEFORE(glCompileShader, (GLuint shader), (shader), Timed timed)
STAND_BEFORE(glLinkProgram, (GLuint program), (program), Timed timed)
#undef STAND_BEFORE
