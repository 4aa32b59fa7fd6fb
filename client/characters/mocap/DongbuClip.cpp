#include "client/characters/mocap/DongbuClip.h"

namespace Ombrin {

engine::Ref<engine::AnimationClip> ReadDongbuClip(const std::string& /*name*/, std::string_view /*bytes*/) {
    return {};
}

}
