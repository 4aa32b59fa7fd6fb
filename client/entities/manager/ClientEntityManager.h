#pragma once

#include "client/core/base/BaseManager.h"
#include "client/entities/manager/ClientEntity.h"

namespace Ombrin {

// Those who live on the client only, one for a creature sheet: scripts make them, move them and take them away.
class ClientEntityManager : public Singleton<ClientEntityManager> {
    using Vector3 = engine::Vector3;

public:
    static constexpr std::int32_t ENTITY_ID_MAX = 0xFFFFFF;
    // They come into sight within the first distance and leave it beyond the second.
    static constexpr float IN_VISION_DISTANCE = 12, OUT_VISION_DISTANCE = 25;

    void InitClientEntity(std::int32_t sheetID, bool isFollow, std::int32_t sceneID, Vector3 position, float angle);
    // None when there is one for this sheet.
    ClientEntity* CreateClientEntity(std::int32_t sheetID, std::int32_t mapId, Vector3 position, float angle);
    void UpdateEntity(std::int32_t sheetID, bool isFollow);
    void ResetClientEntity(std::int32_t sheetID, std::int32_t sceneID, Vector3 position, float angle);
    void DestoryClientEntity(std::int32_t sheetID);
    void DestoryAllEntity();
    void OnChangeSceneNotify(std::int32_t sceneID);

    ClientEntity* GetClientEntity(std::int32_t sheetID);
    bool IsExist(std::int32_t sheetID) { return GetClientEntity(sheetID) != nullptr; }
    bool IsClientEntityBuySheetId(std::int32_t sheetId) { return IsExist(sheetId); }
    bool IsClientEntityBuyEntityId(std::int32_t entityID) const { return GetSheetIdBuyEntityId(entityID) != -1; }
    // -1 for nobody's.
    std::int32_t GetSheetIdBuyEntityId(std::int32_t entityID) const;
    // To the player, roughly; 0 for nobody.
    float GetClientEntityDistance(std::int32_t sheetID);
    static float GetEntityDistance(Vector3 entityPos);
    // On the ground there. The player hears when there is nobody; with `autoTarget` he aims at who is.
    std::optional<Vector3> GetSimpleEntityPos(std::int32_t sheetID, bool autoTarget);

    void OnUpdate(float deltaTime) override;
    void OnReConnect() override { DestoryAllEntity(); }
    void Clear() override { DestoryAllEntity(); }

private:
    std::int32_t CreateNewEntityID();
    void UpdateVision(ClientEntity& entity);
    static void SendEntityInVision(ClientEntity& entity);
    static void SendEntityUpdatePosition(ClientEntity& entity);

    std::int32_t m_lastId = 0;
    // Where the player is.
    std::int32_t m_sceneId = 0;
    std::vector<std::unique_ptr<ClientEntity>> m_clientEntityList;
};

}
