// An object of the scene: a name, a place in the world, ordered children, and components.
#pragma once
#include "engine/scene/component.h"
#include <span>
#include <string>
#include <utility>

class Template;

// The children of one parent, or the roots of the scene, in their order. Thousands may be destroyed in one frame, so they are
// removed from the list all at once, when it is next read.
class Family {
public:
    const std::vector<GameObject*>& Living() const { if (std::exchange(_losses, false)) StrikeOut(); return _members; }
    auto begin() const { return Living().begin(); }
    auto end() const { return Living().end(); }
private:
    friend class GameObject;
    void StrikeOut() const;
    mutable std::vector<GameObject*> _members;
    mutable bool _losses = false;
};

class GameObject final : public Thing {
public:
    explicit GameObject(std::string name = "GameObject", GameObject* parent = nullptr);

    std::string name;
    std::string tag = "Untagged";
    int layer = 0;                                        // the number of a layer: see SetLayerNames
    bool surviveSceneLoads = false;                       // only counts for a root: the object then belongs to no scene

    // ---- active ----
    bool ActiveSelf() const { return _activeSelf; }
    bool ActiveInHierarchy() const { return _active; }
    void SetActive(bool active);

    // ---- family ----
    GameObject* Parent() const { return _parent; }
    void SetParent(GameObject* parent, bool keepWorldPlace = true);
    std::span<GameObject* const> Children() const { return _children.Living(); }   // leaves out destroyed ones. Has to be copied before the list is changed
    void ExpectChildren(int count) { _children._members.reserve(size_t(count)); }   // reserves memory for that many
    Lookup<GameObject> FindChild(std::string_view path) const;   // follows the names of direct children, such as "Canvas/LeftPanel"
    int SiblingIndex() const;
    void SetSiblingIndex(int index);                      // -1 puts it last
    bool IsChildOf(const GameObject* ancestor) const;     // an object counts as its own child
    void SetLayerRecursively(int layer);

    // ---- components ----
    template <class T> T* AddComponent() { return static_cast<T*>(AddComponent(ComponentTypeOf<T>())); }
    Component* AddComponent(const ComponentType& type);
    std::span<Component* const> Components() const { return _components; }
    // These find the first component of a class or interface: on this object, below it or above it.
    template <class T> Lookup<T> GetComponent() const;
    template <class T> Lookup<T> GetComponentInChildren(bool includeInactive = false) const;   // looks at this object first
    template <class T> Lookup<T> GetComponentInParent() const;
    template <class T> void GetComponents(std::vector<T*>& into) const;
    template <class T> void GetComponentsInChildren(std::vector<T*>& into, bool includeInactive = false) const;
    template <class T> T* GetOrAddComponent() { T* c = GetComponent<T>(); return c ? c : AddComponent<T>(); }

    // ---- place ----
    Vec3 Position() const { return World().Position(); }
    void SetPosition(Vec3 world);
    void Move(double x, double y, double z = 0);          // moves it by a distance in the world, which is precise far from the origin, too
    Quat Rotation() const;
    void SetRotation(const Quat& world);
    Vec3 LocalPosition() const { return {float(_at[0]), float(_at[1]), float(_at[2])}; }
    void SetLocalPosition(Vec3 p);
    void SetLocalPosition(double x, double y, double z);  // is precise far from the origin, too
    void SetOrigin(Vec2 inParent);                        // sets the point to which the local position is relative. On the canvas, this is the anchor
    const Quat& LocalRotation() const { return _rotation; }
    void SetLocalRotation(const Quat& r);
    Vec3 LocalScale() const { return _scale; }
    void SetLocalScale(Vec3 s);
    Vec3 WorldScale() const;                              // the lengths of its axes in the world. x is negative for a mirrored object
    const Affine& World() const { if (_stale) Refresh(); return _world; }
    Vec3 ToWorld(Vec3 local) const { return World().Point(local); }
    Vec3 ToLocal(Vec3 world) const;
    uint32_t PlaceVersion() const { return _placeVersion; }   // changes whenever the place in the world does

    const Template* SourceTemplate() const { return _template; }   // the template from which Instantiate made it; nullptr for other objects
    bool IsDestroyed() const { return _destroyed; }       // only the object's last hooks can still ask this

private:
    friend class World;
    friend class Component;
    friend class TemplateBuilder;
    friend class TemplateCloner;
    friend void Destroy(Thing*);
    struct Unborn {};
    explicit GameObject(Unborn) {}                        // makes an object that isn't in the scene yet, and inactive
    ~GameObject() override;
    Component* NewComponent(const ComponentType& type);   // calls no hook
    static Family& Siblings(GameObject* parent);          // the children of that parent; without one, the roots of the scene
    void Enter(GameObject* parent);
    void Leave();
    void Localize(double (&worldPoint)[3]) const;
    void LocalizeWay(double (&worldWay)[3]) const;
    void Refresh() const;
    void PlaceChanged();
    void UpdateActive();
    void NotifyChildrenChanged();
    void NotifyParentChanged();

