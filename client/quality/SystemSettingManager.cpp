/*
 * Turns the choices about looks into calls on effects, entities and wings, and tells the scripts
 * what suits the device. The four setters store their flag first and then call HideOfOthers or
 * HideOfPlayer, which combine the wish with the scene's temporary flag. Choices and temporary
 * flags are stored apart, so that ending one does not undo the other. InitFixed is independent of
 * them and works from the configuration.
 */
#include "client/quality/SystemSettingManager.h"

#include "client/characters/effects/FxManager.h"
#include "client/characters/graphics/AdapterConfigManager.h"
#include "client/characters/graphics/DevicesLevel.h"
#include "client/characters/graphics/GraphicToggleSetting.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/WingModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/quality/OmbrinAdapterSetting.h"
#include "schema/codec/Records.h"

namespace Ombrin {

using Common::FxManager;
using Hidden = FxManager::Hidden;

namespace {

// The temporary flag reaches effects and magic weapons, while fashions and pets follow the
// argument alone. With hide false and the flag true, the effects go but pets may still show.
void HideOfOthers(bool hide) {
    const bool isHidden = hide || SystemSettingManager::s_TmpDisablePlayerFacade;
    EntityManager& entities = EntityManager::GetInstance();
    FxManager::GetInstance().Hide(Hidden::OtherFacades, isHidden);
    entities.SetShowFabao(!isHidden);
    entities.SetDisableFashion(hide);
    entities.SetCanShowPet(!hide);
}

void HideOfPlayer(bool hide) {
    const bool isHidden = hide || SystemSettingManager::s_TmpDisableUserFacade;
    EntityManager& entities = EntityManager::GetInstance();
    FxManager::GetInstance().Hide(Hidden::OwnFacade, isHidden);
    entities.SetShowUserFabao(!isHidden);
    entities.SetDisableUserFashion(hide);
    entities.SetCanShowUserPet(!hide);
}

}

void SystemSettingManager::DisableOtherFacade(bool disable) {
    s_DisableOtherFacade = disable;
    // While everybody's extras are hidden, a call with false just stores the choice;
    // DisableAllFacade(false) applies it later.
    if (disable || !s_DisableAllFacade)
        HideOfOthers(disable);
}

void SystemSettingManager::DisableAllFacade(bool disable) {
    s_DisableAllFacade = disable;
    HideOfPlayer(disable);
    // The user's own extras come back at once, but those of others stay hidden if
    // s_DisableOtherFacade still asks for it.
    if (disable || !s_DisableOtherFacade)
        HideOfOthers(disable);
}

void SystemSettingManager::SetTmpDisablePlayerFacade(bool disable) {
    if (s_TmpDisablePlayerFacade == disable)
        return;
    // HideOfOthers reads this flag, so it has to be set before the call. WingModule has its own
    // copy, which must stay equal.
    s_TmpDisablePlayerFacade = WingModule::s_TmpDisablePlayerFacade = disable;
    HideOfOthers(s_DisableOtherFacade || s_DisableAllFacade);
}

void SystemSettingManager::SetTmpDisableUserFacade(bool disable) {
    if (s_TmpDisableUserFacade == disable)
        return;
    s_TmpDisableUserFacade = WingModule::s_TmpDisableUserFacade = disable;
    HideOfPlayer(s_DisableAllFacade);
    // There may be no user entity or no wings at this moment; the flags are stored all the same.
    const UserEntity* const user = FindUser();
    if (user && user->wingModule())
        user->wingModule()->ChangeShowAlphaState(!disable);
}

void SystemSettingManager::InitFixed() {
    using namespace Common::Config;
    const EDeviceLevel level = DevicesLevel::level();
    const CfgAdapterGraphicSetting* const row =
        AdapterConfigManager::GetAdapterGrapic(level, DevicesLevel::s_speial_id);
    const auto toggles = GraphicToggleSetting::instance();
    if (row && row->has_basic() && row->has_fx() && toggles) {
        const CfgAdapterGraphicBasicInfo& basic = row->basic();
        CallLuaMethodManager::SystemSettingInitGraphic(basic.default_color_g(), toggles->s_resolution_scale,
                                                       basic.anti_aliasing(), row->fx().fx_level(),
                                                       basic.enable_depth(), basic.enable_bloom(), basic.motion_blur());
        // A limit of 0 or less is not passed on, nor is one for a device without bloom.
        if (basic.enable_bloom() && basic.bloom_limit_lv() > 0)
            CallLuaMethodManager::SystemSettingInitBloomLimitByLevel(basic.bloom_limit_lv());
    }
    constexpr int UsualMost = 20, UsualCount = 5;
    const CfgAdapterFixedSetting* const fixed = OmbrinAdapterSetting::s_HardQuality();
    const CfgAdapterEntityInfo* const players = OMBRIN_PRESENT(fixed, entity_setting);
    // Without a fixed setting the scripts get level 0, and without entity settings a maximum of 20
    // players and a count of 5.
    CallLuaMethodManager::SystemSettingInitFixed(fixed ? static_cast<int>(level) : 0,
                                                 players ? players->player_max_count() : UsualMost,
                                                 players ? players->player_cur_count() : UsualCount);
}

}
