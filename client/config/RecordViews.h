#pragma once

#include "engine/base/Colour.h"
#include "engine/base/Math.h"

#include <google/protobuf/repeated_field.h>

// Values that records keep in another form: vectors and colours as texts or lists, times in nested blocks. What does
// not parse reads as zero.
namespace Ombrin::Common::Config {

// Keeps a vector in the list form of these records.
void Store(engine::Vector3 vector, google::protobuf::RepeatedField<float>& list);

class CfgAvatarInfo;
class CfgCameraModelData;
class CfgCameraRenderInfo;
class CfgControlInfo;
class CfgSkillExpressSheet;
class CfgSkillLogicSheet;
class ConfEffect;
class ConfFlyAnimationFxSet;

engine::Vector3 center_pos(const CfgControlInfo& control);
engine::Vector3 stickOffestPos(const ConfEffect& effect);
engine::Vector3 stickOffestPos(const ConfFlyAnimationFxSet& effects);
// White when the record says nothing.
engine::Colour8 real_hurt_hit_color(const CfgSkillExpressSheet& expression);

// The skill's own cooldown: its id and, in milliseconds, its length.
std::int32_t self_cdid(const CfgSkillLogicSheet& skill);
float show_cd_time(const CfgSkillLogicSheet& skill);

engine::Vector3 shadow_lightDir(const CfgAvatarInfo& avatar);
engine::Vector3 lightDir(const CfgAvatarInfo& avatar);
engine::Colour8 lightColor(const CfgAvatarInfo& avatar);
engine::Vector3 pos(const CfgCameraRenderInfo& camera);
engine::Vector3 rot(const CfgCameraRenderInfo& camera);
engine::Vector3 pos(const CfgCameraModelData& model);
engine::Vector3 rot(const CfgCameraModelData& model);
engine::Vector3 scale(const CfgCameraModelData& model);

}
