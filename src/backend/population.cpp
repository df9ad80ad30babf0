#include "backend/population.h"

#include "backend/controls.h"
#include "backend/documents.h"
#include "foundation/security/unique_id.h"
#include "metagame/model/clubs/club_badge.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {
namespace {

using foundation::UniqueId;
using match::ItemType;

constexpr int32_t kMaxTrophies = 9000;
// The members of this many clubs share one stretch of the ranking, so that each club has stronger and weaker
// members.
constexpr int32_t kClubsTogether = 200;

// What Choose decides for an inhabitant or a club. The same number always gets the same result, and its
// results are independent of each other.
enum class Choice : uint64_t { Country, Name, Ending, Digits, WinStreak, Card, Badge, Background, Login };

uint32_t Choose(int32_t number, Choice choice, size_t count, int32_t which = 0) {
  uint64_t x = static_cast<uint64_t>(number) << 32 | static_cast<uint64_t>(choice) << 16 |
               static_cast<uint32_t>(which);
  x = (x ^ x >> 30) * 0xBF58476D1CE4E5B9;
  x = (x ^ x >> 27) * 0x94D049BB133111EB;
  return static_cast<uint32_t>((x ^ x >> 31) % count);
}

size_t SizeOf(const json::Value& list) {
  if (list.Size() == 0) throw core::OutOfRange("population: a list is empty");
  return list.Size();
}

json::Value OneOf(const json::Value& list, int32_t number, Choice choice) {
  return list.Items()[Choose(number, choice, SizeOf(list))];
}

// Adds an ending to most names, as people do whose name is taken.
std::string Nickname(const std::string& name, int32_t number) {
  const std::string digits = std::to_string(7 + Choose(number, Choice::Digits, 93));
  switch (Choose(number, Choice::Ending, 6)) {
    case 0: return name;
    case 1: return name + static_cast<char>('A' + Choose(number, Choice::Digits, 26)) + ".";
    case 2: return static_cast<char>(std::tolower(name[0])) + name.substr(1) + digits;
    case 3: return name + "_" + digits.substr(0, 1);
    default: return name + digits;
  }
}

std::string IdOf(std::string_view kind, int32_t number) {
  static const UniqueId world = UniqueId::GenerateName(UniqueId::NamespaceDNS, "population.rudara");
  return UniqueId::GenerateName(world, std::string(kind) + std::to_string(number)).ToString();
}

constexpr std::string_view kInhabitant = "player/", kClub = "club/";

std::optional<int32_t> Find(const std::unordered_map<std::string, int32_t>& numbers, std::string_view id) {
  const auto found = numbers.find(std::string(id));
  return found == numbers.end() ? std::nullopt : std::optional(found->second);
}

std::unordered_map<std::string, int32_t> NumbersById(std::string_view kind, int32_t count) {
  std::unordered_map<std::string, int32_t> numbers;
  for (int32_t number = 1; number <= count; ++number) numbers.emplace(IdOf(kind, number), number);
  return numbers;
}

// Returns the inhabitant whose country decides the club's language.
int32_t FirstMember(int32_t club) { return (club - 1) * Population::kClubSize + 1; }

// The level as players see it, from 1. It rises evenly between the steps.
int32_t CardLevel(const json::Value& steps, int32_t trophies) {
  double level = 1, from = 0;
  for (const json::Value& step : steps.Items()) {
    const double next = step.At("fromTrophies").Real(), nextLevel = step.At("level").Real();
    if (trophies < next)
      return static_cast<int32_t>(level + (nextLevel - level) * (trophies - from) / (next - from));
    level = nextLevel;
    from = next;
  }
  return static_cast<int32_t>(level);
}

}  // namespace

Population::Membership Population::MembershipOf(int32_t number) {
  constexpr int32_t together = kClubsTogether * kClubSize;
  const int32_t place = (number - 1) % together;
  return {(number - 1) / together * kClubsTogether + place % kClubsTogether + 1, place / kClubsTogether};
}

