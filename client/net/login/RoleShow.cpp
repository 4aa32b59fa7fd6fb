/*
 * Puts the selected role's model on its background and chooses how it moves. Show creates the
 * figure and either starts the default animation for its style at once or asks DongbuManager for
 * the player's recording. That answer comes to OnPlayDongbuAnim, which compares it with the file
 * ID kept by the latest Show, so a late answer for another role has no effect.
 */
#include "client/net/login/RoleShow.h"

#include "client/characters/models/CreateRoleManager.h"
#include "client/config/PlayerConfigManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/share/DongbuManager.h"
#include "client/world/scene/RoleBackgrounds.h"

namespace Ombrin {

using Common::CreateRoleManager;

void RoleShow::Show(const PBProto::PBAccRole4Login* role) {
    // Reset before anything else, so that an answer still due for the previous role no longer
    // matches, even when Show leaves early.
    m_selRolePlayAnimFileID.clear();
    m_selRoleSimpleAniFsmID = 0;
    if (!role)
        return;
    // Styles count from 1 and backgrounds from 0: style 3 selects background 2.
    SelectBgObj::SelectBg(role->style() - 1);

    // A copy, because the outfit that belongs to a recording may replace the role's own below.
    PBProto::PBRoleFashionShow fashion = role->fashion_view();
    const PBProto::PBRoleDongbuView& recording = role->role_dongbu();
    if (!recording.file_id().empty() && !recording.action_url().empty()) {
        int fashionId = 0;
        m_selRolePlayAnimFileID = recording.file_id();
        m_selRoleSimpleAniFsmID = CallLuaMethodManager::GetDongbuSimpleAniFsm(
            role->style(), role->shenbing_id(), role->gender_id(), role->wing_id(), recording.model_id(), fashionId);
        if (fashionId > 0) {
            fashion.Clear();
            fashion.add_show_data()->set_id(fashionId);
        }
    }
    // What is not on the device is downloaded in any case.
    std::vector<std::string> missing;
    const auto figure = CreateRoleManager::GetInstance().CreateRoleInstance(
        role->shenbing_id(), role->style(), &fashion, {.replacesOld = true, .isSelected = true}, missing);
    if (!figure)
        return;
    // Below 1 there is no usable recording, either because the role has none or because the
    // scripts found no animation for it.
    if (m_selRoleSimpleAniFsmID < 1)
        figure->InitSimpleAniFsm(
            Common::PlayerConfigManager::GetInstance().GetSelectFsmID(role->style(), 0, role->shenbing_id()));
    else
        DongbuManager::GetInstance().CheckDongbuAnimExit(m_selRolePlayAnimFileID, recording.action_url(),
                                                         engine::Bind<&RoleShow::OnPlayDongbuAnim>(this));
}

void RoleShow::OnPlayDongbuAnim(int ret, const std::string& file_id) {
    // By now another role may be shown.
    const auto& figure = CreateRoleManager::GetInstance().RoleInstance();
    // The figure is checked too, since it may be gone by the time the answer arrives.
    if (ret == 0 && file_id == m_selRolePlayAnimFileID && figure)
        figure->InitDongbuSimpleAniFsm(m_selRoleSimpleAniFsmID, file_id);
}

}
