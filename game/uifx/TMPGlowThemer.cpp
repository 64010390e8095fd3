#include "game/uifx/TMPGlowThemer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "game/uifx/Tint.h"

COMPONENT(TMPGlowThemer)
void TMPGlowThemer::Describe(Fields& f) {
    FIELDS(mainText, glowText, autoCreateGlowText, syncGlowText, glowAlpha, glowScale, glowOffset, copyMainMaterial, glowObjectName);
}

void TMPGlowThemer::OnEnable() {
    EnsureGlowText();
    if (glowText) glowText->gameObject->SetActive(true);
    Follow();
}

void TMPGlowThemer::OnDisable() { if (glowText) glowText->gameObject->SetActive(false); }

void TMPGlowThemer::EnsureGlowText() {
    if (!mainText) mainText = GetComponent<Text>();
    if (glowText || !autoCreateGlowText || !mainText) return;
    GameObject* label = mainText->gameObject;
    auto* glow = new GameObject(glowObjectName, label->Parent());
    glow->SetSiblingIndex(label->SiblingIndex());         // drawn just before the text
    glow->AddComponent<LayoutElement>()->ignoreLayout = true;
    glowText = glow->AddComponent<Text>();
    CopyRecord(glowText.get(), mainText.get(), TypeInfoOf<Text>());
    glowText->raycastTarget = false;
    glowText->color.a *= glowAlpha;
    if (!copyMainMaterial) glowText->material = nullptr;
}

void TMPGlowThemer::Follow() {
    if (!mainText || !glowText) return;
    if (syncGlowText) {
        glowText->text = mainText->text;
        glowText->key = mainText->key;
        glowText->maxVisibleCharacters = mainText->maxVisibleCharacters;
    }
    const RectTransform& from = *mainText->Transform();
    RectTransform& to = *glowText->Transform();
    if (!(to.AnchorMin() == from.AnchorMin() && to.AnchorMax() == from.AnchorMax())) to.SetAnchors(from.AnchorMin(), from.AnchorMax());
    if (!(to.Pivot() == from.Pivot())) to.SetPivot(from.Pivot());
    if (!(to.SizeDelta() == from.SizeDelta())) to.SetSizeDelta(from.SizeDelta());
    to.SetAnchoredPosition(from.AnchoredPosition() + glowOffset);
    to.gameObject->SetLocalRotation(from.gameObject->LocalRotation());
    to.gameObject->SetLocalScale(from.gameObject->LocalScale() * glowScale);
    // The text's own group fades only the text, as the glow lies beside it.
    if (auto group = mainText->GetComponent<CanvasGroup>()) glowText->gameObject->GetOrAddComponent<CanvasGroup>()->alpha = group->alpha;
}

void TMPGlowThemer::Apply(Color textColor, Color glowColor) {
    EnsureGlowText();
    Tint(mainText, textColor);
    if (!glowText) return;
    glowText->color = glowColor.WithAlpha(glowColor.a * glowAlpha);
    Follow();
}
