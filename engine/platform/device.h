// The phone as the game sees it. In a window the application fills in what the system says; the defaults are a
// typical phone, the same in every test. Ports to other systems and tests set their own values.
#pragma once
#include "engine/base/event.h"
#include "engine/platform/screen.h"
#include <string>

template <class T> class Answer;
enum class Network { None, Mobile, Local };               // Local: wireless or by cable

struct Device {
    static inline std::string language = "en";            // "pl"; empty when the system doesn't say
    static inline std::string system = "phone";           // the name that its maker gives it
    static inline std::string model = "phone";            // the name that its maker gives it
    static inline int versionCode = 0;                    // the version of the installed game; 0 when the system doesn't say
    static inline bool isPhone = true;                    // also true on a tablet; false on a computer
    static inline int memory = 6144, processors = 8;      // memory in MB
    static inline bool isGuessed = false;                 // the system hides some of the values below from the game, as browsers do

    static inline std::string graphicsName = "none";
    static inline int graphicsMemory = 3072;              // in MB. Phones share theirs: half of it is assumed
    static inline int shaderLevel = 45;                   // 35, 45 and 50 for OpenGL ES 3.0, 3.1 and 3.2
    static inline bool instancing = true, computeShaders = true;
    static inline int maxTextureSize = 8192;

    static inline Event<> OnLowMemory;                    // the system may end the game if it doesn't free some
    static inline Network (*CurrentNetwork)() = [] { return Network::Local; };   // may be called on any thread
    static inline void (*Vibrate)() = [] {};              // one short pulse; nothing on a computer
    static inline Rect (*SafeArea)() = [] { return Rect{0, 0, float(Screen::width), float(Screen::height)}; };   // in pixels, y up

    // Asks a web server for the head of a page, such as "example.org/page": over http, or over https if the game itself is a page that
    // came over that. True for a status below 400, or for one that the browser hides. Keep the answer until it arrives, also with `Then`:
    // the request ends when nobody does.
    static Answer<bool> Ping(const std::string& address);

    static void Ask();                                    // reads these values from the system; called by the application once it can draw
};
