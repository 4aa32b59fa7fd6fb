#include "client/api/ApiTables.h"
#include "engine/base/Text.h"

namespace Ombrin {

namespace {

// Functions of a module or class, with blanks between them.
struct MissingNames {
    const char* owner;
    const char* functions;
    const char* values = "";
};

// By subject. Whoever builds one takes its lines out of here.
constexpr MissingNames Missing[] = {
    // The screen.
    {"Voltis.CallCorvaneFromLua", "GetScreenOrientation"},
    // Cutscenes.
    {"Voltis.CallCorvaneFromLua",
     "PlayCutscene PlayCutsceneEx EnableSkipCurCutscene PlayCurCutscene PauseCurCutscene SkipCurCutscene "
     "StopCurCutscene ContinueCurCutscene IsCutScenePlaying"},
    // The arena.
    {"Voltis.CallCorvaneFromLua",
     "MiniGameSynLevelParam MiniGameCreatePlayer SetMiniGameSkill MiniGameRevive MiniGameSetPasused "
     "MiniGameGainHitPoint MiniGamePlayerPowerChanged MiniGameSetActiveSkillId MiniGameOverToLua"},
    // Head bars.
    {"Voltis.PanelManager",
     "AddHeadInfo AddClientHeadInfo FreshHeadInfo FreshClientHeadInfo SetAllHeadActive RemoveAllHeadInfo", "HeadRoot"},
    // The guide, payments, sharing, voice and other services.
    {"Voltis.PanelManager",
     "ShowGuide CloseGuide CheckGuidePath CountGuideTargetIsInView GetGuideTargetPosition GetGuideTargetSize "
     "PlayBgCyc SendCinemaPlayFinishRequest GetCurCameraView SetCurCameraView IsRobotRecord"},
    // Places and layouts.
    {"Voltis.PanelManager", "InitUIEntityFollowItem"},
    // Effects, animations and films.
    {"Voltis.PanelManager", "PlayAnimationClip SetNpcDialogCamera SetUserDialogCamera SetDialogCameraActive"},
};

LuaRows RowsOf(std::string_view names, bool areValues) {
    LuaRows rows;
    for (const std::string_view name : engine::Split(names, ' ')) {
        if (name.empty())
            continue;
        LuaRow& row = rows.emplace_back(std::string(name).c_str());
        row.isValue = areValues;
    }
    return rows;
}

}

void AddMissingToScripts(LuaModule& globals) {
    for (const MissingNames& each : Missing) {
        LuaModule owner = globals;
        for (const std::string_view part : engine::Split(each.owner, '.'))
            owner = owner.Module(part);
        owner.Add(RowsOf(each.functions, false));
        owner.Add(RowsOf(each.values, true));
    }
}

}
