// Whether the game has been started properly: its managers exist and the player's profile is loaded. If not, a scene loads
// "Preloader" first.
#pragma once

struct PreloadState {
    static inline bool IsPreloadLoaded = false;           // it is never reset to false
};
