// Flies from point to point and shoots at the player.
#pragma once
#include "game/hazards/ObstacleBase.h"
#include <vector>

class Template;

class DroneObstacle final : public ObstacleBase {
public:
    std::vector<Ref<GameObject>> patrolPoints;            // in this order, then from the first again
    float speed = 2;                                      // world units per second
    Ref<GameObject> face;                                 // the picture, which leans the way the drone flies
    float lean = 0;                                       // how far it leans, in degrees
    float shootInterval = 2;                              // seconds
    Ref<Template> bulletPrefab;
    Ref<GameObject> shootPoint;

    Vec3 Heading() const;                                 // units per second towards the next patrol point

    void OnEnable() override;
    void Update() override;
    void Describe(Fields& f);
protected:
    void OnPlayerHit(GameObject* player) override;
private:
    void Patrol(float deltaTime);
    void LeanForward(float deltaTime);
    void ShootAtPlayer(float deltaTime);
    int _currentTarget = 0;
    float _leaning = 0;                                   // how far it leans now, in degrees to the right
    float _shootTimer = 0;
};
