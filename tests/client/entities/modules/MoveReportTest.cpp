/*
 * Checks when a MoveReport says that a message to the server is due: on the first step, on a turn,
 * after 2 units of way and once on standing still. Sent closes a round, and the next distance and
 * turn are measured from there.
 */
#include "client/entities/modules/MoveReport.h"

namespace Ombrin {

using engine::Vector3;

TEST(MoveReport, TheServerHearsOfWhatMatters) {
    MoveReport report;
    report.Moved(0.1f, 6);
    EXPECT_TRUE(report.IsDue(0)) << "it begins to walk";
    report.Sent(Vector3(0), 0);

    // 1.9 alone is short of the 2 units, as the 0.1 from before Sent no longer counts.
    report.Moved(1.9f, 6);
    EXPECT_FALSE(report.IsDue(0.09f));
    EXPECT_TRUE(report.IsDue(0.11f)) << "it turned";
    report.Moved(0.1f, 6);
    EXPECT_TRUE(report.IsDue(0)) << "it went 2 units";
    report.Sent(Vector3(2, 0, 0), 0);

    EXPECT_TRUE(report.Stopped());
    EXPECT_TRUE(report.IsDue(0)) << "it stands";
    report.Sent(Vector3(2, 0, 0), 0);
    EXPECT_FALSE(report.Stopped());
    EXPECT_FALSE(report.IsDue(0));
}

TEST(MoveReport, AFlyerReportsEachFrameAndOnceThatItStands) {
    MoveReport report;
    for (int frame = 0; frame < 3; ++frame) {
        report.Moved(0.01f, 9);
        EXPECT_TRUE(report.IsDueInFlight());
        report.Sent(Vector3(0), 0);
    }
    report.Stopped();
    EXPECT_TRUE(report.IsDueInFlight());
    report.Sent(Vector3(0), 0);
    EXPECT_FALSE(report.IsDueInFlight());
}

}
