/*
 * Keeps a study's results as pairs of name and text, and draws flights and ground areas with debug
 * lines.
 */
#include "app/studies/study.h"

#include "engine/core/format.h"
#include "engine/core/rect.h"
#include "engine/render/effects.h"
#include "match/simulation/trajectory/i_ball_trajectory.h"

namespace app {

using core::Vector3;

// A name told again gets its new value in place, so results keep the order in which they were
// first told.
void Study::Tell(std::string name, std::string value) {
  const auto told = std::ranges::find(_results, name, &std::pair<std::string, std::string>::first);
  if (told == _results.end())
    _results.emplace_back(std::move(name), std::move(value));
  else
    told->second = std::move(value);
}
void Study::Tell(std::string name, float value) {
  Tell(std::move(name), core::FormatPositional("{0:0.000}", {value}));
}
void Study::Tell(std::string name, Vector3 value) {
  Tell(std::move(name), core::FormatPositional("{0:0.00}, {1:0.00}, {2:0.00}", {value.x, value.y, value.z}));
}

void DrawFlight(const match::IBallTrajectory& flight, int32_t count, float step, core::Color color) {
  // Four points 0.5 s apart give three lines, from 0 to 1.5 s. A count below 2 draws nothing.
  for (int32_t i = 1; i < count; ++i)
    render::DebugLines::Add(flight.PositionAtTime(float(i - 1) * step),
                            flight.PositionAtTime(float(i) * step), color);
}

void DrawGround(const core::Rect& rect, core::Color color) {
  // Bounds takes a centre and half sizes: x = -4 with width 8 becomes centre 0 and half size 4.
  // The rectangle's y is the world's z.
  render::DebugLines::Add(core::Bounds{{rect.x + rect.width / 2, 0, rect.y + rect.height / 2},
                                       {rect.width / 2, 0, rect.height / 2}},
                          color);
}

}  // namespace app
