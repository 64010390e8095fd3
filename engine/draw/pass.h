// A shader program that fills a whole target, for the .cpp files of this folder only.
#pragma once
#include "engine/base/time.h"
#include "engine/draw/gl.h"
#include "engine/draw/program.h"
#include <algorithm>

struct Pass {
    unsigned name = 0, context = 0;
    void Begin(const char* title, const std::string& defines, const char* body) {   // starts compiling, so that the first use needn't wait
        if (context == Graphics::context) return;
        context = Graphics::context;
        name = BeginProgram(_title = title, WholeTarget, defines + "in vec2 uv;\nout vec4 result;\n" + body);
        _begun = int(Time::frameCount);
        if (std::ranges::find(unused, this) == unused.end()) unused.push_back(this);
    }
    bool Use(const char* title, const std::string& defines, const char* body) {   // false if it doesn't compile
        Begin(title, defines, body);
        return Use();
    }
    // Uses one that is compiled, for a single pixel, as some drivers do a part of the work only then. False: there is none.
    static bool WarmUpNext() {
        auto next = std::ranges::find_if(unused, [](Pass* p) { return p->context == Graphics::context && IsCompiled(p->name, p->_begun); });
        if (next == unused.end()) return false;
        if (!(*next)->Use()) return true;
        glBindTexture(GL_TEXTURE_2D, WhiteTexture()->Use());
        glEnable(GL_SCISSOR_TEST);
        glScissor(0, 0, 1, 1);
        Draw();
        glDisable(GL_SCISSOR_TEST);
        return true;
    }
    int At(const char* uniform) const {                   // cached, as the driver searches by text
        for (Place& p : _places) {
            if (!p.uniform) p = {uniform, glGetUniformLocation(name, uniform)};
            if (p.uniform == uniform) return p.at;
        }
        return glGetUniformLocation(name, uniform);
    }
    void Set(const char* uniform, float a, float b = 0, float c = 0, float d = 0) const { glUniform4f(At(uniform), a, b, c, d); }
    void Set(const char* uniform, Color c) const { Set(uniform, c.r, c.g, c.b, c.a); }
    void Bind(const char* uniform, int unit, unsigned texture) const {
        glActiveTexture(GLenum(GL_TEXTURE0 + unit));
        glBindTexture(GL_TEXTURE_2D, texture);
        glUniform1i(At(uniform), unit);
        glActiveTexture(GL_TEXTURE0);
    }
    static void Draw() {
        glBindVertexArray(0);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }
    static constexpr const char* WholeTarget = R"(
out vec2 uv;
void main() {
    uv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
)";
private:
    bool Use() {
        if (std::erase(unused, this)) {
            name = FinishProgram(_title, name);
            std::fill(std::begin(_places), std::end(_places), Place());
        }
        if (name) glUseProgram(name);
        return name;
    }
    static inline std::vector<Pass*> unused;              // those that have begun to compile, but were never used
    const char* _title = "";
    int _begun = 0;                                       // the frame in which it began to compile
    struct Place { const char* uniform = nullptr; int at = -1; };
    mutable Place _places[16];
};
