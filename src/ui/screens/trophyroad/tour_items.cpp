/*
 * Lists what a tour brings as tiles, in two layouts that share their data. Items, Features and
 * Prizes each turn one source (configuration, feature markers or reward markers) into Entry
 * values, and BuildCompact or BuildExpanded turns those into widgets. Create only stores the
 * inputs; nothing is listed until SetExpanded is called, which builds the wanted layout at its
 * first use, keeps it and switches between the two. Owned and locked signs therefore show the
 * state at the moment when a layout was built.
 */
#include "ui/screens/trophyroad/tour_items.h"

#include "assets/factories/item_assets_factory.h"
#include "assets/factories/sprite_promise_image_wrapper.h"
#include "assets/factories/trophy_road_assets.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/card_widgets.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/cards/widget_factory.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using core::Color;
using core::Vector2;

// One item or feature.
struct TrophyRoadTourItemsAndFeatureView::Entry {
  // A tile shows Feature if it is set and Item otherwise, so features leave Item empty and the
  // other entries leave Feature empty.
  assets::SpritePromise Item;
  std::shared_ptr<Sprite> Feature;
  LocalizedString Name, Description;
  std::optional<metagame::ItemRarity> Rarity;  // only set for gear
  ItemAttributes Abilities;
  Fill Ground;
  bool IsOwned = false, IsLocked = false;
};

namespace {

// Holds the wrapper that puts a promised sprite into an image. As a behaviour on the image's own
// object, it keeps the wrapper for as long as that object needs it. The object must already have
// an Image when Show is called.
class PromisedPicture : public core::Behaviour {
 public:
  void Show(assets::SpritePromise sprite) {
    _sprite.emplace(*GetObject().Get<Image>());
    _sprite->SetSprite(std::move(sprite));
  }

 private:
  std::optional<assets::SpritePromiseImageWrapper> _sprite;
};

}  // namespace

TrophyRoadTourItemsAndFeatureView& TrophyRoadTourItemsAndFeatureView::Create(core::Transform& bar,
                                                                             const Services& services,
                                                                             const TrophyRoadTour& tour,
                                                                             bool isLocked) {
  RectTransform& rect = RectTransform::Create("ItemsAndFeatures", &bar);
  rect.GetObject().Add<RectMask>();
  auto& scroll = rect.GetObject().Add<ScrollView>();
  auto& view = rect.GetObject().Add<TrophyRoadTourItemsAndFeatureView>();
  view._services = services;
  view._tourId = tour.TourId;
  // Other tours keep _prizes empty, so Prizes returns nothing for them.
  if (tour.IsGrandTour) view._prizes = tour.OrderedMarkers;
  view._isLocked = isLocked;
  view._tourFeaturesAndItemsScroll = &scroll;
  return view;
}

auto TrophyRoadTourItemsAndFeatureView::Items() const -> std::vector<Entry> {
  std::vector<Entry> entries;
  const auto& tours = _services->Configs->ItemsConfig->GetItemsPerTour();
  const auto items = tours.find(_tourId);
  if (items == tours.end()) return entries;
  const assets::ItemAssetsFactory& assets = *_services->ItemAssets;
  const auto& inventory = _services->Caches->PlayerInventoryCache->Inventory();
  for (const metagame::ItemConfig* item : items->second) {
    if (item->IsString() || _services->Configs->ItemsConfig->IsSecondary(item->Id)) continue;
    // Null for gear, and the choices below depend on it: champions get a play style and no Rarity,
    // while gear gets its Rarity and attributes.
    const auto* character = item->IsCharacter() ? &assets.GetCharacterItemAsset(item->Id) : nullptr;
    // An item the player owns is not marked as locked, even in a locked tour.
    const bool isOwned = inventory.contains(item->Id);
    entries.push_back(
        {.Item = character ? assets.GetCharacterSpritePromise(item->Id) : assets.GetItemSprite(item->Id),
         .Name = assets.GetItemName(item->Id),
         .Description = character ? Localizer::Localize(character->CharacterPlayStyleKey) : LocalizedString(),
         .Rarity = character ? std::nullopt : std::optional(item->MetagameInfo.Rarity),
         .Abilities = character ? ItemAttributes()
                                : _services->ItemAttributeFactory->GetItemRelevantAttributes(*item, 0),
         .Ground =
             character && character->IsLegendary ? LegendFill : RarityTone(item->MetagameInfo.Rarity).Fill(),
         .IsOwned = isOwned,
         .IsLocked = _isLocked && !isOwned});
  }
  return entries;
}

