// Draws a frame: every camera's view of the world, the effects over it, then the screen passes.
#pragma once
#include "engine/draw/batch.h"

class Picture {                                           // a frame that was read back from the graphics card
public:
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;                          // red, green, blue, opacity; rows from the top
    Color At(int x, int y) const;                         // from the lower left corner
    bool SavePng(const std::string& file) const;
};

// Called by RunFrame. Does nothing without a graphics context. The picture of a world that stands still is kept, unless `anew` is set.
void DrawFrame(bool anew = false);
void ReleaseUnseenTextures();                             // frees the graphics memory of files that the next frame doesn't show, before it is drawn
// `coveredPart` is called in each frame: the part of the screen's height, from below, that the UI hides. No camera draws there.
void SetCoverSource(float (*coveredPart)());
Picture ReadPicture();                                    // reads the last frame
Texture* CaptureFrame();                                  // the last frame as a texture, which the caller has to delete
