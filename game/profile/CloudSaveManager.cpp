/*
 * Writes, reads and empties one saved game through the signed-in games service. Each request
 * returns an Answer: a refusal fills it before it is returned, and otherwise the service's
 * callback fills it later. Saving and deleting share Write, and an empty text is what marks a
 * deleted save. Failures are logged here, so callers only need to look at the answer.
 */
#include "game/profile/CloudSaveManager.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "game/core/IGamesService.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SingleInstance.h"

COMPONENT(CloudSaveManager)
void CloudSaveManager::Awake() { BecomeInstance(this); }

// Write and LoadFromCloud use the service without another null check, so they must ask this first.
bool CloudSaveManager::IsAvailable() const {
    auto* games = ServiceLocator::Get<IGamesService>();
    return games && games->IsSignedIn();
}

static void SayNotSignedIn() { Logger::LogError("[CloudSave] Google Play Games not available. Is user signed in?"); }

Answer<bool> CloudSaveManager::SaveToCloud(const std::string& data) {
    // Empty data is refused because writing it is exactly what DeleteCloudSave does: it would wipe
    // the player's cloud copy.
    if (!data.empty()) return Write(data);
    Logger::LogWarning("[CloudSave] Cannot save null or empty data.");
    Answer<bool> refused;
    refused.Give(false);
    return refused;
}

// Goes straight to Write, since SaveToCloud would refuse the empty text.
Answer<bool> CloudSaveManager::DeleteCloudSave() { return Write(""); }

Answer<bool> CloudSaveManager::Write(const std::string& data) {
    Answer<bool> accepted;
    if (!IsAvailable()) {
        SayNotSignedIn();
        accepted.Give(false);
        return accepted;
    }
    // The description carries the time in UTC, so it doesn't depend on the time zone of the
    // device.
    std::string description = Format("Save {0:yyyy-MM-dd HH:mm}", Time::UtcDate());
    // The callback holds its own copy of the answer, because the local one is gone once this
    // method returns. It has to give a value on failure too, or the caller would wait forever.
    ServiceLocator::Get<IGamesService>()->WriteSavedGame(SaveName, description, data).Then(this, [accepted](GamesStatus status) {
        if (status == GamesStatus::Success) Logger::LogInfo("[CloudSave] Google Play save successful.");
        else Logger::LogError("[CloudSave] Google Play save failed: " + EnumName(status));
        accepted.Give(status == GamesStatus::Success);
    });
    return accepted;
}

Answer<std::optional<std::string>> CloudSaveManager::LoadFromCloud() {
    Answer<std::optional<std::string>> copy;
    if (!IsAvailable()) {
        SayNotSignedIn();
        copy.Give(std::nullopt);
        return copy;
    }
    ServiceLocator::Get<IGamesService>()->ReadSavedGame(SaveName).Then(this, [copy](const SavedGame& read) {
        bool success = read.status == GamesStatus::Success;
        if (success) Note("", "[CloudSave] Google Play load successful. Size: {0} bytes", read.bytes.size());
        else Logger::LogError("[CloudSave] Google Play read failed: " + EnumName(read.status));
        // A successful read of an empty save gives an empty text, not nullopt, so callers can tell
        // "nothing saved" from "couldn't read".
        copy.Give(success ? std::optional(read.bytes) : std::nullopt);
    });
    return copy;
}
