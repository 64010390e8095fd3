// Lays the copies of an item out in a shape: lines and arcs of coins, grids, hearts, words.
#pragma once
#include "engine/base/describe.h"

ENUM(SpawnPatternType, Single, Line, Circle, Arc, Grid, Spiral, Arrow, Text, Wave, Cross, Diamond, Heart, ZigZag, Random)

struct SpawnPattern {
    SpawnPatternType patternType = SpawnPatternType::Single;
    int count = 1;
    float radius = 1;                                     // half length, radius or size
    float arcAngle = 180;                                 // degrees, as all angles here
    int gridRows = 2, gridCols = 4;
    float gridSpacing = 1;
    float spiralTurns = 1;
    float rotation = 0;                                   // the rotation of the whole shape
    float randomOffset = 0;                               // the largest shift of each point
    int randomSeed = 0;                                   // 0: a new one for every layout
    float arrowLength = 5, arrowHeadLength = 2, arrowThickness = 0.6f, arrowHeadWidth = 2;
    int arrowResolution = 12;                             // the number of rows. It also sets the heart's points
    std::string text = "HELLO";
    float textPixelSize = 0.5f;                           // distance between dots
    float textCharSpacing = 0.5f, textLineSpacing = 1;    // added to the letters' own size
    float waveAmplitude = 1, waveFrequency = 1;           // the amplitude is also used by ZigZag
    float crossThickness = 0;

    // Appends the points in the pattern's order. They are places in the world.
    void GetPatternPositions(Vec3 base, const Quat& parentRotation, std::vector<Vec3>& into) const;
    int EstimatedPointCount() const;                      // only to be shown to developers
    void Describe(Fields& f);
};
