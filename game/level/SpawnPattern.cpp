#include "game/level/SpawnPattern.h"
#include "engine/base/random.h"
#include <optional>

namespace {
// A dot font: seven rows of five columns for each character, top row first.
constexpr int GlyphRows = 7, GlyphCols = 5;
struct Glyph { char character; const char* rows; };
constexpr Glyph Font5x7[] = {
    {'A', "01110,10001,10001,11111,10001,10001,10001"}, {'B', "11110,10001,10001,11110,10001,10001,11110"},
    {'C', "01111,10000,10000,10000,10000,10000,01111"}, {'D', "11110,10001,10001,10001,10001,10001,11110"},
    {'E', "11111,10000,10000,11110,10000,10000,11111"}, {'F', "11111,10000,10000,11110,10000,10000,10000"},
    {'G', "01110,10001,10000,10111,10001,10001,01110"}, {'H', "10001,10001,10001,11111,10001,10001,10001"},
    {'I', "11111,00100,00100,00100,00100,00100,11111"}, {'J', "00001,00001,00001,00001,10001,10001,01110"},
    {'K', "10001,10010,10100,11000,10100,10010,10001"}, {'L', "10000,10000,10000,10000,10000,10000,11111"},
    {'M', "10001,11011,10101,10001,10001,10001,10001"}, {'N', "10001,11001,10101,10011,10001,10001,10001"},
    {'O', "01110,10001,10001,10001,10001,10001,01110"}, {'P', "11110,10001,10001,11110,10000,10000,10000"},
    {'Q', "01110,10001,10001,10001,10101,10010,01101"}, {'R', "11110,10001,10001,11110,10100,10010,10001"},
    {'S', "01111,10000,10000,01110,00001,00001,11110"}, {'T', "11111,00100,00100,00100,00100,00100,00100"},
    {'U', "10001,10001,10001,10001,10001,10001,01110"}, {'V', "10001,10001,10001,10001,01010,01010,00100"},
    {'W', "10001,10001,10001,10101,10101,11011,10001"}, {'X', "10001,10001,01010,00100,01010,10001,10001"},
    {'Y', "10001,10001,01010,00100,00100,00100,00100"}, {'Z', "11111,00001,00010,00100,01000,10000,11111"},
    {'0', "01110,10001,10011,10101,11001,10001,01110"}, {'1', "00100,01100,10100,00100,00100,00100,11111"},
    {'2', "01110,10001,00001,00110,01000,10000,11111"}, {'3', "11110,00001,00001,01110,00001,00001,11110"},
    {'4', "00010,00110,01010,10010,11111,00010,00010"}, {'5', "11111,10000,11110,00001,00001,00001,11110"},
    {'6', "01111,10000,11110,10001,10001,10001,01110"}, {'7', "11111,00001,00010,00100,01000,01000,01000"},
    {'8', "01110,10001,10001,01110,10001,10001,01110"}, {'9', "01110,10001,10001,01111,00001,00001,11110"},
    {'!', "00100,00100,00100,00100,00100,00000,00100"}, {'?', "01110,10001,00010,00100,00100,00000,00100"},
    {'.', "00000,00000,00000,00000,00000,00000,00100"}, {'-', "00000,00000,00000,11111,00000,00000,00000"},
    {'+', "00000,00100,00100,11111,00100,00100,00000"}, {':', "00000,00100,00000,00000,00000,00100,00000"},
    {'&', "00100,00110,00101,00100,01100,11100,11000"},     // a musical note
};

const char* FindGlyph(char c) {
    if (c >= 'a' && c <= 'z') c = char(c - 'a' + 'A');
    for (auto& glyph : Font5x7) if (glyph.character == c) return glyph.rows;
    return nullptr;
}

// Each shape adds its points around the origin of its own plane.
struct Shape {
    const SpawnPattern& p;
    std::vector<Vec3>& out;

    void Add(float x, float y) { out.push_back({x, y}); }
    void Polar(float angle, float distance) { Add(std::cos(angle) * distance, std::sin(angle) * distance); }
    float Step(float span) const { return p.count > 1 ? span / float(p.count - 1) : 0; }

    template <class Height> void AlongX(Height height) {
        float step = Step(2 * p.radius);
        for (int i = 0; i < p.count; i++) { float x = step * float(i) - p.radius; Add(x, height(x, i)); }
    }
    void Line() { AlongX([](float, int) { return 0.f; }); }
    void Wave() { AlongX([&](float x, int) { return p.waveAmplitude * std::sin(x * p.waveFrequency); }); }
    void ZigZag() { AlongX([&](float, int i) { return i % 2 ? -p.waveAmplitude : p.waveAmplitude; }); }

    void Circle() { for (int i = 0; i < p.count; i++) Polar(2 * Pi / float(p.count) * float(i), p.radius); }

    void Arc() {
        float arc = p.arcAngle * DegToRad, step = Step(arc);
        for (int i = 0; i < p.count; i++) Polar(Pi / 2 - arc / 2 + step * float(i), p.radius);
    }

    void Grid() {
        for (int r = 0; r < p.gridRows; r++)
            for (int c = 0; c < p.gridCols; c++)
                Add((float(c) - float(p.gridCols - 1) * 0.5f) * p.gridSpacing, (float(r) - float(p.gridRows - 1) * 0.5f) * p.gridSpacing);
    }

    void Spiral() {
        for (int i = 0; i < p.count; i++) { float t = float(i) / float(p.count); Polar(p.spiralTurns * 2 * Pi * t, t * p.radius); }
    }

