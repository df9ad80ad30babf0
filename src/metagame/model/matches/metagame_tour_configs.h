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
  static MatchPaymentMethod Convert(std::string_view currency);  // coins for unknown ones
};

// A stage of the trophy road: its arena, its stakes and who may play there. The initial values are those of a
// tour that nobody configured. Tours compare by their numbers.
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

  // From the document or its "content"; one without tours changes nothing.
  void UpdateConfig(const json::Value& data);

  // The practice tour first; the grand tour last, while operators have it on.
  std::span<const TourConfig> GetTours(bool includeGrandTour) const;
  // Unknown ones are a tour with number 0.
  const TourConfig& GetTourById(std::string_view id) const;
  const TourConfig& GetTourByNumber(int32_t number) const;
  const TourConfig& GetHighestTourFromTrophies(int32_t trophies, bool includeGrandTour) const;
  const TourConfig& GetFinalTour(bool includeGrandTour) const;
  // A player's tour. Bags that he is given are filled for what he has now; what he is sold, and may do, follows his
  // best.
  const TourConfig& GetBagTour(PlayerTrophies trophies) const {
    return GetHighestTourFromTrophies(trophies.Now, false);
  }
  const TourConfig& GetReachedTour(PlayerTrophies trophies) const {
    return GetHighestTourFromTrophies(trophies.Best, false);
  }
  bool TourExists(std::string_view id) const;
  bool IsListed(std::string_view id) const;  // also the grand tour while it is off
  int32_t OfficialToursCount() const;
  TerrainType GetTerrainTypeByTourId(std::string_view id) const;  // also of club slams and tournaments

  static constexpr std::string_view kFirstNonPracticeTour = "Tour1";
  static bool IsPracticeTour(std::string_view id) { return id == kFirstNonPracticeTour; }
  static bool IsClubSlamTour(std::string_view id) { return id.starts_with("TourClubSlam"); }
  static bool IsTournamentTour(std::string_view id) { return id.starts_with("Tournament"); }

 private:
  template <class Test>
  const TourConfig& Find(Test test) const;

  std::function<bool()> _isGrandTourEnabled;
  std::vector<TourConfig> _tours;
  bool _hasGrandTour = false;  // as the last one, also while it is off
};

}  // namespace metagame
