// What a magnet can pull.
#pragma once
class GameObject;

class IMagnetizable {
public:
    virtual ~IMagnetizable() = default;
    virtual void StartMagnet(GameObject* target, float speed) = 0;   // `speed` is in world units per second
};
