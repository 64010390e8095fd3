#include "engine/draw/particles.h"
#include "engine/base/random.h"
#include "engine/base/time.h"

COMPONENT(ParticleSystem)
void ParticleBurst::Describe(Fields& f) { FIELDS(time, count); }
void ParticleSystem::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(duration, loop, playOnStart, unscaledTime, startDelay, rate, bursts, maxParticles, emission, shape, shapeSize, angle, worldSpace,
           sprite, lifetime, speed, startSize, rotation, spin, startColor, startColors, velocity, drift, gravity, drag, noise, noiseFrequency, stretch,
           colorOverLife, sizeOverLife);
    f["maxParticles"].Range(0, 10000);
    f["rate"].Range(0, 1e6f);
    f["duration"].Range(0.01f, 3600);
}

float Spread::Draw() const { return min == max ? min : Random::Range(min, max); }

const Kind* KindOf(Is<Spread>) {
    static const Kind k = CustomKind<Spread>("a number, or two to choose between: 2 or [1 3]",
        [](Spread& s, const Data& d) {
            if (d.kind == Data::List) return d.Numbers({&s.min, 2}, 2);
            if (!d.Number(s.min)) return false;
            s.max = s.min;
            return true;
        },
        [](const Spread& s) { return std::to_string(s.min) + " to " + std::to_string(s.max); });
    return &k;
}

// ---- playing ----

template <class Do> static void EachBelow(const ParticleSystem* top, Do act) {
    for (GameObject* child : top->gameObject->Children()) if (ParticleSystem* p = child->GetComponent<ParticleSystem>()) act(p);
}

void ParticleSystem::OnEnable() {
    _particles.reserve(size_t(maxParticles));
    if (playOnStart) Play(false);
}
void ParticleSystem::OnDisable() {
    Stop(false);
    Clear(false);
}

void ParticleSystem::Play(bool withChildren) {
    if (!_emitting) {
        _emitting = true;
        _time = _owed = 0;
        _delay = startDelay.Draw();
    }
    if (withChildren) EachBelow(this, [](auto* p) { p->Play(); });
}
void ParticleSystem::Stop(bool withChildren) {
    _emitting = false;
    if (withChildren) EachBelow(this, [](auto* p) { p->Stop(); });
}
void ParticleSystem::Clear(bool withChildren) {
    _particles.clear();
    _bounds = {};
    if (withChildren) EachBelow(this, [](auto* p) { p->Clear(); });
}
bool ParticleSystem::IsPlaying(bool withChildren) const {
    if (_emitting || !_particles.empty()) return true;
    bool below = false;
    if (withChildren) EachBelow(this, [&](auto* p) { below |= p->IsPlaying(); });
    return below;
}

// ---- simulation ----

void ParticleSystem::Emit(int count) { for (int i = 0; i < count && HasRoom(); i++) Born(0); }

void ParticleSystem::Born(float age) {
    Vec3 at, way{0, 1, 0};
    switch (shape) {
    case EmitterShape::Point: {
        float a = Random::Range(0.f, 2 * Pi);
        way = {std::cos(a), std::sin(a), 0};
        break;
    }
    case EmitterShape::Circle: {
        float a = Random::Range(0.f, 2 * Pi);
        way = {std::cos(a), std::sin(a), 0};
        at = way * (shapeSize.x * std::sqrt(Random::Value()));
        break;
    }
    case EmitterShape::Cone: {
        float side = Random::Range(-1.f, 1.f), a = side * angle * DegToRad;
        way = {std::sin(a), std::cos(a), 0};
        at = {side * shapeSize.x, 0, 0};
        break;
    }
    case EmitterShape::Box: at = {Random::Range(-0.5f, 0.5f) * shapeSize.x, Random::Range(-0.5f, 0.5f) * shapeSize.y, 0}; break;
    case EmitterShape::Edge: at = {Random::Range(-0.5f, 0.5f) * shapeSize.x, 0, 0}; break;
    }
    float size = startSize.Draw(), turn = rotation.Draw();
    Vec3 carried;
    if (worldSpace) {                                     // the object's scale also applies to size and speed
        const Affine& world = gameObject->World();
        at = world.Point(at);
        way = world.Direction(way);
        size *= Length(world.Direction({0, 1, 0}));
        turn += gameObject->Rotation().AngleZ();
        if (!onCanvas) carried = worldMotion;
    }
    Color color = startColors.Empty() ? startColor : startColors.Evaluate(Random::Value()) * startColor;
    Vec3 start = way * speed.Draw() + velocity;
    if (!(drift == Vec2())) start += Vec3{Random::Range(-drift.x, drift.x), Random::Range(-drift.y, drift.y), 0};
    _particles.push_back({at + (start + carried) * age, start, age, std::max(0.001f, lifetime.Draw()), size, turn, spin.Draw(), color});
}

