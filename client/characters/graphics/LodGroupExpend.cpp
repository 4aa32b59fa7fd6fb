/*
 * Forces the level of a LodGroup by the player's distance, measured anew every 30 frames to save
 * work.
 */
#include "client/characters/graphics/LodGroupExpend.h"

namespace Ombrin {

void LodGroupExpend::Started() {
    if (!mLodGroup)
        mLodGroup = GetComponent<engine::LodGroup>();
    // Without anything to measure by, the component switches itself off and the group goes on
    // choosing for itself.
    if (!m_EnableDistance || m_Distances.empty() || !mLodGroup)
        SetEnabled(false);
}

void LodGroupExpend::EachFrame() {
    if (!s_GetUser || !mLodGroup || --m_framesLeft > 0)
        return;
    m_framesLeft = Interval;
    const float distance = engine::Distance(GetTransform().Position(), s_GetUser());
    // With 50 and 100, a distance of 30 gives 0, 50 gives 1 and 100 gives 2, capped at the last
    // level. The distances must ascend for this search.
    const auto beyond = std::upper_bound(m_Distances.begin(), m_Distances.end(), distance);
    mLodGroup->Force(std::min(static_cast<int>(beyond - m_Distances.begin()), mLodGroup->LevelCount() - 1));
}

void LodGroupExpend::Fields(engine::FieldList& fields) {
    fields.Add("group", &LodGroupExpend::mLodGroup);
    fields.Add("usesDistance", &LodGroupExpend::m_EnableDistance);
    fields.Add("distances", &LodGroupExpend::m_Distances);
}

}
