// The cloud copy of the player's profile: one saved game of the games service.
#pragma once
#include "engine/scene/answer.h"
#include "engine/scene/component.h"

class CloudSaveManager : public Component {
public:
    static inline Ref<CloudSaveManager> Instance;
    static constexpr const char* SaveName = "player_save";

    bool IsAvailable() const;                             // true if the player is signed in
    Answer<bool> SaveToCloud(const std::string& data);    // answers whether the cloud has accepted it
    Answer<std::optional<std::string>> LoadFromCloud();   // nullopt if it can't be read, and an empty text if nothing was saved
    Answer<bool> DeleteCloudSave();                       // leaves an empty saved game

    void Awake() override;
private:
    Answer<bool> Write(const std::string& data);
};