    GameObject* _parent = nullptr;
    Family _children;
    std::vector<Component*> _components;
    const Template* _template = nullptr;
    bool _activeSelf = true, _active = false, _prototype = false, _destroyed = false;

    double _at[3] = {0, 0, 0};
    Vec2 _origin;
    Quat _rotation;
    Vec3 _scale{1, 1, 1};
    mutable Affine _world;
    mutable bool _stale = false;
    uint32_t _placeVersion = 1;
    int _cloneIndex = 0;                                  // the object's number in its template, if it belongs to a prototype
};

// ---- layers: up to 32 names, the same everywhere ----
int LayerIndex(std::string_view name);                    // returns -1 if no layer has this name
const std::string& LayerName(int layer);
void SetLayerNames(std::initializer_list<const char*> names);
struct LayerMask {                                        // authored as [Ground Platform]
    uint32_t bits = 0;
    LayerMask() = default;
    explicit LayerMask(uint32_t bits) : bits(bits) {}
    LayerMask(std::initializer_list<const char*> names);
    bool Has(int layer) const { return bits >> layer & 1; }
    bool operator==(const LayerMask&) const = default;
};
constexpr uint32_t AllLayers = ~0u;
const Kind* KindOf(Is<LayerMask>);

// ---- creating and destroying ----

// A copy of the template, created and enabled inside the call. The position is in world space, also with a parent.
GameObject* Instantiate(const Template* source, Vec3 position, const Quat& rotation = {}, GameObject* parent = nullptr);
GameObject* Instantiate(const Template* source, GameObject* parent = nullptr);   // keeps the template's local place

// Takes an object or component out of lookups, child lists and contacts at once. Its disable and destroy hooks run,
// and its memory is recycled, at the end of the frame. `delay` counts game time.
void Destroy(Thing* objectOrComponent);
void Destroy(Thing* objectOrComponent, float delay);
void DestroyChildren(GameObject* parent);

// ---- looking things up in the scene ----
Lookup<GameObject> FindObject(std::string_view name);      // active ones only
Lookup<GameObject> FindWithTag(std::string_view tag);
template <class T> Lookup<T> FindFirst(bool includeInactive = false);
template <class T> std::vector<T*> FindAll(bool includeInactive = false);
// Visits the object and everything below it. Keeps its memory for the next call, so that frequent calls allocate nothing.
template <class T, class Visit> void ForEachInChildren(const GameObject& object, Visit visit, bool includeInactive = false);
std::span<GameObject* const> RootObjects();

// ---- the templates of lookups ----

template <class T> Lookup<T> GameObject::GetComponent() const {
    for (Component* c : _components) if (T* t = As<T>(c)) return Lookup(t);
    return nullptr;
}
template <class T> Lookup<T> GameObject::GetComponentInChildren(bool includeInactive) const {
    if (!includeInactive && !_active && !_prototype) return nullptr;
    if (auto t = GetComponent<T>()) return t;
    for (GameObject* child : _children) if (auto t = child->GetComponentInChildren<T>(includeInactive)) return t;
    return nullptr;
}
template <class T> Lookup<T> GameObject::GetComponentInParent() const {
    for (const GameObject* o = this; o; o = o->_parent) if (auto t = o->GetComponent<T>()) return t;
    return nullptr;
}
template <class T> void GameObject::GetComponents(std::vector<T*>& into) const {
    for (Component* c : _components) if (T* t = As<T>(c)) into.push_back(t);
}
template <class T> void GameObject::GetComponentsInChildren(std::vector<T*>& into, bool includeInactive) const {
    if (!includeInactive && !_active && !_prototype) return;
    GetComponents(into);
    for (GameObject* child : _children) child->GetComponentsInChildren(into, includeInactive);
}
template <class T> Lookup<T> FindFirst(bool includeInactive) {
    for (GameObject* root : RootObjects()) if (auto t = root->GetComponentInChildren<T>(includeInactive)) return t;
    return nullptr;
}
template <class T, class Visit> void ForEachInChildren(const GameObject& object, Visit visit, bool includeInactive) {
    static std::vector<T*> kept;
    std::vector<T*> found = std::exchange(kept, {});       // `visit` may call this again
    found.clear();
    object.GetComponentsInChildren(found, includeInactive);
    for (T* component : found) visit(*component);
    kept = std::move(found);
}
template <class T> std::vector<T*> FindAll(bool includeInactive) {
    std::vector<T*> all;
    for (GameObject* root : RootObjects()) root->GetComponentsInChildren(all, includeInactive);
    return all;
}

template <class T> Lookup<T> Component::GetComponent() const { return gameObject->GetComponent<T>(); }
template <class T> Lookup<T> Component::GetComponentInChildren(bool includeInactive) const { return gameObject->GetComponentInChildren<T>(includeInactive); }
template <class T> Lookup<T> Component::GetComponentInParent() const { return gameObject->GetComponentInParent<T>(); }
