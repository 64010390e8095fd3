// Particle systems: many short-lived sprites. A running system doesn't allocate memory.
#pragma once
#include "engine/base/curve.h"
#include "engine/draw/sprite.h"

// A number, or a random one between two: authored as 2 or [1 3].
struct Spread {
    float min = 0, max = 0;
    Spread() = default;
    Spread(float v) : min(v), max(v) {}
    Spread(float min, float max) : min(min), max(max) {}
    float Draw() const;
    bool operator==(const Spread&) const = default;
};
const Kind* KindOf(Is<Spread>);

ENUM(EmitterShape, Point, Circle, Cone, Box, Edge);
struct ParticleBurst { float time = 0; int count = 10; void Describe(Fields& f); };

class ParticleSystem final : public Renderer {
public:
    // ---- when ----
    float duration = 5;
    bool loop = true, playOnStart = true;
    bool unscaledTime = false;                            // also runs while the game is paused
    Spread startDelay;
    float rate = 10;                                      // particles a second
    std::vector<ParticleBurst> bursts;
    int maxParticles = 500;
    bool emission = true;

    // ---- emitter ----
    EmitterShape shape = EmitterShape::Cone;
    Vec2 shapeSize{1, 1};                                 // Box: width and height; Circle, Cone: x is the radius; Edge: x is the length
    float angle = 25;                                     // Cone: half its opening, in degrees around the object's up
    bool worldSpace = false;                              // particles don't move with the object
    static inline Vec3 worldMotion;                       // units a second that move all world space particles, as the world scrolls past

    // ---- each particle ----
    Ref<Sprite> sprite;                                   // null: a soft dot
    Spread lifetime = 1, speed = 3, startSize = 0.2f, rotation, spin;   // seconds, units a second, units, degrees, degrees a second
    Color startColor;
    Gradient startColors;                                 // each particle gets a random one of these, multiplied with startColor
    Vec3 velocity;                                        // added to all particles
    Vec2 drift;                                           // each particle also gets a random velocity between -drift and drift
    float gravity = 0, drag = 0;
    float noise = 0, noiseFrequency = 0.5f;
    float stretch = 0;                                    // lengthens a particle by the distance that it flies in this many seconds

    // ---- over the life of a particle, from 0 to 1 ----
    Gradient colorOverLife;
    Curve sizeOverLife;

    void Play(bool withChildren = true);                  // from the beginning; no effect if it is playing
    void Stop(bool withChildren = true);                  // stops emitting; existing particles stay until their end
    void Clear(bool withChildren = true);
    bool IsPlaying(bool withChildren = true) const;       // still emitting, or has particles
    void Emit(int count);
    int ParticleCount() const { return int(_particles.size()); }
    void Simulate(float seconds);

    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;
    Bounds WorldBounds() const override;
    void Draw(DrawList& list, DrawCall call, const Camera& camera) override;
    bool onCanvas = false;                                // set by its canvas, which draws it with Build instead of a camera
    void Build(FlatMesh& mesh) const;                     // adds its particles in the object's space
    void Describe(Fields& f);
private:
    struct Particle { Vec3 position, velocity; float age, lifetime, size, rotation, spin; Color color; };
    bool HasRoom() const { return int(_particles.size()) < maxParticles; }
    void Born(float age);
    void Move(float seconds);
    const Sprite& Look() const;
    void AddTo(DrawVertex* quads, const Affine& place) const;
    std::vector<Particle> _particles;
    Bounds _bounds;                                       // these surround all particles, in the same space as their positions
    bool _emitting = false;
    float _time = 0, _delay = 0, _owed = 0;               // _time: since the start of the loop. _owed: the part of the next particle that is due already
};
