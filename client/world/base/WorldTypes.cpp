#include "client/world/base/WorldTypes.h"

#include "client/world/camera/CameraCollider.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/camera/CameraShake.h"

namespace Ombrin {

void AddWorldTypes() {
    engine::Types::Add<CameraStateInfoList, CameraControl, CameraShake, CameraCollider>();
}

}