auto TrophyRoadTourItemsAndFeatureView::Features() const -> std::vector<Entry> {
  std::vector<Entry> entries;
  const assets::TrophyRoadAssetsFactory art(_services->AssetBundleLibrary);
  const auto images = art.GetFeatureImages();
  // Without the feature images the list stays empty; further down, a marker whose icon has no
  // image is skipped.
  if (!images) return entries;
  for (const auto& marker : _services->Caches->TrophyRoadCache->GetFeatureMarkers(_tourId))
    if (const auto image = images->Images.find(marker->Icon); image != images->Images.end())
      entries.push_back({.Feature = Sprites::Find(image->second),
                         .Name = Localizer::Localize(marker->Text),
                         .Ground = theme::Night.WithAlpha(0.6f),
                         .IsLocked = _isLocked});
  return entries;
}

// Makes one entry for each reward of a marker, so a marker with two rewards yields two tiles.
// Owned and locked come from the marker's state here, not from _isLocked, and a marker that is
// neither claimed nor locked shows neither sign.
auto TrophyRoadTourItemsAndFeatureView::Prizes() const -> std::vector<Entry> {
  std::vector<Entry> entries;
  for (const auto& marker : _prizes)
    for (const auto& [id, quantity] : marker->Reward.GetRewardAndMaxAmountValuePairs()) {
      const RewardCardInfo prize = _services->WidgetFactory->GetRewardCardInfo(id, quantity);
      const bool isOwned = marker->State == metagame::TrophyRoadMarkerState::Claimed;
      entries.push_back({.Item = prize.Sprite,
                         .Name = prize.Label,
                         .Ground = prize.Background,
                         .IsOwned = isOwned,
                         .IsLocked = marker->State == metagame::TrophyRoadMarkerState::Locked});
    }
  return entries;
}

// Tiles

namespace {

// A template because Entry is a private type of the view, which a free function can't name; the
// type is deduced from the argument instead.
template <class Entry>
Image& CreateTile(core::Transform& parent, const Entry& entry, Vector2 size) {
  Image& tile = theme::CreatePanel(parent, size, Surface(entry.Ground, 22));
  tile.takesTouches = false;
  Image& picture = theme::CreateIcon(tile, "", size.x - 16);
  picture.takesTouches = false;
  if (entry.Feature)
    picture.sprite = entry.Feature;
  else
    picture.GetObject().template Add<PromisedPicture>().Show(entry.Item);
  if (entry.IsOwned) {
    Image& owned = theme::Pin(theme::CreatePanel(tile, {}, theme::PillSurface(theme::Tone::Green)), {1, 1},
                              {-14, -14}, {38, 38});
    theme::CreateIcon(owned, "check", 28);
  }
  if (entry.IsLocked) {
    // Dims the picture alone; the lock is a separate icon on the tile and keeps its full strength.
    picture.color.a = 0.7f;
    theme::Pin(theme::CreateIcon(tile, "lock"), {1, 0}, {-20, 22}, {38, 38});
  }
  return tile;
}

// Shows a piece of gear's attributes, beside its rarity.
void AddAbilities(theme::Parent parent, metagame::ItemRarity rarity, const ItemAttributes& abilities) {
  RectTransform& foot = RectTransform::Create("Abilities", &parent.transform);
  // Stretches from 132, right of the tile, to 12 before the row's right edge. It is 60 - 12 = 48
  // high, enough for the icons of 46.
  foot.SetAnchors({0, 0}, {1, 0});
  foot.SetOffsets({132, 12}, {-12, 60});
  foot.GetObject().Add<Row>(StackStyle{.spacing = 8, .align = 0});
  const theme::Tone& tone = RarityTone(rarity);
  Image& name = theme::CreatePanel(foot, {148, 44}, theme::PillSurface(tone));
  name.takesTouches = false;
  Text& words = theme::CreateText(name, "", theme::Caption(tone, 28));
  words.GetRect().Fill(10, 0, 10, 0);
  Localizer::ApplyLocalization(&words, metagame::MetagameItemRarityExtensions::GetNameKey(rarity));
  for (const ItemAttributeData& ability : abilities) ShowAttribute(CreateAttributeIcon(foot, 46), ability);
}

// Makes the scroll content for either layout. The column hangs from the top edge with its pivot
// there, so it grows downwards when its height is fitted to the entries; the height of 100 is only
// a start value.
RectTransform& CreateColumn(core::Transform& parent, float spacing, Padding padding) {
  RectTransform& column = RectTransform::Create("Entries", &parent);
  column.SetAnchors({0, 1}, {1, 1});
  column.SetPivot({0.5f, 1});
  column.SetOffsets({0, -100}, {0, 0});
  column.GetObject().Add<Column>(StackStyle{.spacing = spacing, .padding = padding, .stretch = true});
  column.FitContent(false, true);
  return column;
}

}  // namespace

