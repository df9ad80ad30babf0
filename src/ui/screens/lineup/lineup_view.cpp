/*
 * Builds the lineup screen in code and offers small setters through which a controller fills it.
 * Create makes two layers, each as large as the screen: one keeps clear of the safe area at the
 * top and holds the stats and glass buttons, the other does so at the bottom and holds the sheet
 * with the deck. Clicks on the widgets are passed on as the view's own events, so the view itself
 * decides nothing. The setters rely on the references that Create stores, and PlayEnter moves the
 * two layers separately.
 */
#include "ui/screens/lineup/lineup_view.h"

#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "foundation/client/safe_area.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/lineup/deck_stats_view.h"
#include "ui/screens/lineup/deck_tabs.h"
#include "ui/screens/mainhub/home/champion.h"

namespace ui {

using core::Color;
using core::Vector2;

namespace {

// The screen for which the corners and sizes in Create are given, with y counted down from the
// upper edge.
constexpr Vector2 kScreen{1125, 2436};

// Places a widget by its upper left corner on a screen of size kScreen. On other screens, the widget keeps
// its distance from `anchor`.
template <class T>
T& PlaceAt(T& widget, Vector2 anchor, Vector2 corner, Vector2 size) {
  // Turns y around, as anchors count from the lower left, and then measures from the anchor. The
  // select button at {262, 2242} with size {601, 150} has its middle at {562.5, 119}; less
  // kBottom's {562.5, 0}, that leaves {0, 119}: centred, 119 above the lower edge.
  const Vector2 middle{corner.x + size.x / 2, kScreen.y - corner.y - size.y / 2};
  return theme::Pin(widget, anchor, middle - core::Scale(anchor, kScreen), size);
}
constexpr Vector2 kLeft{0, 1}, kRight{1, 1}, kBottom{0.5f, 0};

// Returns the inner "content", not the rectangle with the SafeArea. PlayEnter can therefore shift
// or fade the content without touching the rectangle that the safe area adjusts. The Group is what
// PlayEnter fades in the upper half.
RectTransform& CreateHalf(std::string name, LineupView& view, bool isTop) {
  RectTransform& rect = RectTransform::Create(std::move(name), &view.GetTransform());
  rect.Fill();
  auto& area = rect.GetObject().Add<foundation::SafeArea>();
  (isTop ? area.top : area.bottom).enabled = true;
  RectTransform& content = RectTransform::Create("content", &rect);
  content.Fill();
  content.GetObject().Add<Group>();
  return content;
}

// A button of dark glass, with its text at the lower edge.
AnimatedButton& CreateGlassButton(theme::Parent parent, std::string name, std::string_view icon,
                                  std::string_view textKey) {
  Image& glass = theme::CreatePanel(parent, {}, theme::DarkPanel);
  glass.GetObject().name = std::move(name);
  theme::Place(theme::CreateIcon(glass, icon), {0, 20}, {112, 112});
  Image& foot = theme::CreatePanel(glass, {}, Surface(theme::Night.WithAlpha(0.55f)).Round(0, 32));
  // Lets touches on the text strip reach the glass, which carries the button.
  foot.takesTouches = false;
  foot.GetRect().SetAnchors({0, 0}, {1, 0});
  foot.GetRect().SetOffsets({0, 0}, {0, 50});
  CreateLocalizedText(foot, textKey, theme::Strong(Color::White, 32)).GetRect().Fill(8, 0, 8, 0);
  return glass.GetObject().Add<AnimatedButton>();
}

}  // namespace

LineupView& LineupView::Create() {
  RectTransform& whole = RectTransform::Create("LineupView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<LineupView>();

  RectTransform& top = CreateHalf("Top", view, true);
  view._top = &top;
  view._deckStatsView = &PlaceAt(DeckStatsView::Create(top), kLeft, {40, 196}, DeckStatsView::Size);
  // Has the same place as the stats view; SwitchStatsView shows one of the two at a time.
  view._levelCapMenu = &PlaceAt(LevelCapMenu::Create(top), kLeft, {40, 196}, DeckStatsView::Size);
  RectTransform& buttons = RectTransform::Create("Buttons", &top);
  // The height fits three buttons of 172 with two gaps of 20: 516 + 40 = 556. A further button
  // needs a larger size here.
  PlaceAt(buttons.GetObject().Add<Column>(StackStyle{.spacing = 20, .align = 0}), kRight, {913, 196},
          {172, 556});
  view._skinsButton = &CreateGlassButton(buttons, "Outfits", "outfit", "lineup_outfits");
  view._skinsButton->Clicked.Add<&LineupView::OutfitsClicked>(&view);
  view._moveButton = &CreateGlassButton(buttons, "Move", "bolt", "signature_move_title");
  view._moveButton->Clicked.Add<&LineupView::MoveClicked>(&view);
  view._bestDeckButton = &CreateGlassButton(buttons, "BestDeck", "upgrade", "lineup_best_deck");
  view._bestDeckButton->Clicked.Add<&LineupView::BestDeckClicked>(&view);
  for (const auto& button : {view._skinsButton, view._moveButton, view._bestDeckButton})
    theme::RectOf(*button).SetSize({172, 172});
  view._bestDeckBadge = &CardBadge::Create(*view._bestDeckButton);

  RectTransform& bottom = CreateHalf("Bottom", view, false);
  view._bottom = &bottom;
  Image& sheet = theme::CreatePanel(bottom, {},
                                    Surface(Fill(theme::Rgb(0x1B4FB0), theme::Rgb(0x08215E)), 52)
                                        .Shadow(16, -8, theme::Shade.WithAlpha(0.4f)));
  sheet.surface.Round(52, 0);
  view._sheet = &sheet;
  sheet.GetRect().SetAnchors({0, 0}, {1, 0});
  // The upper edge lies 2436 - 1256 = 1180 above the lower edge of the content. The name plate,
  // from 1208 to 1300 in screen coordinates, straddles it.
  sheet.GetRect().SetOffsets({0, -200}, {0, kScreen.y - 1256});  // also covers the screen below the safe area
  Image& edge = theme::CreatePanel(sheet, {}, Surface(theme::Rgb(0x7FB6FF, 0.7f), 3));
  edge.takesTouches = false;
  edge.GetRect().SetAnchors({0, 1}, {1, 1});
  edge.GetRect().SetOffsets({52, -7}, {-52, -1});

  RectTransform& plate = RectTransform::Create("NamePlate", &bottom);
  PlaceAt(plate.GetObject().Add<Group>(), kBottom, {312, 1208}, {501, 92});
  view._trophyCounterView = &TrophyCounterView::Create(plate);
  view._trophyCounterView->GetObject().Get<Image>()->surface = Surface(theme::Night, 28).Border(5);
  RectTransform& downloading = RectTransform::Create("Downloading", &bottom);
  PlaceAt(downloading.GetObject().Add<Group>(), kBottom, {362, 1000}, {401, 84});
  view._downloading = &downloading;
  const auto small = [&](Align align, float left) {
    return &PlaceAt(theme::CreateText(bottom, "", theme::Plain(theme::Pale, 30).At(align)), kBottom,
                    {left, 1262}, {250, 50});
  };
  view._playStyle = small(Align::Left, 52);
  view._deckName = small(Align::Right, 823);
  RectTransform& rename = RectTransform::Create("DeckName", &bottom);
  // The deck's name is a text only 50 high, so a separate area without a picture, LeastTouch high,
  // takes the touches for it.
  rename.GetObject().Add<TouchArea>();
  PlaceAt(rename.GetObject().Add<AnimatedButton>(), kBottom, {823, 1221}, {262, theme::LeastTouch})
      .Clicked.Add<&LineupView::DeckNameClicked>(&view);

  view._deckPower = &PlaceAt(DeckPowerButton::Create(bottom), kBottom, {40, 1318}, DeckPowerButton::Size);
  view._deckPower->Clicked.Add<&LineupView::StatsClicked>(&view);
  view._powerHolder = &theme::RectOf(*view._deckPower);
  view._tabs = &PlaceAt(DeckTabBar::Create(bottom), kBottom, {372, 1318}, {713, 96});

  view._deckView = &PlaceAt(ProfileDeckView::Create(bottom), kBottom, {40, 1438}, ProfileDeckView::Size);

  Image& message = PlaceAt(theme::CreatePanel(bottom, {}, Surface(theme::Night.WithAlpha(0.6f), 24)), kBottom,
                           {40, 2150}, {1045, 72});
  message.GetObject().name = "LevelCapMessage";
  // Half of what the height of 72 lacks is added on each side, so that the touchable height comes
  // to LeastTouch.
  message.touchMargin = (theme::LeastTouch - 72) / 2;
  message.GetObject().Add<AnimatedButton>().Clicked.Add<&LineupView::LevelCapInfoClicked>(&view);
  view._levelCapMessage = &theme::CreateText(message, "", theme::Plain(theme::PaleGold, 34).At(Align::Left));
  // The 90 on the right keep the text off the icon, which covers the strip from 16 to 64 before
  // the right edge.
  view._levelCapMessage->GetRect().Fill(30, 0, 90, 0);
  theme::Pin(theme::CreateIcon(message, "info"), {1, 0.5f}, {-40, 0}, {48, 48});

  view._selectButton = &CreateTextButton(bottom, "Select", "champion_menu_select", theme::ButtonStyle::Green);
  PlaceAt(*view._selectButton, kBottom, {262, 2242}, {601, 150});
  theme::CaptionOf(*view._selectButton).SetSize(72);
  view._selectButton->Clicked.Add<&LineupView::SelectClicked>(&view);
  view._formToggle = &PlaceAt(FormToggleView::Create(bottom), kBottom, {392, 1104}, FormToggleView::Size);
  // Needs both the stats view and the menu, so it comes after they are created; it leaves only the
  // stats visible.
  view.SwitchStatsView(StatsViewType::RegularStats);
  return view;
}

// RegularStats and CappedStats share one panel and differ here only in its close button, which
// CappedStats has. CapMenu replaces the panel with the menu.
void LineupView::SwitchStatsView(StatsViewType type) {
  _deckStatsView->GetObject().SetActive(type != StatsViewType::CapMenu);
  _deckStatsView->ShowCloseButton(type == StatsViewType::CappedStats);
  _levelCapMenu->GetObject().SetActive(type == StatsViewType::CapMenu);
}

void LineupView::SetupDeckPower(int32_t power, std::optional<int32_t> cappedPower) {
  _deckPower->SetPower(power, cappedPower);
}

void LineupView::SetupTexts(const LocalizedString& playStyle, const LocalizedString& deckName) {
  Localizer::ApplyLocalization(_playStyle.Get(), playStyle);
  Localizer::ApplyLocalization(_deckName.Get(), deckName);
}

void LineupView::SetupLevelCapMessage(std::optional<LocalizedString> message) {
  // Hides the whole panel around the text, so that its icon and touch area go too. Without a
  // message, the old text stays in the hidden widget.
  _levelCapMessage->GetTransform().Parent()->GetObject().SetActive(message.has_value());
  if (message) Localizer::ApplyLocalization(_levelCapMessage.Get(), *message);
}

RectTransform& LineupView::MoveButton() const { return theme::RectOf(*_moveButton); }

void LineupView::SetupButtons(bool hasSkins, bool hasSignatureMoves, bool hasDeckRecommendation) {
  _skinsButton->GetObject().SetActive(hasSkins);
  _moveButton->GetObject().SetActive(hasSignatureMoves);
  _bestDeckButton->GetObject().SetActive(hasDeckRecommendation);
}

// Changes only the icon's colour and the caption. The button still raises MoveClicked without a
// move, so the receiver has to handle that case.
void LineupView::SetupSignatureMoveButton(bool hasMove) {
  theme::IconOf(*_moveButton).color = hasMove ? Color::White : theme::Shade.WithAlpha(0.6f);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_moveButton),
                               hasMove ? "signature_move_title" : "coming_soon_message");
}

