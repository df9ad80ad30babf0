/*
 * Reads the configuration of the draws and the player's progress from JSON, answers questions
 * about both and converts drawn prizes for the rest of the game. GachaInstance::Read checks each
 * tour; after that, the player's Tour and Level select the configuration that the progress and
 * pity methods work on. Drawn prizes go through AsPackReward, which adds them up, and
 * AsUngroupedBagPrize, which keeps the draws apart. Pointers and references returned by the
 * lookups point into the instance's own configuration and last only as long as it stays unchanged.
 */
#include "metagame/model/events/gacha.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "platform/modules/observability_tools_wrapper.h"

using namespace metagame;

// CapResult, UsedFallback, IsJackpot and the original prize of a fallback have no key here, so
// they aren't part of the JSON.
FIELDS(GachaPrize, {"prizeCode", &R::PrizeCode}, {"tier", &R::Tier}, {"prizeType", &R::PrizeType},
       {"itemRarity", &R::ItemRarity}, {"prizeID", &R::PrizeID}, {"amount", &R::Amount}, {"chest", &R::Chest},
       {"chestTour", &R::ChestTour}, {"tokenKind", &R::TokenKind})
FIELDS(GachaLevel, {"jackpot", &R::Jackpot}, {"maxDraws", &R::MaxDraws}, {"entryFee", &R::EntryFee},
       {"featuredCharacter", &R::FeaturedCharacter}, {"featuredCharacterLeft", &R::FeaturedCharacterLeft},
       {"featuredCharacterRight", &R::FeaturedCharacterRight})
FIELDS(GachaPity, {"id", &R::Id}, {"prizeCodes", &R::PrizeCodes}, {"maxDraws", &R::MaxDraws},
       {"maxDrawsStep", &R::MaxDrawsStep}, {"maxDrawsCap", &R::MaxDrawsCap})
FIELDS(GachaTourConfiguration, {"prizes", &R::Prizes}, {"levels", &R::Levels}, {"fallbacks", &R::Fallbacks},
       {"pities", &R::Pities})
FIELDS(GachaInstanceInformation, {"id", &R::Id}, {"entryFee", &R::EntryFee}, {"startDate", &R::StartDate},
       {"endDate", &R::EndDate}, {"removalDate", &R::RemovalDate}, {"tours", &R::Tours})
FIELDS(PlayerPityInformation, {"draws", &R::Draws}, {"maxDraws", &R::MaxDraws}, {"prizeCode", &R::PrizeCode})
FIELDS(PlayerGachaInformation, {"draws", &R::Draws}, {"level", &R::Level}, {"tour", &R::Tour},
       {"pities", &R::Pities})
FIELDS(GachaInstance, {"gachaInstanceInformation", &R::GachaInstanceInformation},
       {"playerGachaInformation", &R::PlayerGachaInformation})
FIELDS(GachaNewPrizeResponseDTO, {"prizeCode", &R::PrizeCode}, {"prizeId", &R::PrizeId},
       {"fallbackType", &R::FallbackType}, {"metadata", &R::Metadata})
FIELDS(GachaPrizeDrawResponseDTO, json::BaseFields<GachaNewPrizeResponseDTO>(), {"message", &R::Message},
       {"interactionId", &R::InteractionId}, {"playerGachaInformation", &R::PlayerGachaInformation},
       {"metadata", &R::Metadata})
FIELDS(GachaNewDrawEntryDTO, {"mainPrize", &R::MainPrize}, {"tourId", &R::TourId})
FIELDS(GachaNewDrawResponseDTO, {"draws", &R::Draws}, {"playerGachaInformation", &R::PlayerGachaInformation},
       {"interactionId", &R::InteractionId})

