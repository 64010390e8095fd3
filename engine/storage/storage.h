// What outlives the process: small preferences, whole text files, and records as JSON.
#pragma once
#include "engine/base/describe.h"
#include <optional>

// The folder of this player's files; created on first use. Without a call it is the system's usual place.
void SetDataFolder(const std::string& path);
const std::string& DataFolder();

// What the build made from the sources of art and sound; it lies beside the program.
const std::string& BakedFolder();

// Files in the data folder. A write replaces the file in one step: a crash leaves the old or the new text, never half of it.
std::optional<std::string> ReadTextFile(const std::string& name);
bool WriteTextFile(const std::string& name, const std::string& text);   // false, and an error line, when it can't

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
    static void Save();                                   // asks for a write at the end of this frame
    static void Flush();                                  // writes now what was asked for; the frame calls it, and so does a pause or quit
};

// Records by their descriptions: fields in the order of declaration. Reading takes absent keys as empty or 0, passes over
// unknown ones, and takes what has the wrong type as absent. Text that is no JSON at all gives false.
std::string ToJson(const void* record, const TypeInfo& type, bool pretty);
bool FromJson(void* record, const TypeInfo& type, const std::string& text);
template <class T> std::string ToJson(const T& record, bool pretty = false) { return ToJson(&record, TypeInfoOf<T>(), pretty); }
template <class T> bool FromJson(T& record, const std::string& text) { return FromJson(&record, TypeInfoOf<T>(), text); }
