/*
 * Describes the bindings of one interface object as plain data: named values, named arrays, click
 * targets, groups of objects with an active flag, and links to further ReflectionScript
 * components. Through these links one script can reach others, singly or as lists. Each struct has
 * a static Fields that lists its members for the engine, and a member added here needs a line
 * there as well.
 */
#pragma once

#include "engine/object/Object.h"

// What a template of the interface binds to its script. The data comes with the templates; the client only carries it.
namespace Ombrin {

// The numbers are written out and have gaps (3 to 10, 24 to 30, 41 and 45). Entries may change
// places, but not their numbers, or data that holds a number would mean another kind.
enum class MEMBERTYPE {
    SceneObject = 1,
    SceneTransform = 2,
    UIWidget = 11,
    Label = 12,
    Sprite = 13,
    Input = 14,
    UITexture = 15,
    UISlider = 16,
    UIScrollView = 17,
    UIButton = 18,
    ExUIRichLabel = 19,
    UIPopupList = 20,
    UIListView = 21,
    CheckBox = 22,
    UIProgressBar = 23,
    UICenterOnChild = 31,
    PlayTween = 32,
    UITweener = 33,
    UIToggle = 34,
    UIReflection = 35,
    TweenPosition = 36,
    TweenPath = 37,
    TweenScale = 38,
    TweenRotation = 39,
    TweenAlpha = 40,
    UIRenderTextureAtlasIcon = 42,
    UITab = 43,
    UITabGroup = 44,
    UIGrid = 46,
    NewUIRichLabel = 47,
    UIPanel = 48,
    UINormalItem = 49,
    UIParticleController = 50,
    UIProgressBarEx = 51,
    LoadUIEntity = 52,
};

// Counts on from 1, up to 8 for UITabGroup, so a new kind belongs at the end. Names shared with
// MEMBERTYPE have other numbers: UIToggle is 6 here and 34 there. The two must not be cast into
// each other.
enum class BUTTONTYPE {
    UIButton = 1,
    SceneObject,
    UIPopList,
    UIButtonByIndex,
    PlayTween,
    UIToggle,
    UITab,
    UITabGroup,
};

// Starts at 0, unlike the other two, so an empty value is already a kind: UIHeadInfo. An entry put
// in the middle would shift those after it.
enum class ERefScriptTYPE {
    UIHeadInfo,
    UIPackItem,
    UIPackItemNormalEquip,
    UIAwardTip,
    UIEffectSubTemplete,
    UISkillItem,
};

// One value.
struct Members {
    std::string varName, hits, valuestr;
    engine::Ref<engine::Component> valueMono;
    engine::Ref<engine::Object> valueObject;
    // Starts as 0, which is no listed MEMBERTYPE, so an unset kind differs from all the real ones.
    MEMBERTYPE varType{};

    static void Fields(engine::FieldList& fields);
};

struct ObjArray {
    std::string varName, hits;
    MEMBERTYPE varType{};
    std::vector<engine::Ref<engine::Component>> varMono;
    std::vector<engine::Ref<engine::Object>> varObj;

    static void Fields(engine::FieldList& fields);
};

// Something to click, and the method that it calls.
struct MethodDel {
    engine::Ref<engine::Object> valueObject;
    engine::Ref<engine::Component> valMono;
    std::string valmethod;
    // Here too 0 is none of the listed kinds.
    BUTTONTYPE valType{};

    static void Fields(engine::FieldList& fields);
};

struct MemberGroupItem {
    engine::Ref<engine::Object> valueObject;
    bool valueActive = false;

    static void Fields(engine::FieldList& fields);
};

// Wraps the list in a struct, so that memberGroup can be a list of lists in which each level has
// its own Fields.
struct MembersGroup {
    std::vector<MemberGroupItem> members;

    static void Fields(engine::FieldList& fields);
};

// Declared ahead, as the two structs below refer to it while it holds vectors of them.
class ReflectionScript;

struct ReflectionScriptMember {
    std::string varName;
    engine::Ref<ReflectionScript> m_ReflectionScript;

    static void Fields(engine::FieldList& fields);
};

struct ReflectionScriptArray {
    // Not set, this reads as UIHeadInfo.
    ERefScriptTYPE type{};
    std::string varName;
    std::vector<engine::Ref<ReflectionScript>> m_ReflectionScriptArray;

    static void Fields(engine::FieldList& fields);
};

class ReflectionScript : public engine::Component {
public:
    // True unless something sets it otherwise, in contrast to valueActive, which starts as false.
    bool autoDestory = true;
    std::string scriptName;
    std::vector<Members> members;
    std::vector<ObjArray> objArray;
    std::vector<MethodDel> methodDel;
    std::vector<MembersGroup> memberGroup;
    std::vector<ReflectionScriptMember> refScrMembers;
    std::vector<ReflectionScriptArray> refScrArrays;

    static void Fields(engine::FieldList& fields);
};

}
