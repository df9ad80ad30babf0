#include "server/host/match_ended_answer.h"

#include "engine/core/numbers.h"
#include "foundation/network/tarrow_codes.h"
#include "match/assembly/data/offer_metadata.h"
#include "match/assembly/server/played_result.h"
#include "protos/match_ended.pb.h"

namespace server {

using match::EndMatchPlayerResult;
using match::MatchEndArenaOfferMessage;
using match::MatchEndOfferMessage;

namespace {

void ReadOffer(const protos::PurchasePack& pack, MatchEndOfferMessage& offer) {
  offer.Id = pack.packid();
  offer.Name = pack.name();
  offer.Sku = pack.buyinfo().productsku();
  offer.PurchaseType = pack.type();
  for (const auto& chest : pack.reward().chests())
    if (chest.value() == 1) offer.ChestRewardType = chest.key();
  offer.SoftCurrencyReward = pack.reward().softcurrency();
  offer.HardCurrencyReward = pack.reward().hardcurrency();
  offer.SoftCurrencyCost = pack.buyinfo().softcurrency();
  offer.HardCurrencyCost = pack.buyinfo().hardcurrency();
}

json::Value MetadataOf(const protos::PurchasePack& pack) {
  return match::ReadOfferMetadata(pack.packid(), pack.metadata());
}

MatchEndOfferMessage DefeatOffer(const protos::PurchasePack& pack) {
  MatchEndOfferMessage offer;
  ReadOffer(pack, offer);
  const json::Value tour = MetadataOf(pack)["TourId"];
  if (tour.IsText()) offer.TourID = tour.Text();
  return offer;
}

MatchEndArenaOfferMessage ArenaOffer(const protos::PurchasePack& pack, const std::string& validUntil) {
  MatchEndArenaOfferMessage offer;
  ReadOffer(pack, offer);
  offer.DateString = validUntil;
  const json::Value metadata = MetadataOf(pack);
  if (metadata["tour"].IsText()) offer.TourID = metadata["tour"].Text();
  offer.OfferValue =
      metadata["offerValue"].IsNumber() ? static_cast<float>(metadata["offerValue"].Real()) : 5;
  return offer;
}

void ReadRewards(const protos::MatchEndedPlayer& player, EndMatchPlayerResult& result) {
  result.TrophiesDelta = player.trophiesdelta();
  result.SoftCurrencyDelta = player.softcurrencydelta();
  result.HardCurrencyDelta = player.hardcurrencydelta();
  result.Trophies = player.trophies();
  result.SoftCurrency = player.softcurrency();
  result.HardCurrency = player.hardcurrency();
  for (const auto& item : player.items()) result.ConsumedItems.push_back({item.id(), item.quantity()});
  result.TourId = player.tourid();
  if (player.has_matchchest()) {
    result.Prize.BagSlot = static_cast<int16_t>(player.matchchest().position());
    result.Prize.BagType = player.matchchest().subtype();
    result.Prize.TourId = player.matchchest().tourid();
  }
  if (player.has_doubledefeatpack()) result.Offer = DefeatOffer(player.doubledefeatpack());
  if (player.has_newtourpack())
    result.ArenaOffer = ArenaOffer(player.newtourpack(), player.newtourpackvaliduntil());
  result.Forfeited = player.forfeited();
  result.Mu = core::RoundToInt32(player.mu());
  result.Sigma = core::RoundToInt32(player.sigma());
  result.SlamPointsDelta = player.slampointsdelta();
  result.SlamPoints = player.slampoints();
  for (const auto& booster : player.boosters())
    result.Boosters.push_back({booster.id(), booster.amountavailable(), booster.amountconsumed()});
  result.LeaguePoints = player.leaguepoints();
  result.HasWinStreak = player.haswinstreak();
}

}  // namespace

match::MatchEndedMessage ReadMatchEndedAnswer(const match::MatchData& match, const match::MatchResult& result,
                                              const protos::MatchEndedResponse& answer) {
  if (!answer.code().empty() && answer.code() != foundation::TarrowCodes::OK)
    throw core::InvalidOperation("the back end refused the result with " + answer.code() + " " +
                                 answer.msg());

  std::vector<EndMatchPlayerResult> players;
  for (const match::PlayerGameplayProfile* profile : match.Profiles()) {
    EndMatchPlayerResult& player = players.emplace_back(PlayedResultOf(*profile, result));
    if (!answer.has_payload()) continue;  // there are no accounts, as in development
    const auto& rewards = answer.payload().players();
    const auto found = rewards.find(profile->PlayerId);
    if (found == rewards.end()) throw core::OutOfRange("the answer lacks player " + profile->PlayerId);
    ReadRewards(found->second, player);
    const auto& allGoals = answer.payload().footballgoals();
    if (const auto goals = allGoals.find(profile->PlayerId); goals != allGoals.end())
      player.FootballGoals = {goals->second.goals(), goals->second.goalsscore()};
  }
  return match::MatchEndedMessage(std::move(players));
}

}  // namespace server
