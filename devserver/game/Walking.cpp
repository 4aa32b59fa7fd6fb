/*
 * Moves beings towards a goal step by step and tells their line of it, but only when there is
 * news.
 */
#include "devserver/game/Walking.h"

#include <cmath>

#include "schema/protocol/message_ids.pb.h"

using namespace PBProto;

namespace {

void TellMove(Line& line, Being& being, float pace) {
    constexpr double LongAgo = 0.8;
    constexpr float SameAngle = 0.1f, WholeTurn = 6.2831853f;
    Being::Errand& errand = being.errand;
    being.record.set_speed(pace);
    // The shortest turn, also across the full circle: from 6.25 to 0.02 is about 0.05, not 6.23,
    // and so no news.
    const float turn = std::remainder(being.record.angle() - errand.toldAngle, WholeTurn);
    const bool isNews = pace != errand.toldPace || std::abs(turn) > SameAngle || line.Now() - errand.toldAt > LongAgo;
    // A steady walk is told again after LongAgo; standing is told once.
    if (!isNews || (pace == 0 && errand.toldPace == 0))
        return;
    errand.toldPace = pace;
    errand.toldAngle = being.record.angle();
    errand.toldAt = line.Now();
    line.TellPlace(being);
}

}

bool Walking::Walk(Line& line, Being& being, const PBPosition& goal, float pace, double seconds) {
    const float distance = Distance(being.Place(), goal), step = pace * static_cast<float>(seconds);
    if (distance > 0.01f)
        being.record.set_angle(AngleTo(being.Place(), goal));
    // Who would reach or pass the goal in this step is put exactly on it, and pace 0 is told.
    const bool isThere = distance <= step;
    being.Place() = isThere ? goal : MovedBy(being.Place(), being.record.angle(), step);
    TellMove(line, being, isThere ? 0 : pace);
    return isThere;
}

void Walking::Stand(Line& line, Being& being) {
    TellMove(line, being, 0);
}
