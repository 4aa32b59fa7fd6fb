/*
 * Turns the stored forms of vectors, colours and times into values the engine can use. The vector
 * getters share the two Parsed overloads, and the type of the stored field, text or list of
 * floats, picks between them. Nothing is cached, so a text is parsed again on every call.
 */
#include "client/config/RecordViews.h"

#include "client/core/utilities/TypeParser.h"
#include "schema/config/cooldown.pb.h"
#include "schema/config/creature.pb.h"
#include "schema/config/effect.pb.h"
#include "schema/config/skill.pb.h"
#include "schema/config/skill_express.pb.h"
#include "schema/config/ui_scene.pb.h"

namespace Ombrin::Common::Config {

namespace {

engine::Vector3 Parsed(const std::string& vector) {
    return TypeParser::ParseVector3(vector).value_or(engine::Vector3(0));
}

// Only a list of exactly three counts. {1, 2} reads as (0, 0, 0) and not as (1, 2, 0), and so does
// a list that was never set.
engine::Vector3 Parsed(const google::protobuf::RepeatedField<float>& vector) {
    return vector.size() == 3 ? engine::Vector3(vector[0], vector[1], vector[2]) : engine::Vector3(0);
}

}

void Store(engine::Vector3 vector, google::protobuf::RepeatedField<float>& list) {
    // Without clearing, a second Store would leave six numbers, which Parsed reads as zero.
    list.Clear();
    for (int axis = 0; axis < 3; ++axis)
        list.Add(vector[axis]);
}

engine::Vector3 center_pos(const CfgControlInfo& control) {
    return Parsed(control.center());
}

engine::Vector3 stickOffestPos(const ConfEffect& effect) {
    return Parsed(effect.fx_stickoffestpos());
}

engine::Vector3 stickOffestPos(const ConfFlyAnimationFxSet& effects) {
    return Parsed(effects.targetstickoffestpos());
}

engine::Colour8 real_hurt_hit_color(const CfgSkillExpressSheet& expression) {
    const std::string& colour = expression.hurt_hit_color();
    // There are two fallbacks: an empty text gives the default colour, while a text that does not
    // parse gives all zeros, alpha included.
    return colour.empty() ? engine::Colour8() : TypeParser::ParseColor(colour).value_or(engine::Colour8{0, 0, 0, 0});
}

std::int32_t self_cdid(const CfgSkillLogicSheet& skill) {
    // Blocks that are not set need no check, as protobuf returns their default instances.
    return skill.cd_info().need_cdinfo().self_cd_id();
}

float show_cd_time(const CfgSkillLogicSheet& skill) {
    // The time comes from trigger_cdinfo, the id above from need_cdinfo. As a float, whole
    // milliseconds are exact up to 16,777,216, about 4.6 hours.
    return static_cast<float>(skill.cd_info().trigger_cdinfo().self_cd_ms());
}

engine::Vector3 shadow_lightDir(const CfgAvatarInfo& avatar) {
    return Parsed(avatar._shadow_lightdir());
}

engine::Vector3 lightDir(const CfgAvatarInfo& avatar) {
    return Parsed(avatar._lightdir());
}

engine::Colour8 lightColor(const CfgAvatarInfo& avatar) {
    return TypeParser::FromRgba(avatar._lightcolor());
}

engine::Vector3 pos(const CfgCameraRenderInfo& camera) {
    return Parsed(camera._pos());
}

engine::Vector3 rot(const CfgCameraRenderInfo& camera) {
    return Parsed(camera._rot());
}

engine::Vector3 pos(const CfgCameraModelData& model) {
    return Parsed(model._pos());
}

engine::Vector3 rot(const CfgCameraModelData& model) {
    return Parsed(model._rot());
}

engine::Vector3 scale(const CfgCameraModelData& model) {
    // A scale that is missing or does not parse comes out as (0, 0, 0), not as (1, 1, 1), since it
    // goes through Parsed like the positions.
    return Parsed(model._scale());
}

}
