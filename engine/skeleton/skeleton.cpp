#include "engine/skeleton/skeleton.h"
#include "engine/draw/flat.h"

namespace {
constexpr int BendParts = 16, BendRows = 3;               // a picture that bends with its bones is divided into so many parts along them, and rows across them

BoneFrame Make(const BoneFrame* parent, Vec2 at, float angle, Vec2 scale) {
    float c = std::cos(angle * DegToRad), s = std::sin(angle * DegToRad);
    BoneFrame own{{c * scale.x, s * scale.x, -s * scale.y, c * scale.y}, at};
    if (!parent) return own;
    const float* p = parent->m;
    auto turn = [&](float x, float y) { return Vec2{p[0] * x + p[2] * y, p[1] * x + p[3] * y}; };
    Vec2 x = turn(own.m[0], own.m[1]), y = turn(own.m[2], own.m[3]);
    return {{x.x, x.y, y.x, y.y}, parent->at + turn(at.x, at.y)};
}
Vec2 Back(const float (&m)[4], Vec2 way) {
    float det = m[0] * m[3] - m[1] * m[2];
    return det == 0 ? Vec2{} : Vec2{m[3] * way.x - m[2] * way.y, m[0] * way.y - m[1] * way.x} / det;
}

BoneFrame AuthoredFrame(const SkeletonData& data, int bone) {
    const auto& b = data.Bones()[size_t(bone)];
    if (b.parent < 0) return Make(nullptr, b.at, b.angle, b.scale);
    BoneFrame parent = AuthoredFrame(data, b.parent);
    return Make(&parent, b.at, b.angle, b.scale);
}

// Where an attachment's picture lies in its bone's space: `u` and `v` run from 0 to 1 over what is drawn of it.
struct Plate {
    Vec2 corner, x, y;
    explicit Plate(const SkeletonData::Attachment& a) {
        const Sprite& s = *a.sprite;
        Rect r = s.LocalBounds();
        Vec2 stretch = a.scale, full{std::max(1.f, s.size.x), std::max(1.f, s.size.y)};
        if (a.size.x > 0 && a.size.y > 0) stretch = stretch * Vec2{a.size.x / r.width, a.size.y / r.height};
        float c = std::cos(a.angle * DegToRad), sn = std::sin(a.angle * DegToRad);
        auto turn = [&](Vec2 p) { p = p * stretch; return Vec2{c * p.x - sn * p.y, sn * p.x + c * p.y}; };
        corner = a.at + turn({r.x + r.width * s.drawn.x / full.x, r.y + r.height * s.drawn.y / full.y});
        x = turn({r.width * s.drawn.width / full.x, 0});
        y = turn({0, r.height * s.drawn.height / full.y});
    }
    Vec2 At(float u, float v) const { return corner + x * u + y * v; }
    bool Upright() const { return Dot(y, y) > Dot(x, x); }   // then it is divided from bottom to top
};
}

// ---- bones ----

float Bone::WorldAngle() const { return std::atan2(_frame.m[1], _frame.m[0]) * RadToDeg; }

float Bone::ToLocalAngle(float worldAngle) const {
    Vec2 way{std::cos(worldAngle * DegToRad), std::sin(worldAngle * DegToRad)};
    if (_parent) way = Back(_parent->_frame.m, way);
    return std::atan2(way.y, way.x) * RadToDeg;
}

void Bone::Place(float localAngle) { _frame = Make(_parent ? &_parent->_frame : nullptr, position, localAngle, scale); }

void Skeleton::Build(const SkeletonData* data) {
    _data = const_cast<SkeletonData*>(data);
    _bones.clear();
    _slots.clear();
    _skins.clear();
    _bent.clear();
    if (!data) return;
    for (const SkeletonData::Bone& b : data->Bones()) {
        auto& bone = _bones.emplace_back(std::make_unique<Bone>());
        bone->_data = &b;
        bone->_parent = b.parent < 0 ? nullptr : _bones[size_t(b.parent)].get();
    }
    _slots.resize(data->Slots().size());
    _bent.resize(data->Attachments().size());
    SetToSetupPose();
}

Bone* Skeleton::FindBone(std::string_view name) const {
    for (auto& b : _bones) if (b->Name() == name) return b.get();
    return nullptr;
}

