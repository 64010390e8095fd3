// Where the camera would like to be: at the height of what it follows, eased, and looking ahead of a fall.
#pragma once
#include "engine/scene/assets.h"

class CameraFollowSettingsSO : public Asset {
public:
    float smoothTimeDown = 0.05f, smoothTimeUp = 0.2f;    // seconds
    float smoothTimeUpOnGround = 0;                       // applies while the target stands or runs. With 0, it is the same as in the air
    bool enableFallLookAhead = true;
    float fallVelocityThreshold = -2;                     // the camera looks ahead of a fall that is faster than this
    float maxFallLookAhead = 3;
    float fallLookAheadMultiplier = 0.15f;                // units for each unit per second of the fall
    float lookAheadSmoothTime = 0.2f;
    float edgeMargin = 0;                                 // the least distance of the target to the picture's edge
    float edgeZone = 0;                                   // width of the zone before that margin in which the camera catches up; 0: off
    float roadMargin = 0;                                 // the least distance of where the target will land to the lower edge; 0: off
    float highJumpMargin = 0;                             // a jump that leaves less height of the picture than this moves the camera back; 0: off
    float farthest = 1.3f;                                // it goes back to at most this multiple of its distance
    bool useUnscaledTime = true;
    void Describe(Fields& f);
};

class CameraFollow : public Component {
public:
    Ref<CameraFollowSettingsSO> settings;
    bool followEnabled = true;
    Ref<GameObject> followTarget;

    struct Surroundings {                                 // what lies around the target in this frame
        bool isOnGround = false;
        float viewAbove = Infinity, viewBelow = Infinity; // units from the follow position to the picture's edges
        float roadBelow = 0, roadAhead = 0;               // height of the road below the target, and the lowest one where it may land
    };

    void InitializeAt(Vec3 position);
    void SetFollowTarget(GameObject* target, bool snap, Vec3 currentCameraPosition);   // without snap the camera glides there
    void UpdateFollow(float deltaTime, Vec3 currentCameraPosition, const Surroundings& around);   // the camera manager calls this once per frame
    bool HasActiveFollow() const { return followEnabled && followTarget; }
    float Distance() const { return _distance; }          // a factor: above 1 while a jump is too high for the picture
    Vec3 LastFollowPosition() const { return _lastFollowPos + Vec3{0, _edgeCorrection + _behind}; }

    void Describe(Fields& f);
private:
    float EdgeCorrection(float ahead, const Surroundings& around) const;   // the units by which the target would come too near to the edge

    Vec3 _lastFollowPos;                                  // the smoothed position, without the edge correction
    float _edgeCorrection = 0;
    float _behind = 0, _behindVelocity = 0;               // what the edge correction still has to make up for after a portal
    bool _hasFollowPos = false;
    float _velocity = 0, _currentLookAheadY = 0, _lookAheadVelocity = 0, _lastTargetY = 0;
    float _lastGroundY = 0, _aboveRoad = 0;               // where the target stood last, and how high above the road that was
    float _distance = 1, _distanceVelocity = 0;
};
