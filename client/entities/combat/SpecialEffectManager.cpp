/*
 * Plays picture-wide effects that are written as text. A text is split at '#' into a name and its
 * values; the name picks a maker from a table, and the maker reads the values in order into steps:
 * a delay, a duration, and what to do at the beginning and at the end. Steps with a beginning
 * become a task that waits, begins, waits again and undoes. A maker that works at once hands back
 * empty steps, and no task is started for it. The steps hold copies of what they need, since they
 * may run after the text is gone.
 */
#include "client/entities/combat/SpecialEffectManager.h"

#include "client/characters/effects/AttachedFxManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/neighbours/FightDisplay.h"
#include "client/entities/manager/EntityManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/camera/CameraShake.h"
#include "engine/base/Text.h"
#include "engine/frame/Clock.h"
#include "schema/config/skill_express.pb.h"

namespace Ombrin {

using namespace Common::Config;
using Steps = SpecialEffectManager::Steps;

namespace {

// The values of an effect, read one after the other. From the first that is missing or can't be read on, all are those
// that stand in for them.
class Values {
public:
    explicit Values(std::string_view text, char separator = ':') {
        if (!text.empty())
            m_values = engine::Split(text, separator);
    }

    std::size_t Count() const { return m_values.size(); }
    float Number(float standIn = 0) {
        return Next(standIn, [](std::string_view text) -> std::optional<float> {
            const auto number = engine::ParseNumber(text);
            return number ? std::optional(static_cast<float>(*number)) : std::nullopt;
        });
    }
    // From milliseconds.
    float Seconds() { return Number() * 0.001f; }
    int Integer(int standIn = 0) { return Next(standIn, &engine::ParseInteger32); }
    bool Flag() {
        return Next(false, [](std::string_view text) -> std::optional<bool> {
            const bool isTrue = engine::EqualsIgnoringCase(text, "true");
            return isTrue || engine::EqualsIgnoringCase(text, "false") ? std::optional(isTrue) : std::nullopt;
        });
    }
    std::string Text() {
        return Next(std::string(), [](std::string_view text) { return std::optional(std::string(text)); });
    }
    bool HasFailed() const { return m_hasFailed; }

private:
    template <class T, class Parse>
    T Next(T standIn, Parse parse) {
        if (m_hasFailed || m_next >= m_values.size())
            return standIn;
        const std::optional<T> value = parse(m_values[m_next++]);
        m_hasFailed = !value;
        return value.value_or(standIn);
    }

