/*
 * Sends the result of a match played on the device to the back end and turns the answer into the
 * message that ends the match. ReportedMatchResults returns a function that builds the report and
 * makes the request. When the answer comes, ReadAnswer decodes each player's entry into a
 * ReportedPlayer, and ResultOf lays it over what was recorded of the match itself. A failed
 * request and an unreadable answer both reach the caller as nullopt.
 */
#include "match/assembly/client/reported_match_results.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "match/assembly/data/offer_metadata.h"
#include "match/assembly/server/match_report.h"
#include "match/assembly/server/played_result.h"
#include "match/netcode/messages/gameplay_version.h"
#include "metagame/model/metagame_config_collection.h"

namespace match {

// The back end's answer. Members are named like its JSON keys.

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
// The defaults are used as they stand for a bot that the answer lacks: zero deltas, no chest and
// no packs.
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

// Ties each JSON key to its member, so a new member needs an entry here too. Keep the spelling of
// the keys: those of chests and packs begin with a capital, those of the player with a small
// letter.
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
namespace match {

namespace {

using Configs = std::shared_ptr<const metagame::MetagameConfigCollection>;

constexpr const char* kRoute = "metagame.localMatchesHandler.matchEnded";

// BuyInfo is what the player pays and Reward is what he gets, with the same two currencies in
// both. A pack with 50 HardCurrency in BuyInfo and 1000 SoftCurrency in Reward gives a
// HardCurrencyCost of 50 and a SoftCurrencyReward of 1000.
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

// Starts from the played result and then overwrites it with the back end's values, so the order
// matters. Without a chest, the prize stays as PlayedResultOf left it.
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
    // Held by value, because the metadata it is taken from is a temporary that is gone after this
    // declaration. The key here is "TourId", while the arena offer below uses "tour".
    if (const json::Value tour = MetadataOf(*pack)["TourId"]; tour.IsText())
      result.Offer->TourID = tour.Text();
  }
  if (const auto& pack = rewards.newTourPack) {
    MatchEndArenaOfferMessage& offer = result.ArenaOffer.emplace();
    ReadOffer(*pack, offer);
    const json::Value metadata = MetadataOf(*pack);
    if (metadata["tour"].IsText()) offer.TourID = metadata["tour"].Text();
    // Anything but a number counts as 5: an `offerValue` of 3.5 stays 3.5, but the text "3.5" or a
    // missing key gives 5.
    offer.OfferValue =
        metadata["offerValue"].IsNumber() ? static_cast<float>(metadata["offerValue"].Real()) : 5;
    offer.DateString = rewards.newTourPackValidUntil;
  }
  return result;
}

// Returns nullopt if the answer lacks the player. It may lack a bot, which has nothing to win.
std::optional<MatchEndedMessage> ReadAnswer(const MatchData& match, const MatchResult& result,
                                            const json::Value& payload) try {
  const json::Value& players = payload["Players"];
  std::vector<EndMatchPlayerResult> results;
  for (const PlayerGameplayProfile* profile : match.Profiles()) {
    const json::Value* rewards = players.Find(profile->PlayerId);
    // One missing player discards the whole answer, including an entry that was already read for
    // the other.
    if (!rewards && !profile->IsBot()) throw core::OutOfRange("the answer lacks player " + profile->PlayerId);
    results.push_back(
        ResultOf(*profile, result, rewards ? json::Read<ReportedPlayer>(*rewards) : ReportedPlayer()));
  }
  return MatchEndedMessage(std::move(results));
} catch (const core::Error& error) {
  // This handler belongs to the whole function, so the locals are already destroyed here, but the
  // parameters can still be used.
  logging::Error(error, "Could not read the result of match {matchId}", {match.MatchId});
  return std::nullopt;
}

}  // namespace

LocalMatchReport ReportedMatchResults(MetagameRequest request, Configs configs) {
  return [=](const MatchData& match, const MatchResult& result, const auto& answered) {
    json::Value report = ReportOf(match, result, *configs);
    report.Set("replayUrl", nullptr);
    report.Set("gameplayVersion", std::to_string(kGameplayVersion));
    // The copies of the match, its result and the callback keep them alive until the answer comes,
    // which may be after the caller's own objects are gone.
    request(kRoute, report, [=](const json::Value* payload) {
      answered(payload ? ReadAnswer(match, result, *payload) : std::nullopt);
    });
  };
}

}  // namespace match
