// A framed sign with a message. Text and frame are fitted to its size in the world, however large its object is.
#pragma once
#include "engine/draw/sprite.h"
#include "engine/text/worldtext.h"
#include "game/decorations/DecorationItem.h"
#include "game/level/SpawnOverrides.h"

class TextBillboardDecoration final : public DecorationItem, public ISign {
public:
    Ref<GameObject> frameObject;                          // without one, the object's own picture is the frame
    Ref<WorldText> textObject;
    std::string content;                                  // the text, or the key of one
    Color color;                                          // the colour of text and frame
    Vec2 size{10, 4};                                     // the size of the frame

    void SetContent(std::string text) override;
    void SetColor(Color c) override;
    void SetSize(Vec2 s) override;
    Vec2 FrameSize() const { return size; }
    void Apply();

    void Awake() override { Apply(); }
    void OnSpawn() override { Apply(); }
    void Describe(Fields& f);
};