    std::vector<std::string_view> m_values;
    std::size_t m_next = 0;
    bool m_hasFailed = false;
};

// The two leading times, in the order of the text: "500:2000" gives a delay of 0.5 and a duration
// of 2 seconds. A maker has to call this before it reads its own values.
Steps Timed(Values& values) {
    Steps steps;
    steps.delay = values.Seconds();
    steps.duration = values.Seconds();
    return steps;
}

// Each gives its steps, or does its work at once and gives none.

Steps ShakeCamera(std::int32_t /*entityID*/, std::string_view text) {
    constexpr int Axes = 3;
    // Keyed by type, so a later entry for the same axis replaces the earlier one, and at most
    // three shakes are played, in ascending order of type.
    std::map<int, CameraShakeData> shakes;
    for (const std::string_view entry : engine::Split(text, ',')) {
        Values values(entry);
        // "1:200:3:0:2" is a range of 1, a cycle time of 0.2 seconds, a count of 3, a delta of 0
        // and type 2. Shorter entries are dropped without a word in the log.
        if (values.Count() < 5)
            continue;
        CameraShakeData shake;
        shake.range = values.Number();
        shake.cycleTime = values.Seconds();
        shake.cycleCount = values.Number();
        shake.cycleDelta = values.Number();
        shake.type = values.Integer();
        // The delay is optional, and is read only when there are exactly six values.
        if (values.Count() == 6)
            shake.delayTime = values.Seconds();
        if (values.HasFailed())
            engine::LogError("a camera can't shake like \"{0}\"", entry);
        else if (shake.type >= 0 && shake.type < Axes)
            shakes[shake.type] = shake;
    }
    if (const CameraControl* const camera = CameraControl::Instance(); camera && camera->GetMainCameraShake()) {
        std::vector<CameraShakeData> wanted;
        for (const auto& [axis, shake] : shakes)
            wanted.push_back(shake);
        camera->GetMainCameraShake()->PlayShakeEffect(wanted);
    }
    return {};
}

Steps ShowMessage(std::int32_t /*entityID*/, std::string_view text) {
    Values values(text);
    Steps steps;
    steps.delay = values.Seconds();
    // A missing or unreadable code is -1 and, like 0, leaves the beginning empty, so that no task
    // starts. There is no end, as a message has nothing to undo.
    if (const int code = values.Integer(-1); code > 0)
        steps.begin = [code] { CallLuaMethodManager::ParseMsgCode(code); };
    return steps;
}

Steps ChangeCamera(std::int32_t /*entityID*/, std::string_view text) {
    Values values(text);
    Steps steps = Timed(values);
    const std::string camera = values.Text();
    const int attachType = values.Integer();
    // Empty steps here also keep EndXpTran from being called without its BeginXpTran.
    if (camera.empty())
        return {};
    steps.begin = [=] { CameraControl::Tell<&CameraControl::BeginXpTran>(camera, attachType); };
    steps.end = [] { CameraControl::Tell<&CameraControl::EndXpTran>(); };
    return steps;
}

Steps ChangeEntities(std::int32_t /*entityID*/, std::string_view text) {
    Values values(text);
    Steps steps = Timed(values);
    const bool isStill = values.Flag();
    // The distance is read only behind a true flag: "0:2000:true:true:12" gives 12, while
    // "0:2000:true:false:12" leaves it at 0, which turns off both the call at the beginning and
    // the one at the end.
    const float distance = values.Flag() ? values.Number() : 0;
    steps.begin = [=] {
        if (isStill)
            EntityManager::GetInstance().PauseAllEntityAnimation(true);
        if (distance > 0)
            EntityManager::GetInstance().DisableEntityByDistance(distance);
    };
    // Asks the same questions of the same copied values as the beginning, so that a half which
    // never began isn't ended either.
    steps.end = [=] {
        if (isStill)
            EntityManager::GetInstance().PauseAllEntityAnimation(false);
        if (distance > 0)
            EntityManager::GetInstance().SetAllEntityShowState(EEntityShowState::ShowFull);
    };
    return steps;
}

Steps CloseInterface(std::int32_t /*entityID*/, std::string_view text) {
    Values values(text);
    Steps steps = Timed(values);
    steps.begin = [] { FightDisplay::Get().CloseAllXPUseless(); };
    steps.end = [] { FightDisplay::Get().RestoreAllXPUseless(); };
    return steps;
}

Steps ChangeTime(std::int32_t /*entityID*/, std::string_view text) {
    constexpr float Usual = 1;
    Values values(text);
    Steps steps = Timed(values);
    const float scale = values.Number(Usual);
    // A scale of 1 would change nothing; 0 and negative numbers are turned away. Written as a
    // negated comparison, the test turns NaN away too. From "0:2000:0.5" come no delay, a duration
    // of 2 seconds and a scale of 0.5.
    if (scale == Usual || !(scale > 0))
        return {};
    steps.begin = [scale] { engine::Clock::SetTimeScale(scale); };
    steps.end = [] { engine::Clock::SetTimeScale(Usual); };
    return steps;
}

Steps HideEffects(std::int32_t entityID, std::string_view text) {
    Values values(text);
    Steps steps = Timed(values);
    const auto type = static_cast<ESpecialEffectLogicType>(values.Integer());
    if (type == ESpecialEffectLogicType::None)
        return {};
    // Captures the id and the type by value. No pointer to the entity is kept, which may be gone
    // when the end runs.
    const auto show = [=](bool isShown) {
        Common::AttachedFxManager::GetInstance().ChangeEffectByLogicType(entityID, type, isShown);
    };
    steps.begin = [=] { show(false); };
    steps.end = [=] { show(true); };
    return steps;
}

Steps HidePetAndMagic(std::int32_t /*entityID*/, std::string_view text) {
    Values values(text);
    Steps steps = Timed(values);
    steps.begin = [] { EntityManager::GetInstance().XPShowCloseUsePetAndMagic(); };
    steps.end = [] { EntityManager::GetInstance().XPEndShowUsePetAndMagic(); };
    return steps;
}

Steps ChangeViewDistance(std::int32_t /*entityID*/, std::string_view text) {
    constexpr float Usual = 8;
    // There are no times in this text: its first value is already the distance, or 8 where that is
    // missing or unreadable. The effect has no end, so nothing in it restores the earlier
    // distance.
    CameraControl::Tell<&CameraControl::SetFixedViewDistance>(Values(text).Number(Usual));
    return {};
}

// Content may name them by their place here, too.
struct Kind {
    std::string_view name;
    Steps (*make)(std::int32_t entityID, std::string_view text);
};
// The order is part of the content's format, because KindOf takes an index as well: "5" means
// time_scale. New kinds belong at the end; moving or removing one changes what the numbers behind
// it mean.
constexpr Kind Kinds[] = {
    {"shake_camera", &ShakeCamera},  {"msg_code", &ShowMessage},           {"camera_effect", &ChangeCamera},
    {"npc_option", &ChangeEntities}, {"close_ui", &CloseInterface},        {"time_scale", &ChangeTime},
    {"hide_effect", &HideEffects},   {"hide_pet_magic", &HidePetAndMagic}, {"camera_param", &ChangeViewDistance},
};

const Kind* KindOf(std::string_view name) {
    // Names are tried first and without regard to case; only what matches none is read as a
    // number.
    const auto kind =
        std::ranges::find_if(Kinds, [name](const Kind& k) { return engine::EqualsIgnoringCase(k.name, name); });
    if (kind != std::end(Kinds))
        return kind;
    const auto number = engine::ParseInteger(name);
    // The bounds are checked before the index is used, so -1 or 9 gives null instead of a read
    // outside the nine entries.
    return number && *number >= 0 && *number < std::ssize(Kinds) ? &Kinds[*number] : nullptr;
}

}

void SpecialEffectManager::PlaySpecialEffectByAnimFx(std::int32_t entityID, const ConfAnimationFxSet& set) {
    for (const std::int32_t effect : set.specialeffectid_list())
        PlaySpecialEffect(entityID, effect);
}

void SpecialEffectManager::PlaySpecialEffectByAnimFxID(std::int32_t entityID, std::int32_t animFxID) {
    if (const auto* const set = Common::FindSheet<ConfAnimationFxSet>(animFxID))
        PlaySpecialEffectByAnimFx(entityID, *set);
}

void SpecialEffectManager::PlaySpecialEffect(std::int32_t entityID, std::int32_t specialEffectID) {
    const auto* const effect = Common::FindSheet<ConfSkillSpecial>(specialEffectID);
    if (effect)
        PlaySpecialEffect(entityID, effect->effect1());
}

void SpecialEffectManager::PlaySpecialEffect(std::int32_t entityID, const std::string& paramStr) {
    const std::vector<std::string_view> parts = engine::Split(paramStr, '#');
    // Anything without exactly one '#' is dropped silently, so an empty text means no effect. An
    // unknown name, by contrast, is logged.
    if (parts.size() != 2)
        return;
    const Kind* const kind = KindOf(parts[0]);
    if (!kind) {
        engine::LogError("there is no special effect \"{0}\"", parts[0]);
        return;
    }
    // The maker runs right here, while paramStr still holds the text that the views point into.
    Steps steps = kind->make(entityID, parts[1]);
    if (steps.begin)
        StartTask(*this, Run(std::move(steps)));
}

// Takes the steps by value, because the coroutine needs its own copy to live through the waits
// after the caller has returned. The beginning must be set, which the caller checks: calling an
// empty std::function throws.
engine::Task SpecialEffectManager::Run(Steps steps) {
    if (steps.delay > 0)
        co_await engine::Seconds(steps.delay);
    steps.begin();
    if (!steps.end)
        co_return;
    // With a duration of 0 the end follows the beginning directly; it isn't skipped.
    if (steps.duration > 0)
        co_await engine::Seconds(steps.duration);
    steps.end();
}

}