int32_t Population::NumberOf(const Membership& member) {
  const int32_t club = member.club - 1;
  return (club / kClubsTogether * kClubSize + member.place) * kClubsTogether + club % kClubsTogether + 1;
}

int32_t Population::TrophiesOf(int32_t number) {
  return static_cast<int32_t>(std::lround(kMaxTrophies * (1 - std::log(number) / std::log(kSize))));
}

int32_t Population::CountAbove(int32_t trophies) {
  int32_t above = 0, notAbove = kSize + 1;
  while (notAbove - above > 1) {
    const int32_t number = (above + notAbove) / 2;
    (TrophiesOf(number) > trophies ? above : notAbove) = number;
  }
  return above;
}

std::optional<int32_t> Population::FindInhabitant(std::string_view id) {
  static const auto numbers = NumbersById(kInhabitant, kSize);
  return Find(numbers, id);
}

std::optional<int32_t> Population::FindClub(std::string_view id) {
  static const auto numbers = NumbersById(kClub, kClubs);
  return Find(numbers, id);
}

Population::Inhabitant Population::At(int32_t number) const {
  const json::Value world = _documents.Content("population");
  const json::Value country = OneOf(world.At("countries"), number, Choice::Country);
  return {.number = number,
          .id = IdOf(kInhabitant, number),
          .name = Nickname(OneOf(country.At("names"), number, Choice::Name).Text(), number),
          .country = country.At("code").Text(),
          .language = country.At("language").Text(),
          .trophies = TrophiesOf(number),
          .winStreak = static_cast<int32_t>(Choose(number, Choice::WinStreak, 5)),
          .club = MembershipOf(number).club};
}

Population::Inhabitant Population::FindByName(const std::string& name, int32_t trophies) const {
  const int32_t first = std::min(CountAbove(trophies) + 1, kSize);
  for (int32_t number = first; number <= kSize && TrophiesOf(number) == trophies; ++number)
    if (Inhabitant found = At(number); found.name == name) return found;
  Inhabitant like = At(first);
  like.name = name;
  like.trophies = trophies;
  return like;
}

// Returns the cards of a type that players with `trophies` can have, at least the starter card.
static std::vector<const metagame::ItemConfig*> ReachedCards(
    const metagame::MetagameConfigCollection& configs, ItemType type, int32_t trophies, int32_t level) {
  const int32_t tour = configs.TourConfig->GetHighestTourFromTrophies(trophies, false).TourNumber;
  std::vector<const metagame::ItemConfig*> reached;
  for (const metagame::ItemConfig* item : configs.ItemsConfig->GetItemsByType().at(type))
    if (!item->IsStarterItem() && item->MetagameInfo.UnlockTourNumber() <= tour &&
        item->MetagameInfo.BaseLevel <= level && !configs.ItemsConfig->IsSecondary(item->Id))
      reached.push_back(item);
  if (reached.empty()) reached.push_back(&configs.ItemsConfig->GetStarterItemByType(type));
  return reached;
}

static const metagame::ItemConfig& ChooseCard(const std::vector<const metagame::ItemConfig*>& reached,
                                              ItemType type, int32_t number) {
  return *reached[Choose(number, Choice::Card, reached.size(), static_cast<int32_t>(type))];
}

std::vector<Population::Card> Population::DeckOf(const Inhabitant& inhabitant, int32_t level) const {
  const metagame::MetagameConfigCollection& configs = _documents.Configs();
  if (level == 0) level = CardLevel(_documents.Content("population").At("cardLevels"), inhabitant.trophies);
  std::vector<Card> deck;
  for (const auto& [type, items] : configs.ItemsConfig->GetItemsByType()) {
    const metagame::ItemConfig& card = ChooseCard(
        ReachedCards(configs, type, TrophiesOf(inhabitant.number), level), type, inhabitant.number);
    deck.push_back({card.Id, card.GetCappedLevel(card.GetMaxLevel(), level)});
  }
  return deck;
}

