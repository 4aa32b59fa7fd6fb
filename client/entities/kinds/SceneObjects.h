/*
 * The base class fixes the order in which a trigger is built, and its subclasses fill in the
 * layer, effect and trigger shape through pure virtual methods. Entering can be overridden, so an
 * operable thing can add its death to the report.
 */
#pragma once

#include "client/entities/kinds/CharacterEntity.h"

namespace Ombrin {

// Things of a scene that notice when the player comes near, and tell the scripts.
class TriggerEntity : public CharacterEntity {
protected:
    bool BuildEntity() override;
    bool BuildEntityEnd() override;
    bool IsCanShowShadow() const override { return false; }
    virtual void OnTriggerEnter();

    virtual int bodyLayer(const Common::Config::CfgCreatureArtSheet& art) const = 0;
    virtual Common::EFxType staticFxType() const = 0;
    // Called while the body is built, after it is bound and before the enter and exit handlers are
    // added.
    virtual void SetTrigger(Common::ActorInstance& body, const Common::Config::CfgCreatureArtSheet& art) = 0;

private:
    // Not virtual: leaving is only reported, whatever the subclass.
    void OnTriggerExit();
};

// Something that can be operated.
class OperationEntity : public TriggerEntity {
public:
    EEntityType entityType() const override { return EEntityType::Operation_Npc; }
    int layerMask() const override;
    void OnDeath(bool showDeadImmediately) override;
    void Clear() override;

protected:
    bool BuildEntity() override;
    void OnTriggerEnter() override;
    int bodyLayer(const Common::Config::CfgCreatureArtSheet& art) const override;
    Common::EFxType staticFxType() const override { return Common::EFxType::EFx_Static; }
    void SetTrigger(Common::ActorInstance& body, const Common::Config::CfgCreatureArtSheet& art) override;

private:
    // True from the first OnDeath until Clear.
    bool m_dead = false;
};

// Known to others as a creature like any other.
class TeleportEntity : public TriggerEntity {
public:
    EEntityType entityType() const override { return EEntityType::NPC; }
    int layerMask() const override;

protected:
    // The art's own layer is ignored here, so the body is on the same layer that layerMask()
    // gives.
    int bodyLayer(const Common::Config::CfgCreatureArtSheet& /*art*/) const override { return layerMask(); }
    Common::EFxType staticFxType() const override { return Common::EFxType::EFx_TeleportFx; }
    void SetTrigger(Common::ActorInstance& body, const Common::Config::CfgCreatureArtSheet& art) override;
};

}
