#pragma once

#include "engine/base/Math.h"
#include "engine/object/Asset.h"
#include "engine/object/Fields.h"

namespace Ombrin {

// Where a camera stands to what it looks at, how far it may go from there, and what one step of the locked view's zoom
// does. Angles are degrees.
struct CameraStateInfo {
    explicit CameraStateInfo(std::string name = {}) : m_Name(std::move(name)) {}

    std::string m_Name;
    float m_FieldOfView = 0;
    // The direction from the look point to the camera, along the forward and the right axis of the view.
    float m_Forward = -1, m_RightVal = 0.35f;
    float m_Distance = 10;
    float m_MinDis = 3.7f, m_MaxDis = 15;
    // Of the look point over the target.
    float m_Height = 1.5f;
    // Yaw and pitch.
    float m_MouseX = 45, m_MouseY = 60;

    // The locked view: the largest and the smallest yaw and pitch, the middle part of the distances, and the steps. The
    // angles change in the middle part only.
    engine::Vector2 m_StaZoomAngle{80, 45}, m_EndZoomAngle{75, 13};
    float m_ZoomAngleX = 1.55f, m_ZoomAngleY = 0.25f;
    float m_StaZoomDis = 10, m_EndZoomDis = 6;
    float m_ZoomDisOffset = 0.2f;

    static void Fields(engine::FieldList& fields);
};

// The states by name. The first one stands in for names that are none.
class CameraStateInfoList : public engine::Asset {
public:
    std::vector<CameraStateInfo> m_CameraStateInfoList{CameraStateInfo("DefaultState")};

    // Exactly this name; none without one.
    const CameraStateInfo* Find(std::string_view name) const;
    static void Fields(engine::FieldList& fields);
};

class CameraStateExtensions {
public:
    // A part of the way from one state to the other. Its name, the field of view and the locked view's steps stay.
    static void Slerp(CameraStateInfo& desc, const CameraStateInfo& src, float time);
    // Whether the two still differ so much that one sees it.
    static bool IsNeedSlerpState(const CameraStateInfo& current, const CameraStateInfo& target);
    // Whole turns are left out first.
    static float ClampAngleVal(float angle, float min, float max);
    // To between -180 and 180.
    static float HalfTurn(float angle);
};

}
