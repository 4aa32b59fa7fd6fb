/*
 * Reads a script component from a JSON template and checks that the copied object carries its
 * bindings. Links are written as object names in the template and must arrive as references to
 * real objects or to the scripts on them.
 */
#include <gtest/gtest.h>

#include "client/core/base/ReflectionScript.h"
#include "engine/base/Service.h"
#include "engine/object/ObjectContent.h"

using namespace Ombrin;
using engine::Object;
using engine::Ref;

TEST(ReflectionScriptTest, ATemplateBringsWhatItsScriptBinds) {
    // The type must be registered before the template is read, since the JSON names it only by
    // text.
    engine::Types::Add<ReflectionScript>();
    // Kinds are given as enum numbers: 12 becomes Label, 43 UITab, the button type 1 UIButton and
    // the script type 5 UISkillItem.
    const auto content = engine::Json::Parse(R"({"name": "panel",
        "components": [{"type": "Ombrin.ReflectionScript", "fields": {
            "scriptName": "BagPanel",
            "members": [{"varName": "title", "valuestr": "Bag", "varType": 12, "valueObject": "title"}],
            "objArray": [{"varName": "tabs", "varType": 43, "varObj": ["title", "title"]}],
            "methodDel": [{"valueObject": "title", "valmethod": "OnTitle", "valType": 1}],
            "memberGroup": [{"members": [{"valueObject": "title", "valueActive": true}]}],
            "refScrMembers": [{"varName": "head", "m_ReflectionScript": "title"}],
            "refScrArrays": [{"type": 5, "varName": "skills", "m_ReflectionScriptArray": ["title"]}]}}],
        "children": [{"name": "title", "components": [{"type": "Ombrin.ReflectionScript"}]}]})");
    ASSERT_TRUE(content);
    const Ref<Object> panel = engine::ObjectContent::Read(*content, nullptr)->Copy();
    // The child is taken from the copy, so the comparisons below also prove that the links lead
    // into the copy and not back into the template.
    const Ref<Object> title = panel->GetTransform().Find("title")->GetObject();
    const Ref<ReflectionScript> script = panel->GetComponent<ReflectionScript>();
    ASSERT_TRUE(script);
    // The template does not mention this field, so its default is seen.
    EXPECT_TRUE(script->autoDestory);
    EXPECT_EQ(script->scriptName, "BagPanel");
    EXPECT_EQ(script->members.at(0).varType, MEMBERTYPE::Label);
    EXPECT_EQ(script->members.at(0).valueObject, title);
    EXPECT_EQ(script->objArray.at(0).varType, MEMBERTYPE::UITab);
    EXPECT_EQ(script->objArray.at(0).varObj.at(1), title);
    EXPECT_EQ(script->methodDel.at(0).valType, BUTTONTYPE::UIButton);
    EXPECT_EQ(script->memberGroup.at(0).members.at(0).valueObject, title);
    EXPECT_TRUE(script->memberGroup.at(0).members.at(0).valueActive);
    // The template names an object here, but the field holds the script found on that object.
    EXPECT_EQ(script->refScrMembers.at(0).m_ReflectionScript, title->GetComponent<ReflectionScript>());
    EXPECT_EQ(script->refScrArrays.at(0).type, ERefScriptTYPE::UISkillItem);
    EXPECT_EQ(script->refScrArrays.at(0).m_ReflectionScriptArray.at(0), title->GetComponent<ReflectionScript>());
    engine::EndServices();
}
