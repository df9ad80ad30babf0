#pragma once

#include "match/netcode/messages/match_end_offer_message.h"
#include "match/netcode/messages/signature_move_match_stats.h"

namespace match {

struct EndMatchConsumedItem {
  std::string ItemId;
  int32_t ItemAmount = 0;
};

struct EndMatchConsumedBoosters {
  std::string Id;
  int32_t AmountAvailable = 0;
  int32_t AmountConsumed = 0;
};

// The bag that was won, and where it goes.
struct EndMatchPrize final : IGameplayMessage {
  int16_t BagSlot = 0;
  std::string BagType;
  std::string TourId;
  MESSAGE_FIELDS(BagSlot, BagType, TourId)

  bool IsEmpty() const { return BagSlot == 0 && BagType.empty() && TourId.empty(); }
};

struct FootballGoals {
  int32_t Goals = 0;
  int32_t GoalsScore = 0;
};

// What a match brought a player. Each field with "Delta" is a change, the one without it the new total.
struct EndMatchPlayerResult {
  std::string PublicId;
  std::string PlayerName;
  int32_t TrophiesDelta = 0, SoftCurrencyDelta = 0, HardCurrencyDelta = 0;
  int32_t Trophies = 0;
  int64_t SoftCurrency = 0;
  int32_t HardCurrency = 0;
  std::vector<EndMatchConsumedItem> ConsumedItems;
  int16_t Score = 0;
  int16_t PlayerId = 0;  // in the match
  std::string TourId;
  EndMatchPrize Prize;
  std::optional<MatchEndOfferMessage> Offer;
  std::optional<MatchEndArenaOfferMessage> ArenaOffer;
  bool Forfeited = false;
  int32_t Mu = 0, Sigma = 0;
  int32_t SlamPointsDelta = 0;
  int64_t SlamPoints = 0;
  std::vector<EndMatchConsumedBoosters> Boosters;
  std::optional<match::FootballGoals> FootballGoals;
  match::SignatureMoveMatchStats SignatureMoveMatchStats;
  int32_t LeaguePoints = 0;
  bool HasWinStreak = false;

  bool WonAgainst(const EndMatchPlayerResult& opponent) const {
    return opponent.Forfeited || (!Forfeited && Score > opponent.Score);
  }
  bool IsBot() const { return PublicId == "00000000-0000-0000-0000-000000000000"; }
  // The coach is recognised by their name in the player's language.
  bool IsCoach(std::string_view coachName) const { return PlayerName == coachName; }
};

}  // namespace match