std::vector<int32_t> Population::Select(std::string_view characterId, std::string_view country) const {
  const json::Value world = _documents.Content("population");
  const json::Value &countries = world.At("countries"), &levels = world.At("cardLevels");
  std::vector<int32_t> numbers;
  int32_t trophies = -1;  // of the previous inhabitant: many have equal trophies and so the same `characters`
  std::vector<const metagame::ItemConfig*> characters;
  for (int32_t number = 1; number <= kSize; ++number) {
    if (!country.empty() && OneOf(countries, number, Choice::Country).At("code") != json::Value(country))
      continue;
    if (!characterId.empty()) {
      if (const int32_t current = TrophiesOf(number); std::exchange(trophies, current) != current)
        characters =
            ReachedCards(_documents.Configs(), ItemType::CHARACTER, current, CardLevel(levels, current));
      if (ChooseCard(characters, ItemType::CHARACTER, number).Id != characterId) continue;
    }
    numbers.push_back(number);
  }
  return numbers;
}

const std::vector<metagame::ClubSummary>& Population::Clubs() const {
  const core::DateTime today = core::DateTime::FromUnixSeconds(_clock.Now()).Date();
  const json::Value world = _documents.Content("population"), leagues = _documents.Content("club_league");
  if (_clubs.world == world && _clubs.leagues == leagues && _clubs.day == today) return _clubs.all;
  KnownClubs clubs{world, leagues, today, {}};
  for (int32_t number = 1; number <= kClubs; ++number) {
    clubs.all.push_back(MakeClub(number));
    clubs.all.back().CheerUpLastUpdate = today;
  }
  _clubs = std::move(clubs);
  return _clubs.all;
}

metagame::ClubSummary Population::MakeClub(int32_t number) const {
  const json::Value world = _documents.Content("population");
  const auto &first = world.At("clubNames").At("first"), &second = world.At("clubNames").At("second");
  const size_t place = static_cast<size_t>(number - 1);
  const size_t row = place % SizeOf(first);
  metagame::ClubSummary club;
  club.Id = IdOf(kClub, number);
  club.Name = first[row].Text() + " " + second[(place / first.Size() + row) % SizeOf(second)].Text();
  club.Badge =
      metagame::ClubBadge(OneOf(world.At("badges").At("icons"), number, Choice::Badge).Text(),
                          OneOf(world.At("badges").At("backgrounds"), number, Choice::Background).Text())
          .ToString();
  club.Language = OneOf(world.At("countries"), FirstMember(number), Choice::Country).At("language").Text();
  club.AllowApplication = club.AutoApprove = true;
  club.MemberCount = kClubSize;
  for (int32_t i = 0; i < kClubSize; ++i) club.Trophies += TrophiesOf(NumberOf({number, i}));

  // Few clubs are at the top, as few players are.
  const auto& divisions = _documents.Configs().ClubLeagueConfig->OrderedLeagues;
  const double height = 1 - std::log(number) / std::log(kClubs + 1);
  club.Division =
      divisions.at(std::min(divisions.size() - 1, static_cast<size_t>(height * divisions.size()))).Division;
  return club;
}

metagame::Club Population::ClubAt(int32_t number) const {
  metagame::Club club{ClubSummaryAt(number)};
  for (int32_t i = 0; i < kClubSize; ++i) {
    const Inhabitant inhabitant = At(NumberOf({number, i}));
    club.AddMember({.Id = inhabitant.id,
                    .Name = inhabitant.name,
                    .Role = i == 0  ? metagame::ClubMemberRole::Owner
                            : i < 3 ? metagame::ClubMemberRole::SubLeader
                                    : metagame::ClubMemberRole::Member,
                    .Trophies = inhabitant.trophies,
                    .LastLogin = club.CheerUpLastUpdate -
                                 std::chrono::hours(Choose(inhabitant.number, Choice::Login, 48))});
  }
  return club;
}

}  // namespace backend
