/*
 * Writes small packages for figures and opens them, so that tests can assemble characters without
 * real content. The constructor registers the component types, writes skeletons, parts and clips
 * as JSON, and then calls Start. Dressed and Wolf describe a figure to ask for, and Load runs
 * frames in which the managers can bring it in.
 */
#include "tests/support/characters/FigureWorld.h"

#include "client/characters/actors/ActorAssembleManager.h"
#include "client/characters/actors/CharacterTypes.h"
#include "client/core/base/ComponentPoolManager.h"
#include "client/core/base/XjClockMgr.h"
#include "engine/animation/AnimationTypes.h"
#include "engine/frame/Frame.h"
#include "engine/render/RenderTypes.h"
#include "engine/skin/SkinTypes.h"

using namespace Ombrin;
using namespace Ombrin::Common;

namespace {

std::string Clip(float length, bool loops) {
    // The placeholders are numbered because the length is used twice: as the clip's own and as the
    // time of the last key. At 0.5 the pelvis rises from 0 to 1 in half a second.
    return engine::Format(
        R"({"type":"engine.AnimationClip","fields":{"loops":{1},"length":{0},"curves":[{"path":"Bip001 Pelvis",
        "property":"localPosition.y","curve":[[0,0],[{0},1]]}]} })",
        length, loops ? "true" : "false");
}

}

FigureWorld::FigureWorld() {
    engine::AddRenderTypes();
    engine::AddAnimationTypes();
    engine::AddSkinTypes();
    AddCharacterTypes();
    // The hero, the giant and the wolf share this skeleton. The names of its children have to
    // match the bone paths listed here and the path of the curve in Clip.
    const std::string skeleton = R"({"components":[{"type":"engine.Animator"},{"type":"Ombrin.CharacterBoneInfo",
        "fields":{"bones":[{"type":"Default","bone":"Bip001 Pelvis"},{"type":"RightWeapon","bone":"Bip001 Pelvis/Hand"}]}}],
        "children":[{"name":"Bip001 Pelvis","position":[0,1,0],"children":[{"name":"Hand","position":[1,0,0]}]}]})";
    const std::string part = R"({"components":[{"type":"engine.MeshRenderer"}]})";
    const std::string folder = "prefab/character/";
    for (const char* const name : {"hero", "giant"})
        Write(folder + "bone/" + name + ".bundle", {{std::string(name) + ".object", skeleton}});
    for (const char* const name : {"robe", "coat", "sword", "hair"})
        Write(folder + "mesh/" + name + ".bundle", {{std::string(name) + ".object", part}});
    Write(folder + "prefab/wolf.bundle", {{"wolf.object", skeleton}});
    Write("prefab/item/mesh/lamp.bundle", {{"lamp.object", part}});
    const struct {
        const char* name;
        float length;
        bool loops;
    } clips[] = {{"stand", 1, true}, {"hit", 0.5f, false}, {"run", 1.5f, true}};
    // The giant has no clips of its own, which is why Dressed names "hero" as the animator for
    // either skeleton.
    for (const char* const model : {"hero", "wolf"}) {
        for (const auto& clip : clips)
            Write(folder + "animation/" + model + "/" + clip.name + ".bundle",
                  {{std::string(clip.name) + ".data", Clip(clip.length, clip.loops)}});
    }
    Start();
}

std::shared_ptr<CharacterResInfo> FigureWorld::Dressed(const std::string& body, const std::string& skeleton) {
    auto info = std::make_shared<CharacterResInfo>();
    info->m_ActorBone = skeleton;
    info->m_ActorAnimator = "hero";
    // A test that needs "hit" or "run" adds it to the info that it gets back.
    info->m_ActorAnimationList = {"stand"};
    info->AddActorElementInfo(EActorElementType::EActorElement_Body, body);
    info->AddActorElementInfo(EActorElementType::EActorElement_Weapon, "sword");
    return info;
}

std::shared_ptr<SimpleCharacterResInfo> FigureWorld::Wolf() {
    auto info = std::make_shared<SimpleCharacterResInfo>("wolf");
    info->m_ActorAnimationList = {"stand"};
    return info;
}

void FigureWorld::Frame(double seconds) {
    // The client's managers are updated first, and the engine's step closes the frame.
    Resource::ActorAssembleManager::GetInstance().DoUpdate(static_cast<float>(seconds));
    ComponentPoolManager::GetInstance().DoUpdate(static_cast<float>(seconds));
    XjClockMgr::GetInstance().DoUpdate(static_cast<float>(seconds));
    BaseManager::UpdateAll(static_cast<float>(seconds));
    engine::Frame::Step(seconds);
}

void FigureWorld::Load(int frames) {
    // The number is fixed beforehand: by default 20 frames of 0.06, or 1.2 seconds. A caller with
    // more to load passes a higher one.
    for (int i = 0; i < frames; ++i)
        Frame(0.06);
}
