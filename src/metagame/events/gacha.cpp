/*
 * Holds the current academy event and draws prizes from it. The cache judges by the event's end,
 * the remote configuration and the player's tours whether the academy is open. A draw goes through
 * the client, which stores the player's new progress, identifies the prizes, takes the tickets and
 * credits the prizes, in that order. Both kinds of draw request are read into the same structure,
 * so they share all steps after the answer.
 */
#include "metagame/events/gacha.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "foundation/values/string_extensions.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/events/token_events.h"
#include "net/metagame/request_options.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

void MetagameGachaCache::UpdateCache(const json::Value& data) {
  const json::Value response = data.At("response");
  // Read in full before it is stored, so an answer that can't be read leaves the old academy in
  // place. A null response clears it.
  auto instance = response.IsNull() ? std::nullopt : std::optional(metagame::GachaInstance::Read(response));
  _instance = std::move(instance);
  NotifyObservers();
}

void MetagameGachaCache::UpdatePlayerGachaInformation(PlayerGachaInformation player) {
  // Progress belongs to an academy, so an answer that comes after the academy was cleared is
  // dropped.
  if (!_instance) return;
  _instance->PlayerGachaInformation = std::move(player);
  NotifyObservers();
}

bool MetagameGachaCache::IsAvailable() const {
  const auto hasReached = [this](std::string_view tourId) {
    return _services.player->HasUnlockedTour(tourId);
  };
  // Zero seconds means that the event must not have ended yet; the player must also meet the entry
  // conditions for this token kind.
  return WillRunFor(0) &&
         MayEnterEvent(TokenKind(), _services.configuration->RemoteConfiguration(), hasReached);
}

bool MetagameGachaCache::WillRunFor(int64_t seconds) const {
  return Configuration().Enabled && _instance && !_instance->GachaInstanceInformation.Id.empty() &&
         SecondsToEnd() >= seconds;
}

bool MetagameGachaCache::IsTicketPurchaseAvailable() const {
  // Sales stop the configured time before the end: with a setting of 600, tickets are sold when
  // 600 seconds are left, but not at 599.
  return WillRunFor(static_cast<int64_t>(Configuration().GachaDisableBuyTicketsSeconds));
}

int64_t MetagameGachaCache::SecondsToEnd() const {
  return _instance
             ? _instance->GachaInstanceInformation.EndDate.ToUtc().UnixSeconds() - _services.clock->Now()
             : 0;
}

bool MetagameGachaCache::PlayerHasEnoughTicketsToPlay(const IPlayerTokensCache& tokens) const {
  // This is the fee for one draw. Several pulls cost it several times, which is not checked here.
  return _instance && tokens.GetAmountOf(TokenKind()) >= _instance->EntryFee();
}

namespace {

// The game restarts when a draw fails, unless the back end merely refused it.
const net::MetagameClientQueueRequestOptions kOptions =
    net::Recorded(net::AnswerRecoveryOptions([](const net::MetagameClientErrorResponse& error) {
      return error.Code == foundation::TarrowCodes::InvalidOperation
                 ? net::MetagameErrorHandlingStrategy::None
                 : net::MetagameErrorHandlingStrategy::Abort;
    }));

constexpr json::Options kTolerant{.ignoreCase = true, .nullClears = true};

// Turns a single draw into a list of one. The entry gets no tour id, so IdentifyPrizes falls back
// to the tour the player was in when asking.
GachaNewDrawResponseDTO ReadSingleDraw(const json::Value& answer) {
  const auto prize = json::Read<GachaPrizeDrawResponseDTO>(answer.At("response"), kTolerant, "draw");
  GachaNewDrawResponseDTO drawn{.PlayerGachaInformation = prize.PlayerGachaInformation,
                                .InteractionId = prize.InteractionId};
  drawn.Draws.emplace_back().MainPrize = prize;
  return drawn;
}
// Here the fields are at the top level of the answer, not under "response" as for a single draw.
GachaNewDrawResponseDTO ReadDraws(const json::Value& answer) {
  return json::Read<GachaNewDrawResponseDTO>(answer, kTolerant, "draw");
}

// Records the problem without throwing, so one odd prize does not stop the others from being
// credited.
void Report(const std::string& problem) {
  platform::ObservabilityToolsWrapper::RecordException(core::InvalidOperation(problem));
}

// Returns the prize that the player gets. The back end picks the item if the document names none, and
// replaces a prize that the player already has by a fallback.
GachaPrize EvaluatePrizeDynamicId(const GachaTourConfiguration& tour, const GachaNewPrizeResponseDTO& answer,
                                  GachaPrize prize) {
  const GachaPrizeFallbackType type = answer.PrizeFallbackType();
  if (type == GachaPrizeFallbackType::None)
    return foundation::IsEmptyUuid(prize.PrizeID) ? prize.WithPrizeId(answer.PrizeId) : prize;
  const auto fallback = tour.Fallbacks.find(type);
  if (fallback == tour.Fallbacks.end()) {
    // The configured prize is kept in this case, so the player still gets something.
    Report("gacha prize fell back to " + std::string(core::Name(type)) +
           ", which the tour does not configure");
    return prize;
  }
  GachaPrize other = prize.WithFallback(fallback->second);
  other.UsedFallback = true;
  // `other` describes the replacement, so the id and type of the replaced prize are noted
  // separately. That may itself be the token fallback, which is applied earlier.
  other.FallbackOriginalPrizeID = prize.PrizeID;
  other.FallbackOriginalPrizeType = prize.PrizeType;
  return other;
}

}  // namespace

