// Draws a frame: every camera's view of the world, the effects over it, then the screen passes.
#pragma once
#include "engine/draw/batch.h"

class Picture {                                           // read back from the graphics card
public:
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;                          // red, green, blue, opacity; rows from the top
    Color At(int x, int y) const;                         // from the lower left corner
    bool SavePng(const std::string& file) const;
};

void DrawFrame();                                         // called once per frame; does nothing without a graphics context
void CoverWorld(bool covered);                            // true while something hides the whole world: no camera draws then. Each true needs a false
Picture ReadPicture();                                    // the last frame
Texture* CaptureFrame();                                  // the same as a texture; belongs to the caller, who deletes it
