/*
 * Plays particle effects while they are seen and thins them out by effect level. The visibility
 * component turns its renderer's two events into play and stop, and AddSceneFxVisiable puts that
 * component on an effect of the scene.
 */
#include "client/resources/typed/FxSetting.h"

namespace Ombrin::Common {

using engine::Ref;

void FxVisable::Enabled() {
    const Ref<engine::ParticleRenderer> renderer = GetComponent<engine::ParticleRenderer>();
    if (!renderer)
        return;
    m_seen = renderer->becameVisible.Subscribe(engine::Bind(this, [this] { SetEnable(true); }));
    m_unseen = renderer->becameInvisible.Subscribe(engine::Bind(this, [this] { SetEnable(false); }));
}

void FxVisable::SetEnable(bool enable) {
    const Ref<engine::ParticleSystem> particles = GetComponent<engine::ParticleSystem>();
    // The state is stored even without a particle system. It starts as true, so becoming visible
    // plays nothing until the effect has been unseen once.
    if (std::exchange(m_enable, enable) == enable || !particles)
        return;
    if (enable)
        particles->Play();
    else
        particles->Stop(true, engine::Living::Vanishes);
}

void FxSetting::ApplyFx2Low(int level) {
    for (FxResSet& part : m_FxResSetList) {
        if (!part.gameobject)
            continue;
        // With fxlevel 5, bits 0 and 2 are set: levels 0 and 2 keep the part, level 1 destroys it.
        // The emptied reference makes later calls pass it over.
        if (part.IsPlay(level))
            part.gameobject->SetActive(true);
        else
            std::exchange(part.gameobject, nullptr)->Destroy();
    }
}

std::vector<Ref<engine::Renderer>> FxSetting::render_list() const {
    auto renderers = GetObject().GetComponentsInChildren<engine::Renderer>();
    std::erase_if(renderers, [](const Ref<engine::Renderer>& renderer) { return !renderer->MainMaterial(); });
    return renderers;
}

void FxSetting::AddSceneFxVisiable() {
    const Ref<engine::ParticleSystem> particles = GetComponent<engine::ParticleSystem>();
    // A second call ends here, so the events are never subscribed to twice.
    if (!particles || GetComponent<FxVisable>())
        return;
    // The effect's own system only tells whether it is seen.
    particles->plan.most = 0;
    if (const Ref<engine::ParticleRenderer> renderer = GetComponent<engine::ParticleRenderer>())
        renderer->SetEnabled(true);
    AddComponent<FxVisable>();
}

}
