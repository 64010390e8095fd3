// The circuit that joins the level panels: green behind the player, cyan as far as he may go, steel beyond. Signals run along it
// to where he goes on, and the selected level is wired to the lower edge, where its panel opens.
#pragma once
#include "engine/ui/graphic.h"

class LevelPanelManager;
class Sprite;

class LevelTrace final : public Graphic {
public:
    LevelTrace() { raycastTarget = false; }
    void Build(FlatMesh& mesh, const PixelGrid& grid) override;
    void Describe(Fields& f);
private:
    struct Way;
    void DrawWay(FlatMesh& mesh, const Way& way, Color from, Color to) const;
    void DrawPiece(FlatMesh& mesh, Vec2 a, Vec2 b, Vec2 half, Color from, Color to) const;
    void DrawSignal(FlatMesh& mesh, const Way& way, Color color) const;

    Ref<LevelPanelManager> levels;
    Ref<Sprite> line, signal;                             // `line` is drawn lying flat, and stretched to its length
    float width = 18;                                     // the width of a line with its glow
    float gap = 16;                                       // between the two lines
    float signalSpeed = 0.5f;                             // levels a second
};
