#include "engine/ui/check.h"
#include "engine/base/format.h"
#include "engine/platform/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include <algorithm>
#include <cmath>

namespace {
constexpr float Slack = 2;                                // pixels
constexpr float Covering = 0.7f;                          // opacity that hides what is behind
constexpr float Opaque = 0.99f;
constexpr float Visible = 0.05f;                          // opacity: fainter objects are fading in or out
constexpr float Settled = 0.95f;                          // opacity of a group: a fainter one is fading, and may overlap others
constexpr float SmallestLetters = 11;                     // points: smaller ones can't be read on a phone
constexpr float SmallestTouch = 44;                       // points: a finger misses smaller areas
constexpr float Readable = 0.75f;                         // opacity: fainter texts are decoration
constexpr float Precision = 0.05f;                        // points

std::string PathOf(const GameObject* o) {
    std::string path = o->name;
    while ((o = o->Parent())) path = o->name + "/" + path;
    return path;
}

Rect Shrunk(const Rect& r, float by) { return {r.x + by, r.y + by, r.width - 2 * by, r.height - 2 * by}; }
bool Holds(const Rect& outer, const Rect& r) {
    Rect room = Shrunk(outer, -Slack);
    return r.x >= room.x && r.y >= room.y && r.Right() <= room.Right() && r.Top() <= room.Top();
}

// PAUSE_RESUME and the like: no text for players looks like that.
bool LooksLikeKey(const std::string& s) {
    bool line = false;
    for (char c : s) {
        if (c == '_') line = true;
        else if ((c < 'A' || c > 'Z') && (c < '0' || c > '9')) return false;
    }
    return line && s.front() != '_' && s.back() != '_';
}

// How wide or high the area is in which a finger touches the button, in pixels, as far as it matters. It may be larger than what is
// drawn, and what lies over it takes some away.
float TouchLength(const Button& button, Vec2 middle, Vec2 direction) {
    auto reach = [&](float sign) {
        float inside = 0, outside = SmallestTouch * Screen::PixelsPerPoint();
        while (outside - inside > Precision) {
            float at = (inside + outside) / 2;
            Graphic* hit = Pointers::Raycast(middle + direction * (sign * at));
            (hit && hit->GetComponentInParent<Button>() == &button ? inside : outside) = at;
        }
        return outside;
    };
    return reach(-1) + reach(1);
}

class Checker final : public CanvasWalk {
public:
    struct Seen {
        GameObject* object;
        Rect area;
        std::string text;
        bool settled;
        std::vector<Rect> covers = {};                    // areas that hide a part of the text
    };
    std::vector<std::string> faults;
    std::vector<Seen> buttons, texts;                     // only those that nothing covers
private:
    void Forget() {                                       // a screen that hides all others
        faults.clear();
        buttons.clear();
        texts.clear();
    }
    void Visit(const RectTransform& rect, Graphic& graphic, const State& state) override {
        float opacity = state.alpha * graphic.tint.a * graphic.color.a;
        auto* text = dynamic_cast<Text*>(&graphic);
        auto button = graphic.GetComponent<Button>();
        Rect area = rect.ScreenArea(rect.LocalRect());
        if (!text && opacity > Covering) {
            std::erase_if(texts, [&](auto& t) { return area.Contains(t.area.Center()); });
            for (auto& t : texts) if (area.Overlaps(t.area)) t.covers.push_back(area);
        }
        if (!text && opacity > Opaque && Holds(area, {0, 0, float(Screen::width), float(Screen::height)})) Forget();
        auto report = [&](const std::string& what) { faults.push_back(PathOf(rect.gameObject) + ": " + what); };
        if (!text && opacity > Covering && !state.blocksRaycasts)   // a message, for example: touches go through it to what can't be seen
            for (auto& b : buttons) if (Shrunk(area, Slack).Overlaps(Shrunk(b.area, Slack))) report("it hides the button " + PathOf(b.object));
        if (!text && !button) return;
        bool scrolled = state.clip && !Holds(*state.clip, area);
        // What lies in a row that goes on to the edge of the screen can be scrolled out of there.
        auto leavesSafePart = [&](const Rect& r) { return !Holds(Screen::safeArea, r) && (!state.clip || Holds(Screen::safeArea, *state.clip)); };
        // What stands back, such as a card beside the chosen one, is measured in the size that it has in front.
        const float unit = rect.GetCanvas()->ScaleFactor(), scale = area.width / std::max(rect.Width(), 1.f), front = std::max(1.f, unit / scale);
        auto points = [&](float pixels) { return pixels * front / Screen::PixelsPerPoint(); };

        if (text && opacity > Visible && !text->Shown().empty()) {
            std::string shown = text->Layout().Plain();
            if (text->Layout().CutOff()) report("the text '" + shown + "' doesn't fit");
            if (LooksLikeKey(shown)) report("'" + shown + "' is a key without a text");
            // Only the letters count, not the empty room around them.
            Vec2 size = text->Layout().Size() * scale, room{area.width, area.height}, share = PointOf(text->align);
            Rect written{area.x + (room.x - size.x) * share.x, area.y + (room.y - size.y) * share.y, size.x, size.y};
            if (!scrolled) texts.push_back({rect.gameObject, written, shown, state.alpha > Settled});
            if (!scrolled && leavesSafePart(written)) report("the text '" + shown + "' leaves the safe part of the screen");
            const float letters = points(text->Layout().SmallestSize() * scale);
            if (opacity > Readable && letters < SmallestLetters - Precision) report(Format("the text '{0}' has only {1:F1} points", shown, letters));
        }
        if (!button || state.alpha <= Visible || scrolled || !button->Enabled()) return;
        if (Holds(area, Screen::safeArea)) return;        // it takes taps anywhere on the screen
        if (leavesSafePart(area)) report("the button leaves the safe part of the screen");
        Graphic* top = Pointers::Raycast(area.Center());
        if (!top || !top->gameObject->IsChildOf(rect.gameObject)) return;   // covered ones can't be confused
        buttons.push_back({rect.gameObject, area, {}, state.alpha > Settled});
        const float touch = points(std::min(TouchLength(*button, area.Center(), {1, 0}), TouchLength(*button, area.Center(), {0, 1})));
        if (touch < SmallestTouch - Precision) report(Format("a finger has only {0:F1} points to touch the button", touch));
    }
};
}

std::vector<std::string> FindLayoutFaults() {
    Checker checker;
    for (Canvas* c : Canvas::All()) if (c->mode != CanvasMode::World) checker.Run(c->gameObject);
    auto overlaps = [&](const std::vector<Checker::Seen>& all, const char* what) {
        for (size_t i = 0; i < all.size(); i++) for (size_t j = 0; j < i; j++) {
            const auto &a = all[i], &b = all[j];
            if (!a.settled || !b.settled || a.object->IsChildOf(b.object) || !Shrunk(a.area, Slack).Overlaps(Shrunk(b.area, Slack))) continue;
            if (!a.text.empty() && a.text == b.text) continue;   // a glow behind its own text
            if (std::ranges::any_of(b.covers, [&](auto& cover) { return Holds(cover, a.area); })) continue;   // a panel between them
            checker.faults.push_back(PathOf(a.object) + ": the " + what + " overlaps " + PathOf(b.object));
        }
    };
    overlaps(checker.buttons, "button");
    overlaps(checker.texts, "text");
    return checker.faults;
}