RectTransform& TrophyRoadTourItemsAndFeatureView::BuildCompact() const {
  RectTransform& column = CreateColumn(GetTransform(), 22, {18, 0, 18, 20});
  const auto addGrid = [&](const std::vector<Entry>& entries, Vector2 size) {
    // An empty grid would still be a child of the column and cost another spacing of 22.
    if (entries.empty()) return;
    RectTransform& grid = RectTransform::Create("Grid", &column);
    grid.GetObject().Add<Grid>(GridStyle{.columns = 2, .cell = size, .spacing = {8, 8}, .align = 0});
    for (const Entry& entry : entries) CreateTile(grid, entry, size);
  };
  addGrid(Items(), {104, 112});
  addGrid(Features(), {104, 104});
  addGrid(Prizes(), {104, 112});
  return column;
}

RectTransform& TrophyRoadTourItemsAndFeatureView::BuildExpanded() const {
  RectTransform& column = CreateColumn(GetTransform(), 12, {18, 60, 18, 0});
  const auto addRows = [&](const std::vector<Entry>& entries) {
    for (const Entry& entry : entries) {
      Image& row = theme::CreatePanel(column, {460, 132}, theme::DarkRow);
      row.takesTouches = true;
      theme::Pin(CreateTile(row.GetTransform(), entry, {104, 112}), {0, 0.5f}, {64, 0}, {104, 112});
      // Decides whether the name shares the row's height of 132. Alone it gets 132 - 10 - 10 =
      // 112; otherwise it gets 132 - 54 - 10 = 68, and a description gets 132 - 12 - 80 = 40 below
      // it.
      const bool hasMore = !entry.Description.Text.empty() || entry.Rarity;
      const auto write = [&](const LocalizedString& text, theme::Lettering lettering, float bottom,
                             float top) {
        Text& words = theme::CreateText(row, "", lettering.At(Align::Left).Wrapped());
        words.GetRect().Fill(132, bottom, 16, top);
        Localizer::ApplyLocalization(&words, text);
      };
      write(entry.Name, theme::Strong(Color::White, 36), hasMore ? 54 : 10, 10);
      if (entry.Rarity)
        AddAbilities(row, *entry.Rarity, entry.Abilities);
      else if (hasMore)
        write(entry.Description, theme::Plain(theme::Pale, 30), 12, 80);
    }
  };
  addRows(Items());
  addRows(Features());
  addRows(Prizes());
  return column;
}

void TrophyRoadTourItemsAndFeatureView::SetExpanded(bool expanded) {
  // A reference to the member, so that the list built below is stored and the next call finds it.
  core::Ref<RectTransform>& list = expanded ? _expanded : _compact;
  if (!list) list = expanded ? &BuildExpanded() : &BuildCompact();
  // Has to run after the build, so that the new list is among those switched. A layout that was
  // not built yet is null and skipped.
  for (const auto& other : {_compact, _expanded})
    if (other) other->GetObject().SetActive(other == list);
  _tourFeaturesAndItemsScroll->SetContent(*list);
  _tourFeaturesAndItemsScroll->SetPosition({});
  // The compact layout can't be scrolled, so the reset above matters: without it, the view could
  // stay at the place reached while expanded.
  _tourFeaturesAndItemsScroll->SetEnabled(expanded);
}

}  // namespace ui
