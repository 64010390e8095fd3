#pragma once
class GameObject;

// What a magnet can pull.
class IMagnetizable {
public:
    virtual ~IMagnetizable() = default;
    virtual void StartMagnet(GameObject* target, float speed) = 0;   // in world units per second
};
