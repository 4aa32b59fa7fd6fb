/*
 * Writes timed events into an animator's clips and passes them on when they fire. The name that
 * RegisterAniEventHandler writes into a clip has to match the operation that Fields publishes, or
 * the event finds no method.
 */
#include "client/characters/animation/AnimationEventControl.h"

#include "client/characters/animation/KinetraControl.h"
#include "client/lua/calls/CallLuaMethodManager.h"

namespace Ombrin::Common {

void AnimationEventControl::RegisterAniEventHandler(const std::string& animName, float startTime, float loopInterval) {
    const engine::Ref<engine::Animator> animator = GetComponent<engine::Animator>();
    if (animName.empty() || !animator || !animator->Controller())
        return;
    // The search goes on after a match, so clips that share the name are all served. The event
    // carries that name as its text.
    for (const engine::Ref<engine::AnimationClip>& clip : animator->Controller()->Clips()) {
        if (clip->Name() == animName)
            KinetraControlUtil::AddClipEvents(*clip, "ActionAniEvent", animName, startTime, loopInterval);
    }
}

void AnimationEventControl::Fields(engine::FieldList& fields) {
    fields.Operation("ActionAniEvent", &AnimationEventControl::ActionAniEvent);
}

void AnimationTriggerEvent::OnLevelUpEvent() {
    CallLuaMethodManager::PlayLevelUpEffect();
}

void AnimationTriggerEvent::Fields(engine::FieldList& fields) {
    fields.Operation("OnLevelUpEvent", &AnimationTriggerEvent::OnLevelUpEvent);
}

}
