#include "match/simulation/strokes/stroke_systems.h"

namespace match {

void RegisterStrokeSystems(SystemRegistry&) {}

}  // namespace match
