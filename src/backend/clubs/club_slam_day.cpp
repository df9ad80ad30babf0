#include "backend/clubs/club_slam_day.h"

#include "backend/characters.h"
#include "backend/clubs/clubs.h"
#include "backend/inventory.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::ClubSlamCourt;

namespace {

constexpr size_t kMaxLineups = 4;
constexpr ClubSlamCourt kCourts[] = {ClubSlamCourt::Hard1, ClubSlamCourt::Hard2, ClubSlamCourt::Grass,
                                     ClubSlamCourt::Clay},
                        kFootballCourts[] = {ClubSlamCourt::Football1, ClubSlamCourt::Football2,
                                             ClubSlamCourt::Football3, ClubSlamCourt::Football4};

std::span<const ClubSlamCourt> CourtsOf(const Services& services) {
  if (ClubSlamDay::PointsPerGoal(services) > 0) return kFootballCourts;
  return kCourts;
}

json::Value CourtOf(const json::Value& played, ClubSlamCourt court) {
  const std::string name(core::Name(court));
  return played.Contains(name) ? played[name] : json::Object({{"state", "Available"}, {"tries", 0}});
}

json::Value With(const json::Value& list, size_t index, const json::Value& item) {
  json::Value changed = json::Array();
  for (size_t i = 0; i < list.Size(); ++i) changed.Add(i == index ? item : list[i]);
  return changed;
}

}  // namespace

ClubSlamDay::ClubSlamDay(Services& services, Player& player)
    : _services(services), _player(player), _day(services.clock.Now() / 86'400) {
  if (!Data().IsObject())
    _player.data.Set("clubSlam", json::Object({{"day", 0}, {"equipped", 0}, {"lineups", json::Array()}}));
  if (Data().At("day").Int() != _day) {
    Set("day", _day);
    Set("courts", json::Object());  // those played on today
    Set("resting", json::Array());  // characters that can't play again today
  }
  if (Data().At("lineups").Size() > 0 || ClubIdOf(player).empty()) return;
  AddLineup();
  Set("hasNews", true);
}

int32_t ClubSlamDay::PointsPerGoal(const Services& services) {
  const json::Value& points = services.documents.Content("economy").At("clubSlam")["pointsPerGoal"];
  return points.IsNumber() ? static_cast<int32_t>(points.Int()) : 0;
}

bool ClubSlamDay::TakeFirstNews() {
  const bool isNews = Data()["hasNews"] == json::Value(true);
  if (isNews) Set("hasNews", false);
  return isNews;
}

void ClubSlamDay::Set(const char* key, const json::Value& value) {
  json::Value data = Data();
  data.Set(key, value);
  _player.data.Set("clubSlam", data);
}

// With EnableScoreOptimization, a second try earns only the points beyond those of the lost first one.
json::Value ClubSlamDay::RewardsOn(const json::Value& court) const {
  const metagame::MetagameClubSlamConfig& config = *_services.documents.Configs().ClubSlamConfig;
  json::Value rewards = Rules().At("matchReward");
  const bool isReduced = config.EnableScoreOptimization && court["state"] == json::Value("TryAgain");
  const int64_t first = isReduced ? rewards.At("loser").At("slamPoints").Int() : 0;
  for (const char* result : {"winner", "loser"}) {
    json::Value reward = rewards.At(result);
    if (!config.SoftCurrencyMatchRewardEnabled) reward.Set("softCurrency", 0);
    reward.Set("slamPoints", std::max<int64_t>(reward.At("slamPoints").Int() - first, 0));
    rewards.Set(result, reward);
  }
  return rewards;
}

json::Value ClubSlamDay::Courts() const {
  const json::Value rules = Rules();
  json::Value courts = json::Array();
  for (const ClubSlamCourt court : CourtsOf(_services)) {
    const json::Value today = CourtOf(Data().At("courts"), court);
    courts.Add(json::Object({{"court_name", core::Name(court)},
                             {"court_state", today["state"]},
                             {"try_again_cost", rules.At("tryAgainCost")},
                             {"try_again_number", today["tries"]},
                             {"match_reward", RewardsOn(today)}}));
  }
  return courts;
}

bool ClubSlamDay::HasPlayedToday(std::string_view characterId) const {
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  const json::Value resting = Data().At("resting");
  return std::ranges::any_of(resting.Items(), [&](const json::Value& played) {
    return cards.ResolvePrimary(played.Text()) == cards.ResolvePrimary(characterId);
  });
}

json::Value ClubSlamDay::Describe(size_t position) const {
  const json::Value data = Data(), character = data.At("lineups")[position];
  return json::Object({{"position", static_cast<int64_t>(position)},
                       {"character", character},
                       {"equipped", data.At("equipped").Int() == static_cast<int64_t>(position)},
                       {"name", "tournament_deck_number"},
                       {"deck_state", HasPlayedToday(character.Text()) ? "Unavailable" : "Available"}});
}

json::Value ClubSlamDay::Lineups() const {
  json::Value lineups = json::Array();
  for (size_t i = 0; i < Data().At("lineups").Size(); ++i) lineups.Add(Describe(i));
  return lineups;
}

