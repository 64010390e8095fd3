#include "game/uifx/UIScanLineOverlay.h"

COMPONENT(UIScanLineOverlay)
void UIScanLineOverlay::Describe(Fields& f) {
    FIELDS(useInstancedMaterial, defaultLineColor, defaultLineSpeed, defaultLineThickness, defaultLineSoftness, defaultLineCount, defaultGridStrength,
           defaultGridFrequency);
}

void UIScanLineOverlay::ApplyDefaults() {
    SetLineColor(defaultLineColor);
    Write("_LineSpeed", defaultLineSpeed);
    Write("_LineThickness", defaultLineThickness);
    Write("_LineSoftness", defaultLineSoftness);
    Write("_LineCount", defaultLineCount);
    Write("_GridStrength", defaultGridStrength);
    Write("_GridFrequency", defaultGridFrequency);
}
