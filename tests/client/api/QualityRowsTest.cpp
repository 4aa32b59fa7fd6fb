#include "client/api/ClientApi.h"
#include "client/characters/effects/FxManager.h"
#include "client/characters/graphics/GraphicToggleSetting.h"
#include "client/entities/combat/LogicStates.h"
#include "client/entities/manager/EntityManager.h"
#include "client/platform/media/SoundManager.h"
#include "client/world/camera/CameraShake.h"
#include "engine/object/ObjectWorld.h"

#include <gtest/gtest.h>

using namespace Ombrin;
using Common::FxManager;

TEST(QualityRowsTest, EverySettingOfThePlayerArrivesWhereItCounts) {
    std::optional<LuaState> scripts(std::in_place);
    AddClientToScripts(*scripts);
    const auto camera = engine::Object::Create("camera")->AddComponent<GraphicToggleSetting>();
    const auto hides = [](FxManager::Hidden what) { return [=] { return FxManager::GetInstance().IsHidden(what); }; };
    const EntityManager& entities = EntityManager::GetInstance();
    const SoundManager& sounds = SoundManager::GetInstance();
    const struct {
        const char* call;
        std::function<bool()> isSo;
    } cases[] = {
        {"SetPlayerCount(7)", [&] { return entities.maxPlayerCount() == 7; }},
        {"SetFxLevel(1)", [] { return FxManager::s_FxLevel == 1; }},
        {"SetCameraColor(4)", [&] { return camera->s_color_grading == 4; }},
        {"SetAntiLevel(2)", [&] { return camera->s_anti == 2; }},
        {"SetResolution(0.5)", [&] { return camera->s_resolution_scale == 0.5f; }},
        {"SetBloom(true)", [&] { return camera->s_enable_bloom; }},
        {"SetMotionBlur(true)", [&] { return camera->s_motion_blur; }},
        {"SetAutoXp(false)", [] { return !LogicUserAutoFightState::s_autoXp; }},
        {"SetMusicEnable(false)", [&] { return !sounds.enableMusic(); }},
        {"SetMusicVolume(0.25)", [&] { return sounds.musicVolume() == 0.25f; }},
        {"SetAudioEnable(false)", [&] { return !sounds.enableSound(); }},
        {"SetAudioVolume(0.75)", [&] { return sounds.soundVolume() == 0.75f; }},
        {"DisablePlayerFx(true)", hides(FxManager::Hidden::Players)},
        {"DisableAllFx(true)", hides(FxManager::Hidden::All)},
        {"DisableChibangFx(true)", hides(FxManager::Hidden::Wings)},
        {"DisableMountFx(true)", hides(FxManager::Hidden::Mounts)},
        {"DisableFashion(true)", [&] { return entities.disableFashion(); }},
        {"DisableFabao(true)", [&] { return !entities.showFabao(); }},
        {"DisableHuoban(true)", [&] { return !entities.canShowPet(); }},
        {"DisableZhenping(true)", [] { return bool(CameraShake::s_DisableCameraShake); }},
    };
    for (const auto& [call, isSo] : cases) {
        EXPECT_FALSE(isSo()) << call;
        scripts->Run({std::string("SystemSettingManager.") + call}, "=test");
        EXPECT_TRUE(isSo()) << call;
    }
    scripts.reset();
    engine::ObjectWorld::ClearScene();
    engine::EndServices();
}
