/*
 * Builds a champion's card as a tree of widgets and fills it with that champion's data. Create
 * makes the tree once and keeps references to the parts that change; Setup then writes a
 * CharacterDeckInfo into them and can be called again with other data. Setup sets optional parts
 * both ways, shown or hidden, so nothing stays from the data before. Taps leave the card as events
 * for its owner to handle, while holding the max stats button is dealt with here, by ShowMaxStats.
 */
#include "ui/screens/lineup/character_deck_card.h"

#include "engine/core/format.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/cards/attribute_views.h"
#include "ui/kit/grayscale.h"
#include "ui/kit/hold_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/champion_card.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/lineup/deck_tabs.h"

namespace ui {

using core::Color;
using theme::ButtonStyle;

// The order of the calls matters. BuildPortrait needs _portrait, the column holds its parts in the
// order they are created, and BuildLocked comes last so that its panel is added to the card after
// the content it covers.
CharacterDeckCardView& CharacterDeckCardView::Create(theme::Parent place) {
  RectTransform& whole = RectTransform::Create("CharacterDeckCardView", &place.transform);
  whole.Fill();
  auto& view = whole.GetObject().Add<CharacterDeckCardView>();
  view._group = &whole.GetObject().Add<Group>();
  const ChampionCard page = ChampionCard::Create(whole);
  view._portrait = &page.Portrait;
  view._character = &page.Character;
  view.BuildPortrait();

  RectTransform& rest = RectTransform::Create("Rest", &page.Card.GetTransform());
  rest.GetObject().Add<Column>(StackStyle{.spacing = 22, .padding = Padding::Sides(36, 0), .stretch = true});
  view.BuildFacts(rest);
  // Called once by hand because the event below reports later changes, not the current size. It
  // must follow BuildFacts, which creates the _description it switches.
  view.FitToScreen();
  Canvas::ScreenChanged.Add<&CharacterDeckCardView::FitToScreen>(&view);
  RectTransform& attributes = RectTransform::Create("Attributes", &rest);
  // Six attributes in two columns make three lines, 3 * 124 + 2 * 10 = 392 high. The rows are made
  // once and reused: SetupAttributes hides those without an attribute, and a seventh attribute
  // would get no row.
  attributes.GetObject().Add<Grid>(GridStyle{.columns = 2, .cell = {0, 124}, .spacing = {10, 10}});
  for (int i = 0; i < 6; ++i) {
    auto& row = UpgradeableAttributeView::Create(attributes, UpgradeableAttributeView::Ground::Light);
    row.MakeNarrow();
    row.SetupTooltip(view.GetTransform());
    view._attributes.push_back(&row);
  }
  view.BuildProgress(rest);

  view._buttons = &UpgradeButtons::Create(rest, page.Card, {0, 390});
  theme::RectOf(view._buttons->Upgrade()).SetHints({.flexible = {1, -1}});
  view._selectButton = &CreateTextButton(rest, "Select", "champion_menu_select");
  view._selectButton->Clicked.Add<&CharacterDeckCardView::SelectClicked>(&view);
  // Setup makes these two groups inert when the card is closed. The locked panel hangs on the card
  // itself, outside the content column, so its own button can still report LockedClicked.
  view._controls = {&page.Portrait.GetObject().Add<Group>(), &rest.GetObject().Add<Group>()};
  view.BuildLocked(page.Card);
  return view;
}

// Works on the group at the card's root, not on the two in _controls that Setup switches, so
// neither setting overwrites the other.
void CharacterDeckCardView::SetTakesTouches(bool takes) { _group->takesTouches = takes; }

// Covers the whole card. The text is on the portrait.
void CharacterDeckCardView::BuildLocked(theme::Parent card) {
  _locked = &theme::CreatePanel(card, {}, Surface(theme::Navy.WithAlpha(0.62f), 46));
  _locked->GetObject().name = "Locked";
  // Keeps the panel out of the card's layout; otherwise it would be placed like another part of
  // the content rather than laid over it by the Fill below.
  _locked->GetRect().SetHints({.ignored = true});
  _locked->GetRect().Fill(8, 8, 8, 8);
  theme::Pin(theme::CreateIcon(*_locked, "lock"), {0.5f, 1}, {0, -230}, {170, 170});
  Text& why = theme::CreateText(*_locked, "", theme::Title(84));
  why.GetRect().SetAnchors({0, 1}, {1, 1});
  why.GetRect().SetOffsets({40, -440}, {-40, -330});
  auto& button = _locked->GetObject().Add<AnimatedButton>();
  // The button is as large as the card, so it keeps its size when pressed. The play style strip
  // does the same.
  button.ScaleFactor = 1;
  button.Clicked.Add<&CharacterDeckCardView::LockedClicked>(this);
}

void CharacterDeckCardView::BuildPortrait() {
  Image& level = theme::CreatePanel(*_portrait, {}, theme::LevelPlate);
  level.GetObject().name = "Level";
  theme::Pin(level, {0, 1}, {90, -74}, {132, 100});
  _level = &theme::CreateText(level, "", theme::Strong(Color::White, 48));
  _level->GetRect().Fill(8, 0, 8, 0);
  Image& trophies = theme::CreatePanel(*_portrait, {}, Surface(theme::Night.WithAlpha(0.7f), 28));
  trophies.GetObject().name = "Trophies";
  // Offsets are to the centre: 143 - 238 / 2 leaves 24 to the right edge, and the plate reaches
  // from 24 to 100 below the top. The plate for the most trophies starts at 134 - 52 / 2 = 108,
  // which leaves a gap of 8.
  theme::Pin(trophies, {1, 1}, {-143, -62}, {238, 76});
  trophies.touchMargin = 10;
  trophies.GetObject().Add<AnimatedButton>().Clicked.Add<&CharacterDeckCardView::TrophiesClicked>(this);
  _trophies = &theme::CreateText(trophies, "", theme::Strong(Color::White, 46));
  _trophies->GetRect().Fill(16, 0, 16, 0);
  Image& most = theme::CreatePanel(*_portrait, {}, Surface(theme::Night.WithAlpha(0.5f), 22));
  most.takesTouches = false;
  theme::Pin(most, {1, 1}, {-143, -134}, {238, 52});
  _mostTrophies = &theme::CreateText(most, "", theme::Plain(theme::PaleGold, 32));
  _mostTrophies->GetRect().Fill(16, 0, 16, 0);
  Image& move = theme::CreateLabel(*_portrait, "bolt", "", Surface(theme::Night.WithAlpha(0.7f), 28));
  move.GetObject().name = "Move";
  move.takesTouches = true;
  theme::Pin(move, {0, 1}, {276, -74}, {208, 100});
  _moveButton = &move.GetObject().Add<AnimatedButton>();
  _moveButton->Clicked.Add<&CharacterDeckCardView::MoveClicked>(this);
  _formToggle = &theme::Pin(FormToggleView::Create(*_portrait), {0, 1}, {194, -184}, FormToggleView::Size);

  Image& strip = theme::CreatePanel(*_portrait, {}, Surface(theme::Night.WithAlpha(0.62f)));
  strip.GetObject().name = "PlayStyle";
  strip.GetRect().SetAnchors({0, 0}, {1, 0});
  strip.GetRect().SetOffsets({0, 0}, {0, 160});
  auto& explaining = strip.GetObject().Add<AnimatedButton>();
  explaining.ScaleFactor = 1;
  explaining.Clicked.Add<&CharacterDeckCardView::PlayStyleClicked>(this);
  _name = &theme::CreateText(strip, "", theme::Title(84).At(Align::Left));
  // The 170 on the right keeps the text clear of the bio button, which reaches 92 + 112 / 2 = 148
  // from that edge. Change the two together, here and for the play style.
  _name->GetRect().Fill(40, 58, 170, 4);
  _playStyle = &theme::CreateText(strip, "", theme::Strong(theme::PaleGold, 42).At(Align::Left));
  _playStyle->GetRect().Fill(40, 10, 170, 100);
  _bioButton = &theme::CreateIconButton<AnimatedButton>(strip, "info");
  _bioButton->GetObject().name = "Bio";
  theme::Pin(*_bioButton, {1, 0.5f}, {-92, 4}, {112, 100});
  _bioButton->Clicked.Add<&CharacterDeckCardView::BioClicked>(this);
}

void CharacterDeckCardView::BuildFacts(theme::Parent card) {
  RectTransform& row = RectTransform::Create("Facts", &card.transform);
  row.GetObject().Add<Row>(StackStyle{.spacing = 8});
  for (core::Ref<Text>& fact : _facts) {
    Image& plate = theme::CreatePanel(row, {199, 72}, Surface(theme::Ink.WithAlpha(0.1f), 22));
    plate.takesTouches = false;
    // Lets the plates share the row's width evenly instead of staying at 199.
    plate.GetRect().SetHints({.flexible = {1, -1}});
    fact = &theme::CreateText(plate, "", theme::Strong(theme::Ink, 34));
    fact->GetRect().Fill(10, 0, 10, 0);
  }
  _description = &theme::CreateText(card, "", theme::Plain(theme::SoftInk, 36).Wrapped().At(Align::Left));
  _starMessage = &theme::CreateText(card, "", theme::Strong(theme::Ink, 36).Wrapped().At(Align::Left));
}

// On low screens, the champion needs the description's room.
void CharacterDeckCardView::FitToScreen() {
  constexpr float low = 2100;
  // A height of exactly 2100 still shows the description. Setup writes its text even while it is
  // hidden, so it is up to date if a screen change brings it back.
  _description->GetObject().SetActive(Canvas::ScreenSize().y >= low);
}

void CharacterDeckCardView::BuildProgress(theme::Parent card) {
  RectTransform& row = RectTransform::Create("Copies", &card.transform);
  row.GetObject().Add<Row>(StackStyle{.spacing = 16});
  Bar& bar = theme::CreateProgressBar(row);
  bar.track = theme::BarTrack().Round(16);
  bar.GetRect().SetSize({560, 76});
  bar.GetRect().SetHints({.flexible = {1, -1}});
  theme::CreateText(bar, "", theme::Caption(theme::Tone::Player, 46)).GetRect().Fill(20, 0, 20, 0);
  _progress = &CardProgressBar::Create(bar);
  _seeMaxStats = &HoldButton::Create(row, "SeeMaxStats", {230, 76});
  // Held passes its bool straight on as the argument of ShowMaxStats.
  _seeMaxStats->Held.Add<&CharacterDeckCardView::ShowMaxStats>(this);
}

// Expects card.Trophies to be set, a fact for each plate, and entries in Upgraded and Maxed for
// every attribute shown, at the same index.
void CharacterDeckCardView::Setup(const CharacterDeckInfo& info) {
  const ItemCardInfo& card = info.Card;
  _portrait->surface.fill = info.Color;
  _character->Setup(info.Look, /*forceLookAt=*/true);
  _character->Adjust(info.Adjustment);
  Localizer::ApplyLocalization(_level.Get(), "level_small_label", {card.Level});
  const auto icon = [](bool isGrandTour) {
    return std::string(isGrandTour ? "<sprite name=\"crown\"> " : "<sprite name=\"trophy\"> ");
  };
  // A star champion off the grand tour gets a star, a trophy and then the number. The record below
  // picks its icon from its own flag, so one can show a crown while the other shows a trophy.
  _trophies->SetText((card.IsStarChampion ? "<sprite name=\"star\"> " : "") + icon(card.IsGrandTour) +
                     core::FormatNumber(*card.Trophies, "N0"));
  Localizer::ApplyLocalization(
      _mostTrophies.Get(),
      LocalizedString(icon(info.HadMostOnGrandTour) +
                      Localizer::Localize("champion_most_trophies", {info.MostTrophies}).Text));
  Localizer::ApplyLocalization(_name.Get(), card.Name);
  Localizer::ApplyLocalization(_playStyle.Get(), info.PlayStyle);
  Localizer::ApplyLocalization(_description.Get(), info.Description);
  _starMessage->GetObject().SetActive(card.IsStarChampion);
  Localizer::ApplyLocalization(_starMessage.Get(), "trophies_per_character_star_character_msg", {card.Name});
  for (size_t i = 0; i < _facts.size(); ++i) Localizer::ApplyLocalization(_facts[i].Get(), info.Facts[i]);
  _moveButton->GetObject().SetActive(info.ShowsMove);
  // A move that is shown but not there yet turns grey and reads as coming soon, yet the button
  // stays clickable. Null puts back the normal material after an earlier grey one.
  theme::IconOf(*_moveButton).material = info.HasMove ? nullptr : Grayscale();
  theme::CaptionOf(*_moveButton).look.fill = info.HasMove ? Color::White : theme::Tone::Grey.light;
  Localizer::ApplyLocalization(&theme::CaptionOf(*_moveButton),
                               info.HasMove ? "signature_move_title" : "coming_soon_message");
  _bioButton->GetObject().SetActive(info.HasBio);
  _formToggle->GetObject().SetActive(info.Forms.has_value());
  if (info.Forms) _formToggle->Setup(info.Forms->Primary, info.Forms->Secondary, info.Forms->IsSecondary);

  SetupAttributes(info);
  _progress->Setup(card.CopiesOwned, card.CopiesForUpgrade, card.IsMaxLevel, /*isGemUpgrade=*/false);
  _seeMaxStats->GetObject().SetActive(!card.IsMaxLevel);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_seeMaxStats), "level_max_label", {info.MaxLevel});
  // Must follow SetupAttributes. It returns the new values to the current level if the card was
  // last showing max stats.
  ShowMaxStats(false);

  const bool isClosed = info.IsLocked || info.IsInUse;
  _locked->GetObject().SetActive(isClosed);
  for (const auto& controls : _controls) controls->interactable = !isClosed;
  // Being in use wins over being locked: if both are true, the unlock tour isn't mentioned.
  if (info.IsInUse)
    Localizer::ApplyLocalization(&theme::CaptionOf(*_locked), "character_already_in_use_locked");
  else
    Localizer::ApplyLocalization(&theme::CaptionOf(*_locked), "card_unlocks_at", {card.TourNumber});
  _selectButton->SetInteractable(!info.IsPlaying);
  theme::Dress(*_selectButton, info.IsPlaying ? ButtonStyle::Grey : ButtonStyle::Blue);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_selectButton),
                               info.IsPlaying ? "champion_selected" : "champion_menu_select");
}

