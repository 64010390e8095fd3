// Text in the world, without a canvas: a label on a thing.
#pragma once
#include "engine/draw/renderer.h"
#include "engine/text/layout.h"
#include "engine/text/translation.h"

class WorldText final : public Renderer {
public:
    std::string text;
    std::string key;                                      // the key of a localised text, which is shown while `text` is empty
    Ref<Font> font;
    Color color;
    float size = 0.5f;                                    // the size of the letters, in units
    Vec2 area{4, 1};                                      // in units, around the object
    bool autoSize = false, wrap = true, bold = false;
    float minSize = 0.1f;
    Align align = Align::Center;
    TextOverflow overflow = TextOverflow::Overflow;

    const std::string& Shown() const { return text.empty() && !key.empty() ? _translation.Of(key) : text; }
    Bounds WorldBounds() const override;
    void Draw(DrawList& list, DrawCall call, const Camera& camera) override;
    void Describe(Fields& f);
private:
    TextLayout _layout;
    Translation _translation;
    SharpSize _sharp;
};