namespace metagame {

GachaPrize GachaPrize::WithAmount(int32_t amount) const {
  // The values follow the order in which the struct declares its members. The list ends at
  // TokenKind, so the members after it, which describe the draw, get their defaults.
  GachaPrize prize{PrizeCode, Tier, PrizeType, ItemRarity, PrizeID, amount, Chest, ChestTour, TokenKind};
  return prize;
}

GachaPrize GachaPrize::WithPrizeId(std::string prizeId) const {
  // Copying through WithAmount instead of from *this is what drops the results of the draw.
  GachaPrize prize = WithAmount(Amount);
  prize.PrizeID = std::move(prizeId);
  return prize;
}

GachaPrize GachaPrize::WithFallback(const GachaPrize& fallback) const {
  GachaPrize prize = fallback.WithAmount(fallback.Amount);
  // The content comes from the fallback but the code stays that of the drawn prize, so FindPrize
  // still leads to the original.
  prize.PrizeCode = PrizeCode;
  // The original's tier counts, not the fallback's: 2 stays 2, while 0 becomes 3.
  prize.Tier = Tier < 1 ? kJackpotFallbackTier : Tier;
  return prize;
}

GachaPrizeFallbackType GachaNewPrizeResponseDTO::PrizeFallbackType() const {
  const auto number = core::ParseNumber<int32_t>(FallbackType);
  // A number is turned into its name first, so that names and numbers pass through the same Parse
  // and unknown ones of either kind end as None.
  const std::string_view name =
      number ? core::Name(static_cast<GachaPrizeFallbackType>(*number)) : FallbackType;
  return core::Parse<GachaPrizeFallbackType>(name).value_or(GachaPrizeFallbackType::None);
}

PackReward GachaPrizeExtensions::AsPackReward(std::span<const GachaPrize> prizes) {
  PackReward pack;
  for (const GachaPrize& prize : prizes) switch (prize.PrizeType) {
      case GachaPrizeType::SoftCurrency: pack.SoftCurrency += prize.Amount; break;
      case GachaPrizeType::HardCurrency: pack.HardCurrency += prize.Amount; break;
      case GachaPrizeType::Item:
      case GachaPrizeType::String: pack.Items[prize.PrizeID] += prize.Amount; break;
      case GachaPrizeType::Skin:
        // A skin is owned once, so drawing it twice adds one entry.
        if (std::ranges::count(pack.Skins, prize.PrizeID) == 0) pack.Skins.push_back(prize.PrizeID);
        break;
      case GachaPrizeType::Chest:
        pack.Chests[prize.Chest] += prize.Amount;
        pack.ChestsTour = prize.ChestTour;
        break;
      case GachaPrizeType::Booster:
      case GachaPrizeType::SignatureMoveShard:
        pack.Boosters[prize.PrizeID] += prize.Amount;
        // Draws without a cap result must not overwrite the one that an earlier draw of the same
        // ID stored.
        if (prize.CapResult) pack.BoosterMetadata[prize.PrizeID] = prize.CapResult;
        break;
      // Counts draws; Amount plays no part for this type.
      case GachaPrizeType::SignatureMove: ++pack.SignatureMoves[prize.PrizeID]; break;
      case GachaPrizeType::Token: pack.Tickets[prize.TokenKind] += prize.Amount; break;
      default:
        // An unknown type is reported and skipped, and the other prizes still get into the pack.
        platform::ObservabilityToolsWrapper::RecordException(
            core::Argument("Invalid Gacha Prize type packing"));
    }
  return pack;
}

MetagameBagPrize GachaPrizeExtensions::AsUngroupedBagPrize(std::span<const GachaPrize> prizes,
                                                           const PackReward& claimedPack) {
  MetagameBagPrize bag;
  // RewardContent is taken from the claimed pack alone; the loop below fills only the lists and
  // totals. Two draws of 50 soft currency give a BaseSoftCurrency of 100 and two separate entries
  // of 50.
  bag.RewardContent = claimedPack.ConvertToNewRewardsModel();
  for (const GachaPrize& prize : prizes) switch (prize.PrizeType) {
      case GachaPrizeType::SoftCurrency:
        // Currency paid in place of a skin is listed under that skin's ID and stays out of
        // BaseSoftCurrency and the separate draws. The break leaves the switch, not the loop.
        if (prize.UsedFallback && prize.FallbackOriginalPrizeType == GachaPrizeType::Skin) {
          bag.SkinFallbackDraws.push_back({prize.FallbackOriginalPrizeID, prize.Amount});
          break;
        }
        bag.BaseSoftCurrency += prize.Amount;
        bag.SeparateSoftCurrencyDraws.push_back(prize.Amount);
        break;
      case GachaPrizeType::HardCurrency:
        bag.HardCurrency += prize.Amount;
        bag.SeparateHardCurrencyDraws.push_back(prize.Amount);
        break;
      case GachaPrizeType::Item:
      case GachaPrizeType::String: bag.Items.push_back({prize.PrizeID, prize.Amount}); break;
      case GachaPrizeType::Booster:
      case GachaPrizeType::SignatureMoveShard: bag.Boosters.push_back({prize.PrizeID, prize.Amount}); break;
      case GachaPrizeType::Token: bag.Tickets.push_back({prize.TokenKind, prize.Amount}); break;
      default: break;  // shown separately
    }
  return bag;
}

std::string GachaLevel::GetFeaturedCharacterId(GachaCharacterPosition position) const {
  const std::string& id = position == GachaCharacterPosition::MiddleCharacter ? FeaturedCharacter
                          : position == GachaCharacterPosition::LeftCharacter ? FeaturedCharacterLeft
                                                                              : FeaturedCharacterRight;
  // An ID of nothing but zeros and dashes, such as 00-00, means no character, and so does an empty
  // one.
  return id.find_first_not_of("0-") == id.npos ? "" : id;
}

bool GachaLevel::HasValidCharacter() const {
  using enum GachaCharacterPosition;
  return std::ranges::any_of(std::array{MiddleCharacter, LeftCharacter, RightCharacter},
                             [&](auto position) { return !GetFeaturedCharacterId(position).empty(); });
}

int32_t GachaPity::NextMaxDraws(int32_t maxDraws) const {
  // With a step of 10 and a cap of 45, 30 becomes 40 and 40 becomes 45. With a step below 1 the
  // limit stays as it is and the cap isn't applied.
  return MaxDrawsStep < 1 ? maxDraws : std::min(maxDraws + MaxDrawsStep, MaxDrawsCap);
}

void GachaTourConfiguration::Check() const {
  if (Levels.empty()) throw core::OutOfRange("gacha: a tour has no levels");
  // Jackpots and prizes share one set because FindPrize searches both by code and returns the
  // first match. The views refer to strings of this object, which outlive the set.
  std::set<std::string_view> codes;
  const auto check = [&](const GachaPrize& prize) {
    if (!codes.insert(prize.PrizeCode).second)
      throw core::DuplicateKey("gacha: two prizes have the code " + prize.PrizeCode);
  };
  for (const GachaLevel& level : Levels) check(level.Jackpot);
  for (const GachaPrize& prize : Prizes) check(prize);
}

const GachaLevel& GachaTourConfiguration::GetClampedLevel(int32_t actualLevel) const {
  // With three levels, -1 selects the first and 7 the last. The inner max keeps the upper bound
  // from falling below the lower one, which std::clamp doesn't allow; without any level, at()
  // throws.
  return Levels.at(std::clamp<int64_t>(actualLevel, 0, std::max<int64_t>(std::ssize(Levels) - 1, 0)));
}

bool GachaTourConfiguration::IsJackpot(std::string_view code) const {
  return std::ranges::any_of(Levels,
                             [&](const GachaLevel& level) { return level.Jackpot.PrizeCode == code; });
}

const GachaPrize* GachaTourConfiguration::FindPrize(std::string_view code) const {
  for (const GachaLevel& level : Levels)
    if (level.Jackpot.PrizeCode == code) return &level.Jackpot;
  const auto prize = std::ranges::find(Prizes, code, &GachaPrize::PrizeCode);
  return prize == Prizes.end() ? nullptr : &*prize;
}

GachaInstance GachaInstance::Read(const json::Value& data) {
  auto instance = json::Read<GachaInstance>(data, {.ignoreCase = true, .nullClears = true}, "gacha");
  // Checking before the return means that the level lookups always find at least one level in a
  // tour.
  for (const auto& [id, tour] : instance.GachaInstanceInformation.Tours) tour.Check();
  return instance;
}

float GachaInstance::ProgressAfterDraws(int32_t more) const {
  const float draws = static_cast<float>(PlayerGachaInformation.Draws + more);
  // With 9 draws and a MaxDraws of 20, one more gives 0.5. The max avoids a division by zero, and
  // draws beyond MaxDraws stay at 1.
  return std::clamp(draws / static_cast<float>(std::max(CurrentLevel().MaxDraws, 1)), 0.f, 1.f);
}

const GachaPity* GachaInstance::CurrentPity() const {
  const std::vector<GachaPity>& pities = CurrentTourConfig().Pities;
  // Only the first pity of the tour counts as the current one.
  return pities.empty() ? nullptr : &pities.front();
}

// Null means that the player has no entry for this pity. The callers then use 0 draws, the
// configured limit and the first configured prize.
const PlayerPityInformation* GachaInstance::Find(const GachaPity& pity) const {
  const auto found = PlayerGachaInformation.Pities.find(pity.Id);
  return found == PlayerGachaInformation.Pities.end() ? nullptr : &found->second;
}

int32_t GachaInstance::PityDraws(const GachaPity& pity) const {
  const PlayerPityInformation* player = Find(pity);
  return player ? player->Draws : 0;
}

int32_t GachaInstance::PityMaxDraws(const GachaPity& pity) const {
  const PlayerPityInformation* player = Find(pity);
  return player && player->MaxDraws > 0 ? player->MaxDraws : pity.MaxDraws;
}

int32_t GachaInstance::PullsLeftForPity(const GachaPity& pity) const {
  // With a limit of 10, 4 draws leave 6; 10 or more still give 1, so the result is never zero or
  // negative.
  return std::max(PityMaxDraws(pity) - PityDraws(pity), 1);
}

const GachaPrize* GachaInstance::PityPrize(const GachaPity& pity) const {
  const PlayerPityInformation* player = Find(pity);
  // The player's own code takes precedence. If the current tour doesn't know it, the result is
  // null and the configured codes aren't tried.
  if (player && !player->PrizeCode.empty()) return CurrentTourConfig().FindPrize(player->PrizeCode);
  return pity.PrizeCodes.empty() ? nullptr : CurrentTourConfig().FindPrize(pity.PrizeCodes.front());
}

}  // namespace metagame
