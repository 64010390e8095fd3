// The cloud copy of the player's profile: one saved game of the games service.
#pragma once
#include "engine/scene/answer.h"
#include "engine/scene/component.h"

class CloudSaveManager : public Component {
public:
    static inline Ref<CloudSaveManager> Instance;
    static constexpr const char* SaveName = "player_save";

    bool IsAvailable() const;                             // the player is signed in
    Answer<bool> SaveToCloud(const std::string& data);    // whether it was accepted
    Answer<std::optional<std::string>> LoadFromCloud();   // nullopt when it can't be read; empty when there is none
    Answer<bool> DeleteCloudSave();                       // leaves an empty one

    void Awake() override;
private:
    Answer<bool> Write(const std::string& data);
};