    void Arrow() {                                        // points up from the origin
        int rows = std::max(1, p.arrowResolution);
        float shaft = std::max(0.f, p.arrowLength - p.arrowHeadLength);
        for (int i = 0; i <= rows; i++) {
            float y = shaft * float(i) / float(rows);
            Add(-p.arrowThickness / 2, y);
            Add(p.arrowThickness / 2, y);
        }
        for (int i = 0; i <= rows; i++) {
            float t = float(i) / float(rows), half = p.arrowHeadWidth / 2 * (1 - t), y = shaft + t * p.arrowHeadLength;
            Add(-half, y);
            Add(half, y);
        }
    }

    void Text() {                                         // the first letter's middle dot lies on the origin
        float dot = std::max(0.01f, p.textPixelSize), x = 0, y = 0;
        for (char c : p.text) {
            if (c == '\n') { x = 0; y -= GlyphRows * dot + p.textLineSpacing; continue; }
            if ((c & 0xC0) == 0x80) continue;             // continuation byte of a UTF-8 character
            if (const char* rows = FindGlyph(c))
                for (int r = 0; r < GlyphRows; r++)
                    for (int col = 0; col < GlyphCols; col++)
                        if (rows[r * (GlyphCols + 1) + col] == '1') Add(x + dot * float(col - 2), y + dot * float(3 - r));
            x += GlyphCols * dot + p.textCharSpacing;
        }
    }

    void Cross() {
        int arm = std::max(1, p.count / 4);
        float step = p.radius / float(arm), half = p.crossThickness / 2;
        for (int k = -arm; k <= arm; k++) Add(step * float(k), 0);
        for (int k = -arm; k <= arm; k++) if (k) Add(0, step * float(k));
        if (half <= 0) return;
        for (int k = -arm; k <= arm; k++) {
            float at = step * float(k);
            Add(at, half);
            Add(at, -half);
            if (k) { Add(half, at); Add(-half, at); }
        }
    }

    void Diamond() {
        int side = std::max(2, p.count / 4);
        const Vec2 corners[] = {{0, p.radius}, {p.radius, 0}, {0, -p.radius}, {-p.radius, 0}};
        for (int e = 0; e < 4; e++)
            for (int i = 0; i < side; i++) out.push_back(Lerp(corners[e], corners[(e + 1) % 4], float(i) / float(side)));
    }

    void Heart() {
        int points = std::max(10, 2 * p.arrowResolution);
        for (int i = 0; i < points; i++) {
            float t = 2 * Pi * float(i) / float(points), s = std::sin(t);
            Add(p.radius * s * s * s, p.radius / 16 * (13 * std::cos(t) - 5 * std::cos(2 * t) - 2 * std::cos(3 * t) - std::cos(4 * t)));
        }
    }

    void Random(SeededRandom& random) {
        for (int i = 0; i < p.count; i++) { float angle = 2 * Pi * float(random.Next()); Polar(angle, p.radius * float(random.Next())); }
    }
};
}

void SpawnPattern::GetPatternPositions(Vec3 base, const Quat& parentRotation, std::vector<Vec3>& into) const {
    using enum SpawnPatternType;
    std::optional<SeededRandom> random;
    if (patternType == Random || randomOffset > 0) random.emplace(randomSeed ? randomSeed : Random::NewSeed());

    size_t first = into.size();
    Shape shape{*this, into};
    switch (patternType) {
        case Line: shape.Line(); break;
        case Circle: shape.Circle(); break;
        case Arc: shape.Arc(); break;
        case Grid: shape.Grid(); break;
        case Spiral: shape.Spiral(); break;
        case Arrow: shape.Arrow(); break;
        case Text: shape.Text(); break;
        case Wave: shape.Wave(); break;
        case Cross: shape.Cross(); break;
        case Diamond: shape.Diamond(); break;
        case Heart: shape.Heart(); break;
        case ZigZag: shape.ZigZag(); break;
        case Random: shape.Random(*random); break;
        default: shape.Add(0, 0);
    }
    Quat turn = parentRotation * Quat::Angle(rotation);
    for (size_t i = first; i < into.size(); i++) into[i] = base + turn * into[i];
    if (randomOffset <= 0) return;
    for (size_t i = first; i < into.size(); i++) {
        float x = float(random->Next()), y = float(random->Next());
        into[i] += Vec3{(2 * x - 1) * randomOffset, (2 * y - 1) * randomOffset};
    }
}

int SpawnPattern::EstimatedPointCount() const {
    constexpr int DotsPerLetter = 15;
    switch (patternType) {
        case SpawnPatternType::Single: return 1;
        case SpawnPatternType::Grid: return gridRows * gridCols;
        case SpawnPatternType::Arrow: return arrowResolution * 4 + 4;
        case SpawnPatternType::Text: return int(text.size()) * DotsPerLetter;
        case SpawnPatternType::Cross: return crossThickness > 0 ? count * 3 : count;
        case SpawnPatternType::Heart: return arrowResolution * 2;
        default: return count;
    }
}

void SpawnPattern::Describe(Fields& f) {
    FIELDS(patternType, count, radius, arcAngle, gridRows, gridCols, gridSpacing, spiralTurns, rotation, randomOffset, randomSeed, arrowLength,
           arrowHeadLength, arrowThickness, arrowHeadWidth, arrowResolution, text, textPixelSize, textCharSpacing, textLineSpacing, waveAmplitude,
           waveFrequency, crossThickness);
}