void Skeleton::SetToSetupPose() {
    for (auto& b : _bones) {
        b->position = b->_data->at;
        b->scale = b->_data->scale;
        b->angle = b->_data->angle;
        b->_moved = 0;
    }
    SetSlotsToSetupPose();
    Update();
}

void Skeleton::SetSlotsToSetupPose() {
    for (size_t i = 0; i < _slots.size(); i++) _slots[i] = {_data->Slots()[i].show, _data->Slots()[i].color};
}

void Skeleton::Apply(const Pose& pose) {
    for (size_t i = 0; i < _bones.size(); i++) {
        Bone& b = *_bones[i];
        const BonePose& p = pose.bones[i];
        uint8_t changed = b._moved | p.moved;             // a value that is no longer animated is reset once; then other code may set it
        if (changed & BonePose::Place) b.position = b._data->at + p.at;
        if (changed & BonePose::Angle) b.angle = b._data->angle + p.angle;
        if (changed & BonePose::Scale) b.scale = b._data->scale * p.scale;
        b._moved = p.moved;
    }
    for (size_t i = 0; i < _slots.size(); i++) {
        const SlotPose& p = pose.slots[i];
        bool changes = p.colored || p.show != SlotPose::Unchanged;
        if (changes || _slots[i].changed)
            _slots[i] = {p.show == SlotPose::Unchanged ? _data->Slots()[i].show : p.show, _data->Slots()[i].color * p.color, changes};
    }
}

void Skeleton::Update() const {
    for (auto& b : _bones) b->Place(b->angle);
    if (!_data || _data->Reaches().empty()) return;
    for (auto& b : _bones) b->_solved = b->angle;
    for (const SkeletonData::Reach& r : _data->Reaches()) Solve(r);
    for (auto& b : _bones) b->Place(b->_solved);
}

// Turns a bone and its parent so that its end comes to the target, as near as their lengths allow.
void Skeleton::Solve(const SkeletonData::Reach& reach) const {
    Bone &lower = *_bones[size_t(reach.bone)], &upper = *lower._parent;
    Vec2 way = _bones[size_t(reach.target)]->_frame.at;
    if (const Bone* base = upper._parent) way = Back(base->_frame.m, way - base->_frame.at);
    way = way - upper.position;
    Vec2 joint = lower.position * upper.scale;
    float first = Length(joint), second = lower._data->length * std::abs(lower.scale.x * upper.scale.x);
    if (first <= 0 || second <= 0) return;
    float distance = Clamp(Length(way), std::abs(first - second) + 1e-5f, first + second);
    auto corner = [](float a, float b, float opposite) {  // the angle of a triangle between its sides a and b
        return std::acos(Clamp((a * a + b * b - opposite * opposite) / (2 * a * b), -1.f, 1.f)) * RadToDeg;
    };
    float side = reach.bend < 0 ? -1.f : 1.f, jointAngle = std::atan2(joint.y, joint.x) * RadToDeg;
    upper._solved = std::atan2(way.y, way.x) * RadToDeg - side * corner(first, distance, second) - jointAngle;
    lower._solved = jointAngle + side * (180 - corner(first, second, distance));
}

// ---- what is on them ----

bool Skeleton::SetSkin(std::string_view name) {
    const SkeletonData::Skin* skin = _data ? _data->FindSkin(name) : nullptr;
    if (skin) _skins.assign(1, skin);
    return skin;
}

void Skeleton::SetSkins(const std::vector<std::string>& names) {
    _skins.clear();
    for (auto& name : names) if (const SkeletonData::Skin* skin = _data ? _data->FindSkin(name) : nullptr) _skins.push_back(skin);
}

int Skeleton::Shown(size_t slot) const {
    int show = _slots[slot].show;
    if (show < 0) return SlotPose::None;
    for (size_t i = _skins.size(); i-- > 0;) if (int a = _skins[i]->attachments[slot][size_t(show)]; a >= 0) return a;
    return _data->Skins()[0].attachments[slot][size_t(show)];
}

