#include "engine/scene/object.h"
#include "engine/base/guard.h"
#include "engine/scene/world.h"
#include <algorithm>

GameObject::GameObject(std::string objectName, GameObject* parent) : name(std::move(objectName)) {
    Enter(parent);
    _stale = parent;
    if (parent) parent->NotifyChildrenChanged();
    UpdateActive();
}

GameObject::~GameObject() = default;

// ---- active ----

void GameObject::SetActive(bool active) {
    if (_activeSelf == active) return;
    _activeSelf = active;
    UpdateActive();
}

void GameObject::UpdateActive() {
    bool active = _activeSelf && !_prototype && !_destroyed && (!_parent || _parent->_active);
    if (active == _active) return;
    if (active) World::WakeTree(this); else World::SleepTree(this);
}

// ---- family ----

void Family::StrikeOut() const { std::erase_if(_members, [](GameObject* o) { return o->IsDestroyed(); }); }

void GameObject::Enter(GameObject* parent) {
    _parent = parent;
    Siblings(parent)._members.push_back(this);
    if (parent && parent->_destroyed) World::DoomTree(this, World::DoomOf(parent));   // destroyed with its parent, without being activated
}

void GameObject::Leave() {
    Family& family = Siblings(std::exchange(_parent, nullptr));
    if (_destroyed) family._losses = true; else std::erase(family._members, this);
}

void GameObject::SetParent(GameObject* parent, bool keepWorldPlace) {
    if (_destroyed || (parent && (parent == _parent || parent->IsChildOf(this) || parent->_destroyed))) return;
    if (!parent && !_parent) return;                      // a root already
    GameObject* old = _parent;                            // notified last: its hook may destroy or move any of them
    if (keepWorldPlace) {
        Affine world = World();
        Quat turn = Rotation();
        Vec3 size = WorldScale();
        Leave();
        Enter(parent);
        NotifyParentChanged();                            // that hook may have moved it
        for (int i = 0; i < 3; i++) _at[i] = world.at[i];
        if (_parent) _parent->Localize(_at);
        _at[0] -= _origin.x;
        _at[1] -= _origin.y;
        _rotation = _parent ? _parent->Rotation().Inverse() * turn : turn;
        Vec3 outer = _parent ? _parent->WorldScale() : Vec3{1, 1, 1};
        auto ratio = [](float a, float b) { return b == 0 ? a : a / b; };
        _scale = {ratio(size.x, outer.x), ratio(size.y, outer.y), ratio(size.z, outer.z)};
    } else {
        Leave();
        Enter(parent);
        NotifyParentChanged();
    }
    PlaceChanged();
    if (old) old->NotifyChildrenChanged();
    if (parent) parent->NotifyChildrenChanged();
    UpdateActive();
}

Lookup<GameObject> GameObject::FindChild(std::string_view path) const {
    size_t slash = path.find('/');
    for (GameObject* child : _children)
        if (child->name == path.substr(0, slash)) return slash == path.npos ? Lookup(child) : child->FindChild(path.substr(slash + 1));
    return nullptr;
}

int GameObject::SiblingIndex() const {
    auto& all = Siblings(_parent).Living();
    return int(std::ranges::find(all, this) - all.begin());
}

void GameObject::SetSiblingIndex(int index) {
    if (_destroyed) return;
    int from = SiblingIndex();
    auto& all = Siblings(_parent)._members;
    int to = index < 0 ? int(all.size()) - 1 : std::min(index, int(all.size()) - 1);
    if (from == to || from >= int(all.size())) return;
    if (from < to) std::rotate(all.begin() + from, all.begin() + from + 1, all.begin() + to + 1);
    else std::rotate(all.begin() + to, all.begin() + from, all.begin() + from + 1);
    if (_parent) _parent->NotifyChildrenChanged();
}

bool GameObject::IsChildOf(const GameObject* ancestor) const {
    for (const GameObject* o = this; o; o = o->_parent) if (o == ancestor) return true;
    return false;
}

void GameObject::SetLayerRecursively(int newLayer) {
    layer = newLayer;
    for (GameObject* child : _children) child->SetLayerRecursively(newLayer);
}

void GameObject::NotifyChildrenChanged() {
    if (!_active) return;
    for (size_t i = 0; i < _components.size(); i++) {     // a hook may add more
        Component* c = _components[i];
        if (c->_live && c->_type->Has(Hook::ChildrenChanged)) Guard(c->_type->name.c_str(), [&] { c->OnChildrenChanged(); });
    }
}

void GameObject::NotifyParentChanged() {
    for (size_t i = 0; i < _components.size(); i++) {
        Component* c = _components[i];
        if (c->_type->Has(Hook::ParentChanged)) Guard(c->_type->name.c_str(), [&] { c->OnParentChanged(); });
    }
}

// ---- components ----

