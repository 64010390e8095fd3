#include "game/decorations/TextBillboardDecoration.h"

namespace {
constexpr float Smallest = 0.01f, SmallestLetters = 0.1f;
constexpr Vec2 TextShare{0.8f, 0.64f};                    // the part of the frame that the text may fill

Vec2 WorldToLocal(Vec2 size, const GameObject& object) {
    Vec3 scale = object.WorldScale();
    auto divide = [](float length, float by) { return Approximately(by, 0) ? length : length / std::abs(by); };
    return {divide(size.x, scale.x), divide(size.y, scale.y)};
}
}

void TextBillboardDecoration::Apply() {
    Vec2 fitted{std::max(size.x, Smallest), std::max(size.y, Smallest)};
    if (textObject) {
        textObject->key = content;
        textObject->color = color;
        textObject->align = Align::Center;
        textObject->wrap = textObject->autoSize = true;
        textObject->overflow = TextOverflow::Truncate;
        textObject->area = WorldToLocal({TextShare.x * fitted.x, TextShare.y * fitted.y}, *textObject->gameObject);
        textObject->size = textObject->area.y;
        textObject->minSize = std::min(SmallestLetters, textObject->size);
    }
    auto frame = frameObject ? frameObject->GetComponent<SpriteRenderer>() : GetComponent<SpriteRenderer>();
    if (!frame) return;
    frame->color = color;
    if (frame->drawMode == SpriteDrawMode::Simple) frame->drawMode = SpriteDrawMode::Sliced;
    frame->size = WorldToLocal(fitted, *frame->gameObject);
}

void TextBillboardDecoration::SetContent(std::string text) { content = std::move(text); Apply(); }
void TextBillboardDecoration::SetColor(Color c) { color = c; Apply(); }
void TextBillboardDecoration::SetSize(Vec2 s) { size = {std::max(s.x, Smallest), std::max(s.y, Smallest)}; Apply(); }

COMPONENT(DecorationItem)
COMPONENT(TextBillboardDecoration)
void TextBillboardDecoration::Describe(Fields& f) { FIELDS(frameObject, textObject, content, color, size); }
