/*
 * Turns the tours document into a list of TourConfig and answers lookups in it. UpdateConfig
 * builds the list in a fixed order: practice, the document's tours, then the grand tour if there
 * is one. Lookups see the list through GetTours, which hides the grand tour while it is switched
 * off; only IsListed searches the full list. The results refer to list entries or to a shared
 * unknown tour, so callers must not keep them across an update.
 */
#include "metagame/model/matches/metagame_tour_configs.h"

#include "engine/core/fields.h"
#include "metagame/model/clubs/club_slam_court.h"

namespace metagame {
namespace {

// The JSON form of a tour, which Read converts to a TourConfig.
struct Tour {
  struct Fee {
    int32_t value = 0;
    std::string currencyType;
  };
  struct Winner {
    int32_t softCurrency = 0, trophy = 0;
  };
  struct Loser {
    int32_t trophy = 0;
  };
  std::string id, arena, name, terrain;
  int32_t trophiesToUnlock = 0, maxTrophies = 0, capLevel = 0;
  // Optional instead of 0, so that Read can tell an absent value from a real 0 and put in the cap
  // level or the tour's position.
  std::optional<int32_t> signatureMoveCapLevel, tourNumber;
  Fee registrationFee;
  Winner winner;
  Loser loser;
  bool unlimitedTrophiesLayout = false;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;
using metagame::Tour;

FIELDS(Tour::Fee, {"value", &R::value}, {"currencyType", &R::currencyType, Optional})
FIELDS(Tour::Winner, {"softCurrency", &R::softCurrency}, {"trophy", &R::trophy})
FIELDS(Tour::Loser, {"trophy", &R::trophy})
FIELDS(Tour, {"id", &R::id}, {"arena", &R::arena, Optional}, {"name", &R::name, Optional},
       {"terrain", &R::terrain}, {"trophiesToUnlock", &R::trophiesToUnlock}, {"maxTrophies", &R::maxTrophies},
       {"capLevel", &R::capLevel}, {"signatureMoveCapLevel", &R::signatureMoveCapLevel, Optional},
       {"tourNumber", &R::tourNumber, Optional}, {"registrationFee", &R::registrationFee},
       {"winner", &R::winner}, {"loser", &R::loser},
       {"unlimitedTrophiesLayout", &R::unlimitedTrophiesLayout, Optional})

namespace metagame {

namespace {

// The id only serves the error message.
TerrainType TerrainNamed(std::string_view name, const std::string& tourId) {
  const auto terrain = core::Parse<TerrainType>(name);
  if (!terrain) throw core::Format(tourId + ": there is no terrain " + std::string(name));
  return *terrain;
}

// A tour without a name gets a key made of its id and arena, in the form of "Tour1:New York".
TourConfig Read(const json::Value& value, int32_t defaultNumber) {
  auto tour = json::Read<Tour>(value, json::Complete, "tours");
  return {.TourId = tour.id,
          .TourNameKey = tour.name.empty() ? tour.id + ":" + tour.arena : tour.name,
          .Arena = tour.arena,
          .TourNumber = tour.tourNumber.value_or(defaultNumber),
          .Prize = tour.winner.softCurrency,
          .EntryFee = tour.registrationFee.value,
          .EntryPaymentMethod = MatchPaymentMethodConverter::Convert(tour.registrationFee.currencyType),
          .MinTrophies = tour.trophiesToUnlock,
          .WinTrophies = tour.winner.trophy,
          .LossTrophies = tour.loser.trophy,
          .WinTrophiesLimit = tour.maxTrophies,
          .CapLevel = tour.capLevel,
          .SignatureMoveCapLevel = tour.signatureMoveCapLevel.value_or(tour.capLevel),
          .Terrain = TerrainNamed(tour.terrain, "tours/" + tour.id),
          .UnlimitedTrophiesLayout = tour.unlimitedTrophiesLayout};
}

// The tour id of a tournament names its terrain, as in "TournamentClay" or "TournamentHardTeamCup".
TerrainType TerrainOfTournament(std::string_view tourId) {
  // Needs an id for which IsTournamentTour holds, as substr throws for shorter ones.
  // "TournamentHardTeamCup" leaves "HardTeamCup", which starts with the terrain "Hard".
  const std::string_view rest = tourId.substr(std::string_view("Tournament").size());
  for (const auto& [name, terrain] : core::Members<TerrainType>())
    if (rest.starts_with(name)) return static_cast<TerrainType>(terrain);
  return TerrainNamed(rest, std::string(tourId));
}

}  // namespace

MatchPaymentMethod MatchPaymentMethodConverter::Convert(std::string_view currency) {
  if (currency == "hard" || currency == "hardCurrency") return MatchPaymentMethod::HardCurrency;
  return currency == "freeEntries" ? MatchPaymentMethod::FreeEntries : MatchPaymentMethod::SoftCurrency;
}

void MetagameTourConfigs::UpdateConfig(const json::Value& data) {
  const json::Value& content = data.Contains("content") ? data["content"] : data;
  const json::Value* tours = content.Find("tours");
  if (!tours || tours->Items().empty()) return;

  // The practice tour takes index 0, so the list's size numbers the document's first tour 1 and
  // its second 2, unless they bring their own tourNumber.
  std::vector<TourConfig> read = {
      {.TourId = "Practice1", .TourNameKey = "Tour1:New York", .Arena = "TourPractice", .IsPractice = true}};
  for (const json::Value& tour : tours->Items())
    read.push_back(Read(tour, static_cast<int32_t>(read.size())));
  // The document may contain the grand tour before operators switch it on.
  const bool hasGrandTour = content.Contains("grandTour") || _isGrandTourEnabled();
  // Must be appended last, because GetTours hides the grand tour by cutting off the last entry.
  if (hasGrandTour) read.push_back(Read(content.At("grandTour"), static_cast<int32_t>(read.size())));
  // Stored only once everything has been read: if a tour throws, the old list and its flag stay
  // and still match each other.
  _tours = std::move(read);
  _hasGrandTour = hasGrandTour;
}

std::span<const TourConfig> MetagameTourConfigs::GetTours(bool includeGrandTour) const {
  const std::span<const TourConfig> all = _tours;
  // The switch is asked here again, so the grand tour can appear or vanish without a new document.
  // With six entries including the grand tour, callers get five while it is off. The subtraction
  // can't underflow, since the flag is only set along with a list that contains the grand tour.
  return _hasGrandTour && !(includeGrandTour && _isGrandTourEnabled()) ? all.first(all.size() - 1) : all;
}

// If ids or numbers repeat, the last tour counts.
template <class Test>
const TourConfig& MetagameTourConfigs::Find(Test test) const {
  // Static, because callers receive a reference that must outlive the call.
  static const TourConfig unknown;
  const auto tours = GetTours(true);
  const auto tour = std::find_if(tours.rbegin(), tours.rend(), test);
  return tour == tours.rend() ? unknown : *tour;
}

const TourConfig& MetagameTourConfigs::GetTourById(std::string_view id) const {
  return Find([&](const TourConfig& tour) { return tour.TourId == id; });
}

const TourConfig& MetagameTourConfigs::GetTourByNumber(int32_t number) const {
  return Find([&](const TourConfig& tour) { return tour.TourNumber == number; });
}

// Expects the tours in ascending order of MinTrophies, as the walk ends at the first one that is
// out of reach. If Tour1, Tour2 and Tour3 need 0, 100 and 300 trophies, a player with 150 gets
// Tour2.
const TourConfig& MetagameTourConfigs::GetHighestTourFromTrophies(int32_t trophies,
                                                                  bool includeGrandTour) const {
  const auto tours = GetTours(false), all = GetTours(includeGrandTour);
  // A test that never matches yields the unknown tour, which is the result while the list is
  // empty.
  const TourConfig* highest = &Find([](const TourConfig&) { return false; });
  for (const TourConfig& tour : tours) {
    // The first regular tour is open to everybody, so its own trophy limit doesn't stop the walk.
    if (tour.TourId != kFirstNonPracticeTour && trophies < tour.MinTrophies) break;
    highest = &tour;
  }
  // The list with the grand tour is longer only if the caller wants it and it is switched on. It
  // must also need more trophies than the tour found: if both need 300, the regular one stays.
  const bool isGrand = all.size() > tours.size() && highest->MinTrophies < all.back().MinTrophies &&
                       trophies >= all.back().MinTrophies;
  return isGrand ? all.back() : *highest;
}

const TourConfig& MetagameTourConfigs::GetFinalTour(bool includeGrandTour) const {
  const auto tours = GetTours(includeGrandTour);
  // Before the first update the list is empty, and back() would be undefined; the lookup gives the
  // unknown tour instead.
  return tours.empty() ? GetTourById({}) : tours.back();
}

bool MetagameTourConfigs::TourExists(std::string_view id) const {
  // An unknown id yields a tour whose id is empty, so the comparison fails. An empty id would
  // match that tour and is ruled out first.
  return !id.empty() && GetTourById(id).TourId == id;
}

bool MetagameTourConfigs::IsListed(std::string_view id) const {
  return std::ranges::count(_tours, id, &TourConfig::TourId) > 0;
}

int32_t MetagameTourConfigs::OfficialToursCount() const {
  // Leaves out the practice tour; max keeps an empty list from giving -1.
  return std::max(0, static_cast<int32_t>(GetTours(false).size()) - 1);
}

// Ids of club slams and tournaments are decided by their prefix and never looked up in the list.
// Any other unknown id gets Hard, the unknown tour's terrain.
TerrainType MetagameTourConfigs::GetTerrainTypeByTourId(std::string_view id) const {
  if (IsClubSlamTour(id)) return ClubSlamCourtExtensions::GetTerrainType(id);
  if (IsTournamentTour(id)) return TerrainOfTournament(id);
  return GetTourById(id).Terrain;
}

}  // namespace metagame
