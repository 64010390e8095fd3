#include "tests/playtest/card.h"
#include "engine/storage/storage.h"
#include <GLES3/gl3.h>
#include <SDL.h>
#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <dlfcn.h>
#include <fstream>
#include <sstream>
#include <unordered_map>
#include <vector>

double ThreadTime() {
    timespec t;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
    return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}

namespace {
std::unordered_map<GLuint, int64_t> sizes;                // the size of each texture in bytes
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

// ---- pixels and operations ----

constexpr GLenum SamplesPassed = 0x8914;                  // only desktop OpenGL has it
std::string driverLog;                                    // the path of the log. Empty if nothing is counted
struct Program { std::string name; int operations = 0; };
std::unordered_map<GLuint, std::string> sources;          // the names of fragment shaders
std::unordered_map<GLuint, Program> programs;
GLuint used = 0;
struct Drawn { GLuint query, program; };
std::vector<Drawn> drawn;

// The driver logs the optimised code of each program, with lines like "vec1 32 ssa_9 = fmul ssa_7, ssa_8".
int OperationsFrom(std::streamoff place) {
    std::ifstream log(driverLog);
    log.seekg(place);
    int operations = 0;
    bool fragment = false;
    for (std::string line; std::getline(log, line);) {
        if (line.starts_with("shader: ")) fragment = line == "shader: MESA_SHADER_FRAGMENT";
        size_t at = line.find(" = ");
        if (!fragment || !line.starts_with('\t') || at == line.npos) continue;
        std::istringstream rest(line.substr(at + 3));
        std::string word;
        rest >> word;
        // Graphics cards do these as a part of other operations, or once per draw call.
        constexpr const char* Free[] = {"load_const", "intrinsic", "phi", "undefined", "mov", "vec2", "vec3", "vec4", "fneg", "fabs", "f2f32", "f2fmp"};
        operations += !word.starts_with("deref") && std::ranges::none_of(Free, [&](const char* f) { return word == f; });
    }
    return operations;
}

struct CountedCall {                                          // one call
    CountedCall() {
        if (driverLog.empty() || !Card::rasterise) return;
        drawn.push_back({0, used});
        glGenQueries(1, &drawn.back().query);
        glBeginQuery(SamplesPassed, drawn.back().query);
    }
    ~CountedCall() { if (!driverLog.empty() && Card::rasterise) glEndQuery(SamplesPassed); }
};
}

void Card::CountPixels() {
    driverLog = DataFolder() + "/driver.log";
    setenv("MESA_LOG_FILE", driverLog.c_str(), 1);
    setenv("MESA_GLSL", "dump", 1);
    setenv("MESA_SHADER_CACHE_DISABLE", "1", 1);          // it only logs what it compiles
}

void Card::SumUp() {
    glFinish();
    for (Drawn& d : drawn) {
        GLuint pixels = 0;
        glGetQueryObjectuiv(d.query, GL_QUERY_RESULT, &pixels);
        glDeleteQueries(1, &d.query);
        const Program& program = programs[d.program];
        Painted& sum = painted[program.name];
        sum.pixels += pixels;
        sum.operations += int64_t(pixels) * program.operations;
    }
    drawn.clear();
}

struct Timed {
    ~Timed() { Card::time += ThreadTime() - start; }
    double start = ThreadTime();
};

// The first comment of a shader is its name.
static void NameSource(GLuint shader, const char* text) {
    const char* name = std::strstr(text, "// ");
    sources[shader] = name ? std::string(name + 3, std::strcspn(name + 3, "\n")) : "?";
}
struct Translated {
    ~Translated() { if (!driverLog.empty()) programs[program].operations = OperationsFrom(before); }
    GLuint program;
    std::streamoff before = driverLog.empty() ? 0 : std::max(std::streamoff(std::ifstream(driverLog, std::ios::ate).tellg()), std::streamoff(0));
    explicit Translated(GLuint p) : program(p) {}
};

// These replace the library's functions and call them.
#define STAND_BEFORE(NAME, PARAMETERS, ARGUMENTS, FIRST) extern "C" void NAME PARAMETERS { \
    static auto real = reinterpret_cast<decltype(&NAME)>(dlsym(RTLD_NEXT, #NAME)); \
    FIRST; \
    real ARGUMENTS; }
STAND_BEFORE(glDrawElements, (GLenum mode, GLsizei count, GLenum type, const void* indices), (mode, count, type, indices), Card::drawCalls++; if (!Card::rasterise) return; CountedCall call)
STAND_BEFORE(glDrawArrays, (GLenum mode, GLint first, GLsizei count), (mode, first, count), Card::drawCalls++; if (!Card::rasterise) return; CountedCall call)
STAND_BEFORE(glClear, (GLbitfield mask), (mask), if (!Card::rasterise) return)
STAND_BEFORE(glBindTexture, (GLenum kind, GLuint texture), (kind, texture), bound = texture)
STAND_BEFORE(glTexStorage2D, (GLenum kind, GLsizei levels, GLenum format, GLsizei width, GLsizei height), (kind, levels, format, width, height),
             for (int i = 0; i < levels; i++) Take(format, width >> i, height >> i); Timed timed)
STAND_BEFORE(glTexImage2D, (GLenum kind, GLint level, GLint format, GLsizei width, GLsizei height, GLint border, GLenum parts, GLenum type, const void* pixels),
             (kind, level, format, width, height, border, parts, type, pixels), Take(GLenum(format), width, height); Timed timed)
STAND_BEFORE(glDeleteTextures, (GLsizei count, const GLuint* textures), (count, textures), std::for_each_n(textures, count, Free); Timed timed)
STAND_BEFORE(glTexSubImage2D, (GLenum kind, GLint level, GLint x, GLint y, GLsizei width, GLsizei height, GLenum parts, GLenum type, const void* pixels),
             (kind, level, x, y, width, height, parts, type, pixels), Timed timed)
STAND_BEFORE(glGenerateMipmap, (GLenum kind), (kind), Timed timed)
STAND_BEFORE(glCompileShader, (GLuint shader), (shader), Timed timed)
STAND_BEFORE(glUseProgram, (GLuint program), (program), used = program)
STAND_BEFORE(glShaderSource, (GLuint shader, GLsizei count, const GLchar* const* text, const GLint* length), (shader, count, text, length), NameSource(shader, *text))
STAND_BEFORE(glAttachShader, (GLuint program, GLuint shader), (program, shader), programs[program].name = sources[shader])
STAND_BEFORE(glLinkProgram, (GLuint program), (program), Timed timed; Translated translated(program))
#undef STAND_BEFORE

// Desktop OpenGL can compile the same shaders.
extern "C" int SDL_GL_SetAttribute(SDL_GLattr name, int value) {
    static auto real = reinterpret_cast<decltype(&SDL_GL_SetAttribute)>(dlsym(RTLD_NEXT, "SDL_GL_SetAttribute"));
    if (name == SDL_GL_CONTEXT_PROFILE_MASK && !driverLog.empty()) value = SDL_GL_CONTEXT_PROFILE_COMPATIBILITY;
    return real(name, value);
}
