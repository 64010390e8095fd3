// Holds the visuals of one character or pet at a time: those that were shown last.
//
//     struct CharacterAssetLoader : VisualsLoader<CharacterData, CharacterVisualsSO> {};
#pragma once
#include "engine/scene/assets.h"

template <class Owner, class Visuals> class VisualsLoader {
public:
    static Visuals* Load(const Owner* owner) {            // returns nullptr if there are none
        if (!owner) return nullptr;
        if (IsLoaded(owner)) return Current();
        _path = owner->visualsResourcePath;
        _current = Assets::Find<Visuals>(_path);
        if (!_current) owner->TellMissingVisuals();
        return Current();
    }
    static void Unload() {
        _current = nullptr;
        _path.clear();
    }
    static Visuals* Current() { return _current.get(); }
    static bool IsLoaded(const Owner* owner) { return owner && _current && _path == owner->visualsResourcePath; }
private:
    static inline Ref<Visuals> _current;
    static inline std::string _path;
};
