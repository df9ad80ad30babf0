#pragma once

#include "engine/core/json.h"
#include "match/model/item_type.h"
#include "metagame/model/clubs/club.h"

namespace backend {

class Clock;
class Documents;

// 20,000 computed players and their clubs, so that a lone player, too, finds opponents, rankings and full
// clubs. Each is computed from a number, which is their place among all by trophies, from 1; nothing is
// stored. Names, badges and levels of cards come from content/metagame/population.json.
class Population {
 public:
  static constexpr int32_t kSize = 20'000, kClubSize = 25, kClubs = kSize / kClubSize;
  struct Membership {
    int32_t club = 0;   // its number, from 1
    int32_t place = 0;  // among its members, the best first, from 0
  };

  struct Numbers {
    int32_t first = 0, last = 0;  // inclusive
  };

  Population(const Documents& documents, const Clock& clock) : _documents(documents), _clock(clock) {}

  struct Inhabitant {
    int32_t number = 0;
    std::string id, name, country, language;  // as "BR" and "pt-BR"
    int32_t trophies = 0, winStreak = 0;
    int32_t club = 0;
  };
  struct Card {
    std::string id;
    int32_t level = 0;  // from 0
  };

  Inhabitant At(int32_t number) const;
  // Finds the inhabitant with this name and these trophies. If there is none, returns a similar one, renamed.
  Inhabitant FindByName(const std::string& name, int32_t trophies) const;
  // Returns what somebody plays with, the character first. `level` is that of the cards as players see it; by
  // default it follows from the trophies. Cards that begin above it are left out.
  std::vector<Card> DeckOf(const Inhabitant& inhabitant, int32_t level = 0) const;
  const std::vector<metagame::ClubSummary>& Clubs() const;  // valid until a document or the day changes
  const metagame::ClubSummary& ClubSummaryAt(int32_t number) const { return Clubs().at(number - 1); }
  metagame::Club ClubAt(int32_t number) const;

  // Returns the number for an id, or nullopt if the id is a real player's or club's, or unknown.
  static std::optional<int32_t> FindInhabitant(std::string_view id);
  static std::optional<int32_t> FindClub(std::string_view id);

  static Membership MembershipOf(int32_t number);
  static int32_t NumberOf(const Membership& member);

  static int32_t TrophiesOf(int32_t number);
  static int32_t CountAbove(int32_t trophies);  // how many have more

  // The numbers of those who play a character and live in a country; empty: any.
  std::vector<int32_t> Select(std::string_view characterId, std::string_view country) const;

 private:
  struct KnownClubs {
    json::Value world, leagues;  // the documents
    core::DateTime day;
    std::vector<metagame::ClubSummary> all;
  };
  metagame::ClubSummary MakeClub(int32_t number) const;

  const Documents& _documents;
  const Clock& _clock;
  mutable KnownClubs _clubs;
};

}  // namespace backend
