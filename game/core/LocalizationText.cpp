#include "game/core/LocalizationText.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "engine/ui/text.h"
#include "game/core/LocalizationManager.h"

static constexpr double Patience = 2;                     // seconds that it waits for a manager

COMPONENT(LocalizationText)
void LocalizationText::Describe(Fields& f) { FIELDS(key, usePlural, pluralCount, tmpText); }

void LocalizationText::Awake() { if (!tmpText) tmpText = GetComponent<Text>(); }

void LocalizationText::OnEnable() {
    lastAppliedValue.reset();                             // a pool has put back the words of the template
    if (!TrySubscribe()) StartRoutine(WaitForManager());
    Refresh();
}
void LocalizationText::OnDisable() { _heard.Clear(); }

bool LocalizationText::TrySubscribe() {
    auto texts = LocalizationManager::Instance;
    if (!texts) return false;
    _heard.Clear();
    _heard.Add(texts->OnLanguageChanged, this, &LocalizationText::Refresh);
    return true;
}

Routine LocalizationText::WaitForManager() {
    for (double end = Time::unscaledTime + Patience; Time::unscaledTime < end;) {
        co_await NextFrame();
        if (!Enabled() || !TrySubscribe()) continue;
        Refresh();
        co_return;
    }
}

void LocalizationText::SetKey(const std::string& newKey, bool refreshNow) {
    key = newKey;
    lastAppliedValue.reset();
    if (refreshNow) Refresh();
}
void LocalizationText::SetFormat(std::function<std::string(const std::string& text)> format) {
    _format = std::move(format);
    lastAppliedValue.reset();
    Refresh();
}
void LocalizationText::SetPluralCount(int count) {
    pluralCount = count;
    usePlural = true;
    lastAppliedValue.reset();
    Refresh();
}

void LocalizationText::Refresh() {
    if (!tmpText) tmpText = GetComponent<Text>();
    if (key.empty()) return;
    std::string text;
    if (auto texts = LocalizationManager::Instance) {
        if (usePlural) text = texts->GetPlural(key, pluralCount);
        else text = _format ? _format(texts->Get(key)) : texts->Get(key);
    }
    if (text.empty()) text = key;
    if (text == lastAppliedValue) return;
    lastAppliedValue = text;
    SetText(tmpText, text);
}
