/*
 * Fills a place in the list of events with the academy's champions, scaled down, and the player's
 * number of tickets. The champions are set once, when the cell is created. The number comes from
 * an observer of the tokens cache, which writes it into the label.
 */
#include "ui/screens/gacha/event_cell.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "ui/screens/gacha/featured_characters.h"

namespace ui {

GachaEventCellView& GachaEventCellView::Create(RectTransform& place, const Services& services) {
  auto& cell = place.GetObject().Add<GachaEventCellView>();
  const metagame::MetagameGachaCache& gacha = *services->Caches->EventsCache->GachaCache();
  // Without an instance, or with a level that has no valid character, the cell shows the tickets
  // alone.
  if (gacha.GachaInstance() && gacha.GachaInstance()->CurrentLevel().HasValidCharacter()) {
    auto& champions = GachaFeaturedCharactersView::Create(place);
    constexpr core::Vector2 size = GachaFeaturedCharactersView::Size;
    constexpr float scale = 0.335f;
    // The offset is half of the scaled height, so the picture stands on the lower edge: 870 ×
    // 0.335 is about 291, which puts its middle about 146 above that edge.
    theme::Pin(champions, {0.5f, 0}, {0, size.y * scale / 2}, size)
        .GetTransform()
        .SetLocalScale(core::Vector3::One * scale);
    champions.SetFeaturedCharacters(services, gacha.GachaInstance()->CurrentLevel());
  }
  Image& tickets = theme::CreateLabel(place, "ticket", "");
  theme::Pin(tickets, {1, 1}, {-100, -44}, {170, 64});
  cell._totalTickets = &theme::CaptionOf(tickets);
  // The callback refers to the cell and must not outlive it, which is why the cell itself keeps
  // the connection. The label stays empty until the first call.
  cell._tokensChanged = services->Caches->PlayerTokensCache->AddCacheObserverCallback(
      [&cell, kind = gacha.TokenKind()](const metagame::IPlayerTokensCache& tokens) {
        cell.SetTickets(tokens.GetAmountOf(kind));
      });
  return cell;
}

void GachaEventCellView::SetTickets(int32_t tickets) {
  _totalTickets->SetText(std::to_string(tickets) + "x");
}

}  // namespace ui
