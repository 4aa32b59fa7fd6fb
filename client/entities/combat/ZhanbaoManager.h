#pragma once

#include <deque>

#include "client/core/base/SingleManager.h"
#include "client/entities/combat/ZhanbaoActions.h"

namespace Ombrin {

// Plays the server's battle reports: all that the player sees of a fight comes from them.
class ZhanbaoManager : public BaseSingle<ZhanbaoManager> {
public:
    using Actions = std::deque<std::unique_ptr<Zhanbao::Action>>;

    void OnInit() override { isInited = true; }
    // The steps come in the next update, in the order of the reports.
    void ZhanbaoReceive(const PBProto::PBFightReport& report) { ParseReportEx(report, m_zhanbaoList); }
    void DoUpdate(float frameTime) override;

    // All steps of a report belong to the first skill that it applies.
    static void ParseReportEx(const PBProto::PBFightReport& report, Actions& actions);
    // Each cast has a skill of its own, and its end leads back to the one before.
    static void ParseReport(const PBProto::PBFightReport& report, Actions& actions);

private:
    Actions m_zhanbaoList;
};

}
