// Whether the game has been started properly: its managers stand and the player's profile is loaded. A scene that finds it
// otherwise goes back to "Preloader".
#pragma once

struct PreloadState {
    static inline bool IsPreloadLoaded = false;           // for good, once it is true
};
