// Persistent data: small preferences, whole text files, and records as JSON.
#pragma once
#include "engine/base/describe.h"
#include "engine/base/event.h"
#include <optional>

// The folder of this player's files; created when it is missing. Default: the system's folder for temporary files.
void SetDataFolder(const std::string& path);
const std::string& DataFolder();
// False when another process has locked the folder. The lock ends with the process, even after a crash. True where files can't be locked.
bool LockDataFolder();
std::string PlayersFolder(const std::string& game);       // where the system wants a game's files to be

// What the build made from the sources of art and sound; it lies beside the program.
const std::string& BakedFolder();

// A page in a browser starts with a part of it, and the rest comes while the game runs: until then, those files are empty.
bool IsOnItsWay(const std::string& file);

// Text files in the data folder. A write replaces the file in one step, so that a crash leaves the old or the new text, never
// half of it, and keeps the old one as NAME.previous. That one is read when the newer is missing or, as `isWhole` says, damaged.
std::optional<std::string> ReadTextFile(const std::string& name, const std::function<bool(const std::string& text)>& isWhole = nullptr);
bool WriteTextFile(const std::string& name, const std::string& text);   // now, which takes longer than a frame; false when it can't
// Written on a background thread after this frame, or within the given seconds of real time; a newer text replaces a waiting one.
void SaveTextFile(const std::string& name, std::string text, float within = 0);

// What keeps these texts. The disk, unless a port to a system without one sets its own functions.
struct TextStore {
    static std::optional<std::string> (*read)(const std::string& path);
    static std::string (*replace)(const std::string& path, const std::string& text);   // keeps the old text, too. Returns what went wrong, or an empty text
    static void (*move)(const std::string& path, const std::string& to);
    static bool isSlow;                                   // `replace` is called on a background thread
};

// A saved file or the preferences can't be written: its name and the reason. It is tried again until it succeeds.
inline Event<std::string, std::string> OnSaveFailed;
inline Event<std::string> OnSaved;                        // the newest text of that name is on the disk

void StepStorage();                                       // at the end of a frame: starts writing on the background thread, without waiting
void FinishWriting();                                     // waits for the background thread
bool FlushStorage();                                      // writes everything that changed and waits for it; false when something can't be written

// Named values, kept in memory and written together.
struct Preferences {
    static int GetInt(const std::string& key, int fallback = 0);
    static float GetFloat(const std::string& key, float fallback = 0);
    static std::string GetString(const std::string& key, const std::string& fallback = "");
    static void SetInt(const std::string& key, int value);
    static void SetFloat(const std::string& key, float value);
    static void SetString(const std::string& key, const std::string& value);
    static bool Has(const std::string& key);
    static void Delete(const std::string& key);
    static void Save();                                   // after this frame, on a background thread
    static bool CantBeWritten();                          // the last time they couldn't, as the disk may be full. It is tried again
    static bool Flush() { return FlushStorage(); }        // now; on pause and at the end it happens anyway
};

// Records by their descriptions: fields in the order of declaration. Reading takes absent keys as empty or 0, passes over
// unknown ones, and takes what has the wrong type as absent. Text that is no JSON at all gives false.
std::string ToJson(const void* record, const TypeInfo& type, bool pretty);
bool FromJson(void* record, const TypeInfo& type, const std::string& text);
// Fields that the text lacks keep their values. False when a value has the wrong type, as a word where a number belongs.
bool UpdateFromJson(void* record, const TypeInfo& type, const std::string& text);
template <class T> std::string ToJson(const T& record, bool pretty = false) { return ToJson(&record, TypeInfoOf<T>(), pretty); }
template <class T> bool FromJson(T& record, const std::string& text) { return FromJson(&record, TypeInfoOf<T>(), text); }
template <class T> bool UpdateFromJson(T& record, const std::string& text) { return UpdateFromJson(&record, TypeInfoOf<T>(), text); }
