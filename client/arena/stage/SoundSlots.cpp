/*
 * Plays short sounds on audio sources that are kept for reuse. Play takes an idle source with the
 * same clip, or creates one, and notes when it will end; Free moves those past their end to the
 * idle list. Both need times of the same clock, and without regular calls of Free a limited set
 * fills up and stays silent.
 */
#include "client/arena/stage/SoundSlots.h"

#include "client/platform/media/SoundManager.h"

namespace Vortak {

using engine::AudioClip;
using engine::AudioSource;
using engine::Ref;

void SoundSlots::Play(engine::Transform& home, const Ref<AudioClip>& clip, double now) {
    if (!clip || m_playing.size() >= m_most)
        return;
    const Ref<AudioSource> source = Take(home, clip);
    // What the player has set for all sounds of fights.
    source->SetVolume(Ombrin::SoundManager::GetInstance().GetVolume(Ombrin::ESoundType::ESound_Skill));
    source->Play();
    m_playing.push_back({source, now + clip->Length()});
}

Ref<AudioSource> SoundSlots::Take(engine::Transform& home, const Ref<AudioClip>& clip) {
    // Matches by clip, because a source gets its clip only when it is created.
    const auto idle =
        std::ranges::find_if(m_idle, [&](const auto& source) { return source && source->Clip() == clip; });
    if (idle != m_idle.end()) {
        const Ref<AudioSource> source = *idle;
        m_idle.erase(idle);
        return source;
    }
    const Ref<AudioSource> source = engine::Object::Create("AudioSource", &home)->AddComponent<AudioSource>();
    source->GetTransform().SetLocalPosition(engine::Vector3(0));
    source->playsOnCreation = false;
    source->SetClip(clip);
    return source;
}

void SoundSlots::Free(double now) {
    // The predicate is asked once for each slot, so no source gets into the idle list twice.
    std::erase_if(m_playing, [&](const Slot& slot) {
        const bool hasEnded = now > slot.endTime;
        if (hasEnded)
            m_idle.push_back(slot.source);
        return hasEnded;
    });
}

}
