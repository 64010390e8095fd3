// Where the profile is saved: in this device's preferences and, when the player is signed in, in the cloud. Data that can't be read
// is never overwritten: it is backed up first.
#pragma once
#include "engine/base/ref.h"
#include <functional>
#include <optional>
#include <string>

struct PlayerData;
struct RunResult;

class ProfileStore : public Thing {
public:
    static constexpr const char
        *MainKey = "PlayerData", *BackupKey = "PlayerData_backup", *PreMigrationKey = "PlayerData_premigration",
        *UnreadableKey = "PlayerData_unreadable", *UnreadableCloudKey = "PlayerData_unreadable_cloud",
        *PartlyReadKey = "PlayerData_partly_read", *NewerKey = "PlayerData_newer",
        *CloudHashesKey = "PlayerData_cloud";
    static constexpr const char* RunFile = "unpaid-run.txt";
    static constexpr float CloudLimit = 8;                // the most seconds to wait for an answer of the cloud

    // Calls once with the newest profile that can be read, else with a new one. `differs`: the cloud holds an older one, or none.
    void Load(std::function<void(PlayerData data, bool differs)> onLoaded);
    bool IsLoaded() const { return _isLoaded; }

    void Save(const std::string& json);                   // saves the profile here, and then in the cloud
    void SaveLocal(const std::string& json);
    void SaveRun(const RunResult& unpaid);                // saves the run quickly, and only here: for the next start, if the profile isn't saved before
    void Delete(bool alsoInCloud);

    static std::string Encode(const std::string& plain);  // turns a text into the stored form
    static std::string Decode(const std::string& encoded);   // plain text is returned unchanged

private:
    using Copy = std::optional<std::string>;              // what the cloud holds, or nothing when it didn't answer
    void ReadCloud(std::function<void(const Copy&)> then);   // an answer that comes too late for `then` goes to HearCopy
    PlayerData LoadLocal();
    std::optional<PlayerData> ReadMain();
    PlayerData Choose(const std::string& cloudCopy, bool& differs);
    void HearCopy(const std::string& cloudCopy);
    void SendToCloud();
    bool MayOverwriteCloud() const;
    void AskCloud();

    bool _isLoaded = false;
    bool _mainIsWhole = true;                             // an unreadable profile must not become the backup
    bool _cloudIsKnown = false;                           // until then its copy may be newer, and isn't overwritten
    bool _isSending = false;
    int _passes = 0;
    size_t _unconfirmed = 0;                                // uploads in a row that the cloud may not have
    std::optional<std::string> _unsent;                   // the newest profile that the cloud hasn't been offered yet
};
