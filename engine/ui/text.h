// Text on a canvas. See engine/text/layout.h for the tags it knows.
//
//     Text { key: PAUSE_RESUME  size: 40  align: center }
#pragma once
#include "engine/text/layout.h"
#include "engine/text/translation.h"
#include "engine/ui/graphic.h"

class Text final : public Graphic {
public:
    std::string text;
    std::string key;                                      // the key of a localised text, which is shown while `text` is empty
    Ref<Font> font;                                       // without: the standard one
    float size = 32;
    bool autoSize = false;                                // shrinks down to `minSize` to fit
    float minSize = 31;                                   // in canvas units: 11 points on a phone
    Align align = Align::TopLeft;
    bool wrap = true;
    TextOverflow overflow = TextOverflow::Overflow;
    bool bold = false, italic = false, richText = true;
    bool capitals = false;                                // shows it in upper case
    float lineSpacing = 1;
    Ref<TextGradient> gradient;
    int maxVisibleCharacters = -1;                        // counts the characters without tags; -1 shows all

    const std::string& Shown() const { return text.empty() && !key.empty() ? _translation.Of(key) : text; }   // with its tags
    const TextLayout& Layout() const;                     // the layout of what is shown now
    int ParsedLength() const { return Layout().Length(); }

    void Build(FlatMesh& mesh, const PixelGrid& grid) override;
    Vec2 PreferredSize(float width) const override;
    void Describe(Fields& f);
private:
    TextStyle Style() const;
    mutable TextLayout _layout, _measure;
    Translation _translation;
    SharpSize _sharp;
};

// For a label that its template may leave out. Writing the same text again costs nothing.
inline void SetText(const Ref<Text>& label, std::string_view text) { if (label) label->text = text; }
