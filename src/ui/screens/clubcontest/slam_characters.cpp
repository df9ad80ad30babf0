/*
 * Draws the champions of a slam line-up in two ways: as a bar of four clickable places, and as a
 * large card with the stats of one champion. The static Create methods build the whole tree of
 * widgets once, and the Setup methods then only change texts, colours and visibility, so they can
 * be called again and again. The bar hands each SlamPlace to a child view, turns the children's
 * clicks into one event with the place's number, and raises a regular tick. Whoever listens to
 * that tick is expected to call Setup again, because the views don't count down the rest time
 * themselves.
 */
#include "ui/screens/clubcontest/slam_characters.h"

#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/lineup/deck_stats_view.h"
#include "ui/screens/lineup/deck_tabs.h"

namespace ui {

using theme::Tone;

// Where a portrait stands before the layout's adjustment. Create and AdjustImage must use the same
// point, or the portrait would jump at the first Setup.
constexpr core::Vector2 kPlaceInBar{0, -8}, kPlaceInDetails{0, 210};

ClubSlamCharacterBarCharacterView& ClubSlamCharacterBarCharacterView::Create(theme::Parent parent) {
  RectTransform& whole = RectTransform::Create("Character", &parent.transform);
  whole.SetSize(Size);
  whole.GetObject().Add<TouchArea>();
  auto& view = whole.GetObject().Add<ClubSlamCharacterBarCharacterView>();
  // Both halves cover the whole place and lie on top of each other. Setup shows exactly one of
  // them.
  const auto half = [&](const char* name) -> RectTransform& {
    RectTransform& made = RectTransform::Create(name, &whole);
    made.Fill();
    return made;
  };

  RectTransform& empty = half("Empty");
  view._empty = &empty.GetObject();
  theme::CreatePanel(empty, {},
                     Surface(theme::Night.WithAlpha(0.5f), 32).Border(4, theme::Rgb(0x6FA8FF, 0.7f)))
      .GetRect()
      .Fill();
  theme::Place(theme::CreateIcon(empty, "plus"), {0, 12}, {92, 92}).color = theme::Pale;
  theme::Place(CreateLocalizedText(empty, "club_slam_add", theme::Strong(theme::Pale, 40).Capitals()),
               {0, -112}, {220, 56});

  RectTransform& filled = half("Filled");
  view._filled = &filled.GetObject();
  view._card = &theme::CreatePanel(filled, {}, {});
  view._card->GetRect().Fill();
  view._card->takesTouches = false;
  Image& stage =
      theme::Place(theme::CreateStage(filled, {}, Surface(core::Color::Clear, 24)), {0, 44}, {210, 236});
  view._portrait = &theme::Place(theme::CreateIcon(stage, ""), kPlaceInBar, {236, 236});
  view._plate = &theme::CreatePanel(filled, {}, {});
  view._plate->takesTouches = false;
  // The plate is 96 high. The caption takes the upper 34 (96 - 58 - 4) and the number the lower 60
  // (96 - 2 - 34), while the resting text gets the full height because it replaces both.
  theme::Pin(*view._plate, {0.5f, 0}, {0, 60}, {227, 96});
  view._caption =
      &CreateLocalizedText(*view._plate, "club_slam_level", theme::Strong(theme::Pale, 26).Capitals());
  view._caption->GetRect().Fill(10, 58, 10, 4);
  view._level = &theme::CreateText(*view._plate, "", theme::Strong(core::Color::White, 46));
  view._level->GetRect().Fill(10, 2, 10, 34);
  view._resting =
      &CreateLocalizedText(*view._plate, "club_slam_cooldown", theme::Strong(theme::Pale, 38).Capitals());
  view._resting->GetObject().name = "Resting";
  view._resting->GetRect().Fill(10, 0, 10, 0);
  view._tag = &theme::CreatePill(filled, "", Tone::Green);
  theme::Pin(*view._tag, {0.5f, 1}, {0, -3}, {168, 52});
  theme::Dress(theme::CaptionOf(*view._tag), theme::Caption(Tone::Green, 30).Capitals());
  Localizer::ApplyLocalization(&theme::CaptionOf(*view._tag), "club_slam_active");
  whole.GetObject().SetActive(false);
  return view;
}

void ClubSlamCharacterBarCharacterView::Setup(const SlamPlace& place) {
  GetObject().SetActive(true);
  // The picture alone decides whether a place is empty. Level, colours and flags of a place
  // without a picture are ignored.
  const bool isEmpty = !place.Picture;
  _empty->SetActive(isEmpty);
  _filled->SetActive(!isEmpty);
  // The filled half keeps its old contents while hidden. That does no harm, as the next champion
  // put here overwrites them below.
  if (isEmpty) return;
  _card->surface =
      Surface(place.Fill, 32).Border(place.IsActive ? 10 : 6, place.Border).Shadow(0, 10, theme::Shade);
  _portrait->sprite = place.Picture;
  _portrait->color = core::Color::White.WithAlpha(place.Opacity);
  const assets::CharacterBarLayoutDetails& layout = place.Layout.CharacterBar;
  // The adjustment starts from kPlaceInBar on each call, not from where the portrait stands now,
  // so the last champion's offset is not the base for the next.
  CharacterDetailsAdjustment{.xPosition = layout.XPosition, .flipped = layout.FlipImageHorizontal}
      .AdjustImage(*_portrait, kPlaceInBar);
  // The layout's gradient is used only if it has colours and the champion is rested. A resting
  // champion gets the dark plate even if a gradient is set.
  const bool hasOwnColours = !layout.NormalPowerGradient.Colors().empty() && !place.IsResting;
  _plate->surface =
      Surface(hasOwnColours ? Fill::Of(layout.NormalPowerGradient) : Fill(theme::Night.WithAlpha(0.75f)), 22);
  _level->SetText(std::to_string(place.Level));
  // The level and the resting text share the plate, so one must be hidden whenever the other
  // shows.
  for (const auto& text : {_caption, _level}) text->GetObject().SetActive(!place.IsResting);
  _resting->GetObject().SetActive(place.IsResting);
  _tag->GetObject().SetActive(place.IsActive);
}

ClubSlamCharacterBarView& ClubSlamCharacterBarView::Create(theme::Parent parent) {
  RectTransform& bar = RectTransform::Create("ClubSlamCharacterBarView", &parent.transform);
  bar.SetSize(Size);
  auto& view = bar.GetObject().Add<ClubSlamCharacterBarView>();
  RectTransform& row = RectTransform::Create("Characters", &bar);
  row.Fill();
  row.GetObject().Add<Row>(StackStyle{.spacing = 24});
  // Four places of 243 with three gaps of 24 take 1044 of the bar's 1045. Another place, or wider
  // ones, would need a larger Size.
  constexpr int32_t places = 4;
  for (int32_t i = 0; i < places; ++i) {
    auto& character = ClubSlamCharacterBarCharacterView::Create(row);
    character.GetObject().name = "Character" + std::to_string(i);
    // The number is captured by value, as the loop's variable is gone when a click arrives. The
    // character owns the connection, and the view captured by reference is the bar above it.
    character.Own(character.Clicked.Add([&view, i] { view.CharacterClicked(i); }));
    view._characters.emplace_back(&character);
  }
  view._timeLeft = &theme::CreatePill(bar, "", Tone::Orange);
  // The pill's centre is 64 above the bar's top edge, so the pill covers 32 to 96 above it. This
  // lies outside Size, and a parent has to leave room for it.
  theme::Pin(*view._timeLeft, {0.5f, 1}, {0, 64}, {420, 64});
  return view;
}

void ClubSlamCharacterBarView::Setup(std::span<const SlamPlace> places, int64_t secondsOfRest) {
  // Places beyond the end of the span get a default SlamPlace, whose null picture shows the empty
  // half. With two places given, 0 and 1 show champions and 2 and 3 the plus sign. Entries after
  // the fourth are not shown.
  for (size_t i = 0; i < _characters.size(); ++i)
    _characters[i]->Setup(i < places.size() ? places[i] : SlamPlace());
  _timeLeft->GetObject().SetActive(secondsOfRest > 0);
  if (secondsOfRest > 0)
    Localizer::ApplyLocalization(&theme::CaptionOf(*_timeLeft), "club_slam_rested_in",
                                 {MetagameUtil::PrettyStringFromSeconds(secondsOfRest)});
}

void ClubSlamCharacterBarView::ToggleClicks(bool enabled) {
  for (const auto& character : _characters) character->SetInteractable(enabled);
}

void ClubSlamCharacterBarView::Update() {
  // Update runs each frame, and the limiter thins this out. Setup doesn't raise Ticked, so a
  // listener may call it from here without starting a loop.
  if (_ticks.ShouldUpdate()) Ticked();
}

CharacterDetailsView& CharacterDetailsView::Create(theme::Parent parent) {
  RectTransform& whole = RectTransform::Create("CharacterDetailsView", &parent.transform);
  whole.SetSize(Size);
  auto& view = whole.GetObject().Add<CharacterDetailsView>();
  // The stats stand at the left edge, outside the card. The card begins after their width and a
  // gap, and takes the rest.
  constexpr float left = DeckStatsView::Size.x + theme::Gap;
  view._card = &theme::CreatePanel(whole, {}, {});
  view._card->GetRect().Fill(left, 0, 0, 0);
  RectTransform& stage = RectTransform::Create("Stage", &view._card->GetTransform());
  stage.Fill(8, 8, 8, 8);
  view._portrait = &theme::Pin(theme::CreateIcon(stage, ""), {0.5f, 0}, kPlaceInDetails, {420, 420});
  view._name = &theme::CreateText(*view._card, "", theme::Title(64).At(Align::Left));
  // Anchored to both upper corners, the name stretches with the card. The offsets make a strip 88
  // high (104 - 16) that starts 32 from the left and ends 370 before the right edge.
  view._name->GetRect().SetAnchors({0, 1}, {1, 1});
  view._name->GetRect().SetOffsets({32, -104}, {-370, -16});  // beside the switch between two forms
  view._power = &theme::Pin(DeckPowerButton::Create(*view._card), {0, 0}, {174, 72}, DeckPowerButton::Size);
  // The button serves only to display the power here.
  view._power->SetInteractable(false);
  view._move = &theme::CreateLabel(*view._card, "bolt", "", theme::Chip);
  view._move->GetObject().name = "Move";
  theme::Pin(*view._move, {1, 0}, {-122, 66}, {196, 68});
  view._rest = &theme::CreatePill(*view._card, "", Tone::Orange);
  view._rest->GetObject().name = "Rest";
  theme::Pin(*view._rest, {0.5f, 1}, {0, -142}, {460, 64});
  view._stats = &theme::Pin(DeckStatsView::Create(whole), {0, 0.5f}, {DeckStatsView::Size.x / 2, 0},
                            DeckStatsView::Size);
  return view;
}

// Unlike a place in the bar, the card has no empty look, so this is for a place that has a
// champion.
void CharacterDetailsView::Setup(const SlamCharacter& character) {
  _card->surface = Surface(character.Place.Fill, 32).Border(6).Shadow(14, 10);
  _portrait->sprite = character.Place.Picture;
  _portrait->color = core::Color::White.WithAlpha(character.Place.Opacity);
  character.Place.Layout.CharacterDetailsAdjustment.AdjustImage(*_portrait, kPlaceInDetails);
  Localizer::ApplyLocalization(_name.Get(), character.Place.Name);
  _power->SetPower(character.Power);
  // Without a move the label is hidden and keeps its old text. The value is read only after the
  // check, as the optional may be empty.
  _move->GetObject().SetActive(character.MoveLevel.has_value());
  if (character.MoveLevel)
    Localizer::ApplyLocalization(&theme::CaptionOf(*_move), "level_small_label", {*character.MoveLevel});
  _rest->GetObject().SetActive(character.RestSecondsLeft > 0);
  if (character.RestSecondsLeft > 0)
    Localizer::ApplyLocalization(&theme::CaptionOf(*_rest), "club_slam_rested_in",
                                 {MetagameUtil::PrettyStringFromSeconds(character.RestSecondsLeft)});
  _stats->SetupAttributes(character.Attributes, character.SlowdownFactor);
}

}  // namespace ui
