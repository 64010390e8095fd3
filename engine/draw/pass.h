// A shader program that fills a whole target, for the .cpp files of this folder only.
#pragma once
#include "engine/draw/gl.h"
#include "engine/draw/program.h"
#include <algorithm>

struct Pass {
    unsigned name = 0, context = 0;
    bool Use(const char* title, const std::string& defines, const char* body) {   // false if it doesn't compile
        if (context != Graphics::context) {
            context = Graphics::context;
            name = FinishProgram(title, BeginProgram(title, WholeTarget, defines + "in vec2 uv;\nout vec4 result;\n" + body));
            std::fill(std::begin(_places), std::end(_places), Place());
        }
        if (name) glUseProgram(name);
        return name;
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
    struct Place { const char* uniform = nullptr; int at = -1; };
    mutable Place _places[16];
};
