/*
 * Both modules keep one attached effect in step with an ID: a changed ID removes the old effect,
 * looks the new one up in its sheet and attaches it. Clear removes it and resets the ID, so that
 * the same ID attaches again later.
 */
#include "client/entities/modules/CompanionEffects.h"

#include "client/config/SheetCfgManager.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "schema/config/huoyuedu.pb.h"

namespace Ombrin {

using Common::EFxType;
using Common::FindSheet;

namespace {

// 0 without a record.
template <class Sheet>
std::int32_t EffectOf(std::int32_t id) {
    const Sheet* const sheet = FindSheet<Sheet>(id);
    return sheet ? sheet->fx_id() : 0;
}

}

void HuoyueduModule::ChangeHuoyueduFxID(std::int32_t huoyueduId) {
    // The same ID leaves the running effect alone.
    if (huoyueduId == m_id)
        return;
    // Must come before m_fxID is overwritten, or the old effect could no longer be found.
    m_ownerEntity.RemoveAttachFxByID(m_fxID);
    m_id = huoyueduId;
    m_fxID = EffectOf<Common::Config::CfgHuoyueduSheet>(huoyueduId);
    // The player comes first, then the wardrobe figure, then everyone else.
    m_ownerEntity.AddAttachFx(m_fxID, m_ownerEntity.IsUser() ? EFxType::EFx_UserFacade
                                      : m_ownerEntity.entityType() == EEntityType::Wardrobe_Player
                                          ? EFxType::EFx_UI
                                          : EFxType::EFx_PlayerFacade);
}

void HuoyueduModule::Clear() {
    m_ownerEntity.RemoveAttachFxByID(m_fxID);
    m_id = m_fxID = 0;
    BaseEntityModule::Clear();
}

void JianpoModule::ChangeJianpoFxID(std::int32_t jianpoId) {
    if (jianpoId == m_id)
        return;
    m_ownerEntity.RemoveAttachFxByID(m_fxID);
    m_id = jianpoId;
    m_fxID = EffectOf<Common::Config::CfgJianpoSheet>(jianpoId);
    m_ownerEntity.AddAttachFx(m_fxID);
}

void JianpoModule::Clear() {
    m_ownerEntity.RemoveAttachFxByID(m_fxID);
    m_id = m_fxID = 0;
    BaseEntityModule::Clear();
}

}
