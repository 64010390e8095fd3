#include "game/profile/ProfileStore.h"
#include "engine/base/base64.h"
#include "engine/storage/storage.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/profile/CloudSaveManager.h"
#include "game/profile/PlayerData.h"

static constexpr std::string_view ObfuscationKey = PROFILE_KEY;   // a setting of the build
static_assert(!ObfuscationKey.empty());
static constexpr int MaxPasses = 3;                       // how often in a row changes are sent that were made during the last upload
static constexpr size_t KnownCopies = 32;

static void ReportCritical(const std::string& log, const std::string& userMessage) {
    if (IRun* run = IRun::Current()) run->ErrorHandler.ReportCriticalError(log, userMessage);
}

// ---- the stored form ----

static std::string Scramble(std::string text) {           // called twice, it returns the original
    for (size_t i = 0; i < text.size(); i++) text[i] ^= ObfuscationKey[i % ObfuscationKey.size()];
    return text;
}

std::string ProfileStore::Encode(const std::string& plain) { return ToBase64(Scramble(plain)); }

std::string ProfileStore::Decode(const std::string& encoded) {
    if (auto bytes = FromBase64(encoded)) return Scramble(*bytes);
    Logger::LogWarning("[PlayerManager] Decode fallback - stored value is not obfuscated Base64.", Tags::Player);
    return encoded;
}

// ---- backups of records that can't be read fully: the first of each kind is kept ----

static void SetAside(const char* key, const std::string& stored) {
    if (Preferences::Has(key)) return;
    Preferences::SetString(key, stored);
    Preferences::Save();
}

static std::optional<PlayerData> Parse(const std::string& json) {
    PlayerData data;
    if (FromJson(data, json)) return data;
    Logger::LogWarning("[PlayerManager] JSON parse failed: this is no record.", Tags::Player);
    return std::nullopt;
}

// Backs up the record that is going to be used, before it is changed.
static PlayerData Take(const std::string& json, const PlayerData& data) {
    if (PlayerData any; !UpdateFromJson(any, json)) SetAside(ProfileStore::PartlyReadKey, ProfileStore::Encode(json));   // fields that couldn't be read are 0
    if (data.version > PlayerData::CurrentVersion) SetAside(ProfileStore::NewerKey, ProfileStore::Encode(json));
    if (data.version < PlayerData::CurrentVersion) {
        Preferences::SetString(ProfileStore::PreMigrationKey, ProfileStore::Encode(json));
        Note(Tags::Player, "[PlayerManager] Pre-migration backup saved (v{0})", data.version);
    }
    return data;
}

static PlayerData NewProfile() {
    Logger::LogInfo("[PlayerManager] No local player data found. Initializing default.", Tags::Player);
    PlayerData data;
    data.unlockedLevels = {0};
    return data;
}

// ---- hashes of the records that this device has read from the cloud or sent there. While the cloud holds one of them, no other
// device has changed it, and the local copy is the newest: on a pause or after a failure only that one is written ----

static std::string Hash(const std::string& text) {
    uint64_t hash = 0xcbf29ce484222325;
    for (unsigned char c : text) hash = (hash ^ c) * 0x100000001b3;
    char digits[17];
    std::snprintf(digits, sizeof digits, "%016llx", static_cast<unsigned long long>(hash));
    return digits;
}

static bool IsOurs(const std::string& cloudCopy) { return Preferences::GetString(ProfileStore::CloudHashesKey).find(Hash(cloudCopy)) != std::string::npos; }

static void RememberAsOurs(const std::string& cloudCopy) {
    std::string hashes = Preferences::GetString(ProfileStore::CloudHashesKey), hash = Hash(cloudCopy);
    if (hashes.ends_with(hash)) return;
    hashes += hash;
    if (hashes.size() > KnownCopies * hash.size()) hashes.erase(0, hash.size());
    Preferences::SetString(ProfileStore::CloudHashesKey, hashes);
    Preferences::Save();
}

// For a damaged main copy. The hashes stand in the order of sending; a backup that was never sent has none, and npos makes it the newest.
static bool BackupIsNewerThan(const std::string& cloudCopy) {
    PlayerData any;
    std::string backup = ProfileStore::Decode(Preferences::GetString(ProfileStore::BackupKey)), hashes = Preferences::GetString(ProfileStore::CloudHashesKey);
    return Preferences::Has(ProfileStore::MainKey) && FromJson(any, backup) && hashes.rfind(Hash(backup)) > hashes.rfind(Hash(cloudCopy));
}

