// The state of an object and its children at one moment, so that a pool can restore it: described plain values, the assets
// they use (such as pictures and materials), what is enabled or hidden, tags, layers and positions. References to objects stay
// as they are, and so does what was added since.
#pragma once
#include "engine/scene/object.h"
#include <memory>

class Snapshot {
public:
    explicit Snapshot(GameObject* top);
    void Restore() const;                                 // restores everything but the position of the top object, which the pool's user sets. Allocates nothing
private:
    struct Part {
        Ref<GameObject> object;
        std::string tag;
        int layer;
        bool active;
        Vec3 position, scale;
        Quat rotation;
    };
    struct Values {
        Ref<Component> component;
        std::unique_ptr<Component> kept;                  // this component belongs to no object: it only holds the values
        bool enabled;
    };
    std::vector<Part> _parts;                             // the top object comes first
    std::vector<Values> _values;
};
