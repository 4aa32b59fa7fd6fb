/*
 * Describes the fields of an animation state machine and answers which clips its states play.
 * Lookups of states go through Base(), so an override that stands on a controller answers with the
 * states at the bottom of the chain and not with its own list. Clips take the other way: ClipOf()
 * starts at the outermost override and goes down until a layer has a clip for the state's
 * placeholder.
 */
#include "engine/animation/AnimatorController.h"

namespace engine {

void AnimatorState::Fields(FieldList& fields) {
    fields.Add("name", &AnimatorState::name);
    fields.Add("clip", &AnimatorState::clip);
    fields.Add("placeholder", &AnimatorState::placeholder);
}

void AnimatorCondition::Fields(FieldList& fields) {
    fields.Add("parameter", &AnimatorCondition::parameter);
    fields.Add("kind", &AnimatorCondition::kind, {"above", "below", "trigger"});
    fields.Add("value", &AnimatorCondition::value);
}

void AnimatorTransition::Fields(FieldList& fields) {
    fields.Add("from", &AnimatorTransition::from);
    fields.Add("to", &AnimatorTransition::to);
    fields.Add("conditions", &AnimatorTransition::conditions);
    fields.Add("exitTime", &AnimatorTransition::exitTime);
    fields.Add("seconds", &AnimatorTransition::seconds);
}

void AnimatorController::Fields(FieldList& fields) {
    fields.Add("states", &AnimatorController::states);
    fields.Add("transitions", &AnimatorController::transitions);
}

const std::string& AnimatorState::Placeholder() const {
    if (!placeholder.empty())
        return placeholder;
    return clip ? clip->Name() : name;
}

std::int32_t AnimatorController::Hash(std::string_view stateName) {
    // FNV-1a in 32 bits. It needs unsigned numbers, whose multiplication may wrap around; only the
    // result becomes signed. An empty name gives 2166136261, which is -2128831035 as a signed
    // number.
    std::uint32_t hash = 2166136261u;
    for (const char letter : stateName)
        hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
    return static_cast<std::int32_t>(hash);
}

std::vector<Ref<AnimationClip>> AnimatorController::Clips() const {
    std::vector<Ref<AnimationClip>> clips;
    for (const AnimatorState& state : Base().states) {
        // Asked of this object and not of Base(), so that the clips of overrides count.
        const Ref<AnimationClip> clip = ClipOf(state);
        if (clip && std::ranges::find(clips, clip) == clips.end())
            clips.push_back(clip);
    }
    return clips;
}

std::optional<std::size_t> AnimatorController::FindState(std::int32_t hash) const {
    const std::vector<AnimatorState>& known = Base().states;
    // Names are hashed anew on each call; if two share a hash, the first state wins.
    const auto found = std::ranges::find_if(known, [&](auto& state) { return Hash(state.name) == hash; });
    return found == known.end() ? std::nullopt : std::optional<std::size_t>(found - known.begin());
}

void AnimatorOverride::Set(std::string_view placeholder, Ref<AnimationClip> clip) {
    if (clip)
        m_clips.insert_or_assign(std::string(placeholder), std::move(clip));
    else if (const auto known = m_clips.find(placeholder); known != m_clips.end())
        m_clips.erase(known);
}

const AnimatorController& AnimatorOverride::Base() const {
    return m_controller ? m_controller->Base() : *this;
}

Ref<AnimationClip> AnimatorOverride::ClipOf(const AnimatorState& state) const {
    const auto own = m_clips.find(state.Placeholder());
    if (own != m_clips.end() && own->second)
        return own->second;
    // The state is handed on unchanged, so every layer looks for the same placeholder, whatever
    // clip another layer has put in its place.
    return m_controller ? m_controller->ClipOf(state) : state.clip;
}

void AnimatorOverride::VisitAssets(const AssetVisitor& visit) const {
    if (m_controller)
        visit(*m_controller);
    for (const auto& [placeholder, clip] : m_clips) {
        if (clip)
            visit(*clip);
    }
}

}
