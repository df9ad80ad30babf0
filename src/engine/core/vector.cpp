/*
 * Writes vectors as text in parentheses, each component with two decimals.
 */
#include "engine/core/vector.h"

#include "engine/core/format.h"

namespace core {

std::string ToString(Vector2 v) { return FormatPositional("({0:F2}, {1:F2})", {v.x, v.y}); }
std::string ToString(Vector3 v) { return FormatPositional("({0:F2}, {1:F2}, {2:F2})", {v.x, v.y, v.z}); }

}  // namespace core
