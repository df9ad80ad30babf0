/*
 * Shows a lineup's attributes as a column of rows, and a champion's panel that contains such a
 * column. DeckStatsList filters the attributes, gets enough rows from its pool and fills them by
 * index. CharacterLineupDetailsView builds its layout once in Create. Setup then fills in the
 * champion and the power, while the attributes arrive separately through SetupAttributes, in
 * either order.
 */
#include "ui/cards/deck_stats_views.h"

#include "assets/factories/item_assets.h"
#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "ui/cards/card_widgets.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using Ground = UpgradeableAttributeView::Ground;

namespace {

// Returns a filtered copy in the original order. The number of rows must come from this copy, not
// from the full list.
ItemAttributes RelevantOf(const ItemAttributes& attributes) {
  ItemAttributes relevant;
  std::ranges::copy_if(attributes, std::back_inserter(relevant), &ItemAttributeData::IsRelevantToDisplay);
  return relevant;
}

}  // namespace

DeckStatsList& DeckStatsList::Create(theme::Parent parent, Ground ground) {
  RectTransform& rect = RectTransform::Create("stats", &parent.transform);
  rect.GetObject().Add<Column>(StackStyle{.spacing = 8, .stretch = true});
  rect.FitContent(false, true);
  auto& list = rect.GetObject().Add<DeckStatsList>();
  // Kept for later, because rows are created when attributes first need them.
  list._ground = ground;
  return list;
}

// The pool grows but never shrinks. After five attributes, a call with three hides rows 3 and 4
// and keeps them for reuse, so the returned vector can be longer than `count`. A row gets its
// tooltip when it is created, which is why the holder must be set beforehand.
std::vector<core::Ref<UpgradeableAttributeView>>& DeckStatsList::Rows(size_t count) {
  while (_statsList.size() < count) {
    _statsList.push_back(&UpgradeableAttributeView::Create(*this, _ground));
    if (_tooltipHolder) _statsList.back()->SetupTooltip(*_tooltipHolder);
  }
  for (size_t i = 0; i < _statsList.size(); ++i) _statsList[i]->GetObject().SetActive(i < count);
  return _statsList;
}

void DeckStatsList::SetupAttributes(const ItemAttributes& attributes, float slowdownFactor) {
  const ItemAttributes shown = RelevantOf(attributes);
  const auto& rows = Rows(shown.size());
  for (size_t i = 0; i < shown.size(); ++i)
    rows[i]->SetupAttribute(shown[i], {.Current = LineupNumber(shown[i], slowdownFactor)});
}

CharacterLineupDetailsView& CharacterLineupDetailsView::Create(theme::Parent parent) {
  Image& panel = theme::CreatePanel(parent, {1000, 1070}, theme::CardSurface(theme::Tone::Common));
  panel.GetObject().name = "CharacterLineupDetailsView";
  auto& view = panel.GetObject().Add<CharacterLineupDetailsView>();
  view._panel = &panel;
  theme::Pin(theme::CreateIcon(panel, "glow"), {0.25f, 0.5f}, {0, 20}, {560, 560});
  // The champion stands in the middle of the panel's left half, at x 250 of 1000. The glow is
  // created earlier and so lies behind; the power pill is created later and so lies in front.
  RectTransform& place = RectTransform::Create("Character", &panel.GetTransform());
  place.SetAnchors({0.25f, 0.5f}, {0.25f, 0.5f});
  place.SetOffset({0, 20});
  view._character = &theme::CreateIcon(place, "", 420);
  view._title = &theme::Pin(theme::CreateText(panel, "", theme::Title(72)), {0.5f, 1}, {0, -80}, {900, 90});
  view._power =
      &theme::Pin(theme::CreatePill(panel, ""), {0.25f, 0.5f}, {0, -210}, {380, 96});  // covers the feet
  theme::Dress(theme::CaptionOf(*view._power), theme::Number(52));
  view._signatureMove =
      &theme::Pin(SignatureMoveIconView::Create(panel), {0, 1}, {110, -180}, SignatureMoveIconView::Size);
  view._stats = &DeckStatsList::Create(panel, Ground::Light);
  RectTransform& stats = theme::RectOf(*view._stats);
  // The list takes the right half, from 140 below the panel's top and with 24 free at the right:
  // 500 - 24 = 476 wide. With the pivot at the top, its upper edge stays in place when the height
  // is fitted to the rows.
  stats.SetAnchors({0.5f, 1}, {1, 1});
  stats.SetPivot({0.5f, 1});
  stats.SetOffsets({0, -1040}, {-24, -140});
  // No row exists yet at this point, so all rows created later get the tooltip.
  view._stats->SetupTooltips(panel.GetTransform());
  return view;
}

void CharacterLineupDetailsView::Setup(const assets::CharacterItemAsset& character, int32_t deckPower,
                                       std::optional<int32_t> signatureMoveLevel) {
  _signatureMove->ShowSignatureMove(signatureMoveLevel);
  // Legendary champions share one fill, while others use their own gradient. The power pill below
  // takes the champion's gradient at 0.75 in both cases.
  _panel->surface.fill = character.IsLegendary ? LegendFill : Fill::Of(character.Color);
  _character->sprite = Sprites::Find(character.CharacterCardSpriteAssetName);
  character.DeckRecommendationData.AdjustImage(*_character);
  Localizer::ApplyLocalization(_title.Get(), character.ItemNameKey);
  _power->surface.fill = character.Color.Evaluate(0.75f);
  theme::CaptionOf(*_power).SetText(core::FormatNumber(deckPower, "N0"));
}

}  // namespace ui