json::Value ClubSlamDay::AddLineup() {
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  json::Value lineups = Data().At("lineups");
  if (lineups.Size() >= kMaxLineups) throw Refusal(TarrowCodes::Forbidden, "there are no more lineups");
  Inventory inventory(_player, _services);
  const metagame::DeckRecord* const active = inventory.ActiveDeck();
  std::vector<std::string> characters;
  if (active) characters.emplace_back(cards.ResolvePrimary(active->character));
  for (const auto& [id, card] : inventory.items)
    if (cards.HasItem(id) && cards.GetItemConfig(id).IsCharacter() && !cards.IsSecondary(id))
      characters.push_back(id);
  const auto formOf = [&](const std::string& id) {
    if (active && cards.ResolvePrimary(active->character) == id) return active->character;
    const json::Value preferred = Characters(_player)[id]["preferredFormId"];
    return preferred.IsText() && cards.HasItem(preferred.Text()) ? preferred.Text() : id;
  };
  for (const std::string& id : characters) {
    const bool isUsed = std::ranges::any_of(
        lineups.Items(), [&](const json::Value& used) { return cards.ResolvePrimary(used.Text()) == id; });
    if (isUsed) continue;
    lineups.Add(formOf(id));
    Set("lineups", lineups);
    return Describe(lineups.Size() - 1);
  }
  throw Refusal(TarrowCodes::Forbidden, "all your characters play already");
}

void ClubSlamDay::Equip(int32_t position) {
  if (position < 0 || position >= static_cast<int32_t>(Data().At("lineups").Size()))
    throw Refusal(TarrowCodes::BadRequest, "there is no such lineup");
  Set("equipped", position);
}

void ClubSlamDay::SetCharacter(int32_t position, const std::string& characterId) {
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  const json::Value lineups = Data().At("lineups");
  if (position < 0 || position >= static_cast<int32_t>(lineups.Size()))
    throw Refusal(TarrowCodes::BadRequest, "there is no such lineup");
  if (HasPlayedToday(lineups[size_t(position)].Text()))
    throw Refusal(TarrowCodes::Forbidden, "this lineup has played today");
  const std::string primary(cards.ResolvePrimary(characterId));
  if (!Inventory(_player, _services).items.contains(primary) ||
      !cards.GetItemConfig(characterId).IsCharacter())
    throw Refusal(TarrowCodes::NotFound, "you have no such character");
  for (size_t i = 0; i < lineups.Size(); ++i)
    if (static_cast<int32_t>(i) != position && cards.ResolvePrimary(lineups[i].Text()) == primary)
      throw Refusal(TarrowCodes::Conflict, "this character plays in another lineup");
  Set("lineups", With(lineups, position, characterId));
}

std::string ClubSlamDay::EquippedCharacter() const {
  const json::Value data = Data();
  const auto position = static_cast<size_t>(data.At("equipped").Int());
  return position < data.At("lineups").Size() ? data.At("lineups")[position].Text() : "";
}

void ClubSlamDay::CheckCourt(ClubSlamCourt court) const {
  const json::Value state = CourtOf(Data().At("courts"), court)["state"];
  if (std::ranges::count(CourtsOf(_services), court) == 0 || state == json::Value("Unavailable"))
    throw Refusal(TarrowCodes::Forbidden, "you can't play there today");
  if (HasPlayedToday(EquippedCharacter()))
    throw Refusal(TarrowCodes::Forbidden, "your character has played today");
  if (state == json::Value("TryAgain") &&
      Wallet(_player).Balance("hardCurrency") < Rules().At("tryAgainCost").Int())
    throw Refusal(TarrowCodes::Forbidden, "there aren't enough gems");
}

std::string ClubSlamDay::BeginMatch() {
  Set("playing", EquippedCharacter());
  Set("began", json::Object({{"day", _day}, {"courts", Data().At("courts")}}));
  return EquippedCharacter();
}

int64_t ClubSlamDay::MatchDay() const {
  const json::Value began = Data()["began"];
  return (began.IsObject() ? began.At("day").Int() : _day) * 86'400;
}

ClubSlamDay::Reward ClubSlamDay::Play(ClubSlamCourt court, bool hasWon) {
  const bool isOfToday = MatchDay() == _day * 86'400;
  json::Value courts = (isOfToday ? Data() : Data()["began"]).At("courts");
  const json::Value before = CourtOf(courts, court),
                    reward = RewardsOn(before).At(hasWon ? "winner" : "loser");
  // Another match, played at the same time, has settled this court.
  if (before["state"] == json::Value("Unavailable")) return {};
  const bool isAgain = before["state"] == json::Value("TryAgain");
  const Reward paid{static_cast<int32_t>(reward.At("softCurrency").Int()),
                    isAgain ? static_cast<int32_t>(Rules().At("tryAgainCost").Int()) : 0,
                    static_cast<int32_t>(reward.At("slamPoints").Int())};
  if (!isOfToday) return paid;
  courts.Set(std::string(core::Name(court)),
             json::Object({{"state", hasWon || isAgain ? "Unavailable" : "TryAgain"},
                           {"tries", before["tries"].Int() + 1}}));
  Set("courts", courts);
  if (hasWon || isAgain) {  // after a lost first try, the same character may play again
    json::Value resting = Data().At("resting");
    const json::Value playing = Data()["playing"];
    resting.Add(playing.IsText() ? playing : json::Value(EquippedCharacter()));
    Set("resting", resting);
  }
  return paid;
}

}  // namespace backend