GachaPrize EvaluatePrizeFallback(const GachaPrize& prize, const GachaTourConfiguration& tour,
                                 const IPlayerTokensCache& tokensCache) {
  // Only tokens can lose their use when an event ends; other prizes pass unchanged. So do tokens
  // for which the tour has no token fallback.
  if (prize.PrizeType != GachaPrizeType::Token || tokensCache.CheckTokenAvailability(prize.TokenKind))
    return prize;
  const auto fallback = tour.Fallbacks.find(GachaPrizeFallbackType::Token);
  return fallback == tour.Fallbacks.end() ? prize : prize.WithFallback(fallback->second);
}

DrawGachaPrizesResult IdentifyPrizes(const GachaInstance& asked, int32_t pulls,
                                     const GachaNewDrawResponseDTO& response,
                                     const IPlayerTokensCache& tokensCache) {
  const std::vector<GachaNewDrawEntryDTO>& draws = response.Draws;
  // An answer without entries is charged as asked, otherwise the entries count: asking for 10 and
  // getting 8 charges 8, getting none charges 10.
  DrawGachaPrizesResult result{.DrawsCharged = draws.empty() ? pulls : static_cast<int32_t>(draws.size()),
                               .InteractionID = response.InteractionId};
  for (const GachaNewDrawEntryDTO& entry : draws) {
    // An entry without a tour belongs to the tour the player was in before the draw, which the
    // answer may have changed.
    const std::string& tourId = entry.TourId.empty() ? asked.PlayerGachaInformation.Tour : entry.TourId;
    const auto tour = asked.GachaInstanceInformation.Tours.find(tourId);
    const GachaPrize* known = tour == asked.GachaInstanceInformation.Tours.end()
                                  ? nullptr
                                  : tour->second.FindPrize(entry.MainPrize.PrizeCode);
    if (!known) {
      Report("the academy drew prize " + entry.MainPrize.PrizeCode + " from tour " + tourId +
             ", which it does not configure");
      // Only the prize is left out. Its draw stays in DrawsCharged, which was set from all
      // entries.
      continue;
    }
    // The inner call goes first: tokens that are of no use are replaced before the back end's own
    // id or fallback is applied.
    GachaPrize prize = EvaluatePrizeDynamicId(tour->second, entry.MainPrize,
                                              EvaluatePrizeFallback(*known, tour->second, tokensCache));
    if (const auto cap = entry.MainPrize.CapResult())
      prize.CapResult = std::make_shared<RewardMetadata>(*cap);
    // Tests the code of the prize that was drawn, as `prize` may be a replacement by now. A
    // jackpot that the back end replaced does not count as one.
    prize.IsJackpot = !prize.UsedFallback && tour->second.IsJackpot(known->PrizeCode);
    result.GachaPrizes.push_back(std::move(prize));
  }
  return result;
}

core::Task<DrawGachaPrizesResult> MetagameGachaClient::RequestDrawGachaPrizesAsync(int32_t pulls) {
  const Services services = _services;  // this client may be gone when the answer comes
  if (!services.gacha->GachaInstance()) throw core::InvalidOperation("there is no academy to draw from");
  // A copy, because the cached academy can change during the wait, and its player progress is
  // overwritten just below. The prizes must be looked up in the tours that were valid when asking.
  const GachaInstance asked = *services.gacha->GachaInstance();
  json::Value wish = json::Object({{"gachaInstanceId", asked.GachaInstanceInformation.Id}});
  // The route for one draw takes no "pulls" and has its own answer format, so route, parameters
  // and reader must be chosen together.
  const bool isSingle = pulls == 1;
  if (!isSingle) wish.Set("pulls", pulls);
  const char* const route =
      isSingle ? "metagame.gachaHandler.drawGachaPrize" : "metagame.gachaHandler.drawGachaPrizes";
  const auto drawing = net::ReadAnswer(services.queue->RequestAsync(route, wish, kOptions),
                                       isSingle ? &ReadSingleDraw : &ReadDraws);
  const GachaNewDrawResponseDTO response = co_await drawing;
  services.gacha->UpdatePlayerGachaInformation(response.PlayerGachaInformation);
  DrawGachaPrizesResult drawn = IdentifyPrizes(asked, pulls, response, *services.tokens);
  // Must come before the check for unusable prizes, as the draws are charged either way. With a
  // fee of 5 and three entries, one of them unknown, 15 tickets are taken and two prizes credited.
  services.tokens->Consume(asked.EntryFee() * drawn.DrawsCharged, services.gacha->TokenKind());
  if (drawn.GachaPrizes.empty())
    throw GachaDrawUnusableResponseException(
        "none of " + std::to_string(response.Draws.size()) + " draws is a prize that the academy configures",
        drawn.DrawsCharged);
  // Prizes are credited one by one, as on the back end. As they are shown together, a card that was drawn
  // twice must still count as new.
  const PlayerInventoryCache::Cards& cards = services.inventory->Inventory();
  std::set<std::string> newCards;
  for (const GachaPrize& prize : drawn.GachaPrizes) {
    std::ranges::move(services.rewards->ClaimReward(GachaPrizeExtensions::AsPackReward({&prize, 1})).NewSkins,
                      std::back_inserter(drawn.NewSkins));
    const auto card = cards.find(prize.PrizeID);
    // Noted right after each credit, since crediting a second copy may clear the flag that the
    // first one set.
    if (card != cards.end() && card->second->IsNewCard) newCards.insert(prize.PrizeID);
  }
  // The ids were found in `cards` above, so at() finds them again.
  for (const std::string& id : newCards) cards.at(id)->IsNewCard = true;
  co_return drawn;
}

}  // namespace metagame
