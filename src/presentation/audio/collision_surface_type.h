#pragma once

#include "engine/core/enumeration.h"
#include "match/simulation/config/court_sides.h"

namespace presentation {

// What a ball or a foot meets. Scene objects carry the names as their tags.
ENUM(CollisionSurfaceType, int32_t, Default, Clay, Grass, Concrete, NetStripe, Net)

constexpr CollisionSurfaceType GetSurfaceFromTerrain(match::TerrainType terrain) {
  switch (terrain) {
    case match::TerrainType::Grass: return CollisionSurfaceType::Grass;
    case match::TerrainType::Clay: return CollisionSurfaceType::Clay;
    case match::TerrainType::Hard: return CollisionSurfaceType::Concrete;
  }
  return CollisionSurfaceType::Default;
}
inline CollisionSurfaceType GetSurfaceType(std::string_view tag) {
  return core::Parse<CollisionSurfaceType>(tag).value_or(CollisionSurfaceType::Default);
}

}  // namespace presentation