Component* GameObject::NewComponent(const ComponentType& type) {
    Component* c = type.make();
    c->gameObject = this;
    c->_type = &type;
    _components.push_back(c);
    if (_destroyed) World::Doom(c, World::DoomOf(this));  // destroyed with its object, without any hook
    return c;
}

Component* GameObject::AddComponent(const ComponentType& type) {
    Component* c = NewComponent(type);
    if (_active) World::WakeNew(c);
    return c;
}

// ---- place ----

void GameObject::PlaceChanged() {
    if (_stale) return;                                   // then everything below is stale too
    _stale = true;
    _placeVersion++;
    for (GameObject* child : _children) child->PlaceChanged();
}

void GameObject::Refresh() const {
    const double at[3] = {_at[0] + _origin.x, _at[1] + _origin.y, _at[2]};
    Affine local = Affine::Of(at, _rotation, _scale);
    _world = _parent ? _parent->World() * local : local;
    _stale = false;
}

void GameObject::LocalizeWay(double (&way)[3]) const {
    Affine turn = World();
    turn.at[0] = turn.at[1] = turn.at[2] = 0;
    turn = turn.Inverse();
    double d[3] = {way[0], way[1], way[2]};
    for (int i = 0; i < 3; i++) way[i] = turn.m[i] * d[0] + turn.m[3 + i] * d[1] + turn.m[6 + i] * d[2];
}

void GameObject::Localize(double (&p)[3]) const {
    const Affine& w = World();
    for (int i = 0; i < 3; i++) p[i] -= w.at[i];
    LocalizeWay(p);
}

Vec3 GameObject::ToLocal(Vec3 world) const {
    double p[3] = {world.x, world.y, world.z};
    Localize(p);
    return {float(p[0]), float(p[1]), float(p[2])};
}

void GameObject::SetPosition(Vec3 world) {
    double p[3] = {world.x, world.y, world.z};
    if (_parent) _parent->Localize(p);
    SetLocalPosition(p[0] - _origin.x, p[1] - _origin.y, p[2]);
}

void GameObject::Move(double x, double y, double z) {
    double way[3] = {x, y, z};
    if (_parent) _parent->LocalizeWay(way);
    SetLocalPosition(_at[0] + way[0], _at[1] + way[1], _at[2] + way[2]);
}

void GameObject::SetLocalPosition(Vec3 p) { SetLocalPosition(p.x, p.y, p.z); }
void GameObject::SetLocalPosition(double x, double y, double z) {
    if (_at[0] == x && _at[1] == y && _at[2] == z) return;
    _at[0] = x; _at[1] = y; _at[2] = z;
    PlaceChanged();
}

void GameObject::SetOrigin(Vec2 inParent) { if (!(_origin == inParent)) { _origin = inParent; PlaceChanged(); } }

Quat GameObject::Rotation() const { return _parent ? _parent->Rotation() * _rotation : _rotation; }
void GameObject::SetRotation(const Quat& world) { SetLocalRotation(_parent ? _parent->Rotation().Inverse() * world : world); }
void GameObject::SetLocalRotation(const Quat& r) { if (!(r == _rotation)) { _rotation = r; PlaceChanged(); } }
void GameObject::SetLocalScale(Vec3 s) { if (!(s == _scale)) { _scale = s; PlaceChanged(); } }
Vec3 GameObject::WorldScale() const { return _parent ? _parent->WorldScale() * _scale : _scale; }

// ---- layers ----

static std::vector<std::string>& LayerNames() { static auto* names = new std::vector<std::string>{"Default"}; return *names; }

void SetLayerNames(std::initializer_list<const char*> names) { LayerNames().assign(names.begin(), names.end()); }

int LayerIndex(std::string_view name) {
    for (size_t i = 0; i < LayerNames().size(); i++) if (LayerNames()[i] == name) return int(i);
    return -1;
}

const std::string& LayerName(int layer) {
    static const std::string none;
    return size_t(layer) < LayerNames().size() ? LayerNames()[size_t(layer)] : none;
}

LayerMask::LayerMask(std::initializer_list<const char*> names) {
    for (auto* n : names) if (int i = LayerIndex(n); i >= 0) bits |= 1u << i;
}

const Kind* KindOf(Is<LayerMask>) {
    static const Kind k = CustomKind<LayerMask>("layers: [Ground Platform], all or none",
        [](LayerMask& to, const Data& d) {
            LayerMask mask;
            auto add = [&](const std::string& name) {
                int layer = LayerIndex(name);
                if (layer >= 0) mask.bits |= 1u << layer;
                return layer >= 0;
            };
            if (d.text == "all") mask.bits = AllLayers;
            else if (d.kind == Data::List) { for (auto& item : d.items) if (!add(item.second.text)) return false; }
            else if (d.text != "none" && !add(d.text)) return false;
            to = mask;
            return true;
        },
        [](const LayerMask& mask) {
            std::string out;
            for (int i = 0; i < 32; i++) if (mask.Has(i)) out += (out.empty() ? "" : " ") + LayerName(i);
            return "[" + out + "]";
        });
    return &k;
}
