#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/entities/kinds/CharacterEntity.h"

namespace Ombrin {

enum class ECreatureType { None, Npc, Monster, Teleport, ClientNpc, Operation, Totem };
enum class EMonsterType { XiaoGuai = 1, JingYing = 2, Boss = 3 };

// People and monsters that the server moves.
class NPCEntity : public CharacterEntity {
public:
    NPCEntity();

    EEntityType entityType() const override { return EEntityType::NPC; }
    int layerMask() const override;
    std::int32_t GetSheetID() const override;
    int fightType() const override;
    bool IsCanShowShadow() const override;

    void PlayHitBlinkEffect(engine::Colour color, float time) override;
    void OnDeath(bool showDeadImmediately) override;

protected:
    bool BuildEntity() override;
    bool BuildEntityEnd() override;
    void OnMiniResUpdateComplete(bool isSuccess) override;
    // Its body.
    virtual engine::Ref<Common::CharacterInstance> CreateNPCInstance(const Common::Config::CfgCreatureSheet& sheet,
                                                                     bool isFake);

private:
    void BuildBody(const Common::Config::CfgCreatureSheet& sheet, const Common::Config::CfgCreatureArtSheet& art);
    void ShowBirth(const Common::Config::CfgCreatureSheet& sheet, const Common::Config::CfgCreatureArtSheet& art);
};

// A creature that looks like a player.
class PlayerNPCEntity : public NPCEntity {
protected:
    bool BuildEntity() override;
    // Its record has no body of its own: it wears what has arrived when it comes into sight again.
    void OnMiniResUpdateComplete(bool /*isSuccess*/) override {}
    engine::Ref<Common::CharacterInstance> CreateNPCInstance(const Common::Config::CfgCreatureSheet& sheet,
                                                             bool isFake) override;
};

}
