#pragma once

#include "engine/core/enumeration.h"
#include "match/simulation/config/court_terrain_properties.h"

namespace metagame {

// The courts of the club slam. Matches treat each as a tour of its own.
ENUM(ClubSlamCourt, int32_t, Hard1, Hard2, Grass, Clay, Football1, Football2, Football3, Football4)

struct ClubSlamCourtExtensions {
  // These throw for anything but a court of the club slam.
  static std::string GetTourId(ClubSlamCourt court);
  static ClubSlamCourt GetCourtFromTourId(std::string_view tourId);
  static match::TerrainType GetTerrainType(std::string_view tourId);
  static std::string_view GetAssetName(ClubSlamCourt court);
  static std::string_view GetCourtLocalizationKey(ClubSlamCourt court);

  static bool IsClubSlamCourt(std::string_view tourId);
};

}  // namespace metagame
