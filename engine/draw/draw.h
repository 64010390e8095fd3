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

void DrawFrame();                                         // called by the frame; nothing without a window or its stand-in
void SetCoverSource(float (*coveredPart)());                 // of the screen's height, from below: there no camera draws
Picture ReadPicture();                                    // the last frame
Texture* CaptureFrame();                                  // the same as a texture; belongs to the caller, who deletes it
