#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/ordered_map.h"
#include "match/simulation/config/court_terrain_properties.h"

namespace json {
class Value;
}

namespace metagame {

using match::TerrainType;

ENUM(MatchPaymentMethod, int32_t, SoftCurrency, HardCurrency, FreeEntries)

struct MatchPaymentMethodConverter {
  static MatchPaymentMethod Convert(std::string_view currency);  // coins if unknown
};

// A stage of the trophy road: its arena, its stakes and who may play there. The initial values describe an
// unknown tour. Tours compare by their numbers.
struct TourConfig {
  std::string TourId, TourNameKey, Arena;
  int32_t TourNumber = 0;  // orders the tours
  int32_t Prize = 0, EntryFee = 0;
  MatchPaymentMethod EntryPaymentMethod = MatchPaymentMethod::SoftCurrency;
  int32_t MinTrophies = 0, WinTrophies = 0, LossTrophies = 0, WinTrophiesLimit = 0;
  int32_t CapLevel = 0, SignatureMoveCapLevel = 0;
  TerrainType Terrain = TerrainType::Hard;
  bool IsPractice = false, UnlimitedTrophiesLayout = false;

  bool IsGrandTour() const { return TourId == "GrandTour"; }
  std::weak_ordering operator<=>(const TourConfig& other) const { return TourNumber <=> other.TourNumber; }
};

struct PlayerTrophies {
  int32_t Now = 0, Best = 0;
};

class MetagameTourConfigs {
 public:
  explicit MetagameTourConfigs(std::function<bool()> isGrandTourEnabled = [] { return false; })
      : _isGrandTourEnabled(std::move(isGrandTourEnabled)) {}

  // Reads the document or its "content". No-op if there are no tours.
  void UpdateConfig(const json::Value& data);

  // The practice tour comes first. The grand tour comes last, if operators have switched it on.
  std::span<const TourConfig> GetTours(bool includeGrandTour) const;
  // Unknown tours are returned as a tour with number 0.
  const TourConfig& GetTourById(std::string_view id) const;
  const TourConfig& GetTourByNumber(int32_t number) const;
  const TourConfig& GetHighestTourFromTrophies(int32_t trophies, bool includeGrandTour) const;
  const TourConfig& GetFinalTour(bool includeGrandTour) const;
  // A player's tour. Bags that players are given depend on their current trophies; what they can buy or do
  // depends on their best.
  const TourConfig& GetBagTour(PlayerTrophies trophies) const {
    return GetHighestTourFromTrophies(trophies.Now, false);
  }
  const TourConfig& GetReachedTour(PlayerTrophies trophies) const {
    return GetHighestTourFromTrophies(trophies.Best, false);
  }
  bool TourExists(std::string_view id) const;
  bool IsListed(std::string_view id) const;  // true for the grand tour even while it is switched off
  int32_t OfficialToursCount() const;
  // Knows the courts of club slams and tournaments, too.
  TerrainType GetTerrainTypeByTourId(std::string_view id) const;

  // The first tour after the practice. IsPracticeTour returns true for it, as it is open to everybody, even
  // without the coins for its entry fee.
  static constexpr std::string_view kFirstNonPracticeTour = "Tour1";
  static bool IsPracticeTour(std::string_view id) { return id == kFirstNonPracticeTour; }
  static bool IsClubSlamTour(std::string_view id) { return id.starts_with("TourClubSlam"); }
  static bool IsTournamentTour(std::string_view id) { return id.starts_with("Tournament"); }

 private:
  template <class Test>
  const TourConfig& Find(Test test) const;

  std::function<bool()> _isGrandTourEnabled;
  std::vector<TourConfig> _tours;
  bool _hasGrandTour = false;  // as the last tour, even while it is switched off
};

}  // namespace metagame
