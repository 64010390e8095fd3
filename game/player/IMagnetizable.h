// What knows itself how to answer a magnet: most things fly to it, and some stay where they are.
#pragma once
class GameObject;

class IMagnetizable {
public:
    virtual ~IMagnetizable() = default;
    virtual void StartMagnet(GameObject* target, float speed) = 0;   // `speed` is in world units per second
};
