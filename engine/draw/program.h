// A compiled shader with the locations of its uniforms, for the .cpp files of this folder only.
#pragma once
#include "engine/draw/material.h"

struct Shader::Program {
    std::string title;
    uint32_t keywords = 0;
    unsigned name = 0, context = 0;
    int begun = 0;                                        // the frame in which it began to compile
    bool finished = false;                                // only then the locations below are known
    int view = -1, color = -1, region = -1, area = -1, scroll = -1, repeats = -1, time = -1, screen = -1, unit = -1;
    struct Slot { const Property* property; int location, unit; Color last; bool written; };   // unit: texture unit, 0 for numbers
    std::vector<Slot> slots;
};

// Many drivers compile in the background, so a few frames should pass between BeginProgram and FinishProgram.
unsigned BeginProgram(const std::string& name, const std::string& vertex, const std::string& fragment);
unsigned FinishProgram(const std::string& name, unsigned program);   // returns it, or 0 if it doesn't compile
bool CompilesAside();                                     // whether there is a use in beginning early
bool IsCompiled(unsigned program, int begun);             // a guess, where the driver can't be asked. `begun` is the frame in which it began
Texture* WhiteTexture();