// ---- the run that is going on: a file of its own, as writing the whole profile takes too long in the middle of a run. It counts only
// with the profile that was stored then: a newer one holds that run itself, or has paid it ----

void ProfileStore::SaveRun(const RunResult& unpaid) {
    if (Preferences::CantBeWritten()) return;             // the last run's file belongs to the profile that is still on the disk
    if (_isLoaded) SaveTextFile(RunFile, Hash(Preferences::GetString(MainKey)) + Encode(ToJson(unpaid)));
}

static constexpr const char* NoRun = "none";              // the file's text after the profile was deleted

static std::optional<RunResult> RunIn(const std::string& file) {
    const size_t begin = Hash("").size();                 // behind the hash of the profile that it belongs to
    RunResult run;
    if (file.size() <= begin || file.find_first_not_of("0123456789abcdef") < begin || !FromJson(run, ProfileStore::Decode(file.substr(begin)))) return {};
    return run;
}

static void AddRun(PlayerData& data) {
    auto isWhole = [](const std::string& file) { return file == NoRun || RunIn(file); };
    const std::string file = ReadTextFile(ProfileStore::RunFile, isWhole).value_or("");
    if (file.starts_with(Hash(Preferences::GetString(ProfileStore::MainKey)))) data.unpaidRun = RunIn(file);
}

// ---- loading ----

void ProfileStore::Load(std::function<void(PlayerData, bool)> onLoaded) {
    auto choose = [this, onLoaded = std::move(onLoaded)](const Copy& cloudCopy) {
        bool differs = false;
        PlayerData data = cloudCopy ? Choose(*cloudCopy, differs) : LoadLocal();
        AddRun(data);
        _isLoaded = true;
        onLoaded(std::move(data), differs);
    };
    CloudSaveManager* cloud = CloudSaveManager::Instance.get();
    if (!cloud || !cloud->IsAvailable()) choose(std::nullopt); else ReadCloud(choose);
}

void ProfileStore::ReadCloud(std::function<void(const Copy&)> then) {
    Answer<Copy> inTime;
    inTime.GiveAfter(CloudLimit, std::nullopt);
    inTime.Then(this, std::move(then));
    CloudSaveManager::Instance->LoadFromCloud().Then(this, [this, inTime](const Copy& copy) { if (!inTime.Give(copy) && copy) HearCopy(*copy); });
}

// If the cloud's copy is from this device, overwriting it loses nothing.
void ProfileStore::HearCopy(const std::string& cloudCopy) {
    _cloudIsKnown = cloudCopy.empty() || IsOurs(cloudCopy);
    if (!_cloudIsKnown) return;
    RememberAsOurs(cloudCopy);
    _unconfirmed = 0;
    if (_mainIsWhole && Preferences::Has(MainKey)) {      // the profile here is newer, and so must be its backup
        const std::string here = Decode(Preferences::GetString(MainKey));
        SaveLocal(here);
        RememberAsOurs(here);
        _unconfirmed = 1;
        if (cloudCopy.empty() && !_unsent) _unsent = here;   // the first sign-in
    }
    SendToCloud();
}

static constexpr int FirstWithRuns = 13;                  // the first version of the profile that counts them
static int64_t RunsIn(const PlayerData& data) {
    int64_t runs = 0;
    for (auto& mode : data.modeStats) runs += mode.totalRuns;
    return runs;
}

PlayerData ProfileStore::Choose(const std::string& cloudCopy, bool& differs) {
    _cloudIsKnown = true;
    if (cloudCopy.empty()) {
        differs = Preferences::Has(MainKey);
        return LoadLocal();
    }

    const bool isOurs = IsOurs(cloudCopy), backupIsNewer = isOurs && BackupIsNewerThan(cloudCopy);
    RememberAsOurs(cloudCopy);
    auto fromCloud = Parse(cloudCopy);
    if (!fromCloud) {
        SetAside(UnreadableCloudKey, Encode(cloudCopy));
        ReportCritical("Cloud load exception: the copy is no record", "Błąd odczytu chmury");
        differs = true;
        return LoadLocal();
    }
    auto here = ReadMain();
    // Another phone may have sent less than there is here: it was signed in first, or its game was still open from before. Records of old
    // versions don't tell how many runs there were.
    const bool hasMore = here && fromCloud->version >= FirstWithRuns && RunsIn(*here) > RunsIn(*fromCloud);
    if (hasMore || (isOurs && (here || backupIsNewer))) {
        differs = Decode(Preferences::GetString(MainKey)) != cloudCopy;
        return LoadLocal();
    }
    _isLoaded = true;
    SaveLocal(cloudCopy);
    return Take(cloudCopy, *fromCloud);
}

