/*
 * Tells the engine which fields the binding data has, by pairing a text name with a pointer to the
 * member. Each struct lists its own fields, and ReflectionScript at the end lists the vectors that
 * hold these structs. The texts stand apart from the members: renaming a member does not change
 * the name given here, and a new member is not listed until it is added.
 */
#include "client/core/base/ReflectionScript.h"

namespace Ombrin {

// All the holders of a value are listed, whatever varType says: text, component and object.
void Members::Fields(engine::FieldList& fields) {
    fields.Add("varName", &Members::varName);
    fields.Add("hits", &Members::hits);
    fields.Add("valuestr", &Members::valuestr);
    fields.Add("valueMono", &Members::valueMono);
    fields.Add("valueObject", &Members::valueObject);
    fields.Add("varType", &Members::varType);
}

// Like Members, but varMono and varObj are lists and there is no text value.
void ObjArray::Fields(engine::FieldList& fields) {
    fields.Add("varName", &ObjArray::varName);
    fields.Add("hits", &ObjArray::hits);
    fields.Add("varType", &ObjArray::varType);
    fields.Add("varMono", &ObjArray::varMono);
    fields.Add("varObj", &ObjArray::varObj);
}

// The kind is named valType here, not varType as in Members and ObjArray.
void MethodDel::Fields(engine::FieldList& fields) {
    fields.Add("valueObject", &MethodDel::valueObject);
    fields.Add("valMono", &MethodDel::valMono);
    fields.Add("valmethod", &MethodDel::valmethod);
    fields.Add("valType", &MethodDel::valType);
}

void MemberGroupItem::Fields(engine::FieldList& fields) {
    fields.Add("valueObject", &MemberGroupItem::valueObject);
    fields.Add("valueActive", &MemberGroupItem::valueActive);
}

void MembersGroup::Fields(engine::FieldList& fields) {
    fields.Add("members", &MembersGroup::members);
}

// The reference leads to another ReflectionScript, which has its own fields; its contents are not
// repeated here.
void ReflectionScriptMember::Fields(engine::FieldList& fields) {
    fields.Add("varName", &ReflectionScriptMember::varName);
    fields.Add("m_ReflectionScript", &ReflectionScriptMember::m_ReflectionScript);
}

void ReflectionScriptArray::Fields(engine::FieldList& fields) {
    fields.Add("type", &ReflectionScriptArray::type);
    fields.Add("varName", &ReflectionScriptArray::varName);
    fields.Add("m_ReflectionScriptArray", &ReflectionScriptArray::m_ReflectionScriptArray);
}

// The vectors hold structs with a Fields of their own, so a change to an entry's layout belongs
// there and not in this list.
void ReflectionScript::Fields(engine::FieldList& fields) {
    fields.Add("autoDestory", &ReflectionScript::autoDestory);
    fields.Add("scriptName", &ReflectionScript::scriptName);
    fields.Add("members", &ReflectionScript::members);
    fields.Add("objArray", &ReflectionScript::objArray);
    fields.Add("methodDel", &ReflectionScript::methodDel);
    fields.Add("memberGroup", &ReflectionScript::memberGroup);
    fields.Add("refScrMembers", &ReflectionScript::refScrMembers);
    fields.Add("refScrArrays", &ReflectionScript::refScrArrays);
}

}