void LineupView::SetupDeckRecommendationNewBadge(bool isNew) {
  if (isNew)
    _bestDeckBadge->ActivateBadge(CardBadgeType::NewCard, "!");
  else
    _bestDeckBadge->DeactivateBadge();
}

// Darkens the colour, so that pale texts are readable.
void LineupView::SetupGround(const Fill& color) {
  _sheet->surface.fill = color;
  // Each stop keeps 40% of its colour and takes 60% from Night. The fill is set anew from `color`
  // first, so repeated calls don't make the sheet darker and darker.
  for (Fill::Stop& stop : _sheet->surface.fill.stops) stop.color = core::Lerp(stop.color, theme::Night, 0.6f);
}

void LineupView::SetActiveCharacter(bool isActive) {
  _selectButton->SetInteractable(!isActive);
  theme::Dress(*_selectButton, isActive ? theme::ButtonStyle::Grey : theme::ButtonStyle::Green);
}

// The sheet slides in from below, while the rest fades in.
void LineupView::PlayEnter() {
  constexpr float seconds = 0.35f, way = 600;
  Group& glass = *_top->GetObject().Get<Group>();
  // Stops an entrance that is still running; otherwise old and new tweens would write the same
  // alpha and offset.
  core::Tween::KillAll(*this);
  glass.alpha = 0;
  core::TweenTo(*this, glass.alpha, 1, seconds);
  // OutCubic is fast at first: halfway through the time, progress is 0.875 and the sheet is only
  // 75 of its 600 below its place.
  core::Tween::Run(*this, seconds, [this](float progress) {
    _bottom->SetOffset({0, core::LerpUnclamped(-way, 0, progress)});
  }).Eased(core::Ease::OutCubic);
  // Puts the sheet at its start at once, so that it can't be seen in its final place before the
  // tween first runs.
  _bottom->SetOffset({0, -way});
}

}  // namespace ui
