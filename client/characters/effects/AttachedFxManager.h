#pragma once

#include "client/characters/actors/ClientCommon.h"
#include "client/characters/effects/FxManager.h"
#include "schema/config/effect.pb.h"

namespace Ombrin {

// Where a configured effect is seen.
enum class EEffectType { EEffect_Entity, EEffect_World, EEffect_UI, EEffect_MainCamera };
enum class ESpecialEffectLogicType { None, Weapon };

namespace Common {

// How an effect is seen.
struct FxManner {
    // Nobody's in particular: the effect is on the first one.
    static constexpr int OwnLayer = -1;

    // Whatever fits the entity, unless it is given.
    EFxType type = EFxType::EFx_Count;
    int layer = OwnLayer;
    FxCause cause = FxCause::Itself;
    // A set's sounds are heard as well.
    bool hasSounds = false;
    // Seconds.
    float delay = 0;
    // That of the body, unless it is given.
    std::optional<engine::Quaternion> rotation = {};
};

// Plays configured effects for bodies: on a bone, at their feet, in the world, in the interface or before the camera.
// Each is known by a number, which is 0 for one that could not be added.
class AttachedFxManager : public Singleton<AttachedFxManager> {
    using Actor = engine::Ref<ActorInstance>;

public:
    using Ids = std::vector<std::int32_t>;

    // All effects of a set, in its order. One that an entity shows by its number is also heard.
    Ids AddFxByAnimationID4EntityByID(std::int32_t setID, std::int32_t entityID, const FxManner& manner = {});
    Ids AddFxByAnimFxConf4EntityByID(const Config::ConfAnimationFxSet& set, std::int32_t entityID,
                                     const FxManner& manner = {});
    Ids AddFxByAnimationID4ActorByID(std::int32_t setID, const Actor& actor, const FxManner& manner);
    Ids AddFxByAnimFxConf4Actor(const Config::ConfAnimationFxSet& set, const Actor& actor, FxManner manner);

    // A single one.
    std::int32_t AddFxByEffectID4EntityByID(std::int32_t effectID, std::int32_t entityID, const FxManner& manner = {});
    std::int32_t AddFxByConfEffect4EntityByID(const Config::ConfEffect& effect, std::int32_t entityID,
                                              const FxManner& manner = {});
    std::int32_t AddFxByEffectID4Actor(std::int32_t effectID, const Actor& actor, const FxManner& manner);
    std::int32_t AddFxByConfEffect4Actor(const Config::ConfEffect& effect, const Actor& actor, const FxManner& manner);

    // It stays in sight for as long as its configuration says.
    void RemoveActorFxByRuntimeID(std::int32_t id);
    // For so many milliseconds, when they are above 0.
    void DestoryAttachedFx(std::int32_t id, float delayTime);
    // At once, or when its configured time or its own end has come.
    void DestoryAttachedFxEx(std::int32_t id, bool removeImmediately);
    // Together with all others that look the same.
    void DestoryAttachedFxByName(std::int32_t id);
    // All of this body but those that are made to outlive it.
    void RemoveActorFx(ActorInstance& actor);

    void SetEfectActive(std::int32_t id, bool active);
    void ChangeEffectByLogicType(std::int32_t entityID, ESpecialEffectLogicType type, bool show);

    void OnUpdate(float frameTime) override;

private:
    // One configured effect: it waits, plays, and is over.
    struct Cue {
        Cue(const Config::ConfEffect& effect, const Actor& body, const FxManner& manner);
        void Start();
        void Attach();
        void Follow();
        void Step();
        void End(float delay);
        bool HasEnded() const { return isStarted && (!fx || fx->IsEnd()); }

        std::int32_t id = 0;
        std::string fxName;
        EEffectType place;
        EAttachModeType mode;
        // In the interface the number of the root below which it stands.
        int bone;
        engine::Vector3 offset;
        bool repeats, isStatic;
        // In seconds; none and less: its own.
        float duration;
        // How long it stays after its end, in milliseconds.
        float deleteDelay;
        Actor actor;
        engine::Quaternion rotation;
        EFxType fxType;
        int layer;
        // Nothing happens before the first; it plays from the second on.
        double lookTime, playTime;
        bool isStarted = false;
        bool isShown = true;
        engine::Ref<FxInstance> fx;
    };

    std::vector<Cue>::iterator Find(std::int32_t id);
    void Remove(std::vector<Cue>::iterator cue, float delay);

    std::vector<Cue> m_cues;
    std::int32_t m_lastID = 1;
};

}

}
