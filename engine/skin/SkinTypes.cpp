/*
 * Ties .skin files to DecodeSkin and registers the folder's components, so that content can name
 * them.
 */
#include "engine/skin/SkinTypes.h"

#include "engine/assets/AssetTypes.h"
#include "engine/skin/Follower.h"
#include "engine/skin/SkinnedRenderer.h"
#include "engine/skin/SpringBone.h"

namespace engine {

void AddSkinTypes() {
    AssetTypes::Add(".skin", [](std::string bytes) { return DecodeSkin(bytes); });
    Types::Add<SkinnedRenderer, Follower, SpringBone>();
}

}
