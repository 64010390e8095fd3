#include "game/core/ViewEdges.h"
#include "game/core/ICameraService.h"
#include "game/core/ServiceLocator.h"

Camera* RunCamera() {
    auto* cameras = ServiceLocator::Get<ICameraService>();
    Camera* camera = cameras ? cameras->GameplayCam() : nullptr;
    return camera ? camera : Camera::Main();
}
