/*
 * Maps the club slam's courts to tour ids and back, and to their terrain, asset and name key. A
 * tour id is a fixed prefix plus the enum's name for the court, so renaming an enum value changes
 * its id. Functions that take a tour id parse it with Find, and the properties come from KindOf.
 */
#include "metagame/model/clubs/club_slam_court.h"

namespace metagame {
namespace {

using match::TerrainType;

constexpr std::string_view kTourPrefix = "TourClubSlam";

// What courts of the same kind share.
struct CourtKind {
  TerrainType terrain;
  std::string_view assetName, localizationKey;
};

// Courts of one kind share a static entry, so the returned reference stays valid. Football courts
// have an entry of their own but play on grass terrain. A value outside the enum gets past the
// switch and throws.
const CourtKind& KindOf(ClubSlamCourt court) {
  static constexpr CourtKind hard{TerrainType::Hard, "ClubSlamHardCourt", "court_surface_hard"},
      grass{TerrainType::Grass, "ClubSlamGrassCourt", "court_surface_grass"},
      clay{TerrainType::Clay, "ClubSlamClayCourt", "court_surface_clay"},
      football{TerrainType::Grass, "ClubSlamFootballCourt", "court_surface_football"};
  switch (court) {
    case ClubSlamCourt::Hard1:
    case ClubSlamCourt::Hard2: return hard;
    case ClubSlamCourt::Grass: return grass;
    case ClubSlamCourt::Clay: return clay;
    case ClubSlamCourt::Football1:
    case ClubSlamCourt::Football2:
    case ClubSlamCourt::Football3:
    case ClubSlamCourt::Football4: return football;
  }
  throw core::Argument("Invalid court");
}

// "TourClubSlamHard1" loses its prefix and gives Hard1. A wrong prefix or an unknown rest gives
// nullopt, which IsClubSlamCourt reports as false and GetCourtFromTourId turns into an exception.
std::optional<ClubSlamCourt> Find(std::string_view tourId) {
  if (!tourId.starts_with(kTourPrefix)) return std::nullopt;
  return core::Parse<ClubSlamCourt>(tourId.substr(kTourPrefix.size()));
}

}  // namespace

std::string ClubSlamCourtExtensions::GetTourId(ClubSlamCourt court) {
  // Called only for its exception, which stops an id from being made for an invalid court.
  KindOf(court);
  return std::string(kTourPrefix) + std::string(core::Name(court));
}

ClubSlamCourt ClubSlamCourtExtensions::GetCourtFromTourId(std::string_view tourId) {
  if (const auto court = Find(tourId)) return *court;
  throw core::Argument("Invalid tour id " + std::string(tourId));
}

TerrainType ClubSlamCourtExtensions::GetTerrainType(std::string_view tourId) {
  return KindOf(GetCourtFromTourId(tourId)).terrain;
}
std::string_view ClubSlamCourtExtensions::GetAssetName(ClubSlamCourt court) {
  return KindOf(court).assetName;
}
std::string_view ClubSlamCourtExtensions::GetCourtLocalizationKey(ClubSlamCourt court) {
  return KindOf(court).localizationKey;
}
bool ClubSlamCourtExtensions::IsClubSlamCourt(std::string_view tourId) { return Find(tourId).has_value(); }

}  // namespace metagame
