// Fills the references that a template has left empty with parts that nobody sees. What uses them then needn't ask for each part
// whether it is there.
//
//     void Awake() override { StandInFor(gameObject, frame, icon); }
#pragma once
#include "engine/scene/object.h"

template <class... Parts> void StandInFor(GameObject* owner, Ref<Parts>&... parts) {
    auto fill = [owner]<class T>(Ref<T>& part) {
        if (part) return;
        auto* unseen = new GameObject("unseen", owner);
        unseen->SetActive(false);
        auto* object = new GameObject("part", unseen);    // whoever uses it may switch it on
        if constexpr (std::is_same_v<T, GameObject>) part = object; else part = object->AddComponent<T>();
    };
    (fill(parts), ...);
}
