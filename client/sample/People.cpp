#include "client/sample/People.h"

#include <cmath>

#include "client/characters/actors/CharacterBoneInfo.h"
#include "engine/frame/Clock.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/render/Drawing.h"
#include "engine/skin/SkinnedRenderer.h"

using namespace engine;

namespace Ombrin::Sample {

namespace {

constexpr float FadeSeconds = 0.25f;
constexpr double SecondsToSetOut = 0.5;

}

void Stroller::Started() {
    if (!figure || places.empty())
        return;
    const Ref<Object> body = figure->Copy(&GetTransform());
    for (const Ref<ObjectTemplate>& part : clothes) {
        if (part)
            SkinnedRenderer::Dress(*part->Copy(&body->GetTransform()), body->GetTransform());
    }
    const Ref<CharacterBoneInfo> bones = body->GetComponent<CharacterBoneInfo>();
    if (const Ref<Transform> hand = bones ? bones->GetBoneTrans(static_cast<int>(EBoneType::RightWeapon)) : nullptr; hand && carried)
        carried->Copy(hand.Get());
    const Ref<Animator> animator = body->GetOrAddComponent<Animator>();
    animator->SetController(movements);
    StartTask(Stroll(animator));
}

Task Stroller::Stroll(Ref<Animator> body) {
    const Ref<NavigationAgent> feet = GetComponent<NavigationAgent>();
    for (std::size_t next = 0; feet && body; next = (next + 1) % places.size()) {
        feet->SetDestination(places[next]);
        body->CrossFadeInSeconds(AnimatorController::Hash("walk"), FadeSeconds);
        co_await Seconds(SecondsToSetOut);
        // It stands where it should go, or where there is no way on.
        while (feet && Length(feet->Velocity()) > 0.05f)
            co_await NextFrame();
        if (body)
            body->CrossFadeInSeconds(AnimatorController::Hash("stand"), FadeSeconds);
        co_await Seconds(rest);
    }
}

void Stroller::Fields(FieldList& fields) {
    fields.Add("figure", &Stroller::figure);
    fields.Add("clothes", &Stroller::clothes);
    fields.Add("carried", &Stroller::carried);
    fields.Add("movements", &Stroller::movements);
    fields.Add("places", &Stroller::places);
    fields.Add("rest", &Stroller::rest);
}

void Herd::LateInFrame() {
    const auto* const played = figure ? figure->FindClip(clip) : nullptr;
    if (!played)
        return;
    std::vector<Matrix4> places;
    std::vector<float> begins, ends, passed;
    for (int i = 0; i < columns * rows; ++i) {
        // Numbers that never repeat keep them out of step.
        const float own = std::fmod(static_cast<float>(i) * 0.6180f, 1.0f);
        const auto frame = Rendering::Optimize::FrameAt(*played, Clock::Time() + own * played->length);
        begins.push_back(static_cast<float>(frame.curFrame));
        ends.push_back(static_cast<float>(frame.nextFrame));
        passed.push_back(frame.framePassed);
        const Vector3 place((static_cast<float>(i % columns) + own - static_cast<float>(columns) / 2) * distance, 0,
                            (static_cast<float>(i / columns) + std::fmod(own * 7, 1.0f) * 0.6f) * distance);
        places.push_back(GetTransform().LocalToWorld() * Compose(place, Euler(0, 60 * own - 30, 0), Vector3(0.85f + 0.3f * own)));
    }
    PropertyBlock values;
    values.Set("_AnimFrameBegin", begins);
    values.Set("_AnimFrameEnd", ends);
    values.Set("_AnimTime", passed);
    Drawing::DrawInstances(figure->m_BakedMesh, 0, figure->m_BakeMat, places, values, GetObject().Layer());
}

void Herd::Fields(FieldList& fields) {
    fields.Add("figure", &Herd::figure);
    fields.Add("clip", &Herd::clip);
    fields.Add("columns", &Herd::columns);
    fields.Add("rows", &Herd::rows);
    fields.Add("distance", &Herd::distance);
}

}
