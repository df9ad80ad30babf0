/*
 * Keeps the choice between total and per-champion trophies, sorts the champions to choose from,
 * and shows them as a strip of cards that folds open and shut. The roster's sorted ids go to the
 * selector's Setup, and the scroller then asks for cards by index as it needs them. A tap raises
 * Selected and scrolls to the card, but the highlight changes only through SetSelected.
 * CharacterRankingSelection raises Changed after it has stored a new value, so listeners can read
 * the new state from it.
 */
#include "ui/screens/ranking/character_ranking.h"

#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/cards/character_ordering.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/rewards_scroller.h"
#include "ui/screens/cards/player_cards.h"

namespace ui {

using metagame::CharacterItemState;

namespace {

constexpr float kCardWidth = 240, kStripHeight = 336, kSeconds = 0.3f, kUnselectedAlpha = 0.7f;

}  // namespace

void CharacterRankingSelection::SetScope(RankingScope scope) {
  // The exchange stores the scope first and yields the old one, so setting the same scope again
  // raises nothing.
  if (std::exchange(_scope, scope) != scope) Changed();
}

void CharacterRankingSelection::SelectCharacter(const std::string& characterId) {
  if (characterId.empty() || characterId == _selectedCharacterId) return;
  _selectedCharacterId = characterId;
  Changed();
}

void CharacterRankingSelection::EnsureCharacter(const std::string& defaultCharacterId) {
  // Fills in a default without raising Changed, unlike SelectCharacter; a caller that needs a
  // refresh must do it itself.
  if (_selectedCharacterId.empty()) _selectedCharacterId = defaultCharacterId;
}

std::string CharacterRankingRoster::EquippedCharacterId() const {
  const metagame::Deck& deck = _services->Caches->PlayerInventoryCache->ActiveDeck();
  return std::string(_services->Configs->ItemsConfig->ResolvePrimary(deck.CharacterItemId()));
}

bool CharacterRankingRoster::IsOwned(const CharacterItemState& state) {
  return state.AvailabilityStatus != CharacterItemState::Availability::Blocked;
}

std::weak_ordering CharacterRankingRoster::Compare(const CharacterItemState& a,
                                                   const CharacterItemState& b) const {
  const assets::ItemAssetsFactory& items = *_services->ItemAssets;
  // The operands are swapped to put owned champions first: if only a is owned, this compares false
  // with true, which is less, so a precedes b.
  if (const auto owned = IsOwned(b) <=> IsOwned(a); owned != 0) return owned;
  if (const auto rarity = CharacterOrdering::CompareRarity(items.GetCharacterItemAsset(a.ItemId()),
                                                           items.GetCharacterItemAsset(b.ItemId()));
      rarity != 0)
    return rarity;
  return CharacterOrdering::CompareCatalogOrder(items, a, b);
}

std::vector<std::string> CharacterRankingRoster::Build() const {
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  const auto states = inventory.BuildCharacterItemStateMap(inventory.ActiveDeck());
  // The pointers refer to entries of the local map, which outlives the sort; only copies of the
  // ids leave the method. Champions that compare equal keep the map's order.
  std::vector<const CharacterItemState*> sorted;
  for (const auto& [id, state] : states) sorted.push_back(&state);
  std::ranges::stable_sort(sorted, [&](const auto* a, const auto* b) { return Compare(*a, *b) < 0; });
  std::vector<std::string> ids;
  for (const CharacterItemState* state : sorted) ids.push_back(state->ItemId());
  return ids;
}

void FoldTo(RectTransform& part, float height, bool animate) {
  // An earlier fold still running would go on writing its own height and active state.
  core::Tween::KillAll(part);
  // A part that opens must be active before it can grow, and one that closes with animation stays
  // active until the end. A part that is already closed isn't woken up just to close again.
  part.GetObject().SetActive(height > 0 || (animate && part.GetObject().IsActiveSelf()));
  const auto setHeight = [&part](float now) { part.SetHints({.preferred = {-1, now}}); };
  // An inactive part, for instance one under an inactive parent, gets its final state at once
  // rather than through a tween.
  if (!animate || !part.GetObject().IsActive()) {
    setHeight(height);
    part.GetObject().SetActive(height > 0);
    return;
  }
  // Starts from the present size, so a fold can be reversed halfway: closing at 200 of 336 runs
  // from 200 to 0 without a jump.
  core::Tween::Run(part, kSeconds,
                   [setHeight, from = part.Size().y, height](float progress) {
                     setHeight(core::LerpUnclamped(from, height, progress));
                   })
      .Eased(core::Ease::OutCubic)
      .OnEnd([&part, height] { part.GetObject().SetActive(height > 0); });
}

CharacterRankingSelectorView& CharacterRankingSelectorView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("CharacterSelector", &parent.transform);
  rect.GetObject().Add<RectMask>();
  auto& view = rect.GetObject().Add<CharacterRankingSelectorView>();
  RectTransform& strip = RectTransform::Create("Strip", &rect);  // keeps its height while the view folds
  strip.SetAnchors({0, 1}, {1, 1});
  strip.SetPivot({0.5f, 1});
  strip.SetSizeDelta({0, kStripHeight});
  view._scroller = &RewardsScroller::Create(strip, kCardWidth);
  // The view starts folded and inactive, and stays so until SetExpanded opens it.
  FoldTo(rect, 0, false);
  return view;
}