void CharacterDeckCardView::SetupAttributes(const CharacterDeckInfo& info) {
  for (size_t i = 0; i < _attributes.size(); ++i) {
    const bool isKnown = i < info.Card.Attributes.size();
    _attributes[i]->GetObject().SetActive(isKnown);
    if (!isKnown) continue;
    // Rows beyond the known attributes are hidden, but a missing entry in Upgraded or Maxed makes
    // at() throw.
    const ItemAttributeData &now = info.Card.Attributes[i], &then = info.Upgraded.at(i);
    UpgradeableAttributeView::Values values{.Current = CardNumber(now), .Max = CardNumber(info.Maxed.at(i))};
    // Without a change the comparison stays unset, so no "+0" appears. With a delta of 5 the text
    // is "+5", while the normalized number beside it is the upgraded value itself, not the
    // difference.
    if (then.StartValue() != now.StartValue())
      values.Comparison =
          AttributeNumber{"+" + std::to_string(now.GetDeltaValue(then)), then.GetStartValueNormalized()};
    _attributes[i]->SetupAttribute(now, std::move(values));
  }
}

// Switches what the rows display and leaves their values alone, so it can be called repeatedly
// between two Setups.
void CharacterDeckCardView::ShowMaxStats(bool shown) {
  for (const auto& attribute : _attributes) attribute->SetMaxStatsVisible(shown);
}

}  // namespace ui