// The points of a picture that bends, each attached to the two bones nearest to it in the authored pose.
const std::vector<Skeleton::BentPoint>& Skeleton::Bent(int attachment, int slotBone) const {
    auto& points = _bent[size_t(attachment)];
    if (!points.empty()) return points;
    const SkeletonData::Attachment& a = _data->Attachments()[size_t(attachment)];
    Plate plate(a);
    BoneFrame own = AuthoredFrame(*_data, slotBone);
    for (int i = 0; i <= BendParts; i++) for (int side = 0; side < 2; side++) {
        float along = float(i) / BendParts, across = float(side);
        Vec2 p = own.Point(plate.Upright() ? plate.At(across, along) : plate.At(along, across));
        BentPoint point{{a.along[0], a.along[0]}, {}, 1};
        float nearest[2] = {Infinity, Infinity};
        for (int bone : a.along) {
            BoneFrame f = AuthoredFrame(*_data, bone);
            Vec2 local = Back(f.m, p - f.at);
            float d = Length(local - Vec2{Clamp(local.x, 0.f, _data->Bones()[size_t(bone)].length), 0}) + 1e-4f;
            int place = d < nearest[0] ? 0 : d < nearest[1] ? 1 : 2;
            if (place == 0) { nearest[1] = nearest[0]; point.bones[1] = point.bones[0]; point.at[1] = point.at[0]; }
            if (place < 2) { nearest[place] = d; point.bones[place] = bone; point.at[place] = local; }
        }
        // The nearer bone soon decides almost alone, so that a limb bends only around its joint.
        float near = std::pow(nearest[0], -3.f), other = std::pow(nearest[1], -3.f);
        point.weight = near / (near + other);
        points.push_back(point);
    }
    return points;
}

void Skeleton::AddTo(FlatMesh& mesh) const {
    Update();
    for (size_t i = 0; i < _slots.size(); i++) {
        int shown = Shown(i);
        if (shown < 0 || !_data->Attachments()[size_t(shown)].sprite) continue;
        const SkeletonData::Attachment& a = _data->Attachments()[size_t(shown)];
        const Sprite& s = *a.sprite;
        int boneNumber = _data->Slots()[i].bone;
        const Bone& bone = *_bones[size_t(boneNumber)];
        Color color = a.color * _slots[i].color;
        auto put = [&](DrawVertex& v, Vec2 at, float x, float y) {
            v = {Vec3(at), {s.uv.x + x * s.uv.width, s.uv.y + y * s.uv.height}, {}, color};
        };
        Plate plate(a);
        if (a.along.empty()) {
            DrawVertex* v = mesh.AddQuads(s.texture.get(), 1);
            constexpr float X[] = {0, 1, 1, 0}, Y[] = {0, 0, 1, 1};
            for (int k = 0; k < 4; k++) put(v[k], bone.ToWorld(plate.At(X[k], Y[k])), X[k], Y[k]);
            continue;
        }
        auto& points = Bent(shown, boneNumber);
        bool upright = plate.Upright();
        Vec2 at[BendParts + 1][2];
        for (size_t i = 0; i <= BendParts; i++) for (size_t side = 0; side < 2; side++) {
            const BentPoint& p = points[i * 2 + side];
            at[i][side] = _bones[size_t(p.bones[0])]->ToWorld(p.at[0]) * p.weight + _bones[size_t(p.bones[1])]->ToWorld(p.at[1]) * (1 - p.weight);
        }
        for (size_t i = 1; i <= BendParts; i++) {         // the inner side of a sharp bend creases instead of folding over itself
            Vec2 way = at[i][0] + at[i][1] - at[i - 1][0] - at[i - 1][1];
            for (size_t side = 0; side < 2; side++) if (Dot(at[i][side] - at[i - 1][side], way) < 0) at[i][side] = at[i - 1][side];
        }
        DrawVertex* v = mesh.AddQuads(s.texture.get(), BendParts * BendRows);
        for (int part = 0; part < BendParts; part++) for (int row = 0; row < BendRows; row++) for (int k = 0; k < 4; k++) {
            int step = part + (k == 1 || k == 2);
            float along = float(step) / BendParts, across = float(row + (k >= 2)) / BendRows;
            put(*v++, Lerp(at[step][0], at[step][1], across), upright ? across : along, upright ? along : across);
        }
    }
}

Rect Skeleton::Bounds() const {
    static FlatMesh mesh;
    mesh.Clear();
    AddTo(mesh);
    return BoundsOf(mesh);
}

Rect BoundsOf(const FlatMesh& mesh) {
    if (mesh.vertices.empty()) return {};
    Vec2 low{Infinity, Infinity}, high = -low;
    for (const DrawVertex& v : mesh.vertices) {
        low = {std::min(low.x, v.position.x), std::min(low.y, v.position.y)};
        high = {std::max(high.x, v.position.x), std::max(high.y, v.position.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
