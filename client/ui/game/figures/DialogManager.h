#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/core/base/BaseManager.h"
#include "engine/frame/Frame.h"
#include "engine/render/Camera.h"

namespace Ombrin {

// Shows who speaks in a conversation: a figure on a layer of its own, the panel's camera before it and a light on it.
// Meanwhile the game camera draws nothing.
class DialogManager : public Singleton<DialogManager> {
    using Vector3 = engine::Vector3;
    using Camera = engine::Ref<engine::Camera>;

public:
    // A creature, by its sheet. Without a place it stands where the nearest such creature is, or before the player.
    // While the same one goes on speaking nothing changes.
    void InitNpcDialogCamera(const Camera& camera, std::int32_t npcId, Vector3 pos, Vector3 rot);
    // A copy of the player, where he is unless place and rotation are given.
    void InitUserDialogCamera(const Camera& camera, Vector3 pos, Vector3 rot);
    // Off: the conversation is over.
    void SetDialogCameraActive(const Camera& camera, bool active);

    void OnUpdate(float frameTime) override;
    void OnReConnect() override { Release(); }
    void Clear() override { Release(); }

private:
    static constexpr int AfterInterface = -50;
    struct View {
        Vector3 position{0}, angles{0};
    };

    View CreateNpcInstance(std::int32_t npcId, Vector3 pos, Vector3 rot);
    void PlaceNpc(std::int32_t npcId, Vector3 pos, Vector3 rot) const;
    void SetCamera(const Camera& camera, const View& view);
    void PlaceCamera() const;
    void PlayBirth(const std::string& entrance);
    void Release();

    engine::Ref<Common::CharacterInstance> m_actorInstance;
    std::int32_t m_curNpcId = 0;
    // The player's copy.
    std::optional<std::int32_t> m_entity;
    // The creature's entrance plays, in its first frame, and this comes after it.
    bool m_isPlayingBorn = false;
    bool m_firstFrame = false;
    std::string m_defaultAnimName;

    Camera m_camera;
    View m_view;
    // The camera stands below its panel, which moves when the window gets another shape.
    engine::PhaseStep m_placeCamera{engine::Phase::Drawing, [this] { PlaceCamera(); }, AfterInterface};
};

}
