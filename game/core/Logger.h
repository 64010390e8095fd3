// Where the game reports what happens, on any thread: Logger::LogError("[Preloader] UIManager missing", Tags::System);
#pragma once
#include <atomic>
#include <set>
#include <source_location>
#include <string>
#include <string_view>

// The areas of the game that a line may belong to.
struct Tags {
    static constexpr const char
        *Player = "PLAYER", *UI = "UI", *PowerUp = "POWERUP", *Pool = "POOL", *IAP = "IAP", *Obstacle = "OBSTACLE", *Level = "LEVEL",
        *Tutorial = "TUTORIAL", *Minigame = "MINIGAME", *Debug = "DEBUG", *LevelGenerator = "LEVEL GENERATOR", *Ads = "ADS", *System = "SYSTEM",
        *Vfx = "VFX", *Toast = "TOAST";
};

#ifdef SHIPPING
constexpr bool Shipping = true;                           // true in a build for players
#define LogDebug(...) Nothing()                           // these calls are compiled out, with their arguments
#else
constexpr bool Shipping = false;
#endif

class Logger {
public:
    enum class LogLevel { Debug, Info, Warning, Error, None };
#ifdef __cpp_lib_source_location
    using Here = std::source_location;
#else                                                     // Clang 14 doesn't have it
    struct Here {
        const char *file, *function;
        int number;
        static constexpr Here current(const char* file = __builtin_FILE(), const char* function = __builtin_FUNCTION(), int number = __builtin_LINE()) {
            return {file, function, number};
        }
        const char* file_name() const { return file; }
        const char* function_name() const { return function; }
        int line() const { return number; }
    };
#endif

    // Warnings and errors pass whatever their tag is; info and debug lines only when their tag is enabled.
    static void LogError(std::string_view message, std::string_view tag = "", Here at = Here::current());
    static void LogWarning(std::string_view message, std::string_view tag = "", Here at = Here::current());
    static void LogInfo(std::string_view message, std::string_view tag = "", Here at = Here::current());
#ifdef SHIPPING
    static void Nothing() {}
#else
    static void LogDebug(std::string_view message, std::string_view tag = "", Here at = Here::current());
#endif

    // These are for checks before an expensive message is built.
    static constexpr bool IsDebugEnabled() { return false; }   // debug lines should never have one
    static bool IsInfoEnabled() { return CurrentLevel < LogLevel::Warning; }
    static bool IsWarningEnabled() { return CurrentLevel < LogLevel::Error; }

    static void EnableTag(std::string_view tag) { EnabledTags.emplace(tag); }
    static void DisableTag(std::string_view tag);
    static void EnableAllTags() { EnabledTags.clear(); }
    static void SetEnabledTags(std::set<std::string, std::less<>> tags) { EnabledTags = std::move(tags); }
    static bool IsTagEnabled(std::string_view tag) { return EnabledTags.empty() || EnabledTags.contains(tag); }

    static inline std::atomic<LogLevel> CurrentLevel = LogLevel::Error;   // what is less severe is dropped
    static inline bool LogToFile = false;
    static inline std::string logFilePath;       // empty: game.log in the data folder
    static inline std::set<std::string, std::less<>> EnabledTags;   // none: every tag is enabled
};
