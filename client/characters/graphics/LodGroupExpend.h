#pragma once

#include "engine/base/Setting.h"
#include "engine/life/Delegate.h"
#include "engine/render/LodGroup.h"

namespace Ombrin {

// Chooses the form of its LodGroup by how far away the player is, and not by how large the thing is seen.
class LodGroupExpend final : public engine::Component {
public:
    // Where the player is. Without it the group chooses for itself.
    static inline engine::Setting<engine::Delegate<engine::Vector3()>> s_GetUser;

    engine::Ref<engine::LodGroup> mLodGroup;
    bool m_EnableDistance = false;
    // From each of them on the next form shows.
    std::vector<float> m_Distances{50, 100};

    void Started() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    static constexpr int Interval = 30;
    int m_framesLeft = Interval;
};

}