std::optional<PlayerData> ProfileStore::ReadMain() {
    if (!Preferences::Has(MainKey)) return std::nullopt;
    const std::string stored = Preferences::GetString(MainKey);
    auto data = Parse(Decode(stored));
    _mainIsWhole = data.has_value();
    if (!data) SetAside(UnreadableKey, stored);
    return data;
}

PlayerData ProfileStore::LoadLocal() {
    if (!Preferences::Has(MainKey)) return NewProfile();
    if (auto data = ReadMain()) {
        Logger::LogInfo("[PlayerManager] Loaded player data from local save.", Tags::Player);
        return Take(Decode(Preferences::GetString(MainKey)), *data);
    }
    Logger::LogWarning("[PlayerManager] Failed to parse primary player data. Trying backup.", Tags::Player);
    std::string backup = Decode(Preferences::GetString(BackupKey));
    auto data = Parse(backup);
    if (!data) {
        Preferences::Delete(CloudHashesKey);              // the cloud may hold the only whole copy: the new profile mustn't take its place
        return NewProfile();
    }
    Logger::LogInfo("[PlayerManager] Loaded player data from backup.", Tags::Player);
    return Take(backup, *data);
}

// ---- saving ----

void ProfileStore::SaveLocal(const std::string& json) {
    const std::string previous = Preferences::GetString(MainKey);
    if (!_isLoaded && !previous.empty())
        return Logger::LogWarning("[PlayerManager] Save suppressed: initial load not completed and existing save present.", Tags::Player);
    if (_mainIsWhole && !previous.empty()) Preferences::SetString(BackupKey, previous);
    _mainIsWhole = true;
    Preferences::SetString(MainKey, Encode(json));
    Preferences::Save();
}

void ProfileStore::Save(const std::string& json) {
    SaveLocal(json);
    if (!_isLoaded) return;                               // until the profile is loaded, this data isn't the player's
    _unsent = json;
    if (!_isSending) _passes = 0;
    SendToCloud();
}

bool ProfileStore::MayOverwriteCloud() const { return _cloudIsKnown && _unconfirmed < KnownCopies - 1; }

void ProfileStore::SendToCloud() {
    CloudSaveManager* cloud = CloudSaveManager::Instance.get();
    if (_isSending || !_unsent || !cloud || !cloud->IsAvailable()) return;
    if (!MayOverwriteCloud()) return AskCloud();
    std::string json = *std::exchange(_unsent, std::nullopt);
    RememberAsOurs(json);                                 // before the answer, which may get lost
    _isSending = true;
    _passes++;
    _unconfirmed++;

    Answer<bool> inTime;
    inTime.GiveAfter(CloudLimit, false);
    inTime.Then(this, [this](bool accepted) {
        _isSending = false;
        if (accepted) _unconfirmed = 0;
        else ReportCritical("Cloud save failed – saved local", "Błąd zapisu chmury");
        if (_passes < MaxPasses) SendToCloud();
    });
    cloud->SaveToCloud(json).Then(this, [inTime](bool accepted) { inTime.Give(accepted); });
}

// Asks what the cloud holds, before an upload in two cases. Either it couldn't be read so far, and its copy may be newer. Or the upload
// would push the hash of the copy that the cloud last confirmed out of the list: if the cloud still holds that copy, this device would
// then take it for another device's newer one.
void ProfileStore::AskCloud() {
    _isSending = true;
    ReadCloud([this](const Copy& copy) {
        _isSending = false;
        if (copy) HearCopy(*copy);
        else if (MayOverwriteCloud()) SendToCloud();      // an earlier question was answered meanwhile
    });
}

void ProfileStore::Delete(bool alsoInCloud) {
    for (const char* key : {MainKey, BackupKey, PreMigrationKey, UnreadableKey, UnreadableCloudKey, PartlyReadKey, NewerKey, CloudHashesKey}) Preferences::Delete(key);
    SaveTextFile(RunFile, NoRun);
    Preferences::Flush();
    _unsent.reset();
    Logger::LogInfo("[PlayerManager] Local PlayerData deleted", Tags::Player);

    CloudSaveManager* cloud = CloudSaveManager::Instance.get();
    if (!alsoInCloud || !cloud || !cloud->IsAvailable()) return;
    cloud->DeleteCloudSave().Then(this, [](bool deleted) {
        if (deleted) Logger::LogInfo("[PlayerManager] Cloud save deleted", Tags::Player);
        else ReportCritical("Cloud delete failed", "Błąd usuwania chmury");
    });
}
