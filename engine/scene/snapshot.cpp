#include "engine/scene/snapshot.h"

static void Gather(GameObject* top, std::vector<GameObject*>& into) {
    into.push_back(top);
    for (GameObject* child : top->Children()) Gather(child, into);
}

Snapshot::Snapshot(GameObject* top) {
    static std::vector<GameObject*> all;
    all.clear();
    Gather(top, all);
    size_t components = 0;
    for (GameObject* o : all) components += o->Components().size();
    _parts.reserve(all.size());
    _values.reserve(components);
    for (GameObject* o : all) {
        _parts.push_back({o, o->tag, o->layer, o->ActiveSelf(), o->LocalPosition(), o->LocalScale(), o->LocalRotation()});
        for (Component* c : o->Components()) {
            auto& values = _values.emplace_back(Values{c, std::unique_ptr<Component>(c->Type().make()), c->Enabled()});
            CopyPlainFields(values.kept.get(), c, c->Type().fields());
        }
    }
}

void Snapshot::Restore() const {
    for (auto& part : _parts) {
        GameObject* o = part.object.get();
        if (!o) continue;
        o->tag = part.tag;
        o->layer = part.layer;
        if (&part == &_parts.front()) continue;
        o->SetActive(part.active);
        o->SetLocalPosition(part.position);
        o->SetLocalScale(part.scale);
        o->SetLocalRotation(part.rotation);
    }
    for (auto& [component, kept, enabled] : _values) {
        Component* c = component.get();
        if (!c) continue;
        CopyPlainFields(c, kept.get(), c->Type().fields());
        c->SetEnabled(enabled);
    }
}
