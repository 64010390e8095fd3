// What is selected in a segment that is being edited: one thing at a time.
#pragma once
#include "engine/scene/object.h"

enum class SelectionType { None, SpawnPoint, Platform, Gap };

struct LevelSegmentSelectionTracker {
    static inline SelectionType CurrentType = SelectionType::None;
    static inline Ref<GameObject> SelectedObject;         // the object to which the selected thing belongs
    static inline int SelectedIndex = -1;

    static void SetSelection(SelectionType type, GameObject* object, int index) {
        CurrentType = type;
        SelectedObject = object;
        SelectedIndex = index;
    }
    static void ClearSelection() { SetSelection(SelectionType::None, nullptr, -1); }

    static bool IsSpawnPointSelected(const GameObject* object, int index) { return Holds(SelectionType::SpawnPoint, object) && SelectedIndex == index; }
    static bool IsPlatformSelected(const GameObject* object, int index) { return Holds(SelectionType::Platform, object) && SelectedIndex == index; }
    static int GetHighlightedSpawnPointIndex(const GameObject* object) { return Holds(SelectionType::SpawnPoint, object) ? SelectedIndex : -1; }
    static int GetHighlightedPlatformIndex(const GameObject* object) { return Holds(SelectionType::Platform, object) ? SelectedIndex : -1; }
private:
    static bool Holds(SelectionType type, const GameObject* object) { return CurrentType == type && SelectedObject == object; }
};
