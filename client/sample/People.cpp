/*
 * Dresses a copy of a figure and sends it round a list of places. Started hangs the body under the
 * component's own object and hands the body's animator to Stroll, a task that walks and rests in
 * turn. The navigation agent belongs to the outer object, so its movement carries the body along,
 * while the animator just changes the pose.
 */
#include "client/sample/People.h"

#include "client/characters/actors/CharacterBoneInfo.h"
#include "engine/frame/Clock.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/skin/SkinnedRenderer.h"

namespace Ombrin::Sample {

using namespace engine;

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
    // A figure without bone information or without this bone goes empty-handed, and the rest of
    // the start goes on.
    if (const Ref<Transform> hand = bones ? bones->GetBoneTrans(EBoneType::RightWeapon) : nullptr; hand && carried)
        carried->Copy(hand.Get());
    const Ref<Animator> animator = body->GetOrAddComponent<Animator>();
    animator->SetController(movements);
    StartTask(Stroll(animator));
}

Task Stroller::Stroll(Ref<Animator> body) {
    const Ref<NavigationAgent> feet = GetComponent<NavigationAgent>();
    // With three places the order is 0, 1, 2, 0. Started has refused an empty list, for which the
    // remainder would be undefined. Agent and animator are tested again in each round, since they
    // may have gone during a wait.
    for (std::size_t next = 0; feet && body; next = (next + 1) % places.size()) {
        feet->SetDestination(places[next]);
        body->CrossFadeInSeconds(AnimatorController::Hash("walk"), FadeSeconds);
        // The agent needs time to gain speed. Without this wait the loop below could take the
        // standstill before the first step for the arrival.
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

}
