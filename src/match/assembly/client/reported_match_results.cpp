#include "match/assembly/client/reported_match_results.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "foundation/values/string_extensions.h"
#include "match/assembly/data/offer_metadata.h"
#include "match/assembly/server/played_result.h"
#include "match/netcode/messages/gameplay_version.h"
#include "metagame/model/items/item_attribute_helper.h"
#include "metagame/model/metagame_config_collection.h"

namespace match {

// The answer, key by key.

struct ReportedChest {
  int16_t Position = 0;
  std::string SubType, TourId;
};
struct ReportedPack {
  struct Price {
    std::string ProductSku;
    int32_t HardCurrency = 0, SoftCurrency = 0;
  };
  struct Content {
    int32_t SoftCurrency = 0, HardCurrency = 0;
  };
  std::string PackID, Type, Metadata;
  Price BuyInfo;
  Content Reward;
};
struct ReportedPlayer {
  std::string tourId, newTourPackValidUntil;
  int32_t trophiesDelta = 0, softCurrencyDelta = 0, hardCurrencyDelta = 0;
  int32_t trophies = 0, hardCurrency = 0, mu = 0, sigma = 0;
  int64_t softCurrency = 0;
  bool forfeited = false;
  std::optional<ReportedPack> newTourPack, doubleDefeatPack;
  std::optional<ReportedChest> matchChest;
};

}  // namespace match

FIELDS(match::ReportedChest, {"Position", &R::Position}, {"SubType", &R::SubType}, {"TourId", &R::TourId})
FIELDS(match::ReportedPack::Price, {"ProductSku", &R::ProductSku}, {"HardCurrency", &R::HardCurrency},
       {"SoftCurrency", &R::SoftCurrency})
FIELDS(match::ReportedPack::Content, {"SoftCurrency", &R::SoftCurrency}, {"HardCurrency", &R::HardCurrency})
FIELDS(match::ReportedPack, {"PackID", &R::PackID}, {"Type", &R::Type}, {"Metadata", &R::Metadata},
       {"BuyInfo", &R::BuyInfo}, {"Reward", &R::Reward})
FIELDS(match::ReportedPlayer, {"tourId", &R::tourId}, {"newTourPackValidUntil", &R::newTourPackValidUntil},
       {"trophiesDelta", &R::trophiesDelta}, {"softCurrencyDelta", &R::softCurrencyDelta},
       {"hardCurrencyDelta", &R::hardCurrencyDelta}, {"trophies", &R::trophies},
       {"hardCurrency", &R::hardCurrency}, {"mu", &R::mu}, {"sigma", &R::sigma},
       {"softCurrency", &R::softCurrency}, {"forfeited", &R::forfeited}, {"newTourPack", &R::newTourPack},
       {"doubleDefeatPack", &R::doubleDefeatPack}, {"matchChest", &R::matchChest})
FIELDS(match::FootballGoals, {"goals", &R::Goals}, {"goalsScore", &R::GoalsScore})
FIELDS(match::IndividualMatchStats, {"serverWinner", &R::ServerWinner}, {"volleyWinner", &R::VolleyWinner},
       {"backhandWinner", &R::BackhandWinner}, {"forehandWinner", &R::ForehandWinner},
       {"longcatchWonRally", &R::LongcatchWonRally}, {"quickCatchWonRally", &R::QuickCatchWonRally},
       {"powerBuffWonRally", &R::PowerBuffWonRally}, {"staminaBefore", &R::StaminaBefore},
       {"staminaConsumed", &R::StaminaConsumed})

