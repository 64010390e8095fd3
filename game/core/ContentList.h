// Searches the asset lists of catalogues. Entries may be null, names are compared without case, and of two entries with the same
// name the first is found.
//
//     FindEntry(characters, &CharacterData::characterName, "Courier")      a field or a method gives the name
#pragma once
#include "engine/base/ref.h"
#include "engine/base/text.h"
#include <functional>
#include <vector>

template <class T, class Name> int IndexOfEntry(const std::vector<Ref<T>>& list, Name nameOf, std::string_view name) {   // -1: none
    if (Trim(name).empty()) return -1;
    for (size_t i = 0; i < list.size(); i++)
        if (T* entry = list[i].get(); entry && EqualsIgnoreCase(std::invoke(nameOf, *entry), name)) return int(i);
    return -1;
}

template <class T> T* EntryAt(const std::vector<Ref<T>>& list, int index) {
    return index >= 0 && size_t(index) < list.size() ? list[size_t(index)].get() : nullptr;
}

template <class T, class Name> T* FindEntry(const std::vector<Ref<T>>& list, Name nameOf, std::string_view name) {
    return EntryAt(list, IndexOfEntry(list, nameOf, name));
}

template <class T, class Wanted = bool (*)(const T&)>
std::vector<T*> PresentEntries(const std::vector<Ref<T>>& list, Wanted wanted = [](const T&) { return true; }) {
    std::vector<T*> present;
    for (auto& entry : list) if (entry && std::invoke(wanted, *entry)) present.push_back(entry.get());
    return present;
}