void CharacterRankingSelectorView::Setup(const Services& services, std::vector<std::string> characterIds) {
  _options = std::move(characterIds);
  // Both lists must be ready before the scroller gets its callback, which reads the options and
  // fills the cards by index. The callback keeps its own copy of the services, as it is used after
  // this call.
  _cards.assign(_options.size(), nullptr);
  _scroller->Setup(int(_options.size()),
                   [this, services](core::Transform& holder, int index) -> core::Behaviour& {
                     return CreateCard(services, holder, size_t(index));
                   });
}

core::Behaviour& CharacterRankingSelectorView::CreateCard(const Services& services, core::Transform& holder,
                                                          size_t index) {
  const std::string& id = _options[index];
  RectTransform& cell = RectTransform::Create(id, &holder);
  auto& group = cell.GetObject().Add<Group>();
  ItemCardView& card = ItemCardView::Create(cell, {kCardWidth, kStripHeight - 16});
  const bool isOwned = services->Caches->PlayerInventoryCache->GetPlayerItemInfo(id) != nullptr;
  card.Setup(isOwned ? ItemCardKind::Champion : ItemCardKind::NotAvailableChampion, PlayerCard(services, id));
  card.SetupClickCallback([this, id] { HandleCardClicked(id); });
  _cards[index] = &group;
  // A card made after the choice, because it scrolled into view late, takes the right look at once
  // without a fade.
  ShowSelection(group, id == _selectedId, false);
  return group;
}

void CharacterRankingSelectorView::ShowSelection(Group& card, bool isSelected, bool animate) const {
  core::Tween::KillAll(card);
  // The chosen card takes no input, so it can't be chosen twice in a row. Its size changes at
  // once; only the opacity may fade.
  card.interactable = !isSelected;
  const float alpha = isSelected ? 1 : kUnselectedAlpha, size = isSelected ? 1 : 0.92f;
  card.GetTransform().SetLocalScale({size, size, 1});
  if (animate)
    core::TweenTo(card, card.alpha, alpha, kSeconds);
  else
    card.alpha = alpha;
}

void CharacterRankingSelectorView::SetSelected(const std::string& characterId) {
  // Doesn't raise Selected, so a listener of that event can call this without causing a loop.
  if (std::exchange(_selectedId, characterId) == characterId) return;
  for (size_t i = 0; i < _cards.size(); ++i)
    if (_cards[i]) ShowSelection(*_cards[i], _options[i] == characterId, true);
}

void CharacterRankingSelectorView::HandleCardClicked(const std::string& characterId) {
  Selected(characterId);
  FocusOnCharacter(characterId, true);
}

void CharacterRankingSelectorView::FocusOnCharacter(const std::string& characterId, bool animate) {
  const auto option = std::ranges::find(_options, characterId);
  // An unknown id leaves the strip where it is. Otherwise the two offsets of a half bring the
  // middle of the card to the middle of the strip.
  if (option == _options.end()) return;
  _scroller->GetScroll().Jump(int(option - _options.begin()), {.listOffset = 0.5f,
                                                               .cellOffset = 0.5f,
                                                               .ease = core::Ease::OutCubic,
                                                               .seconds = animate ? kSeconds : 0});
}

void CharacterRankingSelectorView::SetExpanded(bool expanded, bool animate) {
  FoldTo(theme::RectOf(*this), expanded ? kStripHeight : 0, animate);
}

float CharacterRankingSelectorView::GetScrollNormalized() const {
  return _scroller->GetScroll().ShareAlong();
}

void CharacterRankingSelectorView::SetScrollNormalized(float normalized) {
  RecyclingList& list = _scroller->GetScroll();
  // The position is a share of the scroll range, the counterpart of GetScrollNormalized: 0.25 of a
  // range of 2000 gives 500, and 1.2 counts as 1.
  list.SetPositionAlong(core::Clamp(normalized, 0, 1) * list.End().x);
}

}  // namespace ui