void ParticleSystem::Move(float seconds) {
    float slow = std::max(0.f, 1 - drag * seconds);
    Vec3 carried = worldSpace && !onCanvas ? worldMotion * seconds : Vec3();
    size_t kept = 0;
    for (Particle& p : _particles) {
        p.age += seconds;
        if (p.age >= p.lifetime) continue;
        p.velocity.y -= gravity * seconds;
        p.velocity *= slow;
        if (noise) {
            float x = p.position.x * noiseFrequency, y = p.position.y * noiseFrequency, own = p.lifetime * 17;   // an offset, so that each moves differently
            p.velocity += Vec3{Noise(x + own, y + p.age) - 0.5f, Noise(y - own, x + p.age) - 0.5f, 0} * (2 * noise * seconds);
        }
        p.position += p.velocity * seconds + carried;
        p.rotation += p.spin * seconds;
        _particles[kept++] = p;
    }
    _particles.resize(kept);
}

void ParticleSystem::Simulate(float seconds) {
    if (seconds <= 0) return;
    Move(seconds);
    if (_emitting && _delay > 0) {
        float wait = std::min(_delay, seconds);
        _delay -= wait;
        seconds -= wait;
    }
    while (_emitting && seconds > 0) {                    // a step may go beyond the end of a loop
        float round = std::max(duration, 0.01f), step = std::min(seconds, round - _time), end = _time + step;
        bool last = end >= round;
        if (emission) {
            for (auto& b : bursts) if (b.time >= _time && (b.time < end || (last && b.time <= round))) Emit(b.count);
            _owed += rate * step;
            for (; _owed >= 1 && HasRoom(); _owed--) Born(std::min(step, (_owed - 1) / rate));
            _owed -= std::floor(_owed);                   // those beyond maxParticles are dropped
        }
        _time = end;
        seconds -= step;
        if (last) { _time = 0; if (!loop) _emitting = false; }
    }
    _bounds = {};
    for (const Particle& p : _particles) {
        float reach = p.size * (1 + std::abs(stretch) * Length(p.velocity));
        _bounds.Add(p.position - Vec3{reach, reach, 0});
        _bounds.Add(p.position + Vec3{reach, reach, 0});
    }
}

void ParticleSystem::LateUpdate() { Simulate(unscaledTime ? Time::unscaledDeltaTime : Time::deltaTime); }

// ---- drawing ----

Bounds ParticleSystem::WorldBounds() const { return worldSpace ? _bounds : gameObject->World().Around(_bounds); }

const Sprite& ParticleSystem::Look() const {
    static const Ref<Sprite> dot = Assets::Find<Sprite>("soft-dot");
    return sprite ? *sprite : *dot;
}

void ParticleSystem::Draw(DrawList& list, DrawCall call, const Camera&) {
    if (_particles.empty() || onCanvas) return;
    call.texture = Look().texture.get();
    call.region = Look().uv;
    AddTo(list.AddQuads(call, int(_particles.size())), worldSpace ? Affine() : gameObject->World());
}

void ParticleSystem::Build(FlatMesh& mesh) const {
    if (_particles.empty()) return;
    AddTo(mesh.AddQuads(Look().texture.get(), int(_particles.size()), Look().uv), worldSpace ? gameObject->World().Inverse() : Affine());
}

void ParticleSystem::AddTo(DrawVertex* v, const Affine& place) const {
    const Sprite& s = Look();
    float longest = std::max({s.size.x, s.size.y, 1.f});  // the size of a particle is its longer side
    Vec2 half{s.drawn.width / longest / 2, s.drawn.height / longest / 2};
    for (const Particle& p : _particles) {
        float t = p.age / p.lifetime, size = p.size * (sizeOverLife.Empty() ? 1 : sizeOverLife.Evaluate(t));
        Color color = colorOverLife.Empty() ? p.color : colorOverLife.Evaluate(t) * p.color;
        Vec3 x, y;
        if (stretch != 0 && Length(p.velocity) > 0.001f) {
            Vec3 way = Normalized(p.velocity);
            x = way * (half.x * size + Length(p.velocity) * stretch / 2);
            y = Vec3{-way.y, way.x, 0} * (half.y * size);
        } else {
            float a = p.rotation * DegToRad, c = std::cos(a) * size, n = std::sin(a) * size;
            x = {c * half.x, n * half.x, 0};
            y = {-n * half.y, c * half.y, 0};
        }
        *v++ = {place.Point(p.position - x - y), {s.uv.x, s.uv.y}, {0, 0}, color};
        *v++ = {place.Point(p.position + x - y), {s.uv.Right(), s.uv.y}, {1, 0}, color};
        *v++ = {place.Point(p.position + x + y), {s.uv.Right(), s.uv.Top()}, {1, 1}, color};
        *v++ = {place.Point(p.position - x + y), {s.uv.x, s.uv.Top()}, {0, 1}, color};
    }
}