namespace match {

namespace {

using Configs = std::shared_ptr<const metagame::MetagameConfigCollection>;

constexpr const char* kRoute = "metagame.localMatchesHandler.matchEnded";

template <class List, class Convert>
json::Value ListOf(const List& list, Convert convert) {
  json::Value array = json::Array();
  for (const auto& item : list) array.Add(convert(item));
  return array;
}

json::Value InvalidInputsOf(const IndividualMatchStats& stats) {
  return json::Object({{"validInputCount", stats.ValidInputCount},
                       {"invalidInputCount", stats.InvalidInputCount},
                       {"invalidTickMin", stats.InvalidTickMin},
                       {"invalidTickMinClientTick", stats.InvalidTickMinClientTick},
                       {"invalidTickMax", stats.InvalidTickMax},
                       {"invalidTickMaxClientTick", stats.InvalidTickMaxClientTick},
                       {"invalidTickMean", stats.InvalidTickMean},
                       {"invalidTickFirstValue", stats.InvalidTickFirstValue},
                       {"invalidTickFirstClientTick", stats.InvalidTickFirstClientTick},
                       {"invalidTickLastValue", stats.InvalidTickLastValue},
                       {"invalidTickLastClientTick", stats.InvalidTickLastClientTick}});
}

json::Value ToJson(const PlayerGameplayProfile& player, const MatchResult& result, const FootballGoals& goals,
                   const metagame::MetagameConfigCollection& configs) {
  const auto power = metagame::ItemAttributeHelper::GetGearValues(player.EquippedItems, *configs.ItemsConfig,
                                                                  *configs.AttributesConfig);
  const auto played = std::ranges::find(result.End.Players, player.Id, &MatchEnd::PlayerResult::Id);
  const IndividualMatchStats stats =
      played != result.End.Players.end() ? played->Stats : IndividualMatchStats();

  json::Value items = ListOf(player.EquippedItems, [](const PlayerItem& item) {
    return json::Object({{"id", item.Id}, {"level", item.Level}});
  });
  items.Add(json::Object(
      {{"id", player.EquippedSkin.empty() ? foundation::kEmptyUuid : std::string_view(player.EquippedSkin)},
       {"level", 0}}));
  json::Value json = json::Object(
      {{"privateId", player.PlayerPrivateId},
       {"publicId", player.PlayerId},
       {"name", player.Name},
       {"tourId", player.TourId},
       {"trophies", player.Trophies},
       {"items", items},
       {"abGroups", ListOf(player.AbGroups, [](const std::string& group) { return json::Value(group); })},
       {"consumablePackId", player.ConsumablePackId},
       {"botSkill", player.BotSkill},
       {"stats", json::From(stats)},
       {"invalidInputStats", InvalidInputsOf(stats)},
       {"paymentMethod", player.PaymentMethod},
       {"boosters", ListOf(player.Boosters,
                           [](const PlayerBooster& booster) {
                             return json::Object({{"id", booster.BoosterId},
                                                  {"amountAvailable", booster.InitialAmount},
                                                  {"amountConsumed", booster.ConsumedAmount}});
                           })},
       {"footballGoals", json::From(goals)},
       {"signatureMove", json::Object({{"id", foundation::kEmptyUuid}, {"level", 0}, {"triggerCount", 0}})},
       {"playerServes", ListOf(result.End.Report.ServeHistory,
                               [&](Team server) { return json::Value(server == player.Team); })},
       {"power", json::Object({{"agility", core::TruncToInt32(power[0])},
                               {"stamina", core::TruncToInt32(power[1])},
                               {"serve", core::TruncToInt32(power[2])},
                               {"volley", core::TruncToInt32(power[3])},
                               {"forehand", core::TruncToInt32(power[4])},
                               {"backhand", core::TruncToInt32(power[5])}})}});
  if (player.Club)
    json.Set("club", json::Object({{"name", player.Club->Name}, {"badge", player.Club->Badge}}));
  return json;
}

json::Value ToJson(const MatchData& match, const MatchResult& result,
                   const metagame::MetagameConfigCollection& configs) {
  const auto [winnerGoals, loserGoals] = result.Goals.value_or(std::array<FootballGoals, 2>());
  const ServerMatchReport& course = result.End.Report;
  return json::Object(
      {{"matchId", result.MatchId},
       {"winnerPoints", result.WinnerPoints},
       {"loserPoints", result.LoserPoints},
       {"replayUrl", nullptr},
       {"gameplayVersion", std::to_string(kGameplayVersion)},
       {"forfeiterPublicIds",
        ListOf(result.ForfeiterIds, [](const std::string& id) { return json::Value(id); })},
       {"winnerTeam", json::Array({ToJson(result.Winner, result, winnerGoals, configs)})},
       {"loserTeam", json::Array({ToJson(result.Loser, result, loserGoals, configs)})},
       {"rematchCount", result.RematchCount},
       {"isDisconnection", result.IsDisconnection},
       {"isFootballMatch", match.FootballGameplay.has_value()},
       {"winnerRallyPoints",
        ListOf(course.ScoreHistory, [&](Team team) { return json::Value(team == result.Winner.Team); })},
       {"rallyLengths", ListOf(course.RallyLengths, [](int32_t length) { return json::Value(length); })}});
}

void ReadOffer(const ReportedPack& pack, MatchEndOfferMessage& offer) {
  offer.Id = pack.PackID;
  offer.Sku = pack.BuyInfo.ProductSku;
  offer.PurchaseType = pack.Type;
  offer.SoftCurrencyReward = pack.Reward.SoftCurrency;
  offer.HardCurrencyReward = pack.Reward.HardCurrency;
  offer.SoftCurrencyCost = pack.BuyInfo.SoftCurrency;
  offer.HardCurrencyCost = pack.BuyInfo.HardCurrency;
}

json::Value MetadataOf(const ReportedPack& pack) { return ReadOfferMetadata(pack.PackID, pack.Metadata); }

EndMatchPlayerResult ResultOf(const PlayerGameplayProfile& profile, const MatchResult& match,
                              const ReportedPlayer& rewards) {
  EndMatchPlayerResult result = PlayedResultOf(profile, match);
  result.TourId = rewards.tourId;
  result.TrophiesDelta = rewards.trophiesDelta;
  result.SoftCurrencyDelta = rewards.softCurrencyDelta;
  result.HardCurrencyDelta = rewards.hardCurrencyDelta;
  result.Trophies = rewards.trophies;
  result.SoftCurrency = rewards.softCurrency;
  result.HardCurrency = rewards.hardCurrency;
  result.Forfeited = rewards.forfeited;
  result.Mu = rewards.mu;
  result.Sigma = rewards.sigma;
  if (const auto& chest = rewards.matchChest) {
    result.Prize.BagSlot = chest->Position;
    result.Prize.BagType = chest->SubType;
    result.Prize.TourId = chest->TourId;
  }
  if (const auto& pack = rewards.doubleDefeatPack) {
    ReadOffer(*pack, result.Offer.emplace());
    if (const json::Value tour = MetadataOf(*pack)["TourId"]; tour.IsText())
      result.Offer->TourID = tour.Text();
  }
  if (const auto& pack = rewards.newTourPack) {
    MatchEndArenaOfferMessage& offer = result.ArenaOffer.emplace();
    ReadOffer(*pack, offer);
    const json::Value metadata = MetadataOf(*pack);
    if (metadata["tour"].IsText()) offer.TourID = metadata["tour"].Text();
    offer.OfferValue =
        metadata["offerValue"].IsNumber() ? static_cast<float>(metadata["offerValue"].Real()) : 5;
    offer.DateString = rewards.newTourPackValidUntil;
  }
  return result;
}

// Without the player's own part there is no result; a bot has nothing to win.
std::optional<MatchEndedMessage> ReadAnswer(const MatchData& match, const MatchResult& result,
                                            const json::Value& payload) try {
  const json::Value& players = payload["Players"];
  std::vector<EndMatchPlayerResult> results;
  for (const PlayerGameplayProfile* profile : match.Profiles()) {
    const json::Value* rewards = players.Find(profile->PlayerId);
    if (!rewards && !profile->IsBot()) throw core::OutOfRange("the answer lacks player " + profile->PlayerId);
    results.push_back(
        ResultOf(*profile, result, rewards ? json::Read<ReportedPlayer>(*rewards) : ReportedPlayer()));
  }
  return MatchEndedMessage(std::move(results));
} catch (const core::Error& error) {
  logging::Error(error, "Could not read the result of match {matchId}", {match.MatchId});
  return std::nullopt;
}

}  // namespace

LocalMatchReport ReportedMatchResults(MetagameRequest request, Configs configs) {
  return [=](const MatchData& match, const MatchResult& result, const auto& answered) {
    request(kRoute, ToJson(match, result, *configs), [=](const json::Value* payload) {
      answered(payload ? ReadAnswer(match, result, *payload) : std::nullopt);
    });
  };
}

}  // namespace match
