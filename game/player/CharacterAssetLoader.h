// Holds the visuals of one character at a time: the one that was shown last.
#pragma once
#include "game/player/CharacterVisualsSO.h"

class CharacterData;

struct CharacterAssetLoader {
    static CharacterVisualsSO* Load(const CharacterData* character);   // nullptr when there are none
    static void Unload();
    static CharacterVisualsSO* Current();
    static bool IsLoaded(const CharacterData* character);
};
