/*
 * Keeps small scenery in motion, by frame calls and by a task that sleeps between its steps. Clip
 * speeds are drawn anew each frame, a leader is steered from place to place through the velocity
 * of its body, and a projector steps through pictures on a material made here.
 */
#include "client/world/nature/Animals.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/base/Random.h"
#include "engine/frame/Clock.h"
#include "engine/physics/RigidBody.h"

namespace Ombrin {

using engine::Ref;
using engine::Vector3;

void RestlessAnimal::EachFrame() {
    const Ref<engine::ClipPlayer> player = GetComponent<engine::ClipPlayer>();
    if (!player)
        return;
    for (const auto& clip : player->Clips())
        player->SetSpeed(clip.name, engine::Random::Range(m_slowest, m_fastest));
    if (!player->IsPlaying())
        player->Play();
}

engine::Task FishLeaderScript::Swim() {
    for (;;) {
        for (const Vector3 target : {halfaway, away, halfaway, home})
            co_await SwimTo(target);
    }
}

// Waits a frame even if the target is near already. With all three places together, as their
// defaults of 0 are, Swim would otherwise go round for ever within one frame.
engine::Task FishLeaderScript::SwimTo(Vector3 target) {
    // Wide enough for the default pace: 20 a second for 0.1 seconds is a step of 2, so the fish
    // can't leap over this circle between two looks.
    constexpr float Near = 10;
    // Places that lie close together take their time too.
    co_await engine::NextFrame();
    while (engine::Distance(GetTransform().Position(), target) > Near) {
        if (const Ref<engine::RigidBody> body = GetComponent<engine::RigidBody>())
            body->SetVelocity(engine::Normalized(target - GetTransform().Position()) * speed);
        co_await engine::Seconds(timeDelta);
    }
}

void FishLeaderScript::Fields(engine::FieldList& fields) {
    fields.Add("home", &FishLeaderScript::home);
    fields.Add("halfway", &FishLeaderScript::halfaway);
    fields.Add("away", &FishLeaderScript::away);
    fields.Add("interval", &FishLeaderScript::timeDelta);
    fields.Add("speed", &FishLeaderScript::speed);
}

// Needs a projector and at least one picture; EachFrame makes sure of both before it calls.
void CausticsProjector::MakeMaterial() {
    m_projector->material = engine::MakeAsset<engine::Material>(engine::Shader::Find("Xj/Water/Caustics"));
    m_projector->material->SetName("Caustics Material");
    m_projector->material->Set("_CausticColor", engine::Colour{1, 1, 1, 1});
    m_projector->material->Set("_CausticIntensity", CausticIntensity);
    m_projector->material->Set("_Caustic", images.front());
}

void CausticsProjector::EachFrame() {
    if (!m_projector)
        m_projector = GetComponent<engine::Projector>();
    if (!m_projector || images.empty())
        return;
    // The flag is lowered as it is read, so one request makes one material.
    if (std::exchange(UpdateProjector, false) || !m_projector->material)
        MakeMaterial();
    engine::Material& material = *m_projector->material;
    material.Set("_HeightCut", HeightCut);
    material.Set("_UnderwaterCut", UnderWaterCut);
    material.Set("_CausticsScale", CausticsSize);
    material.Set("_CausticsIntensity", CausticIntensity);
    curTime += engine::Clock::FrameTime();
    if (curTime < Delay)
        return;
    // What is left over is dropped: with a Delay of 0.1 and frames of 0.04 seconds, the picture
    // changes at 0.12 and the count starts from 0 again.
    curTime = 0;
    material.Set("_Caustic", images[curImage]);
    curImage = (curImage + 1) % images.size();
}

void CausticsProjector::Fields(engine::FieldList& fields) {
    fields.Add("images", &CausticsProjector::images);
    fields.Add("delay", &CausticsProjector::Delay);
    fields.Add("intensity", &CausticsProjector::CausticIntensity);
    fields.Add("heightCut", &CausticsProjector::HeightCut);
    fields.Add("underwaterCut", &CausticsProjector::UnderWaterCut);
    fields.Add("scale", &CausticsProjector::CausticsSize);
}

}
