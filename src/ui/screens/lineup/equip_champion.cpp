/*
 * Shows champions in four sections and reports through events which one the player picked. Present
 * calls SetupView, which takes the given champions, or those built from the inventory for the
 * active deck if none were given. It sorts them, deals them out to the sections and then hides
 * sections without cards. Cards of available champions lead to the lineup, while the others
 * explain in a toast why they cannot be used. Whether _given is empty also decides the layout and
 * whether the star champion button may appear.
 */
#include "ui/screens/lineup/equip_champion.h"

#include "analytics/rudara_analytics.h"
#include "engine/ui/layout.h"
#include "foundation/time/clock.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/cards/character_ordering.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/kit/vertical_scroll_rect_fade.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/hub_stage.h"
#include "ui/screens/trophyroad/star_champion_widgets.h"

namespace ui {

using metagame::CharacterItemState;
using Availability = CharacterItemState::Availability;
using Section = EquipChampionView::Section;

EquipChampionView& EquipChampionView::Create(bool isInHub) {
  RectTransform& whole = RectTransform::Create("EquipChampionView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<EquipChampionView>();
  // In the hub the list gets just the room that CreateStageRoom leaves within the view; elsewhere
  // it fills the view.
  RectTransform& room = isInHub ? CreateStageRoom(whole) : whole;
  const theme::ScrollColumn scroll = theme::CreateScrollColumn(room);
  scroll.content.GetObject().Get<Column>()->SetStyle(
      {.spacing = 48, .padding = {36, 60, 36, 30}, .stretch = true});
  VerticalScrollRectFade::CreateForPage(scroll.view);
  view._scrollRect = &scroll.view;

  // The order must match the Section enum, because the index of a title is cast to a Section and
  // sections are later found by that same number.
  constexpr std::pair<const char*, theme::Tone> titles[] = {{"champions_legends_title", theme::Tone::Gold},
                                                            {"champions_guests_title", theme::Tone::Violet},
                                                            {"champions_unlocked_title", theme::Tone::Blue},
                                                            {"champions_locked_title", theme::Tone::Grey}};
  for (size_t i = 0; i < view._sections.size(); ++i) {
    RectTransform& section = RectTransform::Create(titles[i].first, &scroll.content);
    section.GetObject().Add<Column>(StackStyle{.spacing = 30, .stretch = true});
    Image& heading = theme::CreateHeading(section, "", titles[i].second);
    heading.takesTouches = false;
    Localizer::ApplyLocalization(heading.GetObject().GetInChildren<Text>(), titles[i].first);
    Text& count = theme::CreateText(heading, "", theme::Strong(theme::PaleGold, 46).At(Align::Right));
    count.GetRect().Fill(700, 0, 36, 0);
    RectTransform& cards = RectTransform::Create("Cards", &section);
    cards.GetObject().Add<Grid>(GridStyle{.columns = 3, .cell = ItemCardView::Size, .spacing = {24, 30}});
    view._sections[i] = {&section, &cards, &count};
    // Created inside the loop so that the button lands in the column right after the unlocked
    // champions and before the section that follows.
    if (Section(i) == Section::Unlocked)
      view._buttonChangeStarChampionView = &ButtonChangeStarChampionView::Create(scroll.content);
  }
  return view;
}

ItemCardView& EquipChampionView::AddCard(Section section) {
  return ItemCardView::Create(*_sections[size_t(section)].Cards);
}

void EquipChampionView::SetupCount(Section section, int32_t owned, int32_t total) {
  _sections[size_t(section)].Count->SetText(std::to_string(owned) + "/" + std::to_string(total));
}

// Destroyed cards can still be among the children for a while, which HideEmptySections takes into
// account.
void EquipChampionView::RemoveCards() {
  for (const Part& part : _sections)
    for (core::Transform& card : part.Cards->Children()) card.GetObject().Destroy();
}

// Must run after the new cards have been added. Cards that are already leaving do not count: if a
// refresh removes five cards from a section and adds none, the section is hidden although the five
// may still be listed.
void EquipChampionView::HideEmptySections() {
  for (const Part& part : _sections) {
    bool isEmpty = true;
    for (core::Transform& card : part.Cards->Children()) isEmpty &= card.GetObject().IsLeaving();
    part.Whole->GetObject().SetActive(!isEmpty);
  }
}

// Delays the scroll until the second LateUpdate from now, which leaves time for newly added cards
// to be laid out. Another call before then replaces the target and starts the count again.
void EquipChampionView::ScrollTo(const core::Behaviour& widget) {
  _scrollTarget = &theme::RectOf(widget);
  _framesUntilScroll = 2;
}

void EquipChampionView::LateUpdate() {
  // The counter goes from 2 to 1 in the first call and from 1 to 0 in the second, which scrolls.
  // At 0 the first test fails, so nothing more happens until the next ScrollTo.
  if (_framesUntilScroll > 0 && --_framesUntilScroll == 0 && _scrollTarget) _scrollRect->Show(*_scrollTarget);
}

static core::DateTime Now(const Services& services) {
  return core::DateTime::FromUnixSeconds(services->Clock->Now());
}
// The end is inclusive: at the exact moment of EarlyAccessUntil the champion still counts as early
// access.
static bool IsEarlyAccess(const CharacterItemState& character, core::DateTime now) {
  return character.Config->MetagameInfo.EarlyAccessUntil >= now;
}

// Sorts by groups, then by rarity, trophies and catalog order, and afterwards lifts the selected
// champion and the star champion out of that order. With E1 and E2 in early access, then A, B
// (selected) and C (star), the result is E1, E2, B, C, A.
EquipChampionViewController::States SortSelectedAndStar(const Services& services,
                                                        EquipChampionViewController::States characters) {
  const core::DateTime now = Now(services);
  const assets::ItemAssetsFactory& assets = *services->ItemAssets;
  const metagame::CharacterTrophyCache& trophies = *services->Caches->CharacterTrophyCache;
  // Gives the group as a pair in which false sorts first. Champions in early access that the
  // player cannot use yet lead the list, those not available at present go last, and the rest
  // stand between. An available champion belongs to the middle group even during its early access.
  const auto held = [&](const CharacterItemState& character) {
    const bool isHeld = character.AvailabilityStatus != Availability::Available;
    return std::pair(!(isHeld && IsEarlyAccess(character, now)),
                     isHeld && character.Config->MetagameInfo.IsNotAvailable(now));
  };
  std::ranges::stable_sort(characters, [&](const CharacterItemState& a, const CharacterItemState& b) {
    if (const auto order = held(a) <=> held(b); order != 0) return order < 0;
    if (const auto order = CharacterOrdering::CompareRarity(assets.GetCharacterItemAsset(a.ItemId()),
                                                            assets.GetCharacterItemAsset(b.ItemId()));
        order != 0)
      return order < 0;
    if (const auto order = CharacterOrdering::CompareTrophiesDescending(trophies, a, b); order != 0)
      return order < 0;
    return CharacterOrdering::CompareCatalogOrder(assets, a, b) < 0;
  });

  // Takes the champion out before inserting it, so place refers to the list without it. The min
  // keeps the place within the shortened list. Erasing and inserting invalidate iterators, so
  // searches must be repeated after a move.
  const auto moveTo = [&](auto found, size_t place) {
    CharacterItemState character = std::move(*found);
    characters.erase(found);
    characters.insert(characters.begin() + std::ptrdiff_t(std::min(place, characters.size())),
                      std::move(character));
  };
  const auto selected = std::ranges::find_if(characters, &CharacterItemState::Equipped);
  const bool hasSelected = selected != characters.end();
  // A copy of the id, because the iterator no longer points to the selected champion once it has
  // been moved.
  const std::string selectedId = hasSelected ? selected->ItemId() : "";
  // Counts the early access group at the front, leaving out the selected champion itself. With two
  // such champions the selected one goes to index 2 and the star to index 3, or to index 2 if
  // nobody is selected.
  const auto first = size_t(std::ranges::count_if(characters, [&](const CharacterItemState& character) {
    return character.ItemId() != selectedId && !held(character).first;
  }));
  if (hasSelected) moveTo(selected, first);
  const auto star = std::ranges::find_if(
      characters, [&](const CharacterItemState& character) { return trophies.IsStar(character.ItemId()); });
  // A champion that is both selected and star already has its place and is not moved again.
  if (star != characters.end() && star->ItemId() != selectedId) moveTo(star, first + hasSelected);
  return characters;
}

EquipChampionViewController::EquipChampionViewController(const Services& services, States characters)
    : ViewControllerImplementation(EquipChampionView::Create(/*isInHub=*/characters.empty())),
      _services(services),
      _given(std::move(characters)) {
  TView().ButtonChangeStarChampion().Clicked.Add<&EquipChampionViewController::OnChangeStarChampion>(this);
}

// Starts the marker before the cards are built, so that their setup falls within it. Dismiss stops
// the marker under the same name, so the two strings must stay equal.
void EquipChampionViewController::Present() {
  _services->Analytics->StartMarker("EquipChampionView");
  SetupView();
}
void EquipChampionViewController::Dismiss() { _services->Analytics->StopMarker("EquipChampionView"); }

// Finds available champions and those in use. Locked ones are not in the map and give null.
ItemCardView* EquipChampionViewController::GetCard(const std::string& characterId) const {
  const auto card = _characterCards.find(characterId);
  return card == _characterCards.end() ? nullptr : card->second.Get();
}

// Returns the first new champion in the map's order, else the first one that is not equipped, else
// null. Ids in the map must have an inventory entry, as it is dereferenced unchecked.
ItemCardView* EquipChampionViewController::GetFirstNewCard() const {
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  ItemCardView* other = nullptr;
  for (const auto& [id, card] : _characterCards) {
    const metagame::PlayerItemInfo& champion = *inventory.GetPlayerItemInfo(id);
    if (champion.IsNew) return card.Get();
    if (!other && !champion.Equipped) other = card.Get();
  }
  return other;
}

void EquipChampionViewController::SetupView() {
  // Works on a copy because sorting consumes the list, while SetupStarChampion and a further
  // SetupView still need _given.
  States characters = _given;
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  if (characters.empty())
    for (const auto& [id, state] : inventory.BuildCharacterItemStateMap(inventory.ActiveDeck()))
      characters.push_back(state);

  EquipChampionView& view = TView();
  view.RemoveCards();
  // Must go together with RemoveCards, or lookups would return cards that are being destroyed.
  _characterCards.clear();
  struct Count {
    int32_t Shown = 0, Total = 0;
  };
  // There is no count for the locked section. Its champions go into the total of the section they
  // would otherwise be in: of ten ordinary champions with three locked, the unlocked heading says
  // 7/10. The three counted sections must therefore have the enum values 0 to 2.
  std::array<Count, 3> counts;
  const core::DateTime now = Now(_services);
  for (const CharacterItemState& character : SortSelectedAndStar(_services, std::move(characters))) {
    const assets::CharacterItemAsset& asset =
        _services->ItemAssets->GetCharacterItemAsset(character.ItemId());
    // A legendary champion goes to the legends even if marked as a special guest too.
    const Section section = asset.IsLegendary      ? Section::Legends
                            : asset.IsSpecialGuest ? Section::SpecialGuests
                                                   : Section::Unlocked;
    // A blocked champion in early access stays in its own section and counts as shown, though a
    // touch on it yields a toast. One in use is not locked either.
    const bool isLocked =
        character.AvailabilityStatus == Availability::Blocked && !IsEarlyAccess(character, now);
    Count& count = counts[size_t(section)];
    ++count.Total;
    count.Shown += !isLocked;
    SetupCard(view.AddCard(isLocked ? Section::Locked : section), character);
  }
  for (const Section section : {Section::Legends, Section::SpecialGuests, Section::Unlocked})
    view.SetupCount(section, counts[size_t(section)].Shown, counts[size_t(section)].Total);
  view.HideEmptySections();
  SetupStarChampion();
}

// Hides the button if the grid shows only given champions, because the player is then here for another
// reason.
void EquipChampionViewController::SetupStarChampion() {
  const metagame::TrophyRoadCache& road = *_services->Caches->TrophyRoadCache;
  ButtonChangeStarChampionView& button = TView().ButtonChangeStarChampion();
  button.GetObject().SetActive(_given.empty() && road.IsChangeStarChampionUnlocked());
  // Set up even while hidden, so the button's contents do not depend on its visibility.
  button.Setup(road.CurrentGrandTourSeason(), road.CanChangeStarChampion());
}

void EquipChampionViewController::OnChangeStarChampion() {
  // Checked again on touch, so the button can stay visible after the change has been used up and
  // give the reason instead.
  if (_services->Caches->TrophyRoadCache->CanChangeStarChampion()) return StarChampionChoiceOpened();
  ShowToast(_services, "tpc_you_already_changed");
}

void EquipChampionViewController::SetupCard(ItemCardView& card, const CharacterItemState& character) {
  const std::string& id = character.ItemId();
  const metagame::MetagameItemInfo& item = character.Config->MetagameInfo;
  card.GetObject().name = id;
  ItemCardInfo info = PlayerCard(_services, id);
  info.IsEquipped = character.Equipped();
  info.IsStarChampion = _services->Caches->CharacterTrophyCache->IsStar(id);
  // A champion without a trophy value is treated as having 0.
  info.IsGrandTour =
      _services->Caches->TrophyRoadCache->IsCharacterTrophiesOnGrandTour(info.Trophies.value_or(0));
  info.EarlyAccessEndDate = item.EarlyAccessUntil;
  if (character.AvailabilityStatus == Availability::Available) {
    card.Setup(ItemCardKind::Champion, std::move(info));
    // Capturing id copies the string, although it is a reference here. That is needed because the
    // champion's state belongs to a list that is gone once SetupView ends.
    card.SetupClickCallback([this, id] { OnChampionClicked(id); });
    SetCardBadges(card, id);
    _characterCards[id] = &card;
    return;
  }

  const core::DateTime now = Now(_services);
  // The first matching reason wins. A champion in use says so even during early access, and early
  // access comes before not being available. What is left is simply locked. All four messages
  // receive the unlock tour as their argument.
  const auto [kind, why] =
      character.AvailabilityStatus == Availability::InUse
          ? std::pair(ItemCardKind::InUseChampion, "overlay_character_already_in_use")
      : IsEarlyAccess(character, now)
          ? std::pair(ItemCardKind::EarlyAccessLockedChampion, "overlay_early_access_card_locked")
      : item.IsNotAvailable(now) ? std::pair(ItemCardKind::NotAvailableChampion, "overlay_card_not_available")
                                 : std::pair(ItemCardKind::LockedChampion, "overlay_card_locked");
  card.Setup(kind, std::move(info));
  card.SetupClickCallback(
      [services = _services, why, tour = item.UnlockTourNumber()] { ShowToast(services, why, {tour}); });
  // A champion in use can also be looked up by id, for example to scroll to its card, even though
  // it cannot be picked.
  if (character.AvailabilityStatus == Availability::InUse) _characterCards[id] = &card;
}

// The current champion's badge also stands for the other cards in the lineup.
void EquipChampionViewController::SetCardBadges(ItemCardView& card, const std::string& characterId) {
  using metagame::ItemType;
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  // The deck may hold the champion's other form, so its id is resolved to the primary one before
  // the comparison.
  const bool isEquipped = _services->Configs->ItemsConfig->ResolvePrimary(
                              inventory.ActiveDeck().CharacterItemId()) == characterId;
  // Champions are subtracted because they have cards of their own here: with five new cards, two
  // of them champions, the badge says 3.
  const int32_t newCards = inventory.GetNewCardsCount() - inventory.GetNewCardsCount(ItemType::CHARACTER),
                upgrades =
                    inventory.GetUpgradesAvailable() - inventory.GetUpgradesAvailable(ItemType::CHARACTER);
  // At most one mark is shown. New cards come first, then the champion's own upgrade, then
  // upgrades for other cards. The first and the last appear on the equipped champion alone.
  if (isEquipped && newCards > 0)
    card.CardActivateBadge(CardBadgeType::NewCard, std::to_string(newCards));
  else if (inventory.IsUpgradeAvailable(characterId))
    card.ShowUpgradeTag(true);
  else if (isEquipped && upgrades > 0)
    card.CardActivateBadge(CardBadgeType::Upgrade, std::to_string(upgrades));
}

void EquipChampionViewController::OnChampionClicked(const std::string& characterId) {
  // Returns before anything else, so a champion whose bundle is still missing stays marked as new
  // and no click is recorded.
  if (!_services->ItemAssets->IsCharacterBundleLoaded(characterId))
    return ShowToast(_services, "download_generic_description");
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  _services->Analytics->SendClickedEquipmentChampionTab(inventory.ActiveDeck().CharacterItemId(),
                                                        characterId);
  if (inventory.GetPlayerItemInfo(characterId)->IsNew) {
    // The request is not awaited; the card drops its mark immediately.
    CreateItemClient(_services)->MarkItemAsSeen(characterId).Forget();
    _characterCards.at(characterId)->UpdateNewState(false);
  }
  LineupOpened(characterId);
}

}  // namespace ui
