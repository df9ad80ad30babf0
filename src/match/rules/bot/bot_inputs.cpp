/*
 * Picks a random ground point in a rectangle, with the rectangle's y becoming the world's z.
 */
#include "match/rules/bot/bot_inputs.h"

#include "engine/core/rect.h"
#include "match/model/match_random.h"

namespace match {

core::Vector3 DrawPointIn(const core::Rect& rect, MatchRandom& random) {
  const float x = random.Range(rect.XMin(), rect.XMax());
  return {x, 0, random.Range(rect.YMin(), rect.YMax())};
}

}  // namespace match
