#pragma once

#include "engine/core/date_time.h"
#include "engine/core/json.h"
#include "metagame/model/rewards/pack_reward.h"

namespace metagame {

// The academy: players draw prizes with tickets, and each level ends with a jackpot after a number of draws.
// Everything here is read and written with json::Read and json::From.

ENUM(GachaPrizeType, int32_t, Undefined, SoftCurrency, HardCurrency, Item, String, Skin, Chest, Booster,
     SignatureMove, SignatureMoveShard, Token)
ENUM(GachaPrizeFallbackType, int32_t, None, SignatureMove, SignatureMoveShard, Tier1Skin, Tier2Skin,
     Tier3Skin, Token)
ENUM(GachaCharacterPosition, int32_t, MiddleCharacter, LeftCharacter, RightCharacter)

struct GachaPrize {
  static constexpr int32_t kJackpotFallbackTier = 3;

  std::string PrizeCode;
  int32_t Tier = 0;
  GachaPrizeType PrizeType = GachaPrizeType::Undefined;
  metagame::ItemRarity ItemRarity = metagame::ItemRarity::COMMON;
  std::string PrizeID;
  int32_t Amount = 0;
  std::string Chest, ChestTour, TokenKind;

  // What happened when the prize was drawn.
  std::shared_ptr<const RewardMetadata> CapResult;  // of wildcards above their cap
  bool UsedFallback = false;  // the player had the original prize already and got this instead
  std::string FallbackOriginalPrizeID;
  GachaPrizeType FallbackOriginalPrizeType = GachaPrizeType::Undefined;
  bool IsJackpot = false;

  // These return changed copies, without what happened at the draw.
  GachaPrize WithAmount(int32_t amount) const;
  GachaPrize WithPrizeId(std::string prizeId) const;
  GachaPrize WithFallback(const GachaPrize& fallback) const;
};

struct GachaPrizeExtensions {
  static PackReward AsPackReward(std::span<const GachaPrize> prizes);
  // Lists each draw separately.
  static MetagameBagPrize AsUngroupedBagPrize(std::span<const GachaPrize> prizes,
                                              const PackReward& claimedPack);
};

struct GachaLevel {
  GachaPrize Jackpot;
  int32_t MaxDraws = 0, EntryFee = 0;
  std::string FeaturedCharacter, FeaturedCharacterLeft, FeaturedCharacterRight;

  std::string GetFeaturedCharacterId(GachaCharacterPosition position) const;  // empty if there is none
  bool HasValidCharacter() const;
};

// Guarantees one of its prizes after a number of draws.
struct GachaPity {
  std::string Id;
  std::vector<std::string> PrizeCodes;
  int32_t MaxDraws = 0, MaxDrawsStep = 0, MaxDrawsCap = 0;

  int32_t NextMaxDraws(int32_t maxDraws) const;
};

struct GachaTourConfiguration {
  static constexpr int32_t MaxPulls = 10;  // at once

  std::vector<GachaPrize> Prizes;
  std::vector<GachaLevel> Levels;  // the lowest first
  core::OrderedMap<GachaPrizeFallbackType, GachaPrize> Fallbacks;
  std::vector<GachaPity> Pities;

  void Check() const;  // throws core::Error if there is no level or a prize code repeats
  const GachaLevel& GetClampedLevel(int32_t actualLevel) const;
  const GachaPrize* FindPrize(std::string_view code) const;  // searches jackpots, too; null if unknown
  bool IsJackpot(std::string_view code) const;
};

struct GachaInstanceInformation {
  std::string Id;
  int32_t EntryFee = 0;
  core::DateTime StartDate, EndDate, RemovalDate;
  core::OrderedMap<std::string, GachaTourConfiguration> Tours;
};

struct PlayerPityInformation {
  int32_t Draws = 0;
  int32_t MaxDraws = 0;   // 0: GachaPity::MaxDraws counts
  std::string PrizeCode;  // the guaranteed prize
};
struct PlayerGachaInformation {
  int32_t Draws = 0, Level = 0;
  std::string Tour;  // the tour whose prizes the player draws
  core::OrderedMap<std::string, PlayerPityInformation> Pities;
};

struct GachaInstance {
  metagame::GachaInstanceInformation GachaInstanceInformation;
  metagame::PlayerGachaInformation PlayerGachaInformation;

  static GachaInstance Read(const json::Value& data);  // throws if a tour's configuration is invalid

  const GachaTourConfiguration& CurrentTourConfig() const {
    return GachaInstanceInformation.Tours.at(PlayerGachaInformation.Tour);
  }
  const GachaLevel& CurrentLevel() const {
    return CurrentTourConfig().GetClampedLevel(PlayerGachaInformation.Level);
  }
  int32_t EntryFee() const { return CurrentLevel().EntryFee; }
  int32_t JackpotAmount() const { return CurrentLevel().Jackpot.Amount; }
  bool IsJackpotPrize(std::string_view tour, std::string_view prizeCode) const {
    return GachaInstanceInformation.Tours.at(tour).IsJackpot(prizeCode);
  }

  // Progress to the jackpot, from 0 to 1.
  float ProgressAfterDraws(int32_t more) const;
  float CurrentProgress() const { return ProgressAfterDraws(0); }
  float FutureProgress() const { return ProgressAfterDraws(1); }

  const GachaPity* CurrentPity() const;  // null if there is none
  int32_t PityDraws(const GachaPity& pity) const;
  int32_t PityMaxDraws(const GachaPity& pity) const;
  int32_t PullsLeftForPity(const GachaPity& pity) const;
  const GachaPrize* PityPrize(const GachaPity& pity) const;  // null if unknown

 private:
  const PlayerPityInformation* Find(const GachaPity& pity) const;
};

// The back end's answers to draws.
struct GachaNewPrizeResponseDTO {
  std::string PrizeCode, PrizeId, FallbackType;  // FallbackType: a name or a number
  json::Value Metadata;
  GachaPrizeFallbackType PrizeFallbackType() const;  // None if this version doesn't know the type
  std::optional<WildcardCapResult> CapResult() const { return WildcardCapResultParser::TryParse(Metadata); }
};
struct GachaPrizeDrawResponseDTO : GachaNewPrizeResponseDTO {
  std::string Message, InteractionId;
  metagame::PlayerGachaInformation PlayerGachaInformation;
};
struct GachaNewDrawEntryDTO {
  GachaNewPrizeResponseDTO MainPrize;
  std::string TourId;
};
struct GachaNewDrawResponseDTO {
  std::vector<GachaNewDrawEntryDTO> Draws;
  metagame::PlayerGachaInformation PlayerGachaInformation;
  std::string InteractionId;
};

// The answers, prepared for screens.
struct DrawGachaPrizeResult {
  metagame::GachaPrize GachaPrize;
  std::string InteractionID;
};
struct DrawGachaPrizesResult {
  std::vector<GachaPrize> GachaPrizes;  // in the order of the draws
  int32_t DrawsCharged = 0;
  std::string InteractionID;
  std::vector<std::string> NewSkins;
};

}  // namespace metagame
