/*
 * Packs the content folder of the source tree into the client's folders and opens the result
 * through the resource processor. The constructor registers the component types first and opens
 * the content last, so that the types are known by the time objects are read.
 */
#include "tests/support/content/ContentWorld.h"

#include "client/characters/actors/CharacterTypes.h"
#include "client/characters/models/FigureTypes.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/typed/ResourceTypes.h"
#include "engine/animation/AnimationTypes.h"
#include "engine/files/Folders.h"
#include "engine/particles/ParticleTypes.h"
#include "engine/render/RenderTypes.h"
#include "engine/skin/SkinTypes.h"
#include "tests/support/folders/Folders.h"
#include "tools/packer/Packer.h"

using namespace Ombrin;

void OpenContent() {
    Packer(SourceFolder() + "/content").Pack(ResourcePath::persistentBundlePath(), engine::Folders::BuiltIn());
    // The outcome comes through a callback, which does nothing here; the steps afterwards let the
    // work go on.
    Common::Resource::ResourceProcessor::GetInstance().InitResources(engine::Delegate<void(bool)>([](bool) {}));
    PackageWorld::Step(20);
}

ContentWorld::ContentWorld() {
    engine::AddRenderTypes();
    engine::AddAnimationTypes();
    engine::AddSkinTypes();
    engine::AddParticleTypes();
    AddCharacterTypes();
    AddFigureTypes();
    AddResourceTypes();
    OpenContent();
}
